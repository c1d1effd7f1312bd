/*
 * Confirms the tutorial once its parent has rooted or is not a seed.
 */
#include "content/caves/seedcave/MineralTreeTutorial.h"
#include "content/drop/seed/Seed.h"

REGISTER(MineralTreeTutorial, c) {}

void MineralTreeTutorial::processConfirm(double) {
    auto seed = as<Seed>(tutorialParent);
    if (!seed || seed->phase == Seed::Phase::Rooted) confirm();
}
