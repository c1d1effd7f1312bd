#include "systems/options/TarrowInputSettings.h"
#include "engine/input/Input.h"
#include "engine/math/Numbers.h"
#include "systems/logger/Logger.h"

namespace {
constexpr int LARGEST_SNAP_DEGREES = 90;

// Visits each field with its key, for reading and writing.
template <class Settings, class Visit> void eachField(Settings& settings, Visit visit) {
    visit("use_mouse", settings.use_mouse);
    visit("use_twinstick", settings.use_twinstick);
    visit("show_aim_indicator", settings.show_aim_indicator);
    visit("movement_snap", settings.movement_snap);
    visit("aim1_snap", settings.aim1_snap);
    visit("aim2_snap", settings.aim2_snap);
    visit("tarrow3_rope_snap", settings.rope_snap);
    visit("tarrow3_rope_camera_follow", settings.rope_camera_follow);
}
bool hasRope(std::string_view tarrowId) { return input().hasAction(std::string(tarrowId) + "_rope"); }
} // namespace

TarrowInputSettings TarrowInputSettings::standard(std::string_view tarrowId, bool forMouse) {
    bool swings = hasRope(tarrowId);
    int snap = forMouse ? 8 : 24;
    return {.tarrow_id = std::string(tarrowId),
            .use_mouse = forMouse,
            .use_twinstick = !forMouse,
            .show_aim_indicator = !forMouse,
            .movement_snap = swings ? 0 : snap,
            .aim1_snap = swings ? 0 : snap,
            .aim2_snap = snap,
            .rope_camera_follow = swings ? 0.7 : 0};
}

TarrowInputSettings TarrowInputSettings::from_dict(const Dict& data, bool for_mouse,
                                                   std::string_view tarrow_id) {
    auto settings = standard(tarrow_id, for_mouse);
    eachField(settings, [&]<class T>(std::string_view key, T& field) {
        const Value* found = data.find(key);
        if (!found || (key.starts_with("tarrow3_rope") && !hasRope(tarrow_id))) return;
        if (std::is_same_v<T, bool> ? !found->isBool() : !found->isNumber())
            return Logger->warn("a setting has a wrong value, taking its default", "Options.loadOptions",
                                key);
        field = found->as<T>();
        if constexpr (std::is_same_v<T, int>) field = std::clamp(field, 0, LARGEST_SNAP_DEGREES);
        if constexpr (std::is_same_v<T, double>) field = clamp(field, 0, 1);
    });
    return settings;
}
const char* TarrowInputSettings::aimText(bool withPad) const {
    if (withPad) return use_twinstick ? "options.input.twinstick" : "pause.help.aim";
    return use_mouse ? "options.input.usemouse" : "pause.help.aim";
}
Dict TarrowInputSettings::to_dict() const {
    Dict data;
    eachField(*this, [&](std::string_view key, const auto& field) { data[key] = field; });
    return data;
}
