// The cost of split screens, of input events, and of a HUD in which nothing changes.
#include "benches/Bench.h"
#include "content/hud/Hud.h"
#include "content/tarrow/Tarrow.h"
#include "content/view/PlayerCanvas.h"
#include "content/view/ViewportContainer.h"
#include "content/view/Viewports.h"
#include "engine/input/Input.h"
#include "engine/render/Renderer.h"
#include "engine/render/Sprite.h"
#include "engine/scene/Scene.h"
#include "game/Services.h"
#include "game/Tarrows.h"
#include "game/stage/Stage.h"
#include "systems/input/InputSystem.h"

namespace {
// Refuses each button event, so that it goes on to the next processor and passes through all ten.
struct Passer : InputProcessor {
    NODE(Passer, InputProcessor)
public:
    bool buttonEvent(const InputEvent&) override { return false; }
};
REGISTER(Passer, c) {}

// Milliseconds of a frame that shows 3000 sprites, with a view for each player.
double picture(int players) {
    Program program({.files = Files::besideProgram("kolv-benches"), .window = true, .seed = 1});
    makeServices(program);
    auto views = makeScene<Viewports>("content/view/Viewports");
    program.root()->add(views);
    auto icon = Texture::load("content/icons/icon_iron");
    for (int i = 0; i < 3000; ++i) {
        auto thing = make<Sprite>();
        thing->setTexture(icon);
        thing->setMaterial(Material::load("systems/style/materials/sprite_palette"));
        // Lays the sprites out in 50 rows of 60, 16 apart and roughly around the origin. The
        // divisions are of whole numbers: sprite 61 is in column 1 of row 1, at (-464, -384).
        thing->setPosition({i % 60 * 16 - 480.0, i / 60 * 16 - 400.0});
        views->addElement(thing);
    }
    for (int i = 0; i < players; ++i) {
        auto tarrow = make<Tarrow>();
        // Players are counted from 1 but devices from 0, so player1 has device 0.
        tarrow->playerId = "player" + std::to_string(i + 1), tarrow->teamId = "team1", tarrow->deviceId = i;
        views->addElement(tarrow);
        Tarrows->registerTarrow(tarrow);
    }
    // The first frames are not measured, as they may still set up views and textures.
    for (int i = 0; i < 10; ++i) program.frame(0);
    return milliseconds([&] { program.frame(0); }, 40);
}
} // namespace

BENCH(views) {
    // The time for one view is the unit for the others, so these limits do not depend on how fast
    // the machine is. If one view takes 5 ms, four may take 15.
    double one = picture(1);
    atMost("a moment in 2 views", picture(2) / one, "times one", 2);
    atMost("a moment in 4 views", picture(4) / one, "times one", 3);

    Program program({.files = Files::besideProgram("kolv-benches"), .seed = 1});
    makeServices(program);
    auto stage = program.root()->add(make<Stage>());
    for (int i = 0; i < 10; ++i) make<Passer>()->integrate(stage);
    program.frame(STEP);
    InputEvent event{.pressed = true, .key = Key('x')};
    constexpr int EVENTS = 10000;
    auto route = [&] {
        for (int i = 0; i < EVENTS; ++i) InputSystem->handleEvent(event);
    };
    // Turns the milliseconds for all events into nanoseconds for one: 20 ms for 10,000 events are
    // 2000 ns.
    atMost("an event through ten processors", milliseconds(route) * 1e6 / EVENTS, "ns", 3000);
    atMost("the same", double(allocationsOf(route)), "allocations", 0);

    auto rest = [&] {
        for (int i = 0; i < 100; ++i) program.frame(0);
    };
    // Has to be counted before the HUD is added, since the last line subtracts it to get the HUD's
    // own share.
    double without = double(allocationsOf(rest));
    auto hud = makeScene<Hud>("content/hud/Hud");
    program.root()->add(hud);
    for (auto element : {"HealthMeter", "Inventory", "wavemeter/WaveMeter"})
        hud->addHudElement(makeScene("content/hud/" + std::string(element)));
    // Time passes in these frames, unlike in those measured, so that the new elements can come to
    // rest first.
    for (int i = 0; i < 10; ++i) program.frame(STEP);
    atMost("a frame with a HUD at rest", milliseconds(rest) * 10, "us", 20);
    atMost("what the HUD adds in 100 of them", double(allocationsOf(rest)) - without, "allocations", 0);
}
