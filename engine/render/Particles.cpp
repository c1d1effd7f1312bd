/*
 * Simulates the particles of an emitter and draws them as one mesh of quads. An advance notes the
 * emitter's place, lets time pass in short steps that move the living particles and then bear new
 * ones, and finally rebuilds the mesh that extent() and draw() rely on. Positions are in world
 * coordinates, or in the emitter's own with `movesAlong`. Switching off after the first frame
 * leads to Finishing, and the end of a one-shot round to LastOfBurst; both turn to Off, with
 * `finished` sent, once no particle lives.
 */
#include "engine/render/Particles.h"
#include <algorithm>
#include <numeric>

constexpr double LONGEST_STEP_SECONDS = 1.0 / 20; // longer frames are calculated in several steps
constexpr double JUMP_DISTANCE = 100; // pixels in a frame; farther is a jump, which leaves no trail

using Settings = ParticleSettings;

// Returns each number below `count` once in `count` turns, with successive numbers far apart.
static size_t scattered(size_t turn, size_t count) {
    // The stride shares no factor with `count`, so no number repeats before all have come: for 10
    // it is 7, which gives 0, 7, 4, 1, 8 and so on. `count` must not be 0.
    size_t stride = size_t(double(count) * 0.618) + 1;
    while (std::gcd(stride, count) != 1) ++stride;
    return turn * stride % count;
}

REGISTER(Particles, c) {
    c.field("settings", &Particles::settings)
        .field("amount", &Particles::amount)
        .field("share", &Particles::share)
        .field("lifetime", &Particles::lifetime)
        .field("oneShot", &Particles::oneShot)
        .field("explosiveness", &Particles::explosiveness)
        .field("preprocess", &Particles::preprocess)
        .field("speed", &Particles::speed)
        .field("movesAlong", &Particles::movesAlong)
        .field("emitting", &Particles::isEmitting, &Particles::setEmitting)
        .field("texture", &Particles::texture)
        .field("grid", &Particles::grid)
        .field("frames", &Particles::noSheet, &Particles::setFrames);
}

Particles::Particles() : settings(Settings()), dice(id()) {}

// ---- on and off ----

void Particles::setEmitting(bool on) {
    // While the last particles of a burst live, isEmitting() is still true, so switching on does
    // nothing then; restart() does begin a new round.
    if (on == isEmitting()) return;
    if (on)
        restart();
    else
        state = fresh ? State::Off : State::Finishing;
}
// Living particles stay. Only the emission starts over, and `fresh` makes the next advance run
// `preprocess` again.
void Particles::restart() {
    state = State::Emitting;
    cycle = 0;
    born = 0;
    fresh = true;
}

// ---- time ----

void Particles::advance(double dt) {
    if (state == State::Off || !settings) return;
    // With a lifetime of 0, produce() would take nothing off `cycle` and never leave its loop.
    lifetime = std::max(lifetime, 0.001);
    now = movesAlong ? Transform() : globalTransform();
    if (std::exchange(fresh, false)) {
        // The old place may be from long ago, or never set; without this the first particles would
        // be strewn between there and here.
        before = now;
        pass(preprocess);
    }
    if (before.position.distanceTo(now.position) > JUMP_DISTANCE) before = now;
    pass(dt * speed);
    before = now;
    buildMesh();

    if (state != State::Emitting && living.empty()) {
        // Set before the signal, so that a listener's call of restart() isn't undone.
        state = State::Off;
        finished();
    }
}

// Lets time pass. More than two lifetimes needn't be calculated, as no particle lives that long.
void Particles::pass(double time) {
    time = std::min(time, 2 * lifetime);
    drift = time > 0 ? (before.position - now.position) / time : Vec2();
    while (time > 1e-9) {
        double slice = std::min(time, LONGEST_STEP_SECONDS);
        time -= slice;
        // Must come before produce(): bear() already moves a new particle through its own age, and
        // moving it here too would count that time twice.
        move(float(slice));
        if (state == State::Emitting) produce(slice, time);
    }
}

void Particles::move(float dt) {
    const Settings& s = *settings;
    auto acts = [](Settings::Between force) { return force.low != 0 || force.high != 0; };
    // Particles keep the forces they were born with, but none of these act while the present
    // settings have no force at all.
    bool forces = acts(s.damping) || acts(s.radial) || acts(s.tangential);
    // Never passes the particle being read, so survivors can move forward within the same vector.
    size_t kept = 0;
    for (Particle& p : living) {
        if ((p.age += dt) >= p.life) continue;
        if (forces) push(p, dt);
        fly(p, dt);
        living[kept++] = p; // keeps the order, as the newest must be on top
    }
    living.resize(kept);
}

void Particles::fly(Particle& p, float dt) const {
    // Velocity changes before position: gravity of 300 adds 15 in a step of 0.05 s, which moves
    // the particle by 0.75 pixels in that same step.
    p.velocity.x += settings->gravity.x * dt;
    p.velocity.y += settings->gravity.y * dt;
    p.position.x += p.velocity.x * dt;
    p.position.y += p.velocity.y * dt;
    p.angle += p.spin * dt;
}

void Particles::push(Particle& p, float dt) const {
    Vec2 out = (p.position - now.position).normalized();
    p.velocity += (out * p.radial - out.orthogonal() * p.tangential) * dt;
    double speed = p.velocity.length();
    // Takes off an amount of speed, not a share: at speed 100, damping of 40 leaves 98 after 0.05
    // s. A particle slower than the loss stops instead of turning back.
    p.velocity = speed > p.damping * dt ? p.velocity * (1 - p.damping * dt / speed) : Vec2();
}

// ---- birth ----

// Emits the particles for this frame: `amount` times `share` in each lifetime, evenly spread, or early in it
// if explosive.
void Particles::produce(double dt, double rest) {
    // Seconds between births. Amount 8, lifetime 1 and explosiveness 0.5 give 0.0625, so the last
    // birth is due at 0.4375 s and the rest of the round stays empty.
    double step = lifetime * (1 - clamp(explosiveness, 0, 1)) / std::max(amount, 1);
    for (cycle += dt; state == State::Emitting;) {
        for (; born < amount && born * step <= cycle; ++born) {
            int number = int(share * born + 1e-9);
            // Bears a particle whenever the whole part of share * born rises: a share of 0.5 picks
            // births 1, 3 and 5 and numbers them 0, 1 and 2. The small addend keeps rounding
            // errors from losing one.
            if (int(share * (born + 1) + 1e-9) > number) bear(number, cycle - born * step, rest);
        }
        if (cycle < lifetime - 1e-9) return;
        // Keeps the remainder, as one step may end several rounds: 0.05 s with a lifetime of 0.02
        // s ends two and leaves 0.01 s.
        cycle -= lifetime;
        born = 0;
        if (oneShot) state = State::LastOfBurst;
    }
}

// Emits a particle that is `age` seconds old; `rest` seconds of the frame remain.
void Particles::bear(int number, double age, double rest) {
    const Settings& s = *settings;
    auto between = [this](Settings::Between b) { return b.low == b.high ? b.low : dice.real(b.low, b.high); };

    Particle p;
    // A lifetime of 2 with a `lifeSpread` of 0.3 gives lives between 1.4 and 2 seconds.
    p.life = float(lifetime * (1 - s.lifeSpread * dice.real()));
    p.age = float(age);
    if (p.age >= p.life) return;

    Vec2 at = s.centre, way = s.direction;
    p.colour = {};
    if (s.shape == Settings::Shape::Box) {
        double x = dice.real(-1, 1), y = dice.real(-1, 1);
        at += s.extents * Vec2(x, y);
    } else if (s.shape == Settings::Shape::Ring || s.shape == Settings::Shape::Disc) {
        double inner = s.shape == Settings::Shape::Disc ? 0 : s.innerRadius, angle = dice.real(0, TAU);
        // Area grows with the square of the radius, so choosing the radius itself evenly would
        // crowd the middle. Half way through a disc of radius 8 this gives 32, a distance of about
        // 5.7 instead of 4.
        double area = dice.real(inner * inner, s.radius * s.radius); // spreads particles evenly
        at += Vec2::fromAngle(angle) * std::sqrt(area);
    } else if (s.shape == Settings::Shape::Spots && !s.spots.empty()) {
        // Numbers restart at 0 in each round, so a round with as many particles as spots uses each
        // spot once.
        const Settings::Spot& spot = s.spots[scattered(size_t(number), s.spots.size())];
        at += spot.position;
        if (spot.direction != Vec2()) way = spot.direction;
        p.colour = spot.colour;
    }
    double turn = dice.real(-s.spread, s.spread);
    Vec2 velocity = way.normalized().rotated(turn) * between(s.speed);

    // The root of the area that a unit square gets: an emitter scaled by 2 and 8 makes its
    // particles 4 times as large.
    double size = std::sqrt(std::abs(now.x.cross(now.y)));
    // Puts the birth where the emitter was at that moment. If it went from x = 0 to 10 in 0.1 s,
    // `drift` is -100, and a particle born 0.05 s before the end starts at 5.
    p.position = now.toOuter(at) + drift * (age + rest);
    p.velocity = now.direction(velocity);
    p.angle = float(between(s.angle) + now.rotation());
    p.spin = float(between(s.spin));
    p.scale = float(between(s.scale) * size);
    p.damping = float(between(s.damping));
    p.radial = float(between(s.radial));
    p.tangential = float(between(s.tangential));
    p.dice = float(dice.real());
    // Catches up on the time since birth with gravity and spin; damping, radial and tangential
    // forces first act in the next step.
    fly(p, p.age);
    living.push_back(p);
}

// ---- look ----

void Particles::setFrames(const Shared<Sheet>& sheet) {
    // The field reads as null, so writing back what was read must change nothing.
    if (!sheet) return;
    texture = sheet->texture;
    grid = {sheet->columns, sheet->frameCount() / sheet->columns};
}

void Particles::buildMesh() {
    const Settings& s = *settings;
    Vec2i cells = grid.max({1, 1});
    Vec2 share = Vec2(1, 1) / Vec2(cells);
    // Half the size of one frame: a picture of 64 by 32 in a grid of 4 by 2 gives (8, 8).
    Vec2 half = (texture ? Vec2(texture->size()) * share : Vec2(1, 1)) / 2;
    int frames = cells.x * cells.y;

    mesh.resize(living.size() * 4);
    Canvas::Corner* corner = mesh.data();
    Vec2 least = living.empty() ? Vec2() : living[0].position, most = least;
    float reach = 0; // scale of the largest particle
    for (const Particle& p : living) {
        double age = p.age / p.life;
        double scale = s.scaleCurve.points.empty() ? p.scale : p.scale * s.scaleCurve.at(age);
        Colour colour = s.colour * p.colour;
        if (!s.ramp.stops.empty()) colour = colour * s.ramp.at(age);
        int frame = s.frame == Settings::Frame::First
                        ? 0
                        : int((s.frame == Settings::Frame::Any ? p.dice : age) * frames);
        // Frames count row by row: at age 0.6, Life picks frame 4 of 8, which in 4 columns is the
        // first of the second row. `age` stays below 1, as older particles are gone by now.
        Vec2 uv = Vec2(frame % cells.x, frame / cells.x) * share;

        Vec2 along = p.angle == 0 ? Vec2(scale, 0) : Vec2::fromAngle(p.angle) * scale;
        Vec2 x = along * half.x, y = Vec2(-along.y, along.x) * half.y;
        least = least.min(p.position), most = most.max(p.position);
        reach = std::max(reach, std::abs(float(scale)));
        *corner++ = {p.position - x - y, uv, colour};
        *corner++ = {p.position + x - y, {uv.x + share.x, uv.y}, colour};
        *corner++ = {p.position + x + y, uv + share, colour};
        *corner++ = {p.position - x + y, {uv.x, uv.y + share.y}, colour};
    }
    // Only centres were measured, so half the diagonal of the largest particle is added on each
    // side, enough for any angle.
    covered = Rect(least, most - least).grown(reach * half.length());
}

std::optional<Rect> Particles::extent() const {
    return movesAlong ? covered : globalTransform().inverse().toOuter(covered);
}

void Particles::draw(Canvas& canvas) const {
    constexpr size_t MOST_PARTICLES = 16384; // for each call, as indices have 16 bits
    // 16384 quads have 65536 corners, so the highest index is 65535, the largest uint16_t.
    static const std::vector<uint16_t> order = [] {
        std::vector<uint16_t> all;
        all.reserve(MOST_PARTICLES * 6);
        for (size_t i = 0; i < MOST_PARTICLES * 4; i += 4)
            for (size_t corner : {0, 1, 2, 0, 2, 3}) all.push_back(uint16_t(i + corner));
        return all;
    }();
    // These corners are in world coordinates already; the node's own place must not be applied
    // again.
    if (!movesAlong) canvas.setTransform(canvas.place().inverse());
    for (std::span<const Canvas::Corner> left = mesh; !left.empty();) {
        size_t count = std::min(left.size() / 4, MOST_PARTICLES);
        // Indices start at 0 for each batch, so all batches share the start of one list.
        canvas.triangles(texture, left.first(count * 4), std::span(order).first(count * 6));
        left = left.subspan(count * 4);
    }
}
