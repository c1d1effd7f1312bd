#include "stages/title/HostSessionPanel.h"
#include "engine/net/Addresses.h"
#include "engine/ui/Toggle.h"
#include "game/stage/StageManager.h"
#include "systems/audio/Audio.h"
#include "systems/input/InputSystem.h"
#include "systems/network/Network.h"
#include "systems/options/Options.h"
#include "systems/style/Style.h"

REGISTER(HostSessionPanel, c) {}

void HostSessionPanel::onBuilt() {
    descendant<Button>("StartButton")->pressed.connect(this, &HostSessionPanel::start);
    descendant<CheckBox>("SplitscreenCheckBox")->changed.connect(this, [](bool on) {
        Audio->sound("gui_select");
        Options->enableSplitScreen = on;
    });
}
void HostSessionPanel::onReady() {
    Style->init(this);
    descendant<CheckBox>("SplitscreenCheckBox")->setOnSilently(Options->enableSplitScreen);
    std::string addresses;
    for (auto& each : ownAddresses()) addresses += (addresses.empty() ? "" : "   ") + each;
    auto label = descendant<Label>("AddressLabel");
    label->setText(addresses);
    label->setVisible(!addresses.empty());
    InputSystem->grabFocus(descendant<Button>("StartButton"));
}

void HostSessionPanel::start() {
    if (!Network->create_enet_host()) return; // it has told the player
    Options->saveOptions();
    Audio->sound("gui_title_newgame");
    StageManager->startStage("stages/loadout/multiplayerloadout");
}
