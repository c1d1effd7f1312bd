/*
 * Turns a key into the name shown to the player. The English name from input() is looked up in a
 * table of translated texts; keypad keys get a common pattern, and any other name is returned as
 * it is.
 */
#include "systems/options/KeyNames.h"
#include "engine/core/Text.h"
#include "engine/input/Input.h"
#include "engine/ui/Translations.h"

// The system knows only English names. Letters, digits and signs need no translation.
std::string nameOfKey(Key key) {
    // Whole names are compared, so "Left" doesn't catch "Left Shift". The arrow keys share their
    // texts with the actions for the directions.
    static constexpr std::pair<std::string_view, const char*> TEXTS[] = {
        {"Space", "options.keybindings.key.space"},
        {"Return", "options.keybindings.key.return"},
        {"Backspace", "options.keybindings.key.backspace"},
        {"Escape", "options.keybindings.key.escape"},
        {"Delete", "options.keybindings.key.delete"},
        {"Insert", "options.keybindings.key.insert"},
        {"Home", "options.keybindings.key.home"},
        {"End", "options.keybindings.key.end"},
        {"PageUp", "options.keybindings.key.pageup"},
        {"PageDown", "options.keybindings.key.pagedown"},
        {"CapsLock", "options.keybindings.key.capslock"},
        {"Left Shift", "options.keybindings.key.leftshift"},
        {"Right Shift", "options.keybindings.key.rightshift"},
        {"Left Ctrl", "options.keybindings.key.leftctrl"},
        {"Right Ctrl", "options.keybindings.key.rightctrl"},
        {"Left Alt", "options.keybindings.key.leftalt"},
        {"Right Alt", "options.keybindings.key.rightalt"},
        {"Up", "options.keybindings.action.general.up"},
        {"Down", "options.keybindings.action.general.down"},
        {"Left", "options.keybindings.action.general.left"},
        {"Right", "options.keybindings.action.general.right"},
    };
    constexpr std::string_view KEYPAD = "Keypad ";
    std::string name = input().keyName(key);
    for (auto [english, text] : TEXTS)
        if (english == name) return translated(text);
    // "Keypad 7" is cut after the 7 characters of the prefix, and the remaining "7" is put into
    // the translated pattern. That remainder itself stays untranslated.
    return name.starts_with(KEYPAD)
               ? filled(translated("options.keybindings.key.keypad"), {{"key", name.substr(KEYPAD.size())}})
               : name;
}
