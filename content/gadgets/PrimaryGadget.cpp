#include "content/gadgets/PrimaryGadget.h"
#include "content/kolv/Kolv.h"
#include "systems/audio/Sound.h"
#include "systems/data/Data.h"

REGISTER(PrimaryGadget, c) {
    c.remote("remoteExecuteBattle1", &PrimaryGadget::remoteExecuteBattle1, FromHost)
        .remote("remoteExecuteBattle2", &PrimaryGadget::remoteExecuteBattle2, FromHost);
}

void PrimaryGadget::mountedOn(Kolv& kolv) { kolvId = kolv.techId; }

// Two players may press before either hears of the other: the second press finds it done.
bool PrimaryGadget::tryOvercharge() {
    if (!canOvercharge()) return false;
    if (Data->getInventory("water", teamId) <= 0) {
        if (auto refusal = descendant<Sound>("NoOverchargeSound")) refusal->startIfNotPlaying();
        return false;
    }
    overcharge();
    return true;
}
