// One game that can be joined: a press does. It goes by itself when the game is not found again.
#pragma once
#include "engine/ui/Button.h"
#include "systems/network/Discovery.h"
#include <optional>

class LobbyEntry : public Button {
    NODE(LobbyEntry, Button)
public:
    void setServer(const LocalServer& server);
    void setLobby(const PlatformLobby& lobby);
    void touch() { dereferenced = false, timeElapsed = 0; } // found again
    Signal<> freed;

    void onReady() override;
    void frame(double dt) override;

private:
    void show(const std::string& name, const std::string& platform, const std::string& version,
              const char* sign);
    void dereference() { dereferenced = true; }
    void remove();
    void join();

    std::optional<LocalServer> server;
    std::optional<PlatformLobby> lobby;
    double timeElapsed = 0, timeUntilExpired = 0; // seconds
    bool dereferenced = false;                    // a new round of the search has begun since it was found
};
