// Reads the game's actions from a file. Keys are named by their place on a US keyboard, buttons and axes of
// pads as SDL calls them.
//   ui_left: { deadZone: 0.5, keys: [A, Left], pad: [dpleft, -leftx], mouse: right }
#include "engine/input/Devices.h"
#include <SDL.h>
#include <algorithm>
#include <yaml-cpp/yaml.h>

namespace {
constexpr auto ACTIONS_FILE = "systems/input/actions.yaml";
constexpr double USUAL_DEAD_ZONE = 0.2;
// The order must follow the numbering of MouseButton, since mouseNamed() adds the index to
// MOUSE_LEFT: "middle" has index 2 and becomes MOUSE_LEFT + 2.
constexpr std::string_view MOUSE_NAMES[] = {"left",       "right",       "middle", "wheel up", "wheel down",
                                            "wheel left", "wheel right", "back",   "forward"};
using Kind = Binding::Kind;

// The binding holds the key's place, so another keyboard layout doesn't move it. An unknown name
// throws, which resetActions() catches and logs.
Binding keyNamed(const std::string& name) {
    auto scancode = SDL_GetScancodeFromName(name.c_str());
    if (scancode == SDL_SCANCODE_UNKNOWN) throw std::runtime_error("no key is called '" + name + "'");
    return {Kind::Physical, int(placeOf(scancode))};
}
Binding padNamed(const std::string& name) {
    // A sign picks one direction of an axis: "-leftx" gives the axis leftx with the sign -1.
    // Without a sign the name is looked up only as a button, so "leftx" alone throws.
    if (name[0] == '+' || name[0] == '-')
        if (int axis = SDL_GameControllerGetAxisFromString(name.c_str() + 1); axis >= 0)
            return {Kind::PadAxis, axis, name[0] == '-' ? -1 : 1};
    int button = SDL_GameControllerGetButtonFromString(name.c_str());
    if (button < 0) throw std::runtime_error("no pad has '" + name + "'");
    return {Kind::PadButton, button};
}
Binding mouseNamed(const std::string& name) {
    auto found = std::ranges::find(MOUSE_NAMES, name);
    if (found == std::end(MOUSE_NAMES)) throw std::runtime_error("no mouse has '" + name + "'");
    return {Kind::MouseButton, int(found - MOUSE_NAMES) + MOUSE_LEFT};
}
} // namespace

void Input::resetActions() {
    auto& program = *Program::current;
    auto text = program.settings.files.game.readText(ACTIONS_FILE);
    if (!text) return program.log.error(std::string(ACTIONS_FILE) + " is missing");
    // Comes after the file was read, so a missing file leaves the earlier actions in place.
    actions.clear();
    // Declared outside the try so that the catch can name the action at fault.
    std::string name;
    try {
        // An exception ends the whole loop: actions read before it stay, the faulty one keeps the
        // bindings it already got, and later ones are absent.
        for (const auto& entry : YAML::Load(*text)) {
            Action& action = actions[name = entry.first.as<std::string>()];
            action.deadZone = entry.second["deadZone"].as<double>(USUAL_DEAD_ZONE);
            for (const auto& key : entry.second["keys"]) action.bindings.push_back(keyNamed(key.Scalar()));
            for (const auto& part : entry.second["pad"]) action.bindings.push_back(padNamed(part.Scalar()));
            for (const auto& one : entry.second["mouse"]) action.bindings.push_back(mouseNamed(one.Scalar()));
        }
    } catch (const std::exception& fault) {
        program.log.error(std::string(ACTIONS_FILE) + ": " + name + ": " + fault.what());
    }
}

std::string Input::keyName(Key key) const { return SDL_GetKeyName(SDL_Keycode(key)); }
