// Knows which device each player uses, and the names and icons of its buttons.
#include "engine/core/Text.h"
#include "engine/input/Input.h"
#include "game/GameWorld.h"
#include "game/Tarrows.h"
#include "systems/build-customization/BuildCustomization.h"
#include "systems/input/InputSystem.h"
#include "systems/logger/Logger.h"
#include "systems/options/Options.h"
#include "systems/options/TarrowInputSettings.h"
#include "systems/platform/Platform.h"

// ---- the device in use ----

bool OptionsService::useGamepad(int deviceId) const {
    if (BuildCustomization->hasFeature("disable_pc_options")) return true;
    // A single player has one shared flag, whatever the device. In split screen the device id
    // decides: 0 is the keyboard and mouse, and pads start at 1.
    bool alone = !GameWorld->isSplitScreen() || deviceId == ANY_DEVICE;
    return alone ? singleplayerUseGamepad : deviceId > 0;
}

// Called for each key, button and stick that a player uses, so it returns early if the device is the same.
void OptionsService::setUseGamepad(bool use, int pad) {
    // Keeps `onlyPad` equal to what the input was last told. With -1 it isn't bound to a single
    // pad.
    auto hearOnly = [this](int which) { input().hearPad(onlyPad = which); };
    if (GameWorld->isSplitScreen()) {
        // Split screen needs the pads of several players, so a restriction left from single play
        // is lifted.
        if (onlyPad != -1) hearOnly(-1);
        return;
    }
    if (use == singleplayerUseGamepad && pad == lastGamepadDeviceId) return;
    // Comes before the check of the feature, so the mouse is hidden even where the options are
    // disabled.
    if (use) GameWorld->setShowMouse(false);
    if (BuildCustomization->hasFeature("disable_pc_options")) return;

    // Kept for the log, as `lastGamepadDeviceId` may be overwritten before it is written.
    int before = lastGamepadDeviceId;
    if (Platform->runningOnHandheldDevice()) { // a handheld counts as a gamepad
        singleplayerUseGamepad = true, lastGamepadDeviceId = pad;
        tellInputMethod();
    } else if (use != singleplayerUseGamepad) {
        // A change from one pad to another with the same `use` skips this branch.
        // `lastGamepadDeviceId` then still holds the old pad, which `isAnother` relies on below.
        singleplayerUseGamepad = use, lastGamepadDeviceId = pad;
        tellInputMethod();
        InputSystem->getLastChild()->becameLeaf();
    }
    if (Tarrows->isLocalMultiplayer()) singleplayerUseGamepad = false;

    // With `tryAutoSwitchGamepad`, actions only react to the pad that a single player has used last.
    bool isAnother = pad != lastGamepadDeviceId || (onlyPad != -1 && pad != onlyPad);
    // Going from the keyboard to pad 3 has already stored 3 above, so the two ids are equal. The
    // second half of `isAnother` then catches the case that the input still hears another pad,
    // such as 1. If it hears no single pad yet, nothing changes here.
    if (!tryAutoSwitchGamepad || !singleplayerUseGamepad || !isAnother) return;
    Logger->info(formatted("changing gamepad input events from device %s to device %s", before, pad));
    hearOnly(lastGamepadDeviceId = pad);
}

// The listeners get no arguments and have to ask for the state themselves, so set the fields
// before calling this.
void OptionsService::tellInputMethod() {
    tree().each<GamepadListener>("gamepadListeners", [](auto& listener) { listener.onInputMethodChanged(); });
}

bool OptionsService::isAutoSwitchingGamepads() const {
    return !GameWorld->isSplitScreen() && tryAutoSwitchGamepad;
}

// ---- ways to aim ----

static std::string recordOf(const std::string& tarrowId, bool forMouse) {
    // Mouse and gamepad have separate records, such as "tarrow1.Mouse" and "tarrow1.Gamepad", so a
    // change to one leaves the other alone.
    return tarrowId + (forMouse ? ".Mouse" : ".Gamepad");
}

OptionsService::InputSettings OptionsService::getInputSettingsForTarrow(const Tarrow& tarrow, bool forMouse) {
    // `known` refers to the entry itself. setInputSettings() fills the entry of the same key, so
    // the pointer returned below is set even on first use.
    auto& known = tarrowInputSettings[recordOf(tarrow.techId, forMouse)];
    if (!known)
        setInputSettings(tarrow.techId, forMouse, TarrowInputSettings::standard(tarrow.techId, forMouse));
    return known;
}

OptionsService::InputSettings OptionsService::getInputSettingsForDevice(int deviceId) {
    bool forMouse = !useGamepad(deviceId);
    if (Tarrow* tarrow = Tarrows->getLocalTarrowByDeviceId(deviceId))
        return getInputSettingsForTarrow(*tarrow, forMouse);
    Logger->error(formatted("No tarrow found for deviceId [%s].", deviceId),
                  "Options.getInputSettingsForDevice");
    // This fallback isn't stored in `tarrowInputSettings`, so changes made to it are lost.
    return std::make_shared<TarrowInputSettings>(TarrowInputSettings::standard("", forMouse));
}

void OptionsService::setInputSettings(const std::string& inputId, bool forMouse,
                                      const TarrowInputSettings& data) {
    // Puts a new object in place of the old one. Whoever still holds the earlier pointer keeps
    // seeing the earlier values and has to fetch the settings again.
    tarrowInputSettings[recordOf(inputId, forMouse)] = std::make_shared<TarrowInputSettings>(data);
}

// ---- names and icons of buttons ----

std::string OptionsService::getGamepadName(int deviceId) const {
    if (!forcedGamepadType.empty()) return forcedGamepadType;
    // Device ids of pads start at 1 but the input counts pads from 0: device 2 is pad 1. Device 0
    // and negative ids fall back to pad 0.
    std::string name = lowerCase(input().padName(std::max(deviceId - 1, 0)));
    auto says = [&](std::string_view word) { return name.find(word) != std::string::npos; };
    if (says("sony") || says("ps4") || says("ps5") || says("dualshock")) return "playstation";
    // Both words are needed for "nintendo"; a name that matches nothing gives "xbox", so the
    // result is never empty.
    return says("nintendo") && says("pro") ? "nintendo" : "xbox";
}

std::string OptionsService::getGamepadTranslations(std::string_view key, int deviceId) const {
    struct Names {
        std::string_view key, xbox, playstation, nintendo;
    };
    // A code means a position on the pad, not a letter: code 0 is A on one family and B on
    // another. Entries that begin with "options." are keys for translation, the others are shown
    // as they are. An empty entry means that the family has no name for the button.
    static constexpr Names BUTTONS[] = {
        {"0", "A", "Cross", "B"},
        {"1", "B", "Circle", "A"},
        {"2", "X", "Square", "Y"},
        {"3", "Y", "Triangle", "X"},
        {"4", "options.keybindings.gamepad.xbox.view", "Create", "Minus"},
        {"5", "Xbox", "PS", "UNKNOWN"},
        {"6", "options.keybindings.gamepad.xbox.menu", "Options", "Plus"},
        {"7", "LS", "", ""},
        {"8", "RS", "", ""},
        {"9", "LB", "L1", "L"},
        {"10", "RB", "R1", "R"},
        {"axis4", "LT", "L2", "ZL"},
        {"axis5", "RT", "R2", "ZR"},
    };
    static constexpr std::pair<std::string_view, const char*> SAME_ON_ALL_PADS[] = {
        {"11", "options.keybindings.gamepad.cross.up"},
        {"12", "options.keybindings.gamepad.cross.down"},
        {"13", "options.keybindings.gamepad.cross.left"},
        {"14", "options.keybindings.gamepad.cross.right"},
        {"axis0", "options.keybindings.gamepad.leftstick.horizontal"},
        {"axis1", "options.keybindings.gamepad.leftstick.vertical"},
        {"axis2", "options.keybindings.gamepad.rightstick.horizontal"},
        {"axis3", "options.keybindings.gamepad.rightstick.vertical"},
    };
    // Searched first, so the name of the pad is looked up only for codes whose label depends on
    // it.
    for (auto [code, name] : SAME_ON_ALL_PADS)
        if (code == key) return name;
    std::string family = getGamepadName(deviceId);
    for (auto& names : BUTTONS) {
        if (names.key != key) continue;
        auto name = family == "playstation" ? names.playstation
                    : family == "nintendo"  ? names.nintendo
                                            : names.xbox;
        // Without a name the code itself is shown: "7" stays "7" on a PlayStation pad but becomes
        // "LS" on an Xbox pad.
        return std::string(name.empty() ? key : name);
    }
    return std::string(key);
}

std::string OptionsService::getMouseTranslations(int button) {
    switch (button) {
    case MOUSE_LEFT: return "options.keybindings.mouse.left";
    case MOUSE_RIGHT: return "options.keybindings.mouse.right";
    case MOUSE_MIDDLE: return "options.keybindings.mouse.middle";
    case MOUSE_BACK: return "options.keybindings.mouse.back";
    case MOUSE_FORWARD: return "options.keybindings.mouse.forward";
    // Unlike an unknown pad code, which is returned unchanged, an unknown mouse button gives an
    // empty text.
    default: return "";
    }
}

std::string OptionsService::GamepadButtonAxisToIcon(std::string_view key, const std::string& family) {
    struct Icon {
        std::string_view key, name;
        bool ofFamily = false; // each type of pad has its own icon
    };
    static constexpr Icon ICONS[] = {{"0", "button_down", true},
                                     {"1", "button_right", true},
                                     {"2", "button_left", true},
                                     {"3", "button_up", true},
                                     {"4", "select"},
                                     {"6", "menu"},
                                     {"9", "lb", true},
                                     {"10", "rb", true},
                                     {"axis4", "lt", true},
                                     {"axis5", "rt", true},
                                     {"11", "cross_up"},
                                     {"12", "cross_down"},
                                     {"13", "cross_left"},
                                     {"14", "cross_right"}};
    // For the family "xbox", "0" gives "gui/icons/xbox/gamepad_button_down", while "6" gives
    // "gui/icons/gamepad_menu" for any family.
    for (auto& icon : ICONS)
        if (icon.key == key)
            return "gui/icons/" + (icon.ofFamily ? family + "/" : "") + "gamepad_" + std::string(icon.name);
    // Codes without an icon, such as "7" or "axis0", end here, so callers must expect an empty
    // path.
    return "";
}
