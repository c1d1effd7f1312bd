// Joins the session at an address that somebody has told.
#pragma once
#include "engine/ui/PanelBox.h"

class TextField;

class JoinSessionPanel : public PanelBox {
    NODE(JoinSessionPanel, PanelBox)
public:
    void onBuilt() override;
    void onReady() override;

private:
    void join();
    TextField* address = nullptr;
};
