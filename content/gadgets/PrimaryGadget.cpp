#include "content/gadgets/PrimaryGadget.h"
#include "content/kolv/Kolv.h"
#include "content/shared/StateSynchronizer.h"
#include "systems/audio/Sound.h"
#include "systems/data/Data.h"
#include "systems/network/Network.h"
#include "systems/telemetry/Backend.h"

REGISTER(PrimaryGadget, c) {
    c.field("techId", &PrimaryGadget::techId)
        .remote("overcharge", &PrimaryGadget::overcharge, FromHost)
        .remote("remoteExecuteBattle1", &PrimaryGadget::remoteExecuteBattle1, FromHost)
        .remote("remoteExecuteBattle2", &PrimaryGadget::remoteExecuteBattle2, FromHost);
}

void PrimaryGadget::mountedOn(Kolv& kolv) { kolvId = kolv.techId; }
void PrimaryGadget::onReady() {
    Data->follow(this, teamId + ".monsters.wavepresent", &PrimaryGadget::changeWave);
}

bool PrimaryGadget::isOvercharged() const {
    return bool(Data->ofOr(teamId, "." + techId + ".overcharged", false));
}
bool PrimaryGadget::canUse(Tarrow*, int) const {
    return canOvercharge() && Data->getInventory("water", teamId) > 0;
}
void PrimaryGadget::refused(Tarrow*, int) {
    if (auto refusal = descendant<Sound>("NoOverchargeSound")) refusal->startIfNotPlaying();
}
void PrimaryGadget::overcharge() {
    if (auto sound = child<Sound>("OverchargeSound")) sound->startSound();
    if (!Network->is_server()) return;
    Data->apply(teamId, "." + techId + ".overcharged", true);
    Data->changeByInt(teamId + ".inventory.water", -1);
    Backend->event("gadget_overcharged", {{"gadget", techId}});
}
void PrimaryGadget::overchargeForAll() {
    child<StateSynchronizer>()->network_rpc(remote(this, &PrimaryGadget::overcharge), HERE_TOO);
}
// While a wave is there its property is written again and again: only its end counts.
void PrimaryGadget::changeWave(bool isPresent, bool wasPresent) {
    if (wasPresent && !isPresent && Network->is_server() && isOvercharged())
        Data->apply(teamId, "." + techId + ".overcharged", false);
}
