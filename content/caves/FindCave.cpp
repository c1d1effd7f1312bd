#include "content/caves/FindCave.h"
#include "content/map/drops/Drops.h"
#include "game/Level.h"

REGISTER(FindCave, c) { c.field("find", &FindCave::find).field("gives", &FindCave::gives); }

// What is no drop waits for another if its taker has just left.
void FindCave::used(Tarrow* tarrow, int) {
    if (!hasFind || (!tarrow && gives.empty())) return;
    hasFind = false;
    sound("TakenSound");
    if (!gives.empty()) Level->drops->handOut(gives, child<Node2D>("Usable")->globalPosition(), tarrow);
    if (tarrow) take(*tarrow);
    showState();
}
void FindCave::take(Tarrow&) {}
void FindCave::showState() { child<Node2D>(find)->setVisible(hasFind); }

void FindCave::keep(SaveRecord& save) {
    Super::keep(save);
    save("has" + find, hasFind);
    if (save.isReading()) showState();
}
