// Play sessions that a store on the network has collected. Each file is loaded once and kept in the player's
// folder, so that it can also be read without the store. Write the store's address into Backend.yaml, as
// `address`, and its key, if it needs one, into the file "store-key.txt" in the player's folder.
#pragma once
#include "engine/core/Value.h"
#include "engine/scene/Node.h"
#include "engine/scene/Task.h"

struct HttpAnswer;
class HttpTransfer;

class SessionStore : public Node {
    NODE(SessionStore, Node)
public:
    static constexpr int PAGE_SIZE = 50;
    struct Entry {
        std::string name, address; // `address`: where the file is loaded from
    };
    void askPage(int page);
    void askCount();
    Signal<std::vector<Entry>> listed;
    Signal<int> counted; // number of pages

    void show(const std::string& address); // loads the file, or reads it from the cache
    Signal<std::string> received;          // text of the file that was asked for last
    Task downloadAll();                    // also sorts the files by the version that recorded them
    Signal<std::string> told, failed;      // short messages

    // The name under which a file is kept, or "" for an unsafe name or a file on another host than the
    // store's. The store's key is only sent to that host, by https or on this machine.
    std::string cacheName(std::string_view address) const;
    std::optional<std::string> cached(const std::string& name) const;
    Dict groupSessionsByVersion();
    Dict filesByVersion() const; // the last result of `groupSessionsByVersion`

private:
    std::string host() const; // such as "https://store:1234"; "" without a store
    std::shared_ptr<HttpTransfer> ask(const std::string& address) const;
    std::string listing(const std::string& query) const;
    std::optional<std::vector<Entry>> entriesIn(const HttpAnswer& answer);
    std::optional<int> pagesIn(const HttpAnswer& answer);
    bool keep(const std::string& name, const HttpAnswer& answer);
    std::string wanted; // name in the cache of the file that was asked for last
};
