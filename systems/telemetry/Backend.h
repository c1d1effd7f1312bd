// The anonymous online identity of this installation, and events for those who balance the game. The stream
// of events is switched off: nothing that is reported here leaves the machine.
#pragma once
#include "engine/scene/Service.h"

class BackendService : public Node {
    NODE(BackendService, Node)
public:
    // ---- of the build, see Backend.yaml ----
    static constexpr std::string_view SETTING_CLOUD_TITLE_ID = "cloud/title_id";
    std::string titleId;    // of the game at the online services
    Dict titleIdsByBranch;  // and of the builds that a store gives to testers
    std::string qaPlayerId; // who has this id gets the testers' options; a public release names nobody
    std::string address;    // of the store for uploaded events
    bool logEvents = false;
    std::vector<std::string> ignoredEvents;

    void init();
    std::string playerId; // with which one logs in: a secret
    bool enableTracking = true;
    void updateEnableTracking(); // after each decision about online play
    Signal<> loggedIn;

    void event(std::string_view type, Dict data = {}); // may get stamps
    void sendBufferedEvents() {}                       // events are never buffered while the stream is off
    int eventCounter = 1;
    bool enablePlaystreamTelemetry = false;

    // Runs out of the events of a session: {"level", "cycles", "upgrades" ..., "state", "duration", "meta"}.
    static List parseRunsFromSession(List session);

    void onBuilt() override;

private:
    void readPlayerId();
    void onLogin();
};

inline Service<BackendService> Backend;
