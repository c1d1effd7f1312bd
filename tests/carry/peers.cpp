// Checks that drops are the same on all machines.
#include "content/drop/Drop.h"
#include "content/map/drops/DropRecord.h"
#include "systems/data/Content.h"
#include "tests/carry/Diggers.h"

namespace {
constexpr size_t HOST_SIDE = 0, CLIENT_SIDE = 1, THIRD = 2;

struct Mine : Diggers {
    using Diggers::Diggers;
    // Leaves that machine selected, and some tests call it for this alone before they use Level.
    // Gives null where the machine has no such drop.
    Carryable* get(size_t player, int uid) {
        on(player);
        return Level->drops->getDrop(uid);
    }
    int spawn(const DropSpawn& data) {
        on(HOST_SIDE);
        auto drop = Level->drops->networkSpawn(data);
        REQUIRE(drop);
        int uid = drop->UID;
        steps(3);
        return uid;
    }
    // get has to come first, since it selects the machine on which tarrow then looks up the
    // player. A missing drop counts as not carried.
    bool carries(size_t where, size_t player, int uid) {
        auto drop = get(where, uid);
        return drop && drop->isCarriedBy(tarrow(player));
    }
    size_t packetFor(size_t player) {
        int peer = id(player);
        on(HOST_SIDE);
        PackedByteStream out;
        Level->drops->synchronizer->prepareData(); // as at the beginning of each tick
        Level->drops->synchronizer->getDeltaData(peer, out);
        return out.size();
    }
};
} // namespace

TEST_CASE("drops come to rest at the same places on all machines, also over a bad line") {
    Mine party(1, {.delay = 0.05, .jitter = 0.02, .loss = 0.1});
    std::vector<int> uids;
    // The impulse falls from 20 at x 0 to 1 at x 171, so those behind are pushed harder than those
    // ahead and the drops crowd together.
    for (int i = 0; i < 20; ++i)
        uids.push_back(party.spawn(
            {.type = i % 2 ? "sand" : "iron", .position = {i * 9.0, -80}, .impulse = {20.0 - i, -30}}));
    party.steps(900);
    for (int uid : uids) {
        auto drop = party.get(HOST_SIDE, uid);
        CHECK(as<RigidBody>(drop)->isAsleep());
        Vec2 place = drop->position();
        auto copy = party.get(CLIENT_SIDE, uid);
        REQUIRE(copy);
        CHECK(copy->position().distanceTo(place) < 1);
        // A client's copy is frozen rather than asleep: Still when it rests, Moved while the host
        // reports its motion, which the packet test below counts.
        CHECK(copy->frozenKind() == RigidBody::Frozen::Still);
    }
}

TEST_CASE("a drop that was moved out of sight lies in the right place when a player comes near") {
    Mine party;
    int uid = party.spawn({.type = "gadget", .position = {0, -30}});
    // Moves the Tarrow on both machines, so that the host and the client agree on how far the
    // player is from the drop.
    auto visit = [&](double x) {
        for (size_t i : {HOST_SIDE, CLIENT_SIDE}) {
            party.on(i);
            Diggers::tarrow(CLIENT_SIDE)->setPosition({x, -30});
        }
        party.steps(200);
    };
    visit(4000);
    CHECK(!party.get(CLIENT_SIDE, uid)->isVisible());
    // The client's player is 4000 away at this moment, so the client must show the new place when
    // the player returns, not the old one at x 0.
    party.get(HOST_SIDE, uid)->teleport({90, -30});
    party.steps(200);
    visit(0);
    CHECK(party.get(CLIENT_SIDE, uid)->isVisible());
    CHECK(party.get(CLIENT_SIDE, uid)->position().distanceTo({90, -30}) < 1);
}

TEST_CASE("the host grants who takes a drop, and everybody sees it") {
    Mine party(2);
    int uid = party.spawn({.type = "iron", .position = {0, -30}});
    party.on(CLIENT_SIDE);
    Diggers::tarrow(CLIENT_SIDE)->attachCarry(Level->drops->getDrop(uid));
    // attachCarry on a client merely asks the host, so nothing is carried until the answer has
    // come back.
    CHECK(!party.carries(CLIENT_SIDE, CLIENT_SIDE, uid));
    party.steps(4);
    for (size_t i = 0; i < 3; ++i) CHECK(party.carries(i, CLIENT_SIDE, uid));

    // A client can't take or drop something for another player.
    party.on(THIRD);
    Level->drops->networkPickup(Level->drops->getDrop(uid), "player1");
    Call(Level->drops, "drop", {uid, 2}).toHost();
    Level->drops->networkThrowDrop(uid, {0, -1000});
    party.steps(4);
    // Had an attempt worked, player2 would have lost the drop, a second carrier would be counted,
    // or the throw's speed of 1000 would show.
    CHECK(party.carries(HOST_SIDE, CLIENT_SIDE, uid));
    CHECK(party.get(HOST_SIDE, uid)->carrierCount() == 1);
    CHECK(party.get(HOST_SIDE, uid)->velocity().length() < 30);

    party.on(CLIENT_SIDE);
    Diggers::tarrow(CLIENT_SIDE)->dropCarry(Level->drops->getDrop(uid));
    party.steps(4);
    for (size_t i = 0; i < 3; ++i) CHECK(!party.get(i, uid)->isCarried());

    // The host doesn't answer a request for a drop that is on its way to the Kolv.
    party.get(HOST_SIDE, uid);
    Level->drops->networkSetIndependent(Level->drops->getDrop(uid), true);
    party.on(CLIENT_SIDE);
    Diggers::tarrow(CLIENT_SIDE)->attachCarry(Level->drops->getDrop(uid));
    party.steps(4);
    for (size_t i = 0; i < 3; ++i) CHECK(!party.get(i, uid)->isCarried());

    // Nevertheless the player can ask again a moment later.
    party.get(HOST_SIDE, uid);
    Level->drops->networkSetIndependent(Level->drops->getDrop(uid), false);
    party.seconds(0.5);
    party.on(CLIENT_SIDE);
    Diggers::tarrow(CLIENT_SIDE)->attachCarry(Level->drops->getDrop(uid));
    party.steps(4);
    for (size_t i = 0; i < 3; ++i) CHECK(party.carries(i, CLIENT_SIDE, uid));
}

TEST_CASE("a player who joins sees who carries what, also if the Tarrows appear later") {
    Mine party(2);
    // This client now counts as not being in the level, so the spawns below don't reach it until
    // it reports the next stage.
    party.tellState(THIRD, STAGE_TRANSITION);
    party.on(THIRD);
    // Puts the client back to before its Tarrows were announced, so carriers named in the drops
    // can't be linked yet.
    Tarrows->hasInitialTarrowsSpawned = false;
    std::vector<int> uids;
    for (int i = 0; i < 4; ++i)
        uids.push_back(party.spawn(
            {.type = "sand", .position = {i * 15.0, -30}, .team = "team2", .carriers = {"player1"}}));
    party.get(HOST_SIDE, uids[3]);
    Level->drops->getDrop(uids[3])->hide();
    CHECK(!party.get(THIRD, uids[0]));

    party.tellState(THIRD, LOADOUT_STAGE_SYNC);
    party.steps(5);
    party.get(HOST_SIDE, uids[0]);
    // while the new client still waits for the Tarrows
    Level->drops->networkDrop(Level->drops->getDrop(uids[0]), "player1");
    // Both changes arrive while the carriers are still pending. Once the Tarrows appear, the
    // client must not hang drop 0 on player1 again or bring back drop 1, which is gone.
    Level->drops->networkFreeDrop(uids[1]);
    party.steps(5);
    party.on(THIRD);
    Tarrows->announceInitialTarrows();
    party.steps(5);
    CHECK(!party.carries(THIRD, HOST_SIDE, uids[0]));
    CHECK(!party.get(THIRD, uids[1]));
    CHECK(party.carries(THIRD, HOST_SIDE, uids[2]));
    // Spawned for team2, the drop has passed to the team of its carrier.
    CHECK(party.get(THIRD, uids[2])->teamId() == "team1");
    CHECK(!party.get(THIRD, uids[3])->isVisible());
}

TEST_CASE("a player who leaves lets go of everything") {
    Mine party;
    int uid = party.spawn({.type = "iron", .position = {50, -30}, .carriers = {"player2"}});
    CHECK(party.carries(HOST_SIDE, CLIENT_SIDE, uid));
    party.on(HOST_SIDE);
    Tarrow* tarrow = Diggers::tarrow(CLIENT_SIDE);
    // The Tarrow is unregistered first, so networkDrop has to release a carrier that can't be
    // looked up by its name any more.
    Tarrows->unregisterTarrow(tarrow);
    Level->drops->networkDrop(Level->drops->getDrop(uid), "player2");
    party.steps(3);
    CHECK(!party.get(HOST_SIDE, uid)->isCarried());
    CHECK(party.get(HOST_SIDE, uid)->maySleep());
}

TEST_CASE("moving drops take turns in small packets, resting ones cost nothing") {
    Mine party;
    party.on(HOST_SIDE);
    for (int i = 0; i < 300; ++i)
        Level->drops->networkSpawn(
            {.type = "gadget", .position = {(i % 60) * 20.0 - 600, -400 + i / 60 * 20.0}});
    party.steps(120);
    CHECK(party.packetFor(CLIENT_SIDE) == 4);

    auto all = Level->drops->getAllDrops();
    auto moving = all.begin();
    for (int i = 0; i < 40; ++i) (moving++)->second->setVelocity({0, -20});
    party.on(HOST_SIDE);
    // 512 bytes more than the 4 that a packet has when nothing moves. 512 isn't a multiple of 40,
    // so with entries of one size not all forty fit, and the rest have to wait for a later packet.
    CHECK(party.packetFor(CLIENT_SIDE) == 516);
    party.steps(2);
    party.on(CLIENT_SIDE);
    size_t told = 0;
    for (auto& [uid, drop] : Level->drops->getAllDrops())
        told += drop->frozenKind() == RigidBody::Frozen::Moved;
    CHECK(told == 40);
}

TEST_CASE("a drop's record that is cut short, unknown or not finite changes nothing") {
    Mine party;
    PackedByteStream good;
    DropRecord::of(DropSpawn{.type = "sand", .position = {100, 200}}, 77).write(good);
    CHECK(good.size() == 30);
    PackedByteStream endless;
    DropRecord::of(DropSpawn{.type = "sand", .position = {100, INFINITY}}, 77).write(endless);
    Bytes cut(good.data.begin(), good.data.end() - 1), unknown = good.data;
    unknown[2] = 200;

    party.on(HOST_SIDE);
    Drops* drops = Level->drops;
    for (auto& bytes : {cut, unknown, endless.data}) Call(drops, "spawn_from_bytes", {bytes}).toAll();
    party.steps(3);
    party.on(CLIENT_SIDE);
    CHECK(Level->drops->getAllDrops().empty());
    // The three bad records end in different ways: two calls are refused and one is logged as an
    // error.
    CHECK(party[CLIENT_SIDE].takeErrors().size() == 1);
    CHECK(net().refused == 2);

    party.on(HOST_SIDE);
    Call(drops, "spawn_from_bytes", {good.data}).toAll();
    party.steps(3);
    CHECK(party.get(CLIENT_SIDE, 77));
    party.on(HOST_SIDE);
    CHECK(!Level->drops->networkSpawn({.type = "gold"}));
    CHECK(party[HOST_SIDE].takeErrors().size() == 1);
}

TEST_CASE("a new drop never takes the id of an existing one, and none appears when all ids are in use") {
    Mine party(0);
    party.on(HOST_SIDE);
    auto first = Level->drops->networkSpawn({.type = "iron"});
    // Built by hand with a UID that is taken. trackDrop must give it another one, so that both
    // drops can be found.
    auto second = makeScene<Carryable>("content/drop/iron/IronDrop");
    second->UID = first->UID;
    Level->drops->trackDrop(second);
    CHECK(Level->drops->getDrop(first->UID) == first);
    CHECK(Level->drops->getDrop(second->UID) == second);
    CHECK(!Level->drops->hasDrop(-1));

    // try_emplace leaves the existing entries alone and fills the other ids from 0 to 65535, so
    // the search for a free one must end with null and an error.
    for (int uid = 0; uid < 65536; ++uid) Level->drops->drops.try_emplace(uid, first);
    CHECK(!Level->drops->networkSpawn({.type = "iron"}));
    CHECK(party[HOST_SIDE].takeErrors().size() == 1);
}

namespace {
struct Fuse : Drop {
    NODE(Fuse, Drop)
public:
    double burnt = 0;
    void tick(double dt) override { burnt += dt; }
};
REGISTER(Fuse, c) {}
} // namespace

TEST_CASE("a drop's clock goes on while the drop lies still, on all machines, but not in a pause") {
    Mine party;
    std::vector<Fuse*> fuses;
    for (size_t player : {HOST_SIDE, CLIENT_SIDE}) {
        party.on(player);
        auto fuse = make<Fuse>();
        fuse->add(make<Shape>())->setCircle(5);
        fuse->UID = 77, fuse->hasClock = true;
        fuse->setPosition({0, -20});
        Level->drops->add(fuse);
        Level->drops->trackDrop(fuse);
        fuses.push_back(fuse);
    }
    party.steps(3600);
    party.on(HOST_SIDE);
    CHECK(fuses[HOST_SIDE]->isAsleep());
    // 3600 steps are 60 seconds. The host's body sleeps by now, so a clock that stopped with its
    // movement would show less.
    for (Fuse* fuse : fuses) CHECK(fuse->burnt == doctest::Approx(60).epsilon(0.01));
    for (size_t player : {HOST_SIDE, CLIENT_SIDE}) {
        party.on(player);
        GameWorld->pause(true);
    }
    double before = fuses[CLIENT_SIDE]->burnt;
    party.steps(60);
    // A second of ticking would be more than the 1 percent allowed here. The reference is the
    // client's value, which must also match exactly below, while the host's may differ a little.
    for (Fuse* fuse : fuses) CHECK(fuse->burnt == doctest::Approx(before).epsilon(0.01));
    CHECK(fuses[CLIENT_SIDE]->burnt == before);
}
