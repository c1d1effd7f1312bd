/*
 * Supplies the default aim settings of a Tarrow and converts settings to and from a Dict.
 * eachField is the one list of keys, shared by both directions, so what toDict writes fromDict can
 * read. Reading starts from the defaults and replaces just the entries that are valid.
 */
#include "systems/options/TarrowInputSettings.h"
#include "engine/input/Input.h"
#include "engine/math/Numbers.h"
#include "systems/logger/Logger.h"

namespace {
constexpr int LARGEST_SNAP_DEGREES = 90;

// Visits each field with its key, for reading and writing.
template <class Settings, class Visit> void eachField(Settings& settings, Visit visit) {
    visit("use_mouse", settings.useMouse);
    visit("use_twinstick", settings.useTwinstick);
    visit("show_aim_indicator", settings.showAimIndicator);
    visit("movement_snap", settings.movementSnap);
    visit("aim1_snap", settings.aim1Snap);
    visit("aim2_snap", settings.aim2Snap);
    visit("tarrow3_rope_snap", settings.ropeSnap);
    visit("tarrow3_rope_camera_follow", settings.ropeCameraFollow);
}
bool hasRope(std::string_view tarrowId) { return input().hasAction(std::string(tarrowId) + "_rope"); }
} // namespace

// A Tarrow with a rope action gets no snap for movement and aim1. The pad's 24 degrees turn an aim
// less than 12 degrees from an axis onto it, the mouse's 8 less than 4. ropeSnap isn't named, so
// it keeps its 0.
TarrowInputSettings TarrowInputSettings::standard(std::string_view tarrowId, bool forMouse) {
    bool swings = hasRope(tarrowId);
    int snap = forMouse ? 8 : 24;
    return {.tarrowId = std::string(tarrowId),
            .useMouse = forMouse,
            .useTwinstick = !forMouse,
            .showAimIndicator = !forMouse,
            .movementSnap = swings ? 0 : snap,
            .aim1Snap = swings ? 0 : snap,
            .aim2Snap = snap,
            .ropeCameraFollow = swings ? 0.7 : 0};
}

TarrowInputSettings TarrowInputSettings::fromDict(const Dict& data, bool forMouse,
                                                  std::string_view tarrowId) {
    auto settings = standard(tarrowId, forMouse);
    eachField(settings, [&]<class T>(std::string_view key, T& field) {
        const Value* found = data.find(key);
        // Returning leaves the default in place. Rope entries are ignored for a Tarrow without a
        // rope.
        if (!found || (key.starts_with("tarrow3_rope") && !hasRope(tarrowId))) return;
        if (std::is_same_v<T, bool> ? !found->isBool() : !found->isNumber())
            return Logger->warn("a setting has a wrong value, taking its default", "Options.loadOptions",
                                key);
        field = found->as<T>();
        // Numbers out of range are limited, not rejected: 120 degrees become 90, and a share of
        // 1.5 becomes 1.
        if constexpr (std::is_same_v<T, int>) field = std::clamp(field, 0, LARGEST_SNAP_DEGREES);
        if constexpr (std::is_same_v<T, double>) field = clamp(field, 0, 1);
    });
    return settings;
}
const char* TarrowInputSettings::aimText(bool withPad) const {
    if (withPad) return useTwinstick ? "options.input.twinstick" : "pause.help.aim";
    return useMouse ? "options.input.usemouse" : "pause.help.aim";
}
Dict TarrowInputSettings::toDict() const {
    Dict data;
    eachField(*this, [&](std::string_view key, const auto& field) { data[key] = field; });
    return data;
}
