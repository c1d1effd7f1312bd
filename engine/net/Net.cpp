#include "engine/net/Net.h"
#include "engine/core/ByteForm.h"
#include "engine/net/Call.h"
#include "engine/net/Limits.h"
#include "engine/net/Packet.h"
#include <algorithm>
#include <set>

// A packet begins with a peer id: the receiver if a client sends it, the caller if the host does. Then follow
// the number of a name ("/Level/Map:crack") and the arguments. Peer 0 means news of the session. Such news
// also tells the name of each number, once for each link, before its first use.
enum class News : uint8_t { Name, Welcome, Came, Left };

namespace {
// Packets hold numbers in place of names. If all numbers are taken, a call is sent with its name.
constexpr uint32_t MOST_NUMBERS = 1 << 15;
constexpr size_t MOST_KEPT_NAMES = 8000, LONGEST_NAME_BYTES = 400;
constexpr uint32_t MOST_STRANGERS_NUMBERS = 100; // asking to join takes a few
constexpr size_t LARGEST_CALL_BYTES = LARGEST_PACKET_BYTES - 2 * LONGEST_NAME_BYTES;
constexpr int64_t NAME_KNOWN_AFTER_MICROSECONDS = 500'000; // until then, unreliable calls repeat the name
// A forgotten name's number gets a new name only after this time: its last calls have arrived by then.
constexpr int64_t LAST_CALLS_MICROSECONDS = 5'000'000;
constexpr int64_t LAST_PACKETS_MICROSECONDS = 3'000'000; // time to send the last packets of a session
constexpr size_t LARGEST_STRANGERS_PACKET_BYTES = 4096;
constexpr size_t MOST_VALUES_OF_AN_ARGUMENT = 200'000; // a value takes far more memory than bytes in a packet
constexpr int MOST_LOG_LINES_PER_SECOND = 3;           // lines about the faults of one peer
constexpr int64_t NODE_BUILT_WITHIN_MICROSECONDS = 2'000'000; // time for a joining client to build its nodes
// More calls for missing nodes are refused at once.
constexpr size_t MOST_CALLS_WITHOUT_NODE = 100;

std::string_view upTo(std::string_view text, char last) {
    size_t end = text.rfind(last);
    return text.substr(0, end == text.npos ? 0 : end);
}
std::string_view pathOf(std::string_view name) { return upTo(name, ':'); }

// Is the name written like those that `Net` sends? "/Level/./Map:crack" would also find its node, and there are
// endless names of that kind.
bool isUsualName(std::string_view name) {
    std::string_view path = pathOf(name);
    if (!path.starts_with('/')) return false;
    while (!path.empty()) {
        std::string_view above = upTo(path, '/'), part = path.substr(above.size() + 1);
        if (part.empty() || part == "." || part == "..") return false;
        path = above;
    }
    return true;
}

// True for a list of numbers instead of a place. Files may contain that, but in a call it would bypass the
// limits for places.
bool isListForPlace(const ClassInfo::Operation& operation, const Value& value, size_t argument) {
    return value.isList() && operation.accepts(Vec2i(), argument) && !operation.accepts("", argument);
}
bool readArguments(std::span<const uint8_t> from, const ClassInfo::Operation& operation,
                   std::vector<Value>& arguments) {
    for (size_t i = 0; i < operation.arguments; ++i) {
        size_t taken = 0;
        auto value = readValue(from, taken, MOST_VALUES_OF_AN_ARGUMENT);
        if (!value || !operation.accepts(*value, i) || isListForPlace(operation, *value, i) ||
            !isFinite(*value))
            return false;
        arguments.push_back(std::move(*value));
        from = from.subspan(taken);
    }
    return from.empty();
}

// What the first invalid argument should have been; empty if all are valid.
std::string_view firstOutside(const Node& node, const ClassInfo::Operation& operation,
                              std::span<const Value> arguments) {
    for (size_t i = 0; i < arguments.size(); ++i) {
        const Limit& limit = i < operation.limits.size() ? operation.limits[i] : usualLimit;
        if (!limit.allows(limit, node, arguments[i])) return limit.wants;
    }
    return {};
}
} // namespace

struct Net::Peer {
    int id;
    int link; // NO_LINK between two clients: the host passes on their packets
    bool cut = false, isAnnounced = false;
    std::vector<int64_t> told{};      // when the peer will know each name; 0: not sent yet
    std::vector<std::string> heard{}; // the names that the peer has told, by number
    int64_t second = 0;               // the second of the last refused call
    // Numbers of refused calls: in `second`, and since the last one that was logged.
    int lines = 0, unsaid = 0;
    std::set<std::string, std::less<>> refusals{}; // what this peer tried in vain, such as "a purchase"

    // A call for a node that doesn't exist here. It is logged only after a while: the node may have been
    // removed or be built a moment later, which is no fault.
    struct Miss {
        std::string name;
        int64_t latest; // microseconds; logged if the node is still missing then
    };
    std::vector<Miss> misses{};
    std::set<std::string, std::less<>> known{}; // paths of called nodes and of the nodes above them
    void remember(std::string_view path) {
        for (; !path.empty() && known.size() < MOST_NUMBERS && !known.contains(path); path = upTo(path, '/'))
            known.emplace(path);
    }
    bool hasGone(std::string_view path) const {
        while (!path.empty() && !known.contains(path)) path = upTo(path, '/');
        return !path.empty() && !tree().root()->child(path);
    }
};

Net::Net() = default;
Net::~Net() = default;

// ---- the session ----

void Net::begin(TransportPtr next) {
    ++session;
    others.clear();
    names.clear();
    freeNumbers.clear();
    transport = std::move(next);
    own = transport->isHost() ? HOST : 0;
    state = transport->isHost() ? Status::Connected : Status::Connecting;
}

NetFault Net::open(TransportPtr next) {
    close();
    leaving.clear(); // a host that is still closing would block the port
    auto fault = next->open();
    if (fault == NetFault::None) begin(std::move(next));
    return fault;
}

void Net::close() {
    if (kind() != TransportKind::Offline) {
        transport->close();
        leaving.emplace_back(std::move(transport),
                             Program::current->microseconds() + LAST_PACKETS_MICROSECONDS);
    }
    begin(offline());
}
void Net::leave() {
    bool wasClient = !isHost();
    int id = own;
    close();
    if (wasClient) own = id, state = Status::Lost;
}

std::vector<int> Net::peers() const {
    std::vector<int> ids;
    if (state == Status::Connected)
        for (auto& peer : others) ids.push_back(peer->id);
    return ids;
}

Net::Peer* Net::find(int id) const {
    for (auto& peer : others)
        if (peer->id == id) return peer.get();
    return nullptr;
}

void Net::cutOff(int id) {
    Peer* peer = isHost() ? find(id) : nullptr;
    if (!peer || std::exchange(peer->cut, true)) return;
    transport->cut(peer->link);
}

void Net::packets() {
    Arrival arrival;
    std::erase_if(leaving, [&](auto& entry) {
        auto& [old, latest] = entry;
        for (bool more = true; more;) more = old->next(arrival);
        return old->isClosed() || Program::current->microseconds() > latest;
    });
    auto cut = [this] {
        auto found = std::ranges::find_if(others, [](auto& peer) { return peer->cut; });
        return found == others.end() ? nullptr : found->get();
    };
    while (Peer* peer = cut()) drop(peer);

    auto current = session;
    while (current == session && transport->next(arrival)) arrive(arrival);
    for (auto& peer : others)
        std::erase_if(peer->misses, [&](auto& miss) {
            if (Program::current->microseconds() < miss.latest) return false;
            if (!tree().root()->child(pathOf(miss.name))) refuse(*peer, miss.name, "no such node");
            return true;
        });
}

void Net::layout() { transport->flush(); }

void Net::arrive(const Arrival& arrival) {
    auto found =
        std::ranges::find_if(others, [&](auto& peer) { return peer->link == arrival.link && !peer->cut; });
    Peer* from = found == others.end() ? nullptr : found->get();
    if (arrival.kind == Arrival::Kind::Packet) {
        if (from) read(*from, arrival.packet, arrival.reliable);
    } else if (arrival.kind == Arrival::Kind::Closed) {
        if (!isHost())
            lose();
        else if (from)
            drop(from);
    } else if (isHost())
        join(arrival.link);
    else
        others.push_back(std::make_unique<Peer>(HOST, arrival.link));
}

int Net::newId() {
    if (!lastId) lastId = uint32_t(Program::current->random.whole(HOST + 1, INT32_MAX));
    // With these factors, each number of 31 bits comes once before any is repeated.
    do lastId = (lastId * 1'103'515'245 + 12'345) & INT32_MAX;
    while (lastId <= HOST);
    return int(lastId);
}

void Net::join(int link) {
    int id = newId();
    std::vector<int> all{id};
    for (auto& peer : others)
        if (peer->isAnnounced) all.push_back(peer->id);
    tell(*others.emplace_back(std::make_unique<Peer>(id, link)), News::Welcome, all);
    if (!isMember) announce(id);
    peerJoined(id);
}
void Net::announce(int id) {
    Peer* client = find(id);
    if (!isHost() || !client || std::exchange(client->isAnnounced, true)) return;
    for (auto& peer : others)
        if (peer.get() != client) tell(*peer, News::Came, {&id, 1});
}

void Net::drop(Peer* client) {
    int id = client->id;
    bool isKnown = client->isAnnounced;
    std::erase_if(others, [client](auto& peer) { return peer.get() == client; });
    for (auto& peer : others)
        if (isKnown) tell(*peer, News::Left, {&id, 1});
    peerLeft(id);
}

void Net::lose() {
    auto known = peers();
    auto current = session;
    state = Status::Lost;
    others.clear();
    for (size_t i = known.size(); i-- > 0;)
        if (current == session) peerLeft(known[i]);
    if (!known.empty() && current == session) hostGone();
}

void Net::tell(Peer& client, News news, std::span<const int> ids) {
    packet = {0, uint8_t(news)};
    for (int id : ids) putNumber(packet, uint32_t(id));
    transport->send(client.link, packet, true);
}

void Net::readNews(Peer& from, PacketReader& in) {
    auto news = News(in.number());
    if (news == News::Name) {
        uint32_t number = in.number();
        auto name = in.text(LONGEST_NAME_BYTES);
        if (!in.ok || number > (isStranger(from) ? MOST_STRANGERS_NUMBERS : MOST_NUMBERS) ||
            !isUsualName(name))
            return refuse(from, "a name", "malformed");
        if (from.heard.size() <= number) from.heard.resize(number + 1);
        from.heard[number] = std::move(name);
        return;
    }
    std::vector<int> ids;
    while (!in.rest.empty()) ids.push_back(int(in.number()));
    bool sound = in.ok && !isHost() && news <= News::Left && !ids.empty() &&
                 (news == News::Welcome) == (state == Status::Connecting) &&
                 std::ranges::all_of(ids, [](int id) { return id > HOST; });
    if (!sound) return refuse(from, "news of the session", "malformed");

    auto current = session;
    if (news == News::Left) {
        if (std::erase_if(others, [&](auto& peer) { return peer->id == ids[0]; })) peerLeft(ids[0]);
        return;
    }
    if (news == News::Welcome) {
        own = ids[0];
        state = Status::Connected;
    }
    std::erase_if(ids, [this](int id) { return id == own || find(id); });
    for (int id : ids) others.push_back(std::make_unique<Peer>(id, NO_LINK));
    if (news == News::Welcome) ids.insert(ids.begin(), HOST);
    for (int id : ids)
        if (current == session) peerJoined(id);
    if (news == News::Welcome && current == session) connected();
}

// ---- calls on their way ----

void Net::send(const Call& call, std::span<const int> targets) {
    Node* node = call.node();
    if (!node || !call.operation) return;
    std::string name;
    Bytes arguments;
    // Writes the call before it runs here, as that may delete the node.
    if (state == Status::Connected && !others.empty()) {
        name = node->treePath() + ":" + std::string(call.name());
        for (auto& value : call.given) writeValue(arguments, value);
        if (arguments.size() > LARGEST_CALL_BYTES || name.size() > LONGEST_NAME_BYTES)
            return Program::current->log.error("too large to send: " + name + ", " +
                                               std::to_string(arguments.size()) + " bytes");
    }
    for (int id : targets) {
        Peer* to = state == Status::Connected ? find(id) : nullptr;
        if (id == own)
            runHere(call);
        else if (to && !to->cut)
            post(isHost() ? *to : *find(HOST), isHost() ? own : id, name, arguments,
                 !(call.operation->rule & Unreliable));
    }
}

// Guests may make up names for calls to each other. These get no numbers, or there would soon be none left.
static bool isCall(std::string_view name) {
    std::string_view path = pathOf(name);
    Node* node = tree().root()->child(path);
    auto operation = node ? node->classInfo().operation(name.substr(path.size() + 1)) : nullptr;
    return operation && operation->rule;
}
uint32_t Net::numberOf(const std::string& name) {
    if (auto known = names.find(name); known != names.end()) {
        known->second.lastUse = ++uses;
        return known->second.number;
    }
    if (!isCall(name)) return 0;
    if (names.size() >= MOST_KEPT_NAMES) forgetNames();
    uint32_t number = uint32_t(names.size() + freeNumbers.size()) + 1;
    if (!freeNumbers.empty() && freeNumbers.front().second <= Program::current->microseconds()) {
        number = freeNumbers.front().first;
        freeNumbers.pop_front();
    }
    if (number > MOST_NUMBERS) return 0;
    names[name] = {number, ++uses};
    return number;
}

// Forgets the half of the names that were not used for longest. Most of their nodes no longer exist.
void Net::forgetNames() {
    int64_t free = Program::current->microseconds() + LAST_CALLS_MICROSECONDS;
    std::vector<uint64_t> lastUses;
    for (auto& [name, known] : names) lastUses.push_back(known.lastUse);
    auto middle = lastUses.begin() + long(lastUses.size() / 2);
    std::ranges::nth_element(lastUses, middle);
    std::erase_if(names, [&](auto& entry) {
        auto [number, lastUse] = entry.second;
        if (lastUse >= *middle) return false;
        freeNumbers.emplace_back(number, free);
        for (auto& peer : others)
            if (number < peer->told.size()) peer->told[number] = 0;
        return true;
    });
}

void Net::post(Peer& over, int who, const std::string& name, std::span<const uint8_t> arguments,
               bool reliable) {
    uint32_t number = numberOf(name);
    if (over.told.size() <= number) over.told.resize(number + 1);
    int64_t now = Program::current->microseconds();
    if (number && !over.told[number]) {
        over.remember(pathOf(name));
        over.told[number] = now + NAME_KNOWN_AFTER_MICROSECONDS;
        packet = {0, uint8_t(News::Name)};
        putNumber(packet, number);
        putText(packet, name);
        transport->send(over.link, packet, true);
    }
    if (!reliable && now < over.told[number]) number = 0; // the call may arrive before its number's name
    packet.clear();
    putNumber(packet, uint32_t(who));
    putNumber(packet, number);
    if (!number) putText(packet, name);
    packet.insert(packet.end(), arguments.begin(), arguments.end());
    transport->send(over.link, packet, reliable);
}

void Net::read(Peer& from, std::span<const uint8_t> packet, bool reliable) {
    if (packet.size() > LARGEST_STRANGERS_PACKET_BYTES && isStranger(from))
        return refuse(from, "a large packet", "not a member yet");
    PacketReader in(packet);
    int who = int(in.number());
    if (in.ok && who == 0) return readNews(from, in);
    uint32_t number = in.number();
    std::string spelled = number ? "" : in.text(LONGEST_NAME_BYTES);
    if (!spelled.empty() && !isUsualName(spelled)) return refuse(from, spelled, "no usual name");
    const std::string& name = number && number < from.heard.size() ? from.heard[number] : spelled;
    if (name.empty()) { // an unreliable call that arrives before its name counts as lost
        if (reliable || !in.ok) refuse(from, "a packet", "malformed");
        return;
    }
    if (!isHost()) {
        Peer* sender = state == Status::Connected ? find(who) : nullptr;
        if (sender) run(*sender, name, in.rest);
    } else if (who == HOST) {
        run(from, name, in.rest);
    } else if (isStranger(from)) {
        refuse(from, name, "not a member yet");
    } else if (Peer* to = find(who); to && !to->cut) {
        post(*to, from.id, name, in.rest, reliable);
    }
}

// ---- calls that have arrived ----

namespace {
struct Speaking { // sets the sender while a call runs, and restores the one before afterwards
    Speaking(int& caller, int id) : caller(caller), before(std::exchange(caller, id)) {}
    ~Speaking() { caller = before; }
    int &caller, before;
};
} // namespace

bool Net::isStranger(const Peer& sender) const { return isHost() && isMember && !isMember(sender.id); }
bool Net::mayCall(const Peer& sender, const Node& node, int rule) const {
    if (rule & FromAnyone) return true;
    if (isStranger(sender)) return false;
    return rule & FromMember || (rule & FromHost && sender.id == HOST) ||
           (rule & FromOwner && sender.id == node.authority());
}

void Net::run(Peer& sender, const std::string& name, std::span<const uint8_t> arguments) {
    std::string_view path = pathOf(name);
    Node* node = tree().root()->child(path);
    if (!node) {
        if (sender.misses.size() >= MOST_CALLS_WITHOUT_NODE) return refuse(sender, name, "no such node");
        if (!sender.hasGone(path))
            sender.misses.emplace_back(name,
                                       Program::current->microseconds() + NODE_BUILT_WITHIN_MICROSECONDS);
        return;
    }
    sender.remember(path);
    auto operation = node->classInfo().operation(std::string_view(name).substr(path.size() + 1));
    if (!operation || !(operation->rule & ~Unreliable)) return refuse(sender, name, "no remote call");
    if (!mayCall(sender, *node, operation->rule)) {
        // After a change of owner, unreliable calls of the old and the new owner may arrive in any order,
        // so a call from either is no fault.
        constexpr int UNRELIABLE_FROM_OWNER = FromOwner | Unreliable;
        bool isLost =
            (operation->rule & UNRELIABLE_FROM_OWNER) == UNRELIABLE_FROM_OWNER && !isStranger(sender);
        if (isLost) return void(++refused); // no fault, so it isn't logged
        return refuse(sender, name, "not its to make");
    }
    std::vector<Value> values;
    if (!readArguments(arguments, *operation, values)) return refuse(sender, name, "wrong arguments");

    Speaking guard(caller, sender.id);
    if (operation->isTheirs && !operation->isTheirs(*node)) return refuse(sender, name, "not its to make");
    if (auto wanted = firstOutside(*node, *operation, values); !wanted.empty())
        return refuse(sender, name, "it wants " + std::string(wanted));
    operation->run(*node, values);
}

void Net::runHere(const Call& call) {
    Speaking guard(caller, own);
    if (Node* node = call.node(); node && call.operation) call.operation->run(*node, call.given);
}

void Net::deliver(const Node& node, std::string_view operation, std::span<const uint8_t> arguments) {
    if (Peer* sender = find(caller)) run(*sender, node.treePath() + ":" + std::string(operation), arguments);
}

void Net::refuse(std::string_view what, std::string_view why) {
    Peer* sender = find(caller);
    if (!sender) return;
    if (sender->refusals.emplace(what).second)
        sender->lines = 0; // this refusal is logged even beyond the limit of lines
    refuse(*sender, what, why);
}
void Net::refuse(Peer& sender, std::string_view what, std::string_view why) {
    ++refused;
    int64_t second = Program::current->milliseconds() / 1000;
    if (std::exchange(sender.second, second) != second) sender.lines = 0;
    if (sender.lines++ >= MOST_LOG_LINES_PER_SECOND) {
        ++sender.unsaid;
        return;
    }
    what.remove_prefix(what.size() - std::min<size_t>(what.size(), 100)); // the end of a path says more
    std::string line = "net: dropped " + std::string(what) + " from peer " + std::to_string(sender.id) +
                       ": " + std::string(why);
    if (int more = std::exchange(sender.unsaid, 0)) line += " (and " + std::to_string(more) + " more before)";
    Program::current->log.warn(line);
}
