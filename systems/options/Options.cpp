/*
 * Holds the player's settings, keeps them in options.txt and applies them to the window, sound,
 * input and language. The table in settings() ties each key of the file to a field, and loading,
 * saving and the defaults all go through it. onBuilt must run before init, because it records the
 * fields' initial values as defaults before loadOptions overwrites them. A change of language goes
 * through transitionToLocale, and comingLocale remembers a choice that is still waiting to be
 * applied.
 */
#include "systems/options/Options.h"
#include "engine/core/Text.h"
#include "engine/input/Input.h"
#include "engine/io/Json.h"
#include "engine/io/System.h"
#include "engine/render/Window.h"
#include "engine/ui/FontSettings.h"
#include "engine/ui/Translations.h"
#include "game/GameWorld.h"
#include "game/Level.h"
#include "game/Tarrows.h"
#include "systems/audio/Audio.h"
#include "systems/build-customization/BuildCustomization.h"
#include "systems/data/Data.h"
#include "systems/logger/Logger.h"
#include "systems/options/LocaleFontRemap.h"
#include "systems/options/TarrowInputSettings.h"
#include "systems/platform/Platform.h"
#include "systems/style/Style.h"
#include "systems/telemetry/Backend.h"
#include <algorithm>
#include <variant>

REGISTER(OptionsService, c) {}

namespace {
constexpr auto optionsPath = "options.txt";
// By decibelsOf this is 24 * 1.25 - 24 = 6 decibels above the normal volume of 1.
constexpr double LARGEST_VOLUME = 1.25;
constexpr double MENU_DEAD_ZONE = 0.5;

// An entry of options.txt. `settings` lists them in the order of the file.
struct Setting {
    using O = OptionsService;
    const char* key;
    // fits switches on the index of the type in this list, so a new type or another order must be
    // matched there.
    std::variant<bool O::*, int O::*, double O::*, std::string O::*, std::vector<std::string> O::*> field;
    // The range for numbers, to which read clamps. A number listed without a range would be forced
    // to 0; other types ignore it.
    double least = 0, most = 0;
    Ids known{}; // allowed texts; empty: any
};
using O = OptionsService;

// The order matters to loadOptions: allowCrashReports takes its default from
// allowOnlineMultiplayer and so must come after it.
const std::vector<Setting>& settings() {
    static const std::vector<Setting> all{
        {"gamepadStickDeadZone", &O::gamepadStickDeadZone, 0.05, 0.9},
        {"tryAutoSwitchGamepad", &O::tryAutoSwitchGamepad},
        {"forcedGamepadType", &O::forcedGamepadType, 0, 0, {"", "xbox", "playstation", "nintendo"}},
        {"screenBrightness", &O::screenBrightness, 0.5, 2},
        {"enableSplitScreen", &O::enableSplitScreen},
        {"enableCrossplay", &O::enableCrossplay},
        {"fullscreen", &O::fullscreen},
        {"borderless", &O::borderless},
        {"vsync", &O::vsync},
        {"renderScale", &O::renderScale, 0.5, 1},
        {"renderHalfRes", &O::renderHalfRes},
        {"photosensitive", &O::photosensitive},
        {"visibleMonsters", &O::visibleMonsters},
        {"disableCritters", &O::disableCritters},
        {"disableVignette", &O::disableVignette},
        {"disableWorldBackgrounds", &O::disableWorldBackgrounds},
        {"masterVolume", &O::masterVolume, 0, LARGEST_VOLUME},
        {"musicVolume", &O::musicVolume, 0, LARGEST_VOLUME},
        {"ambienceVolume", &O::ambienceVolume, 0, LARGEST_VOLUME},
        {"soundVolume", &O::soundVolume, 0, LARGEST_VOLUME},
        {"cyclesWithoutMusic", &O::cyclesWithoutMusic, 0, 10},
        {"adaptiveOst", &O::adaptiveOst},
        {"fixedOstTracks", &O::fixedOstTracks, 0, 0, {"tarrow1", "tarrow2", "tarrow3", "tarrow4"}},
        {"vibrationStrength", &O::vibrationStrength, 0, 2},
        {"shakeIntensity", &O::shakeIntensity, 0, 2},
        {"shakeDrill", &O::shakeDrill},
        {"enableSeasonalContent", &O::enableSeasonalContent},
        {"allowOnlineMultiplayer", &O::allowOnlineMultiplayer},
        {"allowCrashReports", &O::allowCrashReports},
        {"onlineMultiplayerDecided", &O::onlineMultiplayerDecided},
        {"useMouseKolvGameplay", &O::useMouseKolvGameplay},
        {"useMouseMenus", &O::useMouseMenus},
        {"swordSliceWithMouse", &O::swordSliceWithMouse},
        {"pauseWhenOutOfFocus", &O::pauseWhenOutOfFocus},
        {"useSystemCursor", &O::useSystemCursor},
        {"showPlayerNames", &O::showPlayerNames},
        {"targetfps", &O::targetfps, 30, 1000},
        {"hideActionHints", &O::hideActionHints},
        {"reducedParticles", &O::reducedParticles},
        {"locale", &O::locale},
    };
    return all;
}

// Checks the type and, for texts, the allowed values; a list fits only if each of its entries
// does. The range of numbers isn't checked here, since read clamps them.
bool fits(const Setting& setting, const Value& value) {
    auto knows = [&](const Value& text) {
        return text.isText() && (setting.known.empty() || holds(setting.known, text.text()));
    };
    switch (setting.field.index()) {
    case 0: return value.isBool();
    case 1:
    case 2: return value.isNumber();
    case 3: return knows(value);
    default: return value.isList() && std::ranges::all_of(value.list(), knows);
    }
}

// A missing entry takes the default silently, one of the wrong type with a warning. A number out
// of range is kept but clamped: a masterVolume of 3 becomes 1.25, and a targetfps of 5 becomes 30.
Value read(const Setting& setting, const Dict& data, const Value& standard) {
    const Value* found = data.find(setting.key);
    if (!found) return standard;
    if (!fits(setting, *found)) {
        Logger->warn("a setting has a wrong value, taking its default", "Options.loadOptions", setting.key);
        return standard;
    }
    return found->isNumber() ? Value(clamp(found->real(), setting.least, setting.most)) : *found;
}

// Visits eight combinations, four ids with mouse and gamepad each. The third argument is the key
// in the file, such as "tarrow1.Mouse".
template <class Visit> void eachInputSettings(Visit visit) {
    for (std::string id : {"tarrow1", "tarrow2", "tarrow3", "tarrow4"})
        for (bool mouse : {true, false}) visit(id, mouse, id + (mouse ? ".Mouse" : ".Gamepad"));
}
const Folder& folder() { return Program::current->settings.files.player; }
Window& window() { return Program::current->room<Window>(); }
} // namespace

// ---- the file ----

void OptionsService::onBuilt() {
    localeFonts = add(make<LocaleFontRemap>());
    localeFonts->setName("LocaleFontRemap");
    // Taken while the fields still have their initial values; any later, a loaded setting would
    // pass for a default.
    defaults = storedValues();
}
void OptionsService::init() {
    loadOptions();
    updateFontSizes();
}

void OptionsService::loadOptions() {
    // Stays empty if the file is missing or can't be read, so that each setting below falls back
    // to its default.
    Dict data;
    if (auto text = folder().readText(optionsPath)) {
        TextFault fault;
        Value all = fromJson(*text, &fault);
        if (fault.code || !all.isDict())
            Logger->warn("the settings can't be read, taking the defaults", "Options.loadOptions",
                         fault.message);
        else
            data = all.dict();
    }
    for (auto& setting : settings()) {
        Value standard = defaults.get(setting.key);
        // Without an entry of its own, this follows the choice about online play, which the loop
        // has already read.
        if (setting.key == std::string_view("allowCrashReports")) standard = allowOnlineMultiplayer;
        if (setting.key == std::string_view("locale")) standard = systemInfo().language;
        Value value = read(setting, data, standard);
        // The variant tells the field's type, and the value is converted to it. read has made sure
        // that a value from the file fits.
        std::visit([&](auto field) { this->*field = value.as<std::decay_t<decltype(this->*field)>>(); },
                   setting.field);
    }
    // A fixed language wins over both the file and the system.
    if (!fixedLocale.empty()) locale = fixedLocale;
    eachInputSettings([&](const std::string& id, bool mouse, const std::string& key) {
        tarrowInputSettings[key] = std::make_shared<TarrowInputSettings>(
            TarrowInputSettings::fromDict(data.get(key).dict(), mouse, id));
    });

    Logger->info("setting target fps to " + std::to_string(targetfps));
    window().setFrameCap(targetfps);
    // Runs after reading, so that the build's rules override the file, and before the settings are
    // applied below.
    applyBuildCustomization();
    GameWorld->updateSeasonalEvents();
    updateDeadzone();
    updateGraphicSettings();
    updateAudioBusses();
    loadKeyBindings();
    startLanguage();
}

// Overwrites the fields themselves, so a later save stores these values too. If several layouts
// are forced, the last one checked wins.
void OptionsService::applyBuildCustomization() {
    auto has = [](std::string_view tag) { return bool(BuildCustomization->hasFeature(tag)); };
    if (has("disable_pc_options")) {
        singleplayerUseGamepad = true;
        useMouseKolvGameplay = useMouseTarrowGameplay = useMouseMenus = false;
    }
    if (has("disable_allow_online_option")) onlineMultiplayerDecided = true;
    if (has("force_xbox_controller_layout")) forcedGamepadType = "xbox";
    if (has("force_ps_controller_layout")) forcedGamepadType = "playstation";
    if (has("force_switch_controller_layout")) forcedGamepadType = "nintendo";
}

// Applies the present fields and tells the listeners before writing the file. The event for
// Backend carries what was written, or nothing if writing failed.
void OptionsService::saveOptions(const std::vector<std::string>& keysToRemove) {
    updateAudioBusses();
    updateGraphicSettings();
    updateDeadzone();
    tree().each<KeybindingListener>("keybindingListeners",
                                    [](auto& listener) { listener.onKeyBindingChanged(); });
    for (Tarrow* tarrow : Tarrows->getAll()) {
        tarrow->onShowTarrowAimIndicatorChanged();
        tarrow->updateShowPlayerName();
    }
    Data->localEvent("options.changed");
    Backend->event("options_changed", saveOptionsToDisk(keysToRemove));
}

// Serves two ends: onBuilt keeps the result as the defaults, and saveOptionsToDisk starts from it.
Dict OptionsService::storedValues() const {
    Dict data;
    for (auto& setting : settings())
        std::visit([&](auto field) { data[setting.key] = Value(this->*field); }, setting.field);
    return data;
}
Dict OptionsService::saveOptionsToDisk(const std::vector<std::string>& keysToRemove) {
    Dict data = storedValues();
    // The cap that the window really uses is saved, not the field targetfps.
    data["targetfps"] = window().frameCap();
    // A language that is still waiting for its delayed start counts as chosen. Otherwise, saving
    // in the first second would store the old one.
    data["locale"] = comingLocale.empty() ? translations().language() : comingLocale;
    eachInputSettings([&](const std::string& id, bool mouse, const std::string& key) {
        auto& known = tarrowInputSettings[key];
        // Where no input settings exist yet, the standard ones are written.
        data[key] = known ? known->toDict() : TarrowInputSettings::standard(id, mouse).toDict();
    });
    // Only the file loses these entries; the fields keep their values until the next load, which
    // then takes the defaults.
    for (auto& key : keysToRemove) data.erase(key);
    if (auto fault = folder().writeText(optionsPath, toJson(data))) {
        Logger->error("the settings can't be written", "Options.saveOptionsToDisk", fault.message());
        return {};
    }
    return data;
}

bool OptionsService::hasOptionsSave() const { return folder().readText(optionsPath).has_value(); }
void OptionsService::deleteOptions() {
    // Without a file there is nothing to do, and no error is logged.
    if (!folder().exists(optionsPath)) return;
    if (auto fault = folder().remove(optionsPath))
        Logger->error("the settings can't be deleted", "Options.deleteOptions", fault.message());
}

void OptionsService::resetInputSettings() {
    eachInputSettings([&](const std::string& id, bool mouse, const std::string&) {
        setInputSettings(id, mouse, TarrowInputSettings::standard(id, mouse));
    });
}

// ---- applying the settings ----

double OptionsService::decibelsOf(double volume) { return volume == 0 ? -90 : 24 * volume - 24; }
// Volume 1 gives 0 decibels and 0.5 gives -12. Volume 0 is a case of its own with -90, because the
// formula would stop at -24. The buses for sounds and the interface share one setting.
void OptionsService::updateAudioBusses() {
    auto set = [](std::string_view bus, double volume) { Audio->setBusVolume(bus, decibelsOf(volume)); };
    set("Master", masterVolume);
    set("Sounds", soundVolume);
    set("UI", soundVolume);
    set("Music", musicVolume);
    set("Ambience", ambienceVolume);
}

void OptionsService::updateGraphicSettings() {
    // Indexed by the window's mode, so the order must be that of Window::Mode.
    constexpr const char* MODES[] = {"windowed", "maximised", "full screen", "exclusive full screen"};
    updateWindowMode();
    updateVsync();
    Vec2i size = window().size();
    Logger->info(formatted("Update Graphics Settings: %s, borderless %s, vsync %s, %s x %s",
                           MODES[int(window().mode())], window().isBorderless(), window().hasVsync(), size.x,
                           size.y));
}
// Changes mode and border only where they differ from the window's present state; force sets the
// mode again regardless.
void OptionsService::updateWindowMode(bool force) {
    constexpr double LARGEST_WINDOW_SHARE = 0.95; // greatest height of a window, as a share of the screen
    using enum Window::Mode;
    Vec2i size = window().outerSize(), screen = window().screenSize();
    // On a screen 1080 high the limit is 1026, so a window with an outer height of 1040 is
    // maximised. Full screen takes precedence over this.
    bool large = size.x > screen.x || size.y > LARGEST_WINDOW_SHARE * screen.y;
    auto mode = fullscreen ? ExclusiveFullScreen : large ? Maximised : Windowed;
    if (force || mode != window().mode()) window().setMode(mode);
    if (borderless != window().isBorderless()) window().setBorderless(borderless);
}
void OptionsService::updateVsync() { window().setVsync(vsync); }
void OptionsService::updateDeadzone() {
    for (auto action : {"ui_left", "ui_right", "ui_up", "ui_down"})
        input().setDeadZone(action, MENU_DEAD_ZONE);
}

// ---- languages ----

// Applies the stored language shortly after the start, once the first screen is complete.
void OptionsService::startLanguage() {
    constexpr double LANGUAGE_DELAY_SECONDS = 1;
    std::string present = translations().language(), chosen = translations().nearest(locale);
    // Set at once, although the change itself waits, so that a save in between keeps the choice.
    comingLocale = chosen;
    if (chosen == present) {
        // The language is already right, but the fonts that suit it must still be put in.
        localeFonts->remapFontsToLanguage(chosen);
        return Logger->info("leaving locale at " + chosen);
    }
    Logger->info("current locale is " + present + ", changing to " + chosen);
    after(LANGUAGE_DELAY_SECONDS, [this, chosen] {
        // If the player picks another language during the wait, transitionToLocale changes
        // comingLocale and this delayed change is dropped.
        if (comingLocale == chosen) transitionToLocale(chosen);
    });
}

// Fonts and translations are switched before the listeners are called, so that these already find
// the new language. Player names, palette and font sizes follow.
void OptionsService::transitionToLocale(const std::string& chosen) {
    locale = comingLocale = chosen;
    localeFonts->remapFontsToLanguage(chosen);
    translations().setLanguage(chosen);
    tree().each<LocaleListener>("locale", [](auto& listener) { listener.onLocaleChanged(); });
    for (Tarrow* tarrow : Tarrows->getAll()) tarrow->updatePlayerName(tarrow->playerName);
    Style->applyPaletteToFontSettings();
    updateFontSizes();
}

// Other devices keep the sizes from the font settings. On a handheld, the normal and number fonts
// are set to 28 and the small ones to 24, at the start and after each change of language.
void OptionsService::updateFontSizes() {
    if (!Platform->runningOnHandheldDevice()) return;
    for (std::string name : {"NormalFontSettings", "NormalFontSettingsHighlighted", "NumbersFontSettings",
                             "NumbersFontSettingsHighlighted", "NumbersMonospaceFontSettings"})
        FontSettings::load("gui/fontsettings/" + name)->setSize(28);
    for (auto name : {"SmallFontSettings", "SmallFontSettingsAsOverlay"})
        FontSettings::load("gui/fontsettings/" + std::string(name))->setSize(24);
}
