// What gadgets share, and the first of them: the power cell of the shield.
#include "content/gadgets/CellarGadget.h"
#include "content/gadgets/GadgetSynchronizer.h"
#include "content/gadgets/shield/ShieldBattery.h"
#include "content/gadgets/shield/ShieldHud.h"
#include "engine/render/Sprite.h"
#include "systems/audio/Sound.h"
#include "systems/network/Lobby.h"
#include "systems/network/Synchronizer.h"
#include "tests/Session.h"
#include "tests/kolv/Base.h"

namespace {
// Its state is a number, and it counts how often it is given one.
class Press : public CellarGadget, public GadgetState {
    NODE(Press, CellarGadget)
public:
    int load = 0, given = 0;
    void get_gadget_state(PackedByteStream& out) const override { out.encode_u8(load); }
    void set_gadget_state(PackedByteStream& in) override { load = in.decode_u8(), ++given; }
};
REGISTER(Press, c) {}

struct Presses : Session {
    explicit Presses(int clients) : Session(clients) {
        for (size_t i = 0; i < size(); ++i) put(i);
    }
    void put(size_t i) {
        (*this)[i];
        auto press = make<Press>();
        press->setName("Press");
        auto synchronizer = press->add(make<GadgetSynchronizer>());
        synchronizer->setName("Synchronizer");
        synchronizer->target_connection_states = LOADOUT_STAGE_SYNC;
        tree().root()->add(press);
    }
    Press* at(size_t i) { return (*this)[i].root()->child<Press>("Press"); }
};

// A Kolv with its battery on every machine, each with a player of its team.
struct Charged : Base {
    explicit Charged(int clients = 0) : Base(clients) {
        std::vector<int> ids;
        for (size_t i = 0; i < size(); ++i) ids.push_back(id(i));
        for (size_t i = 0; i < size(); ++i) {
            on(i);
            for (int peer : ids) {
                Lobby->members.push_back(std::make_shared<Member>());
                Lobby->members.back()->peer_id = peer;
            }
            if (i > 0) Data->replaceAll(rules);
            GameWorld->addUpgrade("shield", "team1");
            if (i == 0)
                set(".shield.overchargestrength", 50), set(".inventory.water", 5), rules = Data->serialize();
        }
        on(0);
    }
    static ShieldBattery* battery() { return kolv()->descendant<ShieldBattery>("ShieldBattery"); }
    Dict rules;
};
} // namespace

TEST_CASE("three changes in a tick are one message, and who comes later is given the state") {
    Presses presses(1);
    presses.steps(5);
    int before = presses.at(1)->given;
    Press* press = presses.at(0);
    for (int load : {3, 5, 8}) {
        press->load = load;
        press->state_changed();
    }
    presses.steps(5);
    CHECK(presses.at(1)->load == 8);
    CHECK(presses.at(1)->given == before + 1);

    size_t late = presses.join([] {});
    presses.put(late);
    presses.seconds(2);
    CHECK(presses.at(late)->load == 8);
    CHECK(presses.at(1)->given == before + 1);
}

TEST_CASE("a gadget without a state is reported, and its synchroniser still carries calls") {
    Game game;
    makeServices(game);
    auto gadget = make<CellarGadget>();
    gadget->setName("Oven");
    gadget->add(make<GadgetSynchronizer>())->setName("Synchronizer");
    game.root()->add(gadget);
    auto errors = game.takeErrors();
    REQUIRE(errors.size() == 1);
    CHECK(errors[0].starts_with(
        "GadgetSynchronizer at /Oven/Synchronizer is parented to a gadget without a state_changed signal"));
}

TEST_CASE("a gadget left of the middle is mirrored; twice is as before") {
    Game game;
    auto gadget = make<CellarGadget>();
    auto arm = gadget->add(make<Sprite>()), hand = arm->add(make<Sprite>()),
         sign = gadget->add(make<Sprite>()), letter = sign->add(make<Sprite>());
    for (Node2D* part : std::initializer_list<Node2D*>{arm, hand, sign, letter}) part->setPosition({5, 2});
    sign->join("noflip");
    gadget->flip();
    for (auto part : {arm, hand}) CHECK((part->flipX && part->position() == Vec2(-5, 2)));
    CHECK((sign->flipX && sign->position() == Vec2(5, 2)));
    CHECK((!letter->flipX && letter->position() == Vec2(5, 2)));
    gadget->flip();
    for (auto part : {arm, hand, sign, letter}) CHECK((!part->flipX && part->position() == Vec2(5, 2)));
    gadget->free();
}

TEST_CASE("two who overcharge the shield at the same moment pay once") {
    Charged base(1);
    for (size_t i : {1, 0}) {
        base.on(i);
        CHECK(Charged::battery()->useHit(nullptr));
    }
    base.steps(10);
    base.on(0);
    CHECK(Base::get(".inventory.water") == 4);
    CHECK(Base::get(".shield.additionalstrength") == 50);
    CHECK_FALSE(Charged::battery()->useHit(nullptr));

    Base::set(".shield.overcharged", false); // the wave is over
    Base::set(".inventory.water", 0);
    auto refusal = Charged::battery()->child<Sound>("NoOverchargeSound");
    int heard = 0;
    refusal->sound_duration_elapsed.connect(refusal, [&] { ++heard; });
    for (int press = 0; press < 3; ++press) Charged::battery()->useHit(nullptr), base.steps(1);
    base.seconds(2);
    CHECK(heard == 1);
    CHECK_FALSE(Data->flag("team1.shield.overcharged"));
}

TEST_CASE("who comes into an overcharged wave sees it") {
    Charged base(1);
    CHECK(Charged::battery()->useHit(nullptr));
    Dict store = Data->serialize();
    base.on(1);
    auto shines = [] { return Charged::battery()->child<Node2D>("Overcharge")->isVisible(); };
    CHECK_FALSE(shines());
    Data->replaceAll(store);
    CHECK(shines());
}

TEST_CASE("a press from a peer that plays for another team is dropped") {
    Charged base(1);
    int host = base.id(0);
    for (auto& member : Lobby->members)
        if (member->peer_id != host) member->team_id = 2;
    base.on(1);
    CHECK(Charged::battery()->useHit(nullptr));
    base.steps(10);
    base.on(0);
    CHECK(Base::get(".inventory.water") == 5);
    CHECK(net().refused == 1);
}

TEST_CASE("the cell shows the shield's strength, smoothly, and without it there is no shield") {
    Charged base;
    Base::set(".shield.dorecharge", false);
    Base::set(".shield.strength", 0);
    auto battery = Charged::battery();
    battery->currentFilling = 1;
    base.seconds(1);
    CHECK(battery->currentFilling == doctest::Approx(0.13).epsilon(0.03));
    for (auto [stage, frame] : {std::pair(0, 0), {2, 1}, {4, 2}}) {
        battery->setStage(stage);
        CHECK(battery->child<Sprite>("Background")->shownFrame() == frame);
    }
    Dict saved = battery->serialize();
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
        double strength, rows;
    } cases[] = {{1, 0, 3, 80, 7}, {2, 0, 4, 40, 6}, {4, 0, 5, 20, 5}, {4, 1, 6, 0, 0}, {3, 3, 6, 80, 15}};
    Base::set(".shield.dorecharge", false);
    Base::set(".shield.maxstrength", 80);
    for (auto& test : cases) {
        CAPTURE(test.stage);
        CAPTURE(test.uses);
        Base::set(".shield.battleuses", test.uses);
        Base::set(".shield.stage", test.stage);
        Base::set(".shield.strength", test.strength);
        CHECK(hud->element_size == Vec2(2, test.cells));
        auto filling = hud->descendant<Sprite>("ShieldFilling");
        CHECK(filling->isVisible() == (test.rows > 0));
        if (test.rows > 0) CHECK(filling->regionSize.y == test.rows);
        CHECK(hud->descendant<Node2D>("Slot2")->isVisible() == (test.uses >= 2));
    }
}
