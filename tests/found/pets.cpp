// Who looks home from the cabin in the shaft, or at the other Kolv through the periscope, sees no pet jump.
#include "content/pets/Pets.h"
#include "content/kolv/Kolv.h"
#include "content/map/Map.h"
#include "content/pets/Pet.h"
#include "content/tarrow/Tarrow.h"
#include "tests/life/Den.h"

TEST_CASE("a pet that is seen from afar stays where it is") {
    Den den("yellow");
    Pets::of("team1")->addPet("pet3");
    auto pet = as<Pet>(tree().group("pets").at(0));
    Den::tarrow()->setIsVirtuallyInsideKolv(true); // as the cabin does for as long as one sits in it
    Vec2 deep(0, 400), before = pet->position();
    den.stay(deep, 40);
    CHECK(pet->position().distanceTo(before) == 0);
    Den::tarrow()->setIsVirtuallyInsideKolv(false);
    den.stay(deep, 5);
    CHECK(pet->position().distanceTo(before) > 0);
}
