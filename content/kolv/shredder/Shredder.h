// Turns ore into the team's stock, one piece at a time; the more wait, the faster it runs. The host picks the
// pieces, and every peer shows them go.
#pragma once
#include "content/kolv/Intake.h"

class AnimatedSprite;
class Gain;

class Shredder : public Intake {
    NODE(Shredder, Intake)
public:
    Shredder() : Intake({"iron", "water", "sand", "pack"}) {}
    enum Power { IDLE, NORMAL, OVERDRIVE, UBERDRIVE };
    int powerlevel = IDLE;                              // falls to idle only when nothing waits any more
    double coolDown = 0;                                // seconds until the next piece
    std::vector<Weak<Drop>> dropsArrived, dropsInRange; // in the order in which they came

    Vec2 dropTarget() const override;
    void arrived(Drop* drop) override;
    double getDistance(const Drop& drop) const; // the nearest goes first
    Vec2 distanceWeights;                       // of x and y, if not the straight way counts
    virtual void processDrop(Drop&) {}          // on the host, just before it goes
    virtual void showIntake() {}                // on every peer, beside the rollers

    void onBuilt() override;
    void frame(double dt) override;

protected:
    void caught(Drop& drop) override;

private:
    Drop* next() const;
    void shredDrop(Drop& drop);
    void update_power_level(int level);
    void playShredVisuals(std::string type);
    void showGain(std::string type);
    void playHarmfulShredAudio() { playOnce("HarmfulShredSound"); }
    void playOnce(std::string_view sound, double pitch = 1);

    Node2D* shredPoint = nullptr;
    AnimatedSprite* rollers = nullptr;
    Weak<Gain> gain;        // the last one
    double lastGain = -1e9; // seconds of the run
    int tone = 0;           // how much higher the next one sounds
};
