// The part of a monster that can be hit must fit its picture.
#include "engine/physics/Shape.h"
#include "engine/render/Pixels.h"
#include "tests/monsters/Battle.h"

namespace {
// The place is turned into each shape's own coordinates, so the shape's rotation and offset are
// accounted for. Any shape that isn't a circle is treated as a box, and shapes that are off don't
// count.
bool isHitAt(const Monster& monster, Vec2 place) {
    return std::ranges::any_of(monster.children(), [&](auto& node) {
        auto shape = as<Shape>(node.get());
        if (!shape || shape->isOff()) return false;
        Vec2 way = shape->toLocal(place);
        if (shape->form().kind == Form::Kind::Circle) return way.length() <= shape->radius();
        return std::abs(way.x) <= shape->halfSize().x && std::abs(way.y) <= shape->halfSize().y;
    });
}
// The share of the present picture that can be hit.
double shareHit(const Monster& monster) {
    auto& sheet = *monster.sprite->frames();
    auto& shown = monster.sprite->animation();
    Rect frame = sheet.frameRect(sheet.animation(shown)->first + monster.sprite->shownFrame());
    Image picture = pixelsOf(*sheet.texture);
    // Mirrors the places of the pixels for a flipped sprite, since the sheet itself holds one
    // direction only.
    double seen = 0, hit = 0, way = monster.sprite->flipX ? -1 : 1;
    for (int y = 0; y < sheet.frameSize.y; ++y)
        for (int x = 0; x < sheet.frameSize.x; ++x) {
            if (picture.pixel(int(frame.position.x) + x, int(frame.position.y) + y).a < 0.5) continue;
            // The middle of the pixel, measured from the middle of the frame: in a frame 32 wide,
            // pixel 0 lies at -15.5, or at 15.5 when flipped.
            Vec2 spot = Vec2(x + 0.5, y + 0.5) - Vec2(sheet.frameSize) / 2;
            ++seen, hit += isHitAt(monster, monster.sprite->toGlobal({spot.x * way, spot.y}));
        }
    // A frame without visible pixels counts as fully hit, which avoids 0 / 0.
    return seen > 0 ? hit / seen : 1;
}
} // namespace

TEST_CASE("most of a monster's picture can be hit, on both sides and whatever the monster does") {
    for (auto breed :
         {"walker", "mucker", "rockman", "stingray", "hornet", "butterfly", "shifter", "bolter", "worm",
          "breeder", "beast", "stag", "tormentor", "driller", "phaser", "tick", "scarab"})
        for (auto side : {"left", "right"}) {
            CAPTURE(breed);
            CAPTURE(side);
            Bare battle;
            battle.monsters->networkSpawnMonster(breed, side);
            double sum = 0, samples = 0;
            for (int moment = 0; moment < 60; ++moment) {
                battle.seconds(0.51);
                auto living = battle.living();
                // Moments in which the monster can't be hit at all, such as below the ground, say
                // nothing about the fit.
                if (living.empty() || !living[0]->canBeHit() || living[0]->dead) continue;
                sum += shareHit(*living[0]), ++samples;
            }
            // Without enough samples the average below would prove nothing.
            CHECK(samples > 5);
            CHECK(sum / samples > 0.55);
        }
}
