// The panel to choose the language. Each language is listed by its own name, and a choice takes effect at
// once.
#pragma once
#include "engine/ui/PanelBox.h"

class Button;

class LanguageSelectPanel : public PanelBox {
    NODE(LanguageSelectPanel, PanelBox)
public:
    Signal<> quit; // a language was chosen
    // The page on which players translate the game; only https. Empty: no button leads there.
    std::string translationAddress;
    static std::string nameOf(std::string_view languageCode);

    void onBuilt() override;
    void onReady() override;

private:
    void buildBindingUi();
    void setLocalLang(const std::string& languageCode);
};
