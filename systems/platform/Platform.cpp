#include "systems/platform/Platform.h"
#include "game/GameWorld.h"
#include "systems/build-customization/BuildCustomization.h"
#include "systems/logger/Logger.h"
#include "systems/platform/CloudServices.h"
#include "systems/platform/PlatformFacadeDummy.h"
#include "systems/platform/StoreFacade.h"
#include "systems/platform/TrialStore.h"

REGISTER(PlatformFacade, c) {}
REGISTER(PlatformService, c) {}

void PlatformService::onBuilt() {
    setFacade(make<PlatformFacadeDummy>());
    setFraming(false);
}
void PlatformService::setFacade(PlatformFacade* next) {
    if (facade) facade->free();
    facade = add(next);
}

// This build only supports the trial store. The player's settings aren't loaded yet, so online services may
// only start here if the player needn't be asked.
void PlatformService::init(bool) {
    if (auto store = TrialStore::ofCommandLine()) {
        auto onStore = make<StoreFacade>();
        onStore->API = std::move(store);
        setFacade(onStore);
    }
    facade->setName(facade->classInfo().name);
    Logger->info("Initializing Platform: " + facade->name());
    facade->init();
    if (BuildCustomization->has_feature("disable_allow_online_option")) login_to_cloud();
    CloudServices->login_failed.connect(this, [this](std::string message) {
        Logger->warn("Login failed: " + message);
        time_waiting_cloud_login = 0;
    });
    setFraming(true);
}

void PlatformService::frame(double dt) {
    if (!GameWorld->is_allowOnlineMultiplayer() || !is_network_available()) return;
    if (CloudServices->is_initialized() || CloudServices->is_initializing()) return;
    time_waiting_cloud_login += dt;
    if (time_waiting_cloud_login <= duration_between_cloud_login) return;
    time_waiting_cloud_login = 0;
    login_to_cloud();
}
