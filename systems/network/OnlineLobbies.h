// Games with players far away: opens a lobby on the lobby server, finds those of others, and joins one by its
// code. All packets go over that server, so nobody opens a port at home.
//   if (OnlineLobbies->isReady()) OnlineLobbies->host();
#pragma once
#include "engine/net/LobbyRoad.h"
#include "engine/scene/Service.h"

class OnlineLobbiesService : public Node {
    NODE(OnlineLobbiesService, Node)
public:
    // ---- where the server is: kept in the player's folder ----
    const std::string& server() const { return address; }
    void setServer(const std::string& address);
    bool isReady() const { return bool(door); }
    LobbyDoor door; // to it

    void host(); // asks whether the server is there: `hosted` or `host_failed` follows
    void open(); // at once; if that fails, the session ends with a message
    void join_from_code(const std::string& code);
    void join(const std::string& lobby);
    void find(); // what there is comes as signals of the platform
    Signal<> hosted;
    Signal<std::string> host_failed, join_code_failed; // why
    std::string join_code;                             // of the game that is played; "" without any

    void onBuilt() override;
    void frame(double dt) override;

private:
    using Answer = std::function<void(const Dict&)>;
    void ask(const Dict& question, Answer answered);
    void leave();

    std::string address;
    std::vector<std::pair<std::unique_ptr<LobbyQuestion>, Answer>> questions;
    std::shared_ptr<LobbyNews> news; // of the lobby that one plays in
};

inline Service<OnlineLobbiesService> OnlineLobbies;
