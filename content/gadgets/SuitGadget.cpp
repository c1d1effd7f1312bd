/*
 * Carries a press from the wearer's machine to the host. The presser gets the feedback of pressed
 * at once, then the host repeats the whole check on its own state before setOff takes effect.
 */
#include "content/gadgets/SuitGadget.h"
#include "content/tarrow/Tarrow.h"
#include "game/GameWorld.h"
#include "systems/network/Network.h"

REGISTER(SuitGadget, c) {
    c.remote("serverExecuteSpecial1", &SuitGadget::serverExecuteSpecial1, FromMember)
        .onlyIf(&SuitGadget::isSendersOwn);
}

bool SuitGadget::isSendersOwn() const { return Network->senderControls(playerId); }

bool SuitGadget::canUseSpecial1(const Tarrow* tarrow) const {
    return tarrow && tarrow == parent() && !tarrow->getIsInsideKolv() && !GameWorld->paused && isReady();
}
bool SuitGadget::executeSpecial1(Tarrow* tarrow) {
    if (!canUseSpecial1(tarrow)) return false;
    // This runs before the host has decided, so the press may still come to nothing.
    pressed();
    Network->rpcServer(remote(this, &SuitGadget::serverExecuteSpecial1));
    return true;
}
void SuitGadget::serverExecuteSpecial1() {
    if (!Network->isServer()) return;
    // The wearer is taken from the tree, not from the caller; without a Tarrow as parent the check
    // fails.
    auto wearer = as<Tarrow>(parent());
    if (canUseSpecial1(wearer)) setOff(*wearer);
}
void SuitGadget::soundPress() {
    auto wearer = as<Tarrow>(parent());
    if (wearer && !wearer->isPlayedHere()) pressed();
}
