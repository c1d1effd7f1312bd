// A panel with several pages and a button for each. For a category "Game", the page must be called
// "GameCategory" and the button "Game" + `tabEnding`, such as "GameCategoryButton".
#pragma once
#include "engine/ui/PanelBox.h"
#include "systems/input/PopupInput.h"

class Button;

class TabbedPanel : public PanelBox, public PanelWithChanges {
    NODE(TabbedPanel, PanelBox)
public:
    std::vector<std::string> categories; // categories in the order of their buttons
    std::string tabEnding;
    std::string currentCategory;
    virtual void showCategory(const std::string& category);
    void tabLeft() { step(-1); }
    void tabRight() { step(1); }

protected:
    void connectTabs();
    void dropCategory(const std::string& category);

private:
    void step(int way);
    void linkFocus();
    Button* tab(const std::string& category) const;
    Control* page(const std::string& category) const;
};

// The input of a TabbedPanel: two keys change the page.
class OptionsInputProcessor : public PopupInput {
    NODE(OptionsInputProcessor, PopupInput)
public:
    void handleStop() override;
    bool buttonEvent(const InputEvent& event) override;
    bool stickMove(const InputEvent&) override { return true; }
    bool mouseMove(const InputEvent&) override { return true; }
};
