#include "systems/options/TarrowInputSettings.h"

TarrowInputSettings TarrowInputSettings::standard(std::string_view tarrowId, bool forMouse) {
    bool hasRope = tarrowId == "tarrow3";
    int snap = forMouse ? 8 : 24;
    return {.tarrow_id = std::string(tarrowId),
            .use_mouse = forMouse,
            .use_twinstick = !forMouse,
            .show_aim_indicator = !forMouse,
            .movement_snap = hasRope ? 0 : snap,
            .aim1_snap = hasRope ? 0 : snap,
            .aim2_snap = snap,
            .rope_camera_follow = hasRope ? 0.7 : 0};
}
