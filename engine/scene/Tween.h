// Changes values over time, in steps that follow each other or run side by side.
//   tween().to(sprite, "tint:a", 0, 0.3).ease(Easing::Sine, Way::In).call([this] { free(); });
//   tween().feed(0, 100, 2, [this](double n) { showCount(n); }).withIt().wait(1).loop();
// A tween ends with the node that made it. Two tweens of one field both run; the newer one writes last.
#pragma once
#include "engine/math/Easing.h"
#include "engine/scene/Node.h"
#include <deque>

class Tween : public Object {
public:
    static constexpr int FOREVER = -1;
    explicit Tween(Node* owner) : owner(owner) {}
    const ClassInfo& classInfo() const override { return Object::info(); }

    // ---- steps: each begins when the one before has ended ----
    // Moves a field, or a part of it such as "tint:a", from its value at the start of this step to the goal.
    Tween& to(Object* target, std::string field, Value goal, double seconds);
    Tween& fromTo(Object* target, std::string field, Value start, Value goal, double seconds);
    template <class T> Tween& feed(T from, T to, double seconds, std::function<void(T)> taker) {
        return feedValue(from, to, seconds, [taker](const Value& v) { taker(v.as<T>()); });
    }
    Tween& feed(double from, double to, double seconds, std::function<void(double)> taker) {
        return feedValue(from, to, seconds, [taker](const Value& v) { taker(v.real()); });
    }
    // Like `feed`, but for any Value. The calls end once `target` is deleted.
    Tween& feedValue(Value from, Value to, double seconds, std::function<void(const Value&)> taker,
                     Object* target = nullptr);
    Tween& wait(double seconds);
    Tween& call(std::function<void()> call);

    // ---- changes to the step that was added last ----
    Tween& ease(Easing easing, Way way = Way::InOut);
    Tween& delay(double seconds); // starts the step later
    Tween& withIt();              // the next step starts together with this one

    // ---- changes to the whole tween ----
    Tween& loop(int times = FOREVER);
    Tween& onSteps(bool steps = true); // runs with the physics steps instead of the frames
    void pause() { paused = true; }
    void resume() { paused = false; }
    void kill(); // ends it where it is; `finished` isn't sent
    bool isRunning() const { return !over && !paused; }
    bool isOver() const { return over; }
    double elapsed() const { return time; }
    double speed = 1; // 0 stops the time
    Signal<> finished;

private:
    friend class Tree;
    struct Part {
        double seconds = 0;
        std::function<void()> call{};              // called when the step ends
        std::function<void(const Value&)> write{}; // gets the present value in each frame
        std::function<Value()> read{};             // gives the start value once the delay is over
        Value start{}, goal{};
        Weak<Object> target{};
        double delay = 0, passed = 0;
        Easing easing = Easing::Linear;
        Way way = Way::InOut;
        bool begun = false, over = false, withNext = false;
    };

    Tween& add(Part part);
    void advance(double dt);
    double run(Part& part, double dt); // returns how much of dt is left when the part ends; -1 while it runs

    Weak<Node> owner;
    std::deque<Part> parts; // a deque, as callbacks may add steps while others run
    size_t row = 0;         // index of the first step that runs now
    int rounds = 1;
    double time = 0;
    bool paused = false, over = false, steps = false;
};

Value blend(const Value& from, const Value& to, double share); // texts, lists and such change at the end
