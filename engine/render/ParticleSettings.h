// How particles start, fly and look. Emitters share settings; to change one emitter, change its own() copy.
//   Dust: { class: Particles, amount: 12, settings: content/drop/sparks }    a file of its own, or
//   Sparks: { class: Particles, amount: 40, lifetime: 0.5, settings: {
//       speed: [80, 160], direction: [0, -1], spread: 0.6, gravity: [0, 300],
//       scale: [1, 2], scaleCurve: [1, 0], ramp: ["#ffffff", "#ffaa5e", "#ffaa5e00"] } }
#pragma once
#include "engine/core/ClassInfo.h"
#include "engine/math/Gradient.h"
#include "engine/math/Rect.h"
#include "engine/math/ValueCurve.h"

class Image;

struct ParticleSettings {
    // A range; each particle gets a random number from it. Files write [low, high], or one number for both.
    struct Between {
        double low = 0, high = 0;
        bool operator==(const Between&) const = default;
    };
    struct Spot {
        Vec2 position, direction; // direction zero: that of the settings
        Colour colour;            // multiplied with the colour of the settings
    };
    enum class Shape : uint8_t { Point, Box, Ring, Disc, Spots };
    enum class Frame : uint8_t { First, Any, Life }; // frame of a sheet; Life plays all during the lifetime

    // ---- where particles start, relative to the emitter ----
    Shape shape = Shape::Point;
    Vec2 centre;
    Vec2 extents{8, 8};                 // half the width and height, for Shape::Box
    double radius = 8, innerRadius = 8; // size of a ring; a disc only uses `radius`
    std::vector<Spot> spots;            // particles start at each of them equally often

    // ---- how particles fly, in pixels and seconds; angles in radians ----
    Vec2 direction{1, 0};
    double spread = PI / 4; // largest angle between `direction` and a particle's own
    Between speed;
    Vec2 gravity;
    Between damping;            // pixels a second, lost each second
    Between radial, tangential; // acceleration away from the emitter, and around it
    double lifeSpread = 0;      // lifetimes are shorter by a random share up to this

    // ---- how particles look ----
    Between angle, spin;
    Between scale{1, 1};
    ValueCurve scaleCurve; // factor for `scale` over the lifetime
    Colour colour;
    Gradient ramp; // colours over the lifetime, multiplied with `colour`
    Frame frame = Frame::First;

    // Makes each visible pixel of this part of a picture a spot of its colour. With as many particles as
    // spots the picture seems to fall to dust.
    void setSpots(const Image& image, const Recti& part, bool flipped = false);

    static Shared<ParticleSettings> load(std::string_view path);
    static Shared<ParticleSettings> fromValue(const Value& value); // a path, or the fields themselves
};
