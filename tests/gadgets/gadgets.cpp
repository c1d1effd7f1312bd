// The code that gadgets share, tried with a jar of water and with the power cell of the shield.
#include "content/gadgets/CellarGadget.h"
#include "content/gadgets/shield/ShieldBattery.h"
#include "content/gadgets/shield/ShieldHud.h"
#include "content/shared/StateSynchronizer.h"
#include "engine/net/Road.h"
#include "engine/render/Sprite.h"
#include "systems/audio/Sound.h"
#include "tests/kolv/Crew.h"

namespace {
// A jar that fills with water. A player who uses it takes all of it.
class Jar : public CellarGadget, public SharedUse {
    NODE(Jar, CellarGadget)
public:
    // OPEN is the highest value, and keep() passes it on as the limit for what may be read.
    enum Lid : uint8_t { SHUT, OPEN } lid = SHUT;
    int units = 0, refusals = 0, taken = 0;
    std::vector<Vec2i> drips;

    // Needs a StateSynchronizer as a child, which it tells about the change so that the other
    // machines get the new state. A jar without one, as in the save test, must have its fields set
    // directly.
    void fill() { ++units, drips.emplace_back(units, 0), lid = OPEN, child<StateSynchronizer>()->changed(); }
    bool canUse(Tarrow*, int) const override { return units > 0; }
    // Runs on each machine for a use that was granted, which is why the tests expect the same
    // count of taken on all of them. It hands out a single drop, however many units there were.
    void used(Tarrow* tarrow, int) override {
        units = 0, drips.clear(), lid = SHUT, ++taken;
        handOut("water", tarrow);
    }
    void refused(Tarrow*, int) override { ++refusals; }
    // Names the fields once for saved data and for packets, in both directions. The order matters:
    // the lid comes last, and the save test damages the last byte of a packet to spoil just the
    // lid.
    void keep(SaveRecord& save) override {
        CellarGadget::keep(save);
        save("units", units)("drips", drips)("lid", lid, OPEN);
    }
};
REGISTER(Jar, c) {}

// Puts a jar of the same name on each machine, so that at() finds the counterparts and their
// synchronizers can keep them equal. Machine 0 is the current one afterwards.
struct Jars : Crew {
    explicit Jars(int clients) : Crew(clients) {
        for (size_t i = 0; i < size(); ++i) {
            on(i);
            auto jar = make<Jar>();
            jar->setName("Jar"), jar->teamId = "team1";
            auto synchronizer = jar->add(make<StateSynchronizer>());
            synchronizer->setName("Synchronizer");
            // State goes only to clients that have reached this stage. The first test uses this to
            // keep a client out and let it in later.
            synchronizer->targetConnectionStates = LEVEL_STAGE_SYNC;
            tree().root()->add(jar);
        }
        on(0);
    }
    Jar* at(size_t i) { return (*this)[i].root()->child<Jar>("Jar"); }
    // Level belongs to the current machine, so this switches to machine i and leaves it current.
    int drops(size_t i) { return on(i), int(Level->drops->getAllDrops().size()); }
};

// A Kolv with its power cell on every machine, each with a player of the team.
struct Charged : Crew {
    // Machine 0 must come first: its data, with the upgrade, a strength of 50 and 5 units of
    // water, is stored in rules and then copied to each client before the client gets its own
    // shield.
    explicit Charged(int clients = 0) : Crew(clients) {
        for (size_t i = 0; i < size(); ++i) {
            on(i);
            if (i > 0) Data->replaceAll(rules);
            GameWorld->addUpgrade("shield", "team1");
            if (i == 0)
                set(".shield.overchargestrength", 50), set(".inventory.water", 5), rules = Data->serialize();
        }
        on(0);
    }
    // Looks on the current machine, so on() has to come first. The result is null once the gadget
    // has been removed.
    static ShieldBattery* battery() { return kolv()->descendant<ShieldBattery>("ShieldBattery"); }
    Dict rules;
};
} // namespace
REGISTER(Bridge, c) {}
REGISTER(Gun, c) {}

TEST_CASE("one of two players who press at once gets what a gadget holds, and the other is refused") {
    Jars jars(3); // the third client joins later
    jars.road->weather = {.delay = 0.1, .loss = 0.05};
    jars.on(0);
    // clients[2] belongs to machine 3. While it is still connecting, it gets neither the fills nor
    // the use.
    Network->clients[2]->connectionState = CONNECTING;
    jars.at(0)->fill(), jars.at(0)->fill();
    jars.seconds(1);
    for (size_t i : {1, 2}) CHECK(jars.at(i)->units == 2);
    // Holding the key gives three calls on each of two machines, all of which return true at
    // first. Still only one request of each player may count: one is granted and one refused, so
    // the refusals add up to 1.
    for (size_t i : {1, 2})
        for (int held = 0; held < 3; ++held) CHECK(jars.at(i)->useHold(Crew::tarrow(i)));
    jars.seconds(1);
    CHECK(jars.at(1)->refusals + jars.at(2)->refusals == 1);
    for (size_t i : {0, 1, 2}) {
        CHECK(jars.at(i)->taken == 1);
        CHECK(jars.at(i)->units == 0);
        // The two units bring one drop on each machine. A use that was carried out twice somewhere
        // would show here.
        CHECK(jars.drops(i) == 1);
    }

    // Filled while machine 3 is still left out. Once its client reaches the right stage, it must
    // get the whole present state, and not only later changes.
    jars.at(0)->fill();
    jars.on(0);
    Network->clients[2]->connectionState = LEVEL_STAGE_SYNC;
    jars.seconds(1);
    CHECK(jars.at(3)->units == 1);
    CHECK(jars.at(3)->drips == std::vector<Vec2i>{{1, 0}});
}

TEST_CASE("an invalid press at a gadget is refused and changes nothing, and a late one is just ignored") {
    Jars jars(1);
    jars.at(0)->fill();
    jars.steps(3);
    // Sends a request straight through the client's synchronizer, past the checks that useHold
    // makes on the way. The counter of refused calls on machine 0 must grow by 1 for nonsense and
    // by 0 otherwise.
    auto ask = [&](const std::string& player, int what, bool isNonsense) {
        uint64_t before = (*&jars)[0].room<Net>().refused;
        jars.at(1)->child<StateSynchronizer>()->request(player, what);
        jars.steps(3);
        CHECK(jars[0].room<Net>().refused - before == isNonsense);
    };
    ask("player1", 0, true); // a call for another player
    ask("player2", 99, true);
    jars.on(0);
    // Changes the team on machine 0 only, as that is where the request is judged.
    Crew::tarrow(1)->teamId = "team2";
    ask("player2", 0, true);
    jars.on(0);
    Crew::tarrow(1)->teamId = "team1";
    CHECK(jars.at(0)->units == 1);
    ask("player2", 0, false);
    // The first of these calls empties the jar. The second is valid but comes too late, so it
    // doesn't count as refused, and taken stays at 1.
    ask("player2", 0, false);
    CHECK(jars.at(0)->taken == 1);
}

TEST_CASE("an object's state comes back from a save, and a damaged state changes nothing") {
    Game game;
    makeServices(game);
    auto jar = game.root()->add(make<Jar>()), other = game.root()->add(make<Jar>());
    jar->units = 3, jar->drips = {{1, 0}, {2, -5}}, jar->lid = Jar::OPEN;
    Dict saved = jar->serialize();
    CHECK(saved.get("drips") == Value("[(1, 0), (2, -5)]")); // saved as text, as JSON has no type for cells
    CHECK(saved.get("meta.kind") == Value("station"));
    other->deserialize(saved);
    CHECK(other->serialize() == saved);
    // Text instead of a number, a lid above OPEN and a number instead of a list: each field must
    // keep its old value.
    other->deserialize({{"units", "many"}, {"lid", 7}, {"drips", 4}});
    CHECK(other->serialize() == saved);

    PackedByteStream packet;
    jar->writeTo(packet);
    // Tries each length from 0 to one byte less than the whole packet. Reading must fail without
    // having set a field, so nothing may be taken over before all of it has been read.
    for (size_t left = 0; left < packet.size(); ++left) {
        auto cut = PackedByteStream::fromBytes(Bytes(packet.data.begin(), packet.data.begin() + long(left)));
        Jar fresh;
        CHECK_FALSE(fresh.readFrom(cut));
        CHECK((fresh.units == 0 && fresh.drips.empty()));
    }
    packet.data.back() = 9; // 9 is no state of the lid
    auto wrong = PackedByteStream::fromBytes(packet.data);
    // The packet holds 3 units, and they are read before the broken lid. An 8 that is still there
    // afterwards proves that they were not taken over.
    other->units = 8;
    CHECK_FALSE(other->readFrom(wrong));
    CHECK(other->units == 8);
}

TEST_CASE("a gadget left of the shaft is mirrored, and mirroring it twice changes nothing") {
    Game game;
    auto gadget = make<CellarGadget>();
    auto arm = gadget->add(make<Sprite>()), hand = arm->add(make<Sprite>()),
         sign = gadget->add(make<Sprite>()), letter = sign->add(make<Sprite>());
    for (Node2D* part : std::initializer_list<Node2D*>{arm, hand, sign, letter}) part->setPosition({5, 2});
    // A part in this group turns its own picture but stays in its place, and what hangs below it
    // is left alone. The other parts also move from 5 to -5.
    sign->join("noflip");
    gadget->flip();
    for (auto part : {arm, hand}) CHECK((part->flipX && part->position() == Vec2(-5, 2)));
    CHECK((sign->flipX && sign->position() == Vec2(5, 2)));
    CHECK((!letter->flipX && letter->position() == Vec2(5, 2)));
    gadget->flip();
    for (auto part : {arm, hand, sign, letter}) CHECK((!part->flipX && part->position() == Vec2(5, 2)));
    // The gadget was never added to a tree, so the test has to free it itself.
    gadget->free();
}

TEST_CASE("two players who overcharge the shield at the same moment pay once") {
    Charged base(1);
    // No step runs between the two presses, so neither machine knows of the other's press. Only
    // one may be paid: 5 - 1 = 4 units are left, and the strength grows by 50 and not by 100.
    for (size_t i : {1, 0}) {
        base.on(i);
        CHECK(Charged::battery()->useHit(Crew::tarrow(i)));
    }
    base.steps(10);
    base.on(0);
    CHECK(Base::get(".inventory.water") == 4);
    CHECK(Base::get(".shield.additionalstrength") == 50);
    CHECK_FALSE(Charged::battery()->useHit(Crew::tarrow(0)));

    Base::set(".shield.overcharged", false); // as at the end of a wave
    Base::set(".inventory.water", 0);
    auto refusal = Charged::battery()->child<Sound>("NoOverchargeSound");
    int heard = 0;
    refusal->soundDurationElapsed.connect(refusal, [&] { ++heard; });
    // The presses are only one step apart, and the sound of the first is still playing, so the
    // refusal must be heard once and not three times.
    for (int press = 0; press < 3; ++press) Charged::battery()->useHit(Crew::tarrow(0)), base.steps(1);
    base.seconds(2);
    CHECK(heard == 1);
    CHECK_FALSE(Data->flag("team1.shield.overcharged"));
}

TEST_CASE("a player who joins an overcharged wave sees the overcharge") {
    Charged base(1);
    CHECK(Charged::battery()->useHit(Crew::tarrow(0)));
    // The data is copied before a step has run, so the client can't have heard of the overcharge
    // in another way.
    Dict store = Data->serialize();
    base.on(1);
    auto shines = [] { return Charged::battery()->child<Node2D>("Overcharge")->isVisible(); };
    CHECK_FALSE(shines());
    // The shine must follow from the replaced data at once, as no step comes before the check.
    Data->replaceAll(store);
    CHECK(shines());
}

TEST_CASE("a press from a peer that plays for another team is dropped") {
    Charged base(1);
    // Only machine 0 knows of the new team. The client still takes the player for a member of
    // team1, so its own check lets the press through, and machine 0 has to drop it.
    Crew::tarrow(1)->teamId = "team2";
    base.on(1);
    CHECK(Charged::battery()->useHit(Crew::tarrow(1)));
    base.steps(10);
    base.on(0);
    CHECK(Base::get(".inventory.water") == 5);
    CHECK(net().refused == 1);
}

TEST_CASE("the power cell shows the shield's strength, and without the cell there is no shield") {
    Charged base;
    Base::set(".shield.dorecharge", false);
    Base::set(".shield.strength", 0);
    auto battery = Charged::battery();
    // The filling starts at the top although the strength is 0. It sinks gradually and is at about
    // 0.13 after a second.
    battery->currentFilling = 1;
    base.seconds(1);
    CHECK(battery->currentFilling == doctest::Approx(0.13).epsilon(0.03));
    for (auto [stage, frame] : {std::pair(0, 0), {2, 1}, {4, 2}}) {
        battery->setStage(stage);
        CHECK(battery->child<Sprite>("Background")->shownFrame() == frame);
    }
    Dict saved = battery->serialize();
    // Changed on purpose, so that the check after loading can't pass with the value that was
    // already there.
    battery->currentFilling = 0.9;
    battery->deserialize(saved);
    CHECK(battery->currentFilling == doctest::Approx(0.13).epsilon(0.03));
    Base::kolv()->removePrimaryGadget();
    base.steps(2);
    CHECK_FALSE(Charged::battery());
    CHECK(Base::get(".shield.stage") == 0);
}

TEST_CASE("the shield's bar grows with its level and the uses of its ability, and fills with its strength") {
    Charged base;
    auto hud = makeScene<ShieldHud>("content/gadgets/shield/ShieldHud");
    hud->teamId = "team1";
    tree().root()->add(hud);
    hud->init();
    struct {
        int stage, uses, cells;
        // Rows is the height of the filling in pixels of the picture, and 0 means that it is
        // hidden. Even with the same level 4, one use of the ability makes the bar grow from 5 to
        // 6 cells.
        double strength, rows;
    } cases[] = {{1, 0, 3, 80, 7}, {2, 0, 4, 40, 6}, {4, 0, 5, 20, 5}, {4, 1, 6, 0, 0}, {3, 3, 6, 80, 15}};
    Base::set(".shield.dorecharge", false);
    Base::set(".shield.maxstrength", 80);
    for (auto& test : cases) {
        CAPTURE(test.stage);
        CAPTURE(test.uses);
        // No step runs between these changes and the checks, so the bar has to react to the data
        // right away.
        Base::set(".shield.battleuses", test.uses);
        Base::set(".shield.stage", test.stage);
        Base::set(".shield.strength", test.strength);
        CHECK(hud->elementSize == Vec2(2, test.cells));
        auto filling = hud->descendant<Sprite>("ShieldFilling");
        CHECK(filling->isVisible() == (test.rows > 0));
        if (test.rows > 0) CHECK(filling->regionSize.y == test.rows);
        CHECK(hud->descendant<Node2D>("Slot2")->isVisible() == (test.uses >= 2));
    }
}
