// A gadget that a Tarrow wears. The Tarrow's player sets it off with the first gadget key. The host decides
// whether a press counts.
#pragma once
#include "content/shared/SpecialAction.h"
#include "engine/scene/Node2D.h"

class SuitGadget : public Node2D, public SpecialAction {
    NODE(SuitGadget, Node2D)
public:
    bool executeSpecial1(Tarrow* tarrow) override;

protected:
    virtual bool isReady() const = 0; // whether it has a charge
    // Called at once on the machine of the player who pressed, on all others by `soundPress`.
    virtual void pressed() {}
    virtual void setOff(Tarrow& wearer) = 0; // called on the host
    // Call this on every peer once the host has accepted the press. It calls `pressed`, but not where the
    // wearer's player has pressed.
    void soundPress();

private:
    bool isSendersOwn() const;
    bool canUseSpecial1(const Tarrow* tarrow) const;
    void serverExecuteSpecial1();
};
