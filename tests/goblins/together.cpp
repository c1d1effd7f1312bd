// Goblins on several machines, over a bad line.
#include "tests/Until.h"
#include "tests/goblins/Colony.h"
#include "tests/loadout/Visit.h"
#include <deque>

namespace {
// Checks that host and clients agree about goblins, first over a line with delay and losses, then
// for shared holes, refused calls and saved records. Selecting a machine with colony.on()
// redirects the globals, so values to be compared are copied before the next machine is selected.
// The host decides: clients send it their requests, and it sends states back. Clients therefore
// lag behind, and the first test compares their goblins with where the host's goblins have lately
// been. The last test looks at a goblin's load in the hall.
const Weather STORM{.delay = 0.05, .loss = 0.05, .mostLosses = 2}; // 100 ms there and back
constexpr double LATEST_NEWS_SECONDS = 0.5; // a message that was lost twice takes 0.45 s
} // namespace

TEST_CASE("all machines see the same goblins at a client's hole, also one that joins") {
    Colony colony(TUNNEL, 2, STORM);
    colony.on(0);
    Data->apply("player2.tarrow4.holesquad", 2);
    Data->apply("player2.tarrow4.holesquadduration", 15);
    Data->apply("player2.tarrow4.squadcount", 1);

    auto& mine = colony.on(1);
    Vec2 place = Level->map->getTilePos({2, 4});
    mine.spawnHole("player2", place);
    // Selects the machine and returns its own copy of the hole, or null as long as the news hasn't
    // arrived.
    auto holeAt = [&](size_t machine) {
        colony.on(machine);
        return tree().first<GoblinBurrow>("goblin_holes");
    };
    for (size_t machine : {0, 1, 2}) REQUIRE(until(colony, [&] { return holeAt(machine); }));
    auto hole = holeAt(1);
    // The client punches with pauses of 20 steps, and each punch has to reach the others over the
    // bad line.
    for (int i = 0; i < 6; ++i) hole->receivePunch(), colony.steps(20);
    for (size_t machine : {0, 1, 2})
        CHECK(until(colony, [&] { return holeAt(machine)->digAnimationPending; }));
    colony.seconds(6);
    for (size_t machine : {0, 1, 2}) CHECK(holeAt(machine)->holeState == GoblinHole::DUG_OUT);

    colony.on(0);
    for (int i = 0; i < 8; ++i) spawn("iron", Level->map->getTilePos({i - 5, 4}));
    auto& calls = colony.on(1);
    calls.networkTriggerSquad(Tarrows->getTarrow("player2"), holeAt(1));
    int same = 0, seen = 0, near = 0, held = 0, carried = 0;
    std::map<uint32_t, std::deque<Vec2>> trails; // where each goblin of the host was lately
    for (int i = 0; i < 300; ++i) {
        colony.steps(6);
        // What the host says in this round, copied by UID for the comparison with both clients.
        std::map<uint32_t, GoblinState> told;
        for (auto goblin : colony.on(0).all()) {
            told[goblin->UID] = goblin->now();
            auto& trail = trails[goblin->UID];
            trail.push_back(goblin->globalPosition());
            // Keeps about the last half second of samples. At 60 steps a second, that is six
            // places, one for every 0.1 s.
            if (double(trail.size()) > LATEST_NEWS_SECONDS / (6 * STEP) + 1) trail.pop_front();
        }
        for (size_t machine : {1, 2})
            for (auto goblin : colony.on(machine).all()) {
                auto host = told.find(goblin->UID);
                // The host may already have removed a goblin that a client still shows, so such a
                // goblin isn't compared.
                if (host == told.end()) continue;
                ++seen;
                same += goblin->state == host->second.state;
                // The client may show any place the host's goblin has passed lately, since its
                // news is late. A tile and a half leaves room for the movement between two
                // samples.
                near += std::ranges::any_of(trails[goblin->UID], [&](Vec2 spot) {
                    return goblin->globalPosition().distanceTo(spot) < 1.5 * TILE_SIZE;
                });
                // A load is checked only when both machines name the same one, as the change
                // itself also arrives late.
                if (!goblin->isCarrying() || goblin->carriedResourceUid != host->second.carriedResourceUid)
                    continue;
                ++carried;
                Carryable* drop = Level->drops->getDrop(goblin->carriedResourceUid);
                // On the way into a hole, the load disappears a moment before the goblin.
                held +=
                    drop && drop->isCarriedBy(goblin) &&
                    (goblin->state == Goblin::HOPPING_TO_HOLE || drop->isVisible() == goblin->isVisible());
            }
    }
    MESSAGE("seen ", seen, ", same ", same, ", near ", near, ", carried ", carried, ", held ", held);
    // 300 rounds on two clients make 600 looks, so this needs more than five goblins on average in
    // each.
    CHECK(seen > 3000);
    // States may differ while news is under way. Places and loads, in contrast, must be right each
    // time.
    CHECK(same > 0.85 * seen);
    CHECK(near == seen);
    CHECK(carried > 100);
    CHECK(held == carried);

    // The data that a new client gets.
    PackedByteStream out;
    colony.on(0).writeTo(out);
    size_t count = colony.on(0).all().size();
    auto& late = colony.on(2);
    // Empties the client's list, so that the goblins have to come back from the host's data.
    for (auto goblin : late.all()) goblin->free();
    colony.steps(2);
    colony.on(2);
    auto in = PackedByteStream::fromBytes(out.data);
    // No time passes between reading and counting, so no later message can fill a gap in the data.
    CHECK(late.readFrom(in));
    CHECK(late.all().size() == count);
}

TEST_CASE("two players who knock on the same hole get a squad each") {
    Colony colony(TUNNEL, 1);
    colony.on(0);
    for (auto player : {"player1", "player2"})
        for (auto [name, value] :
             {std::pair{".holesquad", 2}, {".holesquadduration", 20}, {".squadcount", 1}})
            Data->apply(player + std::string(".tarrow4"), name, value);
    auto hole = colony.dugHole({2, 4});
    // Sets player2 beside the hole on the host too, not just on its own machine in the loop below.
    Tarrows->getTarrow("player2")->setPosition(hole->globalPosition());
    for (size_t machine : {0, 1}) {
        auto& goblins = colony.on(machine);
        auto tarrow = Tarrows->getTarrow(machine ? "player2" : "player1");
        tarrow->setPosition(hole->globalPosition());
        goblins.networkTriggerSquad(tarrow, tree().first<GoblinBurrow>("goblin_holes"));
    }
    colony.seconds(6);
    // Two goblins for each of the two players, though they share one hole.
    CHECK(std::ranges::count_if(colony.on(0).all(), &Goblin::isSquadGoblin) == 4);
}

TEST_CASE("invalid calls about goblins change nothing, and the next valid one works") {
    Colony colony(TUNNEL, 1);
    colony.on(0);
    Vec2 place = Level->map->getTilePos({2, 4});
    // Sends a call from the client to the host and returns how many calls the host refused
    // meanwhile. The host is selected both times because each machine has its own counter.
    auto refusals = [&](std::string_view operation, std::vector<Value> arguments) {
        colony.on(0);
        uint64_t before = net().refused;
        Call(&colony.on(1), operation, std::move(arguments)).to(HOST);
        colony.steps(4);
        colony.on(0);
        return net().refused - before;
    };
    auto holes = [&] { return colony.on(0), tree().group("goblin_holes").size(); };
    CHECK(refusals("client_register_hole", {"player1", place}) == 1); // a hole of another player
    // a place inside the rock
    CHECK(refusals("client_register_hole", {"player2", Level->map->getTilePos({2, 5})}) == 1);
    // a place far away
    CHECK(refusals("client_register_hole", {"player2", Level->map->getTilePos({2, 40})}) == 1);
    // NaN compares as false with any limit, so a plain check of the distance wouldn't be enough to
    // refuse this place.
    CHECK(refusals("client_register_hole", {"player2", Vec2(NAN, 0)}) == 1);
    CHECK(refusals("network_update_hole", {Bytes{1, 2, 3}}) == 1); // only the host may make this call
    // None of the refused calls may have left a hole behind.
    CHECK(holes() == 0);
    CHECK(refusals("client_register_hole", {"player2", place}) == 0);
    CHECK(holes() == 1);
    auto uid = int64_t(tree().first<GoblinBurrow>("goblin_holes")->UID);
    // The hole exists by now, but the call names player1 and comes from the machine of player2.
    CHECK(refusals("trigger_squad", {"player1", uid}) == 1);
    CHECK(refusals("client_punch_hole", {uid}) == 0);

    // States that a broken host might send: cut short, of an unknown kind, or without a valid place.
    int peer = colony.id(1);
    GoblinState good = colony.on(0).all()[0]->now(), wild = good, lost = good;
    wild.state = GoblinState::State(20);
    lost.spot = {NAN, 0};
    for (auto state : {&good, &wild, &lost}) {
        PackedByteStream out;
        state->writeTo(out);
        // The state itself is valid here, and just its bytes are cut in half. The other two arrive
        // at full length with a wrong value inside.
        if (state == &good) out.data.resize(out.data.size() / 2);
        uint64_t before = (colony.on(1), net().refused);
        // Sent by the host, who may make this call, so it's the content that has to be refused.
        Call(&colony.on(0), "update_goblin", {out.data}).to(peer);
        colony.steps(4);
        CHECK(colony.on(1).all().size() == 4);
        CHECK(net().refused == before + 1);
    }
}

TEST_CASE("goblins at work, an unfinished hole and a squad that is half out go on after a save") {
    Rows mine = TUNNEL;
    mine[5] = "11111iiiiiiiiiii11111"; // squads don't dig ore, so this floor stays
    Colony colony(mine);
    auto& goblins = colony.on(0);
    for (auto [name, value] : {std::pair{".holesquad", 4}, {".holesquadduration", 30}, {".squadcount", 1}})
        Colony::set(name, value);
    auto hole = colony.dugHole({3, 4});
    Vec2 place = Level->map->getTilePos({-2, 4});
    Tarrows->getTarrow("player1")->setPosition(place);
    goblins.spawnHole("player1", place);
    // Two holes exist, and the one that isn't the dug hole is the new one, whatever the order of
    // the group.
    auto punched =
        as<GoblinBurrow>(tree().group("goblin_holes").back() == hole ? tree().group("goblin_holes").front()
                                                                     : tree().group("goblin_holes").back());
    for (int i = 0; i < 4; ++i) punched->receivePunch();
    Tarrows->getTarrow("player1")->setPosition(hole->globalPosition());
    goblins.networkTriggerSquad(Tarrows->getTarrow("player1"), hole);
    for (int i = 0; i < 4; ++i) spawn("iron", Level->map->getTilePos({i - 5, 4}));
    // Long enough for a part of the squad of four to come out.
    colony.seconds(3);
    colony.on(0);
    // All three records are taken before anything is freed, so they describe the same moment.
    Dict all = goblins.serialize(), first = hole->serialize(), second = punched->serialize();
    for (auto goblin : goblins.all()) goblin->free();
    hole->free(), punched->free();
    colony.steps(1);
    colony.on(0);
    std::vector<GoblinBurrow*> restored;
    // The holes are put back before the goblins are read, so that a squad still coming out finds
    // its hole. The cell is kept beside each record because the position is set here by hand.
    for (auto [record, at] : {std::pair{first, Vec2i(3, 4)}, {second, Vec2i(-2, 4)}}) {
        auto again = makeScene<GoblinBurrow>(GoblinBurrow::SCENE);
        again->teamId = "team1";
        Level->map->add(again);
        again->setPosition(Level->map->getTilePos(at));
        again->deserialize(record);
        restored.push_back(again);
    }
    CHECK(restored[0]->holeState == GoblinHole::DUG_OUT);
    CHECK(restored[1]->punchCount == 4);
    goblins.deserialize(all);
    // The two goblins of the player and at least one of the squad.
    CHECK(goblins.all().size() >= 3);
    colony.seconds(20);
    colony.on(0);
    // The members that were still to come at the time of the save have followed.
    CHECK(std::ranges::count_if(goblins.all(), &Goblin::isSquadGoblin) == 4);
    colony.seconds(60);
    colony.on(0);
    // All four lumps are home exactly once, and the squad has left after its time.
    CHECK(Data->ofOr("team1.inventory.iron", 0).real() == 4);
    CHECK(goblins.all().size() == 2);
}

TEST_CASE("a lump on a goblin's back can be taken after another Kolv was chosen in the hall") {
    Visit visit;
    GameWorld->unlockEverything();
    visit.choices()->gameModeSelected("relichunt");
    visit.seconds(1);
    visit.hall()->changeTarrow("player1", "tarrow4-skin0");
    visit.seconds(3);
    Goblin* goblin = Goblins::of("team1")->all().at(0);
    // A weak pointer, so that the test can tell whether the change of the Kolv has freed the lump.
    Weak<Carryable> lump = Level->drops->networkSpawn({.type = "iron", .position = goblin->globalPosition()});
    visit.steps(2);
    Level->drops->networkGoblinCarry(lump, goblin);
    visit.seconds(0.3);
    visit.choices()->kolvSelected("kolv3", "team1");
    visit.seconds(2);
    REQUIRE(lump);
    // It isn't enough that the lump still exists: it also needs its collision layers and must not
    // be frozen, or nobody could take it.
    CHECK(lump->layers() != 0);
    CHECK_FALSE(lump->isFrozen());
}
