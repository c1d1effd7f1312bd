// How particles begin, fly and look. Emitters share them until one takes its own() copy.
//   Dust: { class: Particles, amount: 12, settings: content/effects/dust }    a file of its own, or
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
    // Each particle draws its own number between the two. Files give [low, high], or one for both.
    struct Between {
        double low = 0, high = 0;
        bool operator==(const Between&) const = default;
    };
    struct Spot {
        Vec2 position, direction; // without a direction it is that of the settings
        Colour colour;            // times theirs
    };
    enum class Shape : uint8_t { Point, Box, Ring, Disc, Spots };
    enum class Frame : uint8_t { First, Any, Life }; // of a sheet; Life plays it once from birth to death

    // ---- where they begin, about the emitter ----
    Shape shape = Shape::Point;
    Vec2 centre;
    Vec2 extents{8, 8};                 // half the size of the box
    double radius = 8, innerRadius = 8; // of the ring; of the disc the first alone
    std::vector<Spot> spots;            // each gives as many particles as any other

    // ---- how they fly, in pixels and seconds; angles in radians ----
    Vec2 direction{1, 0};
    double spread = PI / 4; // to either side
    Between speed;
    Vec2 gravity;
    Between damping;            // speed lost each second
    Between radial, tangential; // pushed away from the emitter, and round it
    double lifeSpread = 0;      // some live shorter, by up to this share

    // ---- how they look ----
    Between angle, spin;
    Between scale{1, 1};
    ValueCurve scaleCurve; // over the life of each, times the scale
    Colour colour;
    Gradient ramp; // over the life of each, times the colour
    Frame frame = Frame::First;

    // Every visible pixel in this part of a picture becomes a spot of its colour, about the part's middle:
    // with as many particles as spots it falls to dust.
    void setSpots(const Image& image, const Recti& part, bool flipped = false);

    static Shared<ParticleSettings> load(std::string_view path);
    static Shared<ParticleSettings> fromValue(const Value& value); // a path, or the fields themselves
};
