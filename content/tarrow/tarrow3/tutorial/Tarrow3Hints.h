// What a newcomer with the climber has to know, a hint each.
#pragma once
#include "content/tutorials/VideoTutorial.h"

class Tarrow3;

class Tarrow3Tutorial : public VideoTutorial, public GamepadListener {
    NODE(Tarrow3Tutorial, VideoTutorial)
public:
    void onReady() override;
    void onInputMethodChanged() override; // of the mouse it tells only those who aim with it
};

class Tarrow3Hint : public Tutorial {
    NODE(Tarrow3Hint, Tutorial)
public:
    std::string lesson; // its text
    void onReady() override { splitTutorialText(lesson, "LabelDesc1", "LabelDesc2"); }

protected:
    Tarrow3* climber() const;
    bool isOut(double deeperThan, double fartherThan) const; // in the mine, or beside the Kolv
};

class Tarrow3CarryTutorial : public Tarrow3Hint {
    NODE(Tarrow3CarryTutorial, Tarrow3Hint)
public:
    bool process_trigger(double dt) override;
    void process_confirm(double dt) override;

private:
    size_t carriedBefore = 0;
};

class Tarrow3MiningTutorial : public Tarrow3Hint {
    NODE(Tarrow3MiningTutorial, Tarrow3Hint)
public:
    bool process_trigger(double dt) override;
    void process_confirm(double dt) override;
};

class Tarrow3JumpTutorial : public Tarrow3Hint {
    NODE(Tarrow3JumpTutorial, Tarrow3Hint)
public:
    bool process_trigger(double dt) override;
    void process_confirm(double dt) override;

private:
    int64_t ironBefore = 999; // more than anybody has: the first look sees no gain
};

class Tarrow3GadgetPickupTutorial : public Tarrow3Hint {
    NODE(Tarrow3GadgetPickupTutorial, Tarrow3Hint)
public:
    bool process_trigger(double dt) override;
    void process_confirm(double dt) override;
};

class Tarrow3RopeTutorial : public Tarrow3Hint {
    NODE(Tarrow3RopeTutorial, Tarrow3Hint)
public:
    bool process_trigger(double dt) override;
    void process_confirm(double dt) override;
};

class Tarrow3ShurikenTutorial : public Tarrow3Hint {
    NODE(Tarrow3ShurikenTutorial, Tarrow3Hint)
public:
    bool process_trigger(double dt) override;
    void process_confirm(double dt) override;

private:
    bool isUnlocked() const;
};
