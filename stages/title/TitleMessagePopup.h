// Tells why a session has ended or couldn't begin.
#pragma once
#include "engine/ui/PanelBox.h"

class TitleMessagePopup : public PanelBox {
    NODE(TitleMessagePopup, PanelBox)
public:
    // Text keys or plain texts, possibly from another machine. The second one may be empty.
    void setMessage(const std::string& message, const std::string& additionalMessage);
    void onReady() override;
};
