// The waiting room: everybody sees who is here, and the host starts the run with one press. Playing alone,
// there is nobody to wait for. On a split screen each further device brings in its player by a press, and the
// first player sets off.
#pragma once
#include "game/stage/Stage.h"
#include "systems/network/Joining.h"

struct InputEvent;
struct Loadout;

class WaitingRoomStage : public Stage, public HostingStage {
    NODE(WaitingRoomStage, Stage)
public:
    Kind kind() const override { return Kind::Loadout; }
    void build(const StageData& data) override;
    void beforeStart() override;
    void start() override;
    void frame(double dt) override;

    List startForClients() const; // what the same stage is started with on a client
    void invite(const Client& client) override;
    void sendStageSpawnPackets(int peerId) override;

private:
    void setStageSpawnData(Bytes tarrows);
    void showMembers();
    void showHints();
    void onInput(const InputEvent& event);
    void deviceUsed(int device, bool accepts);
    void deviceGone(int device);
    void leave();
    void startRun();
    std::shared_ptr<Loadout> loadoutOfMembers() const;

    std::string shown; // whom the list on the screen names
};
