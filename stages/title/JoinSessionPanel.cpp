#include "stages/title/JoinSessionPanel.h"
#include "engine/ui/Button.h"
#include "engine/ui/TextField.h"
#include "game/GameWorld.h"
#include "systems/audio/Audio.h"
#include "systems/input/InputSystem.h"
#include "systems/network/Network.h"
#include "systems/style/Style.h"

REGISTER(JoinSessionPanel, c) {}

void JoinSessionPanel::onBuilt() {
    address = descendant<TextField>("Address");
    address->confirmed.connect(this, [this](std::string) { join(); });
    descendant<Button>("JoinButton")->pressed.connect(this, &JoinSessionPanel::join);
}
void JoinSessionPanel::onReady() {
    Style->init(this);
    address->setText(GameWorld->fixedIpJoin);
    InputSystem->grabFocus(address);
}

void JoinSessionPanel::join() {
    if (address->text().empty()) return InputSystem->grabFocus(address);
    Audio->sound("gui_title_newgame");
    GameWorld->fixedIpJoin = address->text(); // it stands here again if nobody answers
    Network->create_enet_client(address->text());
}
