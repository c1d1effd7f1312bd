// Tells whether a player knows a key, so that its hint can go. A player knows it after two uses, and has
// forgotten it after a minute in which the key would have been useful but wasn't used.
#pragma once

class KeyHabit {
public:
    bool isKnown() const { return uses >= USES_TO_KNOW; }
    void follow(bool possible, bool used, double dt) {
        if (used)
            ++uses, missed = 0;
        else if (possible && (missed += dt) > FORGOTTEN_AFTER_SECONDS)
            uses = 0, missed = 0;
    }

private:
    static constexpr int USES_TO_KNOW = 2;
    static constexpr double FORGOTTEN_AFTER_SECONDS = 60;
    int uses = 0;
    double missed = 0; // seconds in which the key could have been used, since its last use
};
