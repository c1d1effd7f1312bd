// Sessions over a bad network, which loses packets, delays them and changes their order.
#include "systems/data/Data.h"
#include "systems/network/PositionBuffer.h"
#include "systems/network/Synchronizer.h"
#include "tests/Session.h"

namespace {
// One set of conditions for both tests that use it, so their bounds hold for these numbers and
// have to be looked at again if the numbers change.
constexpr Weather BAD{.delay = 0.02, .jitter = 0.1, .loss = 0.05};

struct Writes : Node, PropertyListener {
    using Self = Writes;
    // Keeps the values in the order in which they came, so a test can check the order as well as
    // the final value.
    std::vector<int64_t> heard;
    void propertyChanged(const std::string&, const Value&, const Value& value) override {
        heard.push_back(value.whole());
    }
};

// Flies on the host, and is shown on the client.
class Kite : public Synchronizer {
    NODE(Kite, Synchronizer)
public:
    static constexpr double SPEED = 180;
    PositionBuffer buffer;
    Vec2 position, velocity{SPEED, 0};
    double longestStep = 0;

    void getDeltaData(int, PackedByteStream& out) override {
        out.encodeVector(position);
        out.encodeVector(velocity);
    }
    // Reads in the order in which getDeltaData writes: position first, then velocity. Both are
    // vectors, so swapping them on one side alone would still decode, but into wrong values.
    void setDeltaData(PackedByteStream& in) override {
        Vec2 place = in.decodeVector(), speed = in.decodeVector();
        // The check comes after both reads, so a packet that ends early adds nothing to the
        // buffer.
        if (in.ok()) buffer.pushPacket(serverTick, place, speed);
    }
    void physicsStep(double dt) override {
        if (Network->isServer()) {
            // flies back and forth
            if (std::abs(position.x) > 400) velocity.x = position.x > 0 ? -SPEED : SPEED;
            position += velocity * dt;
            return;
        }
        bool shown = !buffer.buffer().empty();
        buffer.updateCorrection(dt);
        Vec2 next = buffer.sample(position).position;
        // A step counts only if packets were there before it and the kite has left the origin.
        // Otherwise the first move, from (0, 0) to the first place received, would look like a
        // jump.
        if (shown && position != Vec2()) longestStep = std::max(longestStep, (next - position).length());
        position = next;
    }
};
REGISTER(Kite, c) {}
} // namespace

TEST_CASE("over a bad line changes of a property arrive in order, and the last one always arrives") {
    Session session(1, BAD);
    session.seconds(3);
    // Choosing a machine makes tree(), Data and Network mean that machine's, so each block has to
    // choose before it uses them. The listener therefore sits on the client, while the writes
    // below are made on the host.
    session[1];
    auto writes = tree().root()->add(make<Writes>());
    Data->listen(writes, "test.count");
    std::vector<int64_t> wanted;
    for (int i = 0; i < 600; ++i) {
        session[0];
        // Writes 0, 3, 6 and so on up to 597, which makes 200 values.
        if (i % 3 == 0) {
            Data->apply("test.count", i);
            wanted.push_back(i);
        }
        if (i % 100 == 0) // sends many other values in between
            for (int k = 0; k < 200; ++k) Data->apply("test.many" + std::to_string(k), i);
        // Sends the full state in the midst of single changes, so an old value from either path
        // could arrive after a newer one.
        if (i == 250) Network->clients[0]->fullDataSync();
        session.steps(1);
    }
    session.seconds(3);
    // Values may be missing or repeated here, but an older one after a newer one fails.
    CHECK(std::ranges::is_sorted(writes->heard));
    CHECK(writes->heard.back() == wanted.back());
    session[1];
    auto copy = Data->serialize();
    session[0];
    CHECK(copy == Data->serialize());
}

TEST_CASE("over a bad line an object that another machine moves never jumps") {
    Session session(1, BAD);
    session.seconds(3);
    for (size_t i : {0, 1}) {
        session[i];
        Kite* kite = make<Kite>();
        kite->targetConnectionStates = LOADOUT_STAGE_SYNC;
        tree().root()->add(kite);
    }
    // At 180 a second a crossing of 800 takes about 4.4 seconds, so the kite turns around some
    // seven times, and each turn misleads a guess from the last known velocity.
    session.seconds(30);
    Kite *host = session[0].root()->child<Kite>(), *client = session[1].root()->child<Kite>();
    CHECK(client->longestStep > 0);
    CHECK(client->longestStep < 50);
    // 100 is a little more than half a second of flight, which leaves room for the client showing
    // the past.
    CHECK((host->position - client->position).length() < 100);
}

TEST_CASE("a client that has lost ticks gets them back, also from a slow host") {
    Session session(1);
    std::vector<int64_t> heard;
    session[0];
    Network->networkTick.connect(Network, [&](int64_t tick) { heard.push_back(tick); });
    int64_t begin = Network->tickCount;
    session[1];
    // Puts the client 50 ticks behind. Both machines then run 320 steps, so it can only catch up
    // by making good the lost ticks.
    Network->tickCount -= 50;
    for (int frame = 0; frame < 160; ++frame) { // the host has half the client's frame rate
        session[0].frame(2 * STEP);
        session[1].steps(2);
    }
    // Has to be read before the host is chosen, as Network means another machine after that.
    int64_t client = Network->tickCount;
    session[0];
    CHECK(Network->tickCount == begin + 320);
    CHECK(heard.size() == 160); // the signal comes once a frame, with the number of its first tick
    CHECK(heard.front() == begin + 1);
    CHECK(std::abs(client - Network->tickCount) <= 10);
}

TEST_CASE("after a silence packets arrive again, also from a machine that was started much later") {
    // Starts without a client, so that the host's clock is 20 seconds ahead when the late machine
    // joins.
    Session session(0);
    session.seconds(20);
    size_t late = session.join();
    session.seconds(2);
    session[0];
    session.road->fallSilent(1);
    session[late];
    // The change is made during the silence. Half a second later the old state still stands, and a
    // second after that the new one must have come through.
    Network->updateLocalConnectionState(STAGE_TRANSITION);
    session.seconds(0.5);
    CHECK(session.stateOf(late) == LOADOUT_STAGE_SYNC);
    session.seconds(1);
    CHECK(session.stateOf(late) == STAGE_TRANSITION);
}
