/*
 * Switches between pages of a panel and keeps the focus links in step with the page shown. Tab
 * buttons and the two tab keys both end in the virtual showCategory, so a derived panel can add to
 * it in one place. Each switch rebuilds the links between tabs, page and lower buttons.
 */
#include "systems/options/TabbedPanel.h"
#include "engine/ui/Button.h"
#include "engine/ui/Slider.h"
#include "systems/audio/Audio.h"
#include "systems/input/InputSystem.h"
#include <algorithm>

REGISTER(TabbedPanel, c) {
    c.field("categories", &TabbedPanel::categories).field("tabEnding", &TabbedPanel::tabEnding);
}
REGISTER(OptionsInputProcessor, c) {}

Button* TabbedPanel::tab(const std::string& category) const {
    return descendant<Button>(category + tabEnding);
}
Control* TabbedPanel::page(const std::string& category) const {
    return descendant<Control>(category + "Category");
}

// Call it after dropCategory, so that dropped tabs get no handler. The category is captured by
// value, since the handler outlives the loop.
void TabbedPanel::connectTabs() {
    for (auto& category : categories)
        tab(category)->pressed.connect(this, [this, category] {
            Audio->sound("gui_tab");
            showCategory(category);
        });
}

// Pass a string from outside `categories`: erasing shifts its elements, and a reference into it
// would then name another tab.
void TabbedPanel::dropCategory(const std::string& category) {
    std::erase(categories, category);
    tab(category)->hide(), page(category)->hide();
}

void TabbedPanel::showCategory(const std::string& category) {
    currentCategory = category;
    for (auto& each : categories) {
        page(each)->setVisible(each == category);
        tab(each)->looksPressed = each == category;
    }
    // linkFocus reads currentCategory, so it must be set before this call.
    linkFocus();
    InputSystem->grabFocus(tab(category));
}

// Connects the tabs with the first line of the page, and its last line with the buttons below. Without this
// the focus would skip them, as they are not in one column.
void TabbedPanel::linkFocus() {
    std::vector<std::vector<Control*>> lines;
    for (auto& line : page(currentCategory)->children()) {
        std::vector<Control*> controls;
        for (auto& child : line->children())
            if (auto control = as<Control>(child.get()); control && control->focusable)
                controls.push_back(control);
        if (!controls.empty() && as<Control>(line.get())->isVisible()) lines.push_back(controls);
    }
    if (lines.empty()) return;
    for (auto& category : categories) tab(category)->focusDown = lines.front().front();
    for (auto control : lines.front()) control->focusUp = tab(currentCategory);
    auto below = descendant("Buttons");
    for (auto control : lines.back()) control->focusDown = as<Control>(below->children().back().get());
    for (auto& button : below->children()) as<Control>(button.get())->focusUp = lines.back().front();

    // Sliders use left and right themselves, so controls beside a slider are reached with up and down.
    for (size_t i = 0; i < lines.size(); ++i) {
        // For a slider with a toggle beside it, down leads from the slider to the toggle and from
        // there to the next line. This must come after the links to the lower buttons: in the last
        // line it redirects the slider, while the toggle keeps its way down to the button.
        if (lines[i].size() < 2 || !as<Slider>(lines[i][0])) continue;
        lines[i][0]->focusDown = lines[i][1], lines[i][1]->focusUp = lines[i][0];
        if (i + 1 < lines.size()) lines[i][1]->focusDown = lines[i + 1].front();
    }
}

// Stops at both ends without a sound: with three categories, a step right from index 2 gives 3 and
// returns.
void TabbedPanel::step(int way) {
    auto at = std::ranges::find(categories, currentCategory) - categories.begin() + way;
    if (at < 0 || at >= std::ssize(categories)) return;
    Audio->sound("gui_tab");
    showCategory(categories[size_t(at)]);
}

void OptionsInputProcessor::handleStop() {
    Audio->sound("gui_back");
    Super::handleStop();
}

// Returning true for a tab key keeps the event from the base class. The popup must be a
// TabbedPanel.
bool OptionsInputProcessor::buttonEvent(const InputEvent& event) {
    if (hasSuccessors()) return false; // another panel is open over this one
    auto panel = as<TabbedPanel>(popup);
    bool left = justPressed(event, "ui_tab_left"), right = justPressed(event, "ui_tab_right");
    if (left) panel->tabLeft();
    if (right) panel->tabRight();
    return left || right || Super::buttonEvent(event);
}
