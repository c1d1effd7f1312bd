/*
 * Decides when four of the hints for this Tarrow appear and what ends them, and splits long texts
 * over two labels. The triggers poll game data, the Tarrow's task, its load or the holes near it,
 * and reach the Tarrow through `puncher`. Moving and digging are confirmed by polling too, while
 * the squad hint waits for a signal that it connects when it becomes ready.
 */
#include "content/tarrow/tarrow4/tutorial/Tarrow4Hints.h"
#include "content/map/Map.h"
#include "content/map/drops/GoblinHole.h"
#include "content/shared/Carryable.h"
#include "content/tarrow/tarrow4/Tarrow4.h"
#include "content/tarrow/tarrow4/Tentacles.h"
#include "game/Level.h"
#include <algorithm>

REGISTER(Tarrow4Tutorial, c) {}
REGISTER(Tarrow4MoveTutorial, c) {}
REGISTER(Tarrow4MarkTutorial, c) {}
REGISTER(Tarrow4HoleTutorial, c) {}
REGISTER(Tarrow4SquadTutorial, c) {}

// The result can be null, so callers test it before they use it.
static Tarrow4* puncher(const Tutorial& tutorial) { return as<Tarrow4>(tutorial.tutorialParent); }

void Tarrow4Tutorial::onReady() {
    Super::onReady();
    splitTutorialText("level.tutorial.tarrow4.goblins.desc1", "LabelDesc3_1", "LabelDesc3_2");
}

// The hint about moving appears only before the first wave, and is done when the Tarrow climbs.
void Tarrow4MoveTutorial::onReady() {
    splitTutorialText("level.tutorial.tarrow4.move.desc1", "Label1", "Label2");
}
bool Tarrow4MoveTutorial::processTrigger(double) {
    // A missing counter is read as 0, so the hint can also show before the key has been written.
    return Data->ofOr(teamId(), ".monsters.cycle", 0).whole() == 0;
}
void Tarrow4MoveTutorial::processConfirm(double) {
    Tarrow4* tarrow = puncher(*this);
    // Steering alone isn't enough: input given in spread mode leaves the hint open.
    if (tarrow && tarrow->moveDirectionInput != Vec2() && !tarrow->tentacles->isSpreadMode) confirm();
}

bool Tarrow4MarkTutorial::processTrigger(double) {
    return puncher(*this) && puncher(*this)->getTask().work == Tarrow4::Work::Strike;
}

void Tarrow4HoleTutorial::onReady() {
    splitTutorialText("level.tutorial.tarrow4.hole_1", "LabelDesc1", "LabelDesc2");
}
bool Tarrow4HoleTutorial::processTrigger(double) {
    // One carried resource is enough. Empty entries in the list are skipped.
    return puncher(*this) && std::ranges::any_of(puncher(*this)->carryables, [](auto& each) {
               return each && each->carryableType == "resource";
           });
}
void Tarrow4HoleTutorial::processConfirm(double) {
    for (Node* hole : tree().group(teamId() + "-goblin_holes"))
        if (as<GoblinHole>(hole)->digAnimationPending) confirm();
}

void Tarrow4SquadTutorial::onReady() {
    splitTutorialText("level.tutorial.tarrow4.squad_1", "LabelDesc1", "LabelDesc2");
    // The parent must be set by now, as the connection is tried only here. `once` drops it after
    // the first squad.
    if (puncher(*this)) puncher(*this)->squadTriggered.connect(this, &Tarrow4SquadTutorial::confirm).once();
}
bool Tarrow4SquadTutorial::processTrigger(double dt) {
    constexpr double SECONDS_NEAR_HOLE = 4;
    Tarrow4* tarrow = puncher(*this);
    // Without goblins in the squad the hint stays away and the time near holes stands still.
    if (!tarrow || Data->ofOr(tarrow->playerId, ".tarrow4.squadcount", 0).real() <= 0) return false;
    Map* map = Level->map;
    auto hole =
        as<GoblinHole>(tarrow->findHoleInRange(map->getTilePos(map->getTileCoord(tarrow->globalPosition()))));
    // The time is never reset. After a visit of 2.5 seconds, a second one triggers the hint when
    // it has lasted a little over 1.5 seconds.
    if (hole && hole->holeState == GoblinHole::DUG_OUT) timeNearHole += dt;
    return timeNearHole > SECONDS_NEAR_HOLE;
}
