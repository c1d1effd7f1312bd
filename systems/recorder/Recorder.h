// Records a run for the screens at its end: the mine before and after, and the time of each changed tile and
// killed monster. At the end the clients replace their recording by the host's.
#pragma once
#include "engine/scene/Service.h"
#include "game/mine/MapData.h"
#include <map>

class PackedByteStream;

struct TileDestroyedEvent {
    static constexpr int BYTE_SIZE = 13, DESTROYED = -1;
    double time = 0; // seconds since the run began
    Vec2 coord;
    int type = DESTROYED; // new type of the tile

    Dict serialize() const;
    static TileDestroyedEvent deserializeNew(const Dict& data);
    void toBytes(PackedByteStream& out) const;
    static TileDestroyedEvent fromBytes(PackedByteStream& in);
};

struct MonsterKillEvent {
    static constexpr int BYTE_SIZE = 5;
    double time = 0;       // seconds since the run began
    std::string monsterId; // "walker"

    Dict serialize() const;
    static MonsterKillEvent deserializeNew(const Dict& data);
    void toBytes(PackedByteStream& out) const;
    static MonsterKillEvent fromBytes(PackedByteStream& in);
};

class RecorderService : public Node {
    NODE(RecorderService, Node)
public:
    using Kills = std::vector<MonsterKillEvent>;
    std::vector<TileDestroyedEvent> tileEvents;
    std::map<std::string, Kills, std::less<>> monsterEventsByTeamId;
    std::optional<MapData> initialMapData, finalMapData; // copies, as the mine keeps changing

    void startRecording();
    void recordTileDestroyed(Vec2i coord) { recordTileChangedType(coord, TileDestroyedEvent::DESTROYED); }
    void recordTileChangedType(Vec2i coord, int type);
    // Returns false if the monster isn't counted.
    bool recordMonsterKilled(const std::string& monsterId, const std::string& teamId);
    void finishRecording();

    // ---- saves ----
    Dict serialize() const;
    void deserialize(const Dict& data);

    // ---- packets: they also contain the sums of damage dealt and received ----
    Bytes toBytes() const;
    bool fromBytes(const Bytes& bytes);          // false, and no change, if damaged
    void remoteSetRecorderData(Bytes recording); // sent by the host to its clients
};

inline Service<RecorderService> Recorder;
