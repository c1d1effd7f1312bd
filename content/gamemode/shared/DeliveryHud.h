// A bar for each team that shows how much of the demanded ore it has sent. An assignment has one bar.
#pragma once
#include "content/hud/HudElement.h"

struct DeliveryLane {
    std::string key;  // property that counts the delivered ore
    double goal = 1;  // the value at which the bar is full
    int colour = 0;   // index among the four players' colours
    double shown = 0; // the shown share, which glides toward the real one
};
struct DeliveryRace { // implemented by game modes in which teams have to send ore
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
    void colour();
    std::vector<DeliveryLane> lanes;
};
