// A mine with the second Tarrow, the sphere shooter.
//   Range range({".....", ".T...", "11111"});
//   range.shoot({1, 0});
#pragma once
#include "content/tarrow/tarrow2/Pinball.h"
#include "content/tarrow/tarrow2/Tarrow2.h"
#include "systems/options/TarrowInputSettings.h"
#include "tests/tarrow/Crew.h"

// Leaves out empty entries and spheres that are destroyed but still in the list, so the size of
// the result is the number of live spheres.
inline std::vector<Pinball*> spheresOf(const Tarrow2& tarrow) {
    std::vector<Pinball*> all;
    for (auto& sphere : tarrow.pinballs)
        if (sphere && !sphere->isDestroyed) all.push_back(sphere);
    return all;
}

inline void aimByKeys(Tarrow& tarrow) { // switches off aiming with the mouse
    tarrow.inputSettings =
        std::make_shared<TarrowInputSettings>(TarrowInputSettings::standard(tarrow.techId, false));
}

struct Range : Game {
    TarrowTrial* trial;
    Tarrow2* tarrow;

    explicit Range(const Rows& rows = HALL, uint64_t seed = 1) : Game(seed) {
        makeServices(*this);
        trial = dig(rows, "tarrow2");
        // The standard hall has a fixed starting tile, while other maps supply their own first
        // place.
        Vec2 place = rows == HALL ? trial->map->getTilePos({0, 4}) : trial->firstPlace();
        tarrow = as<Tarrow2>(trial->join("player1", 1, place));
        REQUIRE(tarrow);
        aimByKeys(*tarrow);
        steps(2);
    }
    // The prefix has to match the player's name given to join: "spherespeed" becomes
    // "player1.tarrow2.spherespeed".
    void set(const std::string& property, const Value& value) {
        Data->apply("player1.tarrow2." + property, value);
    }
    void fly(Vec2 way) { tarrow->moveDirectionInput = way; }
    Vec2 at() const { return tarrow->globalPosition(); }
    Pinball* shoot(Vec2 way) {
        // Only the direction of the argument counts, as it is normalized and then scaled to 150.
        tarrow->networkShootPinball(at(), 1, 0, way.normalized() * 150, 1, random.whole());
        // Relies on the new sphere being in the list as soon as the call returns, and at its end.
        return spheresOf(*tarrow).back();
    }
    bool plays(std::string_view sound) const { return tarrow->descendant<Sound>(sound)->shouldPlay; }
};
