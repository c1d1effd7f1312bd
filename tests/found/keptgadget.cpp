// The gadget kept from a lost run stands at the Kolv, and the power fails before the first wave:
// no run is saved by then, so the gadget must still be there for the next one.
#include "game/Level.h"
#include "game/SaveGame.h"
#include "tests/title/Player.h"

TEST_CASE("a kept gadget outlives a program that ends before its run was saved") {
    TemporaryFolder folder;
    auto begin = [](Player& player) {
        player.toTitle();
        player.tapAll({"ui_accept", "ui_accept"});
        REQUIRE(player.reachLevel());
        player.seconds(4);
        return holds(GameWorld->boughtUpgrades, "team1.condenser");
    };
    {
        Player player(folder);
        GameWorld->gadgetToKeep = "condenser";
        SaveGame->saveRollingMetaState();
        REQUIRE(begin(player));
    }
    Player player(folder);
    CHECK((SaveGame->has_autosave(true) || begin(player)));
}
