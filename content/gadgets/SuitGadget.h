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
    virtual bool isReady() const = 0; // it has a charge
    virtual void pressed() {}         // on the machine of its player at once, on all others by `soundPress`
    virtual void setOff(Tarrow& wearer) = 0; // on the host
    void soundPress();                       // for those who hear of the press from the host

private:
    bool isSendersOwn() const;
    bool canUseSpecial1(const Tarrow* tarrow) const;
    void serverExecuteSpecial1();
};
