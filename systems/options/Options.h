// The player's settings. Each is read where it matters; saveOptions applies and keeps them.
#pragma once
#include "engine/scene/Service.h"
#include <map>
#include <optional>

class LocaleFontRemap;
class Tarrow;
struct Binding;
struct InputEvent;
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
    static double decibelsOf(double volume); // 1 is as loud as it was made
    void updateGraphicSettings();
    void updateWindowMode(bool force = false);
    void updateVsync();
    void updateDeadzone();
    void updateFontSizes(); // larger on a screen that lies in the hands
    void transitionToLocale(const std::string& locale);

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
    bool useMouseTarrowGameplay = false, swordSliceWithMouse = false;
    bool tryAutoSwitchGamepad = true, pauseWhenOutOfFocus = true;

    // ---- devices, see Gamepads.cpp ----
    // 0 is keyboard and mouse, n + 1 pad n, -1 what the single player has.
    bool singleplayerUseGamepad = false;
    int lastGamepadDeviceId = -1;               // the pad that was used last, by its own number; -1: none
    bool useGamepad(int deviceId) const;        // on a shared screen each device speaks for itself
    void setUseGamepad(bool use, int pad = -1); // what the single player has in hand now
    bool isAutoSwitchingGamepads() const;
    void tellInputMethod(); // to all who show or read something else then

    // A pad's buttons go by number, "0" to "14", its axes by "axis0" to "axis5".
    std::string getGamepadName(int deviceId = -1) const; // its family: "xbox", "playstation" or "nintendo"
    // What is printed on it.
    std::string getGamepadTranslations(std::string_view key, int deviceId = -1) const;
    static std::string getMouseTranslations(int button);
    static std::string GamepadButtonAxisToIcon(std::string_view key, const std::string& family); // or ""

    // ---- how each kind of Tarrow is aimed: "tarrow2.Mouse", "tarrow2.Gamepad" ----
    using InputSettings = std::shared_ptr<const TarrowInputSettings>;
    std::map<std::string, InputSettings> tarrowInputSettings;
    InputSettings getInputSettingsForTarrow(const Tarrow& tarrow, bool for_mouse);
    InputSettings getInputSettingsForDevice(int deviceId); // of who plays with it
    void setInputSettings(const std::string& input_id, bool for_mouse, const TarrowInputSettings& data);
    void resetInputSettings();

    // ---- keys and buttons, see KeyBindings.cpp ----
    struct InputGroup {
        std::string name, title;
        std::vector<std::pair<std::string, std::string>> actions; // with their titles
    };
    static std::vector<InputGroup> inputGroups();  // that players may bind anew
    std::vector<std::string> excludedInputGroups;  // that the list of them leaves out
    static bool isPlayable(const std::string& id); // a Tarrow or Kolv, "kolv3": is it in the game?
    void includeInputGroup(const std::string& groupId);
    void excludeInputGroup(const std::string& groupId);
    void saveKeybindings();
    void loadKeyBindings(const std::vector<std::string>& ignoredEvents = {});
    void resetKeyBindingsToDefault();
    void setInputEventFromDefault(const std::vector<std::string>& events);
    void remapInputEvent(const std::string& from, const std::string& to); // in the file alone
    static std::optional<Binding> bindingOf(const InputEvent& event);     // that the same event would trigger

    void onBuilt() override;

private:
    void applyBuildCustomization();
    void startLanguage();

    LocaleFontRemap* localeFonts = nullptr;
    std::string comingLocale; // that the game will soon switch to
    int onlyPad = -1;         // that actions hear; -1: any
};

// In the group "gamepadListeners": shows or reads something else when the player changes the device.
struct GamepadListener {
    virtual ~GamepadListener() = default;
    virtual void onInputMethodChanged() = 0;
};

struct KeybindingListener { // "keybindingListeners": the settings were applied
    virtual ~KeybindingListener() = default;
    virtual void onKeyBindingChanged() = 0;
};
struct LocaleListener { // "locale": what it shows is in another language now
    virtual ~LocaleListener() = default;
    virtual void onLocaleChanged() = 0;
};

inline Service<OptionsService> Options;
