/*
 * Offers the gadgets found in a lost run as tiles and stores the chosen id in
 * GameWorld->gadgetToKeep, from which Relichunt::afterInitialized hands it out in the next run. A
 * press goes through gadgetSelected to choose, which changes tile, stored id and label together;
 * after that, chosen tells the popup to refresh its statistics.
 */
#include "content/gamemode/relichunt/KeepGadgetPanel.h"
#include "content/gamemode/relichunt/GadgetOption.h"
#include "engine/core/Text.h"
#include "engine/scene/Scene.h"
#include "engine/ui/Translations.h"
#include "game/GameWorld.h"
#include "game/Level.h"
#include "game/SaveGame.h"
#include "game/loadout/Loadout.h"
#include "systems/audio/Audio.h"
#include "systems/data/Data.h"
#include "systems/style/Style.h"

REGISTER(KeepGadgetPanel, c) {}

// All gadgets that the team found in the run, without those that it started with.
static Ids foundGadgets() {
    Ids found;
    auto& kolvs = Level->loadout->kolvs;
    for (auto [id, record] : Data->gadgets) {
        bool wasBought = std::ranges::any_of(GameWorld->boughtUpgrades, [&](auto& bought) {
            return !ownerOf(bought).empty() && plainOf(bought) == id;
        });
        // The start gadgets are read from the first Kolv; without a Kolv, nothing is left out as
        // given.
        bool wasGiven = !kolvs.empty() && holds(kolvs[0]->additionalGadgets, id);
        if (record->type == "gadget" && wasBought && !wasGiven) found.push_back(id);
    }
    return found;
}

void KeepGadgetPanel::init(bool isServer) {
    Ids found = isServer ? foundGadgets() : Ids();
    setVisible(!found.empty());
    if (found.empty()) return;
    GadgetOption* kept = nullptr;
    for (auto& id : found) {
        auto tile = descendant("GadgetContainer")
                        ->add(makeScene<GadgetOption>("content/gamemode/relichunt/GadgetOption"));
        tile->init(id);
        tile->pressed.connect(this, [this, tile] { gadgetSelected(tile); });
        if (!firstOption) firstOption = tile;
        if (GameWorld->gadgetToKeep == id) kept = firstOption = tile;
    }
    // Also runs with nullptr: an id kept earlier that is not among the found gadgets is cleared
    // here.
    choose(kept);
    // Left at true, this flag would make Relichunt::afterInitialized drop the kept id instead of
    // giving the gadget.
    GameWorld->keptGadgetUsed = false;
    Style->init(this);
}

void KeepGadgetPanel::gadgetSelected(GadgetOption* tile) {
    // A quick second press on the chosen tile is ignored, while another tile can be chosen at
    // once, which starts the reading time anew.
    if (tile == currentlySelected && !reading.isOver()) return;
    reading.begin();
    Audio->sound("gui_select");
    choose(tile == currentlySelected ? nullptr : tile);
    chosen();
    if (!currentlySelected) return;
    GameWorld->keptGadgetUsed = false;
    SaveGame->saveRollingMetaState();
}

void KeepGadgetPanel::choose(GadgetOption* tile) {
    if (currentlySelected) currentlySelected->deselect();
    currentlySelected = tile;
    if (tile) tile->select();
    GameWorld->gadgetToKeep = tile ? tile->id : "";
    std::string name =
        tile ? translated("upgrades." + tile->id + ".title")
             : "[wave amp=20 freq=6]" + translated("level.gameover.keepgadget.none") + "[/wave]";
    descendant<Label>("SelectedGadgetLabel")
        ->setText(filled(translated("level.gameover.keepgadget.keeping"), {{"gadget", name}}));
}
