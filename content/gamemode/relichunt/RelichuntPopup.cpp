/*
 * Fits the common end panel to a relic hunt: it writes the texts for a win or a loss, shows the
 * matching part, and opens the gadget choice after a lost single-player run. Each new choice
 * renews the statistics and then the style.
 */
#include "content/gamemode/relichunt/RelichuntPopup.h"
#include "content/gamemode/relichunt/GadgetOption.h"
#include "content/gamemode/relichunt/KeepGadgetPanel.h"
#include "game/GameWorld.h"
#include "systems/network/Network.h"
#include "systems/style/Style.h"

REGISTER(RelichuntPopup, c) {}

void RelichuntPopup::onBuilt() {
    Super::onBuilt();
    keepGadgetPanel = descendant<KeepGadgetPanel>("KeepGadgetPanel");
    keepGadgetPanel->chosen.connect(this, [this] {
        onStatsSet(); // they name the kept gadget
        Style->init(this);
    });
}

void RelichuntPopup::init(bool isHost) {
    bool won = GameWorld->won;
    write("TitleLabel", won ? "level.gameover.win.title" : "level.gameover.lose.title");
    write("SubtitleLabel", won ? "level.gameover.win.text" : "level.gameover.lose.text");
    descendant<Control>("Won")->setVisible(won);
    descendant<Control>("Lost")->setVisible(!won);
    if (!won && Network->multiplayerMode == OFFLINE_SINGLEPLAYER && GameWorld->buildType != Const::EXHIBITION)
        keepGadgetPanel->init(isHost); // before Super::init, as the statistics name the kept gadget
    Super::init(isHost);
}

// The option is nullptr if the gadget panel was never filled, as after a win or in multiplayer, or
// if no gadget was found; then the base class decides.
Control* RelichuntPopup::firstChoice() {
    Control* kept = keepGadgetPanel->getFirstOption();
    return kept ? kept : Super::firstChoice();
}
