/*
 * Turns a drop into a compact record and back into one on another peer. A record comes either from
 * the wish for a new drop or from a drop that already exists; write packs it into bytes, and read
 * unpacks them or gives nothing. The two have to name the same fields in the same order and width,
 * as the stream carries no field names.
 */
#include "content/map/drops/DropRecord.h"
#include "content/map/drops/DropSpawn.h"
#include "content/shared/Carryable.h"
#include "content/tarrow/Tarrow.h"
#include "systems/Utils.h"
#include "systems/data/Content.h"

DropRecord DropRecord::of(const DropSpawn& spawn, int uid) {
    DropRecord record{.uid = uid,
                      .type = content::dropCode(spawn.type),
                      .team = Utils::encodeTeamId(spawn.team),
                      .position = spawn.position,
                      .impulse = spawn.impulse,
                      .gravityScale = spawn.gravityScale,
                      .linearDamping = spawn.linearDamp,
                      .data = spawn.data};
    for (auto& player : spawn.carriers) record.carriers.push_back(Utils::encodePlayerId(player));
    return record;
}

DropRecord DropRecord::of(const Carryable& drop) {
    DropRecord record{.uid = drop.UID,
                      .type = content::dropCode(drop.type),
                      .team = Utils::encodeTeamId(drop.teamId()),
                      .position = drop.position()};
    // Leaves out gravity and damping that a carrier has set: on the other peer it sets them again when it
    // takes the drop.
    for (auto& layer : drop.physicsOverrides) {
        if (as<Carrier>(layer.creator)) continue;
        // Later overrides replace earlier ones, so the last one that sets a value counts.
        if (layer.gravityScale != layer.IGNORED_VALUE) record.gravityScale = layer.gravityScale;
        if (layer.linearDamp != layer.IGNORED_VALUE) record.linearDamping = layer.linearDamp;
    }
    for (auto& carrier : drop.carriedBy)
        if (auto tarrow = as<Tarrow>(carrier))
            record.carriers.push_back(Utils::encodePlayerId(tarrow->playerId));
    if (Bytes data = drop.getInitialData(); !data.empty()) record.data = std::move(data);
    return record;
}

void DropRecord::write(PackedByteStream& out) const {
    // The widths limit the values: a uid has to fit into 0 to 65535, and the type, the team, each
    // player code and the number of carriers into 0 to 255.
    out.encodeU16(uid);
    out.encodeU8(type);
    out.encodeU8(team);
    out.encodeVector(position);
    out.encodeVector(impulse);
    out.encodeFloat(gravityScale);
    out.encodeFloat(linearDamping);
    out.encodeU8(int64_t(carriers.size()));
    for (int player : carriers) out.encodeU8(player);
    out.encodeBool(data.has_value());
    if (data) out.encodeVar(*data);
}

std::optional<DropRecord> DropRecord::read(PackedByteStream& in) {
    DropRecord record;
    record.uid = in.decodeU16();
    record.type = in.decodeU8();
    record.team = in.decodeU8();
    record.position = in.decodeVector();
    record.impulse = in.decodeVector();
    record.gravityScale = in.decodeFloat();
    record.linearDamping = in.decodeFloat();
    for (int count = in.decodeU8(); count > 0; --count) record.carriers.push_back(in.decodeU8());
    if (in.decodeBool()) record.data = in.decodeVar().bytes();
    // NaN or infinity in a single number spoils the whole record, as it would otherwise reach the
    // drop's position and physics. The check for a cut stream comes last and covers all reads at
    // once.
    bool finite = record.position.isFinite() && record.impulse.isFinite() &&
                  std::isfinite(record.gravityScale) && std::isfinite(record.linearDamping);
    if (!in.ok() || !finite) return {};
    return record;
}
