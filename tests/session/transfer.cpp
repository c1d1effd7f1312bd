// Large calls are sent in slices, and properties arrive in the host's order all the same.
#include "systems/data/Data.h"
#include "systems/network/Chunker.h"
#include "tests/Session.h"

namespace {
// Sends damaged copies of the property store. The client logs each one that arrives.
struct Slices : Session {
    Slices() : Session(1) {
        (*this)[0];
        // Starts the request numbers at 1 again, which the checks on "request:" below rely on.
        Network->chunker->reset();
        (*this)[0].log.listen([this](auto, std::string_view line) {
            if (line.starts_with("Sending large data")) lines.emplace_back(line);
        });
    }
    // `bytes`: size of all arguments. Five of them are for a number and for the length of the rest.
    void send(size_t bytes) {
        (*this)[0];
        // The filler bytes are no valid copy of the properties, so each arrival causes one error
        // on the client. `bytes` must be at least 5, or the subtraction wraps around.
        Network->chunker->send(Network->clients[0]->peerId, Chunker::DATA_FULL_SYNC,
                               Call(Network, "remote_full_data_sync", {1, Bytes(bytes - 5)}));
    }
    // The host steps before the client, so what it sends can arrive within the same frame. Taking
    // the errors empties the list, so each call counts only new arrivals.
    size_t arrivedIn(int frames) {
        while (frames-- > 0)
            for (size_t i : {0, 1}) (*this)[i].steps(1);
        return (*this)[1].takeErrors().size();
    }
    std::vector<std::string> lines;
};
} // namespace

TEST_CASE("calls from 900 bytes on go in slices, five a frame, the oldest first") {
    Slices session;
    struct Case {
        size_t bytes;
        std::string said;
    };
    for (auto& [bytes, said] :
         {Case{899, ""}, {900, "1 chunks (total size: 900"}, {901, "2 chunks (total size: 901"}}) {
        session.send(bytes);
        // One line in the log if slices are expected, none for 899 bytes, which go as an ordinary
        // call.
        CHECK(session.lines.size() == !said.empty());
        for (auto& line : std::exchange(session.lines, {})) CHECK(line.find(said) != line.npos);
        CHECK(session.arrivedIn(2) == 1);
    }
    session.send(4600); // six slices, of which the first frame sends five
    // The calls of 900 and 901 bytes were requests 1 and 2; the one of 899 took no number.
    CHECK(session.lines[0].find("request: 3,") != std::string::npos);
    CHECK(session.arrivedIn(1) == 0);
    session.send(3600); // waits for the transfer before it, and is replaced by a newer copy
    session.send(1800);
    // The second frame has room for five slices: the last of the 4600 bytes and the two of the
    // 1800, so two calls are complete.
    CHECK(session.arrivedIn(1) == 2);
    // Had the 3600 bytes been kept, their four slices would have filled that frame and the 1800
    // would arrive only now.
    CHECK(session.arrivedIn(3) == 0);

    session[0];
    Network->chunker->reset();
    session.send(900);
    CHECK(session.lines.back().find("request: 1,") != std::string::npos);
}

TEST_CASE("a change that is made while a whole copy leaves arrives behind it") {
    Session session(1);
    session[0];
    // Enough properties that the copy can't leave within one frame. The two steps after this send
    // the changes themselves, so that they don't mix with the copy.
    for (int i = 0; i < 3000; ++i) Data->apply("test.key" + std::to_string(i), session[0].random.real());
    session.steps(2);
    session[0];
    Network->clients[0]->fullDataSync();
    // Made in the same frame as the copy, and changed again below while its slices are still on
    // their way. If either value overtook the copy, the older one in it would win.
    Data->apply("test.key7", "new");
    session.steps(1);
    session[0];
    CHECK(Network->chunker->isSending(Network->clients[0]->peerId, {Chunker::DATA_FULL_SYNC}));
    Data->apply("test.key7", "newer");
    session.seconds(2);
    session[1];
    CHECK(Data->text("test.key7") == "newer");
    auto copy = Data->serialize();
    session[0];
    // Compares the whole store, so no other property may differ either.
    CHECK(copy == Data->serialize());
}

TEST_CASE("a client hears each change once, with its last value, in the order of the first writes") {
    struct Hearer : Node, PropertyListener {
        using Self = Hearer;
        std::vector<std::string> heard;
        void propertyChanged(const std::string& key, const Value&, const Value& value) override {
            heard.push_back(key + "=" + std::to_string(value.whole()));
        }
    };
    Session session(1);
    session[1];
    auto hearer = tree().root()->add(make<Hearer>());
    for (auto key : {"test.a", "test.b"}) Data->listen(hearer, key);
    // All writes happen before the host's next step, so they count as made at once. The hearer
    // lives on the client, but its list can be read while the host is entered.
    auto onHost = [&](std::initializer_list<std::pair<const char*, int>> writes) {
        session[0];
        for (auto& [key, value] : writes) Data->apply(key, value);
        session.steps(2);
        return std::exchange(hearer->heard, {});
    };
    using Lines = std::vector<std::string>;
    // "test.b" was written first and so comes first, with its last value 3. The values 1 and 2 are
    // never heard.
    CHECK(onHost({{"test.b", 1}, {"test.a", 1}, {"test.b", 2}, {"test.b", 3}}) ==
          Lines{"test.b=3", "test.a=1"});
    CHECK(onHost({}).empty());

    session[1]; // between two stages the client gets no changes, but none may be lost
    Network->updateLocalConnectionState(STAGE_TRANSITION);
    session.steps(2);
    CHECK(onHost({{"test.a", 4}}).empty());
    CHECK(onHost({{"test.a", 5}, {"test.b", 6}}).empty());
    session[1];
    Network->updateLocalConnectionState(LOADOUT_STAGE_SYNC);
    session.seconds(1);
    // The changes of both calls are merged: 4 was overwritten by 5 before the client could hear
    // it, and "test.a" leads because it was written first.
    CHECK(hearer->heard == Lines{"test.a=5", "test.b=6"});
}

TEST_CASE("a guest that is sent to two stages ends in the last one") {
    // The number of frames between the two orders varies from 0 to 23, so that the second meets
    // the first at different points of its way.
    for (int frames = 0; frames < 24; ++frames) {
        CAPTURE(frames);
        Session session(6);
        session[0];
        for (int i = 0; i < 300; ++i) Data->apply("test.key" + std::to_string(i), session[0].random.real());
        session.seconds(1);
        std::string last;
        // Keeps only the latest stage that guest 1 starts, so a late start of the landing would
        // replace the right one and be noticed.
        session[1].log.listen([&](auto, std::string_view line) {
            if (line.starts_with("Start Stage: ")) last = line;
        });
        session[0];
        for (auto& client : Network->clients) {
            client->fullDataSync();
            client->startStage("stages/landing/clientlanding"); // goes nowhere without data
        }
        session.steps(frames);
        session[0];
        for (auto& client : Network->clients) client->startStage("stages/client/loading");
        session.seconds(1);
        CHECK(last == "Start Stage: stages/client/loading");
        for (auto& game : session.games) game->takeErrors();
    }
}
