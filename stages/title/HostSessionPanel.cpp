#include "stages/title/HostSessionPanel.h"
#include "engine/net/Addresses.h"
#include "engine/ui/Button.h"
#include "engine/ui/Label.h"
#include "game/stage/StageManager.h"
#include "systems/audio/Audio.h"
#include "systems/input/InputSystem.h"
#include "systems/network/Network.h"
#include "systems/style/Style.h"

REGISTER(HostSessionPanel, c) {}

void HostSessionPanel::onBuilt() {
    descendant<Button>("StartButton")->pressed.connect(this, &HostSessionPanel::start);
}
void HostSessionPanel::onReady() {
    Style->init(this);
    std::string addresses;
    for (auto& each : ownAddresses()) addresses += (addresses.empty() ? "" : "   ") + each;
    auto label = descendant<Label>("AddressLabel");
    label->setText(addresses);
    label->setVisible(!addresses.empty());
    InputSystem->grabFocus(descendant<Button>("StartButton"));
}

void HostSessionPanel::start() {
    if (!Network->create_enet_host()) return; // it has told the player
    Audio->sound("gui_title_newgame");
    StageManager->startStage("stages/loadout/multiplayerloadout");
}
