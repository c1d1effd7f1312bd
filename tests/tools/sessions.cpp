// The tool that reads other players' sessions from a store. Its key may only be sent to that store.
#include "engine/core/Text.h"
#include "engine/io/Json.h"
#include "engine/ui/ItemList.h"
#include "engine/ui/Toggle.h"
#include "systems/telemetry/Backend.h"
#include "tests/tools/Bench.h"
#include "tool/SessionViewer/RunChart.h"
#include "tool/SessionViewer/SessionStore.h"
#include "tool/SessionViewer/SessionViewer.h"
#include <arpa/inet.h>
#include <sys/socket.h>
#include <thread>
#include <unistd.h>

namespace {
// Builds a session as JSON: one launch event, then ten events for each run. The same number of
// runs gives the same text, so tests can call it again to get what the server must have sent.
std::string session(int runs) {
    List events{Dict{{"id", 0}, {"type", "game_launched"}, {"time", 0}, {"data", Dict{{"version", "1.2"}}}}};
    for (int run = 0; run < runs; ++run) {
        double start = run * 1e6 + 1;
        auto add = [&](double time, const char* type, Value data = {}) {
            // The id is the number of events so far, which keeps ids equal to positions in the
            // list.
            events.push(
                Dict{{"id", int64_t(events.size())}, {"type", type}, {"time", start + time}, {"data", data}});
        };
        add(0, "level_launched");
        for (int i = 0; i < 5; ++i)
            add(i * 6e4, "cycle_change", Dict{{"i", i * 4}, {"w", i}, {"s", 1}, {"health", 800 - i * 150}});
        add(7e4, "wave_started"), add(9e4, "wave_finished"), add(1e5, "upgrade", "drill_1");
        // Only the first run is won. Each run lasts 3e5 milliseconds, which the viewer shows as
        // 5m, and the next one starts 1e6 after the start of the one before.
        add(3e5, run ? "game_lost" : "game_won");
    }
    return toJson(events);
}

// A small server that gives an answer for each address, one request at a time.
class Store {
public:
    // No port is given, so the system picks a free one, and getsockname() tells which. `url` must
    // be complete before the thread starts, because answerTo() reads it there.
    Store() {
        sockaddr_in own{.sin_family = AF_INET, .sin_addr = {htonl(INADDR_LOOPBACK)}};
        socklen_t size = sizeof own;
        REQUIRE(bind(listener, reinterpret_cast<sockaddr*>(&own), size) == 0);
        REQUIRE(listen(listener, 8) == 0);
        getsockname(listener, reinterpret_cast<sockaddr*>(&own), &size);
        url = "http://127.0.0.1:" + std::to_string(ntohs(own.sin_port));
        worker = std::thread([this] { serve(); });
        // Keeps clients that heed this variable from sending requests for the local server through
        // a proxy.
        setenv("no_proxy", "127.0.0.1", 1);
    }
    ~Store() {
        // The thread usually waits in accept(). Shutting the socket down makes that call fail,
        // which ends the loop, so join() can return. The socket is closed last, when the thread no
        // longer uses its number.
        shutdown(listener, SHUT_RDWR);
        worker.join();
        close(listener);
    }
    std::string url;

private:
    std::string answerTo(const std::string& request) const {
        if (request.find("action=count") != request.npos) return "120";
        // Anything that is neither a count nor a listing gets a session: two runs if "two" occurs
        // in the request, otherwise three. The tests tell the two files apart by this.
        if (request.find("/api/files/") == request.npos)
            return session(request.find("two") != request.npos ? 2 : 3);
        List entries;
        // All four entries carry the same name, so only the address can tell them apart. The third
        // leaves the folder /s/ and the fourth names another host.
        for (auto address : {url + "/s/ab-cde_one.txt", url + "/s/ab-cde_two.txt", url + "/s/../id.txt",
                             std::string("https://elsewhere.invalid/x.txt")})
            entries.push(Dict{{"name", "ab-cde_one.txt"}, {"publicUrl", address}});
        return toJson(entries);
    }
    void serve() {
        for (int client; (client = accept(listener, nullptr, nullptr)) >= 0; close(client)) {
            std::string request;
            char part[1024];
            // Reads up to the blank line that ends the header. A request may arrive in several
            // pieces, and a client that hangs up ends the loop as well.
            while (!request.ends_with("\r\n\r\n")) {
                ssize_t got = read(client, part, sizeof part);
                if (got <= 0) break;
                request.append(part, size_t(got));
            }
            std::string body = answerTo(request);
            // Each connection carries one answer. The length counts bytes, so the client knows
            // where the body ends.
            std::string answer =
                formatted("HTTP/1.1 200 OK\r\nConnection: close\r\nContent-Length: %s\r\n\r\n%s",
                          int64_t(body.size()), body);
            if (write(client, answer.data(), answer.size()) < 0) break;
        }
    }
    int listener = socket(AF_INET, SOCK_STREAM, 0);
    std::thread worker;
};
} // namespace

TEST_CASE("sessions are listed by pages, kept each under its own name, and shown run by run") {
    // Declared before the viewer, so that it is destroyed after it and the viewer never outlives
    // its server.
    Store server;
    Bench<SessionViewer> viewer("tool/SessionViewer/SessionViewer");
    auto waitFor = [&](auto done) {
        // Answers come in from another thread, so the viewer is stepped with short sleeps until
        // the condition holds. After 1000 rounds of at least 2 milliseconds it gives up, and the
        // check fails instead of the test hanging.
        for (int i = 0; i < 1000 && !done(); ++i) usleep(2000), viewer.steps(1);
        CHECK(done());
    };
    // Set before the first request, so that the store asks the local server and no other.
    Backend->address = server.url;
    auto store = viewer.tool->child<SessionStore>();
    auto entries = viewer.tool->descendant<ItemList>("Entries");
    store->askCount();
    viewer.tool->choosePage(0);
    waitFor([&] { return entries->children().size() == 4; });
    waitFor([&] { return viewer.tool->descendant<Label>("Page")->text() == "1 of 3"; });
    CHECK(entries->item(0)->text() == "ab-cde");

    entries->item(0)->press(), entries->item(1)->press();
    waitFor([&] { return store->cached("ab-cde_one.txt") && store->cached("ab-cde_two.txt"); });
    CHECK(*store->cached("ab-cde_one.txt") == session(3));
    CHECK(*store->cached("ab-cde_two.txt") == session(2));
    // The entry pressed last is the one shown, and its session has two runs.
    waitFor([&] { return viewer.tool->descendant<ItemList>("Runs")->children().size() == 2; });
    CHECK(viewer.tool->descendant<Label>("Facts")->text().starts_with(
        "Duration: 5m\nResult: won\nVersion: 1.2"));

    // None of these ends in a name that may be used for a file: one climbs out of its folder, one
    // starts with a dot and one has no name at all.
    for (auto bad : {"/s/../id.txt", "/s/.hidden", "/s/"}) CHECK(store->cacheName(server.url + bad).empty());
    for (auto bad : {"https://elsewhere.invalid/x.txt", "x.txt", ""}) CHECK(store->cacheName(bad).empty());
    // The address begins with the whole address of the store, but in a URL what stands before the
    // @ is only a user and password. The host would be elsewhere.invalid, so comparing the
    // beginning isn't enough.
    CHECK(store->cacheName(server.url + "@elsewhere.invalid/x.txt").empty());
    CHECK(store->groupSessionsByVersion().get("1.2").list().size() == 2);
    viewer.tool->showEntry("{damaged");
    CHECK(viewer.tool->descendant<Label>("Deed")->text() == "That is no session");
    viewer.tool->descendant<Button>("TextButton")->press();
    CHECK(viewer.tool->descendant("Events")->children().size() > 40);
}

TEST_CASE("labels that would overlap in a chart are lowered, and zooming in moves events apart") {
    // The label at 110 is only 10 away from the one at 100, less than the 26 it needs, so it moves
    // down. The label at 140 is 40 away from the one still at the top, and can stay there.
    CHECK(RunChart::lowered({100, 110, 140}, 26) == std::vector<double>{0, 36, 0});
    Bench<SessionViewer> viewer("tool/SessionViewer/SessionViewer");
    auto chart = viewer.tool->descendant<RunChart>("Chart");
    Value event = Dict{{"time", 60000}};
    CHECK(chart->placeOf(event) == 70);
    for (int i = 0; i < 2; ++i) viewer.tool->descendant<Button>("ZoomIn")->press();
    // The two places fit a margin of 10 and 60 pixels for the minute, doubled by each press: 10 +
    // 60 = 70, then 10 + 4 * 60 = 250. The margin itself isn't stretched.
    CHECK(chart->placeOf(event) == 250);
}
