/*
 * Collects what happens in a run and turns it into two forms, a Dict for saves and a byte stream
 * with which the host passes its recording on. startRecording comes first, as it empties the lists
 * and copies the mine; the record methods then append events with GameWorld's run time, and
 * finishRecording takes the second copy. The byte form also carries the damage tallies, which
 * belong to GameWorld. Writer and reader of each form must change together: the events have no
 * tags in the bytes, so only their order tells them apart.
 */
#include "systems/recorder/Recorder.h"
#include "engine/core/TextForm.h"
#include "engine/net/Net.h"
#include "game/GameWorld.h"
#include "game/Level.h"
#include "systems/Utils.h"
#include "systems/network/PackedByteStream.h"

REGISTER(RecorderService, c) {
    c.remote("remote_set_recorder_data", &RecorderService::remoteSetRecorderData, FromHost);
}

namespace {
constexpr std::string_view idsToIgnore[] = {"scarabarm", "rock"}; // a part of a monster, and a missile

// Replaces the copy only if the level has a mine with used cells. Otherwise the copy stays as it
// was, empty or not.
void keepMine(std::optional<MapData>& copy) {
    auto mine = Level->mine();
    if (mine && !mine->getUsedBiomeCells().empty()) copy.emplace(*mine);
}
// `kills[team]` alone inserts an empty list, so each team of the level has an entry even if it
// never kills anything.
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
TileDestroyedEvent TileDestroyedEvent::deserializeNew(const Dict& data) {
    // An event saved without a type counts as a destroyed tile.
    return {data.get("time").real(), Utils::parseVector(data.get("coord")), data.get("type", DESTROYED)};
}
// The sizes must add up to BYTE_SIZE, with which readEvents checks its count: 4 bytes for the
// time, 8 for the coordinate and 1 for the type make 13. The type has to fit into a signed byte,
// as DESTROYED is -1.
void TileDestroyedEvent::toBytes(PackedByteStream& out) const {
    out.encodeFloat(time);
    out.encodeVector(coord);
    out.encodeS8(type);
}
TileDestroyedEvent TileDestroyedEvent::fromBytes(PackedByteStream& in) {
    TileDestroyedEvent event;
    event.time = in.decodeFloat();
    event.coord = in.decodeVector();
    event.type = in.decodeS8();
    return event;
}

Dict MonsterKillEvent::serialize() const { return {{"time", time}, {"monsterId", monsterId}}; }
MonsterKillEvent MonsterKillEvent::deserializeNew(const Dict& data) {
    return {data.get("time").real(), data.get("monsterId").text()};
}
void MonsterKillEvent::toBytes(PackedByteStream& out) const {
    out.encodeFloat(time);
    // The id travels as one byte, not as text. With the 4 bytes of the time this makes the 5 of
    // BYTE_SIZE.
    out.encodeU8(Utils::encodeMonsterType(monsterId));
}
MonsterKillEvent MonsterKillEvent::fromBytes(PackedByteStream& in) {
    double time = in.decodeFloat();
    return {time, Utils::decodeMonsterType(in.decodeU8())};
}

// ---- recording ----

void RecorderService::startRecording() {
    tileEvents.clear();
    monsterEventsByTeamId = nobodyKilled();
    keepMine(initialMapData);
}
void RecorderService::recordTileChangedType(Vec2i coord, int type) {
    // Events are only appended, so a tile that changes twice has two of them.
    tileEvents.push_back({GameWorld->runTime, Vec2(coord), type});
}
bool RecorderService::recordMonsterKilled(const std::string& monsterId, const std::string& teamId) {
    if (std::ranges::find(idsToIgnore, monsterId) != std::end(idsToIgnore)) return false;
    // A team that the level doesn't list gets an entry here too. Saves keep it, but toBytes goes
    // by Level->teams and leaves it out.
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
        tileEvents.push_back(TileDestroyedEvent::deserializeNew(event.dict()));
    // Level->teams must be set before loading, as it supplies the empty lists. Teams found only in
    // the save are added by `take`.
    monsterEventsByTeamId = nobodyKilled();
    auto take = [this](const std::string& team, const List& events) {
        for (auto& event : events)
            monsterEventsByTeamId[team].push_back(MonsterKillEvent::deserializeNew(event.dict()));
    };
    const Value& monsters = data.get("monsterEvents");
    if (monsters.isList()) take("team1", monsters.list()); // older saves have only one team
    for (auto& [team, events] : monsters.dict()) take(team.text(), events.list());
}

// ---- packets ----

namespace {
constexpr size_t MOST_ENTRIES = 255; // most entries of a tally, as packets have one byte for their number

void write(PackedByteStream& out, const Tally& tally) {
    size_t count = std::min(tally.size(), MOST_ENTRIES);
    out.encodeU8(int64_t(count));
    // With 300 entries the byte says 255, and the loop breaks at the 256th, when `count` has come
    // down to 0. Without the break the reader would take the surplus for the next part of the
    // packet.
    for (auto& [source, damage] : tally) {
        if (count-- == 0) break;
        out.encodeVar(source);
        out.encodeFloat(damage);
    }
}
Tally readTally(PackedByteStream& in) {
    Tally tally;
    // Stops early in a packet that ends too soon. The tally is then incomplete, but fromBytes
    // tests ok() again and drops it.
    for (int left = in.decodeU8(); left > 0 && in.ok(); --left) {
        std::string source = in.decodeVar().text();
        tally[source] = in.decodeFloat();
    }
    return tally;
}

template <class Event> void write(PackedByteStream& out, const std::vector<Event>& events) {
    out.encodeU32(int64_t(events.size()));
    out.ensureSpace(events.size() * Event::BYTE_SIZE);
    for (auto& event : events) event.toBytes(out);
}
// Reads a list of events. None if the packet is too short for them.
template <class Event> std::optional<std::vector<Event>> readEvents(PackedByteStream& in) {
    auto count = size_t(in.decodeU32());
    // Must come before `reserve`, so that a damaged count can't ask for a huge amount of memory.
    // With 130 bytes left, at most 10 tile events of 13 bytes are accepted. Dividing the rest,
    // rather than multiplying the count, can't overflow.
    if (!in.ok() || count > (in.size() - in.offset) / Event::BYTE_SIZE) return {};
    std::vector<Event> events;
    events.reserve(count);
    while (count-- > 0) events.push_back(Event::fromBytes(in));
    return events;
}
bool isSound(const TileDestroyedEvent& event) { return std::isfinite(event.time) && event.coord.isFinite(); }
} // namespace

// The order of the teams is part of the format.
Bytes RecorderService::toBytes() const {
    // Sorts a copy, so the level keeps its own order. The packet holds no names: fromBytes takes
    // the first team for decodeTeamId(1), the second for decodeTeamId(2).
    std::vector<std::string> teams = Level->teams;
    std::ranges::sort(teams);
    PackedByteStream out;
    write(out, tileEvents);
    out.encodeU8(int64_t(teams.size()));
    for (auto& team : teams) {
        auto kills = monsterEventsByTeamId.find(team);
        write(out, kills == monsterEventsByTeamId.end() ? Kills() : kills->second);
        // The [] adds an empty tally to GameWorld for a team without one, so each team has all
        // three parts in the packet.
        write(out, GameWorld->trackedDamageReceivedByTeamId[team]);
        write(out, GameWorld->trackedDamageDealtByTeamId[team]);
    }
    out.encodeVar(initialMapData ? Value(initialMapData->pack()) : Value());
    return out.data;
}

// Reads into local variables and assigns them only after the last check, which is what keeps the
// old recording whole if any part fails.
bool RecorderService::fromBytes(const Bytes& bytes) {
    auto in = PackedByteStream::fromBytes(bytes);
    auto tiles = readEvents<TileDestroyedEvent>(in);
    if (!tiles || !std::ranges::all_of(*tiles, isSound)) return false;
    std::map<std::string, Kills, std::less<>> kills;
    std::map<std::string, Tally> received, dealt;
    int teams = in.decodeU8();
    for (int number = 1; number <= teams; ++number) {
        std::string team = Utils::decodeTeamId(number);
        auto events = readEvents<MonsterKillEvent>(in);
        if (!events) return false;
        kills[team] = std::move(*events);
        received[team] = readTally(in);
        dealt[team] = readTally(in);
    }
    Value mine = in.decodeVar(); // none if the host has recorded no mine
    auto first = mine.isNone() ? std::nullopt : MapData::unpack(mine.bytes());
    // Bytes left over count as damage too, as does a mine that is there but can't be unpacked.
    if (!in.ok() || in.isNotFinished() || (!mine.isNone() && !first)) return false;
    // If the host sent no mine, the client keeps the copy that it made itself.
    if (first) initialMapData = std::move(first);
    tileEvents = std::move(*tiles);
    monsterEventsByTeamId = std::move(kills);
    GameWorld->trackedDamageReceivedByTeamId = std::move(received);
    GameWorld->trackedDamageDealtByTeamId = std::move(dealt);
    return true;
}
void RecorderService::remoteSetRecorderData(Bytes recording) {
    if (!fromBytes(recording)) net().refuse("the recording of the run", "malformed");
}
