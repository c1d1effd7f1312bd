/*
 * Chooses the platform facade and keeps trying to log in to the online services. A dummy facade
 * stands in from onBuilt on, so there is one to use before init; init may replace it with the
 * trial store, then starts it. After that, frame retries the login at intervals while online play
 * is allowed.
 */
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
// Takes over `next` as a child and frees the facade before it, so don't keep pointers to the old
// one.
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
    if (BuildCustomization->hasFeature("disable_allow_online_option")) loginToCloud();
    CloudServices->loginFailed.connect(this, [this](std::string message) {
        Logger->warn("Login failed: " + message);
        // A failed login starts a full new wait.
        timeWaitingCloudLogin = 0;
    });
    setFraming(true);
}

void PlatformService::frame(double dt) {
    // Asked in each frame, so online play allowed later is noticed without a restart. Time spent
    // without network or permission doesn't count towards the wait.
    if (!GameWorld->isAllowOnlineMultiplayer() || !isNetworkAvailable()) return;
    if (CloudServices->isInitialized() || CloudServices->isInitializing()) return;
    timeWaitingCloudLogin += dt;
    if (timeWaitingCloudLogin <= durationBetweenCloudLogin) return;
    timeWaitingCloudLogin = 0;
    loginToCloud();
}
