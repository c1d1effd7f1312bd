/*
 * Creates the program's services, ties each to its global handle and then puts them all into the
 * tree. This takes two passes: provide makes a node and notes it in a list, and only after the
 * last one are the nodes added to the root, in the same order. Code that runs on entering the tree
 * can therefore use services further down the list, but a constructor can't count on them.
 */
#include "game/Services.h"
#include "engine/physics/Physics.h"
#include "engine/scene/Scene.h"
#include "game/GameWorld.h"
#include "game/Level.h"
#include "game/SaveGame.h"
#include "game/Tarrows.h"
#include "game/stage/StageManager.h"
#include "systems/Const.h"
#include "systems/achievements/Achievements.h"
#include "systems/audio/Audio.h"
#include "systems/build-customization/BuildCustomization.h"
#include "systems/data/Data.h"
#include "systems/input/InputSystem.h"
#include "systems/logger/Logger.h"
#include "systems/logger/Profiling.h"
#include "systems/network/Discovery.h"
#include "systems/network/Lobby.h"
#include "systems/network/Network.h"
#include "systems/network/OnlineLobbies.h"
#include "systems/network/PlayerNews.h"
#include "systems/options/Options.h"
#include "systems/platform/CloudServices.h"
#include "systems/platform/Platform.h"
#include "systems/recorder/Recorder.h"
#include "systems/style/Style.h"
#include "systems/telemetry/Backend.h"
#include "systems/telemetry/CrashReports.h"

void makeServices(Program& program) {
    program.enter();
    physics().layerNames = Const::LAYER_NAMES;
    std::vector<Node*> made;
    // A service with a scene beside its class is made from that scene.
    auto provide = [&]<class T>(Service<T>& service, std::string_view name, std::string_view scene = "") {
        // T follows from the handle, so the handle's type alone decides which class is made. An
        // empty scene path means that the class needs no scene.
        T* node = scene.empty() ? make<T>() : makeScene<T>(scene);
        node->setName(name);
        made.push_back(service.provide(node));
    };
    // Comes first so that the services made after it can already log while they are constructed.
    provide(Logger, "Logger");
    provide(GameWorld, "GameWorld");
    provide(BuildCustomization, "BuildCustomization");
    provide(SaveGame, "SaveGame");
    provide(Data, "Data");
    provide(CloudServices, "CloudServices");
    provide(Platform, "Platform");
    provide(Tarrows, "Tarrows");
    provide(Network, "Network");
    provide(Lobby, "Lobby");
    provide(PlayerNews, "PlayerNews");
    provide(Discovery, "Discovery");
    provide(OnlineLobbies, "OnlineLobbies", "systems/network/OnlineLobbies");
    provide(Level, "Level");
    provide(Options, "Options");
    provide(InputSystem, "InputSystem");
    provide(Audio, "Audio", "systems/audio/Audio");
    provide(Backend, "Backend", "systems/telemetry/Backend");
    provide(CrashReports, "CrashReports");
    provide(Achievements, "Achievements");
    provide(Recorder, "Recorder");
    provide(Profiling, "Profiling");
    provide(StageManager, "StageManager", "game/stage/StageManager");
    provide(Style, "Style");
    // Adding a node inside provide instead would let it enter the tree while later handles were
    // still unset.
    for (Node* node : made) program.root()->add(node);
}
