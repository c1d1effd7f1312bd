/*
 * Queues animations as closures and turns them into tweens of the engine when `start` is called.
 * Each closure keeps its own copy of the arguments, and `launch` creates a tween, applies the
 * current settings, runs the closure on it and records it in `running`. When a tween finishes,
 * `completed` removes its entry by id, and the signal fires once none is left. Pausing, resuming
 * and speed changes work on the entries of `running`, so they don't touch what is still queued.
 */
#include "systems/deprecatedtween/DeprecatedTween.h"
#include "engine/scene/Program.h"

REGISTER(DeprecatedTween, c) {}

// Whole numbers would stand still between one and the next.
static Value real(Value value) { return value.isWhole() ? Value(value.real()) : value; }

void DeprecatedTween::interpolate_property(Object* object, std::string property, Value initialVal,
                                           Value finalVal, double duration, Easing transType, Way easeType,
                                           double delay) {
    // The delay counts toward the end: a duration of 1 with a delay of 0.5 ends 1.5 seconds after
    // the launch.
    properties.push_back(
        {object, duration + delay, [=, from = real(initialVal), to = real(finalVal)](Tween& tween) {
             tween.fromTo(object, property, from, to, duration).ease(transType, easeType).delay(delay);
         }});
}
void DeprecatedTween::interpolate_method(Object* object, std::function<void(const Value&)> method,
                                         Value initialVal, Value finalVal, double duration, Easing transType,
                                         Way easeType, double delay) {
    methods.push_back(
        {object, duration + delay, [=, from = real(initialVal), to = real(finalVal)](Tween& tween) {
             tween.feedValue(from, to, duration, method, object).ease(transType, easeType).delay(delay);
         }});
}
void DeprecatedTween::interpolate_callback(Object* object, double duration, std::function<void()> callback) {
    callbacks.push_back({object, duration, [=](Tween& tween) {
                             // Held weakly, so the callback is dropped if its object is deleted
                             // during the wait.
                             tween.wait(duration).call([object = Weak<Object>(object), callback] {
                                 if (object) callback();
                             });
                         }});
}

void DeprecatedTween::start() {
    startedAt = Program::current->milliseconds();
    // Each queue is emptied before its entries are launched, so a later `start` doesn't launch
    // them again. Properties go first, then methods, then callbacks, whatever the order in which
    // they were queued.
    for (auto queue : {&properties, &methods, &callbacks})
        for (auto& queued : std::exchange(*queue, {}))
            if (!queued.object.gone()) launch(queued);
}

void DeprecatedTween::launch(const Queued& queued) {
    Tween& made = tween();
    int id = ++lastId;
    if (onSteps) made.onSteps();
    made.speed = speed;
    // The id lets `completed` find the entry of this very tween, as one object may have several
    // running.
    made.finished.connect(this, &DeprecatedTween::completed, id);
    queued.prepare(made);
    // Keeps the latest end of all launches: after one that ends in 2 seconds, another that ends in
    // 1 leaves the prediction unchanged.
    predictedEndAt = std::max(predictedEndAt, Program::current->milliseconds() + int64_t(queued.ends * 1000));
    running.push_back({id, queued.object, &made});
}

void DeprecatedTween::completed(int id) {
    std::erase_if(running, [id](auto& entry) { return entry.id == id; });
    // The entry is removed before this check, so listeners of the signal already see `is_active`
    // as false.
    if (running.empty()) tween_all_completed();
}

void DeprecatedTween::stop(Object* object) {
    // Paused entries stay in `running`: `is_active` remains true, and `resume_all` can continue
    // them.
    for (auto& entry : running)
        if (entry.object.get() == object && entry.tween) entry.tween->pause();
}
void DeprecatedTween::stop_all() {
    each([](Tween& tween) { tween.pause(); });
}
void DeprecatedTween::resume_all() {
    each([](Tween& tween) { tween.resume(); });
}
void DeprecatedTween::remove_all() {
    each([](Tween& tween) { tween.kill(); });
    running.clear();
}

double DeprecatedTween::tell() const {
    auto program = Program::current;
    // Applies the present time scale to the whole span: 2000 ms at a scale of 0.5 give 1 second.
    return double(program->milliseconds() - startedAt) / 1000 * program->timeScale;
}
double DeprecatedTween::get_runtime() const {
    return std::max(0.0, double(predictedEndAt - Program::current->milliseconds()) / 1000);
}
void DeprecatedTween::set_playback_speed(double value) {
    // Stored for tweens launched later; the call below reaches those already running.
    speed = value;
    each([value](Tween& tween) { tween.speed = value; });
}
void DeprecatedTween::setProcessingMode(bool steps) {
    onSteps = steps;
    each([steps](Tween& tween) { tween.onSteps(steps); });
}
