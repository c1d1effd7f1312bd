// The tool for leaderboards, which shows them page by page.
#include "engine/core/Text.h"
#include "engine/io/Json.h"
#include "engine/ui/ItemList.h"
#include "engine/ui/Toggle.h"
#include "systems/platform/CloudServices.h"
#include "systems/platform/Platform.h"
#include "systems/platform/StoreFacade.h"
#include "systems/platform/TrialStore.h"
#include "tests/io/temporary.h"
#include "tests/tools/Bench.h"
#include "tool/Leaderboard/Cleaner.h"

TEST_CASE("a leaderboard is shown in pages of a hundred rows, which belong to the chosen board") {
    Bench<Cleaner> boards("tool/Leaderboard/Cleaner");
    auto grid = boards.tool->descendant("Rows");
    // Cells lie row after row, 31 to a row, so cell 31 * r is the first one of row r. Row 0 holds
    // the headings.
    auto textAt = [&](size_t cell) { return as<Label>(grid->children()[cell].get())->text(); };
    List entries;
    // Scores fall from 8999 to 8750, so the entry with number i also has rank i.
    for (int i = 1; i <= 250; ++i)
        entries.push(
            Dict{{"Score", 9000 - i}, {"entity_id", "E" + std::to_string(i)}, {"display_name", "Ann"}});
    boards.settings.files.player.writeText(
        "leaderboards.txt", toJson(Dict{{"boards", Dict{{"kolvtarrow_prestige_season", entries}}}}));
    // Two turns lead from page 1 to page 3.
    for (int i = 0; i < 2; ++i) boards.tool->turn(1);
    CHECK(boards.tool->descendant<Label>("LabelPage")->text() == "Page 3");
    boards.steps(5);
    // Page 3 holds the ranks 201 to 250: 50 rows and the headings make 51 rows of 31 cells.
    REQUIRE(grid->children().size() == 51 * 31);
    CHECK(textAt(31) == "#201");
    CHECK(textAt(50 * 31) == "#250");
    // An answer for a board that isn't chosen, here an empty one, must leave the shown rows alone.
    CloudServices->leaderboardLoaded(Dict{{"name", "kolvtarrow_prestige_season_miner"}, {"entries", List()}});
    CHECK(grid->children().size() == 51 * 31);
    // Turning back further than there are pages stops at the first.
    boards.tool->turn(-5);
    CHECK(boards.tool->descendant<Label>("LabelPage")->text() == "Page 1");

    boards.tool->descendant<Button>("CheatBoard")->press();
    CHECK(boards.tool->boardName() == "kolvtarrow_prestige_cheats");
    // Choosing a mode also leaves the board for cheats. The name is then put together from season,
    // mode and number of players, so each choice below changes its own part and keeps the others.
    boards.tool->descendant<ItemList>("Modes")->item(2)->press();
    boards.tool->descendant<ItemList>("Players")->item(1)->press();
    CHECK(boards.tool->boardName() == "kolvtarrow_prestige_season_countdown_twoplayer");
    boards.tool->descendant<ItemList>("Seasons")->item(2)->press();
    CHECK(boards.tool->boardName() == "kolvtarrow_prestige_season3_countdown_twoplayer");
}

TEST_CASE("boards of earlier seasons are read from the store that kept them") {
    TemporaryFolder folder;
    List rows{Dict{{"user", "Ben"}, {"score", 900}, {"details", List{2, 1}}},
              Dict{{"user", "Ann"}, {"score", 7}}};
    Folder store(folder.path);
    // The store finds a board by its file name, which is the board's name with the ending .board.
    store.writeText("kolvtarrow_prestige_season3.board", toJson(Dict{{"rows", rows}}));
    store.writeText("Ben.user", "{}");
    Bench<Cleaner> boards("tool/Leaderboard/Cleaner");
    auto grid = boards.tool->descendant("Rows");
    auto seasons = boards.tool->descendant<ItemList>("Seasons");
    // No store is connected yet, so this choice can't bring any rows. The same season is chosen
    // again below, once there is one.
    seasons->item(2)->press();
    CHECK(grid->children().empty());
    auto facade = make<StoreFacade>();
    // The facade gets its store before the platform takes it over and before init is called.
    facade->API = std::make_unique<TrialStore>(folder.path, "Ann");
    Platform->setFacade(facade);
    facade->init();
    seasons->item(3)->press();
    CHECK(grid->children().empty()); // no store has this board
    seasons->item(2)->press();
    // The headings and the two rows of the store. Ben comes first with 900 points against Ann's 7.
    REQUIRE(grid->children().size() == 3 * 31);
    CHECK(as<Label>(grid->children()[31].get())->text() == "#1");
    CHECK(as<Label>(grid->children()[32].get())->text() == "Ben");
}

TEST_CASE("a leaderboard's row is read according to its version, and can be copied in two formats") {
    Bench<Cleaner> boards("tool/Leaderboard/Cleaner");
    PrestigeLeaderboardEntry entry{
        .score = 4200, .entityId = "E7", .displayName = "Ann", .time = 1830, .wave = 10};
    entry.timesSaved = 25;
    // A version is packed as major * 1024 + minor. The same 25 saves are shown as 5 up to 2.5
    // (2053) and as 15 from 2.6 (2054) on. Version 3.0 shows that the packed numbers are compared
    // as a whole, since its minor part alone would be below 6.
    for (auto [version, saves] : {std::pair(2 * 1024 + 5, "5"), {2 * 1024 + 6, "15"}, {3 * 1024, "15"}}) {
        entry.versionHash = version;
        CHECK(Cleaner::cellsOf(entry)[12] == saves);
    }
    // The flag chooses the format: false gives a quoted id with the name as a remark, true gives
    // fields parted by tabs. The entry still has the last version of the loop, hence the 15 saves
    // in the second one.
    boards.tool->copy(entry, false);
    CHECK(input().clipboard() == "\"E7\", # Ann");
    boards.tool->copy(entry, true);
    CHECK(input().clipboard() == "E7\tAnn\t4200\t15\t30");
    // A wave of 0 is shown as a dash, not as a number.
    entry.wave = 0;
    CHECK(Cleaner::cellsOf(entry)[3] == "-");
}
