#include "content/caves/FindCave.h"
#include "content/map/drops/Drops.h"
#include "game/Level.h"
#include "systems/audio/Sound.h"

REGISTER(FindCave, c) {
    c.field("find", &FindCave::find)
        .field("gives", &FindCave::gives)
        .field("fallsSilent", &FindCave::fallsSilent);
}

// A cave that gives a drop does so even if the player who took it has just left. Any other find stays there.
void FindCave::used(Tarrow* tarrow, int) {
    if (!hasFind || (!tarrow && gives.empty())) return;
    hasFind = false;
    sound("TakenSound");
    if (!gives.empty()) Level->drops->handOut(gives, child<Node2D>("Usable")->globalPosition(), tarrow);
    if (tarrow) take(*tarrow);
    showState();
}
void FindCave::take(Tarrow&) {}
void FindCave::startVoice() {
    if (hasFind || !fallsSilent) Super::startVoice();
}
void FindCave::showState() {
    child<Node2D>(find)->setVisible(hasFind);
    if (!hasFind && fallsSilent) child<Sound>("AmbSound")->stopIfPlaying();
}

void FindCave::keep(SaveRecord& save) {
    Super::keep(save);
    save("has" + find, hasFind);
    if (save.isReading()) showState();
}
