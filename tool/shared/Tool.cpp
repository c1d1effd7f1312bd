/*
 * Puts the controls and the work of a tool's scene into the shared frame, and gives its subclasses
 * buttons, keys, messages and saving. onBuilt() moves the parts, while onReady() styles the whole
 * tree and lets the window close only if mayLoseWork() agrees. save() and mayLoseWork() report
 * through refuse() or finish(), which both use tell(), so a new message replaces the last one.
 */
#include "tool/shared/Tool.h"
#include "engine/input/Input.h"
#include "engine/render/Window.h"
#include "engine/ui/Button.h"
#include "game/SaveGame.h"
#include "gui/panels/SmallControls.h"
#include "systems/audio/Audio.h"
#include "systems/logger/Logger.h"
#include "systems/style/Style.h"

REGISTER(Tool, c) {}

void Tool::onBuilt() {
    for (auto [part, place] :
         {std::pair("Controls", "Interface/Frame/Column/Scroll"), {"Work", "Interface/Frame/Side/Place"}})
        if (auto own = child(part)) own->giveTo(child(place));
    onKey("cheats", [this] {
        Audio->sound("gui_hover");
        auto column = child<Control>("Interface/Frame/Column");
        column->setVisible(!column->isVisible());
    });
}
void Tool::onReady() {
    dress(*this);
    auto& closeAsked = Program::current->room<Window>().closeAsked;
    closeAsked.disconnect(SaveGame.get()); // a tool has no run to save
    closeAsked.connect(this, [this] {
        if (mayLoseWork()) Program::current->quit();
    });
}

void Tool::dress(Node& node) {
    makeSmall(node);
    Style->init(&node);
}

void Tool::press(std::string_view button, std::function<void()> deed) {
    descendant<Button>(button)->pressed.connect(this, std::move(deed));
}
void Tool::onKey(std::string_view action, std::function<void()> deed) {
    // The handler owns a copy of the name, since the text behind the view may be gone when a key
    // arrives.
    input().unhandled.connect(this,
                              [action = std::string(action), deed = std::move(deed)](InputEvent& event) {
                                  if (input().begins(event, action)) deed();
                              });
}

void Tool::tell(const std::string& deed) { descendant<Label>("Deed")->setText(deed); }
void Tool::refuse(const std::string& why) {
    tell(why);
    Audio->sound("gui_err");
    Logger->warn(why, name());
}
void Tool::finish(const std::string& deed) {
    tell(deed);
    Audio->sound("gui_title_credits");
}

// With unsaved work A, the first call starts the reading time and refuses. Asking again too early
// is refused without restarting that time; once it is over, A may be lost. If the work has become
// B meanwhile, the user is asked anew.
bool Tool::mayLoseWork() {
    std::string now = work();
    if (now == safe || (now == asked && reading.isOver())) return true;
    if (std::exchange(asked, now) != now) reading.begin();
    refuse("Your changes aren't saved. Once more, and they are lost.");
    return false;
}

bool Tool::save(const std::string& path, std::string_view text) {
    auto& project = Program::current->settings.files.game;
    // The slash stays: "a/b.csv" gives "a/". A path without a slash gives "", as npos + 1 is 0.
    auto fault = project.makeFolder(path.substr(0, path.rfind('/') + 1));
    if (!fault) fault = project.writeText(path, text);
    if (fault)
        refuse(path + " can't be written: " + fault.message());
    else
        finish("Saved " + path);
    return !fault;
}
