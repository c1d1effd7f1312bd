// The seats of Kolvs: in the hall a chair and a desk below a periscope, in the cellar a low bunk behind a
// shutter.
#include "art/Album.h"
#include <algorithm>
#include <cmath>
#include <numbers>

namespace {
constexpr double TURN = 2 * std::numbers::pi;

enum class Screen { Off, Calm, Alarm, Battle };

void desk(Drawing& d, Screen screen, double t) {
    d.slab({{24, 27}, {36, 27}, {38, 42}, {22, 42}}, 4, 1.6, {PLATE, -0.14, 0.2}, {-0.2, -0.2, 1});
    d.slab({{21, 24}, {36, 24}, {37, 28}, {20, 28}}, 8, 1.2, {TRIM, -0.04, 0.3}, {0, -0.6, 1});
    d.slab({{26, 10}, {38, 8}, {38, 22}, {26, 21}}, 6, 1.6, {STEEL, -0.12, 0.3}, {-0.3, 0, 1});
    for (int y = 11; y < 20; ++y)
        for (int x = 28; x < 37; ++x) {
            // Rows alternate between two tones like scan lines: y = 11 gives 1 + 12 % 2 = 1, y =
            // 12 gives 2.
            int tone = 1 + (y + 1) % 2;
            Material glass = screen == Screen::Alarm ? DANGER : ENERGY;
            // Brightens row 15 by one tone, with gaps where x is divisible by 3 (30, 33 and 36),
            // which makes a dashed line.
            if (screen == Screen::Calm) tone += y == 15 && x % 3 != 0;
            if (screen == Screen::Alarm) { // a pulsing exclamation mark
                // Leaving out row 17 parts the stroke (rows 11 to 16) from the dot (rows 18 and
                // 19).
                bool sign = (x == 32 || x == 33) && y != 17;
                tone = sign ? 7 : 2 + int(std::cos(t * TURN) > 0);
            }
            if (screen == Screen::Battle) { // the horizon with monsters
                // The crest swings 1.8 around row 15.5. At x = 28 and t = 0 it lies at about 14.8,
                // so rows 14 and 15 get tone 7, the rows above get 2 and those below 4. A whole
                // turn per unit of t lets the animation loop without a jump.
                double wave = 15.5 + std::sin(x * 0.8 + t * TURN) * 1.8;
                tone = std::abs(y - wave) < 0.8 ? 7 : y > wave ? 4 : 2;
            }
            d.dot(x, y, screen == Screen::Off ? RUBBER : glass, tone);
        }
    // Three lamps at x = 25, 28 and 31, the middle one in LAMP. Their brightness depends on int(t
    // * 4), so it changes at most at every quarter of t instead of flickering with each frame.
    for (int i = 0; i < 3; ++i)
        d.dot(25 + i * 3, 33,
              screen == Screen::Off ? RUBBER
              : i % 2               ? LAMP
                                    : DANGER,
              screen == Screen::Off || grain(i, int(t * 4), 5) < 0.3 ? 3 : 6);
}

void chair(Drawing& d) {
    d.capsule({12, 36, -4}, {12, 41, -4}, 2, 2, {STEEL, -0.1, 0.3});
    d.capsule({7, 42, -2}, {17, 42, -2}, 1.4, 1.4, {STEEL, -0.14, 0.3});
    d.capsule({5.5, 19, -3}, {7, 33, -3}, 2.8, 3, {CLOTH, -0.22});
    d.capsule({8, 34.5, 0}, {17, 35, 0}, 2.5, 2.2, {CLOTH, -0.16});
}

// The periscope, which comes down from the dome when a player sits down.
void periscope(Drawing& d, double down) {
    // The upper end stays above the picture at y = -4 while the lower one moves from 2 (down = 0)
    // to 14 (down = 1), so the tube seems to slide in.
    double y = 2 + down * 12;
    d.capsule({19, -4, -6}, {19, y, -6}, 1.8, 1.8, {STEEL, -0.05, 0.5});
    d.capsule({15.5, y, -4}, {21, y, -4}, 2.4, 2.6, {TRIM, 0, 0.4});
}

// A player in the chair, seen from the side. Each kind of Tarrow keeps its most recognisable feature.
void guest(Drawing& d, int kind, Material colour, double rise, double lean) {
    // y grows downwards, so a positive rise lifts the body; lean moves it right, towards the desk.
    double x = 12 + lean, y = 26 - rise;
    Ink cloth{colour, 0.06, 0.25};
    d.capsule({x - 1, y + 7, 3}, {x, y + 3, 3}, 4.2, 3.8, {colour, -0.08});
    // The hand stays at x = 21.5 however far the body leans, and follows only 0.4 of its rise, so
    // it seems to rest on the desk.
    d.capsule({x + 1, y + 4, 8}, {21.5, 25 - rise * 0.4, 9}, 1.6, 1.5, {colour, -0.02});
    d.ball({x, y - 3, 6}, {5.2, 4.9, 5}, cloth);
    d.ball({x + 1.9, y - 2.4, 11}, {3.3, 2.5, 1}, {RUBBER, -0.3});
    // Rounded to a whole row, so that both eyes stay level: a rise of 0.6 gives 22.4 and thus row
    // 22.
    int eye = int(std::lround(y - 3));
    d.dot(int(x + 2), eye, LAMP, 7), d.dot(int(x + 4), eye, LAMP, 7);
    switch (kind) {
    case 1:
        d.ball({x, y - 8.4, 8}, {2, 1.3, 1}, {TRIM, 0.05, 0.4});
        d.ball({x, y - 9.6, 9}, {1.5, 1.3, 1}, {LAMP, 0.15, 0, true});
        break;
    case 2: d.ring({x - 1, y - 4, 0}, {8, 8}, 1.1, {STEEL, 0.1, 0.4}); break;
    case 3:
        d.capsule({x - 4, y, 2}, {x - 9, y + 2, 2}, 1.5, 0.8, {FIRE, -0.05});
        d.ring({x - 4.5, y - 9, 0}, {2.6, 2.6}, 1, {STEEL, 0.15, 0.5}, 3, 7);
        break;
    case 4:
        for (double side : {-1.0, 1.0}) {
            d.capsule({x, y - 1, 2}, {x + side * 8, y - 7, 2}, 1.7, 1.5, {colour, -0.06});
            d.ball({x + side * 8.6, y - 7.6, 4}, {2, 1.8, 2}, {BRASS, 0.06, 0.4});
        }
    }
}

// The back of the second seat, a low bunk in the cellar behind a shutter.
void secondBack(Drawing& d) {
    d.slab({{1, 2}, {47, 2}, {47, 30}, {1, 30}}, -9, 1.6, {WALL, -0.34});
    for (double x : {10.0, 20.0, 30.0, 40.0}) d.capsule({x, 4, -8}, {x, 28, -8}, 0.8, 0.8, {WALL, -0.24});
    d.capsule({5, 8, -6}, {44, 8, -6}, 1.4, 1.4, {PIPE, -0.16, 0.3});
}

void secondSeat(Drawing& d, double open, Screen screen, double t) {
    d.capsule({9, 27, 0}, {21, 27, 0}, 2.2, 2.2, {CLOTH, -0.16});
    d.capsule({8, 17, 0}, {8.5, 26, 0}, 2, 2.2, {CLOTH, -0.2});
    d.slab({{28, 18}, {40, 18}, {42, 30}, {26, 30}}, 3, 1.6, {PLATE, -0.14, 0.2}, {0, -0.3, 1});
    bool lit = screen != Screen::Off;
    for (int y = 21; y < 26; ++y)
        for (int x = 30; x < 39; ++x) {
            // The line swings 1.4 around row 23, which keeps its centre within the glass of rows
            // 21 to 25.
            bool line = std::abs(y - 23 - std::sin(x * 0.9 + t * TURN) * 1.4) < 0.8;
            d.dot(x, y,
                  !lit                      ? RUBBER
                  : screen == Screen::Alarm ? DANGER
                                            : ENERGY,
                  !lit                      ? 1
                  : screen == Screen::Alarm ? (std::cos(t * TURN) > 0 ? 4 : 2)
                  : line                    ? 7
                                            : 2);
        }
    // Closed (0) gives 30, the resting 0.62 gives 13.88 and fully open (1) gives 4, so a strip of
    // the first slat stays in sight even then.
    double low = 30 - open * 26; // height of the shutter, which opens slat by slat
    // Slats are 3 high and start every 3.2, which leaves a thin gap. The last one is cut off at
    // the lower edge: at 13.88 the slat from 12.6 is only 1.28 high.
    for (double y = 3; y < low; y += 3.2)
        d.slab({{2, y}, {46, y}, {46, std::min(low, y + 3)}, {2, std::min(low, y + 3)}}, 20, 1,
               {PLATE, -0.2, 0.2}, {0, -0.3, 1});
    d.capsule({2, 2.5, 24}, {46, 2.5, 24}, 2, 2, {TRIM, -0.05, 0.4});
}

const Recipe RECIPE([](Album& album) {
    Sheet& seat = album.sheet("station", 40, 44);
    auto still = [&](const char* name, int count, Screen screen) {
        // Captures by value, so the drawing keeps its own copy of screen after this call has
        // ended.
        seat.animation(name, count, 8).draw([=](Drawing& d, double t) {
            periscope(d, 0), chair(d), desk(d, screen, t);
        });
    };
    still("idle", 4, Screen::Calm);
    still("attack", 6, Screen::Alarm);
    still("off", 1, Screen::Off);
    for (int look = 0; look < 16; ++look) {
        // Sixteen looks are four kinds with four colours each: look 6 is kind 2 with colour 2.
        int kind = look / 4 + 1;
        Material colour = PLAYER[look % 4];
        // StationDefault builds the same ending from the seated Tarrow, so both have to change
        // together.
        std::string who = "_tarrow" + std::to_string(kind) + "_color" + std::to_string(look % 4);
        seat.animation("on" + who, 7, 14, Once).draw([=](Drawing& d, double t) {
            // The player drops in from 9 above the seat: squared, the height is about 2.8 at t =
            // 0.2 and reaches 0 at t = 0.45.
            double drop = std::max(0.0, 1 - t * 2.2);
            // The periscope waits until t = 0.375 and is fully down at t = 1, the position in
            // which "running" goes on.
            periscope(d, std::max(0.0, t * 1.6 - 0.6)), chair(d),
                desk(d, t < 0.5 ? Screen::Calm : Screen::Battle, t);
            // The comparison counts as 1, so the player sinks one pixel into the chair between t =
            // 0.4 and 0.7, as if landing.
            guest(d, kind, colour, drop * drop * 9 - (t > 0.4 && t < 0.7), 0);
        });
        seat.animation("running" + who, 8, 10).draw([=](Drawing& d, double t) {
            periscope(d, 1), chair(d), desk(d, Screen::Battle, t);
            // Both swings complete whole turns as t goes from 0 to 1, so the loop closes. The lean
            // stays between 0 and 1 and swings twice as fast as the rise.
            guest(d, kind, colour, std::sin(t * TURN) * 0.6, 0.5 + std::sin(t * TURN * 2) * 0.5);
        });
    }
    album.picture("single", 40, 44, [](Drawing& d) { chair(d), desk(d, Screen::Alarm, 0); });
    album.sheet("wave_alarm", 20, 20).animation("default", 8, 12).draw([](Drawing& d, double t) {
        // Goes from 1 at t = 0 to 0 at t = 0.5 and back; it lifts the tip of the triangle and
        // brightens it at the same time.
        double beat = 0.5 + 0.5 * std::cos(t * TURN);
        d.slab({{10, 1.5 - beat}, {19, 17}, {1, 17}}, 2, 2, {DANGER, -0.42 + beat * 0.22}, {-0.2, -0.2, 1});
        d.stamp(9, 6, TEXT, {"77", "77", "77", "77", "77", "..", "77", "77"});
    });
    album.picture("secondary_station_background", 48, 32, secondBack);
    Sheet& second = album.sheet("secondary_station", 48, 32);
    second.animation("idle", 1).draw([](Drawing& d, double) { secondSeat(d, 0.62, Screen::Calm, 0); });
    second.animation("attack", 6, 8).draw([](Drawing& d, double t) {
        secondSeat(d, 0.62, Screen::Alarm, t);
    });
    // SeatShutter shows the guest at frame 6 of this animation and hides the background at frame 3
    // of "off". Whoever changes the number of frames has to adapt its constants.
    second.animation("on", 9, 14, Once).draw([](Drawing& d, double t) {
        // Opens from the resting 0.62 and is fully open at t = 0.71, so "running" follows without
        // a jump.
        secondSeat(d, 0.62 + 0.38 * std::min(1.0, t * 1.4), t < 0.6 ? Screen::Calm : Screen::Battle, t);
    });
    second.animation("running", 8, 10).draw([](Drawing& d, double t) {
        secondSeat(d, 1, Screen::Battle, t);
    });
    second.animation("off", 7, 14, Once).draw([](Drawing& d, double t) {
        // Ends at 0.62 for t = 1, where "idle" takes over; halfway it is 0.81.
        secondSeat(d, 1 - 0.38 * t, t < 0.5 ? Screen::Battle : Screen::Calm, t);
    });
});
} // namespace
