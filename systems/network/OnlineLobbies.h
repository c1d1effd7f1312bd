// Connects players over the internet: opens a lobby on the lobby server, lists the lobbies of others, and
// joins one by its code. All packets pass through that server, so no router needs an open port.
//   if (OnlineLobbies->isReady()) OnlineLobbies->host();
#pragma once
#include "engine/net/LobbyRoad.h"
#include "engine/scene/Service.h"

class OnlineLobbiesService : public Node {
    NODE(OnlineLobbiesService, Node)
public:
    // ---- the server's address: the one that the player has typed, else that of the build ----
    std::string lobbyServer; // the address that comes with the build
    const std::string& server() const { return address; }
    void setServer(const std::string& address);
    bool isReady() const { return bool(door); }
    LobbyDoor door; // opens connections to the server; empty without an address

    void host();      // opens a lobby if the server answers; `hosted` or `hostFailed` follows
    void open();      // opens a lobby without asking first; if that fails, the session ends
    void openAgain(); // hosts a loaded run; without the server it continues in the local network
    void joinFromCode(const std::string& code);
    void giveUp(); // the player has cancelled: nothing more comes of `host` and `joinFromCode`
    void join(const std::string& invitation); // a lobby's id, or the text given to `createCrossplayLobby`
    void find();                              // answers come as signals of Platform
    // Asks for a player's number at a console's service, to open the profile there; "0" if there is none.
    void getXuidFromEntityId(const std::string& cloudId, std::function<void(std::string)> answered);
    Signal<> hosted;
    Signal<std::string> hostFailed, joinCodeFailed; // both with the reason
    std::string joinCode;                           // the code of the present game; "" without a lobby

    void onBuilt() override;
    void frame(double dt) override;

private:
    using Answer = std::function<void(const Dict&)>;
    struct Question {
        std::unique_ptr<LobbyQuestion> way;
        Answer answered; // takes the answer; empty after that, and if the question was cancelled
        bool isPlayers;  // true: the player waits for the answer, and `giveUp` cancels the question
    };
    void ask(const Dict& question, Answer answered, bool isPlayers = true);
    void leave();

    std::string address;
    std::vector<Question> questions;
    std::shared_ptr<LobbyNews> news; // about the lobby of the present game
    bool goesOnWithout = false; // true: if no lobby can be opened, the game is hosted in the local network
    std::map<std::string, std::string> xuidCache;
};

inline Service<OnlineLobbiesService> OnlineLobbies;
