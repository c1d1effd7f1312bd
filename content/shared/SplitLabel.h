// One translated text for two labels, with something between them: "Press|to dig".
//   Hint: { class: SplitLabel, loc_id: level.hint.dig, children: { Label1: ..., Key: ..., Label2: ... } }
#pragma once
#include "engine/ui/LineBox.h"
#include "systems/options/Options.h"

class SplitLabel : public RowBox, public LocaleListener {
    NODE(SplitLabel, RowBox)
public:
    std::string locId;
    void onReady() override;
    void onLocaleChanged() override;
};
