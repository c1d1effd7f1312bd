/*
 * Shows the mods and profiles and passes each choice on to `mods`, which saves it at once, while
 * the running game stays as it is. What was on when the popup opened is remembered, and the close
 * button becomes a restart button while the current profile differs from that. Choosing, adding or
 * erasing a profile builds both lists anew; a mod's switch only updates the buttons. The buttons
 * have to be found in onBuilt before onReady uses them.
 */
#include "systems/modding/ModdingPopup.h"
#include "engine/core/Text.h"
#include "engine/io/System.h"
#include "engine/scene/Scene.h"
#include "engine/ui/Toggle.h"
#include "engine/ui/Translations.h"
#include "gui/buttons/Press.h"
#include "systems/audio/Audio.h"
#include "systems/input/InputSystem.h"
#include "systems/modding/ModEntry.h"
#include "systems/platform/Platform.h"
#include "systems/style/Style.h"
#include <algorithm>

REGISTER(ModdingPopup, c) { c.field("workshopPage", &ModdingPopup::workshopPage); }

namespace {
constexpr int MOST_PROFILES = 10;
// The name in "author-name". In "author-name-more" it is the middle part.
std::string_view nameIn(std::string_view id) {
    size_t dash = id.find('-');
    if (dash == id.npos) return id;
    id.remove_prefix(dash + 1);
    return id.substr(0, id.find('-'));
}
} // namespace

// Leaves out the author, so "zed-apple" comes before "amy-pear". An id without a dash is compared
// whole.
bool ModdingPopup::sortModIdByName(std::string_view id, std::string_view other) {
    return nameIn(id) < nameIn(other);
}

// The keys are remembered so that updateButtons can forbid closing by key.
PopupInput* ModdingPopup::makeKeys(int) {
    keys = make<PopupInput>();
    return keys;
}
void ModdingPopup::onBuilt() {
    close = descendant<Button>("CancelButton");
    erase = descendant<Button>("EraseProfileButton");
    onPress(this, "NewProfileButton", [this] { createProfile(); });
    onPress(this, "EraseProfileButton", [this] {
        mods.erase(mods.current().name);
        refresh();
    });
    onPress(this, "WorkshopButton", [this] {
        if (workshopPage.empty())
            showInFolder(Program::current->settings.files.player.fullPath(Mods::FOLDER));
        else
            Platform->openWebPage(workshopPage);
    });
    onPress(this, "CancelButton", [this] {
        // The same button closes and restarts. The exit code tells the two apart for whoever
        // started the program.
        if (shouldRestart()) Program::current->quit(Mods::RESTART_EXIT_CODE);
    });
}
void ModdingPopup::onReady() {
    // A copy, as the switches change the profile itself.
    initialModList = mods.current().mods;
    // The next popup gets these mods as known ones, and reads only those again that have changed.
    Program::current->room<KnownMods>().all = mods.all;
    if (!workshopPage.empty()) descendant<Button>("WorkshopButton")->setText("modding.workshop");
    refresh();
    InputSystem->grabFocus(close);
}

// The order counts: leadToMods needs the switches that listMods has just made.
void ModdingPopup::refresh() {
    listProfiles();
    listMods();
    updateButtons();
    leadToMods();
    Style->init(this);
}

// Links the buttons above and below with the mods' switches, which the focus wouldn't find at the side.
void ModdingPopup::leadToMods() {
    std::vector<Control*> switches;
    for (auto& entry : descendant("Mods")->children())
        if (auto toggle = entry->descendant<Control>("Toggle"); !entry->isDying() && toggle->isVisible())
            switches.push_back(toggle);
    // Without switches both are nullptr, which also clears links to switches that are gone.
    Control *first = switches.empty() ? nullptr : switches.front(), *last = first ? switches.back() : nullptr;
    for (auto name : {"NewProfileButton", "EraseProfileButton"}) descendant<Control>(name)->focusDown = first;
    for (auto& profile : descendant("Profiles")->children()) as<Control>(profile.get())->focusDown = first;
    for (auto name : {"WorkshopButton", "CancelButton"}) descendant<Control>(name)->focusUp = last;
    if (last) last->focusDown = close;
}

void ModdingPopup::listProfiles() {
    auto row = descendant("Profiles");
    for (auto& child : row->children()) child->free();
    std::vector<std::string> names;
    for (auto& profile : mods.profiles) names.push_back(profile.name);
    // Puts the default profile first and the others by number, so that "10" follows "9" rather
    // than "1". Names that aren't numbers count as 0.
    auto place = [](const std::string& name) {
        return name == Mods::DEFAULT ? -1 : wholeOf(name).value_or(0);
    };
    std::ranges::stable_sort(names, {}, place);
    for (auto& name : names) {
        bool isCurrent = name == mods.current().name;
        auto button = row->add(make<Toggle>());
        // A profile's name isn't a key for translation. The addition for the current one is
        // translated below.
        button->setTranslates(false);
        button->setText(isCurrent ? name + " " + translated("modding.currentprofile") : name);
        button->setOnSilently(isCurrent);
        button->pressed.connect(this, [this, name] {
            Audio->sound("gui_select");
            later([this, name] { // later, as `refresh` deletes the button that was pressed
                mods.choose(name);
                refresh();
                InputSystem->grabFocus(close);
            });
        });
    }
}

void ModdingPopup::listMods() {
    auto list = descendant("Mods");
    for (auto& child : list->children()) child->free();
    std::vector<const Mod*> shown;
    for (auto& mod : mods.all) shown.push_back(&mod);
    // Mods with equal names stay in the order in which they were found.
    std::ranges::stable_sort(shown, &ModdingPopup::sortModIdByName, &Mod::id);
    for (auto mod : shown) {
        auto entry = makeScene<ModEntry>("systems/modding/mod_entry");
        // Mods::choose has given each mod an entry in the current profile, so this finds one.
        entry->setup(*mod, mods.current().mods[mod->id]);
        // Takes a copy of the id and doesn't call `refresh`, which would delete the row whose
        // switch is just reporting.
        entry->connectToggle([this, id = mod->id](bool on) {
            Audio->sound("gui_select");
            mods.setActive(id, on);
            updateButtons();
        });
        list->add(entry);
    }
    descendant<Control>("NoMods")->setVisible(shown.empty());
}

// Takes the lowest free number: next to "1" and "3", the new profile is "2". If all ten are taken,
// nothing happens.
void ModdingPopup::createProfile() {
    for (int number = 1; number <= MOST_PROFILES; ++number) {
        std::string name = std::to_string(number);
        if (std::ranges::find(mods.profiles, name, &Mods::Profile::name) != mods.profiles.end()) continue;
        mods.create(name);
        return refresh();
    }
}

// Compares states, not clicks: a mod switched on and off again needs no restart. One that wasn't
// in the first list counts as having been off.
bool ModdingPopup::shouldRestart() {
    return std::ranges::any_of(mods.current().mods, [this](auto& entry) {
        auto before = initialModList.find(entry.first);
        return entry.second != (before != initialModList.end() && before->second);
    });
}
// Once a restart is due, the cancel key does nothing: it couldn't say whether to restart.
void ModdingPopup::updateButtons() {
    bool restarts = shouldRestart();
    close->setText(restarts ? "modding.restart" : "modding.close");
    if (keys) keys->canClose = !restarts;
    erase->setDisabled(mods.current().name == Mods::DEFAULT || mods.profiles.size() < 2);
}
