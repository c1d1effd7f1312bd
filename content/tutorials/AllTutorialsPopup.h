// A list of the hints that belong to this level and that the players have had before, to read them again. The
// pause menu opens and closes it.
#pragma once
#include "engine/ui/PanelBox.h"

class Tarrow;

class AllTutorialsPopup : public PanelBox {
    NODE(AllTutorialsPopup, PanelBox)
public:
    Weak<Tarrow> tarrow; // the reader; by default the first player of this machine
    void onReady() override;

private:
    void fill(const std::vector<std::string>& ids);
};
