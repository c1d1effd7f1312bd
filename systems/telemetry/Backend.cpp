/*
 * Finds out who is playing, starts the login to the cloud, and prepares the game's events. `init`
 * reads the player's id, then settles the QA options, then decides on tracking, and each step uses
 * the result of the one before. Once the login succeeds, onLogin tells the listeners and raises
 * the first event; `event` drops what isn't wanted, adds the data of session and run, counts and
 * may log. parseRunsFromSession stands apart: it sorts a given list of events into runs and uses
 * no state of the service.
 */
#include "systems/telemetry/Backend.h"
#include "engine/core/Text.h"
#include "engine/io/Json.h"
#include "engine/io/Packing.h"
#include "engine/io/System.h"
#include "game/GameWorld.h"
#include "systems/build-customization/BuildCustomization.h"
#include "systems/logger/Logger.h"
#include "systems/platform/CloudServices.h"
#include "systems/platform/Platform.h"
#include <chrono>
#include <sys/stat.h>

REGISTER(BackendService, c) {
    c.field("titleId", &BackendService::titleId)
        .field("titleIdsByBranch", &BackendService::titleIdsByBranch)
        .field("qaPlayerId", &BackendService::qaPlayerId)
        .field("address", &BackendService::address)
        .field("logEvents", &BackendService::logEvents)
        .field("ignoredEvents", &BackendService::ignoredEvents);
}

void BackendService::onBuilt() {
    if (titleId.empty())
        Logger->error("Title Id was not set in ProjectSettings: " + std::string(SETTING_CLOUD_TITLE_ID));
}

void BackendService::init() {
    readPlayerId();
    // An empty qaPlayerId means that none is set, so it is never compared. This must come before
    // updateEnableTracking, which turns tracking off for QA options.
    if ((!qaPlayerId.empty() && playerId == qaPlayerId) || BuildCustomization->hasFeature("enable_qa_menu"))
        GameWorld->qaOptions = true;
    updateEnableTracking();
    // With `once`, a later login doesn't raise game_launched again.
    CloudServices->loggedIn.connect(this, &BackendService::onLogin).once();
}

// Reads the secret id with which the game logs in, or makes a new one. Only the player may read its file, as
// the id is enough to log in.
void BackendService::readPlayerId() {
    constexpr std::string_view FILE_NAME = "id.txt";
    const Folder& folder = Program::current->settings.files.player;
    if (auto text = folder.readText(FILE_NAME)) playerId = fromJson(*text).dict().get("player-id").text();
    // Only an id that isn't empty counts. Otherwise a new one is made and the file is written
    // over.
    if (!playerId.empty()) return;
    playerId = makeUuid();
    Logger->info("generated random player id", "Backend.init");
    // Takes all rights from group and others: a new file asked for with 0666 gets 0600. The mask
    // holds for the whole process, so it is put back right after the write.
    mode_t usual = umask(0077);
    auto fault = folder.writeText(FILE_NAME, toJson(Dict{{"player-id", playerId}}));
    umask(usual);
    // Not fatal: the new id serves until the program ends, but the next start will make another
    // one.
    if (fault) Logger->warn("the player id can't be kept", "Backend.init", fault.message());
}

void BackendService::updateEnableTracking() {
    bool online = GameWorld->isAllowOnlineMultiplayer();
    enableTracking = !GameWorld->qaOptions && online && !BuildCustomization->hasFeature("disable_pc_options");
    // Lets this method be called again later without a second login. Tracking is settled above,
    // even when offline.
    if (!online || CloudServices->isInitialized()) return;
    // The port must be set before the login below.
    if (GameWorld->useRandomPort) CloudServices->setPort(Program::current->random.whole(50000, 65535));
    Platform->loginToCloud();
}

static Dict now() {
    // The C library counts years from 1900 and months from 0: tm_year 130 and tm_mon 0 mean
    // January 2030. localtime_r fills our own `local`, where localtime would use a buffer shared
    // by all threads.
    auto time = std::chrono::system_clock::to_time_t(std::chrono::system_clock::now());
    std::tm local{};
    localtime_r(&time, &local);
    return {{"year", local.tm_year + 1900}, {"month", local.tm_mon + 1}, {"day", local.tm_mday},
            {"hour", local.tm_hour},        {"minute", local.tm_min},    {"second", local.tm_sec}};
}

void BackendService::onLogin() {
    Logger->info("successful login", "Backend._on_CloudClient_logged_in");
    loggedIn();
    event("game_launched", {{"date", now()},
                            {"startupTime", Program::current->milliseconds()},
                            {"platform_name", systemInfo().name},
                            {"version", GameWorld->version},
                            {"buildType", GameWorld->buildType}});
}

// ---- events ----

void BackendService::event(std::string_view type, Dict data) {
    // Events dropped here don't raise eventCounter either.
    if (!enableTracking || !enablePlaystreamTelemetry ||
        std::ranges::find(ignoredEvents, type) != ignoredEvents.end())
        return;
    // These keys replace values of the same name that the caller passed.
    data.set("sessionId", GameWorld->sessionId);
    data.set("version", GameWorld->version);
    data.set("timestamp", Program::current->milliseconds());
    if (!GameWorld->runId.empty()) {
        data.set("runId", GameWorld->runId);
        data.set("runTime", GameWorld->runTime);
    }
    ++eventCounter;
    if (logEvents) Logger->info(toJson(data));
}

// ---- sorting events into runs ----

namespace {
constexpr size_t LEAST_CYCLES = 3; // shorter runs are ignored
// Types are in lower case, as parseRunsFromSession compares them with lowered names. Both wave
// events go to one list, where they stay in order of time.
constexpr std::pair<std::string_view, const char*> LISTS[] = {{"cycle_change", "cycles"},
                                                              {"upgrade", "upgrades"},
                                                              {"gadget_unlocked", "gadgets"},
                                                              {"wave_started", "waves"},
                                                              {"wave_finished", "waves"},
                                                              {"gadget_used", "gadgetUses"},
                                                              {"battle_ability_used", "battleAbility"}};

Dict emptyRun(const Value& level) {
    Dict run{{"state", ""}, {"level", level}};
    // Each list exists from the start, so events can be pushed without a test, and a run without
    // upgrades has an empty list.
    for (auto& [type, list] : LISTS) run.set(list, List());
    return run;
}
bool isLongEnough(const Dict& run) { return run.get("cycles").list().size() >= LEAST_CYCLES; }
} // namespace

List BackendService::parseRunsFromSession(List session) {
    // The loop below relies on this order: an event belongs to the last level launched before it.
    std::sort(session.begin(), session.end(),
              [](const Value& a, const Value& b) { return a.dict().get("time") < b.dict().get("time"); });
    List runs;
    std::optional<Dict> run;
    Value meta = Dict(), start = 0;
    for (const Value& entry : session) {
        Dict event = entry.dict();
        std::string type = lowerCase(event.get("type").text());
        if (type == "game_launched")
            meta = event.get("data");
        else if (type == "level_launched") {
            // A run that is still open at this point is dropped, as only an end or the end of the
            // session keeps one.
            run = emptyRun(event.get("data"));
            start = event.get("time");
        } else if (run) {
            // Times become relative to the launch of the level: launched at 1000, an event at 1600
            // gets 600. The largest of them is the duration, whatever the type of the event.
            event.set("time", event.get("time") - start);
            run->set("duration", std::max(run->get("duration", 0.0), event.get("time").real()));
            for (auto& [name, list] : LISTS)
                if (type == name) run->get(list).list().push(event);
            if (type != "game_won" && type != "game_lost") continue;
            run->set("state", type == "game_won" ? "won" : "lost");
            if (isLongEnough(*run)) runs.push(*run);
            run.reset();
        }
    }
    // A session may stop in the middle of a run. Such a run is kept with an empty state if it has
    // at least 3 cycles.
    if (run && isLongEnough(*run)) runs.push(*run);
    // All runs get the data of the last game_launched in the session, or an empty Dict if there
    // was none.
    for (Value& kept : runs) kept.dict().set("meta", meta);
    return runs;
}
