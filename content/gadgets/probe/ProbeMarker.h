// A marker on a cell in which something is hidden. It lights up with a sound when the probe's ring arrives,
// and stays for a while.
//   ProbeMarker::put("team1", cell, 0.4, 15);    // answers in 0.4 s, for 15 s
#pragma once
#include "content/map/Map.h"
#include "game/Owned.h"

class ProbeMarker : public Node2D, public Owned, public TileRevealedListener {
    NODE(ProbeMarker, Node2D)
public:
    Vec2i tileCoord;
    double timeLeft = 0; // seconds, counted from the answer on

    // If the cell already has a marker, no other one is added: that marker stays for the full time again.
    static void put(const std::string& teamId, Vec2i cell, double delay, double duration);
    static std::vector<ProbeMarker*> allOf(const std::string& teamId);
    double untilPing() const { return std::max(delay, 0.0); }

    void tileRevealed(Vec2i coord) override;
    void onReady() override;
    void physicsStep(double dt) override;

private:
    void light();
    void ping();                     // lights up and plays the echo's sound
    double delay = 0, answering = 0; // seconds until the answer, and until its animation is over
};
