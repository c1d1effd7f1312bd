// For most of a run one hears the mine alone. After some waves a piece of music goes down with the players, and it
// leaves before the monsters come.
#pragma once
#include "systems/data/Data.h"

class MusicDirector : public Node, public PropertyListener {
    NODE(MusicDirector, Node)
public:
    void listen(); // to the waves of this run
    void frame(double dt) override;
    void propertyChanged(const std::string& key, const Value& oldValue, const Value& newValue) override;

private:
    void waveEnded();
    bool shouldPlayMusic = false;  // a piece may begin
    bool shouldStopMusic = false;  // it is to leave before the next wave
    bool isLeaving = false;        // it does
    double timeWithoutMusic = 500; // seconds
};
