// The game's network session. Playing alone is a session too: this machine is then a host without clients, so
// the same code serves all ways to play:
//
//   if (Network->isServer()) ...                               // the host decides
//   Network->rpcServer(remote(this, &Drops::throwDrop, id, force));     // all others ask it
//   Network->rpcIfState(remote(kolv, &Kolv::autoheal), LEVEL_STAGE_SYNC, HERE_TOO);
//
// A joining peer first tells who it is (Handshake.cpp). Then it reports its ConnectionState, and the host
// answers with the data needed there (Answers.cpp).
#pragma once
#include "engine/net/Call.h"
#include "engine/scene/Service.h"
#include "engine/scene/Task.h"
#include "systems/network/Client.h"
#include <map>

class Chunker;
class Transport;

enum MultiplayerMode { // saved runs contain these numbers
    OFFLINE_SINGLEPLAYER,
    ONLINE_ENET,
    ONLINE_PLATFORM,
    ONLINE_CROSSPLAY,
    OFFLINE_SPLITSCREEN,
};
constexpr bool HERE_TOO = true; // argument of rpcIfState: the call runs on this peer too, once it was sent

class NetworkService : public Node {
    NODE(NetworkService, Node)
public:
    using enum MultiplayerMode;
    using enum ConnectionState;
    static constexpr double TIMEOUT = 30, TIMEOUT_DEV = 60; // seconds that a screen waits for other players
    static constexpr int ENET_LISTEN_PORT = 8742;
    static constexpr double NETWORK_POSITION_TICK_RATE = STEP; // seconds between two ticks

    // ---- the kind of session, and this peer's part in it ----
    MultiplayerMode multiplayerMode = OFFLINE_SINGLEPLAYER;
    void setMultiplayerMode(MultiplayerMode mode);
    bool isOfflineMode() const {
        return multiplayerMode == OFFLINE_SINGLEPLAYER || multiplayerMode == OFFLINE_SPLITSCREEN;
    }
    int peerId() const; // the host has 1, also when playing alone
    // For clients. isAccepted: the host has let this client in. isOnWayIn: the client still waits for that,
    // or for the first stage.
    bool isAccepted() const { return isLetIn; }
    bool isOnWayIn() const { return isClient() && (!isLetIn || localConnectionState == CONNECTING); }
    bool isServer() const; // also true when playing alone
    bool isClient() const { return !isServer(); }
    bool inCrossplayGame() const { return multiplayerMode == ONLINE_CROSSPLAY; }
    bool isNetworkReady() const; // true if there is a network and the online services answer
    double timeout() const;

    // ---- the other peers, in order of arrival; without those that still ask to join ----
    std::vector<std::shared_ptr<Client>> clients;
    Client* getClient(int peerId) const; // an unknown id logs an error and gives nullptr
    std::vector<int> peersIn(ConnectionStates states) const;
    bool allClientsIn(ConnectionStates states) const;
    ConnectionState localConnectionState = HANDSHAKE;
    void updateLocalConnectionState(ConnectionState state); // also reports it to all peers
    Signal<int> clientReady; // only on the host: this client has all data for the level
    Signal<int> clientLeft;

    // ---- sending calls made with remote(node, &Class::operation, arguments...) ----
    void rpcForStates(const Call& call, ConnectionStates states, bool hereToo = false) const;
    void rpcIfState(const Call& call, ConnectionState state, bool hereToo = false) const {
        rpcForStates(call, state, hereToo);
    }
    void rpcServer(const Call& call) const { call.toHost(); } // on the host it runs here
    void rpcOrLocal(int peerId, const Call& call) const { call.to(peerId); }
    // For remote calls that name a player: does the caller control that player? The host may act for all.
    bool senderControls(std::string_view playerId) const;

    // ---- the tick: the number of steps. `networkTick` is sent once a frame, when its first step ends ----
    int64_t tickCount = 0;
    Signal<int64_t> networkTick;

    // ---- starting a session. If hosting fails it returns false, and the players see a message ----
    bool createEnetHost();
    void createEnetClient(const std::string& address, int port = ENET_LISTEN_PORT);
    bool host(std::unique_ptr<Transport> transport, MultiplayerMode mode); // over another kind of connection
    void join(std::unique_ptr<Transport> transport, MultiplayerMode mode);

    // ---- ending a session: closeSession leads to the title and shows the message there ----
    void closeSession(std::string message = "", bool kicked = false, std::string additional = "");
    void displayError(const std::string& error, const std::string& message);
    void resetSessionState(bool kicked = false); // ends the session, but stays in this stage
    void networkTeamEmptyClose();

    // ---- only on the host ----
    void refuse(const Client& client, const std::string& reason); // its player is told the reason
    void returnPartyToLoadout();                                  // leads all players to the hall
    void restartRun();                                            // begins a new run with the same loadout

    // ---- the size of the world that each player sees, in pixels ----
    void networkMainWindowSizeChanged(const std::map<std::string, Vec2>& sizes); // sizes by player id
    double getDropSyncDistance(const std::string& playerId) const;

    // ---- a client that joins a running level has chosen its players ----
    void finishDeviceSelection(std::vector<int> deviceIds, std::vector<std::string> playerIds,
                               std::string cloudId, std::string platformId,
                               std::vector<std::string> platformUserIds,
                               std::vector<std::string> platformUserNames);

    // ---- only on a client: data of the host has been taken over ----
    Signal<> upgradesSet, statsSet;
    void remoteSetRunStats(Bytes stats); // statistics for the screens at the end of a run

    std::string activeMods; // ids and versions, see Mods::active; all peers need the same

    Chunker* chunker = nullptr;
    void onBuilt() override;
    void physicsStep(double dt) override;
    void frame(double dt) override;

private:
    friend struct Client;

    void forgetOthers();
    void leaveNet();
    void peerJoined(int peerId);
    void peerLeft(int peerId);
    void connected();
    void hostGone();
    Task leaveForTitle(std::string message, std::string additional, bool wasJoining);
    void teamEmptyClose() { closeSession("multiplayer.error.otherteamquit"); }
    void setViewportSizes(Dict sizes);

    // Implemented in Handshake.cpp.
    void sendHandshakeRequest();
    void clientHandshakeRequest(Bytes request);
    void admit(std::shared_ptr<Client> newcomer);
    void refuseVersion(const Client& client);
    void cutOffIn(double seconds, const Client& client);
    void cutOffIfSilent(int peerId, bool mayDecideStill = true);
    std::string reasonToRefuse(const Client& newcomer) const;
    std::shared_ptr<Client> newcomer() const; // the newcomer that sent the running call
    void finishShowCrossplaySystemPopup(bool activated);
    void setHandshakeInfo(bool, std::string, std::string, std::string, std::string, std::string, std::string);
    void remoteAcceptHandshake(int64_t ticks, bool crossplay);
    void remoteRejectHandshake(std::string reason);
    void remoteModsMismatch(std::string expected);
    void remoteShowCrossplaySystemPopup();
    Task askAboutCrossplay();
    void networkFinishShowCrossplaySystemPopup(bool activated);

    // Implemented in Answers.cpp.
    void setConnectionState(int state);
    void connectStateUpdate(std::vector<int64_t> peersAndStates);
    void sendStatesTo(const Client& newcomer);
    void printConnectionState(ConnectionState state) const;
    void doWork(Client& client);
    void remoteStartStage(std::string name, List data);
    void remoteFullDataSync(int64_t size, Bytes packed);
    void remoteSyncTicks(int64_t ticks);
    void remoteSetMapData(int64_t size, Bytes packed);
    void remoteSetLandmarkData(std::vector<std::string> biomes, Dict chamberPlacements, Dict cavePlacements);
    void remoteSetUpgradeData(int64_t size, Bytes packed);
    void remoteSetGadgets(Dict gadgetIds);
    void remoteSetTileStateData(Bytes states);
    void remoteSetChamberIds(Dict chamberIds);
    void remoteRejectDueGameEnd();
    void onceLevelIsBuilt(std::function<void()> call);
    void tellLevel();

    std::vector<std::shared_ptr<Client>> newcomers;     // only on the host: connected, but not accepted yet
    std::vector<std::function<void()>> waitingForLevel; // only on a client: run once its level is complete
    bool isLetIn = false;                               // only on a client: the host has accepted it
    bool closing = false;                               // true from closeSession until the title opens
    int64_t tickProcessFrame = -1;
    std::map<std::string, Vec2, std::less<>> viewportSizesByPlayerId;
};

inline Service<NetworkService> Network;
