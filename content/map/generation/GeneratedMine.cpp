/*
 * Generates a mine on the calling thread as soon as the node is ready, logs the report, shows the
 * map and points a camera at its centre.
 */
#include "content/map/generation/GeneratedMine.h"
#include "content/map/generation/TileDataGenerator.h"
#include "engine/render/Camera.h"
#include "engine/render/View.h"
#include "engine/scene/Program.h"

REGISTER(GeneratedMine, c) {
    c.field("archetype", &GeneratedMine::archetype).field("seed", &GeneratedMine::seed);
}

void GeneratedMine::onReady() {
    auto wanted = MapArchetype::load(archetype);
    if (!wanted) return;
    wanted->ensureNoiseExists();
    TileDataGenerator generator;
    generator.init(*wanted, seed != 0 ? seed : Program::current->random.whole(), "team1");
    generator.generate();
    generator.logReportToOutput();
    showMap(*generator.popTileData());

    auto camera = add(make<Camera>());
    camera->setPosition(extent()->centre());
    // The smaller ratio becomes the zoom, so the whole map fits: 0.5 across and 0.8 down give 0.5.
    Vec2 fitting = View::of(this).logicalSize() / extent()->grown(TILE_SIZE).size;
    camera->setZoom(Vec2::ONE * std::min(fitting.x, fitting.y));
    camera->makeCurrent();
}
