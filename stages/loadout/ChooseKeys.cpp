#include "stages/loadout/ChooseKeys.h"
#include "content/tarrow/Tarrow.h"
#include "game/Tarrows.h"
#include "systems/options/Options.h"

REGISTER(ChooseKeys, c) {}

void ChooseKeys::showUsed() {
    bool isEmpty = Tarrows->local.getCount() == 0; // without players, shows the keys of both devices
    bool keys = isEmpty, pads = isEmpty;
    for (Tarrow* tarrow : Tarrows->local.getAll())
        (Options->useGamepad(tarrow->deviceId) ? pads : keys) = true;
    child<Control>("Action_Keyboard")->setVisible(keys);
    child<Control>("Action_Gamepad")->setVisible(pads);
}
