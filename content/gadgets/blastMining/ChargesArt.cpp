// Explosive charges: drums with a lamp on top, wider with each size. Also the claws with which they stick
// to walls, and the press that makes them.
#include "content/drop/Outline.h"
#include <cmath>
#include <numbers>

namespace {
// The widest drum takes 2 * (6.6 + 4.8) = 22.8 of the 28 pixels, which leaves room for the outline
// around it.
constexpr int CHARGE_SIZE = 28, PRESS_WIDTH = 44, PRESS_HEIGHT = 32;
constexpr double TURN = 2 * std::numbers::pi, MIDDLE = CHARGE_SIZE / 2.0;

struct Size {
    const char* name;
    double reach; // half the length of the drum, without its round ends
};
// The names end those of the animations. Mine::showState and MiningStation::setBombSize build them
// from Mine::sizeFor, which gives 0 to 4 or 100, so each of these numbers needs its row here.
constexpr Size SIZES[] = {{"_0", 1.6}, {"_1", 2.6}, {"_2", 3.6}, {"_3", 4.6}, {"_4", 5.6}, {"_100", 6.6}};

enum class Lamp { Off, Ember, Lit }; // Ember: the dark phase of an armed charge's blinking

void drum(Drawing& d, double reach, Lamp lamp) {
    // True for "_100" alone, as "_4" reaches 5.6. A new size above 6 would get the glowing stripe,
    // too.
    bool isLargest = reach > 6;
    d.capsule({MIDDLE - reach, MIDDLE + 1, 0}, {MIDDLE + reach, MIDDLE + 1, 0}, 4.8, 4.8, {BLAST, 0.02, 0.6});
    for (double side : {-1.0, 1.0})
        d.capsule({MIDDLE + side * (reach + 0.6), MIDDLE - 2.6, 3},
                  {MIDDLE + side * (reach + 0.6), MIDDLE + 4.6, 3}, 1.1, 1.1, {STEEL, 0.04, 0.6});
    if (isLargest)
        d.capsule({MIDDLE - 3, MIDDLE + 1.5, 6}, {MIDDLE + 3, MIDDLE + 1.5, 6}, 1.2, 1.2,
                  {ENERGY, 0.2, 0, true});
    d.capsule({MIDDLE - 1.4, MIDDLE - 4, 2}, {MIDDLE + 1.4, MIDDLE - 4, 2}, 1.2, 1.2, {STEEL, -0.1, 0.4});
    // The lamp's ball shrinks a little from lit to ember to off, so that the blinking shows in its
    // outline as well as in its colour.
    if (lamp == Lamp::Lit)
        d.ball({MIDDLE, MIDDLE - 5.6, 4}, {2.6, 2.4, 2}, {LAMP, 0.3, 0, true});
    else if (lamp == Lamp::Ember)
        d.ball({MIDDLE, MIDDLE - 5.5, 4}, {2.2, 2.1, 2}, {LAMP, -0.16, 0, true});
    else
        d.ball({MIDDLE, MIDDLE - 5.4, 4}, {1.9, 1.8, 1.5}, {RUBBER, 0.1, 0.9});
}

void press(Drawing& d, double down) {
    // The head's lower edge is at `head` + 2.5: 7 when the press is up and 20 when it is down,
    // just above the bed, which begins at 22.5.
    double head = 4.5 + down * 13;
    for (double side : {-1.0, 1.0}) {
        d.capsule({22 + side * 17, 3, 0}, {22 + side * 17, 30, 0}, 1.6, 1.6, {STEEL, 0, 0.5});
        d.ball({22 + side * 17, 30, 1}, {3, 1.8, 2}, {BRASS, -0.04, 0.4});
    }
    d.capsule({5, 2.6, 2}, {39, 2.6, 2}, 1.9, 1.9, {BRASS, 0.04, 0.5});
    d.capsule({22, 3, 1}, {22, head, 1}, 1.7, 1.7, {STEEL, 0.1, 0.8});
    d.slab({{12, head - 1}, {32, head - 1}, {30, head + 2.5}, {14, head + 2.5}}, 4, 1, {PLATE, 0.04, 0.5});
    d.slab({{6, 22.5}, {38, 22.5}, {36, 25}, {8, 25}}, 4, 1, {STEEL, -0.04, 0.5}, {0, -0.3, 1});
}

void flame(Drawing& d, double grown, double t) {
    // Both sines run through whole periods while t goes from 0 to 1, so the "run" loop closes
    // without a jump. Fully grown, the flame is 5 to 7 pixels high.
    double sway = std::sin(t * TURN) * 0.9, high = (6 + std::sin(t * TURN * 2 + 1)) * grown;
    d.capsule({4, 8, 0}, {4 + sway, 8.6 - high, 0}, 2.2 * grown, 0.4, {FIRE, 0.05, 0, true});
    d.capsule({4, 8.2, 3}, {4 + sway * 0.4, 8.4 - high * 0.5, 3}, 1.1 * grown, 0.3, {FIRE, 0.36, 0, true});
}

const Recipe RECIPE([](Album& album) {
    auto &charge = album.sheet("charge", CHARGE_SIZE, CHARGE_SIZE),
         &focus = album.sheet("charge_focus", CHARGE_SIZE, CHARGE_SIZE),
         &carried = album.sheet("charge_carried", CHARGE_SIZE, CHARGE_SIZE);
    for (auto [name, reach] : SIZES) {
        Sheet::Paint harmless = [reach](Drawing& d, double) { drum(d, reach, Lamp::Off); };
        std::string normal = "normal" + std::string(name);
        charge.animation(normal, 1).draw(harmless);
        // The lit phase comes first. Mine::beep sounds at frame 0, so light and sound fall
        // together.
        charge.animation("activated" + std::string(name), 4, 12).draw([reach](Drawing& d, double t) {
            drum(d, reach, t < 0.4 ? Lamp::Lit : Lamp::Ember);
        });
        // The two outlined sheets have no "activated" pictures. Mine::showState plays "normal" on
        // them even when the charge is armed.
        focus.animation(normal, 1).draw([=](Drawing& d, double t) { outline(d, harmless, t, TAKE_IT); });
        carried.animation(normal, 1).draw([=](Drawing& d, double t) { outline(d, harmless, t, TAKEN); });
    }
    // Claws that reach for a wall on the right.
    album.sheet("adhesion", CHARGE_SIZE, CHARGE_SIZE).animation("default", 5).draw([](Drawing& d, double t) {
        // The five frames are no motion here: Mine::showState picks one by the size of the charge,
        // so the claws spread wider on a larger drum.
        double spread = 4 + t * 5;
        for (double side : {-1.0, 0.0, 1.0})
            d.capsule({MIDDLE + 2, MIDDLE + side * spread * 0.5, 0},
                      {MIDDLE + 9.5, MIDDLE + side * spread, 0}, 1.6, 1.1, {RUBBER, 0.12, 0.5});
    });

    auto& station = album.sheet("press", PRESS_WIDTH, PRESS_HEIGHT);
    station.animation("ready", 1).draw([](Drawing& d, double) { press(d, 0); });
    // The press goes down slowly and up quickly.
    station.animation("working", 16, 10).draw([](Drawing& d, double t) {
        // The cube makes the head creep at first: halfway through the descent, at t = 0.375, it
        // has gone an eighth of the way. The last quarter brings it back evenly to 0, where the
        // loop starts again.
        press(d, t < 0.75 ? std::pow(t / 0.75, 3) : 1 - (t - 0.75) / 0.25);
    });
    auto& fire = album.sheet("flame", 8, 10);
    // It ends fully grown and at the same point of the sines at which "run" begins, so
    // MiningStation can switch from one to the other unnoticed.
    fire.animation("start", 4, 12, Once).draw([](Drawing& d, double t) { flame(d, 0.3 + 0.7 * t, t); });
    fire.animation("run", 8, 12).draw([](Drawing& d, double t) { flame(d, 1, t); });
});
} // namespace
