/*
 * Gathers content folders by the want methods, then loads their scenes over many frames in fetch
 * and deletes itself. Everything has to be wanted before fetch starts, as adding to folders while
 * its loop is suspended could invalidate the loop.
 */
#include "stages/level/Supplies.h"
#include "engine/scene/Scene.h"
#include "game/Level.h"
#include "game/loadout/Loadout.h"
#include "systems/Utils.h"
#include "systems/data/Data.h"

REGISTER(Supplies, c) {}

void Supplies::want(const std::string& kind, const std::string& id) {
    // "gadgets" and "shield" give "content/gadgets/shield". An id that isn't plain is dropped
    // without a word.
    if (Utils::isPlainId(id)) folders.push_back("content/" + kind + "/" + id);
}
void Supplies::wantKolv(const std::string& id) {
    want("kolv", id);
    // A Kolv without a record still gets its own folder, but no weapon.
    if (auto record = Data->find(Data->gadgets, id)) want("weapons", record->more.get("primaryweapon", ""));
}
void Supplies::wantLevel() {
    folders.push_back("content/map/chamber");
    want("worlds", Level->loadout->worldId);
    for (auto& kolv : Level->loadout->kolvs) {
        wantKolv(kolv->kolvId);
        want("gadgets", kolv->primaryGadgetId);
    }
    for (auto& tarrow : Level->loadout->tarrowTemplates) want("tarrow", tarrow->tarrowId);
}

Task Supplies::fetch() {
    for (auto& folder : folders)
        for (auto& scene : scenesIn(folder)) {
            co_await nextFrame();
            // Made only to get it loaded, so the instance is freed at once.
            if (Node* first = makeScene(scene)) first->free(); // the pictures of the scene stay in memory
        }
    free();
}
