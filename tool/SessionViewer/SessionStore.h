// Play sessions that the store has collected. Each file is fetched once and kept in the player's folder, and
// those that are there can be seen without a store. Its address stands in Backend.yaml; its key, if it wants
// one, in the file "store-key.txt" of the player's folder.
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
        std::string name, address; // from which it is fetched
    };
    void askPage(int page);
    void askCount();
    Signal<std::vector<Entry>> listed;
    Signal<int> counted; // pages

    void show(const std::string& address); // the file, from the cache if it is there
    Signal<std::string> received;          // the text of the one that was wanted last
    Task downloadAll();                    // and sorts them by the version that recorded them
    Signal<std::string> told, failed;      // in a word

    // Under which a file is kept: none if it is no plain name, or lies elsewhere than the store's own host.
    // The key is sent nowhere else, and there only by https or to this machine.
    std::string cacheName(std::string_view address) const;
    std::optional<std::string> cached(const std::string& name) const;
    Dict groupSessionsByVersion();
    Dict filesByVersion() const; // as last grouped

private:
    std::string host() const; // with its scheme; empty if there is no store
    std::shared_ptr<HttpTransfer> ask(const std::string& address) const;
    std::string listing(const std::string& query) const;
    std::optional<std::vector<Entry>> entriesIn(const HttpAnswer& answer);
    std::optional<int> pagesIn(const HttpAnswer& answer);
    bool keep(const std::string& name, const HttpAnswer& answer);
    std::string wanted; // its cache name
};
