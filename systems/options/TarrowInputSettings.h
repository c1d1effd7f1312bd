// How a player aims with one kind of Tarrow: one record for the mouse and one for a pad.
#pragma once
#include "engine/core/Value.h"
#include <string>
#include <string_view>

// An aim within half a snap of an axis is turned onto it; 0 leaves it as it is. All in degrees.
struct TarrowInputSettings {
    std::string tarrow_id;
    bool use_mouse = true;      // it aims at the pointer
    bool use_twinstick = false; // the right stick aims, and not the one that moves
    bool show_aim_indicator = false;
    int movement_snap = 8, aim1_snap = 8, aim2_snap = 8, rope_snap = 0;
    double rope_camera_follow = 0; // how far the view leads to where the rope will end

    static TarrowInputSettings standard(std::string_view tarrowId, bool forMouse);
    // What is missing or of a wrong kind is as in the standard.
    static TarrowInputSettings from_dict(const Dict& data, bool for_mouse, std::string_view tarrow_id);
    Dict to_dict() const;
    int snap(std::string_view aimId) const { // "aim1_snap"; 0 for any other name
        return aimId == "aim1_snap"   ? aim1_snap
               : aimId == "aim2_snap" ? aim2_snap
               : aimId == "rope_snap" ? rope_snap
                                      : 0;
    }
};
