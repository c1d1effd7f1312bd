#include "stages/level/Supplies.h"
#include "engine/scene/Scene.h"
#include "game/Level.h"
#include "game/loadout/Loadout.h"
#include "systems/Utils.h"
#include "systems/data/Data.h"

REGISTER(Supplies, c) {}

Task Supplies::fetch() {
    std::vector<std::string> folders{"content/map/chamber"};
    auto want = [&](const std::string& kind, const std::string& id) {
        if (Utils::is_plain_id(id)) folders.push_back("content/" + kind + "/" + id);
    };
    want("worlds", Level->loadout->worldId);
    for (auto& kolv : Level->loadout->kolvs) {
        want("kolv", kolv->kolvId);
        want("gadgets", kolv->primaryGadgetId);
        if (auto record = Data->find(Data->gadgets, kolv->kolvId))
            want("weapons", record->more.get("primaryweapon", ""));
    }
    for (auto& tarrow : Level->loadout->tarrowTemplates) want("tarrow", tarrow->tarrowId);

    for (auto& folder : folders)
        for (auto& scene : scenesIn(folder)) {
            co_await nextFrame();
            if (Node* first = makeScene(scene)) first->free(); // its pictures stay at hand
        }
    free();
}
