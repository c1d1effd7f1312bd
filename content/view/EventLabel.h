// A short text that shakes into one player's view and fades: something has happened to the whole team.
#pragma once
#include "engine/ui/Label.h"

class EventLabel : public Label {
    NODE(EventLabel, Label)
public:
    void start(const std::string& text); // a text or its key

private:
    void shake(double amount);
    Weak<Tween> showing;
};
