#include "content/tarrow/tarrow4/Tarrow4Synchronizer.h"
#include "content/map/Map.h"
#include "content/tarrow/tarrow4/Tarrow4.h"
#include "engine/net/Net.h"
#include "game/Level.h"

REGISTER(Tarrow4Synchronizer, c) {}

namespace {
constexpr size_t PACKET_BYTES = 34; // position, stick, speed, task, direction, cell, number of hits
constexpr double LONGEST_STICK = 1.01;
constexpr double FARTHEST_TILE_DISTANCE = 100; // pixels from its body to the tile that it works on
constexpr Vec2 DIRECTIONS[] = {{}, Vec2::UP, Vec2::DOWN, Vec2::LEFT, Vec2::RIGHT};
} // namespace

void Tarrow4Synchronizer::get_delta_data(int, PackedByteStream& out) {
    auto& task = static_cast<Tarrow4*>(tarrow)->getTask();
    out.encode_vector(tarrow->globalPosition());
    out.encode_vector(tarrow->moveDirectionInput);
    out.encode_vector(tarrow->velocity());
    out.encode_u8(int(task.work));
    out.encode_u8(std::ranges::find(DIRECTIONS, task.way) - DIRECTIONS);
    out.encode_s16(task.cell.x);
    out.encode_s16(task.cell.y);
    out.encode_float(task.tilePunchCount);
}

void Tarrow4Synchronizer::set_delta_data(PackedByteStream& in) {
    bool fits = in.size() == PACKET_BYTES;
    Vec2 position = in.decode_vector(), input = in.decode_vector(), velocity = in.decode_vector();
    int work = in.decode_u8(), way = in.decode_u8(), x = in.decode_s16(), y = in.decode_s16();
    double punches = in.decode_float();
    fits = fits && position.isFinite() && input.isFinite() && velocity.isFinite() &&
           input.length() < LONGEST_STICK && work <= int(Tarrow4::Work::Knock) &&
           way < int(std::size(DIRECTIONS)) && punches >= 0 && punches < 1000;
    if (fits && work > 0)
        fits = (way > 0) == (work <= int(Tarrow4::Work::Search)) && Level->map &&
               Level->map->getTilePos({x, y}).distanceTo(position) < FARTHEST_TILE_DISTANCE;
    if (!fits) return net().refuse("set_delta_data", "no motion of a Tarrow with arms");
    position_buffer.push_packet(server_tick, position, velocity);
    tarrow->moveDirectionInput = input;
    static_cast<Tarrow4*>(tarrow)->setTask({Tarrow4::Work(work), {x, y}, DIRECTIONS[way], punches});
}
