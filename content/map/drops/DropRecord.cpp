#include "content/map/drops/DropRecord.h"
#include "content/map/drops/DropSpawn.h"
#include "content/shared/Carryable.h"
#include "content/tarrow/Tarrow.h"
#include "systems/Utils.h"
#include "systems/data/Content.h"

DropRecord DropRecord::of(const DropSpawn& spawn, int uid) {
    DropRecord record{.uid = uid,
                      .type = content::dropCode(spawn.type),
                      .team = Utils::encode_team_id(spawn.team),
                      .position = spawn.position,
                      .impulse = spawn.impulse,
                      .gravityScale = spawn.gravity_scale,
                      .linearDamping = spawn.linear_damp,
                      .data = spawn.data};
    for (auto& player : spawn.carriers) record.carriers.push_back(Utils::encode_player_id(player));
    return record;
}

DropRecord DropRecord::of(const Carryable& drop) {
    DropRecord record{.uid = drop.UID,
                      .type = content::dropCode(drop.type),
                      .team = Utils::encode_team_id(drop.teamId()),
                      .position = drop.position()};
    // Leaves out what carriers have changed: on the other peer they change it again when they take the drop.
    for (auto& layer : drop.physicsOverrides) {
        if (as<Carrier>(layer.creator)) continue;
        if (layer.gravity_scale != layer.IGNORED_VALUE) record.gravityScale = layer.gravity_scale;
        if (layer.linear_damp != layer.IGNORED_VALUE) record.linearDamping = layer.linear_damp;
    }
    for (auto& carrier : drop.carriedBy)
        if (auto tarrow = as<Tarrow>(carrier))
            record.carriers.push_back(Utils::encode_player_id(tarrow->playerId));
    if (Bytes data = drop.get_initial_data(); !data.empty()) record.data = std::move(data);
    return record;
}

void DropRecord::write(PackedByteStream& out) const {
    out.encode_u16(uid);
    out.encode_u8(type);
    out.encode_u8(team);
    out.encode_vector(position);
    out.encode_vector(impulse);
    out.encode_float(gravityScale);
    out.encode_float(linearDamping);
    out.encode_u8(int64_t(carriers.size()));
    for (int player : carriers) out.encode_u8(player);
    out.encode_bool(data.has_value());
    if (data) out.encode_var(*data);
}

std::optional<DropRecord> DropRecord::read(PackedByteStream& in) {
    DropRecord record;
    record.uid = in.decode_u16();
    record.type = in.decode_u8();
    record.team = in.decode_u8();
    record.position = in.decode_vector();
    record.impulse = in.decode_vector();
    record.gravityScale = in.decode_float();
    record.linearDamping = in.decode_float();
    for (int count = in.decode_u8(); count > 0; --count) record.carriers.push_back(in.decode_u8());
    if (in.decode_bool()) record.data = in.decode_var().bytes();
    bool finite = record.position.isFinite() && record.impulse.isFinite() &&
                  std::isfinite(record.gravityScale) && std::isfinite(record.linearDamping);
    if (!in.ok() || !finite) return {};
    return record;
}
