/*
 * Packs a list of events into one JSON text and uploads it, base64-coded, as a file under the
 * session's id. The task sleeps until the server answers, and then either emits a signal or logs
 * the error.
 */
#include "systems/telemetry/SendEvents.h"
#include "engine/io/Json.h"
#include "engine/io/Packing.h"
#include "engine/net/Http.h"
#include "game/GameWorld.h"
#include "systems/logger/Logger.h"
#include "systems/telemetry/Backend.h"

REGISTER(SendEvents, c) {}

Dict Event::asDict() const {
    Dict dict{{"id", id}, {"time", timestamp}, {"runTime", runTime}, {"type", type}};
    if (data) dict.set("data", data);
    return dict;
}
std::string Event::json() const { return toJson(asDict()); }

Task SendEvents::do_(std::vector<Event> events) {
    List records;
    for (auto& event : events) records.push(event.asDict());
    std::string text = toJson(records);
    // The counter rises before the answer is known, so after events-1.txt the next call writes
    // events-2.txt, even if the first upload failed.
    std::string path = "/files/binary/sessions/" + GameWorld->sessionId + "/events-" +
                       std::to_string(fileCounter++) + ".txt";
    auto request = http({.url = Backend->address + path,
                         .method = "PUT",
                         .headers = {"Content-Type: text/plain"},
                         .body = toBase64({reinterpret_cast<const uint8_t*>(text.data()), text.size()})});
    HttpAnswer answer = co_await request->answered.next();
    if (answer.isGood())
        completedSend();
    else
        Logger->error(std::to_string(answer.status), "_on_SendEvents_request_completed", answer.body);
}
