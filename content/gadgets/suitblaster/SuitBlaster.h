// A charge that its wearer sets off in the mine. It loads again while the team digs; the host keeps count.
#pragma once
#include "content/gadgets/SuitGadget.h"

class SuitBlaster : public SuitGadget {
    NODE(SuitBlaster, SuitGadget)
public:
    void onReady() override;
    void frame(double dt) override;

protected:
    bool isReady() const override { return charge() >= 1; }
    void pressed() override;
    void setOff(Tarrow& wearer) override;

private:
    double charge() const; // the whole part can be used, the rest is on its way
    void setCharge(double charge);
    void setMaxCharge(double most);
    void spawnSuitBlasterExplosion(Vec2 place, Vec2 way);

    double maxCharge = 0;
};
