// A tesla on its Kolv, ready to aim.
//   Storm storm;
//   storm.hold({1, 0});            // steers the mark to the right from now on; hold({}, 1) charges
//   storm.strike({100, -60}, 1.1); // a strike at this place, with a charge of 1.1
#pragma once
#include "content/kolv/Battle.h"
#include "content/weapons/tesla/Reticle.h"
#include "content/weapons/tesla/Tesla.h"
#include "content/weapons/tesla/TeslaThunder.h"
#include "tests/kolv/Crew.h"
#include "tests/kolv/Prey.h"
#include "tests/kolv/Straw.h"

inline Tesla* tesla(size_t index = 0) { return as<Tesla>(Base::kolv()->getWeapons().at(index)); }

struct Storm : Base {
    explicit Storm(int weapons = 1) : Base(0, "kolv4") {
        set(".kolv.mainweapons", weapons);
        set(".monsters.wavecooldown", 0);
        for (auto each : kolv()->getWeapons()) each->start();
        tree().each<BattleListener>("team1-battle-start-stop-listener", [](auto& each) { each.start(); });
        for (int patience = 300; patience > 0 && !tesla()->reticle->isActive(); --patience) steps(1);
        REQUIRE(tesla()->reticle->isActive());
    }
    void hold(Vec2 move, double fire = 0, Vec2 pointer = {}) {
        for (auto each : kolv()->getWeapons()) each->inputs(move, fire, 0, pointer);
    }
    void strike(Vec2 place, double charge = 1.5) {
        tesla()->reticle->setPosition(place);
        hold({}, 1);
        for (int patience = 300; patience > 0 && tesla()->shotCharge < charge - 1e-6; --patience) steps(1);
        hold({});
        steps(4);
    }
    static std::vector<TeslaThunder*> orbs() {
        std::vector<TeslaThunder*> found;
        tree().each<TeslaThunder>("team1-tesla-thunder", [&](TeslaThunder& orb) { found.push_back(&orb); });
        return found;
    }
};
