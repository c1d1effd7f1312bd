// Goblins, half as big as a Tarrow. Workers have huge ears, bare feet, and a shirt and a scarf in their
// player's colour. Goblins of a squad have a helmet with a lamp, a pick, and shoulders in that colour. All of
// them face right.
#include "art/Album.h"
#include <cmath>
#include <numbers>

namespace {
constexpr double TURN = 2 * std::numbers::pi;
constexpr int SIZE = 22;
// The y coordinate grows downwards, so the feet stand at y = 11 + 7.5 = 18.5 and smaller values
// are higher up.
constexpr double MIDDLE = SIZE / 2.0, GROUND = MIDDLE + 7.5; // GROUND: y of the feet

struct Look {
    Material colour;
    bool isDigger;
};
// In some lands the players' second colour is as green as a goblin's skin. So this cloth is painted darker or
// lighter than the skin.
double contrast(Material cloth) { return cloth == PLAYER[1] ? 0.35 : 0; }
// A digger's shirt is plain brown, since its shoulders already show the player's colour. For a
// worker the contrast is subtracted here but added to the scarf in `goblin`, so for PLAYER[1] the
// shirt gets -0.3 and the scarf 0.6. They differ from each other as well as from the skin.
Ink shirtOf(const Look& look) {
    return look.isDigger ? Ink{BARK, 0.05} : Ink{look.colour, 0.05 - contrast(look.colour)};
}

// Offsets from a standing goblin, which `goblin` turns into shapes. `y` moves the hips and all
// above them, while the feet stay on the ground unless `lift` raises them. Hands are relative to
// the chest. The defaults are a complete pose, so an animation sets just what it changes.
struct Pose {
    double x = 0, y = 0, lean = 0;              // pixels; lean: how far the head is forward
    double feet[2] = {-1.6, 1.8}, lift[2] = {}; // x and height of the feet
    double hands[2][2] = {{-3, 2.6}, {3.4, 2.4}};
    double ears = 0; // below 0 they droop, above 0 they stand up
    bool sleeps = false, swings = false;
    // In radians: 0 points right and positive angles point down, so -0.7 holds the pick up and
    // forward.
    double pick = -0.7; // angle of the pick
};

// The position is rounded once for both eyes, so they stay exactly two pixels apart while the head
// moves by fractions of a pixel.
void eyes(Drawing& d, double x, double y, bool areShut) {
    int left = int(std::lround(x)), top = int(std::lround(y));
    for (int eye : {left, left + 2}) areShut ? d.dot(eye, top, LEAF, 1) : d.dot(eye, top, LAMP, 7);
}

// Builds the body upwards from the hips. With the default pose the hips are at y = 15.1, the chest
// at 12.9 and the head at 9.1. A change of `p.y` therefore carries chest, head, arms and pick
// along, and the legs stretch or bend to reach the feet.
void goblin(Drawing& d, const Look& look, const Pose& p) {
    double x = MIDDLE + p.x, hip = GROUND - 3.4 + p.y;
    Ink skin{LEAF, 0.2, 0.2}, shirt = shirtOf(look);
    double scarf = contrast(look.colour);
    for (int foot : {0, 1})
        d.capsule({x + p.feet[foot] * 0.5, hip, 0}, {x + p.feet[foot], GROUND - 0.9 - p.lift[foot], 0}, 0.9,
                  1.1, skin);
    // Leaning also lowers the head, by half a pixel for each pixel that it moves forward.
    double chest = hip - 2.2, head = hip - 6 + std::abs(p.lean) * 0.5;
    // Hand 0 has depth 0 and hand 1 has depth 4, so the body, at depth 1, lies between the two
    // arms.
    for (int hand : {0, 1})
        d.capsule({x + (hand ? 1.6 : -1.6) + p.lean * 0.3, chest - 0.6, hand * 4.0},
                  {x + p.hands[hand][0], chest + p.hands[hand][1], hand * 4.0}, 0.8, 0.9, skin);
    d.ball({x, chest + 0.6, 1}, {look.isDigger ? 3 : 2.4, 2.8, 2}, shirt);
    double face = x + 0.5 + p.lean;
    if (look.isDigger) {
        d.capsule({x - 2.6, chest - 1.2, 3}, {x + 2.8, chest - 1.2, 3}, 1.5, 1.5, {look.colour, 0.2, 0.3});
        d.ball({face, head + 0.4, 4}, {2.9, 2.6, 2}, skin);
        d.ball({face, head - 1.1, 6}, {3.7, 2.2, 2}, {BRASS, 0.15, 0.5});
        d.dot(int(face + 2.2), int(head - 1.4), LAMP, 7);
        // The handle starts one pixel behind hand 1 and ends 4.4 pixels in front of it, along the
        // angle of the pick.
        double hx = x + p.hands[1][0], hy = chest + p.hands[1][1];
        double ex = hx + std::cos(p.pick) * 4.4, ey = hy + std::sin(p.pick) * 4.4;
        d.capsule({hx - std::cos(p.pick), hy - std::sin(p.pick), 7}, {ex, ey, 7}, 0.5, 0.5, {BARK, 0.25});
        // This is the direction of the handle after a quarter turn, 2.4 pixels long, so the steel
        // head lies across the end of the handle. At angle 0 it is (0, 2.4), a vertical bar.
        double cx = -std::sin(p.pick) * 2.4, cy = std::cos(p.pick) * 2.4;
        d.capsule({ex - cx, ey - cy, 8}, {ex + cx, ey + cy, 8}, 0.7, 0.7, {STEEL, 0.25, 0.5});
    } else {
        for (double side : {-1.0, 1.0})
            d.capsule({face + side * 2, head, 2}, {face + side * 6, head - 1.6 + p.ears * 3, 2}, 1.5, 0.5,
                      {LEAF, side < 0 ? 0.3 : 0.12, 0.2});
        d.ball({face, head, 4}, {2.9, 2.7, 2}, skin);
        d.capsule({x - 1.9 + p.lean * 0.4, head + 2.9, 6}, {x + 2.1 + p.lean * 0.5, head + 2.9, 6}, 0.9, 0.9,
                  {look.colour, 0.25 + scarf, 0.2});
        // The loose end of the scarf trails behind the neck. The more the goblin leans, the
        // further back and the higher it flies.
        d.capsule({x - 2, head + 3, 6}, {x - 4 - p.lean * 0.6, head + 4.2 - p.lean * 0.5, 6}, 0.8, 0.5,
                  {look.colour, 0.1 + scarf});
    }
    eyes(d, face, head, p.sleeps);
}

// A goblin that sleeps on its side.
void sleeper(Drawing& d, const Look& look, double breath) {
    double y = GROUND - 2.4;
    // The centre rises by as much as the half height grows, so the lower edge stays at y + 2.4,
    // which is GROUND, and just the back moves with the breath.
    d.ball({MIDDLE - 1.6, y - breath * 0.4, 0}, {3.6, 2.4 + breath * 0.4, 2}, shirtOf(look));
    d.capsule({MIDDLE - 4, y + 1, 1}, {MIDDLE - 1, y + 1.6, 1}, 0.9, 0.9, {LEAF, 0.2, 0.2});
    d.capsule({MIDDLE + 1, y - 0.6, 3}, {MIDDLE + 1.2, y + 1.2, 3}, 0.9, 0.9,
              {look.colour, 0.25 + contrast(look.colour), 0.2});
    d.ball({MIDDLE + 3.4, y, 4}, {2.8, 2.5, 2}, {LEAF, 0.2, 0.2});
    d.capsule({MIDDLE + 2.6, y - 1.4, 5}, {MIDDLE - 0.6, y - 3.2, 5}, 1.4, 0.5, {LEAF, 0.3, 0.2});
    // Two dots side by side make one closed lid, since the head is seen from the side.
    d.dot(int(MIDDLE + 4), int(y), LEAF, 1);
    d.dot(int(MIDDLE + 5), int(y), LEAF, 1);
}

// Climbing on a wall on the right, or on a vine in the middle.
Pose climbing(double t, double reach) {
    // The pull swings between -1 and 1 and moves the two sides in opposite directions. At 1, hand
    // 0 is at its highest, 4.6 above the chest, and foot 0 is lifted by 2.8, while hand 1 is at
    // 0.6 and foot 1 at 0.4. `reach` is the distance of the hands from the middle.
    double pull = std::sin(t * TURN);
    Pose pose;
    pose.hands[0][0] = reach, pose.hands[1][0] = reach;
    pose.hands[0][1] = -2.6 - 2 * pull, pose.hands[1][1] = -2.6 + 2 * pull;
    pose.feet[0] = reach - 1, pose.feet[1] = reach - 0.6;
    pose.lift[0] = 1.6 + 1.2 * pull, pose.lift[1] = 1.6 - 1.2 * pull;
    pose.ears = 0.2;
    return pose;
}

// Workers and diggers share the same poses and animation names. `look` decides which outfit
// `goblin` puts on them, and here also the speed and bounce of "run".
void paint(Album& album, const std::string& name, Look look) {
    auto& sheet = album.sheet(name, SIZE, SIZE);
    auto add = [&](const char* animation, int frames, double fps, Play play,
                   std::function<Pose(double)> pose) {
        // The look and the pose function are captured by value, so the stored drawing function
        // doesn't refer to locals of `paint`.
        sheet.animation(animation, frames, fps, play).draw([=](Drawing& d, double t) {
            goblin(d, look, pose(t));
        });
    };
    add("idle", 8, 8, Loop, [](double t) {
        Pose pose;
        pose.y = 0.3 * std::sin(t * TURN);
        pose.ears = 0.12 * std::sin(t * TURN * 2);
        return pose;
    });
    add("run", 8, look.isDigger ? 12 : 16, Loop, [=](double t) {
        Pose pose;
        double step = std::sin(t * TURN), other = std::cos(t * TURN);
        pose.lean = 1;
        // The absolute value gives two bounces in each loop, one for each step.
        pose.y = -std::abs(other) * (look.isDigger ? 1 : 0.6);
        pose.feet[0] = 3 * step, pose.feet[1] = -3 * step;
        // A foot is lifted just while it moves forward: foot 0 is at 3 * sin, which grows while
        // the cosine is positive. On its way back it stays on the ground and seems to push the
        // goblin on. The hands swing against the feet of the same side.
        pose.lift[0] = std::max(0.0, other) * 1.8, pose.lift[1] = std::max(0.0, -other) * 1.8;
        pose.hands[0][0] = -2.6 * step, pose.hands[1][0] = 2.6 * step + 1;
        pose.ears = 0.3 + 0.2 * other;
        return pose;
    });
    // The reach is the difference between the two climbs: 4.4 puts hands and feet at a wall on the
    // right, 0.4 at a vine near the middle.
    add("run_wall", 8, 12, Loop, [](double t) { return climbing(t, 4.4); });
    add("vine_climb_loop", 8, 12, Loop, [](double t) { return climbing(t, 0.4); });
    add("jump", 4, 12, Once, [](double t) {
        Pose pose;
        pose.feet[0] = -3, pose.lift[0] = 1.4 + t, pose.lift[1] = 2.2;
        pose.hands[0][1] = pose.hands[1][1] = -2.4;
        pose.ears = 0.8 - t;
        return pose;
    });
    add("fall", 4, 14, Loop, [](double t) {
        Pose pose;
        double kick = std::sin(t * TURN);
        pose.lift[0] = 1.4 + kick, pose.lift[1] = 1.4 - kick;
        pose.hands[0][1] = -4 + kick, pose.hands[1][1] = -4 - kick;
        pose.ears = -1;
        return pose;
    });
    auto dig = [&](const char* animation, double x, double y, double angle, bool clings) {
        add(animation, 8, 20, Loop, [=](double t) {
            // The blow is 1 at the start of the loop and 0 half way through. The square makes the
            // hit short: after a quarter of the loop the blow has already dropped to 0.25.
            double blow = std::pow(0.5 + 0.5 * std::cos(t * TURN), 2);
            // On a wall, the climbing pose is frozen at one moment, so hand 0 and both feet keep
            // their hold while hand 1 digs.
            Pose pose = clings ? climbing(0.1, 4.2) : Pose();
            pose.lean = 0.8 + blow * 0.8;
            pose.hands[1][0] = x * (0.4 + 0.6 * blow) + 1, pose.hands[1][1] = y * blow - 1.6;
            // Without a wall to hold, the second hand follows the first, just behind it, as if
            // both grip the pick.
            if (!clings) pose.hands[0][0] = pose.hands[1][0] - 1.4, pose.hands[0][1] = pose.hands[1][1] + 0.4;
            // The pick is drawn back by 1.5 radians and reaches `angle` at the hit. For "dig_down"
            // it swings from -0.4 to 1.1.
            pose.pick = angle - 1.5 * (1 - blow);
            pose.ears = 0.5 * blow;
            return pose;
        });
    };
    dig("dig_down", 2.6, 4.4, 1.1, false);
    dig("dig_side", 4, 0.8, 0.2, false);
    dig("dig_side_wall", 4.2, 0.4, 0, true);
    sheet.animation("sleep", 8, 4).draw([=](Drawing& d, double t) { sleeper(d, look, std::sin(t * TURN)); });
    // The animations of coming out of a hole and of going in. Parts inside the hole aren't drawn.
    auto throughHole = [&](const char* animation, int frames, bool isOut) {
        sheet.animation(animation, frames, 16, Once).draw([=](Drawing& d, double t) {
            // `out` is the share of the goblin that has left the hole, so one function serves both
            // directions.
            double out = isOut ? t : 1 - t;
            if (out <= 0.02) return;
            // The lower limit of the drawing sinks from 16.1 to the feet at 18.5 while the body
            // rises by 9. Half way out, the chest is at 17.4, just below the limit of 17.3, so
            // little more than the head and the raised hands can be seen.
            d.bottom = GROUND - 2.4 + out * 2.4;
            Pose pose;
            pose.y = 9 * (1 - out);
            pose.hands[0][1] = pose.hands[1][1] = -1 - 2 * (1 - out);
            pose.ears = out < 0.5 ? 0.9 : 0.2;
            goblin(d, look, pose);
        });
    };
    throughHole("hole_exit_start", 9, true);
    throughHole("hole_enter", 7, false);
}

// ---- holes ----

constexpr int HOLE_SIZE = 24;

// A hole with a rim of thrown-up dirt. `open` is its size, from 0 to 1.
void burrow(Drawing& d, double open, int seed = 3) {
    // The radius goes from 3 to 9 pixels. It is still 3 when `open` is 0, so a caller that wants
    // no hole must not draw one.
    double middle = HOLE_SIZE / 2.0, radius = 3 + 6 * open;
    for (int i = 0; i < 14; ++i) {
        // The lumps sit at even steps around a flattened ring, and `grain` shifts, spreads and
        // scales each one, so that the rim looks rough. `seed` selects the variant.
        double angle = TURN * i / 14 + grain(i, 1, seed) * 0.3,
               far = radius * (0.95 + 0.18 * grain(i, 2, seed));
        double lump = (1 + 1.3 * open) * (0.7 + 0.6 * grain(i, 3, seed));
        d.ball({middle + std::cos(angle) * far, middle + std::sin(angle) * far * 0.86, 2}, {lump, lump, lump},
               {EARTH, 0.22 - 0.1 * std::sin(angle), 0.1});
    }
    for (int y = 0; y < HOLE_SIZE; ++y)
        for (int x = 0; x < HOLE_SIZE; ++x) {
            // Measures from the centre of the pixel, scaled so that 1 is the edge of the pit. The
            // pit's ellipse is smaller than the ring of lumps and is painted over their inner
            // side.
            double far = std::hypot((x + 0.5 - middle) / 0.86, (y + 0.5 - middle) / 0.72) / radius;
            if (far < 1) d.dot(x, y, RUBBER, far > 0.78 && y < middle ? 1 : 0); // the upper edge is lighter
        }
}

// A goblin that digs out of the ground: first its ears appear, then two paws.
void emerging(Drawing& d, Material colour, double t) {
    // The head is fully up at t = 0.625. After that just the wobble goes on, nine times in the
    // whole animation.
    double middle = HOLE_SIZE / 2.0, up = std::min(1.0, t * 1.6), wobble = std::sin(t * TURN * 9);
    d.bottom = middle + 4.6;
    double y = middle + 7 - 7 * up;
    for (double side : {-1.0, 1.0}) {
        d.capsule({middle + side * 2, y, 2}, {middle + side * 6, y - 2.4 + 0.8 * wobble, 2}, 1.6, 0.5,
                  {LEAF, 0.25, 0.2});
        // Multiplied out, both paws shift sideways by the same wobble, but one goes up while the
        // other goes down, so they scratch in turns.
        d.ball({middle + side * (4 + wobble * side), y + 3.4 - 1.6 * side * wobble, 6}, {1.4, 1.2, 1},
               {LEAF, 0.3, 0.2});
    }
    d.ball({middle, y, 4}, {3.2, 2.9, 2}, {LEAF, 0.2, 0.2});
    d.capsule({middle - 2, y + 3, 5}, {middle + 2, y + 3, 5}, 1, 1, {colour, 0.25 + contrast(colour), 0.2});
    // The head has no eyes until it is half way up, at about t = 0.31.
    if (up < 0.5) return;
    eyes(d, middle - 1, y, wobble > 0.8);
}

void vine(Drawing& d, int seed) {
    constexpr double X = 3;
    for (int y = 0; y < d.height; ++y) {
        int x = int(std::lround(X + 0.8 * std::sin(y * 0.22)));
        // On every fourth row both strands get shade 4 instead of 3 and 5, which makes the rope
        // look twisted.
        d.dot(x, y, ROPE, 3 + (y % 4 == 0));
        d.dot(x + 1, y, ROPE, 5 - (y % 4 == 0));
        // A leaf grows on every seventh row: 3, 10, 17 and so on.
        if (y % 7 != 3) continue;
        // Leaves alternate between the sides, and the seed decides which side comes first. The
        // rope is two pixels wide, so a leaf starts at x + 2 on the right but at x - 1 on the
        // left.
        int side = (y / 7 + seed) % 2 ? 1 : -1, leaf = x + (side > 0 ? 2 : -1);
        for (int i = 0; i < 2; ++i)
            d.dot(leaf + i * side, y - i, LEAF, 6 - i), d.dot(leaf + i * side, y + 1 - i, LEAF, 4);
    }
}

void bridge(Drawing& d) {
    for (int x = 0; x < d.width; ++x) {
        // Runs from -1 to 1 across the picture. The parabola puts the deck at y = 3 at both ends
        // and at 6 in the middle, so the bridge sags, with its rope three pixels above.
        double share = 2.0 * x / (d.width - 1) - 1;
        int y = 3 + int(std::lround(3 * (1 - share * share)));
        d.dot(x, y - 3, ROPE, 4);
        // Every fourth column has a short cord from the rope to the deck instead of wood, which
        // also separates the planks.
        if (x % 4 == 3) {
            for (int i = -2; i < 0; ++i) d.dot(x, y + i, ROPE, 3);
            continue;
        }
        d.dot(x, y, BARK, 6);
        d.dot(x, y + 1, BARK, 3);
    }
}

const Recipe RECIPE([](Album& album) {
    // The index in PLAYER becomes part of the sheet names, so changing the order of PLAYER changes
    // which colour each name shows.
    for (size_t i = 0; i < std::size(PLAYER); ++i) {
        std::string colour = "color" + std::to_string(i);
        paint(album, "spriteframes-catgoblin-" + colour, {PLAYER[i], false});
        paint(album, "spriteframes-squadgoblin-" + colour, {PLAYER[i], true});
        album.sheet("spriteframes-goblinhole-" + colour, HOLE_SIZE, HOLE_SIZE)
            .animation("digging_out", 60, 24, Once)
            .draw([=](Drawing& d, double t) { emerging(d, PLAYER[i], t); });
    }
    album.sheet("hole", HOLE_SIZE, HOLE_SIZE)
        .animation("create", 11)
        .draw([](Drawing& d, double t) { burrow(d, t * 0.75); })
        .animation("dug_out", 1)
        .draw([](Drawing& d, double) { burrow(d, 1); })
        .animation("digging_out", 20, 8, Once)
        .draw([](Drawing& d, double t) { burrow(d, 0.7 + 0.3 * t, 3 + int(t * 19) % 2); })
        .animation("close", 10, 16, Once)
        .draw([](Drawing& d, double t) {
            // The last moment stays empty, because `burrow` would still draw a small hole at size
            // 0.
            if (t < 1) burrow(d, 1 - t);
        });
    album.sheet("pit", HOLE_SIZE, HOLE_SIZE)
        .animation("open", 8, 16, Once)
        .draw([](Drawing& d, double t) { burrow(d, t * 0.6); })
        .animation("close", 8, 16, Once)
        .draw([](Drawing& d, double t) { burrow(d, 0.6 * (1 - t)); });
    // One picture for each length from 1 to 5 cells, 24 pixels a cell and 10 more. The length is
    // also the seed, so neighbouring lengths start their leaves on opposite sides.
    for (int cells = 1; cells <= 5; ++cells)
        album.picture("vine_" + std::to_string(cells), 7, cells * 24 + 10,
                      [=](Drawing& d) { vine(d, cells); });
    album.picture("bridge", 36, 10, bridge);
});
} // namespace
