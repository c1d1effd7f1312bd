// A gadget that a Tarrow wears and that its player's first gadget key sets off. The host decides about each
// press.
#pragma once
#include "content/shared/SpecialAction.h"
#include "engine/scene/Node2D.h"

class SuitGadget : public Node2D, public SpecialAction {
    NODE(SuitGadget, Node2D)
public:
    bool executeSpecial1(Tarrow* tarrow) override;

protected:
    virtual bool isReady() const = 0;        // it has a charge
    virtual void pressed() {}                // at once, whatever the way to the host takes
    virtual void setOff(Tarrow& wearer) = 0; // on the host

private:
    bool canUseSpecial1(const Tarrow* tarrow) const;
    void serverExecuteSpecial1();
};
