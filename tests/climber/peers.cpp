// The same climbers on every machine.
#include "content/tarrow/TarrowSynchronizer.h"
#include "game/Tarrows.h"
#include "systems/network/Network.h"
#include "systems/network/PackedByteStream.h"
#include "tests/Party.h"
#include "tests/climber/Course.h"
#include <algorithm>

namespace {
// Closed on all sides, with enough height for several jumps in a row and a wall at either end to
// slide on.
const Rows ROOM{"1111111111111111111111", "1....................1", "1....................1",
                "1....................1", "1....................1", "1....................1",
                "1..........T.........1", "1111111111111111111111"};

// Holds one game for each machine in a single process. Indexing with a machine makes its Tarrows,
// Network, Data and Level the current ones, so the order of these calls decides whose state the
// next line touches.
class Rope : public Party { // of climbers; the first is the host
public:
    // The last "late" machines stay outside until the test calls enter for them: with two clients
    // and late = 1, machines 0 and 1 enter here and machine 2 does not.
    explicit Rope(int clients, Weather weather = {}, size_t late = 0) : Party(clients, weather) {
        for (size_t i = 0; i + late < size(); ++i) enter(i);
        steps(30);
    }
    // Who has the level is told of the others there, and they of it.
    void enter(size_t machine) {
        std::vector<int> ids;
        for (size_t other = 0; other < size(); ++other) ids.push_back(id(other));
        makeServices((*this)[machine]);
        Network->setStepping(true);
        // A client starts from a copy of the host's data, which the host stores further down when
        // it enters. The host must therefore come first, and the deep copy keeps the machines from
        // sharing one Dict.
        if (machine > 0) Data->replaceAll(properties.deepCopy());
        auto trial = digCourse(ROOM);
        for (size_t other = 0; other < size(); ++other)
            REQUIRE(trial->join("player" + std::to_string(other + 1), ids[other], trial->firstPlace()));
        Tarrows->initialTarrowsSpawned();
        if (machine == 0) properties = Data->serialize();
        // Makes machine "one" know machine "of" as a client that is already in the level, as no
        // real meeting takes place here.
        auto tell = [&](size_t one, size_t of) {
            (*this)[one];
            auto client = std::make_shared<Client>();
            client->peer_id = ids[of], client->connection_state = LEVEL_STAGE_SYNC;
            Network->clients.push_back(client);
        };
        // Runs both ways for each machine already inside. The new one is added to the list only at
        // the end, so it is never told of itself.
        for (size_t other : present) tell(machine, other), tell(other, machine);
        (*this)[0];
        // The newcomer takes over the host's tick count, as news is dated by ticks and the clocks
        // would otherwise disagree.
        int64_t tick = Network->tick_count;
        (*this)[machine];
        Network->tick_count = tick;
        present.push_back(machine);
    }
    // A picture for two steps.
    void pictures(int count) {
        while (count-- > 0)
            for (auto& game : games) game->frame(2 * STEP);
    }
    // Counts players from 0, so player 1 is "player2". The chosen machine stays the current one
    // afterwards.
    Tarrow3* climber(size_t machine, size_t player) {
        (*this)[machine];
        return as<Tarrow3>(Tarrows->getTarrow("player" + std::to_string(player + 1)));
    }

private:
    std::vector<size_t> present;
    Dict properties;
};

using Pose = std::pair<std::string, int>; // its animation, and the side of the wall that it clings to
Pose poseOf(const Tarrow3* climber) { return {climber->tarrow_sprite->animation(), climber->wallSide()}; }
} // namespace

TEST_CASE("200 jumps, slides and landings of a client: all hear each jump once and see its pose") {
    Rope rope(2, {.delay = 0.1, .loss = 0.05});
    rope.pictures(150); // the buffers have settled
    Tarrow3* player = rope.climber(1, 1);
    std::map<size_t, int> heard;
    std::vector<Pose> before; // the last one first
    for (size_t machine : {0, 2}) {
        auto copy = rope.climber(machine, 1);
        // Which sound a jump makes depends on its kind, so all five add to the same count.
        for (auto name :
             {"Jumpsound", "DoublejumpSound", "TriplejumpSound", "QuadrupleJumpSound", "WallJumpSound"})
            copy->child<Sound>(name)->sound_duration_elapsed.connect(copy,
                                                                     [&heard, machine] { ++heard[machine]; });
    }
    int jumps = 0, steps = 0;
    // Only a change of this counter is looked for, so it does no harm if its eight bits wrap from
    // 255 to 0.
    uint8_t leaps = player->motion.leaps;
    std::map<size_t, std::map<int, int>> same; // by machine and lateness
    // The upper bound ends the loop if the climber should stop jumping; the count of 200 below
    // then fails.
    for (int step = 0; jumps < 200 && step < 20'000; ++step) {
        player = rope.climber(1, 1);
        // A jump is pressed every 20 rounds and held for 6, and the direction turns every 200:
        // right in rounds 0 to 199, left in 200 to 399.
        int beat = step % 20, side = step / 200 % 2 ? -1 : 1;
        player->moveDirectionInput = {double(side), 0};
        // Only ever sets the press, so one that the climber has not used yet is not wiped out by
        // the next round.
        player->justPressedUp |= beat == 0;
        player->pressingUp = beat < 6;
        rope.pictures(1);
        // exchange stores the new count and returns the old one, so the comparison is true once
        // for each change.
        if (std::exchange(leaps, player->motion.leaps) != player->motion.leaps) ++jumps;
        before.insert(before.begin(), poseOf(player));
        if (before.size() > 40) before.pop_back();
        ++steps;
        for (size_t machine : {0, 2}) {
            Pose shown = poseOf(rope.climber(machine, 1));
            for (size_t late = 1; late + 1 < before.size(); ++late) // a picture more or less is nothing
                same[machine][int(late)] +=
                    std::find(&before[late - 1], &before[late + 1] + 1, shown) != &before[late + 1] + 1;
        }
    }
    // The last jumps are still on their way to the others and their sounds have to run, so
    // counting ends only after this.
    rope.pictures(60);
    CHECK(jumps == 200);
    for (size_t machine : {0, 2}) {
        int best = 0;
        // How late a copy runs is not fixed in advance. The lateness with the most matches is
        // taken, and this single one must fit 95 % of the steps, so a copy whose delay wanders
        // fails.
        for (auto [late, count] : same[machine]) best = std::max(best, count);
        MESSAGE("machine " << machine << ": " << 100.0 * best / steps << " % of steps, " << heard[machine]
                           << " jumps heard");
        CHECK(best >= 0.95 * steps);
        CHECK(heard[machine] == jumps);
    }
}

TEST_CASE("who joins in the middle hears no jump of before, and sees the slide that goes on") {
    Rope rope(2, {.delay = 0.05}, 1);
    for (int round = 0; round < 3; ++round) {
        rope.climber(1, 1)->justPressedUp = true;
        rope.steps(40);
    }
    rope.climber(1, 1)->setPosition({220, 110});
    rope.climber(1, 1)->moveDirectionInput = {1, 0};
    rope.enter(2);
    auto copy = rope.climber(2, 1);
    int heard = 0;
    // Connected before the newcomer makes its first step, so a late echo of the three earlier
    // jumps would be counted.
    copy->child<Sound>("Jumpsound")->sound_duration_elapsed.connect(copy, [&] { ++heard; });
    rope.steps(60);
    CHECK(heard == 0);
    CHECK(rope.climber(2, 1)->motion.gait == rope.climber(1, 1)->motion.gait);
}

TEST_CASE("bad news of a climber is refused whole, and the next good one works") {
    Rope rope(1);
    rope.steps(60);
    // Sends one hand-made message from the client about the given player and returns how many the
    // host refused. The full length is 25 bytes here; 24 cuts off the last one.
    auto refusals = [&](size_t player, size_t length, Vec2 place, Vec2 stick) {
        Vec2 before = rope.climber(0, player)->globalPosition();
        uint64_t refused = net().refused;
        PackedByteStream out;
        // This also makes the client the current machine, so the tick count and the call below are
        // the client's.
        auto sync = rope.climber(1, player)->synchronizer;
        out.encode_vector(place), out.encode_vector(stick), out.encode_vector({}), out.encode_u8(0);
        out.data.resize(length);
        // Dated 100 ticks ahead, so that the message is not passed over as old news.
        Call(sync, "_unreliable_remote_set_data", {Network->tick_count + 100, out.data}).to(HOST);
        // The client's frame has to come first: it sends what the host then reads in its own.
        rope[1].frame(STEP);
        rope[0].frame(STEP);
        CHECK(rope.climber(0, player)->globalPosition().distanceTo(before) < 0.01);
        return net().refused - refused;
    };
    Vec2 there(40, 200);
    // In turn: a message that is too short, a place that is not a number, and a stick pushed far
    // beyond its range.
    CHECK(refusals(1, 24, there, {}) == 1);
    CHECK(refusals(1, 25, {NAN, 0}, {}) == 1);
    CHECK(refusals(1, 25, there, {50, 0}) == 1);
    CHECK(refusals(0, 25, there, {}) == 1); // that one is the host's
    // Ordinary input after the four refusals must still move the host's copy.
    rope.climber(1, 1)->moveDirectionInput = {1, 0};
    rope.steps(200);
    CHECK(rope.climber(0, 1)->globalPosition().x > 60);
}
