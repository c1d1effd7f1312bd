// Says why a session ended, or why something can't begin.
#pragma once
#include "engine/ui/PanelBox.h"

class TitleMessagePopup : public PanelBox {
    NODE(TitleMessagePopup, PanelBox)
public:
    // A text key or a plain text; the second may be empty. Both may come from another machine.
    void set_message(const std::string& message, const std::string& additional_message);
    void onReady() override;
};
