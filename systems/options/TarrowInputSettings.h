// How players aim with one kind of Tarrow. Mouse and pad have separate settings.
#pragma once
#include "engine/core/Value.h"
#include <string>
#include <string_view>

// Snaps are in degrees: an aim closer to an axis than half the snap is turned onto it. 0 switches it off.
struct TarrowInputSettings {
    std::string tarrowId;
    bool useMouse = true;      // aims at the pointer
    bool useTwinstick = false; // the right stick aims; false: the left one, which also moves
    bool showAimIndicator = false;
    int movementSnap = 8, aim1Snap = 8, aim2Snap = 8, ropeSnap = 0;
    double ropeCameraFollow = 0; // share of the way to the hook by which the camera moves ahead

    static TarrowInputSettings standard(std::string_view tarrowId, bool forMouse);
    // Missing and invalid entries get their default.
    static TarrowInputSettings fromDict(const Dict& data, bool forMouse, std::string_view tarrowId);
    Dict toDict() const;
    const char* aimText(bool withPad) const; // key of the text that tells the player how to aim
    int snap(std::string_view aimId) const { // "aim1_snap"; 0 for any other name
        return aimId == "aim1_snap"   ? aim1Snap
               : aimId == "aim2_snap" ? aim2Snap
               : aimId == "rope_snap" ? ropeSnap
                                      : 0;
    }
};
