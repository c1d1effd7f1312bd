// Makes random arguments for remote calls, as a broken or hostile machine might send them. Their types are
// right, but their values may be anything.
//   Nonsense nonsense;
//   for (auto& [node, operation] : remoteCallsBelow(*tree().root()))
//       Call(node, operation, nonsense.argumentsFor(*operation, *node)).toHost();
#pragma once
#include "engine/math/Random.h"
#include "engine/net/Limits.h"
#include "engine/scene/Node.h"
#include <cmath>

// Both are plain pointers, so a Speaker is of use only while its node lives.
struct Speaker {
    Node* node;
    const ClassInfo::Operation* operation;
};
// Goes from the node's class through its bases, so inherited operations are found too, and leaves
// out those without a rule. If isDeep is false, the children are skipped.
inline std::vector<Speaker> remoteCallsBelow(Node& top, bool isDeep = true) {
    std::vector<Speaker> all;
    for (auto info = &top.classInfo(); info; info = info->base)
        for (auto& operation : info->operations)
            if (operation.rule) all.push_back({&top, &operation});
    for (auto& child : top.children())
        if (isDeep)
            for (auto& each : remoteCallsBelow(*child)) all.push_back(each);
    return all;
}

class Nonsense {
public:
    // Filled by the user of the class. While these lists are empty, only invented values are made.
    std::vector<Value> known; // numbers that occur in the run
    std::vector<Bytes> sound; // arguments of real calls, which are cut and changed
    // The fixed seed makes a run repeatable.
    Random dice{7};

    // Arguments within the limits of the call, if such can be found.
    std::vector<Value> argumentsFor(const ClassInfo::Operation& operation, const Object& node) {
        std::vector<Value> arguments;
        for (int tries = 0; arguments.size() < operation.arguments;) {
            size_t i = arguments.size();
            Value value = any();
            // A value of the wrong type is thrown away without counting as a try, so the types are
            // right in every result.
            if (!operation.accepts(value, i)) continue;
            const Limit& limit = i < operation.limits.size() ? operation.limits[i] : usualLimit;
            // Up to 99 values that break the limit are refused. The hundredth is taken as it is,
            // so a limit that chance can't meet doesn't hold up the loop.
            if (++tries < 100 && !limit.allows(limit, node, value)) continue;
            arguments.push_back(std::move(value)), tries = 0;
        }
        return arguments;
    }
    // The list must not be empty, and the result refers into it.
    template <class List> auto& oneOf(const List& list) {
        return list[size_t(dice.whole(0, int(std::size(list)) - 1))];
    }

private:
    // From depth 2 on, the draw ends at 7, which leaves out lists and dictionaries and so bounds
    // the nesting. 6 and 7 have no case of their own and give whole numbers.
    Value any(int depth = 0) {
        static const std::vector<Value> wholes{
            -2, -1, 0, 1, 2, 3, 7, 255, 900, 1 << 20, INT32_MAX, INT32_MIN, 999'999'999'999},
            texts{"",        "player1",      "player2", "team1", "team2",  "../../x",
                  "walker",  "left",         "iron",    "relic", "shield", "stages/title/title",
                  "tarrow2", "team1.shield", "mining",  "kolv2", "bomb",   "dummy"};
        if (!known.empty() && dice.chance(0.2)) return oneOf(known);
        switch (dice.whole(0, depth < 2 ? 10 : 7)) {
        case 0: return dice.chance(0.5);
        // The power of ten varies the size, from thousandths up to 1e11.
        case 1: return dice.real(-1, 1) * std::pow(10., dice.whole(-3, 11));
        case 2: return oneOf(texts);
        case 3: return Vec2(dice.real(-300, 300), dice.real(-300, 300)) * (dice.chance(0.2) ? 300 : 1);
        case 4: return Vec2i(dice.whole(-3, 12), dice.whole(-3, 12)) * (dice.chance(0.2) ? 5000 : 1);
        case 5: return bytes();
        case 8:
        case 9: { // a list of equal or mixed values
            List list;
            Value first = any(2);
            // Either repeats the first value or draws each anew. Elements are made at depth 2, so
            // a list never contains another.
            for (int count = dice.whole(0, 4), isMixed = dice.chance(0.3); count-- > 0;)
                list.push(isMixed ? any(2) : first);
            return list;
        }
        case 10: {
            Dict dict;
            // Values go one level deeper, so a dictionary may hold a list or a dictionary, whose
            // own values are then flat.
            for (int count = dice.whole(0, 4); count-- > 0;) dict.set(any(2), any(depth + 1));
            return dict;
        }
        default: return oneOf(wholes);
        }
    }
    Bytes bytes() {
        Bytes made(size_t(dice.whole(0, 60)));
        // Half of the bytes are tiny, so that small counts and flags turn up often.
        for (auto& byte : made) byte = uint8_t(dice.chance(0.5) ? dice.whole(0, 3) : dice.whole(0, 255));
        if (sound.empty() || dice.chance(0.3)) return made;
        made = oneOf(sound);
        // A real call is cut short half of the time, possibly to nothing, and then up to three of
        // its bytes are changed. It may also stay as it was.
        if (dice.chance(0.5)) made.resize(size_t(dice.whole(0, int(made.size()))));
        for (int changes = dice.whole(0, 3); changes > 0 && !made.empty(); --changes)
            made[size_t(dice.whole(0, int(made.size()) - 1))] = uint8_t(dice.whole());
        return made;
    }
};
