/*
 * Makes the short-lived effects of hits and breaks. A burst of dust is created only if some view
 * can see it, takes its colours from the biome, and in turn throws chunks of rock beside itself
 * into the map. The number of chunks depends on the options and on how many are already flying.
 * Each effect frees itself: the burst and the crack flash when they finish, a chunk after fading,
 * and the wake-up call once it has woken the bodies around it.
 */
#include "content/map/tile/TileBreak.h"
#include "content/drop/Drop.h"
#include "content/map/Map.h"
#include "engine/render/AnimatedSprite.h"
#include "engine/render/View.h"
#include "engine/scene/Scene.h"
#include "engine/scene/Tween.h"
#include "systems/Utils.h"
#include "systems/data/Content.h"
#include "systems/options/Options.h"
#include "systems/style/Style.h"

REGISTER(TileBreakParticles, c) {}
REGISTER(DirtParticle, c) { c.field("type", &DirtParticle::type); }
REGISTER(RigidBodyWakeupCall, c) {}
REGISTER(CrackImpact, c) {}

namespace {
const Colour BLAST_DUST = Colour::fromHex("505a8c");

// Whether a player sees the effects of the break. As chunks of rock fall, it may also lie above the view.
bool isSeen(const Map& map, Vec2 location) {
    // Reaches from 24 above the break to 216 below it, and 24 to each side.
    Rect cloud(location - Vec2(24, 24), Vec2(48, 240));
    View& world = View::of(&map).world();
    // One view is enough, but it must be shown and look at the same world as the map.
    return std::ranges::any_of(View::all(), [&](View* view) {
        return &view->world() == &world && view->isShown() && view->visibleWorld().intersects(cloud);
    });
}
} // namespace

Colour litRock(const Colour& layer) {
    constexpr Vec2i STONE{21, 10}; // cell of the palette with a light colour of the rock
    constexpr double HUE_SHARE = 0.55, BRIGHTEST = 0.62;
    auto atMost = [](const Colour& colour, double most) {
        // Scales the colour until its brightest channel equals `most`. The 0.05 prevents a
        // division by zero for black.
        return colour * (most / std::max({colour.r, colour.g, colour.b, 0.05f}));
    };
    // Only the hue of the layer counts, not its darkness: (0.2, 0.1, 0.1) becomes (1, 0.5, 0.5),
    // and mixed with white (1, 0.725, 0.725).
    Colour hue = Colour::WHITE.lerp(atMost(layer, 1), HUE_SHARE);
    return atMost(Style->getColor(STONE) * hue, BRIGHTEST).withAlpha(1);
}

void TileBreakParticles::spawn(Map& map, Vec2i coord, Vec2 location, Vec2 direction, const std::string& type,
                               bool explosion, bool dirt) {
    if (!isSeen(map, map.toGlobal(location))) return;
    auto burst = makeScene<TileBreakParticles>(content::TILE_BREAK_PARTICLES);
    if (!burst) return;
    // All fields are set before the burst is added, because onReady() reads them.
    burst->biomeColor = map.getBiomeColorByCoord(coord);
    burst->dustColor = explosion ? Style->mapColor(BLAST_DUST) : litRock(burst->biomeColor).withAlpha(0.6);
    burst->impactDirection = direction;
    burst->type = type;
    burst->setPosition(location);
    burst->spawnDirt = dirt;
    map.add(burst);
}

int TileBreakParticles::chunkCount() const {
    int base = 7, spread = 4;
    if (Options->reducedParticles) base = 3, spread = 2;
    size_t flying = tree().group("dirt_particles").size();
    if (flying > 200) return 0;
    // Normally 7 to 10 chunks fly, or 3 to 4 with reduced particles. Above 130 in the air this
    // drops to 2 or 1, as a spread of 1 adds nothing, and above 200 to none.
    if (flying > 130) base = int(roundHalfAway(base * 0.3)), spread = 1;
    return base + int(Program::current->random.whole() % uint32_t(spread));
}

void TileBreakParticles::onReady() {
    setTint(dustColor);
    setRotation(impactDirection.angle());
    finished.connect(this, &TileBreakParticles::free);
    restart();
    Random& dice = Program::current->random;
    for (int i = spawnDirt ? chunkCount() : 0; i > 0; --i) {
        auto chunk = makeScene<DirtParticle>(content::TILE_DIRT_PARTICLE);
        if (!chunk) return;
        chunk->type = type;
        chunk->setLayerColour(biomeColor);
        double x = dice.real(-10, 10), y = dice.real(-10, 10), turn = dice.real(-0.6, 0.6),
               force = dice.real(-1, 6);
        // Chunks become siblings of the burst, so its position is added, and they go on falling
        // after it is gone.
        chunk->setPosition(position() + Vec2(x, y));
        chunk->impulse(impactDirection.rotated(turn) * force);
        // Deferred, so that the parent's children don't change while this node is still being set
        // up.
        parent()->later([mine = parent(), chunk] { chunk->fallInto(*mine); });
    }
}

void DirtParticle::setLayerColour(const Colour& layer) { setTint(litRock(layer)); }

void DirtParticle::fallInto(Node& mine) {
    Node* drops = mine.child("Drops");
    // Takes the place of Drops, so that the chunk comes just before it among the children; without
    // Drops it goes last.
    mine.insert(drops ? drops->index() : mine.children().size(), this);
}

void DirtParticle::onReady() {
    Random& dice = Program::current->random;
    if (auto sprite = child<AnimatedSprite>()) {
        // Some chunks of a tile with ore look like that ore.
        bool ore = type == "sand" || type == "iron" || type == "water";
        // The sheet is chosen before the frame, since the number of frames depends on it.
        if (ore && dice.real() > 0.7) sprite->setFrames(Sheet::load("content/map/tile/dirt_" + type));
        Style->init(sprite);
        sprite->setFrame(int(dice.whole() % uint32_t(std::max(1, sprite->frameCount()))));
        double light = dice.real(0.88, 1.05);
        sprite->setSelfTint({light, light, light});
        // Sizes run from 0.7 to about 1.1; the power makes small chunks more common.
        sprite->setScale(Vec2::ONE * (0.7 + std::pow(dice.real(0, 0.5), 1.3)));
    }
    fade();
}
Task DirtParticle::fade() {
    // The random wait keeps the chunks of one tile from vanishing together.
    co_await seconds(Program::current->random.real(2, 3));
    tween().to(this, "opacity", 0, 0.2).ease(Easing::Sine, Way::In).call([this] { free(); });
}

Task RigidBodyWakeupCall::wake() {
    co_await nextSteps(2); // the area knows its bodies only after two steps
    for (Body* body : bodies()) Drop::wakeUp(body);
    free();
}

void CrackImpact::onReady() {
    if (auto sprite = child<AnimatedSprite>()) sprite->finished.connect(this, &CrackImpact::free);
}
