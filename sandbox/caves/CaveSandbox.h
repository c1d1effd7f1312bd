// A mine with one cave of each kind, to fly from one to the next.
#pragma once
#include "stages/level/PlayedStage.h"

class Map;
class MapData;

class CaveSandbox : public PlayedStage {
    NODE(CaveSandbox, PlayedStage)
public:
    void build(const StageData& data) override;
    void beforeEnd() override;
    void addTarrow(Tarrow* tarrow) override;
    void addKolv(Kolv* kolv, const std::string& teamId) override;
    void openOver(Node* popup, const Tarrow* tarrow) override;
    void openOverAll(Node* popup) override;
    void pause(bool byPlayer) override;
    void unpause(bool byPlayer) override;
    using RunStage::pause, RunStage::unpause;
    void toggleCheats() override;

private:
    void placeCaves();
    static MapData drawnMine();
    Map* map = nullptr;
};
