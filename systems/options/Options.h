// The player's settings. Each is read where it matters; saveOptions applies and keeps them.
#pragma once
#include "engine/scene/Service.h"
#include <map>

class Tarrow;
struct TarrowInputSettings;

class OptionsService : public Node {
    NODE(OptionsService, Node)
public:
    // ---- "options.txt"; what stands below holds until that is read, see Options.cpp ----
    void init();
    void loadOptions();
    void saveOptions(const std::vector<std::string>& keysToRemove = {});
    Dict saveOptionsToDisk(const std::vector<std::string>& keysToRemove = {}); // empty if that fails
    bool hasOptionsSave() const;
    void deleteOptions();

    void updateAudioBusses();
    void updateGraphicSettings();
    void updateWindowMode(bool force = false);
    void updateVsync();
    void updateDeadzone();

    // ---- sound ----
    double masterVolume = 1, musicVolume = 0.9, ambienceVolume = 1, soundVolume = 1;
    int cyclesWithoutMusic = 2;
    bool adaptiveOst = true; // music follows the Tarrows in play, else:
    std::vector<std::string> fixedOstTracks{"tarrow1"};

    // ---- pictures ----
    bool fullscreen = true, borderless = false, vsync = false;
    int targetfps = 250;
    double screenBrightness = 1, renderScale = 1;
    bool renderHalfRes = false, reducedParticles = false, photosensitive = false;
    bool visibleMonsters = false, disableCritters = false;
    bool disableVignette = false, disableWorldBackgrounds = false;
    double shakeIntensity = 1, vibrationStrength = 1;
    bool shakeDrill = true, showPlayerNames = true;
    std::string locale;
    std::string fixedLocale; // this language instead of the stored one

    // ---- playing together ----
    bool enableSplitScreen = false, enableCrossplay = true, allowOnlineMultiplayer = true;
    bool allowCrashReports = false, onlineMultiplayerDecided = false;
    bool enableSeasonalContent = true;
    int maximumPlayerCount = 10;

    // ---- who plays with what ----
    double gamepadStickDeadZone = 0.2, gamepadTriggerDeadZone = 0.2;
    std::string forcedGamepadType; // "xbox", "playstation", "nintendo"; empty: as the pad says
    bool useMouseMenus = true, useMouseKolvGameplay = true, useSystemCursor = false, hideActionHints = false;
    bool useMouseTarrowGameplay = true, swordSliceWithMouse = false;
    bool tryAutoSwitchGamepad = true, pauseWhenOutOfFocus = true;
    bool singleplayerUseGamepad = false;
    int lastGamepadDeviceId = -1;               // the pad that was used last; -1: none
    bool useGamepad(int deviceId) const;        // on a shared screen each device speaks for itself
    void setUseGamepad(bool use, int pad = -1); // what the single player has in hand now
    bool isAutoSwitchingGamepads() const;

    // ---- how each kind of Tarrow is aimed: "tarrow2.Mouse", "tarrow2.Gamepad" ----
    using InputSettings = std::shared_ptr<const TarrowInputSettings>;
    std::map<std::string, InputSettings> tarrowInputSettings;
    InputSettings getInputSettingsForTarrow(const Tarrow& tarrow, bool for_mouse);

private:
    void applyBuildCustomization();
};

// In the group "gamepadListeners": shows or reads something else when the player changes the device.
struct GamepadListener {
    virtual ~GamepadListener() = default;
    virtual void onInputMethodChanged() = 0;
};

inline Service<OptionsService> Options;
