// Hints for new players with the third Tarrow, the jumper.
#pragma once
#include "content/tutorials/VideoTutorial.h"

class Tarrow3;

class Tarrow3Tutorial : public VideoTutorial {
    NODE(Tarrow3Tutorial, VideoTutorial)
public:
    void onReady() override;
};

class Tarrow3Hint : public Tutorial {
    NODE(Tarrow3Hint, Tutorial)
public:
    std::string lesson; // key of the hint's text
    void onReady() override { splitTutorialText(lesson, "LabelDesc1", "LabelDesc2"); }

protected:
    Tarrow3* jumper() const;
    // True if the jumper is this many pixels below its Kolv, or this many to the side.
    bool isOut(double deeperThan, double fartherThan) const;
};

class Tarrow3CarryTutorial : public Tarrow3Hint {
    NODE(Tarrow3CarryTutorial, Tarrow3Hint)
public:
    bool processTrigger(double dt) override;
    void processConfirm(double dt) override;

private:
    size_t carriedBefore = 0;
};

class Tarrow3MiningTutorial : public Tarrow3Hint {
    NODE(Tarrow3MiningTutorial, Tarrow3Hint)
public:
    bool processTrigger(double dt) override;
    void processConfirm(double dt) override;
};

class Tarrow3JumpTutorial : public Tarrow3Hint {
    NODE(Tarrow3JumpTutorial, Tarrow3Hint)
public:
    bool processTrigger(double dt) override;
    void processConfirm(double dt) override;

private:
    int64_t ironBefore = 999; // more than any stock, so that the first check sees no gain
};

class Tarrow3GadgetPickupTutorial : public Tarrow3Hint {
    NODE(Tarrow3GadgetPickupTutorial, Tarrow3Hint)
public:
    bool processTrigger(double dt) override;
    void processConfirm(double dt) override;
};

class Tarrow3RopeTutorial : public Tarrow3Hint {
    NODE(Tarrow3RopeTutorial, Tarrow3Hint)
public:
    bool processTrigger(double dt) override;
    void processConfirm(double dt) override;
};

class Tarrow3ShurikenTutorial : public Tarrow3Hint {
    NODE(Tarrow3ShurikenTutorial, Tarrow3Hint)
public:
    bool processTrigger(double dt) override;
    void processConfirm(double dt) override;

private:
    bool isUnlocked() const;
};
