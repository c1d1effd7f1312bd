/*
 * Keeps the player's pending choices in the controls themselves and moves them to and from the
 * options through the table BOUND. onReady fills the controls from Options; from then on a change
 * to a bound control refreshes the labels and goes through preview, which lets the player hear and
 * see it before it is stored. apply copies the controls back into Options, saves and closes.
 * Closing also stops the key handler made in makeKeys, which calls restore, and that takes
 * previews back unless apply has run. Panels opened from here hide this one and bring it back,
 * with its pending values, when they end.
 */
#include "systems/options/OptionsPanel.h"
#include "engine/audio/SoundPlayer.h"
#include "engine/core/Text.h"
#include "engine/input/Input.h"
#include "engine/scene/Scene.h"
#include "engine/scene/Tween.h"
#include "engine/ui/ColourRect.h"
#include "engine/ui/Slider.h"
#include "engine/ui/Toggle.h"
#include "engine/ui/Translations.h"
#include "game/GameWorld.h"
#include "game/SaveGame.h"
#include "game/Tarrows.h"
#include "gui/buttons/Press.h"
#include "systems/achievements/Achievements.h"
#include "systems/audio/Audio.h"
#include "systems/build-customization/BuildCustomization.h"
#include "systems/data/Data.h"
#include "systems/input/InputSystem.h"
#include "systems/options/KeyBindingsPanel.h"
#include "systems/options/LanguageSelectPanel.h"
#include "systems/options/OptionRow.h"
#include "systems/options/SoundtrackPanel.h"
#include "systems/options/TarrowInputPanel.h"
#include "systems/platform/Platform.h"
#include "systems/style/Style.h"
#include "systems/telemetry/Backend.h"
#include <variant>

REGISTER(OptionsPanel, c) {}

namespace {
using O = OptionsService;

// A control, and the option that has the same value. A slider's value is also shown in a label, multiplied by
// `factor` and in the form `form`: that of "RenderscaleSlider" in "RenderscaleLabel".
struct Bound {
    const char* control;
    // The type of the member also picks the control: bool needs a Toggle, int and double need a
    // Slider. setFromOptions and apply cast by this type without a check, so a row with the wrong
    // pairing fails there.
    std::variant<bool O::*, int O::*, double O::*> setting;
    const char* form = "%.2f";
    double factor = 1;
};
// One row is enough for an option to be filled in, marked as changed and applied. A slider's name
// must end in "Slider", and a label with the matching name must exist, as showValues looks it up
// without a check.
const Bound BOUND[] = {
    {"HideActionHints", &O::hideActionHints},
    {"AutoPauseButton", &O::pauseWhenOutOfFocus},
    {"EnableSeasonalEventButton", &O::enableSeasonalContent},
    {"AllowTelemetryButton", &O::allowOnlineMultiplayer},
    {"ButtonVsync", &O::vsync},
    {"RenderscaleSlider", &O::renderScale, "%.0f%%", 100},
    {"ButtonRenderHalfRes", &O::renderHalfRes},
    {"ButtonReducedParticles", &O::reducedParticles},
    {"BrightnessSlider", &O::screenBrightness},
    {"ButtonVignette", &O::disableVignette},
    {"ButtonBackgrounds", &O::disableWorldBackgrounds},
    {"MasterVolumeSlider", &O::masterVolume, "%.0f", 10},
    {"SoundVolumeSlider", &O::soundVolume, "%.0f", 10},
    {"AmbienceVolumeSlider", &O::ambienceVolume, "%.0f", 10},
    {"MusicVolumeSlider", &O::musicVolume, "%.0f", 10},
    {"MusicFrequencySlider", &O::cyclesWithoutMusic, "%.0f"},
    {"UseMouseMenuCheckbox", &O::useMouseMenus},
    {"UseMouseKolvCheckbox", &O::useMouseKolvGameplay},
    {"UseMouseSwordSliceCheckbox", &O::swordSliceWithMouse},
    {"AutoSwitchGamepadCheckBox", &O::tryAutoSwitchGamepad},
    {"GamepadDeadZoneSlider", &O::gamepadStickDeadZone},
    {"VibrationIntensitySlider", &O::vibrationStrength, "%.0f%%", 100},
    {"ShakeIntensitySlider", &O::shakeIntensity, "%.0f%%", 100},
    {"ShakeDrill", &O::shakeDrill},
    {"ButtonPhotoSensitivity", &O::photosensitive},
    {"ButtonHighlightedMonsters", &O::visibleMonsters},
    {"ButtonDisableCritters", &O::disableCritters},
};

// For preview only, which sets the loudness of a bus straight from the slider while the option
// keeps its old value.
constexpr std::pair<const char*, const char*> BUSES[] = {
    {"Master", "MasterVolumeSlider"},
    {"Sounds", "SoundVolumeSlider"},
    {"UI", "SoundVolumeSlider"}, // for the slider's example sound: the pause menu silences "Sounds"
    {"Ambience", "AmbienceVolumeSlider"},
    {"Music", "MusicVolumeSlider"}};

// The second value is what goes into forcedGamepadType; the empty one leaves the choice to the
// pad.
constexpr std::pair<const char*, const char*> PAD_SIGNS[] = {{"ButtonGamepadIconAuto", ""},
                                                             {"ButtonGamepadIconXbox", "xbox"},
                                                             {"ButtonGamepadIconPlaystation", "playstation"},
                                                             {"ButtonGamepadIconNintendo", "nintendo"}};

// Controls that are hidden in builds with a certain feature, as players can't choose these options there.
struct Missing {
    std::string_view feature;
    // The names lie in an array that lives as long as the object initialised with the braces. That
    // suits a table at namespace level; a list copied out of a temporary Missing would point to
    // nothing.
    std::initializer_list<const char*> controls;
};
const Missing BY_FEATURE[] = {
    {"disable_pc_options",
     {"SystemCursorButton", "AutoSwitchGamepadCheckBox", "AllowTelemetryButton", "ButtonFullscreen",
      "ButtonVsync", "RenderscaleSlider", "ButtonRenderHalfRes", "ButtonReducedParticles",
      "UseMouseMenuCheckbox", "UseMouseKolvCheckbox", "UseMouseSwordSliceCheckbox",
      "OpenMouseTarrowInputSettingsButton"}},
    {"disable_deadzone_option", {"GamepadDeadZoneSlider"}},
    {"force_xbox_controller_layout", {"ButtonGamepadIconAuto"}},
    {"force_ps_controller_layout", {"ButtonGamepadIconAuto"}},
    {"force_switch_controller_layout", {"ButtonGamepadIconAuto"}},
    {"disable_input_rebinding", {"KeybindingsButton"}},
    {"disable_multi", {"ShowTarrowNamesButton"}},
    {"disable_allow_online_option", {"AllowTelemetryButton"}},
};
} // namespace

// ---- its controls ----

void OptionsPanel::onBuilt() {
    // Membership brings the calls of onLocaleChanged, so the texts made in code follow a change of
    // language.
    join("locale");
    stickMark = descendant<ColourRect>("StickMoveRect");
    if (!GameWorld->qaOptions) dropCategory("QA");
    connectTabs();
    hideWhatIsMissing();
    connectControls();
    connectButtons();
    connectTesters();
}

// Hidden controls must stay in the tree: setFromOptions still fills them and apply still reads
// them, so their options keep their values. A control may be listed under several features, as
// "AllowTelemetryButton" is, and one match is enough to hide it.
void OptionsPanel::hideWhatIsMissing() {
    for (auto& [feature, controls] : BY_FEATURE)
        if (BuildCustomization->hasFeature(feature))
            for (auto control : controls) OptionRow::hideWith(descendant<Control>(control));
}

void OptionsPanel::onReady() {
    Style->init(this);
    // Must be read before the first preview, which overwrites this option itself. restore and
    // openOver put this value back.
    storedVignette = Options->disableVignette;
    setFromOptions();
    auto& last = GameWorld->lastViewedOptionsCategory;
    // The remembered category may not exist in this panel, for example "QA" after onBuilt has
    // dropped it; then "Game" is shown.
    showCategory(holds(categories, last) ? last : "Game");
}

void OptionsPanel::setFromOptions() {
    for (auto& bound : BOUND) {
        auto control = descendant<Control>(bound.control);
        std::visit(
            [&]<class T>(T O::* setting) {
                // Decided at compile time for each of the three member types, so the Toggle branch
                // is built for bool alone. The silent setters keep this filling from counting as a
                // change by the player.
                if constexpr (std::is_same_v<T, bool>)
                    as<Toggle>(control)->setOnSilently(Options->*setting);
                else
                    as<Slider>(control)->setValueSilently(Options->*setting);
            },
            bound.setting);
    }
    auto tick = [this](std::string_view name, bool on) { descendant<Toggle>(name)->setOnSilently(on); };
    // Two options become three choices, and fullscreen wins: with fullscreen and borderless both
    // true only "ButtonFullscreen" is ticked. With both false it is "ButtonWindowed".
    tick("ButtonFullscreen", Options->fullscreen);
    tick("ButtonBorderless", !Options->fullscreen && Options->borderless);
    tick("ButtonWindowed", !Options->fullscreen && !Options->borderless);
    for (auto [name, family] : PAD_SIGNS) tick(name, Options->forcedGamepadType == family);
    tick("SystemCursorButton", Options->useSystemCursor);
    tick("ShowTarrowNamesButton", Options->showPlayerNames);
    // The starting point for the first brightness event, which reports the old value along with
    // the new one.
    previewedBrightness = Options->screenBrightness;
    onLocaleChanged();
}

// Also called at the end of setFromOptions, to write the first texts. The numbers are formatted by
// the translations, so they too have to be written again for a new language.
void OptionsPanel::onLocaleChanged() {
    descendant<Button>("LanguageSelectButton")
        ->setText(LanguageSelectPanel::nameOf(translations().language()));
    showValues();
}

// The name is kept in GameWorld, outside this panel, so that the next panel can open at the same
// category.
void OptionsPanel::showCategory(const std::string& category) {
    GameWorld->lastViewedOptionsCategory = category;
    Super::showCategory(category);
}

void OptionsPanel::showValues() {
    for (auto& bound : BOUND)
        if (auto slider = descendant<Slider>(bound.control)) {
            // Cuts off the six letters of "Slider": "MusicVolumeSlider" becomes
            // "MusicVolumeLabel". With a factor of 10 and the form "%.0f", a volume of 0.9 is
            // shown as 9.
            std::string name = bound.control;
            descendant<Label>(name.replace(name.size() - 6, 6, "Label"))
                ->setText(translations().number(bound.form, slider->value() * bound.factor));
        }
    // Slicing with the mouse depends on playing a Kolv with the mouse. The tick is read from the
    // control, not from Options, so this reacts before anything is applied. The parent is faded so
    // that what stands beside the checkbox dims too; the tick itself is kept.
    auto sword = descendant<Toggle>("UseMouseSwordSliceCheckbox");
    sword->setDisabled(!descendant<Toggle>("UseMouseKolvCheckbox")->isOn());
    sword->parent()->as2D()->setOpacity(sword->isDisabled() ? 0.5 : 1);
}

void OptionsPanel::connectControls() {
    // The handlers below hold copies of this lambda, since they run long after this method has
    // returned. It captures nothing but the panel.
    auto changed = [this](const char* sound) {
        Audio->sound(sound);
        hasChanges = true;
        showValues();
        preview();
    };
    for (auto& bound : BOUND) {
        auto control = descendant<Control>(bound.control);
        if (auto slider = as<Slider>(control)) slider->changed.connect(this, [=] { changed("gui_slider"); });
        if (auto toggle = as<Toggle>(control)) toggle->changed.connect(this, [=] { changed("gui_toggle"); });
    }
    // A second handler beside the general one, which sets the bus volumes, so the player hears an
    // example of the new loudness.
    descendant<Slider>("SoundVolumeSlider")->changed.connect(this, [this] {
        descendant<SoundPlayer>("ExampleSound")->play();
    });
    // Uses setValue, not the silent form, so a reset passes through the same handler as a drag and
    // updates label and preview. 1 is the default of both options.
    for (auto name : {"Renderscale", "Brightness"})
        descendant<Button>(std::string(name) + "ResetButton")
            ->pressed.connect(descendant<Slider>(std::string(name) + "Slider"), &Slider::setValue, 1.0);

    // The system cursor and players' names change at once.
    descendant<Toggle>("SystemCursorButton")->changed.connect(this, [](bool on) {
        Audio->sound("gui_toggle");
        Options->useSystemCursor = on;
        InputSystem->useSystemCursor(on);
    });
    descendant<Toggle>("ShowTarrowNamesButton")->changed.connect(this, [](bool on) {
        Audio->sound("gui_toggle");
        Options->showPlayerNames = on;
    });
}

void OptionsPanel::connectButtons() {
    // Both the button and `act` are captured by value, because the connection outlives this call.
    // The button is handed on so that an action can disable it or return the focus to it.
    auto on = [this](std::string_view name, auto act) {
        auto button = descendant<Button>(name);
        button->pressed.connect(this, [button, act] {
            Audio->sound("gui_select");
            act(button);
        });
    };
    // The window mode and the pad's signs have no preview; their toggles are first read in apply.
    auto change = [this](Button*) { hasChanges = true; };
    for (auto name : {"ButtonFullscreen", "ButtonBorderless", "ButtonWindowed"}) on(name, change);
    for (auto [name, family] : PAD_SIGNS) on(name, change);
    // The panel's type is deduced from the pointer to its signal, as some panels end with `quit`
    // and others with `close`. `prepare` runs before openOver adds the panel to the tree. The
    // signal then closes the panel's key handler, and that handler's `stopping` frees the panel.
    auto opens = [&]<class Panel>(std::string_view name, Signal<> Panel::* ended, auto prepare) {
        on(name, [=, this](Button* from) {
            auto panel = makeScene<Panel>(std::string("systems/options/") + std::string(Panel::info().name));
            prepare(panel);
            (panel->*ended).connect(openOver(panel, from), &PopupInput::close);
        });
    };
    // The lambda reads deviceId when the button is pressed, by which time makeKeys has set it.
    opens("KeybindingsButton", &KeyBindingsPanel::quit, [this](auto panel) { panel->deviceId = deviceId; });
    opens("LanguageSelectButton", &LanguageSelectPanel::quit, [](auto) {});
    opens("SoundtrackButton", &SoundtrackPanel::close, [](auto) {});
    opens("OpenMouseTarrowInputSettingsButton", &TarrowInputPanel::close,
          [](auto panel) { panel->setFromOptions(true); });
    opens("OpenGamepadTarrowInputSettingsButton", &TarrowInputPanel::close,
          [](auto panel) { panel->setFromOptions(false); });
    on("InputResetButton", [this](Button*) { resetInput(); });
    on("ResetTutorialsButton", [](Button* button) {
        button->setDisabled(true);
        GameWorld->resetTutorials();
    });
    // Connected without `on`, because apply plays a sound of its own.
    descendant<Button>("ButtonApply")->pressed.connect(this, &OptionsPanel::apply);
    descendant<Button>("CancelButton")->pressed.connect(this, [] { Audio->sound("gui_cancel"); });
}

void OptionsPanel::connectTesters() {
    onPress(this, "UnlockEverythingButton", [] { GameWorld->unlockEverything(); });
    onPress(this, "ResetProgressButton", [] {
        SaveGame->deleteAllMetaState();
        SaveGame->loadRollingMetaState();
    });
    // Deleting the file doesn't change the values in memory. Both flags are cleared too, or the
    // next save would write the old answer back.
    onPress(this, "ResetConsentButton", [] {
        Options->deleteOptions();
        Options->allowOnlineMultiplayer = Options->onlineMultiplayerDecided = false;
    });
    onPress(this, "ResetAchievementsButton", [] {
        Achievements->clearCache();
        Platform->resetAllStatsAndAchievements();
    });
    // The list is kept by hand: an achievement that is missing here isn't triggered by this
    // button.
    onPress(this, "UnlockAchievementsButton", [] {
        for (auto id : {"RELICHUNT_RELICTAKEN",
                        "SHIELD_COMPLETE",
                        "WORLD2_UNLOCK",
                        "WORLD3_UNLOCK",
                        "WORLD4_UNLOCK",
                        "WORLD5_UNLOCK",
                        "KOLV2_UNLOCK",
                        "RESOURCES_COBALTSTACK",
                        "VOVIDEDED_TREATS",
                        "RELICHUNT_SPEEDY",
                        "PRESTIGE_MULTIPLIER",
                        "PRESTIGE_WIN",
                        "PRESTIGE_UNLOCK",
                        "PRESTIGE_CHUNK",
                        "KOLV_LOWHEALTH",
                        "TARROW_BOTTOM",
                        "TARROW_TIMELY",
                        "TARROW_MARATHON",
                        "TARROW1_SHOPPINGBAG",
                        "LIFT_JAM",
                        "MINE_ALL",
                        "RELICHUNT_BEATFINALE",
                        "RELICHUNT_MAPLARGE",
                        "RELICHUNT_MAPMEDIUM",
                        "RELICHUNT_MAPSMALL",
                        "REPELLENT_BIGDELAY",
                        "SHIELD_STRONG",
                        "BLASTMINING_USE",
                        "PROBE_USE",
                        "CONDENSER_USE",
                        "CONVERTER_USE",
                        "REPELLENT_COMPLETE",
                        "ORCHARD_COMPLETE",
                        "LIFT_TRANSPORT",
                        "RUN_WINMANY",
                        "RUN_LOSEMANY",
                        "ORCHARD_LONG",
                        "RESOURCES_COBALTRESCUE",
                        "PET_FOUND",
                        "TARROW1_SPEED",
                        "TARROW2_REFLECTIONS",
                        "TARROW2_SPHEREDURATION",
                        "TARROW2_UNLOCK",
                        "TARROW2_BIGBUNDLE",
                        "TARROW2_SPLITS",
                        "TARROW2_EXPLODE",
                        "TARROW2_AMMO"})
            Achievements->triggerIfOpen(id);
    });
}

// ---- trying values before they are applied ----

void OptionsPanel::preview() {
    // Goes to the audio system and leaves the volume options alone, so restore can get the old
    // loudness back from Options.
    for (auto [bus, slider] : BUSES)
        Audio->setBusVolume(bus, OptionsService::decibelsOf(descendant<Slider>(slider)->value()));
    double brightness = descendant<Slider>("BrightnessSlider")->value();
    // std::exchange returns the brightness shown so far and stores the new one. Moving from 1 to
    // 1.2 and then to 1.3 sends the pairs 1, 1.2 and 1.2, 1.3.
    Data->localEvent("options.screenbrightnesspreview", std::exchange(previewedBrightness, brightness),
                     brightness);
    // Unlike volume and brightness, this preview changes the option itself, which is why
    // storedVignette exists.
    Options->disableVignette = descendant<Toggle>("ButtonVignette")->isOn();
}

void OptionsPanel::restore() {
    // After apply the options already hold the new values, and storedVignette would overwrite one
    // of them with the old.
    if (applied) return;
    Options->disableVignette = storedVignette;
    Data->localEvent("options.screenbrightnesspreview", previewedBrightness, Options->screenBrightness);
    Options->updateAudioBusses();
}

// Shows whether the player's sticks are inside the dead zone that the slider is set to.
void OptionsPanel::frame(double) {
    // Taken from the slider, so the mark follows a value that isn't applied yet.
    double zone = descendant<Slider>("GamepadDeadZoneSlider")->value();
    bool moved = false;
    // Pad n has device id n + 1, so with deviceId 2 only pad 1 counts; with 0 or -1 any pad does.
    // Each axis is compared alone: at a zone of 0.2, a stick at 0.15 on both axes stays inside,
    // although it is about 0.21 from the centre.
    for (int pad : input().pads())
        for (auto axis : {AXIS_LEFT_X, AXIS_LEFT_Y, AXIS_RIGHT_X, AXIS_RIGHT_Y})
            moved |= (deviceId <= 0 || deviceId == pad + 1) && std::abs(input().axis(pad, axis)) >= zone;
    stickMark->colour = moved ? Style->LIVE : Style->STRUCT_DARK;
}

// ---- opening and applying ----

PopupInput* OptionsPanel::makeKeys(int device) {
    deviceId = device;
    auto keys = make<OptionsInputProcessor>();
    // Closing runs in one direction: the panel's `close` closes the handler, and the handler's
    // `stopping` calls restore. A handler that is stopped in another way therefore takes previews
    // back too.
    close.connect(keys, &PopupInput::close);
    keys->stopping.connect(this, &OptionsPanel::restore);
    return keys;
}

void OptionsPanel::apply() {
    Audio->sound("gui_apply");
    for (auto& bound : BOUND) {
        auto control = descendant<Control>(bound.control);
        std::visit(
            [&]<class T>(T O::* setting) {
                // An int option loses its decimals here: a slider at 2.7 would give 2, although
                // its label rounds to 3. Sliders for int options should move in whole steps.
                if constexpr (std::is_same_v<T, bool>)
                    Options.get()->*setting = as<Toggle>(control)->isOn();
                else
                    Options.get()->*setting = T(as<Slider>(control)->value());
            },
            bound.setting);
    }
    auto isOn = [this](std::string_view name) { return descendant<Toggle>(name)->isOn(); };
    Options->fullscreen = isOn("ButtonFullscreen");
    Options->borderless = isOn("ButtonBorderless");
    // If none of the toggles is on, the option keeps its former value.
    for (auto [name, family] : PAD_SIGNS)
        if (isOn(name)) Options->forcedGamepadType = family;
    // Applying counts as the player's answer about going online, even if that toggle wasn't
    // touched.
    Options->onlineMultiplayerDecided = true;
    // Must come before close, which leads to restore. The calls after it read options, so they
    // follow once all of these are written.
    applied = true;
    Backend->updateEnableTracking();
    GameWorld->updateSeasonalEvents();
    Options->saveOptions();
    Options->tellInputMethod();
    close();
}

void OptionsPanel::resetInput() {
    // The test for a toggle comes first because std::get throws if the variant holds another type;
    // sliders give null here and are skipped.
    for (auto& bound : BOUND)
        if (auto toggle = descendant<Toggle>(bound.control);
            toggle && std::string_view(bound.control).starts_with("UseMouse"))
            toggle->setOnSilently(Options.get()->*std::get<bool O::*>(bound.setting));
    Options->resetInputSettings();
    Options->tellInputMethod();
    // The silent setter calls no handler, so the checkbox for slicing, which depends on another
    // one, has to be updated by hand.
    showValues();
}

// ---- panels over this one ----

// The panel for the soundtrack saves all options, so values that are only tried out are taken back first.
PopupInput* OptionsPanel::openOver(Control* panel, Button* from) {
    // Only the vignette needs this, as the other previews never write to Options.
    Options->disableVignette = storedVignette;
    auto keys = PopupInput::makeFor(panel, deviceId);
    parent()->add(panel);
    hide();
    // The panel may be gone by the time its handler stops, hence the weak pointer. This panel was
    // only hidden, so its controls still hold the pending values, and preview puts them into
    // effect again, the vignette included. The focus returns to the button that opened the panel.
    keys->stopping.connect(this, [this, from, panel = Weak<Control>(panel)] {
        if (panel) panel->free();
        show();
        preview();
        InputSystem->grabFocus(from);
    });
    keys->integrate(parent());
    return keys;
}

void OptionsPanel::highlightTelemetryButton() {
    auto button = descendant<Control>("AllowTelemetryButton");
    Tween& pulse = tween();
    // The tint first rises above white to brighten the button and then returns to white, so that
    // no tint is left at the end.
    for (Colour goal : {Colour(2, 2, 2), Colour::WHITE})
        pulse.to(button, "tint", goal, 0.2).ease(Easing::Quad);
    pulse.loop(6);
}
