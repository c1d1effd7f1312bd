// Thousands of random changes to bodies, many of them made by event handlers. At a fault the physics library
// ends the program.
#include "tests/physics/Scenery.h"
#include <array>

// No check stands in this test: it passes when the loop gets to its end.
TEST_CASE("the physics survives random changes to its bodies, even from inside its own events") {
    Game game;
    Random& dice = game.random;
    auto grid = mine(
        {"############", "#..........#", "#..........#", "#....##....#", "#..........#", "############"});
    // Weak, since a handler may delete a body at any moment. Dead entries stay until the step is
    // over, so any() can return null even when the list isn't empty.
    std::vector<Weak<Collider>> all;
    auto any = [&]() -> Collider* {
        return all.empty() ? nullptr : all[size_t(dice.whole(0, int(all.size()) - 1))].get();
    };
    // Roughly the hollow of the mine, x 12 to 252 and y 12 to 108. It also covers the two tiles in
    // the middle, so bodies can start inside rock.
    auto spot = [&] { return Vec2(dice.real(10, 250), dice.real(10, 110)); };
    auto form = [&]() -> Form {
        // One size in ten is 0, and the polygons have 0 to 14 points at random distances, so some
        // forms are flat, dented or empty.
        double size = dice.chance(0.1) ? 0 : dice.real(0.01, 9);
        switch (dice.whole(0, 4)) {
        case 0: return Form::rectangle(Vec2(size, dice.real(0, 9)));
        case 1: return Form::capsule(size, dice.real(0, 20));
        case 2: return Form::segment({}, Vec2(size, 3));
        case 3: {
            std::vector<Vec2> points;
            for (int i = dice.whole(0, 14); i > 0; --i)
                points.push_back(Vec2::fromAngle(i * 0.4) * dice.real(0, 12));
            return Form::polygon(points);
        }
        }
        return Form::circle(size);
    };
    // The handlers connected in here call this function again, so one disturbance can set off
    // others before it returns.
    std::function<void()> disturb = [&] {
        Collider* one = any();
        auto rigid = as<RigidBody>(one);
        switch (dice.whole(0, 15)) {
        case 0:
        case 1:
            // Stops adding at 61 entries, dead ones included, so the handlers can't fill the world
            // without end.
            if (all.size() > 60) break;
            one = dice.chance(0.6)   ? (Collider*)place<RigidBody>(form(), spot())
                  : dice.chance(0.5) ? (Collider*)place<MovedBody>(form(), spot())
                  : dice.chance(0.7) ? (Collider*)place<Area>(form(), spot())
                                     : place<FixedBody>(form(), spot());
            if (auto area = as<Area>(one)) area->bodyEntered.connect(area, [&] { disturb(); });
            if (auto area = as<Area>(one))
                area->bodyLeft.connect(area, [&] {
                    // About half of the departures do nothing, so a chain of bodies that leave and
                    // make others leave breaks off.
                    if (dice.chance(0.5)) disturb();
                });
            if (auto body = as<RigidBody>(one)) {
                body->setReportsTouches(true);
                body->touched.connect(body, [&] { disturb(); });
            }
            all.emplace_back(one);
            break;
        case 2:
            // This may strike the very body whose event is being handled.
            if (one) dice.chance(0.5) ? one->free() : one->freeNow();
            break;
        case 3:
            if (rigid) rigid->setFrozen(dice.chance(0.5));
            break;
        case 4:
            if (rigid) rigid->setFrozenKind(RigidBody::Frozen(dice.whole(0, 1)));
            break;
        case 5:
            if (one) one->setPosition(spot());
            break;
        case 6:
            if (one && one->child<Shape>()) one->child<Shape>()->setForm(form());
            break;
        case 7:
            if (one) one->setLayers(dice.whole()), one->setMask(dice.whole());
            break;
        case 8:
            if (rigid) rigid->impulse(spot() * 20 - Vec2(2500, 1000));
            break;
        case 9:
            if (one) one->setScale(Vec2(dice.real(-2, 2), dice.real(-2, 2)));
            break;
        case 10:
            if (auto body = as<MovedBody>(one)) body->moveAndStop(spot() - spot());
            break;
        case 11:
            physics().cast({.from = spot(), .to = spot(), .radius = dice.real(-3, 3), .areas = true});
            break;
        case 12:
            if (auto tile = grid->tile({dice.whole(0, 11), dice.whole(0, 5)})) tile->setOff(true);
            break;
        case 13:
            // The cast holds because mine() adds nothing but tiles. Without this case the rock
            // would wear away, as case 12 only switches tiles off.
            for (auto& child : grid->children()) static_cast<TileBody*>(child.get())->setOff(false);
            break;
        case 14:
            if (one) one->setResting(dice.chance(0.3));
            break;
        case 15:
            if (rigid) rigid->setVelocity(Vec2(std::nan(""), 1)), rigid->setPosition(Vec2(std::nan(""), 1));
            break;
        }
    };
    for (int i = 0; i < 3000; ++i) {
        // These three run within the step and the next call before it, so bodies are changed at
        // both times.
        for (int n = 0; n < 3; ++n) game.root()->later(disturb);
        disturb();
        game.steps(1);
        std::erase_if(all, [](auto& one) { return !one; });
    }
}
