// A rail in the shaft for the remote-control cabin, which follows its team's miners up and down.
#pragma once
#include "content/gadgets/ShaftFrame.h"

class RemoteControlStation;
class Sprite;

class RemoteControlRail : public ShaftFrame {
    NODE(RemoteControlRail, ShaftFrame)
public:
    static constexpr double END_DISTANCE = 14; // the cabin keeps away from both ends
    double minY() const { return END_DISTANCE; }
    double maxY() const { return std::max(minY(), height - END_DISTANCE); }

    void keep(SaveRecord& save) override;
    void onBuilt() override;
    void onReady() override;
    void frame(double dt) override;

protected:
    void stretch() override;

private:
    Sprite *rail = nullptr, *cable = nullptr;
    Node2D* end = nullptr;
    RemoteControlStation* cabin = nullptr;
};
