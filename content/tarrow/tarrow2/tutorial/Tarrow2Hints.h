// Hints for new players with the second Tarrow, which shoots spheres.
#pragma once
#include "content/tutorials/VideoTutorial.h"

class Tarrow2;

class Tarrow2Tutorial : public VideoTutorial {
    NODE(Tarrow2Tutorial, VideoTutorial)
public:
    void onReady() override;
};

// Base of the hints below: it fills two labels from one text and holds the conditions that they
// share. A subclass supplies the test that triggers the hint and the test that confirms it.
class Tarrow2Hint : public Tutorial {
    NODE(Tarrow2Hint, Tutorial)
public:
    std::string lesson; // key of the hint's text
    void onReady() override { splitTutorialText(lesson, "LabelDesc1", "LabelDesc2"); }

protected:
    // Null if tarrow is empty or of another kind, so callers test it before use.
    Tarrow2* shooter() const;
    bool hasOreInReach() const; // true if there is enough for a bundle
    bool hasSphereInFlight() const;
};

class Tarrow2BundleTutorial : public Tarrow2Hint {
    NODE(Tarrow2BundleTutorial, Tarrow2Hint)
public:
    bool processTrigger(double) override { return hasOreInReach(); }
    void processConfirm(double dt) override;
};

// Needs the .tarrow2.bundleguide entry as well as the ore, and is confirmed only by a led bundle
// of the player's own.
class Tarrow2GuidanceTutorial : public Tarrow2Hint {
    NODE(Tarrow2GuidanceTutorial, Tarrow2Hint)
public:
    bool processTrigger(double dt) override;
    void processConfirm(double dt) override;
};

class Tarrow2ReflectTutorial : public Tarrow2Hint {
    NODE(Tarrow2ReflectTutorial, Tarrow2Hint)
public:
    bool processTrigger(double) override { return hasSphereInFlight(); }
    void processConfirm(double dt) override;
};

class Tarrow2SplitTutorial : public Tarrow2Hint {
    NODE(Tarrow2SplitTutorial, Tarrow2Hint)
public:
    bool processTrigger(double) override { return hasSphereInFlight(); }
    void processConfirm(double dt) override;
};

// Confirmed once the shooter's ballExplodeArea has counted at least one exploded ball.
class Tarrow2ExplodeTutorial : public Tarrow2Hint {
    NODE(Tarrow2ExplodeTutorial, Tarrow2Hint)
public:
    bool processTrigger(double) override { return hasSphereInFlight(); }
    void processConfirm(double dt) override;
};
