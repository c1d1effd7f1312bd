// How players aim with one kind of Tarrow. Mouse and pad have separate settings.
#pragma once
#include "engine/core/Value.h"
#include <string>
#include <string_view>

// Snaps are in degrees: an aim closer to an axis than half the snap is turned onto it. 0 switches it off.
struct TarrowInputSettings {
    std::string tarrow_id;
    bool use_mouse = true;      // aims at the pointer
    bool use_twinstick = false; // the right stick aims; false: the left one, which also moves
    bool show_aim_indicator = false;
    int movement_snap = 8, aim1_snap = 8, aim2_snap = 8, rope_snap = 0;
    double rope_camera_follow = 0; // how far the camera moves toward the end of the rope

    static TarrowInputSettings standard(std::string_view tarrowId, bool forMouse);
    // Missing and invalid entries get their default.
    static TarrowInputSettings from_dict(const Dict& data, bool for_mouse, std::string_view tarrow_id);
    Dict to_dict() const;
    const char* aimText(bool withPad) const; // tells the player how to aim
    int snap(std::string_view aimId) const { // "aim1_snap"; 0 for any other name
        return aimId == "aim1_snap"   ? aim1_snap
               : aimId == "aim2_snap" ? aim2_snap
               : aimId == "rope_snap" ? rope_snap
                                      : 0;
    }
};
