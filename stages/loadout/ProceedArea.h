// Two fields to choose between playing together and against each other. Players move the marker of their
// device into one of them; a field fills with its share of the markers.
#pragma once
#include "engine/ui/PanelBox.h"

class Area;
class ColourRect;

class ProceedArea : public PanelBox {
    NODE(ProceedArea, PanelBox)
public:
    std::string_view getMode() const; // the mode of the full field; "" if none is full
    void shakeBar(double amount);     // `amount` from 0 to 1

    void onBuilt() override;
    void frame(double dt) override;

private:
    struct Field {
        std::string_view mode;
        Area* area;
        double filling = 0; // from 0 to 100
    };
    std::vector<Field> fillings;
    ColourRect* bar = nullptr;
};
