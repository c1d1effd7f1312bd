// A friend's game "with players of other systems", found through the store by somebody who
// never typed the lobby server's address.
#include "engine/ui/Button.h"
#include "systems/platform/Platform.h"
#include "systems/platform/StoreFacade.h"
#include "systems/platform/TrialStore.h"
#include "tests/Far.h"
#include "tests/io/temporary.h"

TEST_CASE("a friend's open game leads in, or says why not") {
    TemporaryFolder store;
    Far far(2);
    for (size_t i : {0, 1}) {
        far.at(i);
        auto facade = make<StoreFacade>();
        facade->API = std::make_unique<TrialStore>(store.path, i ? "Ben" : "Anna");
        Platform->setFacade(facade);
        facade->init();
    }
    far.at(1);
    OnlineLobbies->door = {}; // as after a first start
    far.host();
    far.toTitle(1);
    far.tap(1, {"ui_accept", "ui_down", "ui_down", "ui_down", "ui_accept"});
    far.seconds(2);
    far.at(1);
    auto entry = StageManager->currentStage->descendant<Button>("lobby_entry*");
    REQUIRE(entry);
    entry->press();
    far.seconds(10);
    far.at(1);
    bool isInHall = Network->clients.size() == 1 && StageManager->isInLoadout();
    CHECK((isInHall || far.message(1) == "network.error.offline"));
    for (size_t i : {0, 1}) far.at(i).takeErrors();
}
