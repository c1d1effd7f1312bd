// Sounds of the interface, music and ambience.
#pragma once
#include "engine/scene/Service.h"

class AudioService : public Node {
    NODE(AudioService, Node)
public:
    void sound(std::string_view) {} // "gui_select"
    void stopMusic() {}
    void updateTrackList() {}       // the mining music of a new run
    void playUiHoverSound() {
        if (!std::exchange(hoverIgnored, false)) sound("gui_hover");
    }
    void ignoreNextHover() { hoverIgnored = true; } // code moves the focus, not the player
    void enableDelayEffect(std::string_view bus, bool enabled);

private:
    bool hoverIgnored = false;
};

inline Service<AudioService> Audio;
