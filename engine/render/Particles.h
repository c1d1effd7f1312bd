// Emits particles: sparks, smoke, dust. They have random numbers of their own, as the game's must be the same
// on machines that show other particles. The processor moves them, not the graphics card.
//   sparks->setEmitting(true);             // after switching off, living particles finish
//   sparks->settings.own().speed = {5, 9}; // for this emitter alone
#pragma once
#include "engine/math/Random.h"
#include "engine/render/Canvas.h"
#include "engine/render/Drawn.h"
#include "engine/render/ParticleSettings.h"
#include "engine/render/Sheet.h"

class Particles : public Drawn {
    NODE(Particles, Drawn)
public:
    Particles();

    Shared<ParticleSettings> settings;
    int amount = 8;      // particles during one lifetime
    double share = 1;    // share of `amount` that is really emitted
    double lifetime = 1; // seconds
    bool oneShot = false;
    double explosiveness = 0; // 0: spread evenly over the lifetime; 1: all at once
    double preprocess = 0;    // seconds for which it seems to have run when it starts
    double speed = 1;         // 2: everything happens twice as fast
    bool movesAlong = false;  // true: particles follow the emitter; false: they stay in the world

    // A new node emits particles unless its scene says otherwise. With `oneShot`, isEmitting() stays true
    // until the last particle of the burst is gone.
    bool isEmitting() const { return state == State::Emitting || state == State::LastOfBurst; }
    void setEmitting(bool on);
    void restart();                                // starts anew with the present settings
    void clear() { living.clear(), mesh.clear(); } // removes all living particles at once
    int count() const { return int(living.size()); }
    Signal<> finished; // sent when it is off and the last particle is gone

    Shared<Texture> texture;                    // none: each particle is a plain pixel
    Vec2i grid{1, 1};                           // columns and rows of frames in the picture
    void setFrames(const Shared<Sheet>& sheet); // takes picture and grid of a sheet

    // The area that the living particles cover.
    std::optional<Rect> extent() const override;
    void draw(Canvas& canvas) const override;
    void advance(double dt) override;

private:
    enum class State : uint8_t { Off, Emitting, LastOfBurst, Finishing };
    struct Particle {
        Vec2 position, velocity;
        float age, life, angle, spin, scale, damping, radial, tangential, dice;
        Colour colour;
    };
    void pass(double time);
    void move(float dt);
    void push(Particle& particle, float dt) const;
    void fly(Particle& particle, float dt) const;
    void produce(double dt, double rest);
    void bear(int number, double age, double rest);
    void buildMesh();
    Shared<Sheet> noSheet() const { return {}; } // the field `frames` can only be set

    std::vector<Particle> living; // the oldest first
    Random dice;
    State state = State::Emitting;
    bool fresh = true;     // no frame has passed since it was switched on
    double cycle = 0;      // seconds since the present round of emission began
    int born = 0;          // particles due so far in this round, also those that `share` leaves out
    Transform before, now; // the emitter's place at the start and end of this frame
    Vec2 drift;            // the emitter's velocity in this frame, reversed; pixels a second
    std::vector<Canvas::Corner> mesh;
    Rect covered;
};
