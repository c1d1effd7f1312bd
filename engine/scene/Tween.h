// Moves values in time: steps in a row or side by side.
//   tween().to(sprite, "tint:a", 0, 0.3).ease(Easing::Sine, Way::In).call([this] { free(); });
//   tween().feed(0, 100, 2, [this](double n) { showCount(n); }).withIt().wait(1).loop();
// It ends with the node that made it. Newer ones write last, they do not stop older ones.
#pragma once
#include "engine/math/Easing.h"
#include "engine/scene/Node.h"
#include <deque>

class Tween : public Object {
public:
    static constexpr int FOREVER = -1;
    explicit Tween(Node* owner) : owner(owner) {}
    const ClassInfo& classInfo() const override { return Object::info(); }

    // ---- steps, each after the one before ----
    // A field or a part of it; starts from what it is when the step begins, ends at the goal exactly.
    Tween& to(Object* target, std::string field, Value goal, double seconds);
    Tween& fromTo(Object* target, std::string field, Value start, Value goal, double seconds);
    template <class T> Tween& feed(T from, T to, double seconds, std::function<void(T)> taker) {
        return feedValue(from, to, seconds, [taker](const Value& v) { taker(v.as<T>()); });
    }
    Tween& feed(double from, double to, double seconds, std::function<void(double)> taker) {
        return feedValue(from, to, seconds, [taker](const Value& v) { taker(v.real()); });
    }
    // Untyped; with the end of the target nobody is fed any more.
    Tween& feedValue(Value from, Value to, double seconds, std::function<void(const Value&)> taker,
                     Object* target = nullptr);
    Tween& wait(double seconds);
    Tween& call(std::function<void()> call);

    // ---- of the step named last ----
    Tween& ease(Easing easing, Way way = Way::InOut);
    Tween& delay(double seconds); // writes nothing meanwhile
    Tween& withIt();              // the next step starts together with this one

    // ---- of the whole ----
    Tween& loop(int times = FOREVER);
    Tween& onSteps(bool steps = true); // on the step clock
    void pause() { paused = true; }
    void resume() { paused = false; }
    void kill(); // drops all that is pending, the end signal too
    bool isRunning() const { return !over && !paused; }
    bool isOver() const { return over; }
    double elapsed() const { return time; }
    double speed = 1; // 0 holds
    Signal<> finished;

private:
    friend class Tree;
    struct Part {
        double seconds = 0;
        std::function<void()> call{};              // at its end, or
        std::function<void(const Value&)> write{}; // all along
        std::function<Value()> read{};             // where it starts, asked when the delay is over
        Value start{}, goal{};
        Weak<Object> target{};
        double delay = 0, passed = 0;
        Easing easing = Easing::Linear;
        Way way = Way::InOut;
        bool begun = false, over = false, withNext = false;
    };

    Tween& add(Part part);
    void advance(double dt);
    double run(Part& part, double dt); // what is left of dt behind its end; below 0 while it runs

    Weak<Node> owner;
    std::deque<Part> parts; // steps may be added from their own callbacks
    size_t row = 0;         // the first of those that run now
    int rounds = 1;
    double time = 0;
    bool paused = false, over = false, steps = false;
};

Value blend(const Value& from, const Value& to, double share); // numbers, vectors and colours
