// Records a run for the screens after it: each tile that broke or changed and each monster that fell, with the time
// when it did, and the mine before and after. At the end the host's recording takes the place of its clients' own.
#pragma once
#include "engine/scene/Service.h"
#include "game/mine/MapData.h"
#include <map>

class PackedByteStream;

struct TileDestroyedEvent {
    static constexpr int BYTE_SIZE = 13, DESTROYED = -1;
    double time = 0; // seconds of the run
    Vec2 coord;
    int type = DESTROYED; // or what it became

    Dict serialize() const;
    static TileDestroyedEvent deserialize_new(const Dict& data);
    void to_bytes(PackedByteStream& out) const;
    static TileDestroyedEvent from_bytes(PackedByteStream& in);
};

struct MonsterKillEvent {
    static constexpr int BYTE_SIZE = 5;
    double time = 0;
    std::string monsterId; // "walker"

    Dict serialize() const;
    static MonsterKillEvent deserialize_new(const Dict& data);
    void to_bytes(PackedByteStream& out) const;
    static MonsterKillEvent from_bytes(PackedByteStream& in);
};

class RecorderService : public Node {
    NODE(RecorderService, Node)
public:
    using Kills = std::vector<MonsterKillEvent>;
    std::vector<TileDestroyedEvent> tileEvents;
    std::map<std::string, Kills, std::less<>> monsterEventsByTeamId;
    std::optional<MapData> initialMapData, finalMapData; // copies: the mine goes on changing

    void startRecording();
    void recordTileDestroyed(Vec2i coord) { recordTileChangedType(coord, TileDestroyedEvent::DESTROYED); }
    void recordTileChangedType(Vec2i coord, int type);
    bool recordMonsterKilled(const std::string& monsterId,
                             const std::string& teamId); // false: it doesn't count
    void finishRecording();

    // ---- saves ----
    Dict serialize() const;
    void deserialize(const Dict& data);

    // ---- packets. They also carry the game's tallies of damage dealt and received ----
    Bytes to_bytes() const;
    bool from_bytes(const Bytes& bytes);            // whole, or it changes nothing and gives false
    void remote_set_recorder_data(Bytes recording); // on a client, from the host
};

inline Service<RecorderService> Recorder;
