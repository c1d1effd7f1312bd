// Opens a session, in the local network or online, and goes to the hall.
#pragma once
#include "engine/ui/PanelBox.h"

class HostSessionPanel : public PanelBox {
    NODE(HostSessionPanel, PanelBox)
public:
    void onBuilt() override;
    void onReady() override;
    void onLeave() override;

private:
    void start();
    void choose(bool online);
    void show(bool online);
    void enter();
    void fail(const std::string& reason);
    bool isOnline() const;
};
