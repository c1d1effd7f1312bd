// Finds all menus that buttons lead to, and tries each control there with keys, a pad and the mouse.
//   Menus menus(player, [&] { player.toTitle(); }); // the function opens the first menu, also once a press has left it
//   menus.walk();
#pragma once
#include "engine/render/View.h"
#include "engine/ui/Interface.h"
#include "engine/ui/Popup.h"
#include "engine/ui/ScrollBox.h"
#include "engine/ui/Slider.h"
#include "engine/ui/TextField.h"
#include "engine/ui/Toggle.h"
#include "game/stage/StageManager.h"
#include "systems/input/InputSystem.h"
#include "systems/input/PopupInput.h"
#include "tests/Game.h"
#include <set>

class Menus {
public:
    using Names = std::vector<std::string>;
    Menus(Game& game, std::function<void()> open) : game(game), open(std::move(open)) {}
    std::set<std::string> leaveOut; // buttons with an effect outside of the program
    int count = 0;                  // menus and pages found

    void walk() {
        open();
        visit({});
    }
    static bool isOpen() { return surface(); } // is there anything to choose?

private:
    // ---- what is open ----
    static Surface* surface() { // the one with the focus: that of a popup, else the window's, else a player's
        Surface* found = nullptr;
        for (Control* control : ui().all()) {
            if (!control->hasFocus()) continue;
            auto& each = Surface::of(control);
            bool isPopup = control->ancestor<Popup>(), isMain = &View::of(control) == &View::main();
            if (!found || isPopup || (isMain && !found->focused()->ancestor<Popup>())) found = &each;
        }
        return found;
    }
    static std::vector<Control*> choices() {
        std::vector<Control*> all;
        for (Control* control : ui().all())
            if (control->focusable && control->isVisibleInTree() && surface() == &Surface::of(control))
                all.push_back(control);
        std::ranges::sort(all, [](auto a, auto b) { return a->isBefore(b); });
        return all;
    }
    // Its name and that of the row around it. Lists that code has filled have one name for all their rows.
    static std::string nameOf(const Control* control) {
        auto plain = [](const Node* node) {
            std::string kind(node->classInfo().name), name = node->name();
            bool isGiven =
                !name.starts_with(kind) || name.find_first_not_of("0123456789", kind.size()) != name.npos;
            return isGiven ? name : kind;
        };
        return plain(control->parent()) + "/" + plain(control);
    }
    static std::set<std::string> names() {
        std::set<std::string> all;
        for (auto control : choices()) all.insert(nameOf(control));
        return all;
    }
    static Control* find(const std::string& name) {
        auto all = choices();
        auto found = std::ranges::find(all, name, nameOf);
        return found == all.end() ? nullptr : *found;
    }
    static std::vector<PopupInput*> popups() {
        std::vector<PopupInput*> all;
        tree().each<PopupInput>("popupInputs", [&](auto& each) { all.push_back(&each); });
        return all;
    }
    static std::string state() {
        std::string all = StageManager->isSwitchingStage() ? StageManager->pendingStageName
                                                           : StageManager->currentStage->name();
        for (auto& name : names()) all += " " + name;
        return all;
    }

    // ---- ways through the menus ----
    void press(const std::string& name) {
        InputSystem->grabFocus(find(name));
        game.tap("ui_accept");
        wait();
    }
    void wait() {
        game.seconds(0.8);
        if (surface() || StageManager->isSwitchingStage()) return;
        input().push({.pressed = true, .key = Key('k')}); // a panel waits for a new key
        input().push({.pressed = false, .key = Key('k')});
        game.seconds(0.2);
    }
    void click(const std::string& name) {
        auto control = find(name);
        for (Node* above = control->parent(); above; above = above->parent())
            if (auto list = as<ScrollBox>(above)) list->reveal(control);
        Vec2 at = control->shownArea().centre();
        for (bool pressed : {true, false})
            input().push({.kind = InputEvent::Kind::MouseButton,
                          .pressed = pressed,
                          .button = MOUSE_LEFT,
                          .position = at});
        wait();
    }
    void reopen(const Names& path) {
        open();
        for (auto& name : path) {
            if (!find(name)) return;
            press(name);
        }
    }

    void visit(const Names& path) {
        std::string here = state();
        if (!seen.insert(here).second) return;
        ++count;
        std::string way;
        for (auto& name : path) way += " > " + name;
        CAPTURE(way);
        if (!surface()) { // no menu, such as the view of the mine
            CHECK(popups().empty());
            return;
        }
        auto all = names();
        for (int device : {0, 1}) moveThrough(device);
        for (auto& name : all) {
            if (leaveOut.contains(name.substr(name.find('/') + 1))) continue;
            CAPTURE(name);
            std::string after[2];
            for (bool clicks : {true, false}) {
                reopen(path);
                size_t before = popups().size();
                auto stage = StageManager->currentStage;
                auto control = find(name);
                // Another press may have deleted or disabled it, as those for the list of mods do.
                if (!as<Button>(control) || as<Button>(control)->isDisabled()) break;
                clicks ? click(name) : press(name);
                after[clicks] = state();
                if (clicks || StageManager->isSwitchingStage() || stage != StageManager->currentStage)
                    continue;
                if (popups().size() > before) {
                    Names inside = path;
                    inside.push_back(name);
                    visit(inside);
                    reopen(inside);
                    bool mustAnswer = !popups().empty() && !popups().back()->canClose;
                    game.tap("ui_cancel");
                    game.seconds(0.8);
                    CHECK(popups().size() == before + mustAnswer);
                } else if (popups().size() == before) {
                    Names inside = path;
                    inside.push_back(name);
                    visit(inside); // another page
                }
            }
            CHECK(after[0] == after[1]);
        }
    }

    // From the first choice, the keys of the four directions must lead to all others, and never far away.
    void moveThrough(int device) {
        CAPTURE(device);
        std::set<Control*> reached;
        std::vector<Control*> ahead;
        auto reach = [&](Control* control) {
            if (reached.insert(control).second) ahead.push_back(control);
        };
        auto& here = *surface();
        reach(here.focused());
        while (!ahead.empty()) {
            Control* from = ahead.back();
            ahead.pop_back();
            for (auto [key, button, way] : {std::tuple(Key::Up, PAD_UP, Vec2::UP),
                                            {Key::Down, PAD_DOWN, Vec2::DOWN},
                                            {Key::Left, PAD_LEFT, Vec2::LEFT},
                                            {Key::Right, PAD_RIGHT, Vec2::RIGHT}}) {
                InputSystem->grabFocus(from);
                game.steps(2);
                if (typedInto(here)) continue;
                for (bool pressed : {true, false})
                    input().push(device ? InputEvent{.kind = InputEvent::Kind::PadButton,
                                                     .pressed = pressed,
                                                     .button = button}
                                        : InputEvent{.pressed = pressed, .key = key});
                game.steps(3);
                Control* to = typedInto(here);
                if (!to) to = here.focused();
                REQUIRE(to);
                Vec2 moved = to->shownArea().centre() - from->shownArea().centre();
                if (to != from && !to->ancestor<ScrollBox>()) // a list may have scrolled
                    CHECK_MESSAGE(moved.dot(way) >= 0, nameOf(from), " ", toText(way), " ", nameOf(to));
                reach(to);
            }
        }
        for (auto control : choices()) {
            CHECK_MESSAGE(reached.contains(control), nameOf(control));
        }
    }
    // Some fields open a panel of digits when they get the focus. Closes it and returns its field.
    Control* typedInto(const Surface& here) {
        Control* field = nullptr;
        Popup* panel = nullptr;
        for (Control* control : ui().all()) {
            if (auto each = as<TextField>(control); each && each->looksFocused) field = each;
            if (auto each = as<Popup>(control); each && each->isOpen() && &Surface::of(each) != &here)
                panel = each;
        }
        if (!panel) return nullptr;
        panel->close();
        game.steps(2);
        return field;
    }
    static std::string toText(Vec2 way) {
        return way.x < 0 ? "left" : way.x > 0 ? "right" : way.y < 0 ? "up" : "down";
    }

    Game& game;
    std::function<void()> open;
    std::set<std::string> seen;
};
