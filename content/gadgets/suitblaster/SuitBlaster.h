// A charge that its wearer sets off in the mine. It loads again while the team digs; the host keeps count.
#pragma once
#include "content/shared/SpecialAction.h"
#include "engine/scene/Node2D.h"

class SuitBlaster : public Node2D, public SpecialAction {
    NODE(SuitBlaster, Node2D)
public:
    bool canUseSpecial1(Tarrow* tarrow) const;
    bool executeSpecial1(Tarrow* tarrow) override;
    void onReady() override;
    void frame(double dt) override;

private:
    double charge() const; // the whole part can be used, the rest is on its way
    void setCharge(double charge);
    void setMaxCharge(double most);
    void serverExecuteSpecial1(std::string wearerId);
    void spawnSuitBlasterExplosion(std::string wearerId);

    double maxCharge = 0;
};
