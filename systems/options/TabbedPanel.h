// A panel that shows one of several pages, each behind a button. A category "Game" has the page
// "GameCategory" and, with the ending "CategoryButton", the button "GameCategoryButton".
#pragma once
#include "engine/ui/PanelBox.h"
#include "systems/input/PopupInput.h"

class Button;

class TabbedPanel : public PanelBox {
    NODE(TabbedPanel, PanelBox)
public:
    std::vector<std::string> categories; // in their order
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

// Its keys: two of them lead from page to page.
class OptionsInputProcessor : public PopupInput {
    NODE(OptionsInputProcessor, PopupInput)
public:
    void handleStop() override;
    bool buttonEvent(const InputEvent& event) override;
    bool stick_move(const InputEvent&) override { return true; }
    bool mouse_move(const InputEvent&) override { return true; }
};
