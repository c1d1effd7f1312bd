/*
 * Stores a player's record in files and packets, and separates it from a run. While the Tarrow is
 * in a level, its buffs are the current ones and serialize() takes them from there; otherwise the
 * record's own list counts. Files use named fields with defaults, whereas packets are a bare
 * sequence that toBytes() and fromBytes() must walk through in the same order. A packet is
 * accepted only if it was read completely and its numbers are usable.
 */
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
    // The link is weak, so it is empty once the Tarrow has left the level, and the list saved in
    // the record is used.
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
    // The name falls back to the id, so playerId has to be read before it.
    playerName = d.get("playerName", playerId.c_str());
    tutorialsActive = d.get("tutorialsActive", true);
    deviceId = d.get("deviceId", -1);
    platformId = d.get("platformId", "");
    position = Utils::parseVector(d.get("position"));
    // Buffs were saved as text holding a list of lists. The order property, amount, duration,
    // origin comes from serialize(), and an entry that doesn't have exactly four parts is left
    // out. Buffs are added to the present list, so this expects a new record.
    for (auto& buff : strToVar(d.get("temporaryBuffs").text()).list()) {
        List parts = buff.list();
        if (parts.size() == 4)
            temporaryBuffs.push_back({parts[0].text(), parts[1].real(), parts[2].real(), parts[3].text()});
    }
}

// ---- peers ----

Bytes LoadoutTarrow::toBytes() const {
    PackedByteStream out;
    out.encodeU8(Utils::encodeTeamId(teamId));
    out.encodeU8(Utils::encodePlayerId(playerId));
    out.encodeU8(Utils::encodeTechId(tarrowId));
    out.encodeU8(Utils::encodeSkinId(skinId));
    out.encodeU8(Utils::encodeColorId(colorId));
    out.encodeBool(remapColorIdPerPalette);
    // Signed, because -1 stands for any device.
    out.encodeS8(deviceId);
    out.encodeBool(tutorialsActive);
    out.encodeU64(peerId);
    out.encodeVector(position);
    out.encodeVar(playerName);
    out.encodeVar(platformId);
    out.encodeVar(cloudId);
    // The count is sent as one byte. Of 300 buffs the first 255 are sent, and the loop stops there
    // too, so that count and contents agree.
    size_t count = std::min<size_t>(temporaryBuffs.size(), 255);
    out.encodeU8(int64_t(count));
    for (size_t i = 0; i < count; ++i) {
        out.encodeFloat(temporaryBuffs[i].remainingDuration);
        out.encodeVar(temporaryBuffs[i].property);
        out.encodeFloat(temporaryBuffs[i].amount);
        out.encodeVar(temporaryBuffs[i].origin);
    }
    return out.data;
}

std::shared_ptr<LoadoutTarrow> LoadoutTarrow::fromBytes(const Bytes& data) {
    auto in = PackedByteStream::fromBytes(data);
    auto tarrow = std::make_shared<LoadoutTarrow>();
    tarrow->teamId = Utils::decodeTeamId(in.decodeU8());
    tarrow->playerId = Utils::decodePlayerId(in.decodeU8());
    tarrow->tarrowId = Utils::decodeTechId(in.decodeU8());
    tarrow->skinId = "skin" + std::to_string(in.decodeU8());
    tarrow->colorId = "color" + std::to_string(in.decodeU8());
    tarrow->remapColorIdPerPalette = in.decodeBool();
    tarrow->deviceId = in.decodeS8();
    tarrow->tutorialsActive = in.decodeBool();
    // Kept in 64 bits until it is checked below. Narrowed alone, 4294967297 would turn into 1, the
    // id of the host.
    int64_t peerId = in.decodeU64();
    tarrow->peerId = int(peerId);
    tarrow->position = in.decodeVector();
    tarrow->playerName = in.decodeVar().text();
    tarrow->platformId = in.decodeVar().text();
    tarrow->cloudId = in.decodeVar().text();
    bool sound = std::in_range<int>(peerId) && tarrow->position.isFinite();
    // The count is a single byte, so even damaged data leads to at most 255 rounds.
    for (int left = in.decodeU8(); left > 0; --left) {
        TemporaryBuff buff;
        buff.remainingDuration = in.decodeFloat();
        buff.property = in.decodeVar().text();
        buff.amount = in.decodeFloat();
        buff.origin = in.decodeVar().text();
        sound &= std::isfinite(buff.remainingDuration) && std::isfinite(buff.amount);
        tarrow->temporaryBuffs.push_back(buff);
    }
    // Failures are gathered and judged once at the end: a short stream, a peer id beyond int, or a
    // position, amount or duration that is not finite rejects the whole record.
    return in.ok() && sound ? tarrow : nullptr;
}
