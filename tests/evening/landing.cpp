// The hint "Any key: land now" may only be shown while the Kolv is falling.
#include "engine/ui/Label.h"
#include "tests/Trip.h"
#include <thread>

TEST_CASE("the hint to press a key for landing is gone once the Kolv has left the sky") {
    Trip party(0);
    REQUIRE(party.reach(LOADOUT_STAGE_SYNC));
    party[0].tap("ui_accept");
    double shown = 0;
    bool hasLeft = false;
    for (int frame = 0; frame < 3000 && !(hasLeft && !StageManager->isInLanding()); ++frame) {
        party.steps(1);
        party[0];
        if (!StageManager->isInLanding() || !StageManager->currentStage) continue;
        std::this_thread::sleep_for(std::chrono::milliseconds(1)); // threads make the mine meanwhile
        auto falling = StageManager->currentStage->descendant<Node2D>("falling");
        // the Kolv is still above the lower edge of the view
        if (!falling || falling->position().y < 180) continue;
        hasLeft = true;
        shown = std::max(shown, StageManager->currentStage->descendant<Label>("ContinueLabel")->opacity());
    }
    REQUIRE(hasLeft);
    CHECK(shown < 0.1);
}
