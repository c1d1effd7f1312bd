/*
 * Reads the clip tables of a scene file into tracks and calls, then plays one clip at a time on
 * nodes below the timeline's parent. Time enters through advance or advanceStep, and pass moves
 * `at` forward, sets the fields with apply and then fires due calls with callUpTo. Called
 * operations and receivers of `finished` may start or stop clips themselves, so `clip` and `turn`
 * are checked again after them. Reading sorts keys and calls by time, and valueAt, seek and
 * callUpTo depend on that order.
 */
#include "engine/scene/Timeline.h"
#include "engine/core/Text.h"
#include "engine/scene/Program.h"
#include "engine/scene/Tween.h"

REGISTER(Timeline, c) {
    c.field("clips", &Timeline::clips)
        .field("autoplay", &Timeline::autoplay)
        .field("speed", &Timeline::speed)
        .field("onSteps", &Timeline::onSteps);
}

bool easingFrom(std::string_view words, Easing& easing, Way& way) {
    // A word's index in these tables is cast to the enum, so their order must match Easing and
    // Way. With a single word, `way` keeps the value it had.
    static constexpr std::string_view EASINGS[] = {"linear", "sine",     "quad",    "cubic", "quart", "quint",
                                                   "expo",   "circular", "elastic", "back",  "bounce"};
    static constexpr std::string_view WAYS[] = {"in", "out", "inout", "outin"};
    auto parts = split(words, " ", false);
    auto easingAt = parts.empty() ? std::end(EASINGS) : std::ranges::find(EASINGS, parts[0]);
    auto wayAt = parts.size() < 2 ? std::end(WAYS) : std::ranges::find(WAYS, parts[1]);
    if (easingAt == std::end(EASINGS)) return false;
    easing = Easing(easingAt - EASINGS);
    if (parts.size() > 1) way = Way(wayAt - WAYS);
    return parts.size() < 2 || wayAt != std::end(WAYS);
}

// ---- reading the file ----

namespace {
std::pair<std::string, std::string> target(const std::string& name) {
    // Splits at the last dot, so the node part may contain dots itself. "Door.position" gives
    // "Door" and "position"; ".opened" and "opened" both give an empty node name.
    size_t dot = name.rfind('.');
    if (dot == name.npos) return {"", name};
    return {name.substr(0, dot), name.substr(dot + 1)};
}
// Scene files write a position as [3, 4] and a colour as [1, 1, 1, 0.5].
Value key(const Value& value) {
    if (!value.isList()) return value;
    return value.list().size() == 2 ? Value(value.vec2()) : Value(value.colour());
}
} // namespace

Timeline::Clips Timeline::Clips::fromValue(const Value& value) {
    Clips made;
    for (auto& [name, fields] : value.dict()) {
        Clip& clip = made.all[name.text()];
        Dict parts = fields.dict();
        clip.loop = bool(parts.get("loop"));
        for (auto& [place, keys] : parts.get("fields").dict()) {
            Track track;
            std::tie(track.node, track.field) = target(place.text());
            for (auto& [time, goal] : keys.dict()) {
                if (time.isNumber())
                    track.keys.emplace_back(time.real(), key(goal));
                else if (time.text() != "ease" || !easingFrom(goal.text(), track.easing, track.way))
                    Program::current->log.error("a clip's key is a time or `ease`: " + name.text() + ", " +
                                                place.text());
            }
            std::ranges::stable_sort(track.keys, {}, &std::pair<double, Value>::first);
            if (!track.keys.empty()) clip.length = std::max(clip.length, track.keys.back().first);
            clip.tracks.push_back(std::move(track));
        }
        for (auto& [time, names] : parts.get("calls").dict())
            for (auto& call : names.list()) {
                auto [node, operation] = target(call.text());
                clip.calls.push_back({time.real(), node, operation});
                clip.length = std::max(clip.length, time.real());
            }
        // The sort is stable, so operations listed for the same time run in the order in which
        // they were read.
        std::ranges::stable_sort(clip.calls, {}, &Call::at);
        // A written length wins even if keys or calls lie beyond it. Without one, the latest key
        // or call decides: a key at 1.2 and a call at 1.5 give 1.5.
        clip.length = parts.get("length", clip.length);
    }
    return made;
}

Value Timeline::Track::valueAt(double time) const {
    if (keys.empty()) return {};
    // Finds the first key later than `time`; before the first key and after the last one the value
    // is held. In between, from <= time < to, so the division can't be by zero. With keys at 0 and
    // 1.2, a time of 0.3 gives a share of 0.25 before easing.
    size_t next = 0;
    while (next < keys.size() && keys[next].first <= time) ++next;
    if (next == 0) return keys[0].second;
    if (next == keys.size()) return keys.back().second;
    auto& [from, start] = keys[next - 1];
    auto& [to, goal] = keys[next];
    return blend(start, goal, eased((time - from) / (to - from), easing, way));
}

// ---- playing ----

void Timeline::onReady() {
    if (!autoplay.empty()) play(autoplay);
}
double Timeline::length(std::string_view name) const {
    return has(name) ? clips->all.find(name)->second.length : 0;
}

void Timeline::play(std::string_view name) {
    if (!has(name)) return Program::current->log.error(treePath() + " has no clip " + std::string(name));
    clip = &clips->all.find(name)->second;
    playing = name;
    at = 0;
    nextCall = 0;
    // Raised before any operation runs. Replaying the same clip leaves the `clip` pointer
    // unchanged, so only this count tells a running pass that a new start took place.
    ++turn;
    apply();
    callUpTo(0);
}
void Timeline::queue(std::string_view name) {
    if (clip)
        waiting.emplace_back(name);
    else
        play(name);
}
void Timeline::stop() {
    // `turn` stays as it is; pass and callUpTo notice the stop because `clip` is null.
    clip = nullptr;
    waiting.clear();
}
void Timeline::seek(double time) {
    at = time;
    if (!clip) return;
    // Calls at exactly `time` count as done: with calls at 1.2 and 1.5, seeking to 1.2 makes the
    // one at 1.5 the next.
    nextCall = size_t(std::ranges::upper_bound(clip->calls, time, {}, &Call::at) - clip->calls.begin());
    apply();
}

void Timeline::advance(double dt) {
    if (!onSteps) pass(dt);
}
void Timeline::advanceStep(double dt) {
    if (onSteps) pass(dt);
}

void Timeline::pass(double dt) {
    double left = dt * speed;
    while (clip && left > 0) {
        // The step is cut at the clip's end, so the last values and calls aren't missed and the
        // rest carries over. At 1.2 in a looping clip of 1.5, a dt of 0.5 plays 0.3 and then 0.2
        // of the next round.
        double step = std::min(left, clip->length - at);
        left -= step;
        at += step;
        apply();
        if (!callUpTo(at)) return;
        if (at < clip->length - 1e-9) return;
        // A looping clip of length 0 would use up no time and keep this loop running, so it ends
        // like a plain one.
        if (clip->loop && clip->length > 0) {
            at = 0;
            nextCall = 0;
            continue;
        }
        // Cleared before the signal, so that a receiver that calls queue starts its clip at once.
        // The name is copied because such a start overwrites `playing`.
        clip = nullptr;
        std::string ended = playing;
        int before = turn;
        finished(ended);
        // If a receiver started a clip, that one goes first and the queue waits for its end.
        // Otherwise the next queued clip starts and gets the time still left.
        if (turn != before || waiting.empty()) return;
        std::string next = waiting.front();
        waiting.erase(waiting.begin());
        play(next);
    }
}

void Timeline::apply() {
    for (auto& track : clip->tracks)
        if (Node* node = parent() ? parent()->child(track.node) : nullptr) {
            if (!setField(*node, track.field, track.valueAt(at)))
                Program::current->log.error(node->treePath() + " has no field " + track.field);
        }
}

bool Timeline::callUpTo(double time) {
    int before = turn;
    // `nextCall` moves on before the operation runs, so a play or seek inside it can set the index
    // without having it changed afterwards.
    while (clip && turn == before && nextCall < clip->calls.size() &&
           clip->calls[nextCall].at <= time + 1e-9) {
        const Call& call = clip->calls[nextCall++];
        Node* node = parent() ? parent()->child(call.node) : nullptr;
        if (node && !callOperation(*node, call.operation, {}))
            Program::current->log.error(node->treePath() + " has no operation " + call.operation);
    }
    return clip && turn == before;
}
