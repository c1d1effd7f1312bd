// Replaces the online services on this machine, without sending anything: every login succeeds, and
// leaderboards are files in the player's folder. Answers are signals in a later frame.
#pragma once
#include "engine/scene/Service.h"
#include "engine/scene/Task.h"

class CloudServicesService : public Node {
    NODE(CloudServicesService, Node)
public:
    using Text = const std::string&;

    // ---- login ----
    void login_with_custom_id(Text custom_id, Text title_id, Text display_name);
    bool is_initialized() const { return state == LoggedIn; }
    bool is_initializing() const { return state == LoggingIn; }
    void set_port(int port) { this->port = port; } // port for later connections
    Signal<> logged_in;
    Signal<std::string> login_failed;
    // The public id of this player: 16 hexadecimal digits, as leaderboards have room for no more. The secret
    // login id can't be derived from it.
    const std::string& get_entity_id() const { return entityId; }
    static std::string entityOf(uint64_t number);

    // ---- leaderboards: {"name", "version", "entries"}, with the best result of each player ----
    void get_leaderboard(Text name, int firstRank, int count, int version);
    void get_leaderboard_around(Text name, int count, int version); // the player in the middle
    void get_friend_leaderboard(Text name, int version);            // friends are all players of this machine
    void submit_score(Text name, std::vector<std::string> scores, Text metadata); // score, run, companion
    // Keeps a score on the disk until one is submitted to this board, at the latest after the next login.
    void keep_score(Text name, const std::vector<std::string>& scores, Text metadata);
    void submit_kept_scores();
    Signal<Dict> leaderboard_loaded, leaderboard_around_entity_loaded, friend_leaderboard_loaded,
        score_submitted;
    Signal<std::string> load_leaderboard_failed;
    Signal<> score_submission_failed;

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
