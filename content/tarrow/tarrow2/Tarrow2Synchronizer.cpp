/*
 * Carries the state of a Tarrow2 between peers, in packets that are read in exactly the order in
 * which they are written. The regular packet holds the shooter's motion, followed by one record
 * for each live sphere; its reader feeds places into position buffers and updates only spheres
 * that it already has. The packet for a joining peer starts with the reflecting area, if there is
 * one, and then describes the spheres fully enough to create them. Any change to a writer needs
 * the same change in its reader and in the sizes that the reader checks.
 */
#include "content/tarrow/tarrow2/Tarrow2Synchronizer.h"
#include "content/tarrow/tarrow2/BallReflectArea.h"
#include "content/tarrow/tarrow2/Explode.h"
#include "content/tarrow/tarrow2/Pinball.h"
#include "content/tarrow/tarrow2/Tarrow2.h"
#include "engine/net/Net.h"

REGISTER(Tarrow2Synchronizer, c) {}

namespace {
// 34 is four vectors of 8 bytes plus one byte each for the bool and the U8. 20 is a UID of 4 bytes
// and two vectors; 25 adds a 4-byte float and a one-byte generation.
constexpr size_t SERIALIZED_TARROW_BUFFER_SIZE = 34, SERIALIZED_PINBALL_BUFFER_SIZE = 20,
                 INITIAL_PINBALL_SIZE = 25; // bytes; a pinball is a sphere of this Tarrow
constexpr double LONGEST_STICK = 1.01;
} // namespace

Tarrow2& Tarrow2Synchronizer::shooter() const { return *static_cast<Tarrow2*>(tarrow); }

// ---- each tick ----

void Tarrow2Synchronizer::getDeltaData(int, PackedByteStream& out) {
    Tarrow2& from = shooter();
    out.encodeVector(from.globalPosition());
    out.encodeVector(from.moveDirectionInput);
    out.encodeVector(from.velocity());
    out.encodeBool(from.chargingCollect);
    out.encodeVector(from.lastFrameVel);
    out.encodeU8(from.remainingSpheres);
    // Drops empty and destroyed entries first, so the loop can use each sphere without a test.
    std::erase_if(from.pinballs, [](auto& sphere) { return !sphere || sphere->isDestroyed; });
    for (auto& sphere : from.pinballs) {
        out.encodeU32(sphere->UID);
        out.encodeVector(sphere->globalPosition());
        out.encodeVector(sphere->velocity());
    }
}

void Tarrow2Synchronizer::setDeltaData(PackedByteStream& in) {
    Tarrow2& to = shooter();
    size_t spheres = in.size() - SERIALIZED_TARROW_BUFFER_SIZE;
    // A packet below 34 bytes makes the unsigned subtraction wrap, so the size is tested as well
    // as the remainder. With 74 bytes, 40 are left, which is two spheres.
    bool fits = in.size() >= SERIALIZED_TARROW_BUFFER_SIZE && spheres % SERIALIZED_PINBALL_BUFFER_SIZE == 0;
    Vec2 position = in.decodeVector(), input = in.decodeVector(), velocity = in.decodeVector();
    bool pulls = in.decodeBool();
    Vec2 travelled = in.decodeVector();
    int ready = in.decodeU8();
    // The negated comparison also refuses an input whose length is NaN, which a plain >= would let
    // through.
    if (!fits || !position.isFinite() || !velocity.isFinite() || !travelled.isFinite() ||
        !(input.length() < LONGEST_STICK))
        return net().refuse("set_delta_data", "no motion of a sphere shooter");
    positionBuffer.pushPacket(serverTick, position, velocity);
    to.moveDirectionInput = input;
    to.move = velocity;
    to.chargingCollect = pulls;
    to.lastFrameVel = travelled;
    to.remainingSpheres = ready;
    while (in.isNotFinished()) {
        int64_t uid = in.decodeU32();
        Vec2 place = in.decodeVector(), speed = in.decodeVector();
        if (!place.isFinite() || !speed.isFinite())
            return net().refuse("set_delta_data", "a sphere that is nowhere");
        for (auto& sphere : to.pinballs)
            if (sphere && sphere->UID == uid) sphere->positionBuffer.pushPacket(serverTick, place, speed);
    }
}

// ---- for a peer that joins ----

void Tarrow2Synchronizer::getInitialData(int peerId, PackedByteStream& out) {
    Tarrow2& from = shooter();
    tree().each<Explode>("saveable", [&](Explode& each) {
        if (each.playerId != from.playerId) return;
        remote(&from, &Tarrow2::putImplosion, each.pinballUID, each.start, each.time).to(peerId);
    });
    BallReflectArea* area = from.ballReflectArea;
    bool reflects = area && area->lifetime > 0;
    out.encodeBool(reflects);
    if (reflects) {
        out.encodeFloat(from.ballActionCooldown);
        out.encodeVector(area->globalPosition());
        out.encodeFloat(area->lifetime);
    }
    for (auto& sphere : from.pinballs) {
        if (!sphere || sphere->isDestroyed) continue;
        out.encodeU32(sphere->UID);
        out.encodeVector(sphere->globalPosition());
        out.encodeVector(sphere->velocity());
        out.encodeFloat(sphere->size);
        out.encodeU8(sphere->generation);
    }
}

void Tarrow2Synchronizer::setInitialData(PackedByteStream& in) {
    Tarrow2& to = shooter();
    auto refuse = [] { net().refuse("set_initial_data", "no spheres"); };
    if (in.decodeBool()) {
        double cooldown = in.decodeFloat();
        Vec2 place = in.decodeVector();
        double lifetime = in.decodeFloat();
        if (!in.ok() || !place.isFinite() || !std::isfinite(cooldown) || !std::isfinite(lifetime))
            return refuse();
        to.ballActionCooldown = cooldown;
        to.putReflectArea(place, lifetime);
    }
    // With an area, the head takes 1 + 16 bytes, so a packet of 67 bytes leaves 50, which is two
    // spheres.
    if ((in.size() - in.offset) % INITIAL_PINBALL_SIZE != 0) return refuse();
    while (in.isNotFinished()) {
        int64_t uid = in.decodeU32();
        Vec2 place = in.decodeVector(), speed = in.decodeVector();
        double size = in.decodeFloat();
        int generation = in.decodeU8();
        if (!place.isFinite() || !speed.isFinite() || !(size > 0 && size < 2)) return refuse();
        Pinball* sphere = to.makePinball(uid);
        // The record is already read at this point, so skipping it leaves the next one aligned.
        if (!sphere) continue;
        sphere->size = size;
        sphere->generation = generation;
        sphere->setPosition(place);
        sphere->setVelocity(speed);
        to.parent()->add(sphere);
    }
}
