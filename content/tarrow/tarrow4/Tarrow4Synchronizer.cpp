/*
 * Packs the motion and the current task of a Tarrow into a packet of fixed size, and checks and
 * applies such a packet on the receiving side. Both methods must keep the same order of fields.
 * The checks come before any value is used, so a refused packet changes nothing.
 */
#include "content/tarrow/tarrow4/Tarrow4Synchronizer.h"
#include "content/map/Map.h"
#include "content/tarrow/tarrow4/Tarrow4.h"
#include "engine/net/Net.h"
#include "game/Level.h"

REGISTER(Tarrow4Synchronizer, c) {}

namespace {
// The sum is 3 * 8 for the vectors, 2 * 1 for task and direction, 2 * 2 for the cell and 4 for the
// float.
constexpr size_t PACKET_BYTES = 34; // position, stick, speed, task, direction, cell, number of hits
constexpr double LONGEST_STICK = 1.01;
constexpr double FARTHEST_TILE_DISTANCE = 100; // pixels from the Tarrow to the tile or hole that it works on
// Index 0 has to stay the zero direction, because the check of a packet reads way > 0 as having a
// direction.
constexpr Vec2 DIRECTIONS[] = {{}, Vec2::UP, Vec2::DOWN, Vec2::LEFT, Vec2::RIGHT};
} // namespace

void Tarrow4Synchronizer::getDeltaData(int, PackedByteStream& out) {
    auto& task = static_cast<Tarrow4*>(tarrow)->getTask();
    out.encodeVector(tarrow->globalPosition());
    out.encodeVector(tarrow->moveDirectionInput);
    out.encodeVector(tarrow->velocity());
    out.encodeU8(int(task.work));
    out.encodeU8(std::ranges::find(DIRECTIONS, task.way) - DIRECTIONS);
    out.encodeS16(task.cell.x);
    out.encodeS16(task.cell.y);
    out.encodeFloat(task.tilePunchCount);
}

void Tarrow4Synchronizer::setDeltaData(PackedByteStream& in) {
    bool fits = in.size() == PACKET_BYTES;
    Vec2 position = in.decodeVector(), input = in.decodeVector(), velocity = in.decodeVector();
    int work = in.decodeU8(), way = in.decodeU8(), x = in.decodeS16(), y = in.decodeS16();
    double punches = in.decodeFloat();
    fits = fits && position.isFinite() && input.isFinite() && velocity.isFinite() &&
           input.length() < LONGEST_STICK && work <= int(Tarrow4::Work::Knock) &&
           way < int(std::size(DIRECTIONS)) && punches >= 0 && punches < 1000;
    // Digging needs a direction, and work on a hole must have none. At rest both are accepted,
    // since rest() keeps the last direction.
    if (fits && work > 0)
        fits = (way > 0) == (work <= int(Tarrow4::Work::Search)) && Level->map &&
               Level->map->getTilePos({x, y}).distanceTo(position) < FARTHEST_TILE_DISTANCE;
    if (!fits) return net().refuse("set_delta_data", "no motion of a Tarrow with arms");
    positionBuffer.pushPacket(serverTick, position, velocity);
    tarrow->moveDirectionInput = input;
    static_cast<Tarrow4*>(tarrow)->setTask({Tarrow4::Work(work), {x, y}, DIRECTIONS[way], punches});
}
