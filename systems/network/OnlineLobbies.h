// Games with players far away: opens a lobby on the lobby server, finds those of others, and joins one by its
// code. All packets go over that server, so nobody opens a port at home.
//   if (OnlineLobbies->isReady()) OnlineLobbies->host();
#pragma once
#include "engine/net/LobbyRoad.h"
#include "engine/scene/Service.h"

class OnlineLobbiesService : public Node {
    NODE(OnlineLobbiesService, Node)
public:
    // ---- where the server is: kept in the player's folder, unless the build brings one ----
    std::string lobbyServer; // the build's
    const std::string& server() const { return address; }
    void setServer(const std::string& address);
    bool isReady() const { return bool(door); }
    LobbyDoor door; // to it

    void host();      // asks whether the server is there: `hosted` or `host_failed` follows
    void open();      // at once; if that fails, the session ends with a message
    void openAgain(); // for a run that goes on: without the server it does so in one's own network
    void join_from_code(const std::string& code);
    void giveUp();                            // the player no longer waits for an answer to one of these
    void join(const std::string& invitation); // the id of a lobby, or what `create_crossplay_lobby` was told
    void find();                              // what there is comes as signals of the platform
    // A player's number at a console's own service, as its profile cards want it; "0" without one.
    void get_xuid_from_entity_id(const std::string& cloudId, std::function<void(std::string)> answered);
    Signal<> hosted;
    Signal<std::string> host_failed, join_code_failed; // why
    std::string join_code;                             // of the game that is played; "" without any

    void onBuilt() override;
    void frame(double dt) override;

private:
    using Answer = std::function<void(const Dict&)>;
    struct Question {
        std::unique_ptr<LobbyQuestion> way;
        Answer answered; // none: it only says farewell
        bool isPlayers;
    };
    void ask(const Dict& question, Answer answered, bool isPlayers = true);
    void leave();

    std::string address;
    std::vector<Question> questions;
    std::shared_ptr<LobbyNews> news; // of the lobby that one plays in
    bool goesOnWithout = false;
    std::map<std::string, std::string> xuid_cache;
};

inline Service<OnlineLobbiesService> OnlineLobbies;
