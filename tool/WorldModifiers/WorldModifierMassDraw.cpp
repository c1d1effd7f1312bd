/*
 * Simulates many draws and shows the results as a table with bars. `draw` counts how often each
 * modifier and each class comes, and `show` turns the counts into shares. The button and the key
 * both run the same function, which draws anew and rebuilds the whole table.
 */
#include "tool/WorldModifiers/WorldModifierMassDraw.h"
#include "engine/core/Text.h"
#include "engine/ui/Button.h"
#include "engine/ui/ColourRect.h"
#include "systems/data/Data.h"
#include "systems/style/Style.h"

REGISTER(WorldModifierMassDraw, c) {}

namespace {
constexpr double PIXELS_PER_PERCENT = 10;
constexpr int DRAWS = 100'000, ATTEMPTS = 10, MODIFIERS_PER_RUN = 3;

int sign(int number) { return (number > 0) - (number < 0); }
void count(WorldModifierMassDraw::Counts& counts, const std::string& name) {
    auto known = std::ranges::find(counts, name, &WorldModifierMassDraw::Counts::value_type::first);
    // `emplace` returns the place of the new entry. The old iterator can't be used after the
    // vector has grown.
    if (known == counts.end()) known = counts.emplace(counts.end(), name, 0);
    ++known->second;
}
} // namespace

std::vector<WorldModifierMassDraw::Modifier> WorldModifierMassDraw::known() {
    std::vector<Modifier> all;
    for (auto [id, record] : Data->worldModifiers)
        if (std::string kind = record->more.get("class").text(); !kind.empty())
            all.push_back({id, kind, record->more.get("rating").as<int>()});
    return all;
}

// The first pick is free. Each later one needs a rating whose sign differs from that of the sum so
// far. After +2 only ratings of 0 or below are candidates; if -1 comes, the sum is 1, and another
// -1 ends at 0. At a sum of 0, modifiers rated 0 are left out.
std::vector<size_t> WorldModifierMassDraw::generateModifiers(const std::vector<Modifier>& all) {
    Random& dice = Program::current->random;
    std::vector<size_t> result, candidates;
    for (int attempt = 0; attempt < ATTEMPTS; ++attempt) {
        result.clear();
        int total = 0;
        for (int pick = 0; pick < MODIFIERS_PER_RUN; ++pick) {
            candidates.clear();
            for (size_t i = 0; i < all.size(); ++i) {
                // Comparing classes also keeps a modifier from being picked twice.
                bool isFree =
                    std::ranges::none_of(result, [&](size_t one) { return all[one].kind == all[i].kind; });
                if (isFree && (pick == 0 || sign(all[i].rating) != sign(total))) candidates.push_back(i);
            }
            // The attempt ends short of three picks, so the check below rejects it and the next
            // attempt starts afresh.
            if (candidates.empty()) break;
            result.push_back(candidates[size_t(dice.whole(0, int(candidates.size()) - 1))]);
            total += all[result.back()].rating;
        }
        // Three picks aren't enough: +1, -3, +1 is accepted with a sum of -1, but +1, -3, 0 isn't
        // possible after a sum of -2 unless 0 is drawn, and is then rejected.
        if (int(result.size()) == MODIFIERS_PER_RUN && std::abs(total) <= 1) break;
    }
    return result;
}

void WorldModifierMassDraw::draw() {
    kinds.clear(), ids.clear();
    // Read once, because the indices that are drawn refer to this very list.
    auto all = known();
    for (int i = 0; i < DRAWS; ++i)
        for (size_t one : generateModifiers(all)) count(ids, all[one].id), count(kinds, all[one].kind);
}

void WorldModifierMassDraw::onBuilt() {
    Super::onBuilt();
    auto again = [this] {
        draw();
        auto table = descendant("Table");
        while (!table->children().empty()) table->children().back()->freeNow();
        show("Class", kinds);
        show("Modifier", ids);
        dressed(table);
        finish("Drew " + std::to_string(DRAWS) + " times");
    };
    press("DrawButton", again);
    onKey("f2", again);
}
void WorldModifierMassDraw::onReady() {
    Super::onReady();
    // Fills the table at the start in the same way as a click does.
    descendant<Button>("DrawButton")->press();
}

void WorldModifierMassDraw::show(const std::string& title, const Counts& counts) {
    auto table = descendant("Table");
    auto write = [&](const std::string& text) {
        auto label = table->add(make<Label>());
        label->setTranslates(false);
        label->setText(text);
    };
    // Each row has three cells: name, number and bar. The heading of the bars is empty.
    for (auto text : {title, std::string("in 100 draws"), std::string()}) write(text);
    for (auto& [name, count] : counts) {
        // A draw holds a class at most once, so a share can't exceed 100, but all classes together
        // can reach 300. A count of 25,000 gives 25.0 and a bar of 250 pixels.
        double share = 100.0 * count / DRAWS;
        write(name);
        write(formatted("%.1f", share));
        auto bar = table->add(make<ColourRect>());
        bar->colour = Style->LIVE;
        bar->setMinSize({share * PIXELS_PER_PERCENT, 0});
        bar->setAlign(Control::Align::Begin, Control::Align::Fill);
    }
}
