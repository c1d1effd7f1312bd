// A squat gun on a sledge that grips the rail: plain, thick or twin-barrelled. While it is switched off, its
// barrel is drawn in.
#include "art/Album.h"
#include <cmath>

namespace {
constexpr int WIDTH = 32, HEIGHT = 36;
constexpr double MIDDLE = WIDTH / 2.0, RAIL_Y = 28;

// `up` says how far the barrel is out, `kick` how far a shot has thrown it back.
void cannon(Drawing& d, int style, double up, double kick) {
    // The sheet's y grows downward. With the barrel in, `top` is 28 - 8 = 20; fully out it is 6,
    // and a full kick pushes it back down to 10.
    double top = RAIL_Y - 8 - up * 14 + kick * 4, thick = style == 1 ? 4 : style == 2 ? 1.7 : 2.4;
    for (double side : {-1.0, 1.0}) {
        // A single barrel is done after the first pass, at the middle. The twin kind goes round
        // twice and puts its barrels 3 pixels to either side.
        if (style != 2 && side > 0) break;
        double x = MIDDLE + (style == 2 ? side * 3 : 0);
        d.capsule({x, top, 2}, {x, RAIL_Y - 6, 2}, thick, thick + 0.5, {STEEL, 0.02, 0.5});
        d.capsule({x, top, 4}, {x, top + 2, 4}, thick + 0.9, thick + 0.9,
                  {style == 1 ? DANGER : BRASS, 0.04, 0.5});
    }
    d.ball({MIDDLE, RAIL_Y - 5, 6}, {8, 6.5, 5}, {PLATE, 0.02, 0.5});
    d.capsule({MIDDLE - 7, RAIL_Y - 1, 8}, {MIDDLE + 7, RAIL_Y - 1, 8}, 2.2, 2.2, {TRIM, 0, 0.4});
    // The lamp lights up once the barrel is more than halfway out, so the start and stop pictures
    // switch it on and off by themselves.
    d.ball({MIDDLE, RAIL_Y - 5, 12}, {1.8, 1.8, 1}, up > 0.5 ? Ink{LAMP, 0.25, 0, true} : Ink{RUBBER, 0.1});
    // The limit is passed by the first picture of a shot, with its kick of 1. The later ones have
    // at most 0.5, so the flash lasts for one picture.
    if (kick > 0.5)
        for (double side : {-1.0, 1.0}) {
            if (style != 2 && side > 0) break;
            d.ball({MIDDLE + (style == 2 ? side * 3 : 0), top - 4, 6}, {thick + 1.2, 4, 2},
                   {FIRE, 0.25, 0, true});
        }
}

const Recipe RECIPE([](Album& album) {
    auto& sheet = album.sheet("cannon", WIDTH, HEIGHT);
    for (int style = 0; style < 3; ++style) {
        auto name = [=](const char* kind) { return kind + std::to_string(style); };
        sheet.animation(name("asleep_"), 1).draw([=](Drawing& d, double) { cannon(d, style, 0, 0); });
        sheet.animation(name("start_"), 6, 15, Once).draw([=](Drawing& d, double t) {
            cannon(d, style, t, 0);
        });
        // The start run backwards: `1 - t` draws the barrel in again.
        sheet.animation(name("stop_"), 6, 12, Once).draw([=](Drawing& d, double t) {
            cannon(d, style, 1 - t, 0);
        });
        sheet.animation(name("fire_"), 5, 24, Once).draw([=](Drawing& d, double t) {
            // The kick jumps to 1 at once and then fades: at t = 0.5 it is 0.25, which leaves the
            // barrel 1 pixel back, and at the end it is 0, as in the last picture of the start.
            cannon(d, style, 1, t == 0 ? 1 : std::max(0.0, 0.5 - t * 0.5));
        });
    }
    auto& shot = album.sheet("shot", 16, 16);
    // The bullets use the same numbers as the cannon's styles: 1 is the thick one, 2 the thin one.
    for (int bullet = 0; bullet < 3; ++bullet) {
        double size = bullet == 1 ? 3.2 : bullet == 2 ? 1.7 : 2.3;
        Material light = bullet == 1 ? FIRE : LAMP;
        // The head is at the top and the tail tapers off below it, so the shot is painted as
        // flying upward.
        shot.animation("flying_" + std::to_string(bullet), 2, 16).draw([=](Drawing& d, double t) {
            d.capsule({8, 8, 0}, {8, 13 + t * 2, 0}, size * 0.8, 0.4, {light, -0.05, 0, true});
            d.ball({8, 7, 3}, {size, size, 2}, {light, 0.28, 0, true});
        });
        shot.animation("hit_" + std::to_string(bullet), 4, 20, Once).draw([=](Drawing& d, double t) {
            // The last picture stays empty, since the sparks have shrunk to nothing by then.
            if (t >= 1) return;
            d.outlined = false;
            for (int ray = 0; ray < 6; ++ray) {
                // 1.047 is about a sixth of a turn, which spreads six sparks evenly. Adding the
                // bullet's number turns the star a little differently for each kind. The sparks
                // fly from 2 to 7 pixels out, which keeps them within the 16 pixels of the sheet.
                double angle = ray * 1.047 + bullet, far = 2 + t * 5;
                d.ball({8 + std::cos(angle) * far, 8 + std::sin(angle) * far, 0},
                       {size * (1 - t) * 0.7, size * (1 - t) * 0.7, 1}, {light, 0.2, 0, true});
            }
        });
    }
});
} // namespace
