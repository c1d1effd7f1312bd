// The seats at the weapons: who sits in them, and who steers the weapons.
#include "content/kolv/Foes.h"
#include "content/kolv/station/StationSynchronizer.h"
#include "content/weapons/WeaponSynchronizer.h"
#include "engine/net/Net.h"
#include "engine/render/AnimatedSprite.h"
#include "engine/scene/Scene.h"
#include "systems/options/Options.h"
#include "tests/kolv/Crew.h"
#include "tests/level/Night.h"

namespace {
// A wave of a single monster: this node is both the monster and the director of its wave.
class Pack : public Node, public WaveDirector, public Hittable {
    NODE(Pack, Node)
public:
    double hurt = 0;
    // The method is const but has to hand out a monster that can be hurt, hence the const_cast.
    // Any uid other than the 9 from monsterId() yields null.
    Hittable* getMonster(int64_t uid) const override { return uid == 9 ? const_cast<Pack*>(this) : nullptr; }
    void kolvLostHealth(double) override {}
    int64_t monsterId() const override { return 9; }
    bool canBeHit() const override { return true; }
    Vec2 getCenter() const override { return {}; }
    void hit(const std::string&, double damage, double, bool) override { hurt += damage; }
};
REGISTER(Pack, c) {}
} // namespace

REGISTER(Bridge, c) {}
REGISTER(Gun, c) {}

TEST_CASE("when two players ask for one free seat, one sits down and the other flies on") {
    Crew crew(2);
    // Both players ask before a single step has run, so each machine still sees a free seat and
    // both calls return true. The host decides only afterwards.
    for (size_t player : {1, 2}) {
        crew.on(player);
        CHECK(Crew::station()->useHit(Crew::tarrow(player)));
    }
    crew.steps(6);
    std::string first = crew.seated(0);
    CHECK(!first.empty());
    for (size_t machine = 0; machine < 3; ++machine) {
        CHECK(crew.seated(machine) == first);
        // The two flags are added as numbers: 1 means that exactly one player is inside, while 0
        // or 2 would be a lost or a doubled seat.
        int inside = Crew::tarrow(1)->isInsideStation + Crew::tarrow(2)->isInsideStation;
        CHECK(inside == 1);
        // The right to steer the gun goes with the seat, so it must lie with the peer of the
        // player who got in, and on every machine alike.
        CHECK(Crew::gun()->authority() == Tarrows->getTarrow(first)->peerId);
        CHECK(!Crew::station()->canFocusUse(Crew::tarrow(0)));
    }
}

TEST_CASE("all machines see a player sit down, fire the weapon and get up again") {
    Crew crew(1);
    crew.sitDown(1);
    crew.tap(1, "kolv_battle");
    crew[1].press("kolv1_fire"), crew[1].press("ui_left");
    crew.steps(6);
    for (size_t machine : {0, 1}) {
        // The static Crew calls take no machine as an argument, so the machine has to be chosen
        // before the gun is looked at.
        crew.on(machine);
        CHECK(Crew::gun()->started);
        CHECK(Crew::gun()->fire == 1);
    }
    CHECK(Crew::gun()->move == Vec2(-1, 0));
    // The left key is still held, so the two directions cancel out: -1 + 1 = 0.
    crew[1].press("ui_right");
    crew.steps(2);
    CHECK(Crew::gun()->move == Vec2());
    crew.tap(1, "ui_cancel"); // leads back to the seat's menu, and stops the weapon
    for (size_t machine : {0, 1}) {
        CHECK(crew.seated(machine) == "player2");
        CHECK(!Crew::gun()->started);
        CHECK(Crew::gun()->fire == 0);
    }
    // Leaving takes two cancels. The first one above only ended the battle and kept the player
    // seated; this one frees the seat and gives the gun back to the host.
    crew.tap(1, "ui_cancel");
    for (size_t machine : {0, 1}) {
        CHECK(crew.seated(machine).empty());
        CHECK(!Crew::tarrow(1)->isInsideStation);
        CHECK(Crew::gun()->authority() == HOST);
    }
}

TEST_CASE("a player who disconnects with the trigger held leaves a silent gun and a free seat") {
    Crew crew(2);
    crew.sitDown(1);
    crew.tap(1, "kolv_battle");
    crew[1].press("kolv1_fire");
    crew.steps(6);
    crew.on(1);
    // The connection closes while the fire key is down, so no release is ever sent. The remaining
    // machines have to silence the gun on their own when the Tarrow goes.
    net().close();
    for (size_t machine : {0, 2}) {
        crew.on(machine);
        Tarrow* gone = Crew::tarrow(1);
        // Taken out of the registry first and freed afterwards, so that the registry holds no
        // pointer to a node that is gone.
        Tarrows->unregisterTarrow(gone);
        gone->free();
    }
    crew.steps(6);
    for (size_t machine : {0, 2}) {
        CHECK(crew.seated(machine).empty());
        CHECK(!Crew::gun()->started);
        CHECK(Crew::gun()->fire == 0);
    }
    // A new player sitting down proves that the seat is really free, and not merely shown as
    // empty. Machine 2 plays player3, as the names count from 1 and the machines from 0.
    crew.sitDown(2);
    CHECK(crew.seated(0) == "player3");
}

TEST_CASE("a player is put out of the second station when the Kolv loses it, even in a fight") {
    Crew crew;
    CHECK(!Crew::station(1)->isVisible());
    Base::set(".kolv.secondarystation", true);
    crew.sitDown(0, 1);
    CHECK(crew.seated(0, 1) == "player1");
    // This gun is attached to the second station by hand, with a UID of its own, so that the fight
    // takes place at the station that is about to vanish.
    auto gun = make<Gun>();
    gun->teamId = "team1", gun->UID = 78;
    Base::kolv()->child("WeaponContainer")->add(gun);
    Crew::station(1)->addControlledWeapon(gun);
    crew.tap(0, "kolv_battle");
    CHECK(gun->started);
    CHECK(Kolv::weaponsStarted("team1", 1));
    // No step runs between this line and the next checks: stopping the weapon and putting the
    // player out must happen within the change of the value itself. Only the input processor gets
    // two steps to disappear.
    Base::set(".kolv.secondarystation", false);
    CHECK(!gun->started);
    CHECK(crew.seated(0, 1).empty());
    CHECK(!Crew::tarrow(0)->isInsideStation);
    crew.steps(2);
    CHECK(tree().root()->descendant<BattleInputProcessor>("BattleInputProcessor*") == nullptr);
}

TEST_CASE("a late guest sees who sits at the weapons, even if that Tarrow arrives later still") {
    Crew crew;
    crew.sitDown(0);
    PackedByteStream state;
    auto synchronizer = Crew::station()->child<Synchronizer>("Synchronizer");
    // The state is written while the first crew is still the current one. Once the newcomer
    // exists, the static Crew calls lead to its station instead.
    synchronizer->getInitialData(2, state);
    Crew newcomer;
    Tarrow* tarrow = Crew::tarrow(0);
    // Unregistered but not freed, because the same Tarrow is registered again below. In between,
    // the state names a player whom the newcomer doesn't know yet.
    Tarrows->unregisterTarrow(tarrow);
    auto in = PackedByteStream::fromBytes(state.data);
    Crew::station()->child<Synchronizer>("Synchronizer")->setInitialData(in);
    CHECK(newcomer.seated(0).empty());
    // Registering alone must fill the seat: the station has kept the name from the state, and
    // nothing is sent a second time.
    Tarrows->registerTarrow(tarrow);
    CHECK(newcomer.seated(0) == "player1");
}

TEST_CASE("forbidden calls and damaged packets about the weapons change nothing") {
    Crew crew(2);
    crew.sitDown(1);
    // Runs a deed on machine 2 while player2 holds the seat. The count of refusals is read on the
    // host before the deed, and must have grown by exactly one after it, so a call that is
    // silently lost fails the test just like one that is carried out.
    auto expect = [&](const char* what, auto deed) {
        CAPTURE(what);
        crew.on(0);
        auto before = net().refused;
        crew.on(2);
        deed();
        crew.steps(4);
        CHECK(crew.seated(0) == "player2");
        CHECK(!Crew::gun()->started);
        CHECK(net().refused == before + 1);
    };
    // The call comes from player3's machine but names player1. Only the owner of a Tarrow may ask
    // for a seat for it.
    expect("a seat for another",
           [] { Call(Crew::station(1)->synchronizer, "requestStationAuthority", {"player1"}).toHost(); });
    expect("another's seat", [] { Call(Crew::station()->synchronizer, "releaseStationAuthority").toHost(); });
    expect("another's weapon", [] { Call(Base::kolv(), "startWeapons", {0}).toHost(); });

    // The second weapon's state is longer than the packet. So the first one's must not take effect either.
    crew.on(0);
    PackedByteStream packet;
    packet.encodeU8(2);
    packet.encodeU32(77), packet.encodeU32(1), packet.encodeU8(1), packet.encodeU32(2), packet.encodeU16(0);
    // Announces 4000 bytes of state, but a single one follows.
    packet.encodeU32(78), packet.encodeU32(4000), packet.encodeU8(1);
    auto in = PackedByteStream::fromBytes(packet.data);
    Crew::station()->child<WeaponSynchronizer>()->setDeltaData(in);
    CHECK(Crew::gun()->fire == 0);

    // This packet was still on its way when the battle ended.
    PackedByteStream late;
    late.encodeU8(1), late.encodeU32(77), late.encodeU32(1), late.encodeU8(1);
    in = PackedByteStream::fromBytes(late.data);
    Crew::station()->child<WeaponSynchronizer>()->setDeltaData(in);
    CHECK(Crew::gun()->fire == 0);
}

TEST_CASE("a hit by a client's weapon hurts the host's monster once") {
    Crew crew(1);
    crew.sitDown(1);
    crew.tap(1, "kolv_battle");
    // Every machine gets its own Pack under the same uid 9. That is how a hit reported by the
    // client finds its counterpart on the host.
    for (size_t machine : {0, 1}) {
        crew.on(machine);
        auto pack = make<Pack>();
        Level->monstersByTeamId["team1"] = tree().root()->add(pack);
    }
    // The loop ended on machine 1, so this is the client's copy, and the client is the one who
    // fires.
    auto pack = as<Pack>(Level->monstersByTeamId["team1"]);
    // 3 + 4 = 7 counts at once on the client and a few steps later on the host. If a hit were sent
    // back or applied twice, one of the sums would exceed 7.
    for (double damage : {3, 4}) Crew::gun()->hitMonster(pack, "laser", damage, 0);
    CHECK(pack->hurt == 7);
    crew.steps(10);
    for (size_t machine : {0, 1}) {
        crew.on(machine);
        CHECK(as<Pack>(Level->monstersByTeamId["team1"])->hurt == 7);
    }
    crew.on(0);
    Crew::gun()->hitMonster(pack, "laser", 5, 0); // this machine doesn't use the weapon
    CHECK(as<Pack>(Level->monstersByTeamId["team1"])->hurt == 7);
}

TEST_CASE("nobody gets a seat in a second station that the Kolv doesn't have") {
    Crew crew(1);
    crew.on(1);
    // Sent straight to the host without asking the local station through useHit, so the host's own
    // check has to turn it down.
    Call(Crew::station(1)->synchronizer, "requestStationAuthority", {"player2"}).toHost();
    crew.steps(6);
    CHECK(crew.seated(0, 1) == "");
}

TEST_CASE("a seat shows its player after another kind of Tarrow has sat there") {
    Game game;
    makeServices(game);
    for (auto seat : {"kolv3/Station3", "station/SecondaryStation", "spycam/SpyCam"}) {
        CAPTURE(seat);
        auto station = makeScene(std::string("content/kolv/") + seat);
        auto guest = station->child<AnimatedSprite>("TarrowSprite");
        // All kinds pass through the same sprite one after the other, as when players take turns
        // in a seat. After each change of sheet there must be frames to show.
        for (std::string kind : {"tarrow3", "tarrow1", "tarrow4", "tarrow2"}) {
            guest->setFrames(Sheet::load("content/tarrow/" + kind + "/spriteframes-skin0-color0"));
            CHECK(guest->frameCount() > 0);
        }
        // The scene was never added to the tree, so the test has to free it itself.
        station->free();
    }
}

TEST_CASE("the down key leads from the seat straight into the mine") {
    Night night;
    night.start();
    night.seconds(3);
    Tarrow* tarrow = Tarrows->first();
    tarrow->teleport({-22, -18});
    night.steps(5);
    night.tap("ui_select");
    night.seconds(1);
    REQUIRE(tarrow->isInsideStation);
    // The key is pressed and stays down, unlike a tap. The one press has to lead out of the seat
    // and then on out of the Kolv.
    night.press("ui_down");
    night.seconds(2);
    CHECK(!tarrow->isInsideStation);
    CHECK(!tarrow->isInsideKolv);
}

TEST_CASE("the right mouse button ends a fight, except for players who aim the artillery by mouse") {
    // Each row names the kind of Kolv, whether the mouse option is on, and whether the fight goes
    // on. Only kolv3 together with the option keeps fighting; the other two rows change one of the
    // conditions each.
    for (auto [kind, aims, stays] :
         {std::tuple("kolv3", true, true), {"kolv3", false, false}, {"kolv2", true, false}}) {
        CAPTURE(kind);
        CAPTURE(aims);
        Crew crew(0, kind);
        Options->useMouseKolvGameplay = aims;
        crew.sitDown(0);
        crew.tap(0, "kolv_battle");
        auto weapon = Base::kolv()->getWeapons().at(0);
        REQUIRE(weapon->started);
        // Both halves of the click are checked: the press must already end the fight where it may,
        // and the release must not change the outcome.
        for (bool pressed : {true, false}) {
            input().push({.kind = InputEvent::Kind::MouseButton, .pressed = pressed, .button = MOUSE_RIGHT});
            crew.steps(6);
            CHECK(weapon->started == stays);
        }
    }
}
