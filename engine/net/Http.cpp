/*
 * Carries out HTTP requests with libcurl on a worker thread. `ask` queues a job and wakes the
 * worker, which starts it, drives all transfers side by side and puts finished jobs into a second
 * queue; `packets` empties that queue and delivers the answers. A job moves through the lists
 * `asked`, `running` and `done` and is owned by one at a time. The lock guards the first and last,
 * while `running` belongs to the worker alone.
 */
#include "engine/net/Http.h"
#include "engine/scene/Program.h"
#include <curl/curl.h>

namespace {
constexpr size_t LARGEST_BODY_BYTES = 64 << 20;
constexpr int LOOK_UP_EVERY_MS = 500; // how often the thread checks for cancelled requests

// Held by pointer, so that its address stays the same while it moves between lists: libcurl keeps
// that address and pointers into the request.
struct Job {
    std::shared_ptr<HttpTransfer> transfer;
    HttpRequest request;
    HttpAnswer answer{};
    CURL* handle = nullptr;
    curl_slist* headers = nullptr;
};
using Jobs = std::vector<std::unique_ptr<Job>>;

// Returning less than `size` makes libcurl abort with a write error, which `meaning` turns into
// TooLarge. The unnamed parameter is the size of one item, which libcurl always gives as 1.
size_t takeBody(const char* from, size_t, size_t size, void* to) {
    auto& body = static_cast<Job*>(to)->answer.body;
    if (body.size() + size > LARGEST_BODY_BYTES) return 0;
    body.append(from, size);
    return size;
}
size_t takeHeader(const char* from, size_t, size_t size, void* to) {
    auto& headers = static_cast<Job*>(to)->answer.headers;
    std::string_view line(from, size);
    while (line.ends_with('\n') || line.ends_with('\r')) line.remove_suffix(1);
    if (line.starts_with("HTTP/"))
        headers.clear(); // drops the headers of a page that redirected to this one
    else if (!line.empty())
        headers.emplace_back(line);
    return size;
}

// Tells only how the transfer went. A complete answer with status 404 is still Done.
HttpAnswer::Result meaning(CURLcode code) {
    switch (code) {
    case CURLE_OK: return HttpAnswer::Result::Done;
    case CURLE_URL_MALFORMAT:
    case CURLE_UNSUPPORTED_PROTOCOL: return HttpAnswer::Result::BadUrl;
    case CURLE_OPERATION_TIMEDOUT: return HttpAnswer::Result::TimedOut;
    case CURLE_WRITE_ERROR: return HttpAnswer::Result::TooLarge;
    default: return HttpAnswer::Result::NoConnection;
    }
}
} // namespace

// Runs all requests of a program in one thread, which starts with the first request.
class Http : public Room {
public:
    Http() : worker(Program::current->thread([this] { work(); })) {}
    // The order matters: the flag is set before the wakeup, so that the worker sees it when its
    // poll returns, and the handle is freed after the join, as the worker uses it until then.
    ~Http() override {
        ending = true;
        curl_multi_wakeup(multi);
        worker.join();
        curl_multi_cleanup(multi);
    }

    std::shared_ptr<HttpTransfer> ask(HttpRequest request) {
        auto transfer = std::make_shared<HttpTransfer>();
        std::lock_guard lock(busy);
        asked.push_back(std::make_unique<Job>(transfer, std::move(request)));
        // Ends the worker's poll at once; otherwise the job could wait up to 500 ms. Of libcurl's
        // multi functions, this one may be called while another thread uses the handle.
        curl_multi_wakeup(multi);
        return transfer;
    }

    void packets() override {
        Jobs now;
        {
            // Takes the finished jobs out first, so that `answered` runs without the lock. If it
            // starts another request, `ask` can lock the same mutex without a deadlock.
            std::lock_guard lock(busy);
            now.swap(done);
        }
        for (auto& job : now)
            if (!job->transfer->cancelled) job->transfer->answered(std::move(job->answer));
    }

private:
    void work() {
        Jobs running;
        while (!ending) {
            {
                std::lock_guard lock(busy);
                for (auto& job : asked) start(*running.emplace_back(std::move(job)));
                asked.clear();
            }
            int count = 0;
            curl_multi_perform(multi, &count);
            while (CURLMsg* message = curl_multi_info_read(multi, &count)) finish(running, *message);
            // `end` runs inside the condition, so that libcurl lets go of the job before the job
            // is destroyed.
            std::erase_if(running,
                          [this](auto& job) { return job->transfer->cancelled && (end(*job), true); });
            curl_multi_poll(multi, nullptr, 0, LOOK_UP_EVERY_MS, nullptr);
        }
        // Jobs still running at the end get no answer. Those left in `asked` have no handle yet,
        // so there is nothing to release.
        for (auto& job : running) end(*job);
    }

    // Runs on the worker. libcurl doesn't copy the body, so `request` must stay unchanged until
    // `end`. A timeout of 2.5 becomes 2500 ms, and 0 sets no limit.
    void start(Job& job) {
        auto& request = job.request;
        job.handle = curl_easy_init();
        auto set = [&](CURLoption option, auto value) { curl_easy_setopt(job.handle, option, value); };
        set(CURLOPT_PRIVATE, &job);
        set(CURLOPT_URL, request.url.c_str());
        set(CURLOPT_PROTOCOLS_STR, "http,https");
        set(CURLOPT_REDIR_PROTOCOLS_STR, "http,https");
        set(CURLOPT_FOLLOWLOCATION, 1L);
        set(CURLOPT_MAXREDIRS, 8L);
        set(CURLOPT_ACCEPT_ENCODING, "");
        set(CURLOPT_TIMEOUT_MS, long(request.timeout * 1000));
        set(CURLOPT_NOSIGNAL, 1L);
        set(CURLOPT_QUICK_EXIT, 1L); // the program can end without waiting for a name server
        // A GET without a body needs no option. Everything else but HEAD is set up as a POST, even
        // with an empty body, and then gets its own method name.
        if (request.method == "HEAD")
            set(CURLOPT_NOBODY, 1L);
        else if (request.method != "GET" || !request.body.empty()) {
            set(CURLOPT_POSTFIELDSIZE_LARGE, curl_off_t(request.body.size()));
            set(CURLOPT_POSTFIELDS, request.body.c_str());
            set(CURLOPT_CUSTOMREQUEST, request.method.c_str());
        }
        job.headers = curl_slist_append(nullptr, "Expect:"); // sends long bodies without asking first
        for (auto& header : request.headers) job.headers = curl_slist_append(job.headers, header.c_str());
        set(CURLOPT_HTTPHEADER, job.headers);
        set(CURLOPT_WRITEFUNCTION, takeBody);
        set(CURLOPT_WRITEDATA, &job);
        set(CURLOPT_HEADERFUNCTION, takeHeader);
        set(CURLOPT_HEADERDATA, &job);
        curl_multi_add_handle(multi, job.handle);
    }

    void finish(Jobs& running, const CURLMsg& message) {
        Job* job = nullptr;
        long status = 0;
        curl_easy_getinfo(message.easy_handle, CURLINFO_PRIVATE, &job);
        curl_easy_getinfo(message.easy_handle, CURLINFO_RESPONSE_CODE, &status);
        // The message is read before `end`, as it becomes invalid once its handle is removed.
        job->answer.result = meaning(message.data.result);
        // Stays 0 if no response arrived.
        job->answer.status = int(status);
        end(*job);
        auto place = std::ranges::find(running, job, &std::unique_ptr<Job>::get);
        std::lock_guard lock(busy);
        // Moves the job out first and then erases the empty place it leaves in `running`.
        done.push_back(std::move(*place));
        running.erase(place);
    }

    // The handle leaves the multi handle before it is freed, and the header list goes last, since
    // the handle refers to it.
    void end(Job& job) {
        curl_multi_remove_handle(multi, job.handle);
        curl_easy_cleanup(job.handle);
        curl_slist_free_all(job.headers);
    }

    std::mutex busy;
    Jobs asked, done;
    std::atomic<bool> ending = false;
    CURLM* multi = curl_multi_init();
    std::thread worker; // must be the last member, as the thread uses all others
};

std::shared_ptr<HttpTransfer> http(HttpRequest request) {
    return Program::current->room<Http>().ask(std::move(request));
}
