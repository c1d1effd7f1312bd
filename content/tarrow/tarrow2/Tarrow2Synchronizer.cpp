#include "content/tarrow/tarrow2/Tarrow2Synchronizer.h"
#include "content/tarrow/tarrow2/BallReflectArea.h"
#include "content/tarrow/tarrow2/Explode.h"
#include "content/tarrow/tarrow2/Pinball.h"
#include "content/tarrow/tarrow2/Tarrow2.h"
#include "engine/net/Net.h"

REGISTER(Tarrow2Synchronizer, c) {}

namespace {
constexpr size_t SERIALIZED_TARROW_BUFFER_SIZE = 34, SERIALIZED_PINBALL_BUFFER_SIZE = 20,
                 INITIAL_PINBALL_SIZE = 25; // bytes
constexpr double LONGEST_STICK = 1.01;
} // namespace

Tarrow2& Tarrow2Synchronizer::shooter() const { return *static_cast<Tarrow2*>(tarrow); }

// ---- each tick ----

void Tarrow2Synchronizer::get_delta_data(int, PackedByteStream& out) {
    Tarrow2& from = shooter();
    out.encode_vector(from.globalPosition());
    out.encode_vector(from.moveDirectionInput);
    out.encode_vector(from.velocity());
    out.encode_bool(from.chargingCollect);
    out.encode_vector(from.last_frame_vel);
    out.encode_u8(from.remainingSpheres);
    std::erase_if(from.pinballs, [](auto& sphere) { return !sphere || sphere->is_destroyed; });
    for (auto& sphere : from.pinballs) {
        out.encode_u32(sphere->UID);
        out.encode_vector(sphere->globalPosition());
        out.encode_vector(sphere->velocity());
    }
}

void Tarrow2Synchronizer::set_delta_data(PackedByteStream& in) {
    Tarrow2& to = shooter();
    size_t spheres = in.size() - SERIALIZED_TARROW_BUFFER_SIZE;
    bool fits = in.size() >= SERIALIZED_TARROW_BUFFER_SIZE && spheres % SERIALIZED_PINBALL_BUFFER_SIZE == 0;
    Vec2 position = in.decode_vector(), input = in.decode_vector(), velocity = in.decode_vector();
    bool pulls = in.decode_bool();
    Vec2 travelled = in.decode_vector();
    int ready = in.decode_u8();
    if (!fits || !position.isFinite() || !velocity.isFinite() || !travelled.isFinite() ||
        !(input.length() < LONGEST_STICK))
        return net().refuse("set_delta_data", "no motion of a sphere shooter");
    position_buffer.push_packet(server_tick, position, velocity);
    to.moveDirectionInput = input;
    to.move = velocity;
    to.chargingCollect = pulls;
    to.last_frame_vel = travelled;
    to.remainingSpheres = ready;
    while (in.is_not_finished()) {
        int64_t uid = in.decode_u32();
        Vec2 place = in.decode_vector(), speed = in.decode_vector();
        if (!place.isFinite() || !speed.isFinite())
            return net().refuse("set_delta_data", "a sphere that is nowhere");
        for (auto& sphere : to.pinballs)
            if (sphere && sphere->UID == uid) sphere->position_buffer.push_packet(server_tick, place, speed);
    }
}

// ---- for a peer that joins ----

void Tarrow2Synchronizer::get_initial_data(int peerId, PackedByteStream& out) {
    Tarrow2& from = shooter();
    tree().each<Explode>("saveable", [&](Explode& each) {
        if (each.playerId != from.playerId) return;
        remote(&from, &Tarrow2::putImplosion, each.pinball_UID, each.start, each.time).to(peerId);
    });
    BallReflectArea* area = from.ballReflectArea;
    bool reflects = area && area->lifetime > 0;
    out.encode_bool(reflects);
    if (reflects) {
        out.encode_float(from.ballActionCooldown);
        out.encode_vector(area->globalPosition());
        out.encode_float(area->lifetime);
    }
    for (auto& sphere : from.pinballs) {
        if (!sphere || sphere->is_destroyed) continue;
        out.encode_u32(sphere->UID);
        out.encode_vector(sphere->globalPosition());
        out.encode_vector(sphere->velocity());
        out.encode_float(sphere->size);
        out.encode_u8(sphere->generation);
    }
}

void Tarrow2Synchronizer::set_initial_data(PackedByteStream& in) {
    Tarrow2& to = shooter();
    auto refuse = [] { net().refuse("set_initial_data", "no spheres"); };
    if (in.decode_bool()) {
        double cooldown = in.decode_float();
        Vec2 place = in.decode_vector();
        double lifetime = in.decode_float();
        if (!in.ok() || !place.isFinite() || !std::isfinite(cooldown) || !std::isfinite(lifetime))
            return refuse();
        to.ballActionCooldown = cooldown;
        to.putReflectArea(place, lifetime);
    }
    if ((in.size() - in.offset) % INITIAL_PINBALL_SIZE != 0) return refuse();
    while (in.is_not_finished()) {
        int64_t uid = in.decode_u32();
        Vec2 place = in.decode_vector(), speed = in.decode_vector();
        double size = in.decode_float();
        int generation = in.decode_u8();
        if (!place.isFinite() || !speed.isFinite() || !(size > 0 && size < 2)) return refuse();
        Pinball* sphere = to.makePinball(uid);
        if (!sphere) continue;
        sphere->size = size;
        sphere->generation = generation;
        sphere->setPosition(place);
        sphere->setVelocity(speed);
        to.parent()->add(sphere);
    }
}
