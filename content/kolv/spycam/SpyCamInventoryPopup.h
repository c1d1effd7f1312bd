// A panel with another team's stock and health.
//   popup->setTeam("team2");
//   popup->moveIn();
#pragma once
#include "engine/ui/Control.h"

class SpyCamInventoryPopup : public Control {
    NODE(SpyCamInventoryPopup, Control)
public:
    void setTeam(const std::string& teamId); // call this once
    void moveIn();                           // fades in two seconds later
    void moveOut(bool frees);

private:
    void fadeTo(double opacity, double later = 0);
    Weak<Tween> fade;
};
