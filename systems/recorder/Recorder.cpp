#include "systems/recorder/Recorder.h"
#include "engine/core/TextForm.h"
#include "engine/net/Net.h"
#include "game/GameWorld.h"
#include "game/Level.h"
#include "systems/Utils.h"
#include "systems/network/PackedByteStream.h"

REGISTER(RecorderService, c) {
    c.remote("remote_set_recorder_data", &RecorderService::remote_set_recorder_data, FromHost);
}

namespace {
constexpr std::string_view ids_to_ignore[] = {"scarabarm", "rock"}; // a part of a monster, and a missile

void keepMine(std::optional<MapData>& copy) {
    auto mine = Level->mine();
    if (mine && !mine->get_used_biome_cells().empty()) copy.emplace(*mine); // copies only a mine with cells
}
std::map<std::string, RecorderService::Kills, std::less<>> nobodyKilled() {
    std::map<std::string, RecorderService::Kills, std::less<>> kills;
    for (auto& team : Level->teams) kills[team];
    return kills;
}
} // namespace

// ---- events as values and bytes ----

Dict TileDestroyedEvent::serialize() const {
    return {{"time", time}, {"coord", toText(Value(coord))}, {"type", type}};
}
TileDestroyedEvent TileDestroyedEvent::deserialize_new(const Dict& data) {
    return {data.get("time").real(), Utils::parse_vector(data.get("coord")), data.get("type", DESTROYED)};
}
void TileDestroyedEvent::to_bytes(PackedByteStream& out) const {
    out.encode_float(time);
    out.encode_vector(coord);
    out.encode_s8(type);
}
TileDestroyedEvent TileDestroyedEvent::from_bytes(PackedByteStream& in) {
    TileDestroyedEvent event;
    event.time = in.decode_float();
    event.coord = in.decode_vector();
    event.type = in.decode_s8();
    return event;
}

Dict MonsterKillEvent::serialize() const { return {{"time", time}, {"monsterId", monsterId}}; }
MonsterKillEvent MonsterKillEvent::deserialize_new(const Dict& data) {
    return {data.get("time").real(), data.get("monsterId").text()};
}
void MonsterKillEvent::to_bytes(PackedByteStream& out) const {
    out.encode_float(time);
    out.encode_u8(Utils::encode_monster_type(monsterId));
}
MonsterKillEvent MonsterKillEvent::from_bytes(PackedByteStream& in) {
    double time = in.decode_float();
    return {time, Utils::decode_monster_type(in.decode_u8())};
}

// ---- recording ----

void RecorderService::startRecording() {
    tileEvents.clear();
    monsterEventsByTeamId = nobodyKilled();
    keepMine(initialMapData);
}
void RecorderService::recordTileChangedType(Vec2i coord, int type) {
    tileEvents.push_back({GameWorld->runTime, Vec2(coord), type});
}
bool RecorderService::recordMonsterKilled(const std::string& monsterId, const std::string& teamId) {
    if (std::ranges::find(ids_to_ignore, monsterId) != std::end(ids_to_ignore)) return false;
    monsterEventsByTeamId[teamId].push_back({GameWorld->runTime, monsterId});
    return true;
}
void RecorderService::finishRecording() { keepMine(finalMapData); }

// ---- saves ----

Dict RecorderService::serialize() const {
    List tiles;
    for (auto& event : tileEvents) tiles.push(event.serialize());
    Dict monsters;
    for (auto& [team, events] : monsterEventsByTeamId) {
        List kills;
        for (auto& event : events) kills.push(event.serialize());
        monsters.set(team, kills);
    }
    return {{"tileEvents", tiles}, {"monsterEvents", monsters}};
}

void RecorderService::deserialize(const Dict& data) {
    tileEvents.clear();
    for (auto& event : data.get("tileEvents").list())
        tileEvents.push_back(TileDestroyedEvent::deserialize_new(event.dict()));
    monsterEventsByTeamId = nobodyKilled();
    auto take = [this](const std::string& team, const List& events) {
        for (auto& event : events)
            monsterEventsByTeamId[team].push_back(MonsterKillEvent::deserialize_new(event.dict()));
    };
    const Value& monsters = data.get("monsterEvents");
    if (monsters.isList()) take("team1", monsters.list()); // older saves have only one team
    for (auto& [team, events] : monsters.dict()) take(team.text(), events.list());
}

// ---- packets ----

namespace {
constexpr size_t MOST_ENTRIES = 255; // most entries of each sum, as packets have one byte for their number

void write(PackedByteStream& out, const Tally& tally) {
    size_t count = std::min(tally.size(), MOST_ENTRIES);
    out.encode_u8(int64_t(count));
    for (auto& [source, damage] : tally) {
        if (count-- == 0) break;
        out.encode_var(source);
        out.encode_float(damage);
    }
}
Tally readTally(PackedByteStream& in) {
    Tally tally;
    for (int left = in.decode_u8(); left > 0 && in.ok(); --left) {
        std::string source = in.decode_var().text();
        tally[source] = in.decode_float();
    }
    return tally;
}

template <class Event> void write(PackedByteStream& out, const std::vector<Event>& events) {
    out.encode_u32(int64_t(events.size()));
    out.ensure_space(events.size() * Event::BYTE_SIZE);
    for (auto& event : events) event.to_bytes(out);
}
// Reads a list of events. None if the packet is too short for them.
template <class Event> std::optional<std::vector<Event>> readEvents(PackedByteStream& in) {
    auto count = size_t(in.decode_u32());
    if (!in.ok() || count > (in.size() - in.offset) / Event::BYTE_SIZE) return {};
    std::vector<Event> events;
    events.reserve(count);
    while (count-- > 0) events.push_back(Event::from_bytes(in));
    return events;
}
bool isSound(const TileDestroyedEvent& event) { return std::isfinite(event.time) && event.coord.isFinite(); }
} // namespace

// The order of the teams is part of the format.
Bytes RecorderService::to_bytes() const {
    std::vector<std::string> teams = Level->teams;
    std::ranges::sort(teams);
    PackedByteStream out;
    write(out, tileEvents);
    out.encode_u8(int64_t(teams.size()));
    for (auto& team : teams) {
        auto kills = monsterEventsByTeamId.find(team);
        write(out, kills == monsterEventsByTeamId.end() ? Kills() : kills->second);
        write(out, GameWorld->trackedDamageReceivedByTeamId[team]);
        write(out, GameWorld->trackedDamageDealtByTeamId[team]);
    }
    out.encode_var(initialMapData ? Value(initialMapData->pack()) : Value());
    return out.data;
}

bool RecorderService::from_bytes(const Bytes& bytes) {
    auto in = PackedByteStream::from_bytes(bytes);
    auto tiles = readEvents<TileDestroyedEvent>(in);
    if (!tiles || !std::ranges::all_of(*tiles, isSound)) return false;
    std::map<std::string, Kills, std::less<>> kills;
    std::map<std::string, Tally> received, dealt;
    int teams = in.decode_u8();
    for (int number = 1; number <= teams; ++number) {
        std::string team = Utils::decode_team_id(number);
        auto events = readEvents<MonsterKillEvent>(in);
        if (!events) return false;
        kills[team] = std::move(*events);
        received[team] = readTally(in);
        dealt[team] = readTally(in);
    }
    Value mine = in.decode_var(); // none if the sender joined late and never had the whole mine
    auto first = mine.isNone() ? std::nullopt : MapData::unpack(mine.bytes());
    if (!in.ok() || in.is_not_finished() || (!mine.isNone() && !first)) return false;
    if (first) initialMapData = std::move(first);
    tileEvents = std::move(*tiles);
    monsterEventsByTeamId = std::move(kills);
    GameWorld->trackedDamageReceivedByTeamId = std::move(received);
    GameWorld->trackedDamageDealtByTeamId = std::move(dealt);
    return true;
}
void RecorderService::remote_set_recorder_data(Bytes recording) {
    if (!from_bytes(recording)) net().refuse("the recording of the run", "malformed");
}
