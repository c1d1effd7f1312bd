// The anonymous online id of this installation, and events for balancing the game. Sending is switched off:
// no event leaves this machine.
#pragma once
#include "engine/scene/Service.h"

class BackendService : public Node {
    NODE(BackendService, Node)
public:
    // ---- set by the build, see Backend.yaml ----
    static constexpr std::string_view SETTING_CLOUD_TITLE_ID = "cloud/title_id";
    std::string titleId;    // the game's id at the online services
    Dict titleIdsByBranch;  // replace `titleId` in a store's branches for testers
    std::string qaPlayerId; // the player with this id sees testers' options; empty in public releases
    std::string address;    // the server for uploaded events
    bool logEvents = false;
    std::vector<std::string> ignoredEvents;

    void init();
    std::string playerId; // the login: keep it secret
    bool enableTracking = true;
    void updateEnableTracking(); // call it when the player allows or forbids online play
    Signal<> loggedIn;

    void event(std::string_view type, Dict data = {}); // adds the time, the version and the run to `data`
    void sendBufferedEvents() {}                       // nothing to send, as sending is switched off
    int eventCounter = 1;
    bool enablePlaystreamTelemetry = false;

    // Sorts a session's events into runs: {"level", "cycles", "upgrades" ..., "state", "duration", "meta"}.
    // Leaves out very short runs.
    static List parseRunsFromSession(List session);

    void onBuilt() override;

private:
    void readPlayerId();
    void onLogin();
};

inline Service<BackendService> Backend;
