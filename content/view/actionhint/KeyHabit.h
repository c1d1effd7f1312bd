// How well a player knows a key: who has used it twice needn't be told, until a minute of chances has gone
// by.
#pragma once

class KeyHabit {
public:
    bool isKnown() const { return uses >= ENOUGH; }
    void follow(bool possible, bool used, double dt) {
        if (used)
            ++uses, missed = 0;
        else if (possible && (missed += dt) > FORGOTTEN_AFTER)
            uses = 0, missed = 0;
    }

private:
    static constexpr int ENOUGH = 2;
    static constexpr double FORGOTTEN_AFTER = 60; // seconds
    int uses = 0;
    double missed = 0; // seconds in which it could have been used
};
