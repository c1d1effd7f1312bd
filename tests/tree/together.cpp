// Two players on two machines use the same upgrade tree.
#include "content/techtree/TechPanel.h"
#include "content/techtree/TechTree.h"
#include "content/techtree/TechTreePopup.h"
#include "engine/ui/Label.h"
#include "game/Tarrows.h"
#include "stages/level/LevelStage.h"
#include "tests/Price.h"
#include "tests/hunt/Hunt.h"

namespace {
// Machine 0 is the host, the others are clients. Indexing selects a machine, and Data, GameWorld,
// Level and Tarrows then mean that machine's. The helpers leave the machine they used selected.
struct Shoppers : Hunt {
    Shoppers() {
        for (size_t i : {1, 0}) {
            (*this)[i];
            Level->stage->startUpgradesInput(Tarrows->first());
        }
        stock(12);
        seconds(1);
    }
    // Iron is set on the host and reaches the clients by the network, so callers let some time
    // pass before they read it elsewhere.
    void stock(int iron) {
        (*this)[0];
        Data->apply("team1.inventory.iron", iron);
    }
    TechTreePopup* popup(size_t i) { return (*this)[i].root()->descendant<TechTreePopup>("TechTreePopup"); }
    // The tracks are searched one by one. An id that none of them has gives null, which rows()
    // below turns into an empty text.
    TechPanel* panel(size_t i, const std::string& id) {
        for (auto& track : popup(i)->descendant("Tracks")->children())
            if (auto& panels = as<TechTrack>(track.get())->techPanels; panels.contains(id)) return panels[id];
        return nullptr;
    }
    // buyUpgrade() takes no id but buys what has the focus, so the panel is focused first. The ten
    // steps let the purchase travel between the machines.
    void buy(size_t i, const std::string& id) {
        panel(i, id)->grabFocus();
        popup(i)->buyUpgrade();
        steps(10);
    }
};
bool flashes(TechPanel* panel) { return panel->child<Control>("IconUnlock")->isVisible(); }
} // namespace

TEST_CASE("a client's purchase is paid once, shows in both trees, and flashes only for the buyer") {
    Shoppers shoppers;
    const std::string laser = "team1.laserstrength1";
    // The rest is one iron short of the second upgrade: if that costs 10, 9 are left. It also
    // shows a first purchase that was paid twice.
    int left = price("team1.laserstrength2") - 1;
    shoppers.stock(price(laser) + left);
    shoppers.steps(10);
    shoppers.buy(1, laser);
    for (size_t i : {0, 1}) {
        CAPTURE(i);
        CHECK(shoppers.panel(i, laser)->state == TechPanel::BOUGHT);
        // Available means that the upgrade before it is bought; the iron at hand is one too little
        // for it.
        CHECK(shoppers.panel(i, "team1.laserstrength2")->state == TechPanel::AVAILABLE);
        CHECK(flashes(shoppers.panel(i, laser)) == (i == 1));
        CHECK(shoppers.popup(i)->descendant<Label>("LabelIron")->shownText() == std::to_string(left));
        CHECK(Data->real("team1.laser.dps") > Data->default_("laser.dps").real());
    }

    auto dear = shoppers.panel(1, "team1.laserstrength2");
    Vec2 place = dear->position();
    dear->grabFocus();
    shoppers.popup(1)->buyUpgrade();
    bool shook = false;
    for (int step = 0; step < 20; ++step) {
        shoppers.steps(1);
        // The place is compared after every step, because the panel may be back where it was when
        // the loop ends.
        shook |= shoppers.panel(1, "team1.laserstrength2")->position() != place;
    }
    CHECK(shook);
    CHECK(dear->state == TechPanel::AVAILABLE);
    shoppers[0];
    CHECK(Data->real("team1.inventory.iron") == left);
}

TEST_CASE("a client's tree shows the same values as the host's, also if the client joined late") {
    Shoppers shoppers;
    shoppers.stock(900);
    for (std::string id : {"team1.laserstrength1", "team1.shieldstrength1"}) shoppers.buy(0, id);
    // The newcomer joins after both purchases, so it must be told of them rather than see them
    // happen.
    size_t late = shoppers.come();
    shoppers.seconds(1); // the upgrades arrive in several packets
    shoppers[late];
    Level->stage->startUpgradesInput(Tarrows->first());
    shoppers.seconds(1);
    auto rows = [&](size_t i, const std::string& id) {
        auto panel = shoppers.panel(i, id);
        std::string all;
        if (panel)
            for (auto& row : TechTexts(panel->track->techs, "team1", Tarrows->first()->playerId).rowsOf(id))
                all += row.text + " " + row.before + (row.isNew ? " > " : " ") + row.after + "; ";
        return all;
    };
    int damage = int(Data->real("team1.laser.dps"));
    std::string news = std::to_string(damage) + " > ";
    CHECK(rows(late, "team1.laserstrength2").find(news) != std::string::npos);
    shoppers[0];
    // The ids come from the host's world. An upgrade without a panel gives an empty text, which
    // must then be empty on the clients too.
    for (auto [id, record] : GameWorld->upgrades) {
        if (!id.starts_with("team1.")) continue;
        std::string host = rows(0, std::string(id));
        for (size_t client : {size_t(1), late}) CHECK_MESSAGE(rows(client, std::string(id)) == host, id);
        // rows() has selected a client, so the host is selected again before the next id.
        shoppers[0];
    }
}
