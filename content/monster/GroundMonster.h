// A monster that walks along one of its world's paths, and goes home on it when the run has ended. All peers
// move it alike, so its position isn't sent. Derived classes call `walk`:
//   void subProcess(double dt) override { walk(dt); }
#pragma once
#include "content/monster/Monster.h"
#include "content/monster/Trail.h"

class GroundMonster : public Monster {
    NODE(GroundMonster, Monster)
public:
    std::string variant; // the side from which it comes: "left" or "right"
    double progress = 0; // pixels along its path

    void init() override; // places it on its path at `progress`, facing the Kolv
    void leave(double dt) override;
    void startLeaving() override;
    void animateDeath() override;

protected:
    // Writes the packet for a new monster, on the host: its side and its path. -1 as `pathIndex` chooses the
    // path with the fewest monsters. Empty if no path leads to the Kolv.
    static PackedByteStream beginSpawnData(std::string_view techId, const std::string& variant,
                                           const std::string& teamId, int pathIndex = -1);
    bool readStart(PackedByteStream& in); // reads the packet for a new monster, and counts it on its path

    void walk(double dt);
    void standAt(double distance) { setPosition(trail.at(progress = distance) + offset); }
    int ahead() const { return variant == "right" ? -1 : 1; } // direction to the Kolv: 1 is right, -1 left
    double distanceToKolv() const;                            // only horizontally
    void turnHome(std::string_view walk);
    void record(Record& r) override;

    // The kind of monster whose property "movetype" says which paths are used.
    virtual std::string_view wayKey() const { return techId; }
    Trail trail;
    Vec2 offset; // from the path
    int64_t pathIndex = 0;

private:
    bool takeTrail();
};
