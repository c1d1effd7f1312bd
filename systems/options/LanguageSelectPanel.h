// All languages that the game speaks, each under its own name. A choice shows at once.
#pragma once
#include "engine/ui/PanelBox.h"

class Button;

class LanguageSelectPanel : public PanelBox {
    NODE(LanguageSelectPanel, PanelBox)
public:
    Signal<> quit; // one was chosen
    // Where players translate the game, https alone; none: no button leads there.
    std::string translationAddress;
    static std::string nameOf(std::string_view languageCode);

    void onBuilt() override;
    void onReady() override;

private:
    void buildBindingUi();
    void set_local_lang(const std::string& languageCode);
};
