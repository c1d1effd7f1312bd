// Tells at a glance what the keys do, in the mine and in the Kolv.
#pragma once
#include "engine/ui/Label.h"
#include "engine/ui/PanelBox.h"

class HelpCard : public PanelBox {
    NODE(HelpCard, PanelBox)
public:
    void fill(int deviceId); // for who plays with that

private:
    void listKeys(const std::string& kind); // of Tarrow
};

// What a kind of Tarrow does with "pickup" or "drop".
class TarrowLabel : public Label {
    NODE(TarrowLabel, Label)
public:
    std::string action;
    void showFor(const std::string& kind);
};
