// Another team's stock and health, for any screen that wants to give them away.
//   popup->setTeam("team2");
//   popup->moveIn();
#pragma once
#include "engine/ui/Control.h"

class SpyCamInventoryPopup : public Control {
    NODE(SpyCamInventoryPopup, Control)
public:
    void setTeam(const std::string& teamId); // once
    void moveIn();                           // when the picture of the other place has settled
    void moveOut(bool frees);

private:
    void fadeTo(double opacity, double later = 0);
    Weak<Tween> fade;
};
