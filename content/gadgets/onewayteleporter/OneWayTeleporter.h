// A teleporter on a Tarrow. Its wearer leaves an eye in the mine and returns to it once, from any place; then
// it has to recharge. The host decides when each of these happens, and all peers show it.
#pragma once
#include "content/shared/SpecialAction.h"
#include "content/tarrow/Disabler.h"
#include "engine/scene/Node2D.h"

class Call;
class TeleporterEye;

class OneWayTeleporter : public Node2D, public SpecialAction, public Disabler {
    NODE(OneWayTeleporter, Node2D)
public:
    // The property with the cooldown of a teleporter that was found in a cave. `restOf` returns the cooldown
    // of a player's teleporter in seconds, whether it came from a cave or from an upgrade.
    static constexpr std::string_view OWN_REST = ".caveteleporter.cooldown";
    static double restOf(const std::string& playerId, const std::string& teamId);

    bool teleporting = false;
    // The eye that the wearer has left in the mine, or nullptr. It is found by `playerId`, which stays the
    // same if another peer takes over the Tarrow.
    TeleporterEye* eye() const;

    bool executeSpecial2(Tarrow* tarrow) override;
    void tarrowWantsToAbort(Tarrow* tarrow) override;
    void onReady() override;
    void frame(double dt) override;
    void physicsStep(double dt) override;

private:
    Tarrow* wearer() const;
    bool isSendersOwn() const;
    void soundPress(); // for peers that hear of the press from the host
    bool isReady() const;
    void forAll(const Call& call) const;
    void placeEye(Vec2 place);
    void setPresent(bool isPresent);
    void askForEye();
    void serverExecuteSpecial2();
    void serverAbort();
    void createTeleporterEye(Vec2 place);
    void executeSpecial2Teleport();
    void remoteCompleteTeleport(bool abort);
    void playErrorSound();

    double timeLeft = 0; // seconds until the arrival; counted on the host
};
