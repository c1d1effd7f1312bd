// A Kolv's machine that adds ore to the team's stock, one piece at a time. The more pieces wait, the faster
// it runs. The host chooses the pieces, and every peer shows them.
#pragma once
#include "content/kolv/Intake.h"

class AnimatedSprite;
class Gain;

class Shredder : public Intake {
    NODE(Shredder, Intake)
public:
    Shredder() : Intake({"iron", "water", "sand", "pack"}) {}
    enum Power { IDLE, NORMAL, OVERDRIVE, UBERDRIVE };
    int powerlevel = IDLE; // only rises while pieces wait, and then falls to IDLE
    double coolDown = 0;   // seconds until the next piece
    std::vector<Weak<Drop>> dropsArrived, dropsInRange; // dropsInRange: also those on their way

    Vec2 dropTarget() const override;
    void arrived(Drop* drop) override;
    double getDistance(const Drop& drop) const; // the drop with the smallest distance is taken first
    Vec2 distanceWeights;              // weights of x and y in `getDistance`; zero: the plain distance
    virtual void processDrop(Drop&) {} // called on the host, just before the drop is shredded
    virtual void showIntake() {}       // called on every peer

    void onBuilt() override;
    void frame(double dt) override;

protected:
    void caught(Drop& drop) override;

private:
    Drop* next() const;
    void shredDrop(Drop& drop);
    void updatePowerLevel(int level);
    void playShredVisuals(std::string type);
    void showGain(std::string type);
    void playHarmfulShredAudio() { playOnce("HarmfulShredSound"); }
    void playOnce(std::string_view sound, double pitch = 1);

    Node2D* shredPoint = nullptr;
    AnimatedSprite* rollers = nullptr;
    Weak<Gain> gain;        // the newest number over the shredder, which counts pieces of one ore
    double lastGain = -1e9; // when the last piece came, in seconds of the run
    int tone = 0;           // by how many steps the last sound was raised
};
