// The piece of world in which a palette is judged: a land, a Kolv on it, a slice of mine below, and who lives
// there. It takes in what upgrades bring, as a level does.
#pragma once
#include "content/tarrow/TarrowTrial.h"

class Kolv;

class PaletteStage : public TarrowTrial {
    NODE(PaletteStage, TarrowTrial)
public:
    void addWorld(const std::string& id);
    void addKolvOf(const std::string& id);  // with its weapon at work
    void addTarrows(const std::string& id); // three of them
    void addDriller();

    void addKolv(Kolv* kolv, const std::string& teamId) override;
    void onReady() override;

private:
    void decorate();
};
