// Synchronizers: which data they send to whom, and when.
#include "systems/network/Synchronizer.h"
#include "tests/Session.h"

namespace {
using Lines = std::vector<std::string>;

// Sends texts, and notes what it receives.
class Reporter : public Synchronizer {
    NODE(Reporter, Synchronizer)
public:
    Lines heard;
    // Stays at 0 as long as no tick has asked for data, which shows that a silent synchronizer
    // doesn't even prepare any.
    int prepared = 0;
    // Each kind of data has its own letter, so the received texts tell which kinds came and in
    // what order. A test empties one to see how missing data is handled.
    std::string delta = "d", initial = "i", full = "f";

    void prepareData() override { ++prepared; }
    void getDeltaData(int, PackedByteStream& out) override { put(out, delta); }
    void getInitialData(int, PackedByteStream& out) override { put(out, initial); }
    void getFullSyncData(int, PackedByteStream& out) override { put(out, full); }
    void setDeltaData(PackedByteStream& in) override { hear(in); }
    void setInitialData(PackedByteStream& in) override { hear(in); }
    void setFullSyncData(PackedByteStream& in) override { hear(in); }

    void wave(int hand) { heard.push_back("wave " + std::to_string(hand)); }

private:
    // An empty text leaves the stream untouched, so the synchronizer sees a getter that wrote
    // nothing. No length is written either: the reader takes all bytes as the text.
    void put(PackedByteStream& out, const std::string& text) {
        if (!text.empty()) out.appendArray({reinterpret_cast<const uint8_t*>(text.data()), text.size()});
    }
    void hear(PackedByteStream& in) { heard.push_back(in.getStringFromUtf8()); }
};
REGISTER(Reporter, c) { c.remote("wave", &Reporter::wave, FromMember); }

// The same object on a host and on its clients in the hall.
struct Objects : Session {
    explicit Objects(int clients = 1) : Session(clients) {
        for (size_t i = 0; i < size(); ++i) {
            (*this)[i];
            Reporter* made = make<Reporter>();
            // The same name below the root on every machine lets a call from one Reporter find its
            // counterpart on the others.
            made->setName("Reporter");
            made->targetConnectionStates = LOADOUT_STAGE_SYNC;
            tree().root()->add(made);
        }
    }
    // Also enters game i. Whatever uses Network afterwards therefore means that machine, until
    // another one is entered.
    Reporter* at(size_t i) { return (*this)[i].root()->child<Reporter>("Reporter"); }
    // Runs the host for some ticks, and returns the texts that the client has received by then.
    Lines take(int ticks = 1, size_t client = 1) {
        (*this)[0].steps(ticks);
        (*this)[client].steps(1);
        // Hands over the texts and empties the list, so the next call returns only what came after
        // this one.
        return std::exchange(at(client)->heard, {});
    }
};
} // namespace

TEST_CASE("a synchronizer sends the initial data first, then full syncs and deltas") {
    Objects objects;
    Reporter& host = *objects.at(0);
    SUBCASE("a full sync that is due waits for the initial data") {
        host.fullSyncNextTick = true;
        // Four texts in three ticks: the first tick sends the initial data and the full sync
        // behind it, the other two a delta each.
        CHECK(objects.take(3) == Lines{"i", "f", "d", "d"});
    }
    SUBCASE("empty initial data counts as sent") {
        host.initial.clear();
        // The first tick has nothing to send but still counts as the initial one, so the second
        // goes on with a delta.
        CHECK(objects.take(2) == Lines{"d"});
    }
    SUBCASE("an empty full sync replaces the delta of its tick") {
        objects.take(2);
        host.full.clear();
        host.fullSyncNextTick = true;
        // Of the two ticks, the one with the empty full sync sends nothing at all, not even its
        // delta.
        CHECK(objects.take(2) == Lines{"d"});
    }
    SUBCASE("a synchronizer sends nothing while it is paused or has no authority") {
        host.paused = true;
        CHECK(objects.take().empty());
        host.paused = false;
        // Hands the authority to an id other than the host's, which must silence it just as the
        // pause did.
        host.setAuthority(7);
        CHECK(objects.take().empty());
        CHECK(host.prepared == 0);
    }
    SUBCASE("a peer in another state gets nothing, and only deltas when it is back") {
        objects.take();
        // Enters the host first, because take() leaves the client entered. Only the host's record
        // of the peer is changed; the client itself stays in the hall.
        auto record = [&] {
            objects[0];
            return Network->clients[0];
        };
        record()->connectionState = STAGE_TRANSITION;
        CHECK(objects.take(5).empty());
        record()->connectionState = LOADOUT_STAGE_SYNC;
        CHECK(objects.take() == Lines{"d"});
    }
    SUBCASE("a peer that is still in the last stage gets its initial data once it has followed") {
        host.targetConnectionStates = SYNC_STATES;
        // Network is still the host's, entered by at(0). Host and client are now both in target
        // states, but in different ones, and that must hold back the data.
        Network->localConnectionState = LEVEL_STAGE_SYNC;
        CHECK(objects.take(5).empty());
        objects[0];
        Network->clients[0]->connectionState = LEVEL_STAGE_SYNC;
        CHECK(objects.take(2) == Lines{"i", "d"});
    }
}

TEST_CASE("periodic full syncs lie 301 ticks apart") {
    Objects objects;
    objects.at(0)->periodicFullSyncs = true;
    // Without deltas only the initial data and the full syncs are heard.
    objects.at(0)->delta.clear();
    // The first 300 ticks bring no full sync, tick 301 does. Each round then repeats this: one
    // tick with it, 300 without.
    CHECK(objects.take(300) == Lines{"i"});
    for (int round = 0; round < 3; ++round) {
        CHECK(objects.take() == Lines{"f"});
        CHECK(objects.take(300).empty());
    }
}

TEST_CASE("an older delta that was overtaken is dropped") {
    Objects objects;
    // Calls the receiving method on the client directly, with a tick of the test's choice, and
    // returns how many texts got through.
    auto hear = [&](const char* call, int tick) {
        int client = objects.id(1);
        Reporter* host = objects.at(0);
        Call(host, call, {tick, Bytes{'x'}}).to(client);
        objects[1].steps(1);
        return std::exchange(objects.at(1)->heard, {}).size();
    };
    CHECK(hear("_reliable_remote_set_data", 100) == 1);
    // After tick 100, a delta of tick 99 is too old, while one of the same tick still counts.
    CHECK(hear("_unreliable_remote_set_data", 99) == 0);
    CHECK(hear("_unreliable_remote_set_data", 100) == 1);
    // A full sync is taken even if its tick is older, and sets the client's tick back from 100 to
    // 98.
    CHECK(hear("_remote_set_full_sync_data", 98) == 1);
    CHECK(objects.at(1)->serverTick == 98);
}

TEST_CASE("an action runs here and on every peer in a target state") {
    Objects objects(2);
    // Paused, they exchange no data, so only waves are heard. The pause doesn't hold back actions.
    for (size_t i = 0; i < 3; ++i) objects.at(i)->paused = true;
    Reporter* speaker = objects.at(1);
    speaker->networkRpc(remote(speaker, &Reporter::wave, 3), HERE_TOO);
    // Heard before any step is made: HERE_TOO runs the action at once. The last check then shows
    // that the speaker gets no echo of it.
    CHECK(speaker->heard == Lines{"wave 3"});
    objects.steps(3);
    for (size_t i = 0; i < 3; ++i) CHECK(objects.at(i)->heard == Lines{"wave 3"});
}
