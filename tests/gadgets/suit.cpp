// Gadgets that Tarrows wear, each used in a mine by the keys of its player.
#include "content/gadgets/onewayteleporter/TeleporterEye.h"
#include "content/gadgets/suitblaster/SuitblasterExplosion.h"
#include "content/map/Map.h"
#include "content/map/tile/Tile.h"
#include "content/tarrow/Tarrow.h"
#include "engine/scene/Scene.h"
#include "game/Tarrows.h"
#include "tests/hunt/Hunt.h"

namespace {
const std::string WEARER = "player2"; // the client's player

// One host and one client, whose player wears the gadget. wait, press and descend leave the host
// current, while wearer leaves the machine it was asked for. Call host() before using Data or
// Level after wearer.
struct Suited : Hunt {
    explicit Suited(const std::string& gadget, const Spoil& spoil = {}) : Hunt(1, withMeeting(), spoil) {
        // The upgrade is added on both machines by hand, with the player's name in front, for
        // example "player2.suitblaster".
        for (size_t i : {0, 1}) {
            (*this)[i];
            GameWorld->addUpgrade(WEARER + "." + gadget, "team1");
        }
        wait(0.2);
    }
    void wait(double time) { seconds(time), host(); }
    void host() { (*this)[0]; }
    Tarrow* wearer(size_t machine) {
        (*this)[machine];
        return Tarrows->getTarrow(WEARER);
    }
    // Opens the shaft to the given depth, and puts the player there.
    Vec2i descend(int depth) {
        host();
        for (int y = -1; y <= depth; ++y) {
            if (Tile* tile = Level->map->getTile({0, y})) tile->hit({0, 1}, tile->health, "team1");
            wait(0.3);
        }
        Vec2 place = Level->map->getTilePos({0, depth});
        wearer(1)->teleport(place);
        seconds(0.5);
        CHECK((wearer(0)->position() - place).length() < 20);
        host();
        return {0, depth};
    }
    // Taps the key on the client and gives the host 0.1 seconds to learn of it.
    void press(const char* action) {
        (*this)[1].tap(action);
        seconds(0.1);
        host();
    }
    static double charge() { return Data->real(WEARER + ".suitblaster.charge"); }
    // Counts the centre too, so 9 means that all eight neighbours are open. Each open cell adds 1.
    static int openAround(Vec2i cell) {
        int open = 0;
        for (int y = -1; y <= 1; ++y)
            for (int x = -1; x <= 1; ++x) open += Level->map->isTileEmpty(cell + Vec2i(x, y));
        return open;
    }
};
} // namespace

TEST_CASE("the suit blaster opens the eight cells around its wearer, once for each charge") {
    Suited suit("suitblaster");
    CHECK(Suited::charge() == 1);
    Vec2i cell = suit.descend(5);
    CHECK(Suited::openAround(cell) < 5);
    suit.press("tarrow_gadget1");
    // A little above zero is allowed, because the charge grows again between battles.
    CHECK(Suited::charge() < 0.1);
    suit.wait(1.5);
    for (size_t i : {0, 1}) {
        suit[i];
        CHECK(Suited::openAround(cell) == 9);
    }
    suit.host();
    Data->apply("team1.suitblaster.maxcharge", 3);
    // The order matters: raising the maximum also fills the added room, so the charge is set
    // afterwards to start from exactly 2.5.
    Data->apply(WEARER + ".suitblaster.charge", 2.5);
    // Each blast costs a whole charge: 2.5, 1.5, 0.5, and then the last two presses do nothing.
    // With the blast from before, that makes three in the statistics.
    for (int i = 0; i < 4; ++i) suit.press("tarrow_gadget1");
    CHECK(Suited::charge() == doctest::Approx(0.5).epsilon(0.1));
    CHECK(GameWorld->runStats["team1.suitblasts_used"].whole() == 3);
}

TEST_CASE("all machines see a suit blast in the same place, also if its wearer flies on") {
    Suited suit("suitblaster");
    suit.descend(9);
    suit.road->weather = {.delay = 0.1};
    // This holds the key down on the client, unlike tap, so the wearer keeps flying up the shaft
    // before, during and after the blast.
    suit[1].press("ui_up");
    suit.wait(0.3);
    suit[1].tap("tarrow_gadget1");
    suit.wait(0.5);
    Vec2 places[2];
    for (size_t i : {0, 1}) {
        suit[i];
        auto blast = Level->map->child<SuitblasterExplosion>();
        REQUIRE(blast);
        places[i] = blast->position();
    }
    // With the delay the host sees the wearer lower in the shaft than the client does. A blast
    // placed by each machine's own view of the wearer would differ by more than 1.
    CHECK(places[0].distanceTo(places[1]) < 1);
}

TEST_CASE("the suit blaster recharges only between battles, and added room for charges comes filled") {
    Suited suit("suitblaster");
    Data->apply(WEARER + ".suitblaster.charge", 0);
    Data->apply("team1.monsters.wavebattle", true);
    suit.wait(2);
    CHECK(Suited::charge() == 0);
    Data->apply("team1.monsters.wavebattle", false);
    double before = Suited::charge();
    suit.wait(6);
    // A full charge takes the time between two waves. If that were 120 seconds, six seconds would
    // add 0.05.
    CHECK(Suited::charge() - before ==
          doctest::Approx(6 / GameWorld->getTimeBetweenWaves("team1")).epsilon(0.05));
    Data->apply(WEARER + ".suitblaster.charge", 0.5);
    // One more place adds one charge, 0.5 + 1 = 1.5, and taking it away removes one again. Merely
    // limiting the charge to the new maximum would leave 1 instead of 0.5. No time passes in
    // between, so recharging plays no part.
    Data->apply("team1.suitblaster.maxcharge", 2);
    CHECK(Suited::charge() == doctest::Approx(1.5));
    Data->apply("team1.suitblaster.maxcharge", 1);
    CHECK(Suited::charge() == doctest::Approx(0.5));
}

TEST_CASE("the suit blaster's straight blast goes to the side that is nearest to the stick's direction") {
    constexpr int WAYS = 16, DISTANCE = 9;
    // Gives each of the 16 directions its own hole in a grid of four by four, nine cells apart, so
    // that blasts don't reach each other's walls. Way 6 gets (2, 2) * 9 = (18, 18).
    auto holeOf = [](int way) { return Vec2i(way % 4, way / 4 + 1) * DISTANCE; };
    Suited suit("suitblaster", [&](LevelStartData& data) {
        auto& mine = *data.tileData;
        for (int y = 0; y < 6 * DISTANCE; ++y)
            for (int x = -DISTANCE; x < 5 * DISTANCE; ++x) {
                mine.setBiomev({x, y}, 0);
                mine.setHardnessv({x, y}, HARDNESS_SOFT);
                mine.setResourcev({x, y}, TILE_DIRT_START);
            }
        // Comes after the filling loop, which would otherwise close the holes again.
        for (int way = 0; way < WAYS; ++way) mine.setResourcev(holeOf(way), TILE_EMPTY);
    });
    Data->apply("team1.suitblaster.directionalexplosions", true);
    for (int way = 0; way < WAYS; ++way) {
        auto blast = makeScene<SuitblasterExplosion>("content/gadgets/suitblaster/SuitblasterExplosion");
        blast->teamId = "team1";
        for (Vec2i side : {Vec2i(1, 0), Vec2i(0, 1), Vec2i(-1, 0), Vec2i(0, -1)})
            Level->map->revealTile(Vec2(holeOf(way) + side));
        blast->setPosition(Level->map->getTilePos(holeOf(way)));
        // Steps of 22.5 degrees. As y points down, growing angles turn clockwise: way 4 is 90
        // degrees, straight down. The direction is set before the blast enters the map.
        blast->dir = Vec2::fromAngle(way * 2 * PI / WAYS);
        Level->map->add(blast);
    }
    suit.wait(1.5);
    const std::string SIDES = "rrrdddd"
                              "lll"
                              "uuuu"
                              "rr"; // clockwise from the right; diagonals on the left count as up or down
    for (int way = 0; way < WAYS; ++way) {
        CAPTURE(way);
        for (auto [name, side] :
             {std::pair('r', Vec2i(1, 0)), {'d', Vec2i(0, 1)}, {'l', Vec2i(-1, 0)}, {'u', Vec2i(0, -1)}})
            CHECK(Level->map->isTileEmpty(holeOf(way) + side) == (SIDES[size_t(way)] == name));
    }
}

TEST_CASE("a player can return to an eye in the mine once, also after an aborted attempt") {
    Suited suit("tarrowonewayteleporter");
    // Like wearer, this leaves the machine it was asked for as the current one.
    auto eyes = [&](size_t machine) {
        suit[machine];
        return tree().group(TeleporterEye::groupOf(WEARER)).size();
    };
    auto place = [&](size_t machine) { return suit.wearer(machine)->position(); };
    suit.press("tarrow_gadget2"); // the gadget doesn't work in the Kolv
    CHECK(eyes(0) == 0);
    suit.descend(5);
    suit.press("tarrow_gadget2");
    for (size_t i : {0, 1}) CHECK(eyes(i) == 1);
    // A machine that joins after the eye was left must be told of it as well.
    size_t late = suit.come();
    CHECK(eyes(late) == 1);

    Vec2 eye = place(0), away = eye - Vec2(0, 96);
    suit.wearer(1)->teleport(away);
    suit.wait(0.3);
    suit.press("tarrow_gadget2");
    // press has let 0.1 seconds pass, so the attempt is under way when the client aborts it. The
    // player must then stay where he is and be free to move, and the eye must remain for another
    // attempt.
    suit.wearer(1)->useTryCancelDisable();
    suit.wait(1.5);
    CHECK((place(0) - away).length() < 20);
    CHECK_FALSE(suit.wearer(1)->disabled);
    CHECK(eyes(0) == 1);
    suit.host();
    CHECK(Data->flag(WEARER + ".tarrow.onewayteleporterportalpresent"));

    suit.press("tarrow_gadget2");
    suit.wait(2);
    // The casts give the list a single type, as late is a size_t.
    for (size_t i : {size_t(0), size_t(1), late}) {
        CHECK((place(i) - eye).length() < 20);
        CHECK(eyes(i) == 0);
    }
    // The loop ended on the late machine, and the values are to be read from the host.
    suit.host();
    CHECK(Data->real(WEARER + ".tarrow.onewayteleportercooldown") > 50);
    CHECK_FALSE(Data->flag(WEARER + ".tarrow.onewayteleporterportalpresent"));
    suit.press("tarrow_gadget2"); // the gadget is still cooling down
    CHECK(eyes(0) == 0);
    suit.host();
    // the upgrade also shortens a cooldown that is running
    GameWorld->serverAddUpgrade("team1.tarrowonewayteleporterquick1", "team1");
    suit.wait(0.2);
    // The cooldown was above 50 a moment ago, and far less than ten seconds have passed, so the
    // drop to 40 must come from the upgrade.
    CHECK(Data->real(WEARER + ".tarrow.onewayteleportercooldown") <= 40);
}

TEST_CASE("an eye in the mine also serves the next player of its Tarrow") {
    Suited suit("tarrowonewayteleporter");
    suit.descend(5);
    suit.press("tarrow_gadget2");
    Vec2 eye = suit.wearer(0)->position();
    suit.wearer(1)->teleport(eye - Vec2(0, 96));
    suit.wait(0.5);
    suit[1];
    // Closes the session of the client, which is current here. The host then gets a second to
    // notice before the client's game is removed.
    Network->closeSession();
    suit.seconds(1);
    suit.games.pop_back();
    // With the old game removed, the newcomer gets index 1 again, and the next line makes sure
    // that it plays the same Tarrow.
    REQUIRE(suit.come() == 1);
    REQUIRE(suit.wearer(1)->isPlayedHere());
    // The new player must start well away from the eye, or being close to it at the end would
    // prove nothing.
    CHECK(suit.wearer(1)->position().distanceTo(eye) > 60);
    suit.press("tarrow_gadget2");
    suit.wait(2);
    for (size_t i : {0, 1}) CHECK(suit.wearer(i)->position().distanceTo(eye) < 20);
}
