// A panel with another team's stock and health.
//   popup->setTeam("team2");
//   popup->moveIn();
#pragma once
#include "engine/ui/Control.h"

class SpyCamInventoryPopup : public Control {
    NODE(SpyCamInventoryPopup, Control)
public:
    void setTeam(const std::string& teamId); // call this once
    void moveIn();                           // call this when the camera has arrived at the other team
    void moveOut(bool frees);

private:
    void fadeTo(double opacity, double later = 0);
    Weak<Tween> fade;
};
