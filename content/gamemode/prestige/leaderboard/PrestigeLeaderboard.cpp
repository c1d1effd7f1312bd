/*
 * Shows online boards for prestige runs and sends the score of a finished run. Requests go out
 * through CloudServices, and the answers come back as signals: take() files each list in `boards`
 * under name and season, and showBoard() draws the chosen board once it is whole. An upload passes
 * through ASKING, SENDING and CHECKING, so the player's row is requested before and after sending
 * and the two can be compared. A caller of start() sets `twoPlayer` and `cheatHash` first, and
 * uploadScore() needs the name that start() has built.
 */
#include "content/gamemode/prestige/leaderboard/PrestigeLeaderboard.h"
#include "engine/core/Text.h"
#include "engine/ui/Button.h"
#include "engine/ui/GridBox.h"
#include "engine/ui/Picture.h"
#include "engine/ui/Translations.h"
#include "game/GameWorld.h"
#include "game/Level.h"
#include "game/loadout/Loadout.h"
#include "gui/buttons/Press.h"
#include "gui/platform/gamertag/GamerTagLabel.h"
#include "systems/audio/Audio.h"
#include "systems/build-customization/BuildCustomization.h"
#include "systems/data/Data.h"
#include "systems/network/Network.h"
#include "systems/network/OnlineLobbies.h"
#include "systems/platform/CloudServices.h"
#include "systems/platform/Platform.h"
#include "systems/style/Style.h"

REGISTER(PrestigeLeaderboard, c) { c.field("entryCount", &PrestigeLeaderboard::entryCount); }

namespace {
constexpr int FIRST_SEASON = 0;
constexpr std::ptrdiff_t ROWS_AROUND_PLAYER = 4;
constexpr std::string_view MODE_BUTTON_PREFIX = "ButtonMode", MODE_PREFIX = "prestige-";

const Loadout& lastRun() { return *Level->loadout; }
bool lastRunWasPrestige() { return lastRun().modeId == Const::MODE_PRESTIGE; }
bool lastRunWasFriendlyMode() {
    return lastRunWasPrestige() &&
           bool(lastRun().modeConfig.get(Const::MODE_CONFIG_PRESTIGE_FRIENDLY_MODE, false));
}

// Seasons 1 to 7 are left out: a store keeps their boards, and only tool/Leaderboard reads them.
std::vector<int> seasonsOffered() {
    using Setup = BuildCustomizationService;
    auto setup = BuildCustomization->hasFeature("cloud_leaderboard_setup").whole();
    // The last season is preselected by addSeasons() and used by boardOfLastRun(), so the order of
    // these lists matters.
    return setup == Setup::CLOUD_SOLO         ? std::vector{FIRST_SEASON}
           : setup == Setup::CLOUD_SOLO_MULTI ? std::vector{FIRST_SEASON, 8}
                                              : std::vector{8};
}
// For season 8, a mode "prestige-abc", two players and a hash of 0, the name is
// "kolvtarrow_prestige_season_abc_twoplayer". A hash above 0 leads to CHEATERBOARD, whatever the
// mode and season. The ending for the friendly mode depends on the last run, even if another mode
// is chosen here.
std::string nameOf(const std::string& mode, int season, bool twoPlayer, int64_t cheatHash) {
    std::string name(PrestigeLeaderboard::CHEATERBOARD);
    if (cheatHash <= 0) {
        name = season == FIRST_SEASON ? "kolvtarrow_prestige_console" : "kolvtarrow_prestige_season";
        // The endless variant has no ending of its own. The check of the length also lets an empty
        // mode through to the plain name, where substr() would throw.
        if (mode != Const::MODE_PRESTIGE_ENDLESS && mode.size() > MODE_PREFIX.size())
            name += "_" + mode.substr(MODE_PREFIX.size());
    }
    if (twoPlayer) name += "_twoplayer";
    return lastRunWasFriendlyMode() && cheatHash == 0 ? name + "_friendly" : name;
}
} // namespace

// Also counts a player who has left before the end.
bool PrestigeLeaderboard::lastRunWasMultiplayer() {
    return lastRunWasPrestige() && std::max(lastRun().tarrows.size(), lastRun().tarrowTemplates.size()) > 1;
}
std::string PrestigeLeaderboard::boardOfLastRun(int64_t cheatHash) {
    return nameOf(lastRun().modeConfig.get(Const::MODE_CONFIG_PRESTIGE_VARIANT).text(),
                  seasonsOffered().back(), lastRunWasMultiplayer(), cheatHash);
}

// Null means that the list has not arrived or that the player is not in it. The pointer leads into
// the stored list, so it is valid only until that list is replaced.
const PrestigeLeaderboardEntry* PrestigeLeaderboard::Board::own() const {
    if (around)
        for (auto& entry : *around)
            if (entry.isSelf()) return &entry;
    return nullptr;
}

void PrestigeLeaderboard::onBuilt() {
    grid = descendant<GridBox>("LeaderboardContainer");
    // The three signals differ only in the list they fill, so a pointer to the member tells take()
    // where to store the answer.
    for (auto [loaded, list] : {std::pair(&CloudServices->leaderboardLoaded, &Board::top),
                                {&CloudServices->leaderboardAroundEntityLoaded, &Board::around},
                                {&CloudServices->friendLeaderboardLoaded, &Board::friends}})
        loaded->connect(this, [this, list = list](const Dict& answer) { take(list, answer); });
    CloudServices->loadLeaderboardFailed.connect(this, [this](std::string) { onFailed(); });
    CloudServices->scoreSubmissionFailed.connect(this, [this] {
        // Outside this step no score is on its way, so the signal is ignored.
        if (upload.step == Upload::SENDING) finish(false);
    });
    CloudServices->scoreSubmitted.connect(this, [this](Dict answer) {
        // A confirmation for another board, or one that comes when no score is being sent, must
        // not move this upload on.
        if (upload.step != Upload::SENDING || answer.get("name") != Value(upload.board)) return;
        upload.step = Upload::CHECKING;
        upload.hasAskedAgain = false;
        // Asks for all lists again, so that the rows on screen also contain the new score. The
        // list around the player then completes the upload through take() and goOn().
        ask(upload.board);
    });
    // Friends and global are two views of one loaded board, so choose() only redraws. The buttons
    // further down change the board's name and therefore call load().
    for (std::string_view view : {"friends", "global"})
        onPress(this, view == "friends" ? "ButtonShowFriends" : "ButtonShowGlobal", [this, view] {
            GameWorld->lastLeaderboardSection = view;
            choose(view);
        });
    for (bool two : {false, true})
        onPress(this, two ? "ButtonShowMultiplayer" : "ButtonShowSingleplayer", [this, two] {
            twoPlayer = two;
            GameWorld->lastLeaderboardMultiplayer = two ? "twoplayer" : "singleplayer";
            load();
        });
    // A button named "ButtonModeAbc" selects "prestige-abc", so the names of these buttons must
    // match the ids of the variants.
    for (auto& button : descendant("ModeButtons")->children())
        onPress(this, button->name(),
                [this, mode = std::string(MODE_PREFIX) +
                              lowerCase(button->name().substr(MODE_BUTTON_PREFIX.size()))] {
                    currentMode = mode;
                    load();
                });
    addSeasons();
}

void PrestigeLeaderboard::addSeasons() {
    using Setup = BuildCustomizationService;
    auto setup = BuildCustomization->hasFeature("cloud_leaderboard_setup").whole();
    seasons = seasonsOffered();
    season = seasons.back();
    // These two setups overwrite the remembered choice, which startForMenu() reads later.
    if (setup == Setup::CLOUD_SOLO || setup == Setup::CLOUD_MULTI)
        GameWorld->lastLeaderboardMultiplayer = setup == Setup::CLOUD_SOLO ? "singleplayer" : "twoplayer";
    for (auto name : {"ButtonShowSingleplayer", "ButtonShowMultiplayer"})
        descendant<Control>(name)->setVisible(setup != Setup::CLOUD_SOLO);
    for (size_t i = 0; i < seasons.size(); ++i) {
        auto button = descendant("SeasonButtons")->add(make<Button>());
        // The number is the position in the list and not the season: seasons 0 and 8 appear as 1
        // and 2.
        button->setText(std::to_string(i + 1));
        button->setExpand({1, 0});
        button->pressed.connect(this, [this, chosen = seasons[i]] {
            Audio->sound("gui_select");
            season = chosen;
            load();
        });
    }
}

void PrestigeLeaderboard::start(const std::string& mode, bool showSeasonControls, bool showModeControls) {
    currentMode = mode;
    bool amongFriends = lastRunWasFriendlyMode();
    // After a run in friendly mode only the friends' view is offered, whatever was chosen before,
    // and the buttons to switch are hidden.
    view = amongFriends || GameWorld->lastLeaderboardSection == "friends" ? "friends" : "global";
    for (auto name : {"ButtonShowFriends", "ButtonShowGlobal"})
        descendant<Control>(name)->setVisible(!amongFriends);
    descendant<Control>("SeasonButtons")->setVisible(showSeasonControls && seasons.size() > 1);
    descendant<Control>("ModeButtons")->setVisible(showModeControls);
    load(true);
}

void PrestigeLeaderboard::startForMenu() {
    auto& known = GameWorld->lastLeaderboardMultiplayer;
    // A choice made earlier wins; without one, the last run decides.
    twoPlayer = known.empty() ? lastRunWasMultiplayer() : known != "singleplayer";
    // An earlier use of this node may have left a hash, which would lead the menu to another
    // board.
    cheatHash = 0;
    std::string last =
        lastRunWasPrestige() ? lastRun().modeConfig.get(Const::MODE_CONFIG_PRESTIGE_VARIANT).text() : "";
    start(last.empty() ? std::string(Const::MODE_PRESTIGE_COUNTDOWN) : last, true, true);
}
void PrestigeLeaderboard::refreshSelection() { load(true); }

// ---- choice of the board ----

void PrestigeLeaderboard::updateLeaderboardName() {
    leaderboardName = nameOf(currentMode, season, twoPlayer, cheatHash);
    Logger->info("Goal leaderboard is " + leaderboardName, "PrestigeLeaderboard.updateLeaderboardName");
}
int PrestigeLeaderboard::versionOf(const std::string& board) const {
    return board == CHEATERBOARD ? -1 : season;
}

void PrestigeLeaderboard::load(bool anew) {
    updateLeaderboardName();
    // The buttons are marked before anything can return, so the choice is visible even if no list
    // can be loaded.
    showChoice();
    if (!GameWorld->isAllowOnlineMultiplayer()) return write("leaderboard.needsOnlineServices");
    auto& board = boards[leaderboardName + "_" + std::to_string(season)];
    // Empties all three lists. Otherwise the old rows would count as a whole board, and nothing
    // would be requested.
    if (anew) board = {};
    // A board loaded earlier is shown from memory. One with a list missing is requested again in
    // full.
    if (board.isWhole()) return showBoard();
    write("leaderboard.loading");
    ask(leaderboardName);
}
void PrestigeLeaderboard::ask(const std::string& board) const {
    CloudServices->getLeaderboard(board, 1, entryCount, versionOf(board));
    CloudServices->getLeaderboardAround(board, ROWS_AROUND_PLAYER, versionOf(board));
    CloudServices->getFriendLeaderboard(board, versionOf(board));
}

// ---- answers may come in any order, also for boards that are no longer shown ----

// Rows come from other players' machines, so rows with impossible values are dropped.
PrestigeLeaderboard::Entries PrestigeLeaderboard::entriesIn(const Dict& answer) {
    constexpr size_t LONGEST_NAME = 1000, RECORD_LENGTH = 48;
    constexpr int64_t HIGHEST = 1'000'000'000;
    Entries entries;
    for (auto& row : answer.get("entries").list()) {
        auto bad = [&](const char* why) {
            Logger->warn(std::string("a row of the board ") + why, "PrestigeLeaderboard", answer.get("name"));
        };
        size_t name = row.dict().get("display_name").text().size(),
               record = row.dict().get("metadata").text().size();
        if (!row.isDict() || name > LONGEST_NAME || record > RECORD_LENGTH) {
            bad("is malformed");
            continue;
        }
        // A short record is only logged and its row stays; one that is too long drops the row.
        if (record > 0 && record < RECORD_LENGTH) bad("has a short record");
        auto entry = PrestigeLeaderboardEntry::fromCloudLeaderboard(row.dict());
        // Score and rank must each lie between 0 and 999,999,999. Only the row that breaks this is
        // left out.
        entry.score >= 0 && entry.score < HIGHEST&& entry.rank >= 0 && entry.rank < HIGHEST
            ? entries.push_back(entry)
            : bad("has impossible numbers");
    }
    return entries;
}
void PrestigeLeaderboard::take(std::optional<Entries> Board::* list, const Dict& answer) {
    std::string name = answer.get("name").text();
    Board& board = boards[name + "_" + std::to_string(season)];
    // The list must be stored before the next two lines, as both goOn() and showBoard() read it
    // from the board.
    board.*list = entriesIn(answer);
    // ASKING and CHECKING both wait for this list, and goOn() tells them apart by the step. In
    // other steps it does nothing.
    if (list == &Board::around && name == upload.board) goOn(board);
    if (name == leaderboardName) showBoard();
}
// The error doesn't say which request failed. If a score is about to be sent or has just been sent, the list
// around the player's rank is requested once more. If that fails, too, the upload goes on without it.
void PrestigeLeaderboard::onFailed() {
    write(Network->isNetworkReady() ? "leaderboard.failed" : "network.error.offline");
    // While a score is being sent, its own signal for failure ends the upload.
    if (upload.step != Upload::ASKING && upload.step != Upload::CHECKING) return;
    // An empty board stands for a player without a row, so a score still to be sent goes out with
    // no former rank.
    if (std::exchange(upload.hasAskedAgain, true)) return goOn({});
    CloudServices->getLeaderboardAround(upload.board, ROWS_AROUND_PLAYER, versionOf(upload.board));
}

// ---- sending a score ----

void PrestigeLeaderboard::uploadScore(int64_t score) {
    // A rank of 0 tells the listener that nothing was sent.
    if (!GameWorld->isAllowOnlineMultiplayer() || score <= 0)
        return leaderboardScoreUploadSuccess(0, 0, 0, leaderboardName);
    // The name is copied, so pressing a button for another mode during the upload does not
    // redirect the score.
    upload = {.step = Upload::ASKING, .board = leaderboardName, .score = score};
    CloudServices->getLeaderboardAround(leaderboardName, ROWS_AROUND_PLAYER, versionOf(leaderboardName));
}
void PrestigeLeaderboard::goOn(const Board& board) {
    auto own = board.own();
    if (upload.step == Upload::ASKING) {
        // The step changes before the call, so that an answer finds it set, however soon it comes.
        upload.step = Upload::SENDING;
        // The former rank and score are noted now, because the lists requested after sending
        // replace this row. Without a row they are -1 and 0.
        upload.rankBefore = own ? own->rank : -1, upload.bestBefore = own ? own->score : 0;
        auto entry = PrestigeLeaderboardEntry::generateEntry(upload.score, cheatHash);
        CloudServices->submitScore(upload.board, entry.getScores(), entry.getMetadata());
    } else if (upload.step == Upload::CHECKING)
        finish(true);
}
void PrestigeLeaderboard::finish(bool sent) {
    // The upload is cleared before the signals go out, so a listener could start another one
    // without having it wiped here.
    Upload done = std::exchange(upload, {});
    if (!sent) return leaderboardScoreUploadFailed();
    auto own = boards[done.board + "_" + std::to_string(season)].own();
    // A changed score in the player's row counts as a new best. If the row held 900 before and
    // holds 1200 now, this is true; if it still holds 900, it is false.
    leaderboardScoreUploadSuccess(own && own->score != done.bestBefore, own ? own->rank : done.rankBefore,
                                  done.rankBefore, done.board);
}

// ---- the rows ----

void PrestigeLeaderboard::choose(std::string_view chosen) {
    view = chosen;
    showChoice();
    showBoard();
}
void PrestigeLeaderboard::showChoice() {
    auto mark = [this](std::string_view name, bool on) { descendant<Button>(name)->looksPressed = on; };
    mark("ButtonShowFriends", view == "friends"), mark("ButtonShowGlobal", view != "friends");
    mark("ButtonShowSingleplayer", !twoPlayer), mark("ButtonShowMultiplayer", twoPlayer);
    for (auto& node : descendant("ModeButtons")->children())
        mark(node->name(),
             std::string(MODE_PREFIX) + lowerCase(node->name().substr(MODE_BUTTON_PREFIX.size())) ==
                 currentMode);
    auto seasonButtons = descendant("SeasonButtons");
    // The text has a slot for a number. Filled with nothing and trimmed, it serves as the heading
    // of the buttons.
    seasonButtons->child<Label>("Label")->setText(
        trimmed(filled(translated("leaderboard.season"), {{"season", ""}})));
    // The first child is the label, so the button of season `i` is child `i + 1`. Another node in
    // front of the buttons would shift the marks.
    for (size_t i = 0; i < seasons.size(); ++i)
        as<Button>(seasonButtons->children()[i + 1].get())->looksPressed = seasons[i] == season;
}
// Message and rows exclude each other: a text hides the grid, and an empty text shows it again.
void PrestigeLeaderboard::write(const std::string& message) {
    auto label = descendant<Label>("LeaderboardLoadingLabel");
    label->setText(message);
    label->setVisible(!message.empty());
    grid->setVisible(message.empty());
}

// If the player's rank is too low for the list, it is shown below the best, among its neighbours.
void PrestigeLeaderboard::showBoard() {
    const Board& board = boards[leaderboardName + "_" + std::to_string(season)];
    // Until the last list arrives, the message written by load() stays.
    if (!board.isWhole()) return;
    while (!grid->children().empty()) grid->children()[0]->freeNow();
    // These are copies, as they are cut and renumbered below while the stored lists must stay
    // complete for the other view.
    Entries rows = *board.top, near = *board.around;
    auto own = [](const Entries& list) {
        return std::ranges::find_if(list, &PrestigeLeaderboardEntry::isSelf);
    };
    if (view == "friends") {
        rows = *board.friends;
        // Among friends in friendly mode the rank is the place in this list, counted from 1, and
        // not the rank sent by the service.
        for (size_t i = 0; lastRunWasFriendlyMode() && i < rows.size(); ++i) rows[i].rank = int64_t(i) + 1;
        // Starts up to two rows above the player and runs to the end: for a player at index 20 it
        // begins at index 18.
        near.assign(own(rows) - std::min(own(rows) - rows.begin(), ROWS_AROUND_PLAYER / 2), rows.cend());
    }
    // The second part is also left out if the player has no row at all, as there are no neighbours
    // to show.
    bool isHighUp = own(near) == near.end() || own(rows) - rows.begin() < entryCount;
    // With an `entryCount` of 10 and a player at index 20, this keeps the 4 best; the dots and 5
    // neighbours then fill the 10 lines. At least one row is kept, even for a small `entryCount`.
    rows.resize(std::min(rows.size(), size_t(std::max(1, isHighUp ? entryCount : entryCount - 6))));
    for (auto& entry : rows) addRow(entry);
    if (!isHighUp) {
        // The dots take six cells, which equals a row from addRow() when icons() yields three
        // paths.
        addCells({"", "...", "", "", "", ""}, false);
        near.resize(std::min(near.size(), size_t(std::max(0, entryCount - int(rows.size()) - 1))));
        for (auto& entry : near) addRow(entry);
    }
    write(rows.empty() ? "leaderboard.empty" : "");
    // The rows are new nodes, so the style is applied after they have all been added.
    Style->init(grid);
}

void PrestigeLeaderboard::addCells(std::initializer_list<std::string> texts, bool isOwn) {
    for (auto& text : texts) {
        auto label = grid->add(make<Label>());
        // Ranks and scores are shown as they are and not looked up as keys of translations.
        label->setTranslates(false);
        label->setText(text);
        label->setLook(
            "font", Value("gui/fontsettings/NumbersFontSettings" + std::string(isOwn ? "Highlighted" : "")));
    }
}

// Profiles can be opened only for players of the same platform.
void PrestigeLeaderboard::addName(const PrestigeLeaderboardEntry& entry, bool isOwn) {
    // Name and button share one cell of the grid, so a row without the button has just as many
    // cells.
    auto cell = grid->add(make<RowBox>());
    cell->setExpand({1, 0});
    auto name = cell->add(make<GamerTagLabel>());
    name->iconSize = 40;
    name->setGamerTag(GamerTagLabel::onBoard(entry.displayName, isOwn), entry.getPlatformIdString());
    name->setExpand({1, 0});
    if (isOwn) name->setLook("font", Value("gui/fontsettings/NormalFontSettingsHighlighted"));
    if (isOwn || !BuildCustomization->hasFeature("enable_see_profile_buttons") ||
        entry.getPlatformIdString() != Platform->getPlatformId())
        return;
    auto profile = cell->add(make<Button>());
    profile->setText("level.gameover.win.team.profile");
    // The id is copied, because the entry belongs to a list that is gone when the button is
    // pressed.
    profile->pressed.connect(this, [entity = entry.entityId] {
        OnlineLobbies->getXuidFromEntityId(
            entity, [](const std::string& user) { Platform->showPlayerProfileCard(user); });
    });
}

void PrestigeLeaderboard::addRow(const PrestigeLeaderboardEntry& entry) {
    bool isOwn = entry.isSelf();
    addCells({"#" + std::to_string(entry.rank)}, isOwn);
    addName(entry, isOwn);
    for (auto& path : entry.icons()) {
        auto icon = grid->add(make<Picture>());
        icon->setMinSize({40, 36});
        icon->setAlign(Align::Centre);
        // Without a path the picture stays empty but still takes its cell; otherwise the score
        // would slip into the wrong column.
        if (!path.empty()) icon->setPicture(Texture::load(path));
    }
    addCells({formatted("%5.0f", double(entry.score))}, isOwn);
    // This takes the cell added last, so it must directly follow the line that adds the score.
    as<Label>(grid->children().back().get())->setTextAlign(Align::End);
}
