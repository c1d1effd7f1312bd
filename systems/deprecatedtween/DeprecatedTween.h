// Animations that are queued first and then launched together: most effects of the game are written so.
//   tween->interpolate_property(logo, "tint:a", 0.0, 1.0, 0.2);
//   tween->interpolate_callback(1.5, [this] { finishStage(); });
//   tween->start();
#pragma once
#include "engine/scene/Tween.h"
#include <map>

class DeprecatedTween : public Node {
    NODE(DeprecatedTween, Node)
public:
    Signal<> tween_all_completed;

    void interpolate_property(Object* object, std::string property, Value initialVal, Value finalVal,
                              double duration, Easing transType = Easing::Linear, Way easeType = Way::InOut,
                              double delay = 0);
    // Called with the value on its way from start to end.
    void interpolate_method(Object* object, std::function<void(const Value&)> method, Value initialVal,
                            Value finalVal, double duration, Easing transType = Easing::Linear,
                            Way easeType = Way::InOut, double delay = 0);
    void interpolate_callback(Object* object, double duration, std::function<void()> callback);

    void start();              // all that is queued
    void stop(Object* object); // holds its animations
    void stop_all();
    void resume_all();
    void remove_all();          // without the signal; what is queued stays queued
    double tell() const;        // seconds since the last start
    double get_runtime() const; // until the last one ends
    bool is_active() const { return !running.empty(); }
    double playback_speed() const { return speed; }
    void set_playback_speed(double speed);
    void setProcessingMode(bool onSteps);

private:
    struct Queued {
        Weak<Object> object;
        double ends; // seconds after the launch
        std::function<void(Tween&)> prepare;
    };
    struct Running {
        int id;
        Weak<Object> object;
        Weak<Tween> tween;
    };
    void launch(const Queued& queued);
    void completed(int id);
    template <class Call> void each(Call call) {
        for (auto& entry : std::vector(running))
            if (entry.tween) call(*entry.tween);
    }

    std::vector<Queued> properties, methods, callbacks;
    std::vector<Running> running;
    int lastId = -1;
    int64_t startedAt = 0, predictedEndAt = 0;
    double speed = 1;
    bool onSteps = false;
};
