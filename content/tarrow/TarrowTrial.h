// A piece of mine with Tarrows, without a run. Developers can try the looks and the controls of Tarrows in
// it.
//   ./look content/tarrow/tarrow1/Tarrow1Trial --at 2.5
#pragma once
#include "game/RunStage.h"

class Map;

class TarrowTrial : public RunStage {
    NODE(TarrowTrial, RunStage)
public:
    // ---- settings of the scene ----
    std::string tarrowId = "tarrow1";
    // One letter for each cell: '.' is open, 'T' is open and the first player's place, 0 to 4 is rock with
    // that hardness, 5 can't be broken, i, w and s are ores. Unbreakable rock also surrounds the mine.
    std::vector<std::string> mine;
    std::vector<Vec2i> lamps;       // cells with a lamp
    std::vector<std::string> cargo; // types of drops around the Tarrow at the start
    List flight;                    // [seconds, x, y]: from this time on, the Tarrow steers in this direction
    Dict values;                    // properties of the first player, as if upgrades had been bought
    bool towsAll = false;

    // Creates a player's Tarrow on this peer. The host also sets its properties.
    Tarrow* join(const std::string& playerId, int peerId, Vec2 place);
    Vec2 firstPlace() const; // where the mine has a 'T'
    Map* map = nullptr;

    void addTarrow(Tarrow* tarrow) override;
    void onReady() override;
    void physicsStep(double dt) override;

protected:
    virtual Tarrow* makeTarrow(const std::string& playerId);
    virtual void steer(Tarrow& tarrow, const List& leg);
    void fly(Tarrow& tarrow, double time); // steers as `flight` says for this time
    Weak<Tarrow> pilot;
    double time = 0;

private:
    void digMine();
    Vec2i startCell;
};
