// Something is hidden in this cell: it answers when the ring comes by, and can be seen for a while.
//   ProbeMarker::put("team1", cell, 0.4, 15);    // answers in 0.4 s, for 15 s
#pragma once
#include "content/map/Map.h"
#include "game/Owned.h"

class ProbeMarker : public Node2D, public Owned, public TileRevealedListener {
    NODE(ProbeMarker, Node2D)
public:
    Vec2i tileCoord;
    double timeLeft = 0; // from its answer on

    // A marker that is there already stays for the full time again.
    static void put(const std::string& teamId, Vec2i cell, double delay, double duration);
    static std::vector<ProbeMarker*> allOf(const std::string& teamId);
    double untilPing() const { return std::max(delay, 0.0); }

    void tileRevealed(Vec2i coord) override;
    void onReady() override;
    void physicsStep(double dt) override;

private:
    void light();
    void ping();                     // with its echo
    double delay = 0, answering = 0; // seconds until it answers, and until the answer is over
};
