/*
 * Works out anew in each frame which views show the Keyboard, Gamepad or Both sign, from the
 * devices of the local Tarrows.
 */
#include "stages/loadout/ChooseKeys.h"
#include "content/tarrow/Tarrow.h"
#include "content/view/ViewportContainer.h"
#include "game/Tarrows.h"
#include "systems/options/Options.h"

REGISTER(ChooseKeys, c) {}

void ChooseKeys::showUsed() {
    constexpr uint32_t ALL_VIEWS = 1u << Const::CANVAS_LAYER_BIT_ALL;
    uint32_t keys = 0, pads = 0, both = 0; // the views in which each sign is visible
    for (Tarrow* tarrow : Tarrows->local.getAll())
        (Options->useGamepad(tarrow->deviceId) ? pads : keys) |=
            Tarrows->isSplitScreen ? 1u << ViewportContainer::layerBitOf(tarrow) : ALL_VIEWS;
    // Without split screen, one player on keys and one on a gamepad both give ALL_VIEWS, so the
    // shared sign replaces the two single ones.
    if (keys == pads) keys = pads = 0, both = ALL_VIEWS; // also without any player
    for (auto [name, views] : {std::pair("Keyboard", keys), {"Gamepad", pads}, {"Both", both}}) {
        auto sign = child<Control>(name);
        sign->setVisible(views != 0);
        sign->setViewBits(views);
    }
}
