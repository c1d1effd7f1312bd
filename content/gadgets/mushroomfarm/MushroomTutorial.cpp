#include "content/gadgets/mushroomfarm/MushroomTutorial.h"
#include "content/drop/mushroomfarm/Spore.h"
#include "content/tarrow/Tarrow.h"

REGISTER(MushroomTutorial, c) {}

void MushroomTutorial::onReady() {
    splitTutorialText("level.tutorial.mushroomfarm.popup_1", "Label1", "Label2");
}
bool MushroomTutorial::processTrigger(double) {
    return tarrow && tarrow->isInsideKolv && !tarrow->isInsideStation;
}

// The hint is done once the player has let go of a spore.
void MushroomTutorial::processConfirm(double) {
    bool hasSpore =
        tarrow && std::ranges::any_of(tarrow->carryables, [](auto& each) { return as<Spore>(each); });
    if (hadSpore && !hasSpore) confirm();
    hadSpore |= hasSpore;
}
