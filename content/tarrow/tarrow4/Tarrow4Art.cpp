// The fourth Tarrow: a broad back like an ape's, two eyes in the dark below its brow, and arms that grow out
// of four sockets. Steel forearms, brass claws.
#include "art/Album.h"
#include <cmath>
#include <numbers>

namespace {
constexpr double TURN = 2 * std::numbers::pi;
constexpr int SIZE = 32;
constexpr double MIDDLE = SIZE / 2.0;

// A skin changes the materials and the crest on the head. The hide always has the player's colour.
enum class Crest : uint8_t { None, Horns, Crystals, Comb, Feelers, Sprout };
// SKINS fills this by position, so the order of the fields matters. `hide` comes last with a
// default because the table leaves it out and RECIPE sets it for each colour.
struct Suit {
    Material sockets, brow, belly, eyes;
    Crest crest;
    Material hide{};
};
// The index is the skin's number. RECIPE draws 24 looks, four colours for each of these six suits,
// so another suit needs four more looks there.
constexpr Suit SKINS[] = {
    {BRASS, STEEL, CLOTH, LAMP, Crest::None},        {STEEL, BARK, BONE, FIRE, Crest::Horns},
    {RELIC, CRYSTAL, DOME, BEACON, Crest::Crystals}, {SHELL, BONE, CLOTH, LAMP, Crest::Comb},
    {CORE, DOME, STEEL, PORTAL, Crest::Feelers},     {LEAF, MOSS, BARK, FRUIT, Crest::Sprout}};

// The defaults give a calm Tarrow that looks straight ahead, which is what the icon uses.
struct Pose {
    double x = 0, y = 0;         // pixels that it leans in its direction of motion
    double lookX = 0, lookY = 0; // position of the face
    double breath = 0;           // pixels by which a breath widens the body
    enum Eyes { Open, Shut, Narrow } eyes = Open;
};

// The crest, which grows from the middle of the brow.
void crest(Drawing& d, Crest kind, Vec3 brow) {
    // Both points are offsets from the brow, so the crest moves with the head. The first radius is
    // for the root, the second for the tip.
    auto grow = [&](Vec3 from, Vec3 to, double thick, double thin, Ink ink) {
        d.capsule(brow + from, brow + to, thick, thin, ink);
    };
    // Each pass draws one half, mirrored by `side`. Parts at x = 0, such as the middle crystal or
    // the stalk, come out at the same place in both passes.
    for (double side : {-1.0, 1.0}) switch (kind) {
        case Crest::Horns:
            grow({side * 3.4, -0.6, 2}, {side * 6.4, -2.6, 1}, 1.5, 1.1, {BONE, 0.12, 0.3});
            grow({side * 6.4, -2.6, 1}, {side * 6.8, -6, 1}, 1.1, 0.4, {BONE, 0.2, 0.3});
            break;
        case Crest::Crystals:
            grow({side * 3, -1, 1}, {side * 4.8, -4.6, 1}, 1.3, 0.4, {CRYSTAL, 0.16, 0.6});
            grow({0, -1, 2}, {0, -7, 2}, 1.6, 0.4, {CRYSTAL, 0.24, 0.6});
            break;
        case Crest::Comb:
            // Outer spikes are shorter and lean outwards: the one at x = 5 ends at x = 5.75 and y
            // = -2.9, the middle one at y = -5.4.
            for (double x : {0.0, side * 2.6, side * 5.0})
                grow({x, -0.4, 1}, {x * 1.15, -5.4 + std::abs(x) * 0.5, 1}, 1.4, 0.6, {SHELL, 0.18, 0.4});
            break;
        case Crest::Feelers:
            grow({side * 2.4, -1.4, 1}, {side * 4.6, -5, 1}, 0.7, 0.6, {STEEL, 0.1, 0.4});
            d.ball(brow + Vec3{side * 4.8, -5.6, 3}, {1.6, 1.6, 1}, {PORTAL, 0.24, 0, true});
            break;
        case Crest::Sprout:
            grow({0, -1, 1}, {0, -4, 1}, 0.7, 0.6, {LEAF, 0.02});
            grow({0, -4, 2}, {side * 4, -5.6, 2}, 1.5, 0.5, {LEAF, 0.2});
            d.ball(brow + Vec3{0, -5, 4}, {1.6, 1.5, 1}, {FRUIT, 0.18, 0.4});
            break;
        case Crest::None: break;
        }
}

void climber(Drawing& d, const Suit& suit, const Pose& pose) {
    // Positions count from the middle of the picture, and the lean in `pose` shifts the whole body
    // with them.
    auto at = [&](double x, double y, double z) { return Vec3{MIDDLE + pose.x + x, MIDDLE + pose.y + y, z}; };
    for (double side : {-1.0, 1.0}) {
        d.ball(at(side * 7, 3.4, 0), {2.7, 2.5, 3}, {suit.sockets, 0.04, 0.4});
        d.ball(at(side * 7.4, -2.6, 2), {2.9, 2.7, 3}, {suit.sockets, 0.1, 0.4});
    }
    // Breath changes only the horizontal radius.
    d.ball(at(0, 0.6, 3), {8.2 + pose.breath, 7.4, 7}, {suit.hide, 0.05, 0.25});
    d.ball(at(0, 5, 6), {4.8, 2.6, 4}, {suit.belly, 0.04});
    // The parts of the head shift by different amounts, which makes it seem to turn. For a `lookX`
    // of -2.6 the brow moves by -1.56, the face by -2.6 and the eyes by -3.25.
    double x = pose.lookX, y = -0.6 + pose.lookY;
    crest(d, suit.crest, at(x * 0.6, y - 4.4, 5));
    d.ball(at(x * 0.6, y - 4.4, 7), {4.4, 2.4, 3}, {suit.brow, 0.08, 0.4});
    d.ball(at(x, y, 12), {5.2, 2.9, 1}, {RUBBER, -0.3});

    Vec3 face = at(x * 1.25, y + pose.lookY * 0.2, 0);
    // Rounded to whole pixels so that the eyes stay sharp while the body moves by fractions. In
    // the default pose this gives x = 16 and y = 15, so the eyes fill columns 13, 14, 18 and 19.
    int eyeX = int(std::lround(face.x - 0.5)), eyeY = int(std::lround(face.y - 0.5));
    for (int eye : {eyeX - 3, eyeX - 2, eyeX + 2, eyeX + 3}) {
        // Shut eyes draw nothing and leave the dark face. Narrow eyes have the lower row of
        // pixels, open ones the row above it too.
        if (pose.eyes == Pose::Shut) continue;
        d.dot(eye, eyeY, suit.eyes, 7);
        if (pose.eyes == Pose::Open) d.dot(eye, eyeY - 1, suit.eyes, 7);
    }
}

// A claw that points to the right: three brass fingers around a steel wrist, spread, closed, or as a fist.
void claw(Drawing& d, double spread, bool isFist) {
    // Half of the sheet's height of 13, so the claw lies on its centre line.
    constexpr double Y = 6.5;
    d.capsule({2.5, Y, 0}, {5, Y, 0}, 1.9, 2.1, {STEEL, 0.06, 0.4});
    // A fist ignores `spread`.
    if (isFist) {
        d.ball({7.4, Y, 3}, {3.7, 3.9, 3}, {BRASS, 0.08, 0.5});
        for (double y : {Y - 2, Y + 0.6}) d.capsule({9, y, 6}, {10.2, y, 6}, 1.1, 1, {BRASS, 0.18, 0.4});
        return;
    }
    // The outer fingers bend at the knuckle and come back in at the tip: with a spread of 3 the
    // knuckle is 3 pixels from the centre line and the tip 1.65.
    for (double side : {-1.0, 1.0}) {
        Vec3 knuckle{7.2, Y + side * spread, 2};
        d.capsule({5.2, Y + side, 2}, knuckle, 1.4, 1.2, {BRASS, 0.06, 0.4});
        d.capsule(knuckle, {10.6, Y + side * spread * 0.55, 2}, 1.2, 0.6, {BRASS, 0.14, 0.4});
    }
    d.capsule({5.2, Y, 4}, {8.2, Y, 4}, 1.3, 0.8, {BRASS, 0.1, 0.5});
}

// The arm from the claw to the shoulder: a steel forearm, a cuff, and hide.
void arm(Drawing& d, Material hide) {
    constexpr int CUFF_X = 22;
    for (int x = 0; x < d.width; ++x) {
        // In the 60 pixels of the picture, steel covers columns 0 to 21, the cuff 22 to 24, and
        // hide the rest.
        Material skin = x < CUFF_X ? STEEL : x < CUFF_X + 3 ? BRASS : hide;
        // With its two edge rows the arm is 3 pixels high in the first 12 columns and 5 after
        // them, which fills the picture's height.
        int half = x < 12 ? 0 : 1;
        for (int y = 2 - half; y <= 2 + half; ++y) {
            // Light falls from above: the hide goes from 4 in the top row to 2 in the bottom row.
            // On metal, every sixth column is one step darker, which looks like rings.
            double light = skin == hide ? 3 - (y - 2) : 4 - (y - 2) - (x % 6 == 0);
            d.dot(x, y, skin, std::max(1, int(light)));
        }
        // The edge rows get shade 0, below the least shade of 1 inside, and so form an outline.
        for (int y : {1 - half, 3 + half}) d.dot(x, y, skin, 0);
    }
}

// The drawing functions capture by copy, because colours, suits and ways are locals of these loops
// and would be gone if a picture were drawn later.
const Recipe RECIPE([](Album& album) {
    for (int colour = 0; colour < 4; ++colour)
        album.picture("tentacle_tex_color" + std::to_string(colour), 60, 5,
                      [=](Drawing& d) { arm(d, PLAYER[colour]); });
    // The fingers of the open claw swing between spreads of 2.5 and 3.5. A full sine turn over `t`
    // from 0 to 1 lets the loop close without a jump.
    album.sheet("claw", 13, 13)
        .animation("open", 4, 6)
        .draw([](Drawing& d, double t) { claw(d, 3 + 0.5 * std::sin(t * TURN), false); })
        .animation("attached", 1)
        .draw([](Drawing& d, double) { claw(d, 1.9, false); })
        .animation("fist", 1)
        .draw([](Drawing& d, double) { claw(d, 0, true); });

    // Packs skin and colour into one number: look 13 is skin 3 in colour 1.
    for (int look = 0; look < 24; ++look) {
        Suit suit = SKINS[look / 4];
        suit.hide = PLAYER[look % 4];
        if (look % 4 == 0) // the panel where players choose a skin shows only one colour
            album.picture("../../icons/loadout_tarrow4-skin" + std::to_string(look / 4), SIZE, SIZE,
                          [=](Drawing& d) { climber(d, suit, {}); });
        std::string name =
            "spriteframes-skin" + std::to_string(look / 4) + "-color" + std::to_string(look % 4);
        Sheet& sheet = album.sheet(name, SIZE, SIZE);
        sheet.animation("default", 12, 8).draw([=](Drawing& d, double t) {
            Pose pose;
            pose.breath = 0.5 * std::sin(t * TURN);
            // The bobbing lags a little behind the breath, so the two don't peak together.
            pose.y = 0.4 * std::sin(t * TURN - 0.6);
            // A blink takes a tenth of the loop.
            pose.eyes = t > 0.7 && t < 0.8 ? Pose::Shut : Pose::Open;
            climber(d, suit, pose);
        });
        struct Way {
            const char* name;
            double x, y;
        };
        // Tarrow4::look() builds these same names, with "punch_" in front for blows, so both
        // places must change together.
        for (Way way : {Way{"left", -1, 0}, {"right", 1, 0}, {"up", 0, -1}, {"down", 0, 1}}) {
            sheet.animation(way.name, 8, 10).draw([=](Drawing& d, double t) {
                Pose pose;
                pose.x = way.x * 0.8, pose.y = way.y * 0.6 + 0.5 * std::sin(t * TURN);
                pose.lookX = way.x * 2.6, pose.lookY = way.y * 1.8;
                pose.breath = 0.3 * std::cos(t * TURN);
                climber(d, suit, pose);
            });
            // The motion of the body for each blow: forward, then back.
            sheet.animation(std::string("punch_") + way.name, 8, 14).draw([=](Drawing& d, double t) {
                double swing = std::sin(t * TURN);
                Pose pose;
                // Sideways the lean runs from -0.2 to 1.8 pixels along the blow: forward in the
                // first half of the loop, and just behind the middle in the second.
                pose.x = way.x * (0.8 + swing), pose.y = way.y * (0.6 + swing);
                pose.lookX = way.x * 3, pose.lookY = way.y * 2;
                pose.eyes = Pose::Narrow;
                climber(d, suit, pose);
            });
        }
    }
});
} // namespace
