// Sparks, smoke, dust: many small pictures that are born, fly and die by their settings. They run on the
// processor and have dice of their own, so that the rest of the program draws the same numbers with and
// without them.
//   sparks->setEmitting(true);             // off again: those that live finish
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
    int amount = 8;   // in each lifetime
    double share = 1; // of the amount
    double lifetime = 1;
    bool oneShot = false;
    double explosiveness = 0; // 0: one after the other over the lifetime; 1: all at once
    double preprocess = 0;    // seconds that have passed already when it starts
    double speed = 1;         // of their time
    bool movesAlong = false;  // with the emitter; else they stay where they are in the world

    // On from the beginning unless told otherwise. A single burst counts as emitting until its last particle
    // has died.
    bool isEmitting() const { return state == State::Emitting || state == State::LastOfBurst; }
    void setEmitting(bool on);
    void restart();                                // begins anew at once, by the present settings
    void clear() { living.clear(), mesh.clear(); } // drops those that live; else they finish
    int count() const { return int(living.size()); }
    Signal<> finished; // it is off, and the last has died

    Shared<Texture> texture;                    // none: a plain square of one pixel
    Vec2i grid{1, 1};                           // columns and rows of frames in the picture
    void setFrames(const Shared<Sheet>& sheet); // its picture and its grid

    // What they cover is reckoned unless set.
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
    Shared<Sheet> noSheet() const { return {}; } // a copy takes over what came from it

    std::vector<Particle> living; // the oldest first
    Random dice;
    State state = State::Emitting;
    bool fresh = true;     // nothing has happened since it was switched on
    double cycle = 0;      // seconds of the present lifetime that have passed
    int born = 0;          // in them
    Transform before, now; // of the emitter, at both ends of this frame
    Vec2 drift;            // from where it is to where it was, in pixels a second
    std::vector<Canvas::Corner> mesh;
    Rect covered;
};
