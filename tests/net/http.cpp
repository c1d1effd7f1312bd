// Requests to a small server that the test runs itself.
#include "engine/net/Http.h"
#include "engine/scene/Task.h"
#include "tests/Game.h"
#include <arpa/inet.h>
#include <sys/socket.h>
#include <unistd.h>

namespace {
// Answers one request at a time, always in the same way, and keeps the last request.
class Server {
public:
    explicit Server(std::string answer) : answer(std::move(answer)) {
        sockaddr_in own{.sin_family = AF_INET, .sin_addr = {htonl(INADDR_LOOPBACK)}};
        socklen_t size = sizeof own;
        REQUIRE(bind(listener, reinterpret_cast<sockaddr*>(&own), size) == 0);
        REQUIRE(listen(listener, 4) == 0);
        getsockname(listener, reinterpret_cast<sockaddr*>(&own), &size);
        url = "http://127.0.0.1:" + std::to_string(ntohs(own.sin_port));
        worker = std::thread([this] { serve(); });
    }
    ~Server() {
        shutdown(listener, SHUT_RDWR);
        worker.join();
        close(listener);
    }
    std::string url, request; // the last request; may be read once its answer has come

private:
    void serve() {
        for (int client; (client = accept(listener, nullptr, nullptr)) >= 0; close(client)) {
            request.clear();
            char part[1024];
            while (!request.ends_with("\r\n\r\n") && !request.ends_with("END")) {
                ssize_t got = read(client, part, sizeof part);
                if (got <= 0) break;
                request.append(part, size_t(got));
            }
            if (!answer.empty() && write(client, answer.data(), answer.size()) < 0) break;
            if (answer.empty()) usleep(300'000);
        }
    }
    int listener = socket(AF_INET, SOCK_STREAM, 0);
    std::string answer;
    std::thread worker;
};

HttpAnswer wait(Game& game, HttpRequest request) {
    std::optional<HttpAnswer> got;
    http(std::move(request))->answered.connect(game.root(), [&](HttpAnswer answer) {
        got = std::move(answer);
    });
    CHECK(!got);
    for (int i = 0; i < 2000 && !got; ++i) {
        usleep(2000);
        game.steps(1);
    }
    REQUIRE(got);
    return *got;
}
} // namespace

TEST_CASE("an HTTP request and its answer arrive complete") {
    Game game;
    setenv("no_proxy", "127.0.0.1", 1);
    Server server("HTTP/1.1 404 Not Found\r\nContent-Length: 5\r\nX-Mood: fine\r\n\r\nhello");
    auto answer = wait(game, {.url = server.url + "/files/1",
                              .method = "PUT",
                              .headers = {"Content-Type: text/plain"},
                              .body = "abc END"});
    CHECK(answer.result == HttpAnswer::Result::Done);
    CHECK(answer.status == 404);
    CHECK(answer.body == "hello");
    CHECK(answer.headers == std::vector<std::string>{"Content-Length: 5", "X-Mood: fine"});
    CHECK(server.request.starts_with("PUT /files/1 HTTP/1.1\r\n"));
    CHECK(server.request.find("\r\nContent-Type: text/plain\r\n") != std::string::npos);
    CHECK(server.request.ends_with("\r\n\r\nabc END"));
}

TEST_CASE("a failed HTTP request tells the reason, and a cancelled one tells nothing") {
    Game game;
    setenv("no_proxy", "127.0.0.1", 1);
    Server silent("");
    using Result = HttpAnswer::Result;
    CHECK(wait(game, {.url = silent.url, .timeout = 0.1}).result == Result::TimedOut);
    CHECK(wait(game, {.url = "http://127.0.0.1:1"}).result == Result::NoConnection);
    CHECK(wait(game, {.url = "file:///etc/hostname"}).result == Result::BadUrl);

    Server server("HTTP/1.1 200 OK\r\nContent-Length: 0\r\n\r\n");
    bool came = false;
    auto transfer = http({.url = server.url});
    transfer->answered.connect(game.root(), [&] { came = true; });
    usleep(50'000); // until the answer has come
    transfer->cancel();
    game.steps(2);
    CHECK(!came);
}
