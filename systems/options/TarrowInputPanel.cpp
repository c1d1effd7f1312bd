/*
 * Edits the aim settings of the playable Tarrows for one kind of device, mouse or pad. The FIELDS
 * table ties controls to settings, and the same table drives filling, labelling, hiding and
 * reading back. setFromOptions fills the pages from Options and must run before onReady, which
 * picks the first page by the labels it set. Edits live in the controls until apply copies them to
 * Options.
 */
#include "systems/options/TarrowInputPanel.h"
#include "engine/core/Text.h"
#include "engine/ui/Slider.h"
#include "engine/ui/Toggle.h"
#include "engine/ui/Translations.h"
#include "game/Tarrows.h"
#include "systems/audio/Audio.h"
#include "systems/data/Upgrade.h"
#include "systems/options/OptionRow.h"
#include "systems/options/Options.h"
#include "systems/options/TarrowInputSettings.h"
#include "systems/style/Style.h"
#include <variant>

REGISTER(TarrowInputPanel, c) {}

namespace {
using S = TarrowInputSettings;
constexpr auto DEVICETYPE_LABEL_MOUSE = "options.input.controls.mouse",
               DEVICETYPE_LABEL_GAMEPAD = "options.input.gamepad",
               NO_OPTIONS_TEXT = "options.input.controls.nooptions";

// The controls of the pages and the settings that they change. `With`: the device for which a setting is
// shown.
enum class With : uint8_t { Both, Mouse, Gamepad };
// The variant holds a pointer to a member of one of three types. That type decides whether the
// control is a toggle or a slider, and which unit its value has.
struct Field {
    const char* control;
    std::variant<bool S::*, int S::*, double S::*> setting;
    With with = With::Both;
};
// A page may lack some of these controls, so code that looks them up there must expect null. A new
// setting needs a line here and a control of that name on the pages that offer it.
const Field FIELDS[] = {
    {"UseMouse", &S::useMouse, With::Mouse},
    {"UseTwinstick", &S::useTwinstick, With::Gamepad},
    {"ShowAimIndicator", &S::showAimIndicator},
    {"MovementSnapSlider", &S::movementSnap, With::Gamepad},
    {"Aim1SnapSlider", &S::aim1Snap},
    {"Aim2SnapSlider", &S::aim2Snap},
    {"RopeSnapSlider", &S::ropeSnap},
    {"RopeCameraSlider", &S::ropeCameraFollow}, // shown in percent
};

// Copies values from the settings to the controls, or back if `writes`.
void exchange(Control* control, const Field& field, S& settings, bool writes) {
    std::visit(
        [&]<class T>(T S::* setting) {
            T& value = settings.*setting;
            // Shares are shown in percent: 0.7 puts the slider at 70, and 70 is written back as
            // 0.7. Degrees are copied unscaled.
            double scale = std::is_same_v<T, double> ? 100 : 1;
            if constexpr (std::is_same_v<T, bool>) {
                auto toggle = as<Toggle>(control);
                // The casts to void give both branches of the conditional the same type.
                writes ? void(value = toggle->isOn()) : toggle->setOnSilently(value);
            } else {
                auto slider = as<Slider>(control);
                writes ? void(value = T(slider->value() / scale)) : slider->setValueSilently(value * scale);
            }
        },
        field.setting);
}
} // namespace

void TarrowInputPanel::onBuilt() {
    // Loops over a copy, as dropCategory erases from `categories` itself.
    for (auto& category : std::vector(categories))
        if (!OptionsService::isPlayable(idOf(category))) dropCategory(category);
    connectTabs();
    for (auto& category : categories) {
        Node* page = descendant(category + "Category");
        descendant<Button>(category + "Button")->setText("upgrades." + idOf(category) + ".title");
        for (auto& field : FIELDS) {
            auto control = page->descendant<Control>(field.control);
            if (auto slider = as<Slider>(control))
                slider->changed.connect(this, [this] {
                    Audio->sound("gui_slider");
                    hasChanges = true;
                    // The labels don't follow the sliders by themselves, so they are written anew
                    // on each change.
                    showValues();
                });
            if (auto toggle = as<Toggle>(control))
                toggle->changed.connect(this, [this] {
                    Audio->sound("gui_toggle");
                    hasChanges = true;
                });
        }
    }
    descendant<Button>("ButtonApply")->pressed.connect(this, &TarrowInputPanel::apply);
    descendant<Button>("ResetButton")->pressed.connect(this, &TarrowInputPanel::reset);
    descendant<Button>("CancelButton")->pressed.connect(this, [] { Audio->sound("gui_cancel"); });
}
void TarrowInputPanel::onReady() {
    Style->init(this);
    // The label's visibility was set by setFromOptions, and tells here whether a page has anything
    // to change.
    auto isEmpty = [this](auto& category) {
        return descendant(category + "Category")->template descendant<Label>("NoSettingsLabel")->isVisible();
    };
    auto first = std::ranges::find_if_not(categories, isEmpty);
    // A page chosen by makeKeys wins; otherwise the first one with settings is shown, or the first
    // of all if none has any. At least one category must be left, as front() needs an element.
    if (currentCategory.empty()) currentCategory = first == categories.end() ? categories.front() : *first;
    showCategory(currentCategory);
}

// Opens the page of the Tarrow played with this device, if there is one among the categories. It
// must run before onReady, which shows currentCategory.
PopupInput* TarrowInputPanel::makeKeys(int deviceId) {
    auto own = Tarrows->getLocalTarrowByDeviceId(deviceId);
    if (std::string id = own ? upperCamel(own->techId) : ""; holds(categories, id)) currentCategory = id;
    return make<OptionsInputProcessor>();
}

void TarrowInputPanel::setFromOptions(bool isMouseInput) {
    isMouse = isMouseInput;
    const char* kind = isMouse ? DEVICETYPE_LABEL_MOUSE : DEVICETYPE_LABEL_GAMEPAD;
    descendant<Label>("DeviceTypeLabel")->setText(kind);
    for (auto& category : categories) {
        // The records are kept by Tarrow and device, such as "tarrow3.Mouse" for the category
        // "Tarrow3".
        std::string record = idOf(category) + (isMouse ? ".Mouse" : ".Gamepad");
        populate(category, *Options->tarrowInputSettings.at(record));
        Node* page = descendant(category + "Category");
        bool hasOptions = false;
        for (auto& field : FIELDS) {
            auto control = page->descendant<Control>(field.control);
            if (!control) continue;
            // With a mouse, MovementSnapSlider is for Gamepad, so the comparison is false == true
            // and its row is hidden. Rows are hidden here but not shown again, so one panel serves
            // one kind of device.
            bool fits = field.with == With::Both || (field.with == With::Mouse) == isMouse;
            fits ? void(hasOptions = true) : OptionRow::hideWith(control);
        }
        auto none = page->descendant<Label>("NoSettingsLabel");
        none->setVisible(!hasOptions);
        // The text is already translated and has the device filled in, so it must not be looked up
        // as a key.
        none->setTranslates(false);
        none->setText(formatted(translated(NO_OPTIONS_TEXT), lowerCase(translated(kind))));
    }
}

void TarrowInputPanel::populate(const std::string& category, const TarrowInputSettings& settings) {
    // exchange takes a changeable reference because it can also write, hence the copy.
    S shown = settings;
    for (auto& field : FIELDS)
        if (auto control = descendant(category + "Category")->descendant<Control>(field.control))
            exchange(control, field, shown, false);
    // The controls were set silently, so no handler has updated the labels.
    showValues();
}

void TarrowInputPanel::showValues() {
    for (auto& category : categories)
        for (auto& field : FIELDS)
            if (auto slider = descendant(category + "Category")->descendant<Slider>(field.control))
                slider->parent()->descendant<Label>("Value")->setText(
                    formatted("%.0f", slider->value()) +
                    (std::holds_alternative<double S::*>(field.setting) ? "%" : "°"));
}

// Puts the defaults into the controls of the current page alone. Options stays as it is until
// apply.
void TarrowInputPanel::reset() {
    Audio->sound("gui_select");
    hasChanges = true;
    populate(currentCategory, TarrowInputSettings::standard(idOf(currentCategory), isMouse));
}

// Tarrows keep a copy of the settings: `tellInputMethod` lets them read the new ones.
void TarrowInputPanel::apply() {
    for (auto& category : categories) {
        std::string id = idOf(category);
        // Starting from the stored record keeps the values of settings that have no control on
        // this page. Hidden rows are read back too, which works because populate filled them as
        // well.
        S changed = *Options->tarrowInputSettings.at(id + (isMouse ? ".Mouse" : ".Gamepad"));
        for (auto& field : FIELDS)
            if (auto control = descendant(category + "Category")->descendant<Control>(field.control))
                exchange(control, field, changed, true);
        Options->setInputSettings(id, isMouse, changed);
    }
    Audio->sound("gui_apply");
    // Called once after the loop, so that the Tarrows read the settings of every category in their
    // new state.
    Options->tellInputMethod();
    close();
}
