// A mine for two teams has two relics, each with its own switches.
#include "content/map/Map.h"
#include "content/map/chamber/relic/RelicChamber.h"
#include "content/map/chamber/relicswitch/RelicSwitchChamber.h"
#include "game/Level.h"
#include "tests/level/Night.h"

TEST_CASE("each of two relics gets two levers, though three lie nearer to one") {
    Night night;
    // The first three levers are nearest to the relic at (-1, 2), just the last to the one at (18,
    // 2). Sharing by distance alone would give 3 and 1 instead of 2 and 2.
    constexpr Vec2i RELICS[] = {{-1, 2}, {18, 2}}, LEVERS[] = {{-1, 6}, {0, 8}, {1, 10}, {20, 9}};
    // The change has to be set before start(), which hands the start data to it.
    night.spoil = [&](LevelStartData& start) {
        start.chamberPlacements[std::to_string(TILE_RELIC)] = {std::begin(RELICS), std::end(RELICS)};
        start.chamberPlacements[std::to_string(TILE_RELIC_SWITCH)] = {std::begin(LEVERS), std::end(LEVERS)};
    };
    REQUIRE(night.start(2, 2));
    night.seconds(1);
    std::vector<RelicChamber*> relics;
    tree().each<RelicChamber>("relicchamber", [&](auto& relic) { relics.push_back(&relic); });
    // The group name carries the relic's chamber id, so a lever counts for the relic it was
    // assigned to.
    REQUIRE(relics.size() == 2);
    for (auto relic : relics)
        CHECK(tree().group("relic-switch-" + std::to_string(relic->getChamberId())).size() == 2);
}
