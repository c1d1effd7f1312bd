// Tells at a glance what the keys do, in the mine and in the Kolv.
#pragma once
#include "engine/ui/Label.h"
#include "engine/ui/PanelBox.h"

class HelpCard : public PanelBox {
    NODE(HelpCard, PanelBox)
public:
    void fill(int deviceId); // for the player who uses this device

private:
    void listKeys(const std::string& kind); // `kind` of Tarrow, such as "tarrow1"
};

// A label that tells what the key for "pickup" or for "drop" does for a kind of Tarrow.
class TarrowLabel : public Label {
    NODE(TarrowLabel, Label)
public:
    std::string action;
    void showFor(const std::string& kind);
};
