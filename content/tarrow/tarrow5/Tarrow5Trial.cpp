// A trial of the runner. Players can't choose the runner, which has no upgrade, so the trial creates it.
#include "content/tarrow/Tarrow.h"
#include "content/tarrow/TarrowTrial.h"
#include "engine/scene/Scene.h"
#include "systems/data/Data.h"

class Tarrow5Trial : public TarrowTrial {
    NODE(Tarrow5Trial, TarrowTrial)
protected:
    Tarrow* makeTarrow(const std::string& playerId) override {
        Data->apply(playerId + ".tarrow5.maxspeed", Data->real("tarrow5.maxspeed"));
        return add(makeScene<Tarrow>("content/tarrow/tarrow5/Tarrow5"));
    }
};
REGISTER(Tarrow5Trial, c) {}
