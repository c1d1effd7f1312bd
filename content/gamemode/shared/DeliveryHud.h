// A bar for each team that shows how much of the demanded ore it has sent. An assignment has one bar.
#pragma once
#include "content/hud/HudElement.h"

struct DeliveryLane {
    std::string key;  // what it counts
    double goal = 1;  // with which it has arrived
    int colour = 0;   // of the players' four
    double shown = 0; // the bar glides after it
};
struct DeliveryRace { // an ability of the mode
    virtual ~DeliveryRace() = default;
    virtual std::vector<DeliveryLane> deliveryLanes() const = 0;
};

class DeliveryHud : public HudElement {
    NODE(DeliveryHud, HudElement)
public:
    void init() override;
    void frame(double dt) override;
    void draw(Canvas& canvas) const override;

private:
    std::vector<DeliveryLane> lanes;
};
