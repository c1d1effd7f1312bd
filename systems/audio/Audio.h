// Sounds of the interface, music and ambience.
#pragma once
#include "engine/scene/Service.h"

class AudioService : public Node {
    NODE(AudioService, Node)
public:
    void sound(std::string_view) {} // "gui_select"
    void updateTrackList() {}       // the mining music of a new run
};

inline Service<AudioService> Audio;
