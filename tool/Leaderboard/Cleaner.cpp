/*
 * Asks for one page of a leaderboard at a time and lays its rows out as cells of a grid. A choice
 * changes a field and then calls update(), which empties the grid, builds the board's name from
 * the fields and sends the request. The present season and the board of cheaters come from
 * CloudServices in one answer; earlier seasons go through Platform in two steps, first the board's
 * id, then its rows. Rows arrive later through signals, so they are compared with the fields
 * before show() draws them.
 */
#include "tool/Leaderboard/Cleaner.h"
#include "content/gamemode/prestige/CheatDetection.h"
#include "content/gamemode/prestige/leaderboard/PrestigeLeaderboard.h"
#include "engine/core/Text.h"
#include "engine/input/Input.h"
#include "engine/ui/ItemList.h"
#include "engine/ui/Picture.h"
#include "engine/ui/Toggle.h"
#include "systems/audio/Audio.h"
#include "systems/platform/CloudServices.h"
#include "systems/platform/Platform.h"

REGISTER(Cleaner, c) {}

namespace {
using Entry = PrestigeLeaderboardEntry;
constexpr int PRESENT_SEASON = 8;     // only a store still has the boards of earlier seasons
constexpr int OLD_BOARD_DETAILS = 28; // numbers in each row of an old board
constexpr int64_t TARROWS_WITH_PICTURES = 2;
// Before version 2.6 the game saved twice in each wave, since then only once.
constexpr int64_t VERSIONS_PER_MAJOR = 1024, FIRST_MINOR_WITH_ONE_SAVE = 6;
// The position in this list is the value of `mode`, and the text becomes an ending of the board's
// name, except for the first, which adds none.
const std::vector<std::string> MODES{"endless", "cobalt", "countdown", "miner", "provocation"};
// One head for each cell that addRow() writes, in the same order, since cells are placed only by
// being added one after another. The six empty ones at the start stand over rank, name, id and
// icons; the 25 after them match cellsOf(), so a new column needs a change in both.
constexpr const char* HEADS[] = {"",
                                 "",
                                 "",
                                 "",
                                 "",
                                 "",
                                 "mult x base",
                                 "time",
                                 "waves",
                                 "t/w",
                                 "ch#",
                                 "",
                                 "",
                                 "blocks",
                                 "dist",
                                 "kills",
                                 "res",
                                 "wavetime",
                                 "saves",
                                 "dmg in",
                                 "gadgets returned",
                                 "gadgets shredded",
                                 "iron",
                                 "water",
                                 "cobalt",
                                 "stall #",
                                 "stall t",
                                 "esc #",
                                 "gt",
                                 "gt/w",
                                 "with"};

std::string minutes(int64_t seconds) { return std::to_string(seconds / 60) + "m"; }
std::string byWave(double value, const Entry& entry) {
    return entry.wave > 0 ? formatted("%.1f", value / double(entry.wave)) : "-";
}
} // namespace

void Cleaner::onBuilt() {
    Super::onBuilt();
    grid = descendant("Rows");
    choices("Modes", MODES, 0, [this](size_t item) {
        mode = item;
        showsCheats = false;
    });
    std::vector<std::string> seasons;
    for (int i = 1; i <= PRESENT_SEASON; ++i) seasons.push_back(std::to_string(i));
    // Starts on the last season, 8, which has to agree with the first value of `season`, because
    // the first choice is set without a signal.
    choices("Seasons", seasons, seasons.size() - 1, [this](size_t item) {
        season = int(item) + 1;
        showsCheats = false;
    });
    // Neither this choice nor the next leaves the board of cheaters, as boardName() adds their
    // endings to that board too.
    choices("Players", {"one player", "two players"}, 0, [this](size_t item) { twoPlayer = item == 1; });
    choices("Circle", {"global", "friendly"}, 0, [this](size_t item) { friendly = item == 1; });
    press("CheatBoard", [this] {
        showsCheats = true;
        update();
    });
    for (auto [button, pages] : {std::pair("BackTen", -5), {"Back", -1}, {"Forward", 1}, {"ForwardTen", 5}})
        press(button, [this, pages = pages] { turn(pages); });
}

void Cleaner::choices(std::string_view name, const std::vector<std::string>& texts, size_t first,
                      std::function<void(size_t)> chosen) {
    auto list = descendant<ItemList>(name);
    for (auto& text : texts) list->addItem(text);
    list->item(first)->setOnSilently(true);
    list->chosen.connect(this, [this, chosen = std::move(chosen)](size_t item) {
        Audio->sound("gui_select");
        chosen(item);
        update();
    });
}

void Cleaner::onReady() {
    Super::onReady();
    CloudServices->leaderboardLoaded.connect(this, [this](const Dict& answer) {
        // A slow answer for a board that was left meanwhile has another name and is dropped.
        if (answer.get("name") == Value(boardName())) show(PrestigeLeaderboard::entriesIn(answer));
    });
    Platform->legacyLeaderboardFound.connect(this, &Cleaner::readOldBoard);
    Platform->legacyLeaderboardLoaded.connect(this, [this](int64_t board, const List& rows) {
        std::vector<Entry> entries;
        for (auto& row : rows) entries.push_back(Entry::fromLegacyLeaderboard(row.dict()));
        if (board == oldBoard) show(entries);
    });
    CloudServices->loadLeaderboardFailed.connect(this, [this](std::string why) { refuse(why); });
    // The first request is sent when this signal comes, so it has to be connected before
    // loginToCloud() is called.
    CloudServices->loggedIn.connect(this, &Cleaner::update);
    Platform->loginToCloud();
}

// ---- the chosen board ----

std::string Cleaner::boardName() const {
    // Season 3 with mode 1 and two players gives kolvtarrow_prestige_season3_cobalt_twoplayer. The
    // present season has no number in its name, and season 1 has a word of its own.
    std::string name(PrestigeLeaderboard::CHEATERBOARD);
    if (!showsCheats) {
        name = season == 1 ? "kolvtarrow_prestige_weekly" : "kolvtarrow_prestige_season";
        if (season > 1 && season < PRESENT_SEASON) name += std::to_string(season);
        if (mode > 0) name += "_" + MODES[mode];
    }
    if (twoPlayer) name += "_twoplayer";
    return friendly ? name + "_friendly" : name;
}

void Cleaner::turn(int pages) {
    page = std::max(1, page + pages);
    update();
}

void Cleaner::update() {
    while (!grid->children().empty()) grid->children().back()->freeNow();
    descendant<Label>("LabelPage")->setText("Page " + std::to_string(page));
    tell(boardName());
    // Rows of an old board that are still on their way no longer match this and are ignored.
    oldBoard = 0;
    if (!showsCheats && season < PRESENT_SEASON)
        return Platform->hasLegacyLeaderboards() ? Platform->findLegacyLeaderboard(boardName())
                                                 : tell("Only a store keeps the boards of this season");
    // Ranks count from 1, so page 3 asks for 100 rows from 201 on.
    CloudServices->getLeaderboard(boardName(), PAGE_SIZE * (page - 1) + 1, PAGE_SIZE,
                                  showsCheats ? -1 : season);
}

// Second step for an old board: the id found for a name leads to the download, whose rows come
// back through legacyLeaderboardLoaded. A name that is no longer chosen is skipped.
void Cleaner::readOldBoard(const std::string& name, int64_t board) {
    if (name != boardName()) return;
    if (board == 0) return tell("There is no board " + name);
    oldBoard = board;
    Platform->setLegacyLeaderboardDetailsMax(OLD_BOARD_DETAILS);
    // Unlike getLeaderboard(), this takes the first and the last rank: page 3 is 201 to 300.
    Platform->downloadLegacyLeaderboardEntries(PAGE_SIZE * (page - 1) + 1, PAGE_SIZE * page, 0, board);
}

// ---- the rows ----

void Cleaner::show(const std::vector<Entry>& entries) {
    while (!grid->children().empty()) grid->children().back()->freeNow();
    tell(formatted("%s: %s rows", boardName(), int64_t(entries.size())));
    if (entries.empty()) return;
    for (auto head : HEADS) {
        auto label = grid->add(make<Label>());
        label->setTranslates(false);
        label->setText(head);
    }
    for (auto& entry : entries) addRow(entry);
    dressed(grid);
    for (auto& cell : grid->children()) dressed(cell.get());
}

void Cleaner::addRow(const Entry& entry) {
    auto isIn = [&](auto& ids) { return std::ranges::find(ids, entry.entityId) != ids.end(); };
    // The cheaters are looked up first, so an id in both lists turns red.
    Colour tint = isIn(CheatDetection::confirmedCheaters) ? Colour::fromHex("#b22222")
                  : isIn(CheatDetection::trustedPlayers)  ? Colour::fromHex("#7fffd4")
                                                          : Colour::WHITE;
    auto write = [&](const std::string& text) {
        auto label = grid->add(make<Label>());
        label->setTranslates(false);
        label->setText(text);
        label->setTextAlign(Control::Align::End);
        label->setTint(tint);
        return label;
    };
    write("#" + std::to_string(entry.rank))->setMinSize({30, 0});
    write(firstOf(entry.displayName, 24));
    auto id = write(entry.entityId);
    id->mouse = Control::Mouse::Take;
    // The entry is captured by value, because the list it came from is gone by the time of a
    // click.
    id->received.connect(this, [this, entry](InputEvent& event) {
        if (event.kind == InputEvent::Kind::MouseButton && event.button == MOUSE_LEFT && event.pressed)
            copy(entry, event.command);
    });
    auto icons = entry.icons();
    // An emptied path still gets a Picture below, which keeps the later cells in their columns.
    if (entry.tarrowId > TARROWS_WITH_PICTURES) icons[1].clear();
    for (auto& path : icons) {
        auto icon = grid->add(make<Picture>());
        if (!path.empty()) icon->setPicture(Texture::load(path));
    }
    for (auto& text : cellsOf(entry))
        write(text)->setLook("font", Value("gui/fontsettings/NumbersMonospaceFontSettings"));
}

std::vector<std::string> Cleaner::cellsOf(const Entry& entry) {
    // The hash holds both numbers in one: 2053 is 2 * 1024 + 5, so version 2.5.
    int64_t major = entry.versionHash / VERSIONS_PER_MAJOR, minor = entry.versionHash % VERSIONS_PER_MAJOR;
    int64_t savesByWave = major <= 2 && minor < FIRST_MINOR_WITH_ONE_SAVE ? 2 : 1;
    std::vector<std::string> cells{
        formatted("%s x %s = %5.0f", entry.multiplier, entry.basePerWave, double(entry.score)),
        minutes(entry.time),
        std::to_string(entry.wave),
        byWave(double(entry.time), entry),
        std::to_string(entry.cheatHash),
        formatted("v %s.%s", major, minor)};
    auto add = [&](std::initializer_list<int64_t> numbers) {
        for (int64_t number : numbers) cells.push_back(std::to_string(number));
    };
    add({entry.modeVariant, entry.blocksMined, entry.travelledDistance, entry.monstersKilled,
         entry.resourcesMined});
    cells.push_back(byWave(double(entry.totalTimeWavesWerePresent), entry));
    // Shows only saves beyond the expected ones: in version 2.5 a run of 40 waves with 83 saves
    // gives 83 - 2 * 40 = 3.
    add({entry.timesSaved - savesByWave * entry.wave, entry.totalDamageTaken, entry.gadgetsReturned,
         entry.gadgetsShredded, entry.totalIron, entry.totalWater, entry.totalCobalt, entry.timesStalled});
    cells.push_back(minutes(entry.totalStallTime));
    add({entry.spawnEscalation});
    cells.push_back(formatted("%.1fm", double(entry.gameTimeWithoutDelay) / 60));
    cells.push_back(byWave(double(entry.gameTimeWithoutDelay), entry));
    cells.push_back(entry.with);
    return cells;
}

void Cleaner::copy(const Entry& entry, bool inShort) const {
    Audio->sound(inShort ? "tech_hover" : "gui_slider");
    // Tabs let a spreadsheet put the five values into separate cells; the time is cut to whole
    // minutes. The other form is a quoted id with the name behind a #.
    input().setClipboard(
        inShort ? joined({entry.entityId, entry.displayName, std::to_string(entry.score),
                          std::to_string(entry.timesSaved - entry.wave), std::to_string(entry.time / 60)},
                         "\t")
                : "\"" + entry.entityId + "\", # " + entry.displayName);
}
