// Animations written in a scene file: clips that set fields and call operations at given times.
// "Door.position" is a field of the node Door below the timeline's parent; ".opened" is an operation of the
// parent itself.
//
//   Show:
//     class: Timeline
//     autoplay: open
//     clips:
//       open:
//         length: 1.5
//         fields:
//           Door.position: { 0: [0, 0], 1.2: [0, -40], ease: back }
//           Lamp.tint:a: { 0: 0, 0.3: 1 }
//         calls:
//           1.2: [Dust.restart]
//           1.5: [.opened]
#pragma once
#include "engine/math/Easing.h"
#include "engine/scene/Node.h"
#include <map>

class Timeline : public Node {
    NODE(Timeline, Node)
public:
    void play(std::string_view clip);  // starts at the beginning; replaces the clip that plays
    void queue(std::string_view clip); // plays it after the present clip; at once if none plays
    void stop();                       // fields stay as they are; `finished` isn't sent
    void seek(double time);            // sets the fields for that time, but skips all calls
    bool isPlaying() const { return clip; }
    const std::string& current() const { return playing; }
    double time() const { return at; }
    double length(std::string_view clip) const;
    bool has(std::string_view clip) const { return clips && clips->all.contains(clip); }

    double speed = 1;
    bool onSteps = false;
    std::string autoplay;
    Signal<std::string> finished; // never sent by a clip that loops

    struct Track {
        std::string node, field;
        std::vector<std::pair<double, Value>> keys;
        Easing easing = Easing::Linear;
        Way way = Way::InOut;
        Value valueAt(double time) const;
    };
    struct Call {
        double at; // seconds from the start of the clip
        std::string node, operation;
    };
    struct Clip {
        double length = 0; // seconds
        bool loop = false;
        std::vector<Track> tracks;
        std::vector<Call> calls; // sorted by time
    };
    struct Clips {
        std::map<std::string, Clip, std::less<>> all;
        static Clips fromValue(const Value& value);
    };
    Shared<Clips> clips;

    void onReady() override;
    void advance(double dt) override;
    void advanceStep(double dt) override;

private:
    void pass(double dt);
    void apply();
    bool callUpTo(double time); // false if a called operation began or ended a clip

    const Clip* clip = nullptr;
    std::string playing;
    std::vector<std::string> waiting;
    double at = 0; // seconds into the clip
    size_t nextCall = 0;
    int turn = 0; // counts the clips played, to notice a new one
};

// Reads an easing: "sine", "sine in", "back out" or "cubic outin".
bool easingFrom(std::string_view words, Easing& easing, Way& way);
