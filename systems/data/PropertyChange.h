// One line of the data files that changes a rule: "laser.dps+=10", "kolv.maxhealth=800",
// "drill.speed*=1.5/h".
#pragma once
#include "engine/core/Value.h"

struct PropertyChange {
    std::string source;   // the line as it came: read again it gives the same change
    std::string key;      // lower case; with its owner in front once it has one
    std::string keyClass; // the plain key up to its first dot,
    std::string keyName;  // and what follows
    bool cumulative = false, multiplicative = false;
    bool doesRepair = false; // the Kolv
    bool hidden = false;     // from the upgrade tree's description
    Value value;

    PropertyChange() = default;
    explicit PropertyChange(std::string_view line);

    Value getChangedValue(const Value& oldValue) const;
    void apply(std::string_view prefix = "") const; // into the store, on the host
    PropertyChange duplicate(std::string_view generalPrefix = "", std::string_view instancePrefix = "") const;
    PropertyChange instanced(std::string_view instanceId) const;

    // For saves and packets: the source line alone would lose the owner and what repeats have changed.
    Dict toDict() const;
    static PropertyChange fromDict(const Dict& dict);
};

// A condition on a property, the goal of some assignments: "map.tilesdestroyed>=100".
struct PropertyCheck {
    std::string property_key;
    Value expected_value;
    bool (*comparison)(const Value&, const Value&) = nullptr;

    PropertyCheck() = default;
    explicit PropertyCheck(std::string_view line);
    bool fulfilled(std::string_view prefix = "") const; // by the store as it stands
};

// A stored text as a value; a plain word, "null" too, stays the text it is.
Value str_to_var(std::string_view text);
