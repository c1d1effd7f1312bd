// The hall before a run: what one finds there, and how it grows.
#include "content/kolv/Kolv.h"
#include "content/map/Map.h"
#include "tests/loadout/Visit.h"

TEST_CASE("whoever comes back stands in the hall, below a Kolv") {
    Visit visit;
    REQUIRE(visit.tarrow());
    REQUIRE(Level->getKolv("team1"));
    CHECK(Level->map->is_tile_empty(Level->map->getTileCoord(visit.tarrow()->position())));
    CHECK(Level->map->is_tile_empty({0, -1}));
}
