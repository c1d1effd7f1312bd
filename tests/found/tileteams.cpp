// Whoever breaks a tile says for which team: the host counts it there, whatever it is called.
#include "content/map/Map.h"
#include "content/map/tile/Tile.h"
#include "content/map/tile/Tiles.h"
#include "engine/net/Call.h"
#include "tests/hunt/Hunt.h"

// Lets the client send the host a tile hit with an absurdly long team name, then looks at the
// host's run statistics for a key that took the name over.
TEST_CASE("a tile that a guest breaks counts for a team that plays") {
    Hunt hunt(1, withMeeting(), [](LevelStartData& data) {
        for (int y = -1; y < 3; ++y)
            data.tileData->set_hardnessv({0, y}, 0), data.tileData->set_resourcev({0, y}, TILE_EMPTY);
    });
    hunt[1];
    // A key made with this name would have over a million characters, against the 100 allowed
    // below.
    std::string team(1'000'000, 'x');
    int sent = 0;
    // The check on sent stops after the first destructable tile, so a single call goes out.
    for (auto& node : Level->map->tiles_node->children())
        if (auto tile = as<Tile>(node.get()); tile && tile->mark("destructable") && sent == 0) {
            Call(Level->map->tiles_node, "propagate_hit", {tile->coord, Vec2(0, 1), 1000.0, team, "tarrow1"})
                .toHost();
            ++sent;
        }
    REQUIRE(sent > 0);
    hunt.seconds(1);
    hunt[0];
    size_t longest = 0;
    for (auto& [key, value] : GameWorld->runStats) longest = std::max(longest, std::string(key).size());
    CHECK(longest < 100);
    for (size_t machine : {0, 1}) hunt[machine].takeErrors();
}
