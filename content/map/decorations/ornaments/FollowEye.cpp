#include "content/map/decorations/ornaments/FollowEye.h"
#include "engine/render/Sprite.h"
#include "game/Tarrows.h"

REGISTER(FollowEye, c) {}

namespace {
constexpr int VARIANTS = 5;           // for each variant the sheet has a background, an eye and a front
constexpr double GLOW_DISTANCE = 120; // nearer than this, a Tarrow makes the eye glow
constexpr double MOST_GLOW = 5;
constexpr double MOST_PUPIL_SHIFT = 3, PUPIL_SHIFT_PER_PIXEL = 0.1;
} // namespace

void FollowEye::onBuilt() {
    Super::onBuilt();
    background = child<Sprite>("Background");
    eye = child<Sprite>("Eye");
    front = child<Sprite>("Front");
    setFraming(false);
}

// The variant depends on the place, so that it is the same on all peers.
void FollowEye::place(Vec2i at) {
    Super::place(at);
    setVariant(int(hashOf(at) % VARIANTS));
}
void FollowEye::setVariant(int variant) {
    background->setFrame(variant);
    eye->setFrame(VARIANTS + variant);
    front->setFrame(2 * VARIANTS + variant);
}

void FollowEye::frame(double) {
    Vec2 from = globalPosition() + background->position();
    Tarrow* nearest = Tarrows->getClosestTarrow(from);
    Vec2 way = nearest ? nearest->globalPosition() - from : Vec2(99999, 0);
    Colour glow = background->tint();
    glow.r = float(clamp(GLOW_DISTANCE / std::max(way.length(), 1.0), 1, MOST_GLOW));
    background->setTint(glow);
    eye->setPosition(background->position() + (way * PUPIL_SHIFT_PER_PIXEL).limitLength(MOST_PUPIL_SHIFT));
}

void FollowEye::keep(SaveRecord& save) {
    int variant = background->shownFrame();
    save.forSaves("variant", variant);
    if (save.isReading()) setVariant(clamp(variant, 0, VARIANTS - 1));
    Super::keep(save);
}
