#include "content/tarrow/Tarrow.h"
#include "engine/ui/Control.h"
#include "game/Level.h"
#include "game/loadout/Loadout.h"
#include "game/stage/StageManager.h"
#include "tests/play/robot/Robot.h"

// Out of the pocket in which newcomers begin, to the panel of the mode if none is chosen yet, and off.
void Robot::leaveHall() {
    constexpr double INSIDE = 8, BELOW_POCKET = 180;
    if (!tarrow()) return;
    if (tarrow()->position().y < BELOW_POCKET) return hands.hold("ui_down");
    auto goal = StageManager->currentStage->descendant<Control>(
        Level->loadout->modeId.empty() ? "relichunt" : "StartRunChoiceGroup");
    Vec2 place = goal->shownArea().centre();
    if (tarrow()->position().distanceTo(place) > INSIDE)
        flyTo(place);
    else
        hands.tap("ui_select");
}
