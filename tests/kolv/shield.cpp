// The shield between a Kolv and its attackers.
#include "content/gadgets/shield/Shield.h"
#include "content/gadgets/shield/Invulnerable.h"
#include "content/weapons/tesla/arc/Arc.h"
#include "tests/kolv/Crew.h"
#include "tests/kolv/Prey.h"

// Checks how the shield takes damage, saves the Kolv, regrows and spends its abilities, and
// whether all machines agree about it. Shielded prepares a Kolv whose shield has one battle use
// and abilities of two seconds. The tests then change single data keys, call the shield directly
// and read the keys back; only the one with a Crew goes through a seat and key presses. Prey plays
// monsters, shots and attackers.
REGISTER(Prey, c) {}

namespace {
struct Horn : Node, BattleAbility { // a second gadget with an ability
    NODE(Horn, Node)
public:
    int blown = 0;
    // Any call returns true, as the count is then above 0, so the horn would claim the key press
    // for itself. A count of 0 proves that it was never asked.
    bool executeBattle1() override { return ++blown; }
    std::string getBattleAbilityName() const override { return ""; }
};
REGISTER(Horn, c) {}

struct Shielded : Base {
    Shield* shield;
    explicit Shielded(int clients = 0) : Base(clients), shield(kolv()->child<Shield>()) {
        Data->apply("monsters.waveinterval", 60);
        for (auto [key, value] : {std::pair(".shield.maxstrength", 100.0),
                                  {".shield.growthtime", 0.5},
                                  {".shield.battleuses", 1},
                                  {".shield.battleabilityduration", 2},
                                  {".shield.stage", 1}})
            set(key, value);
        set(".shield.dorecharge", false);
    }
    // Regrowth starts when a wave ends, so tests that need it call this with true and then with
    // false.
    void wave(bool present) { set(".monsters.wavepresent", present); }
};
} // namespace

TEST_CASE("a hit wears down the shield's overcharge first, then its strength, then the hull") {
    // `through` is what absorbDamage() returns for the hull; the call itself leaves health alone
    // unless it saves the Kolv. A hit of 80 on a strength of 50 leaves 30, of which half, 15, gets
    // through. With no strength at all nothing is halved, and a hit of 20 passes whole. The save
    // costs the last strength and leaves 2 health.
    struct {
        const char* what;
        double additional, strength, health, prevention, hit;
        double through, additionalLeft, strengthLeft, healthLeft;
    } cases[] = {
        {"the shield is used up", 0, 0, 1000, 0, 20, 20, 0, 0, 1000},
        {"the shield breaks, and half of the rest gets through", 0, 50, 1000, 0, 80, 15, 0, 0, 1000},
        {"the overcharge stops the hit", 30, 50, 1000, 0, 20, 0, 10, 50, 1000},
        {"the shield saves a dying Kolv", 0, 0.5, 10, 1, 10, 0, 0, 0, 2},
        {"the Kolv survives without being saved", 0, 0, 30, 1, 10, 10, 0, 0, 30},
    };
    for (auto& test : cases) {
        CAPTURE(test.what);
        Shielded base;
        Base::set(".shield.additionalstrength", test.additional);
        Base::set(".shield.strength", test.strength);
        Base::set(".kolv.health", test.health);
        Base::set(".shield.battledestructionprevention", test.prevention);
        CHECK(base.shield->absorbDamage(test.hit, {}) == test.through);
        CHECK(Base::get(".shield.additionalstrength") == test.additionalLeft);
        CHECK(Base::get(".shield.strength") == test.strengthLeft);
        CHECK(Base::get(".kolv.health") == test.healthLeft);
    }
    Shielded base;
    // At stage 0 there is no shield, so the whole hit passes although strength is 50.
    Base::set(".shield.stage", 0);
    Base::set(".shield.strength", 50);
    CHECK(base.shield->absorbDamage(20, {}) == 20);
}

TEST_CASE("a shield regrows between waves, except right after it has saved the Kolv") {
    Shielded base;
    base.wave(true);
    Base::set(".kolv.health", 10);
    Base::set(".shield.battledestructionprevention", 1);
    base.shield->absorbDamage(50, {});
    CHECK(Base::get(".shield.battlepreventioncooldown") == 3);
    // a Kolv that the shield has saved can't be hurt for a second
    CHECK(base.shield->absorbDamage(50, {}) == 0);
    base.seconds(1.1);
    // The second of protection is over, and the cooldown keeps the shield from saving the Kolv
    // again, so all 50 points pass.
    CHECK(base.shield->absorbDamage(50, {}) == 50);
    // The first pause follows the rescue and brings nothing. In the second one the shield grows
    // for 15 of the 30 seconds that it needs for 100, which makes 50.
    for (bool grows : {false, true}) {
        base.wave(true), base.wave(false);
        base.seconds(15);
        CHECK(Base::get(".shield.strength") == doctest::Approx(grows ? 50 : 0).epsilon(0.02));
    }
}

TEST_CASE("shield cells that are bought between waves speed up the regrowth at once") {
    Shielded base;
    base.wave(true), base.wave(false);
    base.seconds(3);
    // Full growth takes growthtime times waveinterval: 0.5 * 60 = 30 seconds for 100 points, so 3
    // seconds bring 10.
    CHECK(Base::get(".shield.strength") == doctest::Approx(10).epsilon(0.05));
    // Halving the time doubles the speed for what is left, and the points already grown stay: 10 +
    // 20 = 30.
    Base::set(".shield.growthtime", 0.25);
    base.seconds(3);
    CHECK(Base::get(".shield.strength") == doctest::Approx(30).epsilon(0.05));
}

TEST_CASE("a shield ability lasts for its set time, and each use costs a charge") {
    for (auto [key, mode] : {std::pair(".shield.battleblast", Shield::Mode::BLAST),
                             {".shield.battlereflect", Shield::Mode::REFLECT},
                             {".shield.battleinvulnerable", Shield::Mode::INVULNERABLE}}) {
        CAPTURE(key);
        Shielded base;
        Base::set(".shield.strength", 60);
        Base::set(key, true);
        Base::set(".shield.battleblast", true); // a second mode that comes later changes nothing
        CHECK(base.shield->mode == mode);
        // Without a wave the ability refuses to start, and the attempt must not cost the only
        // charge, which is needed below.
        CHECK(!base.shield->executeBattle1());
        base.wave(true);
        Base::set(".shield.battleblastdamage", 30);
        Base::set(".shield.battlereflectspeedup", 1.5);
        auto beast = put({100, -20}, 5);
        base.steps(2);
        CHECK(base.shield->executeBattle1());
        CHECK(!base.shield->executeBattle1());
        base.steps(2);
        // The shot appears only after the ability has begun, so it meets a mirror that is already
        // up.
        auto shot = put({-80, -20}, 5, "projectile", Const::LAYER_MONSTER_PROJECTILES);
        CHECK((base.shield->absorbDamage(10, {}) == 0));
        // Together with the few steps before, this stays just below the two seconds of the
        // ability, and the next 0.2 seconds go past them.
        base.seconds(1.9);
        CHECK(base.shield->active);
        base.seconds(0.2);
        CHECK(!base.shield->active);
        // The wave still runs and the ability has ended, so it is the spent charge that refuses
        // here.
        CHECK(!base.shield->executeBattle1());
        // The blast does its damage per second: 30 for 2 seconds make 60. The tolerance allows for
        // the steps at the start and end.
        CHECK(beast->hurt == doctest::Approx(mode == Shield::Mode::BLAST ? 60 : 0).epsilon(0.03));
        CHECK(shot->flungBack == (mode == Shield::Mode::REFLECT ? 1.5 : 0));
    }
}

TEST_CASE("a Kolv that nothing can harm glows, with or without a shield") {
    Base base;
    auto glow = Base::kolv()->child<Invulnerable>();
    for (bool protects : {true, false}) {
        Base::set(".kolv.invulnerabletime", protects ? 1 : 0);
        base.seconds(0.3);
        CHECK(glow->isVisibleInTree() == protects);
    }
    // Half a second runs out within the second that follows, and then only activate() keeps the
    // glow alive.
    Base::set(".kolv.invulnerabletime", 0.5);
    glow->activate();
    base.seconds(1);
    CHECK(glow->isVisibleInTree()); // one of two reasons for the glow has ended
    glow->deactivate();
    base.seconds(0.3);
    CHECK(!glow->isVisibleInTree());
}

TEST_CASE("the shield's mirror is visible when it is raised again while it still fades") {
    Shielded base;
    Base::set(".shield.battlereflect", true);
    auto mirror = base.shield->child<Area>("Reflect");
    // The second use begins in the very step in which the first has ended, before the mirror has
    // had time to fade.
    for (int use : {1, 2}) {
        CAPTURE(use);
        // Called with these arguments, the ability starts without a wave and also a second time,
        // though battleuses is 1.
        CHECK(base.shield->executeBattle1(0, false));
        base.seconds(0.3);
        CHECK(mirror->isVisible());
        CHECK(mirror->opacity() == doctest::Approx(1));
        while (base.shield->active) base.steps(1);
    }
}

TEST_CASE("a shield ability that the host starts runs on every machine") {
    Shielded base(1);
    base.steps(5);
    base.on(1);
    // Base::set() reaches only the current machine, so the guest's copy gets its stage, mode and
    // duration here.
    for (auto key : {"team1.shield.stage", "team1.shield.battleinvulnerable"}) Data->serverApply(key, 1);
    Data->serverApply("team1.shield.battleabilityduration", 2);
    base.on(0);
    Base::set(".shield.battleinvulnerable", true);
    CHECK(base.shield->executeBattle1(0, false));
    base.steps(5);
    base.on(1);
    CHECK(Base::kolv()->child<Shield>()->active);
    base.seconds(2.1);
    base.on(1);
    CHECK(!Base::kolv()->child<Shield>()->active);
}

TEST_CASE("one press uses the shield's last charge on every machine, and sets off no other gadget") {
    // 0 is the host and the others are guests, so the press is tried from both sides of the
    // connection.
    for (size_t presser : {0, 1, 2}) {
        CAPTURE(presser);
        Crew crew(2);
        for (size_t machine : {0, 1, 2}) {
            crew.on(machine);
            for (auto key : {"stage", "battleinvulnerable", "battleuses", "remainingbattleuses",
                             "battleabilityduration"}) {
                std::string whole = std::string("team1.shield.") + key;
                // The cast gives both branches the type void, as C++ asks for when one of them is
                // void.
                machine == 0 ? Data->apply(whole, 1) : void(Data->serverApply(whole, 1));
            }
            // The horn joins the group of the pressed key on each machine, so it could answer if
            // the press were passed on after the shield's last charge is gone.
            tree().root()->add(make<Horn>())->join("team1-kolv_ability1");
        }
        crew.steps(10);
        crew.sitDown(presser);
        crew.tap(presser, "kolv_battle");
        crew.tap(presser, "kolv_ability1");
        crew.steps(10);
        for (size_t machine : {0, 1, 2}) {
            CAPTURE(machine);
            crew.on(machine);
            CHECK(Base::kolv()->child<Shield>()->active);
            CHECK(tree().root()->child<Horn>()->blown == 0);
        }
    }
}

TEST_CASE("a blow against the shield draws a visible arc") {
    Shielded base;
    Base::set(".shield.strength", 100);
    auto attacker = put({-80, -30});
    attacker->damageSource = "walker";
    base.steps(120);
    Base::kolv()->requestMeleeDamage(10, {-80, -30}, attacker);
    auto arc = tree().root()->child<Arc>();
    // Ends the test if no arc was added, because the next line would follow a null pointer.
    REQUIRE(arc);
    CHECK(arc->points.back().x > 0);
}
