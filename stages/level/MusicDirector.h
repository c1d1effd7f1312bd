// Decides when music plays in a run. Mostly there is none; after some waves a piece begins when the players
// go down, and it ends before the next monsters come.
#pragma once
#include "systems/data/Data.h"

class MusicDirector : public Node, public PropertyListener {
    NODE(MusicDirector, Node)
public:
    void listen(); // starts to follow the waves of this run
    void frame(double dt) override;
    void propertyChanged(const std::string& key, const Value& oldValue, const Value& newValue) override;

private:
    void waveEnded();
    bool shouldPlayMusic = false;  // a piece may begin now
    bool shouldStopMusic = false;  // the piece has to end before the next wave
    bool isLeaving = false;        // the piece is fading out
    double timeWithoutMusic = 500; // seconds; enough at first for a piece to begin at once
};
