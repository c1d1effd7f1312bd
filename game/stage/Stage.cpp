#include "game/stage/Stage.h"
#include "game/Tarrows.h"

REGISTER(Stage, c) { c.field("fadeInTime", &Stage::fadeInTime).field("fadeOutTime", &Stage::fadeOutTime); }

void Stage::beforeEnd() { stageEnding = true; }

void Stage::setPauseMenuOpen(bool open) {
    if (std::exchange(pauseMenuOpen, open) != open) pauseMenuOpenChanged();
}

static void setWorking(Node* node, bool works) {
    node->setStepping(works);
    node->setFraming(works);
    node->setHearing(works);
    for (size_t i = 0; i < node->children().size(); ++i) setWorking(node->children()[i].get(), works);
}
void Stage::pause() {
    if (Tarrows->isMultiplayer() || std::exchange(paused, true)) return;
    setWorking(this, false);
}
void Stage::unpause() {
    if (std::exchange(paused, false)) setWorking(this, true);
}
