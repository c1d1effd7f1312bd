// A short text in one player's view about an event for the whole team.
#pragma once
#include "engine/ui/Label.h"

class EventLabel : public Label {
    NODE(EventLabel, Label)
public:
    // Shows a text, or the translation if `text` is the key of one. It fades after a few seconds, or stays
    // until `end` is called.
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
