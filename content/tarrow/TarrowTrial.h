// A piece of mine with Tarrows in it, without a run around it: for whoever works on their looks and their
// feel.
//   ./look content/tarrow/tarrow1/Tarrow1Trial --at 2.5
#pragma once
#include "game/RunStage.h"

class Map;

class TarrowTrial : public RunStage {
    NODE(TarrowTrial, RunStage)
public:
    // ---- settings of the scene ----
    std::string tarrowId = "tarrow1";
    // A letter a cell: '.' is open, 'T' as well and the first player's place, 0 to 5 is rock by its hardness,
    // i, w and s are ore. What lies around can't be broken.
    std::vector<std::string> mine;
    std::vector<Vec2i> lamps;       // cells
    std::vector<std::string> cargo; // types of drops that lie around the Tarrow from the start
    List flight;                    // [seconds, x, y]: from then on it steers that way
    Dict values;                    // of the first player, as upgrades would raise them
    bool towsAll = false;

    // Of that player, on every peer; the host gives it its values.
    Tarrow* join(const std::string& playerId, int peerId, Vec2 place);
    Vec2 firstPlace() const; // the place of the first player
    Map* map = nullptr;

    void addTarrow(Tarrow* tarrow) override;
    void onReady() override;
    void physicsStep(double dt) override;

protected:
    virtual Tarrow* makeTarrow(const std::string& playerId);
    virtual void steer(Tarrow& tarrow, const List& leg);
    void fly(Tarrow& tarrow, double time); // as the flight has it then
    Weak<Tarrow> pilot;
    double time = 0;

private:
    void digMine();
    Vec2i startCell;
};
