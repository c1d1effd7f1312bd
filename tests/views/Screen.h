// The views of a run, without the run itself: a world with a Kolv, and a view for each player of this
// machine.
//   Screen screen(2);                       // player1 with the keyboard, player2 with the first pad
//   screen.tarrow(2)->setPosition({0, 900});
#pragma once
#include "content/hud/Hud.h"
#include "content/kolv/Kolv.h"
#include "content/tarrow/Tarrow.h"
#include "content/view/PlayerCanvas.h"
#include "content/view/TarrowCamera.h"
#include "content/view/ViewportContainer.h"
#include "content/view/Viewports.h"
#include "content/view/Vignette.h"
#include "content/view/WorldViewport.h"
#include "content/worlds/ParallaxBG.h"
#include "engine/scene/Scene.h"
#include "game/GameWorld.h"
#include "game/Level.h"
#include "game/Services.h"
#include "game/Tarrows.h"
#include "systems/data/Data.h"
#include "systems/input/InputSystem.h"
#include "systems/network/Network.h"
#include "systems/options/Options.h"
#include "tests/Game.h"

// Builds everything in the current program.
struct Scenery {
    Viewports* views = nullptr;
    Node2D* world = nullptr;

    // Needs the services to exist already. The order of use is build(), then join() for each
    // player, then start().
    void build() {
        // Only a program that acts as the server writes these starting values; any other one just
        // builds the nodes.
        if (Network->isServer()) {
            Data->apply("map.depthpixels", 1500);
            Data->apply("monsters.waveinterval", 120), Data->apply("team1.monsters.additionalcycletime", 0);
            Data->apply("team1.kolv.maxhealth", 1500), Data->apply("team1.kolv.health", 1100);
            for (auto ore : {"iron", "water", "sand"}) Data->apply("team1.inventory." + std::string(ore), 7);
            Data->apply("team1.wavemeter.showbar", true), Data->apply("team1.wavemeter.showcounter", true);
            Data->apply("team1.monsters.cycle", 3), Data->apply("team1.monsters.wavecooldown", 60);
            Data->apply("team1.monsters.wavepresent", false);
        }
        tree().root()->add(views = makeScene<Viewports>("content/view/Viewports"));
        Level->viewports = views;
        world = make<Node2D>();
        auto pattern = makeScene<ParallaxBG>("content/worlds/ParallaxBackground");
        // The pattern is set up as a prototype before it goes into the world; the views get to it
        // through the world stored in Level.
        pattern->useOnlyAsContructionPrototype();
        world->add(pattern);
        views->addElement(world);
        Level->worldsByTeamId["team1"] = world;
        auto kolv = make<Kolv>();
        kolv->setPosition({0, -14});
        views->addElement(kolv);
        Level->kolvsByTeamId["team1"] = kolv;
    }
    // Players count from 1 and devices from 0 in Screen, so player 2 plays with device 1. The ids
    // are filled in before the Tarrow is added and registered, since the lookups by player go by
    // them.
    Tarrow* join(int player, int device) {
        auto made = make<Tarrow>();
        made->playerId = "player" + std::to_string(player), made->teamId = "team1";
        made->deviceId = device, made->peerId = Network->peerId();
        views->addElement(made);
        Tarrows->registerTarrow(made);
        return made;
    }
    void leave(Tarrow* tarrow) {
        // Taken off the register first, so that no lookup can find a Tarrow that is being freed.
        Tarrows->unregisterTarrow(tarrow);
        tarrow->free();
    }
    // Call this after the last join(): it prepares a canvas just for the Tarrows that are local at
    // this moment. The HUD elements come last, when the canvases have been initialised.
    void start() {
        views->init();
        for (Tarrow* tarrow : Tarrows->local.getAll()) view(tarrow)->getPlayerUICanvas()->init(tarrow);
        Level->addHudElement("content/hud/HealthMeter", "team1");
        Level->addHudElement("content/hud/Inventory", "team1");
    }
    ViewportContainer* view(const Tarrow* tarrow) const { return views->getViewportContainer(tarrow); }
    Hud* hud(const Tarrow* tarrow) const { return view(tarrow)->getPlayerUICanvas()->getHud(); }
    // Gives the first element of type T in this player's HUD, or nullptr if there is none, so a
    // test has to check the result before using it.
    template <class T> T* element(const Tarrow* tarrow) const {
        for (auto each : hud(tarrow)->elements())
            if (T* found = as<T>(each)) return found;
        return nullptr;
    }
};

// Game stands first among the bases, so it is constructed before Scenery and destroyed after it.
struct Screen : Game, Scenery {
    explicit Screen(int players = 1) {
        // Must come first, since the lines below already reach for Network and InputSystem.
        makeServices(*this);
        Network->multiplayerMode = players > 1 ? OFFLINE_SPLITSCREEN : OFFLINE_SINGLEPLAYER;
        InputSystem->doInputLogging = false;
        build();
        for (int i = 0; i < players; ++i) join(i + 1, i);
        start();
        steps(2);
    }
    Tarrow* tarrow(int player) const { return Tarrows->getTarrow("player" + std::to_string(player)); }
    using Scenery::element, Scenery::view;
    // Finds the Tarrow by its number and passes it to the overload in Scenery. Without the using
    // declaration above, the functions here would hide those of the same name.
    ViewportContainer* view(int player) const { return view(tarrow(player)); }
    template <class T> T* element(int player = 1) const { return element<T>(tarrow(player)); }
};
