// Its wearer leaves an eye in the mine and comes back to it once, from wherever that may be; then it has to
// rest. The host decides each step, and all peers see it.
#pragma once
#include "content/shared/SpecialAction.h"
#include "content/tarrow/Disabler.h"
#include "engine/scene/Node2D.h"

class Call;
class TeleporterEye;

class OneWayTeleporter : public Node2D, public SpecialAction, public Disabler {
    NODE(OneWayTeleporter, Node2D)
public:
    // Seconds that it rests: as its team has built it, or as the player's own has it, which came from a cave.
    static constexpr std::string_view OWN_REST = ".caveteleporter.cooldown";
    static double restOf(const std::string& playerId, const std::string& teamId);

    bool teleporting = false;
    TeleporterEye*
    eye() const; // found by the player, so an eye also serves after another player took over the Tarrow

    bool executeSpecial2(Tarrow* tarrow) override;
    void tarrowWantsToAbort(Tarrow* tarrow) override;
    void onReady() override;
    void frame(double dt) override;
    void physicsStep(double dt) override;

private:
    Tarrow* wearer() const;
    bool isSendersOwn() const;
    void soundPress(); // for all others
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

    double timeLeft = 0; // until it is there; on the host
};
