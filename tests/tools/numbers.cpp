// The tools that calculate prices and random draws.
#include "engine/ui/ItemList.h"
#include "engine/ui/NumberField.h"
#include "engine/ui/TextField.h"
#include "engine/ui/Toggle.h"
#include "game/Services.h"
#include "systems/data/Data.h"
#include "tests/tools/Bench.h"
#include "tool/CostCalculator/CostCalculator.h"
#include "tool/WorldModifiers/WorldModifierMassDraw.h"
#include <set>

namespace {
using Prices = Bench<CostCalculator>;
constexpr const char* PRICES = "tool/CostCalculator/CostCalculator";
} // namespace

TEST_CASE("a total price contains repeats with their rising prices, up to their highest price and number") {
    Files files = projectWith("prices", {{"upgrades.yaml", R"(
gun:
  type: gadget

dearer:
  predecessors: [gun]
  cost: iron=10
  repeatable:
    - cost.iron+=5

capped:
  predecessors: [gun]
  cost: sand=1
  repeatable:
    - cost.sand+=1
    - maxcost.sand=3

thrice:
  predecessors: [gun]
  cost: water=2
  repeatable:
    - times=3

left:
  predecessors: [gun]
  cost: iron=1
  locks: [right]

right:
  predecessors: [gun]
  cost: iron=100

behindright:
  predecessors: [right]
  cost: iron=1000

both:
  predecessors: [left, right]
  predecessorsany: true
  cost: iron=7

)"}});
    Prices prices(PRICES, files);
    prices.tool->choose("gun");
    auto field = prices.tool->descendant<NumberField>("RepeatSpinBox");
    field->setValue(3);
    using Costs = CostCalculator::Costs;
    CHECK(prices.tool->totalCost({"dearer"}) == Costs{{"iron", 10}}); // its number of repeats is set to 0
    // The field holds 3 repeats, so four purchases are added up: the first at 10 and one each at
    // 15, 20 and 25, as every repeat raises the price by 5.
    CHECK(prices.tool->totalCost({"dearer"}, false) == Costs{{"iron", 10 + 15 + 20 + 25}});
    // The price rises from 1 to 2 to 3 and then stands still, because maxcost.sand holds it at 3
    // for the last repeat.
    CHECK(prices.tool->totalCost({"capped"}, false) == Costs{{"sand", 1 + 2 + 3 + 3}});
    // Here times=3 sets the limit, not the field. It counts the first purchase too, so 3 purchases
    // at 2 make 6 instead of the 8 that three repeats would cost.
    CHECK(prices.tool->totalCost({"thrice"}, false) == Costs{{"water", 6}});
    // Until this call the per-upgrade repeat counts are 0, so the plain total stays at 10.
    // Afterwards it takes the 3 from the field and reaches the same 70 as above.
    prices.tool->updateMaxRepeats();
    CHECK(prices.tool->totalCost({"dearer"}) == Costs{{"iron", 70}});

    auto [bought, blacklist] = CostCalculator::getUpgradesAndBlacklist("gun", {"left"});
    CHECK(holds(bought, "both"));
    // Since `left` locks `right`, `behindright` falls with it, having no other predecessor. `both`
    // needs just one of its two predecessors and so stays available through `left`.
    CHECK(blacklist == Ids{"right", "behindright"});
    auto other = CostCalculator::getUpgradesAndBlacklist("gun", {"right", "left"});
    CHECK(other.bought[0] == "right");
    CHECK(holds(other.bought, "left")); // `left` locks `right`, but not the other way round
    CHECK(CostCalculator::getUpgrades("").empty());
}

TEST_CASE("keys add up the prices of one root or of all, and a number field accepts no letters") {
    Prices prices(PRICES);
    auto log = prices.tool->descendant("LogContainer");
    prices.tap("f2");
    prices.steps(2);
    CHECK(log->children().empty()); // nothing is logged until an upgrade is chosen as the root
    prices.tool->descendant<ItemList>("RootList")->item(3)->press();
    prices.tap("f2");
    prices.steps(2);
    CHECK(log->children().size() == 1);
    prices.tap("f3");
    prices.steps(2);
    CHECK(log->children().size() > 5);
    auto field = prices.tool->descendant<NumberField>("RepeatSpinBox");
    auto line = field->child<TextField>();
    field->setValue(4);
    line->grabFocus();
    // The letter goes in while the line has the focus. Releasing the focus is what makes the field
    // settle its text, so both the value and the shown text have to be 4 afterwards.
    line->insert("x");
    line->releaseFocus();
    CHECK(field->value() == 4);
    CHECK(line->text() == "4");
    prices.tap("f4");
    prices.seconds(1);
    CHECK(log->children().empty());
}

TEST_CASE("run modifiers come up evenly, and never two of a class") {
    Bench<WorldModifierMassDraw> draws("tool/WorldModifiers/WorldModifierMassDraw");
    CHECK(draws.tool->ids.size() == 8);
    for (auto& [id, count] : draws.tool->ids) {
        CAPTURE(id);
        // The draws are random, so the counts are held between two bounds instead of being
        // compared with an exact number.
        CHECK(count > 25'000);
        CHECK(count < 50'000);
    }
    auto known = WorldModifierMassDraw::known();
    for (int i = 0; i < 1000; ++i) {
        auto drawn = WorldModifierMassDraw::generateModifiers(known);
        REQUIRE(drawn.size() == 3);
        int total = 0;
        std::set<std::string> kinds;
        // A draw holds indexes into `known`, so the same list has to be used for drawing and for
        // looking up. The set drops repeated kinds, so 3 kinds among 3 draws means that no two
        // share one.
        for (size_t one : drawn) total += known[one].rating, kinds.insert(known[one].kind);
        CHECK(kinds.size() == 3);
        CHECK(std::abs(total) <= 1);
    }
}
