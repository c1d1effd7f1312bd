// Stores the player's own keys and buttons. The file has a section for each group of actions:
//   [ui]
//   ui_cancel=["keyboardphysical:113","gamepadbutton:1","mouse:2"]
#include "engine/core/Text.h"
#include "engine/input/Input.h"
#include "engine/io/Json.h"
#include "engine/scene/Scene.h"
#include "systems/build-customization/BuildCustomization.h"
#include "systems/data/Data.h"
#include "systems/data/Kinds.h"
#include "systems/logger/Logger.h"
#include "systems/options/Options.h"
#include <algorithm>
#include <limits>

namespace {
using InputGroup = OptionsService::InputGroup;
// The first text of each pair is the action's name in the input and in the file, the second the
// key of its title. Changing a first text cuts the action off from what players have saved;
// remapInputEvent() can move such an entry.
const InputGroup MENUS{"ui",
                       "options.keybindings.action.general",
                       {{"ui_select", "options.keybindings.action.general.use"},
                        {"ui_cancel", "options.keybindings.action.general.back"},
                        {"ui_up", "options.keybindings.action.general.up"},
                        {"ui_left", "options.keybindings.action.general.left"},
                        {"ui_down", "options.keybindings.action.general.down"},
                        {"ui_right", "options.keybindings.action.general.right"},
                        {"pause", "options.keybindings.action.general.pause"}}};
const InputGroup EVERY_TARROW{"tarrow",
                              "options.keybindings.action.tarrow",
                              {{"tarrow_gadget1", "options.keybindings.action.tarrow.gadget1"},
                               {"tarrow_gadget2", "options.keybindings.action.tarrow.gadget2"}}};
const InputGroup EVERY_KOLV{"kolv",
                            "options.keybindings.action.kolv",
                            {{"kolv_ability1", "options.keybindings.action.kolv.battleability1"},
                             {"kolv_ability2", "options.keybindings.action.kolv.battleability2"},
                             {"kolv_upgrades", "options.keybindings.action.kolv.upgrade"},
                             {"kolv_battle", "options.keybindings.action.kolv.battle"}}};

// Adds the actions of single Kolvs or Tarrows, which are in their records: `fire` of "kolv1" is "kolv1_fire".
void addKinds(std::vector<InputGroup>& groups, const std::vector<std::string>& ids) {
    for (auto& id : ids) {
        Value keys = traitOf(id, "keys");
        // Without a "keys" trait there is no group at all, rather than an empty one.
        if (keys.isNone()) continue;
        auto& group = groups.emplace_back(InputGroup{id, "upgrades." + id + ".title", {}});
        for (auto& [key, title] : keys.dict())
            group.actions.emplace_back(id + "_" + key.text(), title.text());
    }
}

constexpr auto KEY_BINDINGS = "keybindings_4.cfg";
using Kind = Binding::Kind;

// Lists instead of maps keep the order of the file, so remapInputEvent() can write it back without
// shuffling it.
struct Section {
    std::string name;
    std::vector<std::pair<std::string, Value>> entries;
};
using Sections = std::vector<Section>;

const Folder& folder() { return Program::current->settings.files.player; }
// If true, bindings aren't saved, and loading just restores the defaults.
bool isFixed() { return bool(BuildCustomization->hasFeature("disable_input_rebinding")); }

// Reads the player's file. None if it is missing or one of its lines is damaged.
std::optional<Sections> readFile() {
    auto text = folder().readText(KEY_BINDINGS);
    if (!text) return {};
    Sections sections;
    for (auto& raw : split(*text, "\n", false)) {
        std::string line = trimmed(raw);
        if (line.empty() || line[0] == ';') continue;
        if (line.front() == '[' && line.back() == ']') {
            sections.push_back({line.substr(1, line.size() - 2), {}});
            continue;
        }
        size_t equals = line.find('=');
        // An entry before the first section has no place to go, so it counts as damage, like a
        // line without "=".
        if (equals == std::string::npos || sections.empty()) return {};
        TextFault fault;
        Value value = fromJson(line.substr(equals + 1), &fault);
        // One bad value discards the whole file, not just its line. The callers then leave
        // bindings or file as they are.
        if (fault.code || !value.isList()) return {};
        sections.back().entries.emplace_back(trimmed(line.substr(0, equals)), value);
    }
    return sections;
}
void writeFile(const Sections& sections) {
    std::string text;
    for (auto& section : sections) {
        // Puts an empty line between two sections but none at the top of the file.
        text += (text.empty() ? "[" : "\n[") + section.name + "]\n\n";
        for (auto& [action, inputs] : section.entries) text += action + "=" + toJson(inputs) + "\n";
    }
    if (auto fault = folder().writeText(KEY_BINDINGS, text))
        Logger->error("the key bindings can't be written", "Options.saveKeybindings", fault.message());
}

// The counterpart of readBinding(), so change both together. Just an axis needs a third part for
// its direction: axis 0 to the negative side is "gamepadaxis:0:-1".
std::string configOf(const Binding& binding) {
    std::string code = std::to_string(binding.code);
    switch (binding.kind) {
    case Kind::Physical: return "keyboardphysical:" + code;
    case Kind::Key: return "keyboard:" + code;
    case Kind::PadButton: return "gamepadbutton:" + code;
    case Kind::PadAxis: return "gamepadaxis:" + code + ":" + std::to_string(binding.sign);
    case Kind::MouseButton: return "mouse:" + code;
    }
    return "";
}

std::optional<Binding> readBinding(const std::string& config) {
    static const std::map<std::string, Kind, std::less<>> KINDS{
        {"keyboardphysical", Kind::Physical}, {"keyboard", Kind::Key},
        {"gamepadbutton", Kind::PadButton},   {"gamepad", Kind::PadButton}, // the name in older files
        {"gamepadaxis", Kind::PadAxis},       {"mouse", Kind::MouseButton}};
    auto parts = split(config, ":");
    auto kind = KINDS.find(parts[0]);
    if (kind == KINDS.end() || parts.size() < 2) return {};
    auto code = wholeOf(parts[1]);
    // The code is cast to int below, so larger numbers are refused here instead of being cut to a
    // wrong key.
    if (!code || *code < 0 || *code > std::numeric_limits<int>::max()) return {};
    // Just an axis has a direction. "gamepadaxis:1:-1" gives -1; "gamepadaxis:1", without a third
    // part, gives 1.
    int sign = kind->second != Kind::PadAxis ? 0 : parts.size() > 2 && parts[2].starts_with('-') ? -1 : 1;
    return Binding{kind->second, int(*code), sign};
}

// The left stick always works in menus, whatever the player has bound.
std::optional<Binding> stickOf(std::string_view action) {
    if (action == "ui_left") return Binding{Kind::PadAxis, AXIS_LEFT_X, -1};
    if (action == "ui_right") return Binding{Kind::PadAxis, AXIS_LEFT_X, 1};
    if (action == "ui_up") return Binding{Kind::PadAxis, AXIS_LEFT_Y, -1};
    if (action == "ui_down") return Binding{Kind::PadAxis, AXIS_LEFT_Y, 1};
    return {};
}
} // namespace

// This order is also that of the sections in the saved file: the shared actions of a kind come
// before those of its single members.
std::vector<InputGroup> OptionsService::inputGroups() {
    std::vector<InputGroup> groups{MENUS, EVERY_TARROW};
    addKinds(groups, Data->loadoutTarrows);
    groups.push_back(EVERY_KOLV);
    addKinds(groups, Data->loadoutKolvs);
    return groups;
}

std::optional<Binding> OptionsService::bindingOf(const InputEvent& event) {
    using Event = InputEvent::Kind;
    switch (event.kind) {
    case Event::Key:
        // The physical place of a key is preferred, so a binding stays at the same spot on another
        // keyboard layout. The key's meaning serves only if the place is unknown.
        return event.physical == Key::None ? Binding{Kind::Key, int(event.key)}
                                           : Binding{Kind::Physical, int(event.physical)};
    case Event::MouseButton: return Binding{Kind::MouseButton, event.button};
    case Event::PadButton: return Binding{Kind::PadButton, event.button};
    // Only the direction is kept, not how far the stick is pushed: -0.7 and -0.2 both give -1.
    case Event::PadAxis: return Binding{Kind::PadAxis, event.axis, event.value < 0 ? -1 : 1};
    default: return {};
    }
}

void OptionsService::saveKeybindings() {
    if (isFixed()) return;
    // The file is built anew from the input's present bindings. Entries of the old file that
    // belong to no group are therefore dropped.
    Sections sections;
    for (auto& group : inputGroups()) {
        auto& section = sections.emplace_back(Section{group.name, {}});
        for (auto& [action, title] : group.actions) {
            auto bindings = input().bindings(action);
            auto stick = stickOf(action);
            // The stick is added to this copy, not to the input itself, so it takes effect when
            // the file is loaded. The search avoids a second entry if it is bound already.
            if (stick && std::ranges::find(bindings, *stick) == bindings.end()) bindings.push_back(*stick);
            List inputs;
            for (auto& binding : bindings) inputs.push(configOf(binding));
            // Buttons react to ui_accept, which always has the keys of ui_select.
            if (action == "ui_select") section.entries.emplace_back("ui_accept", inputs);
            section.entries.emplace_back(action, inputs);
        }
    }
    writeFile(sections);
}

void OptionsService::loadKeyBindings(const std::vector<std::string>& ignoredEvents) {
    if (isFixed()) return input().resetActions();
    // A missing or damaged file counts as empty, so the present bindings stay untouched.
    for (auto& section : readFile().value_or(Sections())) {
        for (auto& [action, inputs] : section.entries) {
            // An ignored action keeps the bindings that it has now; setInputEventFromDefault()
            // relies on this.
            if (std::ranges::find(ignoredEvents, action) != ignoredEvents.end()) {
                Logger->info("ignoring " + action);
                continue;
            }
            if (!input().hasAction(action)) continue;
            // Clearing first makes the file replace the bindings instead of adding to them. An
            // empty list thus leaves the action without any input.
            input().clearBindings(action);
            for (auto& config : inputs.list())
                if (auto binding = readBinding(config.text())) input().bind(action, *binding);
        }
    }
}

void OptionsService::resetKeyBindingsToDefault() {
    Logger->info("resetting key bindings to default.");
    // Must come before saving, since saveKeybindings() writes whatever the input holds at that
    // moment.
    input().resetActions();
    saveKeybindings();
}

// Renames an action in the saved file and leaves the input alone, so call it before
// loadKeyBindings() if that is to find the new name. All sections are searched, but an entry stays
// in its own.
void OptionsService::remapInputEvent(const std::string& from, const std::string& to) {
    Logger->info("remapping input action '" + from + "' to " + to);
    auto sections = readFile();
    if (!sections) return;
    bool moved = false;
    for (auto& section : *sections) {
        auto named = [&](auto& name) {
            return std::ranges::find(section.entries, name, &std::pair<std::string, Value>::first);
        };
        auto old = named(from);
        // With equal names the entry would be found as its own target and then erased.
        if (old == section.entries.end() || from == to) continue;
        Value inputs = old->second;
        if (auto present = named(to); present != section.entries.end()) {
            // The moved inputs win over those already saved under the new name. The erasure comes
            // last, as it makes the iterators into the list invalid.
            present->second = inputs;
            section.entries.erase(old);
        } else
            old->first = to;
        moved = true;
    }
    // If nothing was renamed, the file isn't touched, so repeated calls do no more than read it.
    if (moved) writeFile(*sections);
}

void OptionsService::setInputEventFromDefault(const std::vector<std::string>& events) {
    Logger->info("setting input action '" + joined(events, ", ") + "' to default bindings.");
    // The order matters. All actions go back to their defaults, then the file restores all but the
    // named ones. Saving puts this mix into the file, and the last load also brings in what saving
    // adds, such as the stick for menus.
    input().resetActions();
    loadKeyBindings(events);
    saveKeybindings();
    loadKeyBindings();
}

bool OptionsService::isPlayable(const std::string& id) {
    // Ids that don't start with "tarrow" are looked up among the Kolvs. An id is playable if its
    // scene exists.
    std::string folder = id.starts_with("tarrow") ? "content/tarrow/" : "content/kolv/";
    return sceneExists(folder + id + "/" + upperCamel(id));
}
void OptionsService::includeInputGroup(const std::string& groupId) {
    std::erase(excludedInputGroups, groupId);
}
void OptionsService::excludeInputGroup(const std::string& groupId) {
    // Taking the id out first keeps it from standing in the list twice when a group is excluded
    // again.
    includeInputGroup(groupId);
    excludedInputGroups.push_back(groupId);
}
