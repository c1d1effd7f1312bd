/*
 * Fetches recorded sessions over HTTP from the address in `Backend` and keeps their texts under
 * cache/ in the player's folder. `show` sends `received` from the cache or, failing that, from the
 * network; `downloadAll` walks the listing page by page, fills the cache and then has
 * `groupSessionsByVersion` write an index from version to file names. Both pass an address through
 * `cacheName` before they load it, which ties the file name to the store's host. Results and
 * faults travel by signals, and `wanted` decides whether a late answer is still shown.
 */
#include "tool/SessionViewer/SessionStore.h"
#include "engine/core/Text.h"
#include "engine/io/Json.h"
#include "engine/net/Http.h"
#include "engine/scene/Program.h"
#include "systems/telemetry/Backend.h"

REGISTER(SessionStore, c) {}

namespace {
const std::string CACHE = "cache/", VERSIONS = "sessions-by-version.txt", KEY = "store-key.txt";

const Folder& folder() { return Program::current->settings.files.player; }
// The part "https://host:1234" of an address. Returns "" for an address that is neither https nor on this
// machine.
std::string hostOf(std::string_view address) {
    size_t start = address.find("://");
    if (start == address.npos) return "";
    std::string host(address.substr(0, address.find_first_of("/?#", start + 3)));
    // The colon in the prefix matters: without it, a longer host name that merely begins with
    // these digits would count as this machine.
    bool isHere = host == "http://127.0.0.1" || host.starts_with("http://127.0.0.1:");
    // An "@" would turn the text before it into a user name, and the real host would be what
    // follows.
    return (host.starts_with("https://") || isHere) && host.find_first_of("@\\") == host.npos ? host : "";
}
} // namespace

// ---- requests ----

std::string SessionStore::host() const { return hostOf(Backend->address); }
std::shared_ptr<HttpTransfer> SessionStore::ask(const std::string& address) const {
    HttpRequest request{.url = address};
    // Listed entries bring their own addresses, so the key goes along only if scheme, host and
    // port equal the store's. The file is read for each request, so a new key works at once.
    if (auto key = folder().readText(KEY); key && hostOf(address) == host())
        request.headers = {"Authorization: Bearer " + trimmed(*key)};
    return http(request);
}
std::string SessionStore::listing(const std::string& query) const {
    return Backend->address + "/api/files/compiled-sessions?" + query + "&pattern=*.txt";
}

void SessionStore::askPage(int page) {
    if (host().empty()) return;
    ask(listing(formatted("pageSize=%s&offset=%s", PAGE_SIZE, page * PAGE_SIZE)))
        ->answered.connect(this, [this](const HttpAnswer& answer) {
            if (auto entries = entriesIn(answer)) listed(*entries);
        });
}
void SessionStore::askCount() {
    if (host().empty()) return;
    ask(listing("action=count"))->answered.connect(this, [this](const HttpAnswer& answer) {
        if (auto pages = pagesIn(answer)) counted(*pages);
    });
}

std::optional<std::vector<SessionStore::Entry>> SessionStore::entriesIn(const HttpAnswer& answer) {
    // A bad status becomes an empty value, so the one test below covers it together with a body
    // that is no list.
    Value found = answer.isGood() ? fromJson(answer.body) : Value();
    if (!found.isList()) return failed(formatted("No listing came (%s)", answer.status)), std::nullopt;
    std::vector<Entry> entries;
    for (auto& entry : found.list())
        entries.push_back({entry.dict().get("name").text(), entry.dict().get("publicUrl").text()});
    return entries;
}
std::optional<int> SessionStore::pagesIn(const HttpAnswer& answer) {
    auto count = answer.isGood() ? wholeOf(trimmed(answer.body)) : std::nullopt;
    if (!count || *count < 0) return failed(formatted("No count came (%s)", answer.status)), std::nullopt;
    // Rounds up, so that a part-filled last page counts: 101 files give 150 / 50 = 3 pages, 100
    // files give 2, none gives 0.
    return int((*count + PAGE_SIZE - 1) / PAGE_SIZE);
}

// ---- files ----

std::string SessionStore::cacheName(std::string_view address) const {
    // Without a slash, rfind gives npos, and adding 1 wraps to 0: the whole address is the name.
    std::string name(address.substr(std::min(address.size(), address.rfind('/') + 1)));
    bool isPlain = !name.empty() && name[0] != '.' && std::ranges::all_of(name, [](unsigned char c) {
        return std::isalnum(c) || c == '-' || c == '_' || c == '.';
    });
    bool isAbove = address.find("..") != address.npos;
    return isPlain && !isAbove && !host().empty() && hostOf(address) == host() ? name : "";
}
std::optional<std::string> SessionStore::cached(const std::string& name) const {
    return folder().readText(CACHE + name);
}
bool SessionStore::keep(const std::string& name, const HttpAnswer& answer) {
    if (!answer.isGood()) return failed(formatted("%s did not come (%s)", name, answer.status)), false;
    auto fault = folder().makeFolder(CACHE);
    if (!fault) fault = folder().writeText(CACHE + name, answer.body);
    // A failed write is reported but still returns true, because the answer's text is good and
    // `show` can pass it on.
    if (fault) failed(name + " can't be kept: " + fault.message());
    return true;
}

void SessionStore::show(const std::string& address) {
    std::string name = cacheName(address);
    if (name.empty()) return failed("Not the store's own: " + address);
    wanted = name;
    if (auto text = cached(name)) return received(*text);
    ask(address)->answered.connect(this, [this, name](const HttpAnswer& answer) {
        // `keep` stands first, so a file that is no longer wanted is cached all the same; it just
        // isn't shown over the later choice.
        if (keep(name, answer) && name == wanted) received(answer.body);
    });
}

Task SessionStore::downloadAll() {
    if (host().empty()) {
        failed("There is no store");
        co_return;
    }
    auto pages = pagesIn(co_await ask(listing("action=count"))->answered.next());
    int count = 0;
    for (int page = 0; pages && page < *pages; ++page) {
        std::string query = formatted("pageSize=%s&offset=%s", PAGE_SIZE, page * PAGE_SIZE);
        auto entries = entriesIn(co_await ask(listing(query))->answered.next());
        if (!entries) co_return;
        for (auto& entry : *entries) {
            // Files already in the cache are not asked for again, so a repeated download loads
            // just what is absent.
            std::string name = cacheName(entry.address);
            if (name.empty())
                failed("Not the store's own: " + entry.address);
            else if (!cached(name))
                keep(name, co_await ask(entry.address)->answered.next());
            told(formatted("Session %s", ++count));
        }
    }
    groupSessionsByVersion();
    told("All sessions are here, sorted by version");
}

Dict SessionStore::groupSessionsByVersion() {
    // The map orders versions as text, so "1.10" comes before "1.9".
    std::map<std::string, List> groups;
    for (auto& name : folder().list(CACHE)) {
        Value session = fromJson(cached(name).value_or(""));
        if (!session.isList()) {
            failed(name + " is no session");
            continue;
        }
        List runs = BackendService::parseRunsFromSession(session.list());
        // The first run's version stands for the whole session. A session without runs joins no
        // group.
        if (!runs.empty()) groups[runs[0].dict().get("meta").dict().get("version", "unknown")].push(name);
    }
    Dict sorted;
    for (auto& [version, names] : groups) sorted.set(version, names);
    if (auto fault = folder().writeText(VERSIONS, toJson(sorted))) failed(VERSIONS + ": " + fault.message());
    return sorted;
}
Dict SessionStore::filesByVersion() const {
    return fromJson(folder().readText(VERSIONS).value_or("{}")).dict();
}
