// What the stage that runs has for a client on its way in, see Answers.cpp.
#pragma once
#include "game/mine/Placements.h"

struct Client;

struct HostingStage { // on the host
    virtual ~HostingStage() = default;
    virtual void invite(const Client&) {}  // it has just come: where it goes
    virtual void sendMap(const Client&) {} // as soon as there is one
    virtual void welcome(const Client&) {} // it has put the level up
    virtual void catchUp(const Client&) {} // it takes part: what it has missed meanwhile
};
struct JoiningStage { // on the client
    virtual ~JoiningStage() = default;
    virtual void remote_set_map_data(const Dict&) {}
    virtual void remote_set_landmark_data(std::vector<std::string>, Placements, Placements) {}
    virtual void remote_set_upgrade_data(const Dict&) {}
    virtual void remote_set_tile_state_data(const Bytes&) {}
    virtual void waitForPlayer(bool) {} // who is asked something: no time runs
};
