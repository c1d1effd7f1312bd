// An achievement for fifteen cells that a probe has marked between two waves.
#include "content/gadgets/probe/Probe.h"
#include "content/gadgets/probe/ProbeMarker.h"
#include "systems/achievements/AchievementWatcher.h"
#include <set>

class ProbeWatcher : public AchievementWatcher {
    NODE(ProbeWatcher, AchievementWatcher)
public:
    void onEnter() override { Data->listen(this, teamId() + ".monsters.cycle"); }
    // The wave cycle is the one key listened to here, so a call means that the count starts again.
    void propertyChanged(const std::string&, const Value&, const Value&) override { found.clear(); }
    void frame(double) override {
        // The set counts a cell once although its marker is seen in many frames, and keeps the
        // cell after the marker has gone.
        for (ProbeMarker* marker : ProbeMarker::allOf(teamId())) found.insert(marker->tileCoord);
        if (found.size() >= 15) trigger();
    }

private:
    const std::string& teamId() const { return as<Probe>(parent())->teamId; }
    std::set<Vec2i> found;
};
REGISTER(ProbeWatcher, c) {}
