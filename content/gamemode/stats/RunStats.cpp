/*
 * Fills the table of statistics on the panel at the end of a run and opens two popups from it. The
 * numbers live in GameWorld->runStats, under the team's id, a dot and a name. On the host, init
 * first has reckon round and format them for each team, while a client leaves the table alone
 * until its numbers are set. Then init picks the rows that suit the mode, adds a pair of labels
 * for each and decides which buttons show. It also stores the team and panel that the popups need,
 * so it must run before a button is pressed.
 */
#include "content/gamemode/stats/RunStats.h"
#include "content/gamemode/stats/DetailedStats.h"
#include "engine/core/Text.h"
#include "engine/scene/Scene.h"
#include "engine/ui/Button.h"
#include "engine/ui/Translations.h"
#include "game/GameWorld.h"
#include "game/Level.h"
#include "game/RunStage.h"
#include "game/loadout/Loadout.h"
#include "game/stage/StageManager.h"
#include "systems/audio/Audio.h"
#include "systems/data/Data.h"
#include "systems/data/Kinds.h"
#include "systems/input/InputSystem.h"
#include "systems/input/PopupInput.h"
#include "systems/network/Network.h"

REGISTER(RunStats, c) {}

namespace {
constexpr std::string_view TIMELAPSE_SCENE = "content/gamemode/summary/MiningSummary";

struct Row {
    const char *statistic, *title;
    bool isOfChosenMine = false;
};
// The order here is the order on the panel. As init splits the remaining rows into two halves, a
// new entry can push others into the other grid.
constexpr Row ROWS[] = {{"waves_survived", "level.gameover.stats.wavessurvived"},
                        {"monsters_killed", "level.gameover.stats.monsterskilled"},
                        {"time", "level.gameover.stats.timeplayed"},
                        {"tiles_destroyed", "level.gameover.stats.destroyedblocks"},
                        {"travelled_distance", "level.gameover.stats.distancetravelled"},
                        {"resources_mined", "level.gameover.stats.resourcesmined"},
                        {"difficulty", "level.gameover.stats.difficulty", true},
                        {"mapsize", "level.gameover.stats.mapsize", true},
                        {"additionalgadget", "level.gameover.stats.additionalgadget", true}};

// init asks this twice, for the gadget's text and for its row. The answers must agree, or the row
// would appear without a text and show "0".
bool isKeepingGadget() {
    return !GameWorld->gadgetToKeep.empty() && hasChosenMine(Level->loadout->modeId) &&
           Network->multiplayerMode == OFFLINE_SINGLEPLAYER;
}
Value& stat(const std::string& team, const char* name) { return GameWorld->runStats[team + "." + name]; }
std::string named(std::string_view key) { return std::string(key.empty() ? "missing" : key); }
} // namespace

void RunStats::onBuilt() {
    auto details = descendant<Button>("ButtonStats"), timelapse = descendant<Button>("ButtonMap");
    details->pressed.connect(this, [=, this] { showDetails(details); });
    timelapse->pressed.connect(this, [=, this] { showTimelapse(timelapse); });
}

void RunStats::init(EndingPanel* panel, const std::string& team, bool isServer, bool singleColumn) {
    runFinishedPopup = panel;
    teamId = team;
    if (!isServer && !GameWorld->clientRunStatsSet) return;
    if (isServer)
        for (auto& each : Level->teams) reckon(each);
    if (isKeepingGadget())
        stat(teamId, "additionalgadget") = "upgrades." + GameWorld->gadgetToKeep + ".title";

    std::vector<const Row*> rows;
    // Without a chosen mine six rows remain, with one there are eight, and a kept gadget makes
    // nine. The string_view makes the comparison look at characters instead of pointers.
    for (auto& row : ROWS)
        if (!row.isOfChosenMine ||
            (hasChosenMine(Level->loadout->modeId) &&
             (row.statistic != std::string_view("additionalgadget") || isKeepingGadget())))
            rows.push_back(&row);
    Node* grids[] = {descendant("GridContainerRight"), descendant("GridContainerLeft")};
    for (Node* grid : grids)
        while (!grid->children().empty()) grid->children()[0]->freeNow();
    for (size_t i = 0; i < rows.size(); ++i) {
        const Value& value = stat(teamId, rows[i]->statistic);
        // The first half goes to GridContainerRight, with the extra row if the count is odd: of
        // nine rows, 0 to 4 land there and 5 to 8 in GridContainerLeft.
        addRow(grids[i * 2 >= rows.size()], rows[i]->title,
               value.isNone()   ? "0"
               : value.isText() ? value.text()
                                : std::to_string(value.whole()));
    }

    auto details = descendant<Button>("ButtonStats"), timelapse = descendant<Button>("ButtonMap");
    if (singleColumn && details->parent() != grids[1]) details->giveTo(grids[1]);
    details->setVisible(bool(Data->ofOr(teamId, ".postrun.additionalstats", false)));
    // There is no such button any more once popTimelapseButton has taken it away.
    if (timelapse)
        timelapse->setVisible(sceneExists(TIMELAPSE_SCENE) &&
                              bool(Data->ofOr("postrun.miningtimelapse", false)));
    descendant<Control>("VBoxContainer")
        ->setVisible(details->isVisible() || (timelapse && timelapse->isVisible()));
}

// Rounds and formats the numbers. Only the host does so: clients show what it sends.
void RunStats::reckon(const std::string& team) const {
    // A runTime of 754 gives 12.57, so the text is "13" and the unit.
    stat(team, "time") =
        formatted("%.0f", GameWorld->runTime / 60) + translated("level.gameover.stats.timeplayed.unit");
    // The raw number is read from travelledDistance and the text is stored under another key, so a
    // second call doesn't scale it twice.
    stat(team, "travelled_distance") =
        translations().number("%.1f km", stat(team, "travelledDistance").real() * Const::PixelPerKilometer);
    // A team without this number keeps it unset, and its row then shows "0".
    if (Value& killed = stat(team, "monsters_killed"); !killed.isNone())
        killed = int64_t(std::round(killed.real()));
    if (!hasChosenMine(Level->loadout->modeId)) return;
    // A lookup that gives an empty name is shown as "missing".
    stat(team, "mapsize") = named(Const::find(
        Const::mapSizesStringsById, std::string_view(Level->loadout->modeConfig.get("mapsize").text())));
    stat(team, "difficulty") = named(Const::find(Const::difficultyStringByInt, Level->difficulty(team)));
}

void RunStats::addRow(Node* grid, std::string_view title, const std::string& value) {
    auto name = grid->add(make<Label>());
    // The text is already translated here, so it must not be looked up as a key again. The value's
    // label keeps its default, as init may pass a key such as the gadget's title.
    name->setTranslates(false);
    name->setText(translated(title) + ": ");
    auto number = grid->add(make<Label>());
    number->setText(value);
    number->setTextAlign(Control::Align::End);
    number->setExpand({1, 0});
    number->setLook("font", Value("gui/fontsettings/NormalFontSettingsHighlighted"));
}

// Afterwards the button has no parent, so the caller must give it a new one or free it. A second
// call returns null.
Button* RunStats::popTimelapseButton() {
    auto button = descendant<Button>("ButtonMap");
    if (!button) return nullptr;
    as<Control>(button->parent())->hide();
    button->detach();
    return button;
}

// ---- popups over the panel ----

PopupInput* RunStats::open(Control* popup, Button* from) {
    Audio->sound("gui_select");
    auto keys = PopupInput::makeFor(popup);
    keys->stopping.connect(this, [popup, from] {
        popup->free();
        InputSystem->grabFocus(from);
    });
    Level->stage->openOverAll(popup);
    keys->integrate(StageManager->currentStage);
    return keys;
}
void RunStats::showDetails(Button* from) {
    auto details = makeScene<DetailedStats>("content/gamemode/stats/DetailedStats");
    details->init(teamId);
    open(details, from);
}
void RunStats::showTimelapse(Button* from) {
    // The panel is held as an EndingPanel, so dynamic_cast first finds the Object behind it, which
    // can then be turned into a Control.
    auto around = as<Control>(dynamic_cast<Object*>(runFinishedPopup));
    around->hide();
    open(makeScene<Control>(TIMELAPSE_SCENE), from)->stopping.connect(around, [around, from] {
        around->show();
        InputSystem->grabFocus(from); // once more, as the panel was hidden the first time
    });
}
