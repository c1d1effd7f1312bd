/*
 * Brings up the popup for a finished run straight away: it starts the services, writes a handful
 * of run values for team1 by hand, then builds, styles and opens the popup. The values are written
 * before the popup is made, so whatever it reads from Data is already there.
 */
#include "sandbox/leaderboard/ScoreUploadSandbox.h"
#include "content/gamemode/shared/RunFinishedPopup.h"
#include "engine/scene/Scene.h"
#include "game/GameWorld.h"
#include "systems/data/Data.h"
#include "systems/options/Options.h"
#include "systems/platform/Platform.h"
#include "systems/style/Style.h"
#include "systems/telemetry/Backend.h"

REGISTER(ScoreUploadSandbox, c) {}

void ScoreUploadSandbox::onReady() {
    Platform->init(false);
    GameWorld->version = "v1.1";
    GameWorld->init();
    Backend->init();
    Options->init();
    // The prefix and the key are simply joined: the first entry sets team1.prestige.baseperwave to
    // 10.
    for (auto [key, value] : {std::pair("prestige.baseperwave", 10),
                              {"prestige.multiplier", 1},
                              {"monsters.cycle", 1},
                              {"prestige.score", 1},
                              {"prestige.sentcobalt", 1},
                              {"inventory.totalsand", 1}})
        Data->apply("team1.", key, value);
    auto popup = add(makeScene<RunFinishedPopup>("content/gamemode/prestige/RunFinishedPopup"));
    popup->setName("RunFinishedPopup");
    Style->init(this);
    popup->init();
    after(0.1, [popup] { popup->moveIn(); }); // the popup must be laid out before it slides in
}
