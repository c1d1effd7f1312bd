// The hook of the third Tarrow, the jumper: what it sticks to, how it pulls, and what the jumper can do then.
#include "content/map/tile/Tile.h"
#include "content/tarrow/tarrow3/HookKunai.h"
#include "tests/jumper/Course.h"

namespace {
using Gait = Tarrow3::Gait;
using Hook = Tarrow3::HookState;

// Throws the hook in small maps drawn as text and follows the jumper through its gait and hook
// states. shaft() draws an upright corridor between walls two cells thick, with the start in the
// middle of its lowest open row: shaft(13) has 15 rows of 7 cells. Swing aims and throws by pad,
// and the cases wait for a state and then check time, place or speed. hook() leaves the rope key
// down, so a case that wants to let go must release it.
Rows shaft(int height, int width = 3) {
    std::string rock(size_t(width + 4), '1'), open = "11" + std::string(size_t(width), '.') + "11";
    Rows rows{rock};
    for (int y = 0; y < height; ++y) rows.push_back(open);
    rows.back()[size_t(2 + width / 2)] = 'T';
    rows.push_back(rock);
    return rows;
}
struct Swing : Course {
    explicit Swing(const Rows& rows) : Course(rows, 1) { aimByPad(); }
    void hook(Vec2 way) {
        jumper->aimDirectionInput = way.limitLength();
        press("tarrow3_rope", 1);
        // Two steps are enough for the press to take effect, but the hook is still on its way
        // then.
        steps(2);
    }
    Gait gait() const { return jumper->motion.gait; }
    // Looks among the jumper's siblings, where the hook is a node of its own. One that is dying
    // may still be in the list and doesn't count; null means that no hook is left.
    HookKunai* shownHook() const {
        for (auto& node : jumper->parent()->children())
            if (auto hook = as<HookKunai>(node.get()); hook && !hook->isDying()) return hook;
        return nullptr;
    }
};
} // namespace

TEST_CASE("the hook pulls a jumper twelve cells up a shaft, where it hangs until it jumps off") {
    Swing swing(shaft(13));
    swing.hook({0, -1});
    CHECK(swing.jumper->motion.hook == Hook::Traveling);
    double time = swing.until([&] { return swing.gait() == Gait::Hanging; }, 4);
    MESSAGE("12 cells in " << time << " s");
    CHECK(time < 1.6);
    CHECK(swing.height() > 10);
    // Waits another second to show that the jumper stays up there and isn't just passing through
    // the state.
    swing.seconds(1);
    CHECK(swing.gait() == Gait::Hanging);
    CHECK(swing.look().starts_with("hanging_"));
    swing.press("tarrow3_jump", 1);
    swing.steps(2);
    CHECK(swing.jumper->motion.hook == Hook::Idle);
    CHECK(std::abs(swing.speed().x) > 80);
    // y grows downward, so a negative speed goes up.
    CHECK(swing.speed().y < -50);
    // The state is idle at once, but the hook that is shown needs some time to get back and
    // vanish.
    swing.seconds(1.5);
    CHECK(!swing.shownHook());
}

TEST_CASE("a jumper hangs, climbs and lets go on its rope, and the hook comes back if nothing holds it") {
    SUBCASE("a hook that reaches no rock comes back") {
        // The start is in the lowest of 20 open rows, so 19 of them lie between it and the rock
        // above, too far for the hook.
        Swing swing(shaft(20));
        swing.hook({0, -1});
        CHECK(swing.until([&] { return swing.jumper->motion.hook == Hook::Idle; }, 1) < 0.5);
        CHECK(swing.gait() == Gait::Ground);
        swing.seconds(1);
        CHECK(!swing.shownHook());
    }
    SUBCASE("a hook comes back when its tile breaks") {
        Swing swing(shaft(8));
        swing.hook({0, -1});
        swing.until([&] { return swing.jumper->motion.hook == Hook::Attached; }, 1);
        // The hook's place is at the edge of the rock; three pixels further up is surely inside
        // the tile that holds it.
        Vec2i cell = Level->map->getTileCoord(swing.jumper->motion.hookPlace + Vec2(0, -3));
        Tile* tile = Level->map->getTile(cell);
        REQUIRE(tile);
        tile->hit({}, 100, "team1");
        CHECK(swing.until([&] { return swing.jumper->motion.hook == Hook::Idle; }, 1) < 0.5);
    }
    SUBCASE("a jumper that lets go keeps its speed") {
        Swing swing(shaft(10));
        swing.hook({0, -1});
        swing.until([&] { return swing.height() > 4; }, 2);
        swing.release("tarrow3_rope", 1);
        swing.steps(2);
        CHECK(swing.jumper->motion.hook == Hook::Idle);
        // Still more than 150 upward two steps after the release, so letting go doesn't brake the
        // jumper.
        CHECK(swing.speed().y < -150);
    }
    SUBCASE("a jump pressed during the pull comes once the jumper hangs") {
        Swing swing(shaft(8));
        swing.hook({0, -1});
        swing.until([&] { return swing.gait() == Gait::Pulled; }, 2);
        // The press comes too early on purpose. It must be remembered, and the height shows that
        // the jump starts near the top, not where the key went down.
        swing.press("tarrow3_jump", 1);
        CHECK(swing.until([&] { return swing.jumper->motion.leap == Tarrow3::Leap::First; }, 2) < 1);
        CHECK(swing.height() > 4);
        CHECK(std::abs(swing.speed().x) > 80);
    }
    SUBCASE("a jumper moves up and down the chain, between 10 and 200 pixels") {
        Swing swing(shaft(13));
        swing.hook({0, -1});
        swing.until([&] { return swing.gait() == Gait::Hanging; }, 4);
        auto length = [&] { return swing.place().distanceTo(swing.jumper->motion.hookPlace); };
        swing.press("ui_down", 1);
        // Three seconds are more than the way needs, so the length rests at its limit when it is
        // checked.
        swing.seconds(3);
        CHECK(length() == doctest::Approx(200).epsilon(0.02));
        swing.release("ui_down", 1);
        swing.press("ui_up", 1);
        swing.seconds(4);
        CHECK(length() < 20);
        CHECK(swing.gait() == Gait::Hanging);
    }
    SUBCASE("a jumper that reaches the floor on its chain lands") {
        // This shaft is so low that the floor comes before the end of the chain.
        Swing swing(shaft(6));
        swing.hook({0, -1});
        swing.until([&] { return swing.gait() == Gait::Hanging; }, 4);
        swing.press("ui_down", 1);
        CHECK(swing.until([&] { return swing.gait() == Gait::Ground; }, 4) < 3);
        CHECK(swing.jumper->motion.hook == Hook::Idle);
        CHECK(swing.look().starts_with("land_"));
    }
}

TEST_CASE("the hook pulls a jumper ten cells along a tunnel within 1.4 seconds") {
    Swing swing({"1111111111111111", "1T.............1", "1111111111111111"});
    swing.hook({1, 0});
    double time = swing.until([&] { return swing.cellsAside() > 10; }, 4);
    MESSAGE("10 cells in " << time << " s");
    CHECK(time < 1.4);
}

TEST_CASE("a jumper on its rope swings out to the other side of a wide hall") {
    // All 12 rows start as open ones; the first and the last are then filled with rock. The start
    // is near the left wall, which leaves room to swing to the right.
    Rows hall(12, "1........................1");
    hall.front() = hall.back() = std::string(26, '1');
    hall[10][5] = 'T';
    Swing swing(hall);
    swing.hook({1, -1});
    REQUIRE(swing.until([&] { return swing.gait() == Gait::Hanging; }, 4) < 2);
    double start = swing.place().x, farthest = start;
    Vec2 anchor = swing.jumper->motion.hookPlace;
    // A longer chain gives the jumper room to swing below the hook.
    swing.press("ui_down", 1);
    swing.seconds(0.4);
    swing.release("ui_down", 1);
    for (int i = 0; i < 180; ++i) {
        swing.steps(1);
        farthest = std::max<double>(farthest, swing.place().x);
    }
    // The jumper started to the left of the hook, so being 8 pixels to its right means that it
    // swung through.
    CHECK(farthest > anchor.x + 8);
    CHECK(swing.gait() == Gait::Hanging);
}

TEST_CASE("the hook's pull rarely gets stuck in a random mine, and always ends within three seconds") {
    // A fixed seed gives the same mines and throws in each run, so the counts can be compared.
    Random dice(3);
    int pulls = 0, stuck = 0;
    for (int mine = 0; mine < 4; ++mine) {
        Rows rows(14, std::string(24, '1'));
        for (int y = 1; y < 13; ++y)
            for (int x = 1; x < 23; ++x)
                if (dice.chance(0.8)) rows[size_t(y)][size_t(x)] = '.';
        // Set after the dice, so the start is there whatever was rolled for its cell.
        rows[7][12] = 'T';
        Swing swing(rows);
        for (int i = 0; i < 25; ++i) {
            // Angles from -PI to 0 are the upper half, as y grows downward.
            swing.hook(Vec2::fromAngle(dice.real(-PI, 0)));
            swing.until([&] { return swing.jumper->motion.hook != Hook::Traveling; }, 1);
            if (swing.gait() == Gait::Pulled) {
                ++pulls;
                CHECK(swing.until([&] { return swing.gait() != Gait::Pulled; }, 5) < 3);
                // Adds 1 for a pull that ended neither in hanging nor on the ground.
                stuck += swing.gait() != Gait::Hanging && swing.gait() != Gait::Ground;
            }
            swing.release("tarrow3_rope", 1);
            // The next throw starts from wherever the jumper has come to by then, not from the
            // start of the mine.
            swing.seconds(0.6);
        }
    }
    MESSAGE(stuck << " of " << pulls << " pulls got stuck");
    // Of the 100 throws more than 40 must lead to a pull, or the share below would say little.
    CHECK(pulls > 40);
    // Less than a sixth: of 60 pulls, 9 may get stuck, but not 10.
    CHECK(stuck * 6 < pulls);
}
