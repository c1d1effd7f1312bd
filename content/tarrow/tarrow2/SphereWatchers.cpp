// Achievements for spheres and bundles.
#include "content/tarrow/tarrow2/Bundle.h"
#include "content/tarrow/tarrow2/Pinball.h"
#include "content/tarrow/tarrow2/Tarrow2.h"
#include "game/SaveGame.h"
#include "systems/achievements/AchievementWatcher.h"

// Triggers when the Tarrow's count of loaded spheres changes to 6, whether from 5 or from 7, by
// comparing it with the count of the frame before.
class AmmoWatcher : public AchievementWatcher {
    NODE(AmmoWatcher, AchievementWatcher)
public:
    // Starting from the present count keeps a Tarrow that already has 6 spheres from triggering in
    // the watcher's first frame.
    void onEnter() override { last = as<Tarrow2>(parent())->remainingSpheres; }
    void frame(double) override { // spheres that come from a save don't count
        int now = as<Tarrow2>(parent())->remainingSpheres;
        // std::exchange updates last even while a save loads, so the restored count isn't taken
        // for a change afterwards.
        if (std::exchange(last, now) != now && now == 6 && !SaveGame->currentLoadingSavegame) trigger();
    }

private:
    int last = 0;
};
REGISTER(AmmoWatcher, c) {}

class BigBundleWatcher : public AchievementWatcher {
    NODE(BigBundleWatcher, AchievementWatcher)
public:
    void frame(double) override {
        if (as<Bundle>(parent())->members().size() >= 25) trigger();
    }
};
REGISTER(BigBundleWatcher, c) {}

class ReflectionsWatcher : public AchievementWatcher {
    NODE(ReflectionsWatcher, AchievementWatcher)
public:
    void frame(double) override {
        if (as<Pinball>(parent())->consecutiveReflections >= 40) trigger();
    }
};
REGISTER(ReflectionsWatcher, c) {}

// The achievement for a sphere that flies for a long time. Bouncing between discs doesn't count.
class SphereDurationWatcher : public AchievementWatcher {
    NODE(SphereDurationWatcher, AchievementWatcher)
public:
    void frame(double) override {
        auto sphere = as<Pinball>(parent());
        // Both values are read in the same frame, so a row of reflections only holds the trigger
        // back until its count is 0 again.
        if (sphere->timeAlive >= 23 && sphere->consecutiveReflections == 0) trigger();
    }
};
REGISTER(SphereDurationWatcher, c) {}
