// All hints of this level that the players have had, for whoever wants to read them again. The pause menu opens
// it; its keys close it.
#pragma once
#include "engine/ui/PanelBox.h"

class Tarrow;

class AllTutorialsPopup : public PanelBox {
    NODE(AllTutorialsPopup, PanelBox)
public:
    Weak<Tarrow> tarrow; // who reads; the first of this machine unless told otherwise
    void onReady() override;

private:
    void fill(const std::vector<std::string>& ids);
};
