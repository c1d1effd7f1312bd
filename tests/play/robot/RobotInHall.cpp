#include "content/tarrow/Tarrow.h"
#include "engine/ui/Control.h"
#include "game/Level.h"
#include "game/loadout/Loadout.h"
#include "game/stage/StageManager.h"
#include "tests/play/robot/Robot.h"

// Digs out of the pocket in which new players begin, chooses a mode if there is none yet, and starts the run.
void Robot::leaveHall() {
    constexpr double INSIDE_PIXELS = 8, BELOW_POCKET_Y = 180;
    if (!tarrow()) return;
    if (tarrow()->position().y < BELOW_POCKET_Y) return hands.hold("ui_down");
    auto goal = StageManager->currentStage->descendant<Control>(
        Level->loadout->modeId.empty() ? "relichunt" : "StartRunChoiceGroup");
    Vec2 place = goal->shownArea().centre();
    if (tarrow()->position().distanceTo(place) > INSIDE_PIXELS)
        flyTo(place);
    else
        hands.tap("ui_select");
}
