// The prices that the tool for designers shows must be those that players pay.
#include "engine/scene/Scene.h"
#include "engine/ui/NumberField.h"
#include "game/RepeatRules.h"
#include "systems/data/Kinds.h"
#include "tests/run/Run.h"
#include "tool/CostCalculator/CostCalculator.h"

namespace {
// This stock has to exceed what the purchases for one root cost, as requestUpgrade() pays from it.
// REPEATS goes both into the tool's spin box and into paidFor(), so both sides count the same
// purchases.
constexpr int PLENTY = 100'000, REPEATS = 2;

// Buys each upgrade once, and repeatable ones up to REPEATS times more. Removes those from `ids` that can't
// be had in this run.
CostCalculator::Costs paidFor(Ids& ids) {
    constexpr const char* RESOURCES[] = {"iron", "water", "sand"};
    for (std::string resource : RESOURCES) Data->apply("team1.inventory." + resource, PLENTY);
    // The predicate does the buying as a side effect. An id that is on offer for the team or for
    // player1 stays in the list, and one on offer for neither is dropped.
    std::erase_if(ids, [](const std::string& id) {
        for (std::string owner : {"team1.", "player1."}) {
            auto record = GameWorld->upgrades.find(owner + id);
            if (!record) continue;
            // A repeatable upgrade is tried 1 + 2 = 3 times, but isSoldOut() ends the loop earlier
            // if its own limit is lower.
            int times = (*record)->repeatable.empty() ? 1 : REPEATS + 1;
            while (times-- > 0 && !isSoldOut(**record))
                if (GameWorld->requestUpgrade(owner + id, "team1"))
                    GameWorld->addUpgrade(owner + id, "team1");
            return false;
        }
        return true;
    });
    CostCalculator::Costs paid;
    // A resource that nothing was spent on gets no entry. If 99,990 iron are left, the entry is
    // iron with 10.
    for (auto resource : RESOURCES)
        if (int64_t left = Data->getInventory(resource, "team1"); left < PLENTY)
            paid.emplace_back(resource, PLENTY - left);
    return paid;
}
} // namespace

TEST_CASE("the price tool's sum for each root is what a run charges for the same purchases") {
    size_t count = 0;
    Ids roots;
    {
        // This run only serves to read the roots. They are copied, and it ends before the loop
        // starts runs of its own.
        Run run;
        for (auto& [type, ids] : CostCalculator::getRoots())
            roots.insert(roots.end(), ids.begin(), ids.end());
    }
    for (auto& root : roots) {
        if (root.empty()) continue;
        CAPTURE(root);
        Run run;
        run.start();
        auto prices = tree().root()->add(makeScene<CostCalculator>("tool/CostCalculator/CostCalculator"));
        prices->descendant<NumberField>("RepeatSpinBox")->setValue(REPEATS);
        // A worn gadget goes to the player. Another root is added for free only if neither owner
        // is offered it; one on offer is left for paidFor() to buy.
        if (auto record = Data->find(Data->gadgets, root); record && isWorn(*record))
            GameWorld->addUpgrade("player1." + root, "team1");
        else if (!GameWorld->upgrades.find("team1." + root) && !GameWorld->upgrades.find("player1." + root))
            GameWorld->addUpgrade(root, root.starts_with("tarrow") ? "player1" : "team1");
        Ids ids = CostCalculator::getUpgradesAndBlacklist(root).bought;
        // This comes before totalCost(), because it takes out of `ids` what can't be had, and the
        // tool must sum up the same list.
        auto paid = paidFor(ids);
        auto told = prices->totalCost(ids, false);
        // The two lists may name the resources in a different order, and == compares them entry by
        // entry.
        std::ranges::sort(told), std::ranges::sort(paid);
        CHECK(told == paid);
        count += ids.size();
    }
    // Without this the test would also pass if the lists of purchases were empty.
    CHECK(count > 100);
}
