// The player's settings. Code reads them here directly; saveOptions applies and stores changes.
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
    // ---- the file "options.txt"; the values below are the defaults ----
    void init();
    void loadOptions();
    void saveOptions(const std::vector<std::string>& keysToRemove = {});
    Dict saveOptionsToDisk(const std::vector<std::string>& keysToRemove = {}); // empty if that fails
    bool hasOptionsSave() const;
    void deleteOptions();

    void updateAudioBusses();
    static double decibelsOf(double volume); // volume 1 is the original loudness
    void updateGraphicSettings();
    void updateWindowMode(bool force = false);
    void updateVsync();
    void updateDeadzone();
    void updateFontSizes(); // sets other sizes on handheld devices
    void transitionToLocale(const std::string& locale);

    // ---- sound ----
    double masterVolume = 1, musicVolume = 0.9, ambienceVolume = 1, soundVolume = 1;
    int cyclesWithoutMusic = 2;
    bool adaptiveOst = true; // the music follows the Tarrows in play; false: always fixedOstTracks
    std::vector<std::string> fixedOstTracks{"tarrow1"};

    // ---- pictures ----
    bool fullscreen = true, borderless = false, vsync = false;
    int targetfps = 250;
    double screenBrightness = 1, renderScale = 1;
    bool renderHalfRes = false, reducedParticles = true, photosensitive = false;
    bool visibleMonsters = false, disableCritters = false;
    bool disableVignette = false, disableWorldBackgrounds = false;
    double shakeIntensity = 1, vibrationStrength = 1;
    bool shakeDrill = false, showPlayerNames = true;
    std::string locale;      // if never chosen: the system's language
    std::string fixedLocale; // replaces the stored language

    // ---- playing together ----
    bool enableSplitScreen = false, enableCrossplay = false, allowOnlineMultiplayer = false;
    bool allowCrashReports = false; // if never chosen: the value of allowOnlineMultiplayer
    bool onlineMultiplayerDecided = false;
    bool enableSeasonalContent = true;
    int maximumPlayerCount = 10;

    // ---- who plays with what ----
    double gamepadStickDeadZone = 0.2, gamepadTriggerDeadZone = 0.2;
    std::string forcedGamepadType; // "xbox", "playstation", "nintendo"; empty: as the pad reports
    bool useMouseMenus = true, useMouseKolvGameplay = false, useSystemCursor = false, hideActionHints = false;
    bool useMouseTarrowGameplay = false, swordSliceWithMouse = false;
    bool tryAutoSwitchGamepad = false, pauseWhenOutOfFocus = true;

    // ---- devices, see Gamepads.cpp ----
    // Device ids: 0 is keyboard and mouse, n + 1 pad n, -1 the device that the single player uses.
    bool singleplayerUseGamepad = false;
    int lastGamepadDeviceId = -1;        // number of the pad used last; -1: none
    bool useGamepad(int deviceId) const; // is this device a pad? For a single player: the one used last
    void setUseGamepad(bool use, int pad = -1); // tells which device the single player uses now
    bool isAutoSwitchingGamepads() const;
    void tellInputMethod(); // calls all GamepadListeners

    // Type of the pad: "xbox", "playstation" or "nintendo".
    std::string getGamepadName(int deviceId = -1) const;
    // The name printed on an input of this pad. Keys: "0" to "14" for buttons, "axis0" to "axis5" for axes.
    std::string getGamepadTranslations(std::string_view key, int deviceId = -1) const;
    static std::string getMouseTranslations(int button);
    // The path of the icon for a button or axis; "" if there is none.
    static std::string GamepadButtonAxisToIcon(std::string_view key, const std::string& family);

    // ---- how players aim with each kind of Tarrow; the keys are "tarrow2.Mouse", "tarrow2.Gamepad" ... ----
    using InputSettings = std::shared_ptr<const TarrowInputSettings>;
    std::map<std::string, InputSettings> tarrowInputSettings;
    InputSettings getInputSettingsForTarrow(const Tarrow& tarrow, bool forMouse);
    InputSettings getInputSettingsForDevice(int deviceId); // settings of the Tarrow played with this device
    void setInputSettings(const std::string& inputId, bool forMouse, const TarrowInputSettings& data);
    void resetInputSettings();

    // ---- keys and buttons, see KeyBindings.cpp ----
    struct InputGroup {
        std::string name, title;
        std::vector<std::pair<std::string, std::string>> actions; // action and title
    };
    static std::vector<InputGroup> inputGroups();  // actions that players may rebind
    std::vector<std::string> excludedInputGroups;  // groups that the panel doesn't show
    static bool isPlayable(const std::string& id); // whether this Tarrow or Kolv ("kolv3") is in the game
    void includeInputGroup(const std::string& groupId);
    void excludeInputGroup(const std::string& groupId);
    void saveKeybindings();
    void loadKeyBindings(const std::vector<std::string>& ignoredEvents = {});
    void resetKeyBindingsToDefault();
    void setInputEventFromDefault(const std::vector<std::string>& events);
    // Gives the keys of one action to another, but only in the stored file.
    void remapInputEvent(const std::string& from, const std::string& to);
    // The key, button or axis that the event comes from.
    static std::optional<Binding> bindingOf(const InputEvent& event);

    void onBuilt() override;

private:
    void applyBuildCustomization();
    void startLanguage();
    Dict storedValues() const; // all settings in the file, except for those of how players aim

    LocaleFontRemap* localeFonts = nullptr;
    std::string comingLocale; // the language being switched to
    int onlyPad = -1;         // the only pad that triggers actions; -1: any
    Dict defaults;            // `storedValues` before the file was read
};

// Nodes in the group "gamepadListeners" are called when a player changes the device or the settings.
struct GamepadListener {
    virtual ~GamepadListener() = default;
    virtual void onInputMethodChanged() = 0;
};

struct KeybindingListener { // nodes in "keybindingListeners" are called after new keys or settings
    virtual ~KeybindingListener() = default;
    virtual void onKeyBindingChanged() = 0;
};
struct LocaleListener { // nodes in the group "locale" are called after a change of language
    virtual ~LocaleListener() = default;
    virtual void onLocaleChanged() = 0;
};

inline Service<OptionsService> Options;
