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

Bytes LoadoutKolv::to_bytes() const {
    PackedByteStream out;
    out.encode_u8(Utils::encode_team_id(teamId));
    out.encode_u8(digitsOf(kolvId));
    out.encode_u8(digitsOf(petId));
    out.encode_var(primaryGadgetId);
    out.encode_var(additionalGadgets);
    return out.data;
}

std::shared_ptr<LoadoutKolv> LoadoutKolv::from_bytes(const Bytes& data) {
    auto in = PackedByteStream::from_bytes(data);
    auto kolv = std::make_shared<LoadoutKolv>();
    kolv->teamId = Utils::decode_team_id(in.decode_u8());
    kolv->kolvId = "kolv" + std::to_string(in.decode_u8());
    kolv->petId = "pet" + std::to_string(in.decode_u8());
    kolv->primaryGadgetId = in.decode_var().text();
    kolv->additionalGadgets = in.decode_var().as<std::vector<std::string>>();
    return in.ok() ? kolv : nullptr;
}
