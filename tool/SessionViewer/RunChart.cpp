/*
 * Draws the course of one run along a time axis: curves of its measures, bands for the waves, and
 * slanted words for upgrades and gadgets. plotRun turns the data into points and Labels once, with
 * heights relative to a base line. draw and placeWords add that base line, which depends on the
 * present height of the chart, so both must calculate it in the same way.
 */
#include "tool/SessionViewer/RunChart.h"
#include "engine/core/Text.h"
#include "engine/core/TextForm.h"
#include "engine/render/Canvas.h"
#include "engine/ui/Label.h"
#include "systems/style/Style.h"
#include <numbers>

REGISTER(RunChart, c) {}

namespace {
constexpr double LEFT_MARGIN = 10, BOTTOM_MARGIN = 200, BAND_HEIGHT = 500, TOP_MARGIN = 135,
                 RIGHT_MARGIN = 100;
constexpr double LEAST_WORD_DISTANCE = 20; // nearer words need another line
const Colour WAVE_COLOUR = Colour::fromHex("#0d2b45"), WON_COLOUR = Colour::fromHex("#7ddb8a"),
             LOST_COLOUR = Colour::fromHex("#ff4040");

// A curve's key in the data of a cycle, its colour, its pixels per unit and its shift upwards. The
// shift keeps curves with equal values apart: at 2, "i" lies 20 above the base line, "w" 23 and
// "s" 26.
struct Measure {
    const char *name, *colour;
    double scale, shift;
};
constexpr Measure MEASURES[] = {
    {"i", "#ffff00", 10, 0}, {"w", "#6495ed", 10, 3}, {"s", "#a020f0", 10, 6}, {"health", "#a5602a", 0.3, 0}};
} // namespace

double RunChart::placeOf(const Value& event) const {
    // resolution is the time that one pixel covers: at 2, a time of 100 lies at 10 + 50 = 60. An
    // event without a time lies at the left margin.
    return LEFT_MARGIN + event.dict().get("time", 0.0) / resolution;
}

void RunChart::plotRun(const Dict& run) {
    while (!children().empty()) children().back()->freeNow();
    // words points to the Labels that have just been freed, so it must be emptied along with them.
    curves.clear(), waves.clear(), words.clear();
    List cycles = run.get("cycles").list(), fights = run.get("waves").list();
    for (auto& [name, colour, scale, shift] : MEASURES) {
        Curve curve{Colour::fromHex(colour), {}};
        for (auto& cycle : cycles)
            curve.points.push_back(
                {placeOf(cycle), -shift - cycle.dict().get("data").dict().get(name, 1.0) * scale});
        curves.push_back(std::move(curve));
    }
    // Events are taken in pairs of start and end. A last one without a partner gets no band: five
    // events make two bands.
    for (size_t i = 0; i + 1 < fights.size(); i += 2)
        waves.emplace_back(placeOf(fights[i]), placeOf(fights[i + 1]));
    end = placeOf(Dict{{"time", run.get("duration", 1.0)}});
    state = run.get("state").text();
    setMinSize({end + RIGHT_MARGIN, 0});

    double quarter = std::numbers::pi / 4;
    label(run.get("upgrades").list(), 20, quarter, 26);
    label(run.get("gadgets").list(), -650, -quarter, 28);
    label(run.get("gadgetUses").list(), -620, quarter, 28);
    placeWords();
}

std::vector<double> RunChart::lowered(const std::vector<double>& places, double line) {
    std::vector<double> all;
    for (size_t i = 0; i < places.size(); ++i) {
        // The first word counts as far enough away, so all.back() is never called on an empty
        // list. With a line of 26, places 0, 5, 12 and 50 give 0, 31, 64 and 0: each near word
        // goes below the one before it, and a distant one starts at the top again. The places must
        // ascend, as a step back counts as near.
        double apart = i ? places[i] - places[i - 1] : LEAST_WORD_DISTANCE;
        all.push_back(apart < LEAST_WORD_DISTANCE ? all.back() + line + apart : 0);
    }
    return all;
}

void RunChart::label(const List& events, double y, double turn, double line) {
    std::vector<double> places;
    for (auto& event : events) places.push_back(placeOf(event));
    auto lower = lowered(places, line);
    for (size_t i = 0; i < places.size(); ++i) {
        auto word = add(make<Label>());
        word->setTranslates(false);
        word->setText(capitalised(toPlain(events[i].dict().get("data"))));
        words.emplace_back(word, Vec2(places[i] + 6, y + lower[i]));
        word->setRotation(turn);
    }
}

// Separate from label, so that the words can be placed again for another height without making
// them anew.
void RunChart::placeWords() {
    for (auto& [word, place] : words) word->setPosition(place + Vec2(0, size().y - BOTTOM_MARGIN));
}

void RunChart::draw(Canvas& canvas) const {
    double base = size().y - BOTTOM_MARGIN;
    for (auto& [from, to] : waves)
        canvas.rect({from, base - BAND_HEIGHT, to - from, BAND_HEIGHT}, WAVE_COLOUR);
    for (auto& curve : curves)
        for (size_t i = 1; i < curve.points.size(); ++i)
            canvas.line(curve.points[i - 1] + Vec2(0, base), curve.points[i] + Vec2(0, base), 3,
                        curve.colour);
    canvas.frame({4, TOP_MARGIN, end, base + 6 - TOP_MARGIN}, 8, Style->STRUCT_DARK);
    // A run without a state gets no mark at its end. Any state other than "won" is drawn as lost.
    if (!state.empty())
        canvas.rect({end - 3, TOP_MARGIN, 6, base - TOP_MARGIN}, state == "won" ? WON_COLOUR : LOST_COLOUR);
}
