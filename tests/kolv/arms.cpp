// The main weapons while their team buys upgrades for them.
#include "content/kolv/Battle.h"
#include "content/weapons/PrimaryWeapon.h"
#include "systems/data/Kinds.h"
#include "tests/kolv/Base.h"
#include "tests/kolv/Crew.h"
#include <cmath>

// Puts the main weapons of several kinds of Kolv through changes that come while they are in use.
// The first test feeds inputs straight to the weapons of a Base, with no player in a seat, so it
// has to start them and the battle listeners itself. The second works through a seated player, so
// the station starts and stops the weapons. The last one only compares where two weapons stand.
TEST_CASE("main weapons can be upgraded in the middle of a fight") {
    for (std::string kind : {"kolv1", "kolv2", "kolv3", "kolv4"}) {
        CAPTURE(kind);
        Base base(0, kind);
        Base::set(".kolv.mainweapons", 2);
        base.steps(6);
        auto weapons = Base::kolv()->getWeapons();
        REQUIRE(!weapons.empty());
        for (auto weapon : weapons) weapon->start();
        tree().each<BattleListener>("team1-battle-start-stop-listener", [](auto& each) { each.start(); });
        base.seconds(2);
        int step = 0;
        // `step` lives outside the lambda, so the pattern of movement and fire runs on from one
        // upgrade to the next. Fire is held for 70 of every 90 steps, so the weapons also have to
        // pause and resume.
        auto fight = [&](double seconds) {
            for (int left = int(seconds / STEP); left > 0; --left, ++step) {
                for (auto weapon : weapons)
                    weapon->inputs({float(std::sin(step * 0.05)), 0}, step % 90 < 70, step % 40 < 30, {});
                base.steps(1);
            }
        };
        std::string owner = traitOf(kind, "primaryweapon").text();
        for (auto [id, record] : Data->upgrades) {
            if (!id.starts_with(owner) || id == owner) continue;
            CAPTURE(std::string(id));
            GameWorld->addUpgrade(std::string(id), "team1");
            fight(0.4);
            for (auto weapon : weapons) CHECK(weapon->globalPosition().isFinite());
        }
        fight(3);
    }
}

TEST_CASE("a second weapon that is brought home in the middle of a fight takes part in it") {
    for (std::string kind : {"kolv1", "kolv2", "kolv4"}) {
        CAPTURE(kind);
        Crew crew(0, kind);
        Base::set(".kolv.mainweapons", 1);
        crew.sitDown(0);
        crew.tap(0, "kolv_battle");
        crew.seconds(1);
        Base::set(".kolv.mainweapons", 2);
        crew.seconds(2);
        // A weapon without a CapLeftOpen node has no roof to look at. `started` answers for it, so
        // the roof adds no check of its own there.
        auto roofIsOpen = [](PrimaryWeapon* weapon) {
            auto roof = weapon->descendant<Node2D>("CapLeftOpen");
            return roof ? roof->isVisible() : weapon->started;
        };
        auto weapons = Crew::station()->getControlledWeapons();
        REQUIRE(weapons.size() == 2);
        for (auto weapon : weapons) CHECK((weapon->started && roofIsOpen(weapon)));
        // One cancel has to stop both weapons, also the one that joined late.
        crew.tap(0, "ui_cancel");
        crew.seconds(2);
        for (auto weapon : weapons) CHECK((!weapon->started && !roofIsOpen(weapon)));
    }
}

TEST_CASE("the weapons of both seats start beside each other, so that each player sees the own one") {
    for (std::string kind : {"kolv1", "kolv2"}) {
        CAPTURE(kind);
        Base base(0, kind);
        Base::set(".kolv.mainweapons", 1);
        Base::set(".kolv.secondarystation", true);
        base.seconds(1);
        auto weapons = Base::kolv()->getWeapons();
        REQUIRE(weapons.size() == 2);
        constexpr double WIDTH_PIXELS = 16;
        CHECK(weapons[0]->globalPosition().distanceTo(weapons[1]->globalPosition()) >= WIDTH_PIXELS);
    }
}
