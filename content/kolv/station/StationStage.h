// The stage in which a Kolv stands shows whoever sits down what there is to do: `Level->stage` has this ability.
#pragma once

class KolvStation;
class Tarrow;

struct StationStage {
    virtual ~StationStage() = default;
    virtual void startStationInput(Tarrow* tarrow, KolvStation* station) = 0; // on the seated player's peer
    virtual void startBattleInput(Tarrow* tarrow, KolvStation* station, bool exitStationOnStop = false) = 0;
    virtual void startUpgradesInput(Tarrow* tarrow) = 0;
};

// The popups of both inputs.
struct StationMenu {
    virtual ~StationMenu() = default;
    virtual void moveIn(bool delay = false) = 0; // a menu that is in stays
    virtual void moveOut(bool freeOnMovedOut = false) = 0;
};
struct BattleHints {
    virtual ~BattleHints() = default;
    virtual void moveIn(bool delay = false) = 0;
    virtual void moveOut(int direction) = 0; // -1: to the left; then it ends
};
