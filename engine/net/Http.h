// Sends web requests in the background, so that no frame waits for them.
//   auto request = http({.url = base + "/listing", .headers = {"Accept: application/json"}});
//   request->answered.connect(this, [](const HttpAnswer& answer) { ... }); // called once, in a later frame
//   HttpAnswer answer = co_await request->answered.next();                 // the same in a task
#pragma once
#include "engine/core/Signal.h"
#include <atomic>
#include <string>

struct HttpRequest {
    std::string url, method = "GET";
    std::vector<std::string> headers{}; // "Name: value"
    std::string body{};
    double timeout = 30; // seconds for the whole request
};

struct HttpAnswer {
    enum class Result : uint8_t { Done, BadUrl, NoConnection, TimedOut, TooLarge };
    Result result = Result::Done;
    int status = 0; // the HTTP status, such as 200
    std::vector<std::string> headers{};
    std::string body{};
    bool isGood() const { return result == Result::Done && status == 200; }
};

class HttpTransfer {
public:
    Signal<HttpAnswer> answered;
    void cancel() { cancelled = true; } // `answered` isn't sent any more

private:
    friend class Http;
    std::atomic<bool> cancelled = false;
};

std::shared_ptr<HttpTransfer> http(HttpRequest request);
