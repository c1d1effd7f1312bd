// A short text that shakes into one player's view: something has happened to the whole team.
#pragma once
#include "engine/ui/Label.h"

class EventLabel : public Label {
    NODE(EventLabel, Label)
public:
    // A text or its key. It fades after a few seconds, unless it stays until `end`.
    void start(const std::string& text, bool stays = false);
    void end();
    bool isStaying() const { return staying; }
    void draw(Canvas& canvas) const override;

protected:
    Sides padding() const override { return look("panel").padding(); }

private:
    void shake(double amount);
    Weak<Tween> showing;
    bool staying = false;
};
