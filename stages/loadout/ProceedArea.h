// Two fields in which players say how they go on: together or against each other. Each takes a sign of its
// device into one of them; a field fills up with the share of the signs inside it.
#pragma once
#include "engine/ui/PanelBox.h"

class Area;
class ColourRect;

class ProceedArea : public PanelBox {
    NODE(ProceedArea, PanelBox)
public:
    std::string_view getMode() const; // whose field is full; none yet: ""
    void shakeBar(double amount);     // 0 to 1

    void onBuilt() override;
    void frame(double dt) override;

private:
    struct Field {
        std::string_view mode;
        Area* area;
        double filling = 0; // to 100
    };
    std::vector<Field> fillings;
    ColourRect* bar = nullptr;
};
