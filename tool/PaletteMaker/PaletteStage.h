// A piece of the world that shows the palette: a land, a Kolv, a slice of mine, Tarrows and a monster. Like a
// level, it takes in the scenes that upgrades add.
#pragma once
#include "content/tarrow/TarrowTrial.h"

class Kolv;

class PaletteStage : public TarrowTrial {
    NODE(PaletteStage, TarrowTrial)
public:
    void addWorld(const std::string& id);
    void addKolvOf(const std::string& id);  // adds a Kolv whose weapon is in use
    void addTarrows(const std::string& id); // adds three Tarrows of this kind
    void addDriller();

    void addKolv(Kolv* kolv, const std::string& teamId) override;
    void onReady() override;

private:
    void decorate();
};
