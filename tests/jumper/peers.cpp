// Checks that all machines show the third Tarrow, the jumper, in the same way.
#include "content/tarrow/TarrowSynchronizer.h"
#include "systems/network/PackedByteStream.h"
#include "tests/jumper/Rope.h"
#include <algorithm>

namespace {
// the animation, and the side on which the jumper clings to a wall
using Pose = std::pair<std::string, int>;
// The animation's name is copied into the pair, so a pose kept in the history below stays as it
// was when the jumper changes.
Pose poseOf(const Tarrow3* jumper) {
    return {jumper->tarrowSprite->animation(), jumper->wallSlideDirection()};
}
} // namespace

// Machine 1 steers its own jumper, and the poses it showed in the latest steps are kept. In each
// step the poses on machines 0 and 2 are compared with that history at every lateness it covers. A
// steady delay therefore passes, while a lag that keeps changing leaves no single lateness with
// enough matches.
TEST_CASE("all machines hear each of 200 jumps of a client's jumper once, and see the same pose") {
    Rope rope(2, {.delay = 0.1, .loss = 0.05});
    rope.pictures(150); // until the other machines follow the jumpers smoothly
    Tarrow3* player = rope.jumper(1, 1);
    std::map<size_t, int> heard;
    std::vector<Pose> before; // of the player's own machine, the latest first
    for (size_t machine : {0, 2}) {
        auto copy = rope.jumper(machine, 1);
        // The five sounds share one count per machine, so a jump counts whichever of them it
        // plays.
        for (auto name :
             {"Jumpsound", "DoublejumpSound", "TriplejumpSound", "QuadrupleJumpSound", "WallJumpSound"})
            copy->child<Sound>(name)->soundDurationElapsed.connect(copy,
                                                                   [&heard, machine] { ++heard[machine]; });
    }
    int jumps = 0, steps = 0;
    uint8_t leaps = player->motion.leaps;
    // same[machine][late]: in how many steps the machine showed the player's pose of `late` steps before
    std::map<size_t, std::map<int, int>> same;
    // The limit on steps ends the loop if jumps fail to happen; the check for 200 jumps then
    // reports it.
    for (int step = 0; jumps < 200 && step < 20'000; ++step) {
        player = rope.jumper(1, 1);
        // A press comes every 20 steps, and the side changes every 200: steps 0 to 199 steer
        // right, 200 to 399 left, with ten presses each.
        int beat = step % 20, side = step / 200 % 2 ? -1 : 1;
        player->moveDirectionInput = {double(side), 0};
        // Only ever sets the flag, as a plain assignment would wipe a press that the jumper has
        // not yet taken.
        player->justPressedUp |= beat == 0;
        player->pressingUp = beat < 6;
        rope.pictures(1);
        // Compares for a change and not for a greater number, because the 8-bit counter goes from
        // 255 back to 0.
        if (std::exchange(leaps, player->motion.leaps) != player->motion.leaps) ++jumps;
        before.insert(before.begin(), poseOf(player));
        // With 40 poses kept, `late` runs from 1 to 38. A lateness of 10 needs 12 poses, so it
        // misses the first 11 steps, which `steps` counts all the same.
        if (before.size() > 40) before.pop_back();
        ++steps;
        for (size_t machine : {0, 2}) {
            Pose shown = poseOf(rope.jumper(machine, 1));
            for (size_t late = 1; late + 1 < before.size(); ++late) // one step more or less doesn't matter
                same[machine][int(late)] +=
                    std::find(&before[late - 1], &before[late + 1] + 1, shown) != &before[late + 1] + 1;
        }
    }
    // Gives the sounds of the last jumps time to arrive over the slow line before they are
    // counted.
    rope.pictures(60);
    CHECK(jumps == 200);
    for (size_t machine : {0, 2}) {
        int best = 0;
        for (auto [late, count] : same[machine]) best = std::max(best, count);
        MESSAGE("machine " << machine << ": " << 100.0 * best / steps << " % of steps, " << heard[machine]
                           << " jumps heard");
        CHECK(best >= 0.95 * steps);
        CHECK(heard[machine] == jumps);
    }
}

TEST_CASE("a player who joins hears no earlier jump of a jumper, but sees the slide that goes on") {
    Rope rope(2, {.delay = 0.05}, 1);
    for (int round = 0; round < 3; ++round) {
        rope.jumper(1, 1)->justPressedUp = true;
        rope.steps(40);
    }
    rope.jumper(1, 1)->setPosition({220, 110});
    rope.jumper(1, 1)->moveDirectionInput = {1, 0};
    rope.enter(2);
    auto copy = rope.jumper(2, 1);
    int heard = 0;
    copy->child<Sound>("Jumpsound")->soundDurationElapsed.connect(copy, [&] { ++heard; });
    rope.steps(60);
    CHECK(heard == 0);
    CHECK(rope.jumper(2, 1)->motion.gait == rope.jumper(1, 1)->motion.gait);
}

TEST_CASE("an invalid state of a jumper is refused whole, and the next valid one works") {
    Rope rope(1);
    rope.steps(60);
    auto refusals = [&](size_t player, size_t length, Vec2 place, Vec2 stick) {
        Vec2 before = rope.jumper(0, player)->globalPosition();
        uint64_t refused = net().refused;
        PackedByteStream out;
        auto sync = rope.jumper(1, player)->synchronizer;
        out.encodeVector(place), out.encodeVector(stick), out.encodeVector({}), out.encodeU8(0);
        out.data.resize(length);
        Call(sync, "_unreliable_remote_set_data", {Network->tickCount + 100, out.data}).to(HOST);
        rope[1].frame(STEP);
        rope[0].frame(STEP);
        CHECK(rope.jumper(0, player)->globalPosition().distanceTo(before) < 0.01);
        return net().refused - refused;
    };
    Vec2 there(40, 200);
    CHECK(refusals(1, 24, there, {}) == 1);
    // NaN compares as false with every limit, so a test such as "distance > limit" alone would let
    // it through.
    CHECK(refusals(1, 25, {NAN, 0}, {}) == 1);
    CHECK(refusals(1, 25, there, {50, 0}) == 1);
    CHECK(refusals(0, 25, there, {}) == 1); // the host's jumper, which a client may not move
    // Steers on the client only, so the host's copy can get to the right only if the client's
    // states are accepted again after the refused ones.
    rope.jumper(1, 1)->moveDirectionInput = {1, 0};
    rope.steps(200);
    CHECK(rope.jumper(0, 1)->globalPosition().x > 60);
}
