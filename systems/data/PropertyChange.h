// One line of the data files that changes a rule: "laser.dps+=10", "kolv.maxhealth=800",
// "drill.speed*=1.5/h" (`/h` hides the change in the upgrade tree).
#pragma once
#include "engine/core/Value.h"

struct PropertyChange {
    std::string source;   // the line as written in the data file, without an owner
    std::string key;      // the property, in lower case; begins with the owner, if there is one
    std::string keyClass; // the part of the key before the first dot, without owner
    std::string keyName;  // the part of the key after `keyClass` and the dot
    bool cumulative = false, multiplicative = false;
    bool doesRepair = false; // also repairs the Kolv
    bool hidden = false;     // not shown in the upgrade tree
    Value value;

    PropertyChange() = default;
    explicit PropertyChange(std::string_view line);

    Value getChangedValue(const Value& oldValue) const;
    void apply(std::string_view prefix = "") const; // writes to the property store; only on the host
    PropertyChange duplicate(std::string_view generalPrefix = "", std::string_view instancePrefix = "") const;
    PropertyChange instanced(std::string_view instanceId) const;

    // For saves and packets. The line in `source` isn't enough: it lacks the owner and the effect of repeated
    // purchases.
    Dict toDict() const;
    static PropertyChange fromDict(const Dict& dict);
};

// A condition for a property, used as the goal of assignments: "map.tilesdestroyed>=100".
struct PropertyCheck {
    std::string propertyKey;
    Value expectedValue;
    bool (*comparison)(const Value&, const Value&) = nullptr;

    PropertyCheck() = default;
    explicit PropertyCheck(std::string_view line);
    bool fulfilled(std::string_view prefix = "") const; // checks the present value
};

// Reads a stored text as a value. Plain words, also "null", stay texts.
Value strToVar(std::string_view text);
