// What the stages of the host and of the client do while the client joins, see Answers.cpp.
#pragma once
#include "game/mine/Placements.h"

struct Client;

struct HostingStage { // implemented by the host's stages
    virtual ~HostingStage() = default;
    virtual void invite(const Client&) {}  // the client is in the session: tell it which stage to load
    virtual void sendMap(const Client&) {} // the client waits for the mine: send it once it exists
    virtual void welcome(const Client&) {} // the client can build the level: send what has changed in it
    virtual void catchUp(const Client&) {} // the client takes part in the stage: send what it has missed
};
struct JoiningStage { // implemented by the stages of a joining client
    virtual ~JoiningStage() = default;
    virtual void remoteSetMapData(const Dict&) {}
    virtual void remoteSetLandmarkData(std::vector<std::string>, Placements, Placements) {}
    virtual void remoteSetUpgradeData(const Dict&) {}
    virtual void remoteSetTileStateData(const Bytes&) {}
    virtual void waitForPlayer(bool) {} // true: halts the time limit, as the player is asked something
};
