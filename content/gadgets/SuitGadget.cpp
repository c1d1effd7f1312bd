#include "content/gadgets/SuitGadget.h"
#include "content/tarrow/Tarrow.h"
#include "engine/net/Net.h"
#include "game/GameWorld.h"
#include "systems/network/Network.h"

REGISTER(SuitGadget, c) { c.remote("serverExecuteSpecial1", &SuitGadget::serverExecuteSpecial1, FromMember); }

bool SuitGadget::canUseSpecial1(const Tarrow* tarrow) const {
    return tarrow && tarrow == parent() && !tarrow->getIsInsideKolv() && !GameWorld->paused && isReady();
}
bool SuitGadget::executeSpecial1(Tarrow* tarrow) {
    if (!canUseSpecial1(tarrow)) return false;
    pressed();
    Network->rpc_server(remote(this, &SuitGadget::serverExecuteSpecial1));
    return true;
}
void SuitGadget::serverExecuteSpecial1() {
    if (!Network->is_server()) return;
    if (!Network->senderControls(playerId)) return net().refuse(name(), "not the sender's player");
    auto wearer = as<Tarrow>(parent());
    if (canUseSpecial1(wearer)) setOff(*wearer);
}
