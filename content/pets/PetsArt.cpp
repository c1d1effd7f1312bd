// Thirteen small companions. Each has an outline of its own; asleep they all sink a little and close their
// eyes.
#include "content/pets/PetLooks.h"
#include <cmath>
#include <numbers>

namespace {
constexpr double TURN = 2 * std::numbers::pi;
constexpr double FIELD_SIZE = 14; // width and height in pixels

struct Pen { // draws forms on a field of 14 x 14 pixels, enlarged to any size
    Drawing& d;
    double size, t;
    Mood mood;
    bool turned = false; // true: it looks to the left
    bool acts() const { return mood == Mood::Acts; }
    bool sleeps() const { return mood == Mood::Sleeps; }
    double wave(double turns = 1) const { return std::sin(t * TURN * turns); }
    double breath() const { return wave() * (sleeps() ? 0.5 : 0.3); }
    double hop(double high) const { return acts() ? std::abs(wave()) * high : 0; }
    Vec3 at(double x, double y, double z) const { return Vec3{turned ? FIELD_SIZE - x : x, y, z} * size; }
    void ball(double x, double y, double rx, double ry, Ink ink, double z = 0) const {
        d.ball(at(x, y, z), {rx * size, ry * size, rx * size}, ink);
    }
    void rod(double x, double y, double toX, double toY, double r, Ink ink, double z = 0) const {
        d.capsule(at(x, y, z), at(toX, toY, z), r * size, r * size * 0.8, ink);
    }
    void eye(double x, double y) const {
        int span = std::max(1, int(size)), left = int(x * size);
        if (turned) left = int(FIELD_SIZE * size) - span - left;
        for (int i = 0; i < span; ++i)
            for (int j = 0; j < (sleeps() ? 1 : span); ++j)
                d.dot(left + i, int(y * size) + j, sleeps() ? RUBBER : LAMP, sleeps() ? 1 : 7);
    }
};

void snail(const Pen& p) {
    double out = p.sleeps() ? 0 : p.acts() ? 1.5 + p.wave() : 1;
    p.rod(2.5, 12, 10 + out, 12, 1.3, {MUSHROOM, 0.05});
    if (!p.sleeps()) p.rod(10 + out, 11.5, 11.2 + out, 8.5, 0.6, {MUSHROOM, 0.1}), p.eye(11 + out, 7.5);
    p.ball(6, 7.8 + p.breath(), 4.2, 4.2, {BRASS, 0, 0.4}, 2);
    p.ball(6, 7.8 + p.breath(), 2, 2, {LAMP, p.sleeps() ? -0.3 : 0.1 + 0.1 * p.wave(), 0, !p.sleeps()}, 7);
}
void mole(const Pen& p) {
    double y = 9 - p.hop(2) + p.breath();
    p.ball(7, y, 4.8, 4.4, {SMOKE, -0.2});
    for (double x : {5.3, 9.0}) p.ball(x, y - 1.5, 1.7, 1.6, {GLASS, p.sleeps() ? -0.3 : 0.1, 0.9}, 6);
    p.ball(12, y + 0.6, 1.1, 1, {DANGER, 0.1}, 5);
    for (double x : {4.0, 10.0}) p.rod(x, 12.6, x + 1, 12.6, 0.8, {MUSHROOM, 0.2}, 4);
}
void bird(const Pen& p) {
    double y = 5 - p.hop(3) + (p.sleeps() ? 3 : 0) + p.breath();
    for (double step = y + 3; step < 12.5; step += 1.6)
        p.rod(5.4, step, 8, step + 0.8, 0.45, {STEEL, 0.2, 0.5});
    p.rod(5, 13, 9, 13, 0.6, {STEEL, 0});
    p.ball(6.6, y, 3.7, 3.4, {WATER, 0.05});
    p.rod(2, y - 1, 4, y + 0.5, 0.9, {WATER, -0.1});
    p.rod(10, y, 12, y + 0.4, 0.7, {LAMP, 0.05}, 3);
    p.eye(8, y - 1);
}
void turnip(const Pen& p) {
    double y = 8.6 + p.breath() * 0.5, flame = p.sleeps() ? -0.25 : 0.2 + 0.12 * p.wave(2);
    for (double x : {4.5, 7.0, 9.5})
        p.rod(7, 4.6, x, 1.6 + std::abs(x - 7) * 0.4 + p.hop(1), 0.8, {LEAF, 0.1});
    p.ball(7, y, 5, 4.5, {CLOTH, 0.12});
    p.rod(7, 12, 7, 13.2, 0.6, {CLOTH, 0});
    for (double x : {5.0, 9.0}) p.ball(x, y - 1, 1, 1.1, {FIRE, flame, 0, true}, 7);
    p.rod(5, y + 1.8, 9, y + 1.8, 0.6, {FIRE, flame, 0, true}, 7);
}
void lizard(const Pen& p) {
    double y = 10 + p.breath();
    p.rod(4, y + 1, 0.8, 12 - p.hop(3), 0.9, {LEAF, -0.1});
    p.ball(6, y, 4.4, 3, {LEAF, 0.02});
    p.ball(10.6, y - 1.4, 2.6, 2.1, {LEAF, 0.1}, 2);
    for (double x : {4.0, 8.0}) p.rod(x, 12.4, x + 1, 13, 0.8, {LEAF, -0.1}, 3);
    if (p.acts()) p.rod(12.6, y - 1, 13.4, y - 1.4 - p.wave(2), 0.3, {DANGER, 0.2}, 5);
    p.eye(11, y - 2.6);
}
void woodlouse(const Pen& p) {
    if (p.sleeps() || (p.acts() && p.t > 0.2 && p.t < 0.8)) {
        p.ball(7, 9.4, 3.9, 3.9, {STEEL, -0.05, 0.3});
        for (double turn = p.t * TURN; turn < p.t * TURN + 6; turn += 1.5)
            p.rod(7, 9.4, 7 + std::cos(turn) * 3.4, 9.4 + std::sin(turn) * 3.4, 0.3, {STEEL, -0.3}, 5);
        return;
    }
    for (int ring = 0; ring < 5; ++ring)
        p.ball(3 + ring * 2, 10.4 - 0.8 * std::sin(ring * 0.8), 1.9, 2.6,
               {STEEL, ring % 2 ? -0.08 : 0.06, 0.3}, ring);
    for (int leg = 0; leg < 4; ++leg)
        p.rod(3.4 + leg * 2, 12.6, 3.4 + leg * 2 + p.wave() * 0.5, 13.4, 0.3, {RUBBER, 0});
    p.rod(12, 9.5, 13.3, 8, 0.3, {STEEL, 0}), p.eye(11.5, 10);
}
void moth(const Pen& p) {
    double wing = p.sleeps() ? 1 : 2.6 + p.wave(p.acts() ? 3 : 1) * 1.4, y = 8.6 - p.hop(2);
    for (double side : {-1.0, 1.0}) {
        p.ball(7 + side * wing, y + 0.4, 2.8, 3.4, {BONE, -0.06});
        p.ball(7 + side * wing, y, 0.9, 1, {BARK, 0.1}, 4);
    }
    p.rod(7, y - 1, 7, y + 3.4, 1.5, {BARK, 0.05}, 3);
    p.ball(7, y - 3, 2.3, 2, {BARK, 0.15}, 4);
    p.ball(7, y - 4.6, 2.5, 1.6, {DANGER, 0.05}, 6), p.ball(7, y - 6.6, 0.9, 0.9, {BONE, 0.2}, 6);
    p.eye(6, y - 3), p.eye(8, y - 3);
}
void dragon(const Pen& p) {
    for (int fold = 0; fold < 4; ++fold) {
        double y = 9.6 + std::sin(fold * 1.6 + p.t * TURN) * (p.sleeps() ? 0.3 : 1.3);
        p.rod(1.6 + fold * 2.2, y, 3.4 + fold * 2.2, y - 1.2, 1.5, {fold % 2 ? LAMP : DANGER, 0.02}, fold);
    }
    double y = p.sleeps() ? 9.6 : 6.4 - p.hop(1.4);
    p.ball(10.8, y, 2.7, 2.3, {DANGER, 0.12}, 5);
    for (double x : {9.6, 11.4}) p.rod(x, y - 2, x - 0.8, y - 3.8, 0.5, {LAMP, 0.1}, 5);
    if (p.acts() && p.t > 0.5) p.ball(13.2, y + 0.8, 0.9, 0.8, {FIRE, 0.2, 0, true}, 8);
    p.eye(11.4, y - 0.8);
}
void crab(const Pen& p) {
    double claw = p.sleeps() ? 0 : 2 + p.wave(p.acts() ? 2 : 1);
    p.d.top = 5.2 * p.size;
    p.rod(7, 6, 7, 10.4, 4.1, {STEEL, 0.06, 0.8});
    p.d.top = 0;
    p.rod(3.4, 7.6, 10.6, 7.6, 0.8, {DANGER, 0}, 6);
    for (double side : {-1.0, 1.0}) {
        p.ball(7 + side * 5.2, 10.4 - claw, 1.6, 1.4, {FIRE, -0.05}, 6);
        for (double x : {2.0, 4.0}) p.rod(7 + side * x, 12, 7 + side * (x + 0.8), 13.2, 0.4, {FIRE, -0.1}, 2);
    }
    if (!p.sleeps()) p.rod(5.4, 5, 5.4, 3.6, 0.4, {FIRE, 0}, 6), p.rod(8.6, 5, 8.6, 3.6, 0.4, {FIRE, 0}, 6);
    p.eye(5, p.sleeps() ? 6 : 2.6), p.eye(8.4, p.sleeps() ? 6 : 2.6);
}
void gecko(const Pen& p) {
    double sway = p.wave(p.acts() ? 2 : 1) * (p.sleeps() ? 0.2 : 0.8);
    p.rod(4, 11.4, 1, 8 + sway, 0.6, {CRYSTAL, -0.05});
    p.rod(4, 11, 9.4, 9.4, 1.5, {CRYSTAL, 0.04});
    p.ball(11, 8.2, 2.1, 1.8, {CRYSTAL, 0.12}, 2);
    for (double x : {4.0, 8.6}) {
        p.rod(x, 11, x - 1.4, 13, 0.5, {CRYSTAL, -0.05}, 2);
        p.rod(x, 10, x + 1.2, 12.8 - sway, 0.5, {CRYSTAL, 0.02}, 3);
    }
    p.eye(11.4, 7.2);
}
void jellyfish(const Pen& p) {
    double y = 6.6 + p.wave() * (p.acts() ? 1.4 : 0.6) + (p.sleeps() ? 2 : 0);
    p.rod(7, 5, 7, 9.6, 4.4, {GLASS, -0.4, 0.9}, -5);
    p.rod(4, 2.2, 10, 2.2, 1, {BRASS, 0.05, 0.5}, 6);
    p.ball(7, y, 2.7, 2, {PORTAL, 0.14, 0, true}, 4);
    for (double x : {5.4, 7.0, 8.6})
        p.rod(x, y + 1.4, x + p.wave() * 0.5, y + 3.8, 0.35, {PORTAL, 0, 0, true}, 4);
    p.eye(6, y - 0.4), p.eye(8, y - 0.4);
}
void hen(const Pen& p) {
    double peck = p.acts() ? std::max(0.0, p.wave(2)) * 3.5 : 0, y = p.sleeps() ? 10 : 8.4 + p.breath();
    p.rod(2.6, y - 2.6, 4, y, 1.1, {BRASS, 0.1, 0.6});
    p.ball(6.4, y, 4, 3.3, {BRASS, 0, 0.6});
    p.ball(10.4, y - 3.6 + peck, 1.9, 1.8, {BRASS, 0.1, 0.6}, 3);
    p.rod(10, y - 5.6 + peck, 11, y - 5.4 + peck, 0.7, {DANGER, 0.05}, 3);
    p.rod(12.2, y - 3.2 + peck, 13, y - 2.9 + peck, 0.5, {LAMP, 0.1}, 3);
    double key = std::abs(p.wave()) * 1.6;
    p.rod(5, y - 4.4 - key * 0.2, 5 + key, y - 4.4, 0.6, {STEEL, 0.2, 0.6}, 5),
        p.rod(5.4, y - 4, 5.4, y - 2.8, 0.4, {STEEL, 0}, 5);
    if (!p.sleeps()) p.rod(6, 12, 6, 13.2, 0.4, {STEEL, 0}), p.rod(8, 12, 8, 13.2, 0.4, {STEEL, 0});
    p.eye(10.6, y - 4 + peck);
}
void blob(const Pen& p) {
    double wide = 4.9 + p.wave() * 0.5 + (p.sleeps() ? 1 : 0), high = 9 - wide + (p.acts() ? p.wave(2) : 0);
    p.d.bottom = 13.4 * p.size;
    p.ball(7, 13 - high * 0.8, wide, high, {SLIME, 0.04, 0.6});
    p.d.bottom = 1e9;
    double y = 13 - high * 1.1;
    for (auto [x, up] : {std::pair{3.9, 0.0}, {6.5, 1.6}, {9.1, 0.0}}) {
        if (!p.sleeps()) p.ball(x + 0.5, y - up + 0.5, 1.2, 1.2, {RUBBER, -0.2}, 4);
        p.eye(x, y - up);
    }
}

using Painter = void (*)(const Pen&);
constexpr struct {
    Painter paint;
    const char* places; // numbers of the kinds of places where it sits, as in Positions*.yaml; at 4 it sleeps
} LOOKS[PETS] = {{snail, "124"},    {mole, "14"},  {bird, "123"},   {turnip, "13"}, {lizard, "124"},
                 {woodlouse, "14"}, {moth, "234"}, {dragon, "123"}, {crab, "124"},  {gecko, "234"},
                 {jellyfish, "13"}, {hen, "124"},  {blob, "134"}};

const Recipe RECIPE([](Album& album) {
    for (int number = 1; number <= PETS; ++number) {
        auto& sheet = album.sheet("pet" + std::to_string(number), 14, 14);
        for (const char* place = LOOKS[number - 1].places; *place; ++place) {
            std::string pos = std::string("pos") + *place;
            Mood rests = *place == '4' ? Mood::Sleeps : Mood::Idle;
            sheet.animation(pos + "_idle", 8, rests == Mood::Sleeps ? 3 : 5).draw([=](Drawing& d, double t) {
                paintPet(d, number, t, rests);
            });
            if (rests == Mood::Sleeps) continue;
            sheet.animation(pos + "_action", 12, 10).draw([=](Drawing& d, double t) {
                paintPet(d, number, t, Mood::Acts);
            });
            sheet.animation(pos + "_action_look", 16, 8).draw([=](Drawing& d, double t) { // it looks around
                LOOKS[number - 1].paint({d, 1, std::fmod(t * 2, 1), Mood::Idle, t > 0.2 && t < 0.75});
            });
        }
    }
    album.picture("emote", 11, 11, [](Drawing& d) {
        d.ball({5.5, 4.6, 0}, {5, 4.2, 2}, {BONE, 0.25});
        d.capsule({4, 8, 0}, {3, 10, 0}, 1, 0.4, {BONE, 0.25});
        d.stamp(3, 3, DANGER, {"55.55", "55555", ".555.", "..5.."});
    });
});
} // namespace

void paintPet(Drawing& d, int number, double t, Mood mood, double size) {
    LOOKS[number - 1].paint({d, size, t, mood, false});
}
