#include "content/pause/PauseMenu.h"
#include "engine/scene/Program.h"
#include "engine/ui/Button.h"
#include "stages/manager/StageManager.h"
#include "systems/audio/Audio.h"
#include "systems/input/InputSystem.h"
#include "systems/network/Network.h"
#include "systems/style/Style.h"

REGISTER(PauseMenu, c) {}

void PauseMenu::onBuilt() {
    join("pauseMenu");
    descendant<Button>("ButtonResume")->pressed.connect(this, [this] { closed(); });
    descendant<Button>("ButtonRestart")->pressed.connect(this, &PauseMenu::restart);
    descendant<Button>("ButtonTitle")->pressed.connect(this, &PauseMenu::toTitle);
    descendant<Button>("ButtonQuit")->pressed.connect(this, [] { Program::current->quit(); });
}

void PauseMenu::onReady() {
    Style->init(this);
    descendant<Button>("ButtonRestart")->setVisible(Network->is_server());
    Audio->sound("gui_pause_start");
}
void PauseMenu::focusFirst() { InputSystem->grabFocus(descendant<Button>("ButtonResume")); }

void PauseMenu::restart() {
    closed();
    Network->restart_run();
}
void PauseMenu::toTitle() {
    closed();
    if (Network->is_offline_mode()) StageManager->startStage("stages/title/title");
    else Network->close_session();
}
