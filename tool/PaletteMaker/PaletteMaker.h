// Shows a palette on chosen worlds, Kolvs, Tarrows and gadgets. A change to the palette's picture is visible
// two frames later.
#pragma once
#include "engine/scene/Task.h"
#include "tool/shared/Tool.h"
#include <filesystem>

class Kolv;
class PaletteStage;

class PaletteMaker : public Tool {
    NODE(PaletteMaker, Tool)
public:
    void choosePalette(const std::string& name); // such as "1_1"
    void rebuild();                              // builds the world with all choices

    void onBuilt() override;
    void onReady() override;
    void frame(double dt) override;
    void physicsStep(double dt) override;

private:
    void fillLists();
    std::string chosen(std::string_view list) const;
    void unlockGadgets() const;
    void showSwitches();
    void setCellar(bool on) const;
    void setWeaponFire(double fire, double special);
    Task reload();
    static Kolv* kolv();

    Weak<PaletteStage> stage;
    std::string paletteId;
    using Time = std::filesystem::file_time_type;
    Time lastModifiedPalette; // date of the palette's file when it was last read
    double fire = 0, special = 0, sinceAim = 0, noticeLeft = 0;
    Vec2 aim = Vec2::DOWN;
};
