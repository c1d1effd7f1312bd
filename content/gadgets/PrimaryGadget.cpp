/*
 * Handles overcharging and the counting of battle uses for gadgets that a whole team shares. A
 * press that passes canUse leads to overcharge, which plays its sound on each peer, while the
 * shared properties are written on the host alone. The overcharge lives in such a property and not
 * in a field, so the peers read it from there, and changeWave clears it when the wave ends.
 */
#include "content/gadgets/PrimaryGadget.h"
#include "content/kolv/Foes.h"
#include "content/kolv/Kolv.h"
#include "content/shared/StateSynchronizer.h"
#include "engine/net/Net.h"
#include "systems/audio/Audio.h"
#include "systems/audio/Sound.h"
#include "systems/data/Data.h"
#include "systems/data/Kinds.h"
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

Dict PrimaryGadget::hang() {
    Value place = traitOf(kolvId, "shieldbattery");
    // A Kolv without an entry of its own uses the place given for "kolv1".
    if (place.isNone()) place = traitOf("kolv1", "shieldbattery");
    Dict told = place.dict();
    // The offset is added to the present position, so a second call would move the gadget again.
    setPosition(position() + Vec2(told.get("x").real(), told.get("y").real()));
    if (told.get("front")) setDrawOrder(IN_FRONT);
    return told;
}

void PrimaryGadget::write(std::string_view key, const Value& value) const {
    if (Network->isServer()) Data->apply(teamId, key, value);
}
bool PrimaryGadget::isNight() const { return bool(Data->ofOr(teamId, ".monsters.wavepresent", false)); }

bool PrimaryGadget::isOvercharged() const {
    return bool(Data->ofOr(teamId, "." + techId + ".overcharged", false));
}
bool PrimaryGadget::canUse(Tarrow*, int) const {
    // canFocusUse leaves out the water, so a press without any is still possible and ends in
    // refused.
    return canOvercharge() && Data->getInventory("water", teamId) > 0;
}
void PrimaryGadget::refused(Tarrow*, int) {
    if (auto refusal = descendant<Sound>("NoOverchargeSound")) refusal->startIfNotPlaying();
}
void PrimaryGadget::overcharge() {
    if (auto sound = child<Sound>("OverchargeSound")) sound->startSound();
    if (!Network->isServer()) return;
    Data->apply(teamId, "." + techId + ".overcharged", true);
    Data->changeByInt(teamId + ".inventory.water", -1);
    Backend->event("gadget_overcharged", {{"gadget", techId}});
}
void PrimaryGadget::overchargeForAll() {
    // HERE_TOO makes the host run the call as well, and only its run takes the water.
    child<StateSynchronizer>()->networkRpc(remote(this, &PrimaryGadget::overcharge), HERE_TOO);
}
bool PrimaryGadget::spendUse(const std::string& property, const std::string& ability) const {
    double uses = value(property);
    // The press runs on every peer, but the sound and the telemetry event belong to the machine it
    // came from.
    bool pressedHere = net().sender() == net().ownId();
    if (pressedHere) Audio->sound(uses > 0 ? "gui_toggle" : "gui_err");
    if (uses <= 0) return false;
    // Only the host's write has an effect. Clients still return true, judging by the count they
    // know: with 1 use left the press counts, and the host stores 0.
    write(property, uses - 1);
    if (pressedHere) Backend->event("battle_ability_used", {{"gadget", techId}, {"ability", ability}});
    return true;
}

// The property "wavepresent" may be written several times during a wave. Only its change to false ends the
// overcharge.
void PrimaryGadget::changeWave(bool isPresent, bool wasPresent) {
    if (wasPresent && !isPresent && Network->isServer() && isOvercharged())
        Data->apply(teamId, "." + techId + ".overcharged", false);
}
