#include "game/loadout/LoadoutTarrow.h"
#include "engine/core/TextForm.h"
#include "game/Tarrows.h"
#include "systems/Utils.h"
#include "systems/data/PropertyChange.h"
#include "systems/network/PackedByteStream.h"
#include <cmath>

std::shared_ptr<LoadoutTarrow> LoadoutTarrow::duplicate() const {
    auto copy = std::make_shared<LoadoutTarrow>(*this);
    copy->peerId = 0;
    copy->tarrow = nullptr;
    return copy;
}

void LoadoutTarrow::resetState() {
    position = {};
    tarrow = nullptr;
    temporaryBuffs.clear();
}

// ---- files ----

Dict LoadoutTarrow::serialize() const {
    List buffs;
    for (auto& buff : tarrow ? tarrow->temporaryBuffs : temporaryBuffs)
        buffs.push(List{buff.property, buff.amount, buff.remainingDuration, buff.origin});
    return {{"teamId", teamId},
            {"tarrowId", tarrowId},
            {"playerId", playerId},
            {"playerName", playerName},
            {"skinId", skinId},
            {"colorId", colorId},
            {"remapColorIdPerPalette", remapColorIdPerPalette},
            {"deviceId", deviceId},
            {"tutorialsActive", tutorialsActive},
            {"position", toText(position)},
            {"platformId", platformId},
            {"temporaryBuffs", toText(buffs)}};
}

void LoadoutTarrow::deserialize(const Dict& d) {
    teamId = d.get("teamId", "team1");
    tarrowId = d.get("tarrowId", "tarrow1");
    skinId = d.get("skinId", "skin0");
    colorId = d.get("colorId", "color0");
    remapColorIdPerPalette = d.get("remapColorIdPerPalette", false);
    playerId = d.get("playerId", "player1");
    playerName = d.get("playerName", playerId.c_str());
    tutorialsActive = d.get("tutorialsActive", true);
    deviceId = d.get("deviceId", -1);
    platformId = d.get("platformId", "");
    position = Utils::parse_vector(d.get("position"));
    for (auto& buff : str_to_var(d.get("temporaryBuffs").text()).list()) {
        List parts = buff.list();
        if (parts.size() == 4)
            temporaryBuffs.push_back({parts[0].text(), parts[1].real(), parts[2].real(), parts[3].text()});
    }
}

// ---- peers ----

Bytes LoadoutTarrow::to_bytes() const {
    PackedByteStream out;
    out.encode_u8(Utils::encode_team_id(teamId));
    out.encode_u8(Utils::encode_player_id(playerId));
    out.encode_u8(Utils::encode_tech_id(tarrowId));
    out.encode_u8(Utils::encode_skin_id(skinId));
    out.encode_u8(Utils::encode_color_id(colorId));
    out.encode_bool(remapColorIdPerPalette);
    out.encode_s8(deviceId);
    out.encode_bool(tutorialsActive);
    out.encode_u64(peerId);
    out.encode_vector(position);
    out.encode_var(playerName);
    out.encode_var(platformId);
    out.encode_var(cloudId);
    size_t count = std::min<size_t>(temporaryBuffs.size(), 255);
    out.encode_u8(int64_t(count));
    for (size_t i = 0; i < count; ++i) {
        out.encode_float(temporaryBuffs[i].remainingDuration);
        out.encode_var(temporaryBuffs[i].property);
        out.encode_float(temporaryBuffs[i].amount);
        out.encode_var(temporaryBuffs[i].origin);
    }
    return out.data;
}

std::shared_ptr<LoadoutTarrow> LoadoutTarrow::from_bytes(const Bytes& data) {
    auto in = PackedByteStream::from_bytes(data);
    auto tarrow = std::make_shared<LoadoutTarrow>();
    tarrow->teamId = Utils::decode_team_id(in.decode_u8());
    tarrow->playerId = Utils::decode_player_id(in.decode_u8());
    tarrow->tarrowId = Utils::decode_tech_id(in.decode_u8());
    tarrow->skinId = "skin" + std::to_string(in.decode_u8());
    tarrow->colorId = "color" + std::to_string(in.decode_u8());
    tarrow->remapColorIdPerPalette = in.decode_bool();
    tarrow->deviceId = in.decode_s8();
    tarrow->tutorialsActive = in.decode_bool();
    int64_t peerId = in.decode_u64();
    tarrow->peerId = int(peerId);
    tarrow->position = in.decode_vector();
    tarrow->playerName = in.decode_var().text();
    tarrow->platformId = in.decode_var().text();
    tarrow->cloudId = in.decode_var().text();
    bool sound = std::in_range<int>(peerId) && tarrow->position.isFinite();
    for (int left = in.decode_u8(); left > 0; --left) {
        TemporaryBuff buff;
        buff.remainingDuration = in.decode_float();
        buff.property = in.decode_var().text();
        buff.amount = in.decode_float();
        buff.origin = in.decode_var().text();
        sound &= std::isfinite(buff.remainingDuration) && std::isfinite(buff.amount);
        tarrow->temporaryBuffs.push_back(buff);
    }
    return in.ok() && sound ? tarrow : nullptr;
}
