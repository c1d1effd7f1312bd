// Weapons that ride on a Kolv's rail and fight by themselves.
#include "content/shared/PathProbe.h"
#include "content/shared/StateSynchronizer.h"
#include "content/weapons/SecondaryWeapon.h"
#include "tests/kolv/Crew.h"
#include "tests/kolv/Prey.h"

namespace {
// Tests how a rail gun gets its target, keeps its place and comes to rest, using a minimal weapon
// that turns towards its target but never shoots. The first test runs it on each kind of Kolv from
// both ends of the rail. The second puts a copy on a host and a guest and compares what they aim
// at.
class TrialGun : public SecondaryWeapon {
    NODE(TrialGun, SecondaryWeapon)
public:
    bool aims = false;
    PathProbe* rail() const { return pathProbe; }
    // A new target is looked for only while there is none, so the gun doesn't waver between two
    // monsters. Without a target, && skips turnTo() and the null pointer with it, and `aims`
    // becomes false.
    void fight(double dt) override {
        if (!target) setTarget(nearest([](auto& prey) { return prey.canBeHit(); }));
        aims = target && turnTo(target->getCenter(), 0.6 * dt);
    }
};
REGISTER(TrialGun, c) {}
} // namespace

TEST_CASE("a rail gun aims at the nearer monster, then stands still, and rests while the seat is empty") {
    Folder project = Files::besideProgram("kolv-tests").game;
    for (std::string kind : {"1", "2", "3", "4"})
        for (double end : {0.0, 1.0}) {
            if (!project.exists("content/kolv/kolv" + kind + "/Kolv" + kind + ".yaml")) continue;
            INFO("Kolv " << kind << " from " << end);
            Crew crew(0, "kolv" + kind);
            auto gun = make<TrialGun>();
            gun->techId = "trialgun";
            Base::kolv()->addGadget(gun, "team1", "kolvsurface");
            gun->rail()->setShare(end);
            Prey *left = put({-260, -40}, 10, "team1-monster"), *right = put({260, -40}, 10, "team1-monster");
            Base::set(".monsters.wavepresent", true);
            crew.seconds(0.5);
            CHECK(!gun->active);

            crew.sitDown(0);
            CHECK(gun->active);
            crew.seconds(2);
            // Both monsters are 260 from the middle and equally high, so the gun's side decides:
            // at x below 0 the left one is nearer.
            Prey* nearer = gun->globalPosition().x < 0 ? left : right;
            CHECK((gun->rail()->share() < 0.5) == (end < 0.5));
            CHECK(gun->target.get() == nearer);
            CHECK(gun->aims);
            // Rotation 0 means a barrel at angle -PI/2. For a monster straight to the right, at
            // angle 0, the gun has to be turned to PI/2.
            double barrel = gun->rotation() - PI / 2,
                   wanted = gun->globalPosition().angleToPoint(nearer->globalPosition());
            CHECK(std::abs(angleDifference(barrel, wanted)) < 0.1);
            double place = gun->rail()->share();
            for (int step = 0; step < 60; ++step) {
                crew.steps(1);
                CHECK(gun->rail()->share() == place);
            }
            Dict saved = gun->serialize();
            // Moves the gun away first, as otherwise a deserialize() that did nothing would pass.
            gun->rail()->setShare(0.5);
            gun->deserialize(saved);
            CHECK(nearly(gun->rail()->share(), place));

            Crew::station()->exitStation();
            crew.steps(5);
            CHECK(!gun->active);
            Base::set(".trialgun.autonomy", true);
            crew.steps(2);
            CHECK(gun->active);
        }
}

TEST_CASE("the host chooses a gun's target, and the guests' copies aim at it too") {
    Crew crew(1);
    TrialGun* guns[2];
    Prey* prey[2];
    for (size_t machine : {0, 1}) {
        crew.on(machine);
        guns[machine] = make<TrialGun>();
        guns[machine]->setName("TrialGun");
        auto synchronizer = guns[machine]->add(make<StateSynchronizer>());
        synchronizer->setName("Synchronizer");
        synchronizer->targetConnectionStates = LEVEL_STAGE_SYNC;
        Base::kolv()->addGadget(guns[machine], "team1", "kolvsurface");
        // The guest's prey is in another group than the host's. Each Prey answers getMonster(5)
        // with itself, so the same id leads each machine to its own copy.
        prey[machine] = put({260, -40}, 10, machine ? "unseen" : "team1-monster");
        Level->monstersByTeamId["team1"] = prey[machine];
    }
    crew.on(0);
    Base::set(".monsters.wavepresent", true);
    crew.sitDown(0);
    crew.seconds(2);
    for (size_t machine : {0, 1}) {
        crew.on(machine);
        CHECK(guns[machine]->target.get() == prey[machine]);
        CHECK(guns[machine]->aims);
    }
    CHECK(nearly(guns[0]->rail()->share(), guns[1]->rail()->share()));
}
