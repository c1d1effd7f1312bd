// The row of a game that can be joined. It disappears if the game isn't found again.
#pragma once
#include "engine/ui/Button.h"
#include "systems/network/Discovery.h"
#include <optional>

class LobbyEntry : public Button {
    NODE(LobbyEntry, Button)
public:
    void setServer(const LocalServer& server);
    void setLobby(const PlatformLobby& lobby);
    void touch() { dereferenced = false, timeElapsed = 0; } // the game was found again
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
    bool dereferenced = false;                    // not found yet in the present round of the search
};
