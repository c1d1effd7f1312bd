// The work of the graphics card for a picture in the mine at 1920 x 1080. The software renderer does it here,
// so processor time measures it. The result is a multiple of the work for one sprite that fills the screen.
#include "benches/Bench.h"
#include "benches/Newcomer.h"
#include "content/kolv/Kolv.h"
#include "content/map/Map.h"
#include "content/map/tile/Tile.h"
#include "engine/render/Layer.h"
#include "engine/render/Renderer.h"
#include "engine/render/Sprite.h"
#include "engine/render/View.h"
#include "engine/render/Window.h"
#include "game/Level.h"
#include "game/Tarrows.h"
#include "game/stage/StageManager.h"
#include "systems/data/Data.h"
#include "tests/play/robot/Playing.h"
#include <ctime>

namespace {
// Processor time of all threads for a picture, in milliseconds. The fastest of several pictures counts.
double costOfPicture(Program& program) {
    constexpr int PICTURES = 12;
    std::clock_t least = std::numeric_limits<std::clock_t>::max();
    for (int i = 0; i < PICTURES; ++i) {
        std::clock_t start = std::clock();
        program.frame(0);
        View::main().image(); // waits until all is drawn
        least = std::min(least, std::clock() - start);
    }
    return double(least) * 1000 / CLOCKS_PER_SEC;
}

// Puts the player at the bottom of a shaft below the Kolv, after a minute of digging.
void goDown(Playing& playing, int rows) {
    playing.startRun("regular-medium");
    Robot robot(Robot::Plan::Dig);
    while (!StageManager->isInLevel()) robot.play(), playing.step();
    playing.until(60, {&robot});
    int column = Level->map->getTileCoord(Level->getKolv("team1")->globalPosition()).x;
    for (int row = 0; row < rows; ++row) {
        Tile* tile = Level->map->getTile({column, row});
        if (tile && Data->isDestructable(tile)) tile->remoteHit({0, 1}, tile->health, "team1");
        playing.step();
    }
    Tarrows->first()->teleport(Level->map->getTilePos({column, rows - 1}));
    for (int i = 0; i < 120; ++i) playing.step();
}
} // namespace

BENCH(pixels) {
    Silent program(1, true);
    Playing playing(program);
    program.room<Renderer>().onlyOnce = true;
    goDown(playing, 30);
    program.room<Renderer>().onlyOnce = false;
    program.room<Window>().setMode(Window::Mode::Windowed);
    program.room<Window>().setSize(REFERENCE_SIZE);
    for (int i = 0; i < 10; ++i) program.frame(STEP);
    double picture = costOfPicture(program);

    constexpr int PLAIN_PICTURES = 20;
    auto layer = program.root()->add(make<Layer>());
    layer->number = 100;
    Image image(REFERENCE_SIZE.x, REFERENCE_SIZE.y);
    image.fill({0.5, 0.5, 0.5});
    auto grey = Texture::of(std::move(image));
    for (int i = 0; i < PLAIN_PICTURES; ++i) {
        auto plain = layer->add(make<Sprite>());
        plain->setTexture(grey);
        plain->setMaterial(Material::load("systems/style/materials/sprite_palette"));
        plain->centred = false;
    }
    double plain = (costOfPicture(program) - picture) / PLAIN_PICTURES;
    atMost("a picture in the mine at 1920 x 1080", picture / plain, "plain screens full", 12);
}
