/*
 * Turns a team's Kolv and equipment into a dictionary for files or a compact byte stream for
 * packets, and back. The stream has no keys: toBytes() and fromBytes() must handle the same fields
 * in the same order and with the same widths.
 */
#include "game/loadout/LoadoutKolv.h"
#include "engine/core/Text.h"
#include "systems/Utils.h"
#include "systems/network/PackedByteStream.h"

Dict LoadoutKolv::serialize() const {
    return {{"teamId", teamId},
            {"kolvId", kolvId},
            {"primaryGadgetId", primaryGadgetId},
            {"petId", petId},
            {"additionalGadgets", additionalGadgets}};
}

void LoadoutKolv::deserialize(const Dict& d) {
    teamId = d.get("teamId", "team1");
    kolvId = d.get("kolvId", "kolv1");
    primaryGadgetId = d.get("primaryGadgetId", "shield");
    petId = d.get("petId", "");
    additionalGadgets = d.get("additionalGadgets").as<std::vector<std::string>>();
}

Bytes LoadoutKolv::toBytes() const {
    PackedByteStream out;
    out.encodeU8(Utils::encodeTeamId(teamId));
    // Only the number travels: "kolv3" is sent as 3, and fromBytes() puts "kolv" in front again.
    // An id must therefore be this word plus a number from 0 to 255 to arrive unchanged. The pet
    // works the same way.
    out.encodeU8(digitsOf(kolvId));
    out.encodeU8(digitsOf(petId));
    out.encodeVar(primaryGadgetId);
    out.encodeVar(additionalGadgets);
    return out.data;
}

std::shared_ptr<LoadoutKolv> LoadoutKolv::fromBytes(const Bytes& data) {
    auto in = PackedByteStream::fromBytes(data);
    auto kolv = std::make_shared<LoadoutKolv>();
    kolv->teamId = Utils::decodeTeamId(in.decodeU8());
    kolv->kolvId = "kolv" + std::to_string(in.decodeU8());
    kolv->petId = "pet" + std::to_string(in.decodeU8());
    kolv->primaryGadgetId = in.decodeVar().text();
    kolv->additionalGadgets = in.decodeVar().as<std::vector<std::string>>();
    // One test after all reads is enough, because the half-filled record is dropped if the stream
    // reports a failure.
    return in.ok() ? kolv : nullptr;
}
