// The online services, as far as one machine can stand in for them: everybody may log in, and boards lie in
// the player's folder. Nothing leaves this machine. Each answer is a signal in a later frame.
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
    void set_port(int port) { this->port = port; } // of the connections to come
    Signal<> logged_in;
    Signal<std::string> login_failed;
    // Who this is to others: 16 hexadecimal digits, which is what a row of a board has room for. They tell
    // nothing of the id that one logs in with.
    const std::string& get_entity_id() const { return entityId; }
    static std::string entityOf(uint64_t number);

    // ---- boards: {"name", "version", "entries"}. Each player has one entry there, the best ----
    void get_leaderboard(Text name, int firstRank, int count, int version);
    void get_leaderboard_around(Text name, int count, int version); // the player's own entry in the middle
    void get_friend_leaderboard(Text name, int version); // friends are all who play on this machine
    void submit_score(Text name, std::vector<std::string> scores, Text metadata); // score, run, companion
    Signal<Dict> leaderboard_loaded, leaderboard_around_entity_loaded, friend_leaderboard_loaded,
        score_submitted;
    Signal<std::string> load_leaderboard_failed;
    Signal<> score_submission_failed;

private:
    Task answer(std::function<void()> tell); // in the next frame
    Dict read() const;
    List entriesOf(Text board) const; // the best first
    void sendPage(Signal<Dict>& signal, Text name, int version, const List& entries, int64_t from,
                  int64_t count);

    enum { LoggedOut, LoggingIn, LoggedIn } state = LoggedOut;
    std::string entityId, displayName;
    int port = 0;
};

inline Service<CloudServicesService> CloudServices;
