// What a station hands out to somebody who is flying off hangs on the same line for all.
#include "content/gadgets/converter/Converter.h"
#include "content/kolv/Kolv.h"
#include "content/map/drops/Drops.h"
#include "content/shared/Carryable.h"
#include "content/tarrow/Tarrow.h"
#include "game/Tarrows.h"
#include "tests/hunt/Hunt.h"
#include <set>

TEST_CASE("who flies off while a converter hands out its lumps has on the line what the host says") {
    constexpr double FASTEST = 235; // pixels a second: a Tarrow with all its upgrades and a fruit
    for (double delay : {0.06, 0.09}) {
        // Changes the tiles before the run starts: in column 0, row -1 becomes soft and rows -1 to
        // 10 hold no resource.
        Hunt hunt(1, withMeeting(), [](LevelStartData& data) {
            data.tileData->set_hardnessv({0, -1}, HARDNESS_SOFT);
            for (int y = -1; y < 11; ++y) data.tileData->set_resourcev({0, y}, TILE_EMPTY);
        });
        hunt.road->weather = {.delay = delay, .loss = 0.05};
        // The comma first makes that machine the current one, then looks the converter up there.
        // The machine stays current afterwards, and lines after a call rely on it, such as the one
        // that takes the guest from Tarrows->local.
        auto converter = [&](size_t machine) {
            return hunt[machine], Level->getKolv("team1")->descendant<Converter>("Converter*");
        };
        hunt[0];
        GameWorld->serverAddUpgrade("converter", "team1");
        hunt.seconds(1);
        hunt[0];
        Data->apply("team1.inventory.sand", 1);
        converter(0)->use(Tarrows->first(), int(ConversionType::COBALT_TO_IRON));
        hunt.seconds(0.5);
        // Cuts the processing short on the host alone; that the guest's converter is READY too has
        // to come over the road.
        converter(0)->processingCountdown = 0.1;
        hunt.seconds(4);
        REQUIRE(converter(1)->state == Converter::State::READY);
        Tarrow* guest = Tarrows->local.first();
        guest->teleport(converter(1)->child<Node2D>("Output")->globalPosition());
        hunt.seconds(0.3);
        CHECK(converter(1)->useHit(guest));
        Vec2 start = guest->position();
        for (int step = 0; step < 90; ++step) { // down the shaft
            hunt[1];
            // The guest sinks FASTEST * STEP further each step and stays at 240 below its start
            // once there.
            guest->setPosition(start + Vec2(0, std::min(240.0, step * FASTEST * STEP)));
            hunt.steps(1);
        }
        hunt.seconds(4);
        // Each set holds the ids of the drops that one machine sees on player2's line, so a lump
        // known to one side alone makes them differ.
        std::set<int> lines[2];
        for (size_t machine : {0, 1}) {
            hunt[machine];
            for (auto& [uid, drop] : Level->drops->get_all_drops())
                if (drop && drop->isCarriedBy(Tarrows->getTarrow("player2"))) lines[machine].insert(uid);
        }
        CHECK(lines[0] == lines[1]);
    }
}
