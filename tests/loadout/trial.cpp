// The Kolv above the hall, in which a weapon can be tried.
#include "content/kolv/Kolv.h"
#include "content/kolv/station/BattleInputProcessor.h"
#include "content/kolv/station/KolvStation.h"
#include "content/monster/MonsterSynchronizer.h"
#include "stages/loadout/MonstersMock.h"
#include "systems/data/Data.h"
#include "systems/input/InputSystem.h"
#include "tests/loadout/Visit.h"

namespace {
struct Trial : Visit {
    Trial() {
        GameWorld->unlockEverything();
        sitDown();
    }
    void sitDown() {
        tarrow()->teleport(kolv()->getTarrowPosition());
        kolv()->stations[0]->useHit(tarrow());
        seconds(0.2);
        REQUIRE(tarrow()->isInsideStation);
    }
    static Kolv* kolv() { return Level->getKolv("team1"); }
    static size_t monsters() { return hall()->child<MonstersMock>()->monsterSynchronizer->count(); }
};
} // namespace

TEST_CASE("whoever sits in the chair gets a few monsters, and leads the weapon at once") {
    Trial trial;
    CHECK(as<BattleInputProcessor>(InputSystem->getLastChild(0)));
    trial.seconds(3.5);
    CHECK(trial.monsters() == 0);
    trial.seconds(1);
    CHECK(trial.monsters() == 1);
    size_t most = 0;
    for (int second = 0; second < 20; ++second) {
        trial.seconds(1);
        most = std::max(most, trial.monsters());
    }
    CHECK(most == 3);
    trial.tap("ui_cancel");
    trial.seconds(1);
    CHECK_FALSE(trial.tarrow()->isInsideStation);
}

TEST_CASE("the Kolv of the hall mends itself, as often as it takes") {
    Trial trial;
    double whole = Data->real("team1.kolv.health");
    for (int time = 0; time < 3; ++time) {
        trial.kolv()->requestEnvironmentalDamage(450, "test");
        CHECK(Data->real("team1.kolv.health") < whole);
        trial.seconds(6);
        CHECK(Data->real("team1.kolv.health") == whole);
    }
}

TEST_CASE("another Kolv comes while somebody sits in the old one: the player stands on its floor") {
    Trial trial;
    trial.seconds(6);
    trial.choices()->kolvSelected("kolv3", "team1");
    trial.seconds(1);
    CHECK(trial.kolv()->techId == "kolv3");
    CHECK(trial.kolv()->child("PrimaryGadgetContainer")->children().size() == 1);
    CHECK_FALSE(trial.tarrow()->isInsideStation);
    CHECK(trial.tarrow()->getIsInsideKolv());
    CHECK_FALSE(as<BattleInputProcessor>(InputSystem->getLastChild(0)));
    CHECK(trial.monsters() == 0);
    trial.sitDown();
    CHECK(Data->real("team1.kolv.health") == Data->real("team1.kolv.maxhealth"));
}
