// A plain stage in place of the hall, without mine, Kolv or Tarrows, for tests that are about something else.
#include "engine/input/Input.h"
#include "game/GameWorld.h"
#include "game/Level.h"
#include "game/loadout/Loadout.h"
#include "game/stage/Stage.h"
#include "systems/network/Joining.h"
#include "systems/network/Lobby.h"
#include "tests/Session.h"

namespace {
// The host builds this stage first and invites its clients into it; invite() sends the data from
// which build() on the client fills loadout and unlocks. Each machine reports LOADOUT_STAGE_SPAWN
// and then, through takePart, LOADOUT_STAGE_SYNC.
class Meeting : public Stage, public HostingStage {
    NODE(Meeting, Stage)
public:
    Kind kind() const override { return Kind::Loadout; }
    void build(const StageData& data) override {
        GameWorld->prepareCleanData();
        if (Network->isClient()) {
            // Values 0 and 1 are the loadout and the unlocks in the order in which invite() packs
            // them; change both places together.
            Level->loadout = Loadout::fromBytes(data.value(0).bytes());
            GameWorld->unlocks->deserialize(data.value(1).dict());
        } else
            for (auto& client : Network->clients) invite(*client);
        if (Lobby->localMemberCount() == 0) Lobby->simpleAdd(-1);
    }
    void beforeStart() override {
        Network->updateLocalConnectionState(LOADOUT_STAGE_SPAWN);
        // The host moves on at once. A client stays in the spawn state until the host calls its
        // takePart from sendStageSpawnPackets.
        if (Network->isServer()) takePart();
    }
    void start() override {
        input().unhandled.connect(this, [this](InputEvent& event) {
            bool isPress = event.pressed && input().belongs(event, "ui_accept");
            // A press on a client does nothing, and neither does a second press while the stage is
            // ending.
            if (isPress && Network->isServer() && !stageEnding) setOff(true);
        });
    }
    void invite(const Client& client) override {
        client.startStage("stages/loadout/multiplayerloadout",
                          {Level->loadout->toBytes(), GameWorld->unlocks->serialize()});
    }
    void sendStageSpawnPackets(int peerId) override { remote(this, &Meeting::takePart).to(peerId); }

private:
    void takePart() { Network->updateLocalConnectionState(LOADOUT_STAGE_SYNC); }
};
REGISTER(Meeting, c) { c.remote("takePart", &Meeting::takePart, FromHost); }
} // namespace

Files withMeeting() {
    // Made once per process: projectWith deletes and refills the same folder on each call, which
    // would pull the files away from programs that still use them.
    static const Files files = projectWith("meeting", {MEETING});
    return files;
}
