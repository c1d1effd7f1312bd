// Lists of the Tarrows in the game: of all players, of this machine, or of a team.
#pragma once
#include "content/tarrow/Tarrow.h"
#include "engine/scene/Service.h"
#include <map>

struct TarrowQuery {
    std::vector<Tarrow*> tarrows;

    bool oneInsideKolv() const;
    bool allInsideKolv() const;
    bool oneInsideMine() const { return !allInsideKolv(); }
    bool allInsideMine() const { return !oneInsideKolv(); }
    bool oneInsideStation() const;
    bool allInsideStation() const;
    const std::vector<Tarrow*>& getAll() const { return tarrows; }
    size_t getCount() const { return tarrows.size(); }
    Tarrow* first() const { return tarrows.empty() ? nullptr : tarrows[0]; }
    bool has(const Tarrow* tarrow) const;
    bool hasPlayerId(std::string_view playerId) const;
    std::vector<Tarrow*> getAllFromTeam(std::string_view teamId) const;
    std::vector<std::string> getRelatedTeams() const;
    Tarrow* getClosest(Vec2 to) const;
};

class TarrowsService : public Node {
    NODE(TarrowsService, Node)
public:
    void registerTarrow(Tarrow* tarrow);
    void unregisterTarrow(Tarrow* tarrow);
    void replaceTarrow(Tarrow* newTarrow, Tarrow* oldTarrow);
    void unregisterRemoteTarrows(int peerId);
    void clear();
    void updateTeams();

    TarrowQuery all, local;
    const TarrowQuery none;
    const TarrowQuery& getPeer(int peerId) const; // empty for a peer without Tarrows
    TarrowQuery& getTeam(const std::string& teamId) { return teams[teamId]; }

    // Ask about all Tarrows, or those of a team. For a team without Tarrows, "all" is true and "one" is
    // false.
    bool oneInsideKolv(std::string_view teamId = "") const { return query(teamId).oneInsideKolv(); }
    bool allInsideKolv(std::string_view teamId = "") const { return query(teamId).allInsideKolv(); }
    bool oneInsideMine(std::string_view teamId = "") const { return query(teamId).oneInsideMine(); }
    bool allInsideMine(std::string_view teamId = "") const { return query(teamId).allInsideMine(); }
    bool oneInsideStation(std::string_view teamId = "") const { return query(teamId).oneInsideStation(); }
    bool allInsideStation(std::string_view teamId = "") const {
        return !teams.empty() && query(teamId).allInsideStation();
    }

    Tarrow* first() const { return local.first(); }
    const std::vector<Tarrow*>& getAll() const { return all.tarrows; }
    const std::vector<Tarrow*>& getAllOfTeam(std::string_view teamId) const;
    bool hasTeam(std::string_view teamId) const { return teams.contains(teamId); }
    Tarrow* getClosestTarrow(Vec2 to, std::string_view teamId = "") const {
        return query(teamId).getClosest(to);
    }
    bool hasTarrow(std::string_view playerId) const { return getTarrow(playerId); }
    Tarrow* getTarrow(std::string_view playerId) const;
    bool isMultiplayer() const { return all.getCount() > 1; }
    bool isLocalMultiplayer() const { return local.getCount() > 1; }
    Tarrow* getLocalTarrowByDeviceId(int deviceId) const;
    Tarrow* getLocalMouseUser() const;
    Dict serialize() const;
    void deserialize(const Dict& data);

    bool hasInitialTarrowsSpawned = false;
    bool isSplitScreen = true; // false while there is only one view for all local players
    void announceInitialTarrows();

    Signal<Tarrow*> tarrowRegistered, tarrowUnregistered;
    // Sent before the Tarrow is in the lists of its peer and team, so a listener may only read `all` and
    // `local`.
    Signal<Tarrow*> localTarrowRegistered;
    Signal<Tarrow*> localTarrowUnregistered, localTarrowReplaced;
    Signal<> tarrowsChanged, initialTarrowsSpawned;

private:
    const TarrowQuery& query(std::string_view teamId) const;
    void changed();

    std::map<int, TarrowQuery> peers;
    std::map<std::string, TarrowQuery, std::less<>> teams;
    std::map<std::string, Tarrow*, std::less<>> byPlayerId;
};

inline Service<TarrowsService> Tarrows;
