// The second Tarrow, which shoots spheres, in a real level: a load on its way home, a shot by key press, an
// upgrade from a power core, and a continued run.
#include "content/kolv/Kolv.h"
#include "content/map/Map.h"
#include "content/map/drops/Drops.h"
#include "content/shared/Carryable.h"
#include "content/tarrow/tarrow2/BallReflectArea.h"
#include "content/tarrow/tarrow2/Bundle.h"
#include "engine/io/Json.h"
#include "game/Offers.h"
#include "game/SaveGame.h"
#include "game/Tarrows.h"
#include "game/loadout/Loadout.h"
#include "tests/level/Night.h"
#include "tests/saves/Saved.h"
#include "tests/spheres/Range.h"
#include "tests/title/Player.h"

namespace {
struct Home : Night {
    Tarrow2* tarrow;
    Home() {
        spoil = [](LevelStartData& data) { playAs(data, "tarrow2", 12); };
        start();
        seconds(4);
        tarrow = as<Tarrow2>(Tarrows->first());
        REQUIRE(tarrow);
        aimByKeys(*tarrow);
    }
    // Loads the Tarrow with ore ten rows down.
    void loadDeep(int count) {
        // Rows count from 0, so row 9 is the tenth.
        tarrow->teleport(Level->map->getTilePos({0, 9}));
        // The ore is laid out in three columns 5 pixels apart and five rows 6 pixels apart. Piece
        // 7 gets x = 7 % 3 * 5 - 5 = 0 and y = -6 * 2 = -12; from piece 15 on, the places repeat.
        for (int i = 0; i < count; ++i) {
            auto ore = Level->drops->networkSpawn(
                {.type = "iron",
                 .position = tarrow->globalPosition() + Vec2(i % 3 * 5 - 5, -6 * (i / 3 % 5))});
            REQUIRE(ore);
            steps(1);
            tarrow->attachCarry(ore);
        }
        seconds(0.5);
    }
    double stock() const { return double(Data->getInventory("iron", "team1")); }
};
} // namespace

TEST_CASE("shot up the shaft, a load finds home by itself") {
    // The pairs hold the number of loads and the seconds allowed: 8 within 15, 20 within 21. The
    // first one names std::pair because the type of the list is deduced from it.
    for (auto [count, time] : {std::pair(8, 15), {20, 21}}) {
        Home home;
        home.loadDeep(count);
        // Read while the load still hangs on the Tarrow, so that iron already in stock doesn't
        // count as delivered.
        double before = home.stock();
        home.press("ui_up");
        home.steps(2);
        home.tap("tarrow2_gravityball");
        home.steps(3);
        CHECK(home.tarrow->carriedCarryables.empty());
        home.release("ui_up");
        home.press("ui_down"); // the player digs on
        // Counts game time, not real time. The loop gives up at 40 seconds, above both limits, so
        // a load that gets stuck fails the check instead of hanging the test.
        double taken = 0;
        while (home.stock() < before + count && taken < 40) home.steps(1), taken += STEP;
        CHECK(taken < time);
        // The Tarrow began in row 9, so a row beyond 10 proves that it dug on while the load
        // travelled without it.
        CHECK(Level->map->getTileCoord(home.tarrow->globalPosition()).y > 10);
    }
}

TEST_CASE("a short key press shoots a sphere into the rock ahead") {
    Home home;
    home.tarrow->teleport(Level->map->getTilePos({0, 5}));
    // Set by hand so that the shot doesn't depend on recharging, and so that 0 afterwards means
    // exactly this sphere was spent.
    home.tarrow->remainingSpheres = 1;
    home.press("ui_right");
    home.steps(1);
    home.press("tarrow2_gravityball");
    home.steps(4);
    home.release("tarrow2_gravityball");
    home.steps(1);
    CHECK(home.tarrow->remainingSpheres == 0);
    REQUIRE(home.tarrow->pinballs.size() == 1);
    CHECK(home.tarrow->pinballs[0]->velocity().x > 100);
}

TEST_CASE("a power core may offer the upgrade that makes spheres hit a wider area") {
    Home home;
    // A count this high is there so that the offer isn't cut down to a few choices, which would
    // leave the check to chance.
    Data->apply("team1.artifacts.supplementChoicesPerArtifact", 99);
    auto offers = generateSupplements("team1", "player1", {});
    CHECK(std::ranges::any_of(
        offers, [](auto& offer) { return offer->trId == "tarrow2pinballdestroyadjacenttiles"; }));
    GameWorld->addUpgrade("tarrow2pinballdestroyadjacenttiles", "player1");
    CHECK(home.tarrow->has(".tarrow2.pinballdestroyadjacenttiles"));
}

TEST_CASE("a continued run keeps spheres, a led bundle and a disc, and all of them end in time") {
    TemporaryFolder folder;
    std::vector<std::pair<int64_t, double>> flying; // each sphere with the time that it has left
    // Pairs sort by UID first, so the lists from before and after loading can be compared index by
    // index, whatever order the Tarrow keeps its spheres in.
    auto inFlight = [](const Tarrow2& tarrow) {
        std::vector<std::pair<int64_t, double>> all;
        for (Pinball* sphere : spheresOf(tarrow)) all.emplace_back(sphere->UID, sphere->lifeTime);
        std::ranges::sort(all);
        return all;
    };
    double rest;
    {
        // The first game lives in this inner block and is gone before the second one starts. What
        // the second one knows of the run comes from the copied folder.
        Home home;
        for (auto id : {"player1.tarrow2guide", "player1.tarrow2reflect1"})
            GameWorld->addUpgrade(id, "team1");
        home.loadDeep(3);
        home.tap("tarrow2_gravityball"); // sends the bundle off without aiming
        home.steps(5);
        home.press("ui_right");
        home.tarrow->remainingSpheres = 4;
        // The ten steps between the shots give the spheres different remaining lifetimes, so
        // mixed-up spheres would show in the comparison.
        for (int shot = 0; shot < 4; ++shot) home.tap("tarrow2_gravityball"), home.steps(10);
        home.release("ui_right");
        home.tarrow->collectHit();
        REQUIRE(spheresOf(*home.tarrow).size() == 4);
        // One of the four is vanishing when the run is saved, so three are expected after loading.
        spheresOf(*home.tarrow)[1]->destroy();
        home.steps(2);
        // Noted right before saving, with no step in between, so the numbers are those that go
        // into the save.
        flying = inFlight(*home.tarrow), rest = home.tarrow->ballActionCooldown;
        SaveGame->saveRollingSavegame(true);
        std::filesystem::copy(home.settings.files.player.root(), folder.path,
                              std::filesystem::copy_options::recursive |
                                  std::filesystem::copy_options::overwrite_existing);
    }
    Folder files(folder.path);
    Dict run = savedRun(files);
    List things = run.get("Objects").dict().get("100").list();
    auto sphere = std::ranges::find_if(things, [](auto& thing) { return thing.dict().has("lifeTime"); });
    REQUIRE(sphere != things.end());
    // A deep copy keeps the changes below out of the entry of the real sphere, which must still
    // load.
    Dict lost = sphere->dict().deepCopy(); // a sphere of a player who won't be there
    // The copy also gets its own UID and path, so that it is told apart from the sphere it was
    // made from.
    lost.set("playerId", "player7"), lost.set("UID", 7);
    lost.set("meta.path", lost.get("meta.path").text() + "0");
    things.push(lost);
    run.get("Objects").dict().set("100", things);
    files.writeText(NEWEST, toJson(run));

    Player player(folder);
    GameWorld->unlockElement("tarrow2");
    player.toTitle();
    REQUIRE(player.focus() == "ContinueButton");
    player.tap("ui_accept");
    // Being in the level stage isn't enough: input must have started and the save must have
    // finished loading before its contents can be compared.
    auto goesOn = [] {
        auto stage = as<LevelStage>(Level->stage);
        return stage && stage->tarrowInputStarted && !SaveGame->currentLoadingSavegame;
    };
    for (int patience = 600; patience > 0 && !goesOn(); --patience) player.steps(1);
    auto tarrow = as<Tarrow2>(Tarrows->first());
    REQUIRE(tarrow);
    auto now = inFlight(*tarrow);
    // Neither the sphere that was vanishing nor the added one of player7 may come back.
    REQUIRE(now.size() == 3);
    for (int i = 0; i < 3; ++i) {
        CHECK(now[i].first == flying[i].first);
        CHECK(now[i].second == doctest::Approx(flying[i].second).epsilon(0.1));
    }
    CHECK(tarrow->ballActionCooldown == doctest::Approx(rest).epsilon(0.1));
    CHECK(tarrow->ballReflectArea);
    REQUIRE(Level->drops->bundles.size() == 1);
    auto bundle = as<Bundle>(Level->drops->bundles.begin()->second);
    CHECK(bundle->isLed);
    CHECK(bundle->members().size() == 3);
    player.seconds(40);
    int left = 0;
    // Searches the whole group in the tree, so a sphere that no Tarrow lists would be found too.
    tree().each<Pinball>("tarrow_projectiles", [&](auto&) { ++left; });
    CHECK(left == 0);
    CHECK(!tarrow->ballReflectArea);
    CHECK(Level->drops->bundles.empty());
    CHECK(tarrow->ballActionCooldown == 0);
}
