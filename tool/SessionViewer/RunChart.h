// A chart of a run over time: stock and health as lines, waves as bands, purchases and abilities as words,
// and how the run ended.
#pragma once
#include "engine/ui/Control.h"

class Label;

class RunChart : public Control {
    NODE(RunChart, Control)
public:
    double resolution = 1000; // milliseconds for each pixel
    void plotRun(const Dict& run);
    double placeOf(const Value& event) const; // pixels from the left

    // How far words at these places must move down, so that none covers the one before it.
    static std::vector<double> lowered(const std::vector<double>& places, double line);

    void onBuilt() override { resized.connect(this, &RunChart::placeWords); }
    void draw(Canvas& canvas) const override;

private:
    void label(const List& events, double y, double turn, double line);
    void placeWords();

    struct Curve {
        Colour colour;
        std::vector<Vec2> points; // pixels: x from the left, y from the base line, negative above it
    };
    std::vector<Curve> curves;
    std::vector<std::pair<Label*, Vec2>> words; // each word with its place, counted like `points`
    std::vector<std::pair<double, double>> waves;
    double end = 0;
    std::string state;
};
