/*
 * Builds a popup with one option for each fuel that the furnace can hold, and keeps the options up
 * to date while it is open. A choice goes back to the furnace through `fuelSelected`, which asks
 * the host; the changed properties then reach `updatePanel`, so no option changes its own numbers.
 */
#include "content/gadgets/furnace/FurnacePopup.h"
#include "content/gadgets/furnace/FurnaceStation.h"
#include "engine/core/Text.h"
#include "engine/scene/Scene.h"
#include "engine/ui/Picture.h"
#include "engine/ui/RichText.h"
#include "engine/ui/Translations.h"
#include "game/GameWorld.h"
#include "systems/audio/Audio.h"

REGISTER(FuelOption, c) {}
REGISTER(FurnacePopup, c) {}

bool FurnacePopup::open(FurnaceStation* furnace, Tarrow* tarrow) {
    auto popup = makeScene<FurnacePopup>("content/gadgets/furnace/FurnacePopup");
    popup->furnace = furnace;
    for (auto& fuel : FUELS) {
        // Without room for a fuel, its option is left out, for example water on a furnace that
        // only takes iron.
        if (fuel.of(furnace->teamId, fuel.maxStack) <= 0) continue;
        auto option = makeScene<FuelOption>("content/gadgets/furnace/FuelOption");
        option->setType(fuel, furnace->teamId);
        popup->options.push_back(option);
        popup->descendant("Fuels")->add(option);
    }
    // The static `open` hides the inherited one, so the base class has to be named.
    if (!popup->GadgetPopup::open(tarrow, {.staysOpen = true})) return false;
    Audio->sound("furnace_open");
    return true;
}
void FurnacePopup::closed() { Audio->sound("furnace_close"); }
void FurnacePopup::chose(PopupOption& option) {
    // Both may have gone while the popup stayed open.
    if (furnace && tarrow) furnace->fuelSelected(tarrow, as<FuelOption>(&option)->resource());
}

// ---- one fuel ----

void FuelOption::setType(const Fuel& chosen, const std::string& team) {
    fuel = &chosen;
    teamId = team;
    // The places are made once, for the capacity at this moment; `updatePanel` only changes their
    // opacity.
    for (int64_t i = 0; i < fuel->of(teamId, fuel->maxStack); ++i) {
        auto place = make<Picture>();
        place->setPicture(Texture::load("content/icons/icon_" + resource()));
        place->setZoom(2);
        descendant("Stack")->add(place);
    }
    for (auto key : {fuel->stack, fuel->inventory, fuel->remaining, fuel->isBurning})
        Data->follow(this, teamId + key, &FuelOption::updatePanel);
    updatePanel();
}

// The character "|" in a text stands for the picture of the ore.
void FuelOption::updatePanel() {
    auto write = [this](const char* label, const char* key, int64_t cycles = 0) {
        std::string text =
            filled(translated(key), {{"cycles", cycles}, {"seconds", fuel->of(teamId, fuel->delay)}});
        descendant<RichText>(label)->setText(GameWorld->iconify(replaced(text, "|", "[" + resource() + "]")));
    };
    write("AddLabel", "level.furnace.popup.fuel.add");
    int64_t waves = fuel->of(teamId, fuel->duration);
    write("BurnLabel", waves == 1 ? "level.furnace.popup.fuel.burn.one" : "level.furnace.popup.fuel.burn",
          waves);
    write("CyclesLabel", "level.furnace.popup.fuel.cycles", fuel->waves(teamId));
    auto places = descendant("Stack")->children();
    // With two lumps on a stack for three, the opacities are 1, 1 and 0.2.
    for (size_t i = 0; i < places.size(); ++i)
        places[i]->as2D()->setOpacity(int64_t(i) < fuel->of(teamId, fuel->stack) ? 1 : 0.2);
    // The host checks the same again, as the stock may change before the request arrives.
    setSelectable(fuel->canBeAdded(teamId));
}
