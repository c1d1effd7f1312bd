// Keeps to one of its world's ways, and goes home on it when the Kolv has fallen. All peers see the same, as
// a walk is a matter of time alone. A kind walks on with `walk`:
//   void subProcess(double dt) override { walk(dt); }
#pragma once
#include "content/monster/Monster.h"
#include "content/monster/Trail.h"

class GroundMonster : public Monster {
    NODE(GroundMonster, Monster)
public:
    std::string variant; // its side: "left" or "right"
    double progress = 0; // pixels along its way

    void init() override; // stands there, and looks at the Kolv
    void leave(double dt) override;
    void startLeaving() override;
    void animateDeath() override;

protected:
    // On the host: side and way. Empty if no way leads to the Kolv.
    static PackedByteStream beginSpawnData(std::string_view techId, const std::string& variant,
                                           const std::string& teamId, int pathIndex = -1);
    bool readStart(PackedByteStream& in); // and walks among the others there

    void walk(double dt);
    void standAt(double distance) { setPosition(trail.at(progress = distance) + offset); }
    int ahead() const { return variant == "right" ? -1 : 1; } // the way to the Kolv, in x
    double distanceToKolv() const;                            // in x alone
    void turnHome(std::string_view walk);
    void record(Record& r) override;

    virtual std::string_view wayKey() const { return techId; } // whose "movetype" tells the kind of ways
    Trail trail;
    Vec2 offset; // from the way
    int64_t pathIndex = 0;

private:
    bool takeTrail();
};
