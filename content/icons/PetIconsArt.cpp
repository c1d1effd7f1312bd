// Icons of the pets, for the panels where players choose one.
#include "content/pets/PetLooks.h"

namespace {
const Recipe RECIPE([](Album& album) {
    for (int number = 1; number <= PETS; ++number)
        album.picture("loadout_pet" + std::to_string(number), 32, 32,
                      [=](Drawing& d) { paintPet(d, number, 0.1, Mood::Idle, 32 / 14.0); });
});
} // namespace
