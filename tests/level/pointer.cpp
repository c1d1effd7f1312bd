// The pointer must be visible for a player who aims with the mouse.
#include "engine/input/Input.h"
#include "tests/level/Night.h"

TEST_CASE("in the mine the pointer shows only for Tarrows that aim with it") {
    for (std::string id : {"tarrow1", "tarrow2", "tarrow3", "tarrow4"}) {
        CAPTURE(id);
        Night night;
        night.spoil = [&](LevelStartData& data) { playAs(data, id, 3); };
        night.start();
        night.seconds(8);
        night.tap("ui_left");
        night.seconds(0.2);
        CHECK(input().isPointerShown() == (id == "tarrow2" || id == "tarrow3"));
    }
}
