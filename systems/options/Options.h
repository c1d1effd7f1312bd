// The player's settings.
#pragma once
#include "engine/scene/Service.h"
#include <map>

class Tarrow;
struct TarrowInputSettings;

class OptionsService : public Node {
    NODE(OptionsService, Node)
public:
    double gamepadStickDeadZone = 0.2;
    bool enableSplitScreen = false, enableCrossplay = true, allowOnlineMultiplayer = true;
    bool enableSeasonalContent = true, singleplayerUseGamepad = false;
    std::string fixedLocale; // this language instead of the stored one
    void init() {}

    // ---- pictures ----
    bool renderHalfRes = false, reducedParticles = false, photosensitive = false;
    bool disableVignette = false, disableWorldBackgrounds = false;
    double shakeIntensity = 1, vibrationStrength = 1;
    bool shakeDrill = true, showPlayerNames = true;

    // ---- who plays with what ----
    bool useMouseMenus = true, useMouseKolvGameplay = true, useSystemCursor = false, hideActionHints = false;
    bool useMouseTarrowGameplay = true;
    bool tryAutoSwitchGamepad = true, pauseWhenOutOfFocus = true;
    int lastGamepadDeviceId = -1;               // the pad that was used last; -1: none
    bool useGamepad(int deviceId) const;        // on a shared screen each device speaks for itself
    void setUseGamepad(bool use, int pad = -1); // what the single player has in hand now
    bool isAutoSwitchingGamepads() const;

    // ---- how each kind of Tarrow is aimed: "tarrow2.Mouse", "tarrow2.Gamepad" ----
    using InputSettings = std::shared_ptr<const TarrowInputSettings>;
    std::map<std::string, InputSettings> tarrowInputSettings;
    InputSettings getInputSettingsForTarrow(const Tarrow& tarrow, bool for_mouse);
};

// In the group "gamepadListeners": shows or reads something else when the player changes the device.
struct GamepadListener {
    virtual ~GamepadListener() = default;
    virtual void onInputMethodChanged() = 0;
};

inline Service<OptionsService> Options;
