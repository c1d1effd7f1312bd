// The options can be used without a mouse.
#include "engine/ui/Slider.h"
#include "game/GameWorld.h"
#include "systems/input/InputSystem.h"
#include "systems/options/OptionsPanel.h"
#include "tests/title/Player.h"
#include <set>

namespace {
// Treats a page of the options as a graph, with the names of controls as nodes and the four
// direction keys as edges. The helper gathers the focusable controls below a node and skips a
// hidden control together with everything under it. The test compares that set with what a search
// from the first focus can reach, then follows a fixed row of keys on the video page.
void collect(const Node* node, std::set<std::string>& names) {
    for (auto& child : node->children()) {
        auto control = as<Control>(child.get());
        if (control && !control->isVisibleInTree()) continue;
        if (control && control->focusable) names.insert(control->name());
        collect(child.get(), names);
    }
}
} // namespace

TEST_CASE("every control on a page of the options can be reached by keys alone") {
    TemporaryFolder folder;
    Player player(folder);
    GameWorld->qaOptions = true;
    player.toTitle();
    player.find("OptionsButton")->press();
    player.steps(3);
    auto panel = player.find<OptionsPanel>("OptionsPanel");
    REQUIRE(panel);
    for (auto& category : panel->categories) {
        CAPTURE(category);
        panel->showCategory(category);
        player.steps(3);
        std::set<std::string> wanted, reached{player.focus()};
        collect(panel, wanted);
        // Holds the names still to be tried. A name is added when it first enters the reached set,
        // so the search ends even where keys lead in circles.
        std::vector<std::string> ahead{player.focus()};
        while (!ahead.empty()) {
            std::string from = ahead.back();
            ahead.pop_back();
            for (auto way : {"ui_up", "ui_down", "ui_left", "ui_right"}) {
                // The previous key may have moved the focus, so it goes back to the same control
                // before the next direction is tried.
                InputSystem->grabFocus(panel->descendant<Control>(from));
                player.tap(way);
                player.steps(1);
                if (reached.insert(player.focus()).second) ahead.push_back(player.focus());
            }
        }
        // With an empty set the loop below would pass without checking anything.
        CHECK(wanted.size() > 10);
        for (auto& name : wanted) CHECK_MESSAGE(reached.contains(name), name);
    }
    panel->showCategory("Video");
    for (auto way : {"ui_down", "ui_down", "ui_down"}) player.tapAll({way});
    CHECK(player.focus() == "RenderscaleSlider");
    player.tapAll({"ui_left", "ui_left", "ui_down", "ui_accept", "ui_up"});
    CHECK(as<Slider>(panel->descendant("RenderscaleSlider"))->value() == 1);
    CHECK(player.focus() == "RenderscaleSlider");
}
