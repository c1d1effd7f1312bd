// Replaces the online services on this machine, without sending anything: every login succeeds, and
// leaderboards are stored in the player's folder. Answers are signals in a later frame.
#pragma once
#include "engine/scene/Service.h"
#include "engine/scene/Task.h"

class CloudServicesService : public Node {
    NODE(CloudServicesService, Node)
public:
    using Text = const std::string&;

    // ---- login ----
    void loginWithCustomId(Text customId, Text titleId, Text displayName);
    bool isInitialized() const { return state == LoggedIn; }
    bool isInitializing() const { return state == LoggingIn; }
    void setPort(int port) { this->port = port; } // has no effect here, as nothing is sent
    Signal<> loggedIn;
    Signal<std::string> loginFailed;
    // The public id of this player: a hash of the login id. It has 16 hexadecimal digits, as leaderboards
    // have room for no more.
    const std::string& getEntityId() const { return entityId; }
    static std::string entityOf(uint64_t number);

    // ---- leaderboards ----
    // The answers are {"name", "version", "entries"}, with the best result of each player.
    void getLeaderboard(Text name, int firstRank, int count, int version);
    void getLeaderboardAround(Text name, int count, int version); // with this player in the middle
    void getFriendLeaderboard(Text name, int version);            // friends are all players of this machine
    // `scores`: the score, the id of the run, and the id of the partner, if any.
    void submitScore(Text name, std::vector<std::string> scores, Text metadata);
    // Keeps a score for the next login, unless a higher one is kept already. Submitting any other score to
    // this board discards it.
    void keepScore(Text name, const std::vector<std::string>& scores, Text metadata);
    void submitKeptScores();
    Signal<Dict> leaderboardLoaded, leaderboardAroundEntityLoaded, friendLeaderboardLoaded, scoreSubmitted;
    Signal<std::string> loadLeaderboardFailed;
    Signal<> scoreSubmissionFailed;

private:
    Task answer(std::function<void()> tell); // calls `tell` in the next frame
    Dict read() const;
    List entriesOf(Text board) const; // sorted, the best first
    void sendPage(Signal<Dict>& signal, Text name, int version, const List& entries, int64_t from,
                  int64_t count);

    enum { LoggedOut, LoggingIn, LoggedIn } state = LoggedOut;
    std::string entityId, displayName;
    int port = 0;
};

inline Service<CloudServicesService> CloudServices;
