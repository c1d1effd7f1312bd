// A gadget on a Tarrow that blasts the rock around its wearer. It recharges between the battles. The host
// counts the charges.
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
    double charge() const; // whole charges can be used; the fraction is still loading
    void setCharge(double charge);
    void setMaxCharge(double most);
    void spawnSuitBlasterExplosion(Vec2 place, Vec2 way);

    double maxCharge = 0;
};
