// Checks that all machines show the same Tarrows.
#include "content/map/drops/DropSynchronizer.h"
#include "content/tarrow/TarrowSynchronizer.h"
#include "content/tarrow/carryline/CarryLine.h"
#include "systems/network/Network.h"
#include "tests/tarrow/Crew.h"

namespace {
// Runs several machines side by side, with machine 0 as the host, and compares what each shows of
// the same Tarrows and drops. A test acts on one machine's copy, runs enough steps for the packets
// to travel, and then reads the copies elsewhere. In drillerOf the machine that shows the Tarrow
// comes first and the player who owns it second. Drops are found on each machine by the UID that
// they got on the host.
Tarrow1* drillerOf(Crew& crew, size_t machine, size_t player) {
    return as<Tarrow1>(crew.tarrow(machine, player));
}
} // namespace

TEST_CASE("each machine shows the Tarrows of other players where they are, a moment later") {
    Crew crew(2, {.delay = 0.05});
    drillerOf(crew, 1, 1)->moveDirectionInput = {1, 0};
    crew.steps(60);
    CHECK(drillerOf(crew, 0, 1)->moveDirectionInput == Vec2(1, 0));
    CHECK(crew.place(0, 1).x > 60);
    // While the Tarrow flies, the host's copy trails its original by the delay, so it must be
    // strictly behind here; only after the stop below may the two meet.
    CHECK(crew.place(0, 1).x < crew.place(1, 1).x);
    drillerOf(crew, 1, 1)->moveDirectionInput = {};
    crew.steps(120);
    for (size_t machine : {0, 2}) CHECK(crew.place(machine, 1).distanceTo(crew.place(1, 1)) < 1);
}

TEST_CASE("a client takes a drop only once the host has said so, and both show the line") {
    Crew crew(1, {.delay = 0.05});
    Vec2 at = crew.place(0, 1);
    crew[0];
    int uid = spawn("iron", at + Vec2(5, 0))->UID;
    crew.steps(30);
    auto tarrow = drillerOf(crew, 1, 1);
    // On a client a successful press is only a request: the list stays empty, as no step has run
    // in which the host's answer could arrive.
    CHECK(tarrow->pickupHit());
    CHECK(tarrow->carriedCarryables.empty());
    crew.steps(20);
    for (size_t machine : {0, 1}) {
        CHECK(drillerOf(crew, machine, 1)->carriedCarryables.size() == 1);
        CHECK(drillerOf(crew, machine, 1)->carryLines.size() == 1);
        CHECK(Level->drops->getDrop(uid)->teamId() == "team1");
    }
    drillerOf(crew, 1, 1)->dropHit();
    crew.steps(20);
    for (size_t machine : {0, 1}) CHECK(drillerOf(crew, machine, 1)->carryLines.empty());
}

TEST_CASE("a Tarrow is moved only by valid data from its own player") {
    Crew crew;
    // Sends motion data from the client and returns how many calls the host refused meanwhile. The
    // tick lies 100 ahead, so the data can't pass for an old packet. The client's frame must run
    // before the host's, or the packet would not be there yet.
    auto refusals = [&](size_t player, const Value& motion) {
        crew.steps(5);
        Vec2 before = crew.place(0, player);
        uint64_t refused = net().refused;
        PackedByteStream out;
        out.encodeVar(motion);
        auto sync = drillerOf(crew, 1, player)->synchronizer;
        Call(sync, "_unreliable_remote_set_data", {Network->tickCount + 100, out.data}).to(HOST);
        crew[1].frame(STEP);
        crew[0].frame(STEP);
        CHECK(crew.place(0, player).distanceTo(before) < 0.01);
        return net().refused - refused;
    };
    Vec2 far(5000, 100), beyondAllMaps(1e7f, 0);
    float none = NAN;
    // Valid motion is a list of three vectors, so two and four are both wrong. The place is far
    // off so that the check in refusals would notice if the host took the data.
    CHECK(refusals(1, List{far, Vec2()}) == 1);
    CHECK(refusals(1, List{far, Vec2(), Vec2(), Vec2()}) == 1);
    CHECK(refusals(1, List{Vec2(none, 0), Vec2(), Vec2()}) == 1);
    CHECK(refusals(1, List{beyondAllMaps, Vec2(), Vec2()}) == 1);
    CHECK(refusals(1, "far away") == 1);
    CHECK(refusals(0, List{far, Vec2(), Vec2()}) == 1); // the host's Tarrow, which a client may not move

    uint64_t refused = crew[0].room<Net>().refused;
    auto driller = drillerOf(crew, 1, 1);
    Call(driller, "play_drill_anim", {none, Vec2i()}).to(HOST);
    Call(driller, "emit_sparks", {Vec2(none, 0), Vec2i(), 1.0, 0.0}).to(HOST);
    // The arguments are fine here; the call is refused because a client makes it for the host's
    // Tarrow. With the two NaN calls above that makes three.
    Call(drillerOf(crew, 1, 0), "play_drill_anim", {0.0, Vec2i()}).to(HOST);
    crew.steps(2);
    CHECK(crew[0].room<Net>().refused == refused + 3);
}

TEST_CASE("a player who joins later sees what others tow, and can pick up drops") {
    Crew crew(1, {}, LEVEL_STAGE_MAP_DATA);
    Vec2 at = crew.place(0, 0);
    crew[0];
    std::vector<int> uids;
    for (int i = 0; i < 4; ++i) uids.push_back(spawn("iron", at + Vec2(3 * i, 4))->UID);
    crew.steps(2);
    // Three of the four drops are towed before the client is in play; the fourth stays free for
    // the newcomer to pick up.
    for (int i = 0; i < 3; ++i) drillerOf(crew, 0, 0)->attachCarry(Level->drops->getDrop(uids[size_t(i)]));
    crew.steps(10);
    CHECK(drillerOf(crew, 1, 0)->carriedCarryables.empty());

    crew.beginToPlay();
    crew.steps(10);
    auto towing = drillerOf(crew, 1, 0);
    CHECK(towing->carriedCarryables.size() == 3);
    CHECK(towing->carryLines.size() == 3);
    for (auto& each : towing->carriedCarryables) CHECK(each->teamId() == "team1");
    drillerOf(crew, 1, 1)->attachCarry(Level->drops->getDrop(uids[3]));
    crew.steps(10);
    CHECK(drillerOf(crew, 0, 1)->carriedCarryables.size() == 1);
}

TEST_CASE("a guest teleports far away: its load comes along, and nobody sees it where it was") {
    constexpr int DELAY = 6; // steps that a packet takes
    for (std::string kind : {"tarrow1", "tarrow2", "tarrow3", "tarrow4"}) {
        INFO(kind);
        Crew crew(1, {.delay = DELAY * STEP}, LEVEL_STAGE_SYNC, kind);
        Vec2 start = crew.place(0, 1), goal = start + Vec2(600, 0);
        crew[0];
        int uid = spawn("iron", start + Vec2(5, 0))->UID;
        crew.steps(10);
        crew.tarrow(1, 1)->attachCarry(Level->drops->getDrop(uid));
        crew.steps(60);
        auto onAll = [&](auto act) { // runs on all machines, as if the host had called it
            act(*crew.tarrow(0, 1));
            // Until the client acts, and for 6 steps after, packets with the old place still reach
            // the host; they must not pull its copy back.
            crew.steps(DELAY);
            act(*crew.tarrow(1, 1));
        };
        onAll(
            [&](Tarrow& tarrow) { tarrow.startTeleportation(&tarrow, 0.5, tarrow.position(), goal, true); });
        crew.steps(30);
        onAll([&](Tarrow& tarrow) {
            tarrow.teleportComplete();
            tarrow.grow(0.5, 0.3);
            tarrow.teleport(goal);
        });
        double farthest = 0; // sideways only, as some loads fall on arrival
        for (int i = 0; i < 90; ++i) {
            crew.steps(1);
            Tarrow* seen = crew.tarrow(0, 1);
            double load = Level->drops->getDrop(uid)->globalPosition().x;
            farthest = std::max(farthest, std::abs(load - goal.x));
            if (seen->isVisible())
                farthest = std::max(farthest, std::abs(double(seen->globalPosition().x) - goal.x));
        }
        // Start and goal are 600 apart, so a single step with the load or a visible Tarrow at the
        // old place would give about 600 and fail.
        CHECK(farthest < 60);
        CHECK(crew.tarrow(0, 1)->carriedCarryables.size() == 1);
    }
}

TEST_CASE("a player drops out while towing: the load stays, as if nobody had had it") {
    Crew crew;
    Vec2 at = crew.place(0, 1);
    crew[0];
    int uid = spawn("iron", at + Vec2(5, 0))->UID;
    crew.steps(10);
    drillerOf(crew, 1, 1)->attachCarry(Level->drops->getDrop(uid));
    crew.steps(10);
    auto leaver = drillerOf(crew, 0, 1);
    CHECK(leaver->carriedCarryables.size() == 1);
    Tarrows->unregisterTarrow(leaver);
    leaver->kill();
    // Only the host runs on, so the client, like a machine that is gone, sends nothing more about
    // its Tarrow.
    crew[0].steps(3);
    auto load = Level->drops->getDrop(uid);
    CHECK(!load->isCarried());
    CHECK(load->linearDamping == doctest::Approx(0.1));
    CHECK(load->gravityScale == 1);
}
