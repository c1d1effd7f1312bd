// The part of the world that a player's camera shows, wherever the Tarrow is.
#include "content/kolv/Kolv.h"
#include "content/tarrow/Tarrow.h"
#include "content/view/TarrowCamera.h"
#include "content/worlds/ParallaxBG.h"
#include "engine/render/View.h"
#include "game/GameWorld.h"
#include "game/Level.h"
#include "game/Services.h"
#include "game/Tarrows.h"
#include "systems/data/Data.h"
#include "systems/input/InputSystem.h"
#include "systems/options/Options.h"
#include "tests/Game.h"

namespace {
// Reports a fixed speed however the test moves it, so that the camera's limit can be worked out in
// advance.
struct Walker : Tarrow {
    NODE(Walker, Tarrow)
public:
    double currentSpeed() const override { return 150; }
};
REGISTER(Walker, c) {}

// A world with a Kolv at x = 240, and a view of the given size for each player.
struct Scenery : Game {
    View* view = nullptr;
    TarrowCamera* camera = nullptr;
    Walker* tarrow = nullptr;

    // Registers as many Tarrows as there are players, but builds one view and one camera; the
    // fields point to the first player's. The others are there because their number changes the
    // zoom.
    explicit Scenery(int players = 1, Vec2 units = {1920, 1080}) {
        makeServices(*this);
        auto kolv = make<Kolv>();
        kolv->setPosition({240, -14});
        root()->add(kolv);
        Level->kolvsByTeamId["team1"] = kolv;
        Tarrows->isSplitScreen = players > 1;
        Data->apply("team1.monsters.wavepresent", false);
        for (int i = 1; i <= players; ++i) {
            auto made = make<Walker>();
            made->playerId = "player" + std::to_string(i), made->teamId = "team1", made->deviceId = i - 1;
            // Each player has a zoom of their own for the mine, stored under their id.
            Data->apply(made->playerId, ".tarrow.zoominmine", 4);
            root()->add(made);
            Tarrows->registerTarrow(made);
            if (i == 1) tarrow = made;
        }
        root()->add(view = make<View>());
        // Pixels and units are equal, so no other scale mixes with the camera's zoom.
        view->setSize(Vec2i(units), units);
        view->add(camera = make<TarrowCamera>());
    }
    void battle(bool on) { Data->apply("team1.monsters.wavepresent", on); }
    void place(bool inKolv, Vec2 at) {
        // Set by hand, because moving the Tarrow to a place inside the Kolv is not what the tests
        // rely on.
        tarrow->virtuallyIsInsideKolv = inKolv;
        tarrow->setPosition(at);
    }
};
} // namespace

TEST_CASE("the camera's zoom and place depend on the battle, the number of players and where they are") {
    struct Case {
        std::string_view what;
        int players;
        Vec2 units;
        bool inKolv, battle;
        double zoom;
        Vec2 middle;
    };
    // In the Kolv the view is centred on the Kolv's x of 240, not on the Tarrow at 100; in the
    // mine it is centred on the Tarrow. In battle, a height of 1080 at zoom 2 shows 540 units,
    // which is 270 to each side of -195. Two players in the mine get zoom 3, although their own
    // setting is 4.
    const Case cases[] = {
        {"alone in the Kolv", 1, {1920, 1080}, true, false, 4, {240, -70}},
        {"alone in the mine", 1, {1920, 1080}, false, false, 4, {100, 600}},
        {"alone in battle: from -465 to 75", 1, {1920, 1080}, true, true, 2, {240, -195}},
        {"two, in the Kolv", 2, {1097, 1234}, true, false, 4, {240, -70}},
        {"two, in the mine", 2, {1097, 1234}, false, false, 3, {100, 600}},
        {"three, in the Kolv: lower, for the second station", 3, {1097, 617}, true, false, 2.5, {240, -57.5}},
        {"eight, in the Kolv: as near as two, in views as high", 8, {1097, 1234}, true, false, 4, {240, -70}},
    };
    for (auto& c : cases) {
        Scenery game(c.players, c.units);
        INFO(c.what);
        game.place(c.inKolv, {100, 600});
        game.camera->watch(game.tarrow);
        // Switched on after the camera has begun to watch, so it has to travel to the battle view;
        // the 12 seconds leave time for that.
        game.battle(c.battle);
        game.seconds(12);
        CHECK(game.camera->zoom().x == doctest::Approx(c.zoom));
        CHECK(game.camera->position().distanceTo(c.middle) < 6);
    }
}

TEST_CASE("a battle on a shared screen fits into each view") {
    for (int players : {2, 3}) {
        Scenery game(players, players == 2 ? Vec2(1097, 1234) : Vec2(1097, 617));
        game.place(true, {240, 0});
        game.camera->watch(game.tarrow);
        game.battle(true);
        game.seconds(20);
        Rect seen = game.view->visibleWorld();
        INFO(players);
        double top = players == 2 ? -660 : -465; // the view shows more sky, not more ground
        CHECK(std::abs(seen.position.y - top) < 25);
        CHECK(seen.end().y > 10);
        // The right edge must lie beyond 680, which is 440 units past the Kolv at 240.
        CHECK(seen.end().x > 240 + 440);
    }
}

TEST_CASE("the camera keeps up with its Tarrow, and rests once the run is over") {
    Scenery game;
    game.place(false, {0, 500});
    game.camera->watch(game.tarrow);
    // No step has run yet: watch() puts the camera on its Tarrow at once instead of letting it
    // travel there.
    CHECK(game.camera->position() == Vec2(0, 500));
    // This is 1500 units away, too far for one second. At twice the fixed speed of 150 the camera
    // covers 300, from 500 to 800.
    game.tarrow->setPosition({0, 2000});
    game.seconds(1);
    // the camera moves at most twice as fast as its Tarrow can fly
    CHECK(game.camera->position().y == doctest::Approx(800).epsilon(0.01));
    GameWorld->lost = true;
    game.seconds(1);
    CHECK(game.camera->position().y == doctest::Approx(800).epsilon(0.01));
    // A jump goes straight to the Tarrow, even after the run is lost and however far away it is.
    game.camera->jump();
    CHECK(game.camera->position() == Vec2(0, 2000));
}
TEST_CASE("the ruins of a lost battle stay in view, though the wave is called off") {
    Scenery game;
    game.place(true, {});
    Data->apply("team1.monsters.wavepresent", true);
    game.camera->watch(game.tarrow);
    game.seconds(5);
    double far = game.camera->zoom().x;
    // The loss has to be set before the wave ends. In the other order the camera would see a calm
    // Kolv, for which the zoom is 4 instead of the 2 of a battle.
    GameWorld->lost = true;
    Data->apply("team1.monsters.wavepresent", false);
    game.seconds(2);
    // Compared exactly: the zoom must not even begin to drift.
    CHECK(game.camera->zoom().x == far);
}

TEST_CASE("at full speed there is as much to see ahead of the Tarrow as behind it") {
    for (Vec2 way : {Vec2::RIGHT, Vec2::DOWN, Vec2::UP})
        for (double speed : {120.0, 210.0}) {
            Scenery game;
            game.place(false, {0, 2000});
            game.camera->watch(game.tarrow);
            for (int step = 0; step < 180; ++step) {
                // The Tarrow is moved by hand at 120 or 210, below and above the 150 it reports,
                // so the camera has to cope with both.
                game.tarrow->setPosition(game.tarrow->position() + way * speed * STEP);
                game.steps(1);
            }
            // The part of the distance along the way of flight: positive when the camera is ahead
            // of the Tarrow, negative when it trails behind.
            double ahead = (game.camera->position() - game.tarrow->position()).dot(way);
            CAPTURE(speed);
            CAPTURE(way.y);
            CHECK(ahead >= 0);
            CHECK(ahead < 50);
        }
}

TEST_CASE("the camera shakes only for its own team and for events nearby") {
    Scenery game;
    game.place(false, {});
    game.camera->watch(game.tarrow);
    // Runs 12 steps and gives the largest offset among them, since a shaking camera may pass
    // through its resting place at any single step. Time goes on with each call, so the order of
    // the checks matters.
    auto felt = [&] {
        double most = 0;
        for (int i = 0; i < 12; ++i) game.steps(1), most = std::max(most, game.camera->offset().length());
        return most;
    };
    // The place is 600 units from the Tarrow at the origin, too far to be felt.
    InputSystem->shake(100, 0.2, 16, Vec2(600, 0));
    CHECK(felt() == 0);
    InputSystem->teamShake("team2", 100);
    CHECK(felt() == 0);
    InputSystem->teamShake("team1", 100, 0.5);
    game.steps(5);
    // A second shake arrives while the first is under way. It must neither silence the camera nor
    // keep it moving: a second later it is at rest again.
    game.camera->shake(10, 100);
    CHECK(felt() > 1);
    game.seconds(1);
    CHECK(felt() == 0);
    // At intensity 0 even a shake without a place, which distance can't weaken, leaves the camera
    // still.
    Options->shakeIntensity = 0;
    InputSystem->shake(100);
    CHECK(felt() == 0);
}

TEST_CASE("the layers of a backdrop lag behind the camera, and have slots for the weather") {
    Scenery game;
    auto pattern = make<ParallaxBG>();
    pattern->scrollSpeeds = {0.25, 1, 1};
    for (int i = 0; i < 3; ++i) pattern->add(make<Node2D>());
    // One slot is a direct child of a layer and the other lies a level deeper, to show how far
    // down slots are found.
    auto slot = pattern->children()[1]->add(make<Node2D>()), deep = slot->add(make<Node2D>());
    slot->join("rain"), deep->join("fog");
    pattern->children()[2]->as2D()->setDrawOrder(5);
    pattern->useOnlyAsContructionPrototype();
    game.root()->add(pattern);
    CHECK(!pattern->isVisible());

    game.place(false, {0, 600});
    game.camera->watch(game.tarrow);
    // The prototype itself stays hidden; what a player sees is a clone, added to the view and then
    // initialised for that player.
    auto copy = pattern->clone();
    game.view->add(copy);
    copy->init("player1", 1);
    game.steps(1);
    auto layer = [&](int i) { return copy->children()[size_t(i)]->as2D(); };
    // A layer with speed 0.25 follows the camera by the other 0.75 of its way. That way is counted
    // from -70, the camera's height in the Kolv, so 0.75 * 670 = 502.5. At speed 1 nothing is left
    // to follow, and the layer stays at 0.
    CHECK(layer(0)->position().y == doctest::Approx(0.75 * (600 + 70)));
    CHECK(layer(1)->position().y == 0);
    CHECK(layer(0)->drawOrder() == -2);
    // A draw order set on the prototype is kept, while the first layer, which had none set, is put
    // behind at -2.
    CHECK(layer(2)->drawOrder() == 5);
    CHECK(copy->isVisible());
    CHECK(copy->hasWeatherSlot("rain"));
    CHECK(!copy->hasWeatherSlot("fog")); // this layer lies too deep for fog
    CHECK(copy->isRelatedToTeam("team1"));
    copy->addWeatherEffectToEverySlot([] { return make<Node2D>(); }, "rain");
    // The two children are the copied fog node and the new effect. Node2D2 is the second layer,
    // numbered because its name was already taken.
    CHECK(copy->child("Node2D2/Node2D")->children().size() == 2);
}
