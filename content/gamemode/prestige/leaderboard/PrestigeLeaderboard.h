// The leaderboards of prestige: one for each variant, for one player and for two. The title screen only shows
// them. The panel at the end of a run also sends the score, and gets the result by a signal.
//   board->start("prestige-countdown");
//   board->uploadScore(4200);             // answered by one of the two signals
#pragma once
#include "content/gamemode/prestige/leaderboard/PrestigeLeaderboardEntry.h"
#include "engine/ui/LineBox.h"
#include <map>
#include <optional>

class Button;
class GridBox;

class PrestigeLeaderboard : public ColumnBox {
    NODE(PrestigeLeaderboard, ColumnBox)
public:
    static constexpr std::string_view CHEATERBOARD = "kolvtarrow_prestige_cheats";
    std::string leaderboardName; // the board that is chosen now
    int entryCount = 13;         // the largest number of rows
    bool twoPlayer = false;
    int64_t cheatHash = 0; // result of CheatDetection for the run whose score will be sent

    static std::string boardOfLastRun(int64_t cheatHash);
    static bool lastRunWasMultiplayer();

    void start(const std::string& mode, bool showSeasonControls = true, bool showModeControls = false);
    void startForMenu(); // shows the board of the last run's variant, or else of the countdown
    void uploadScore(int64_t score);
    void refreshSelection();
    // The arguments: whether it is a new best (1 or 0), the rank now, the rank before, the name of the board.
    // A rank of 0 means that there was nothing to send.
    Signal<int, int64_t, int64_t, std::string> leaderboardScoreUploadSuccess;
    Signal<> leaderboardScoreUploadFailed;

    void onBuilt() override;

    using Entries = std::vector<PrestigeLeaderboardEntry>;
    static Entries entriesIn(const Dict& answer); // leaves out invalid rows

private:
    struct Board {
        std::optional<Entries> top, around, friends;
        bool isWhole() const { return top && around && friends; }
        const PrestigeLeaderboardEntry* own() const; // none if the player isn't on the board
    };
    struct Upload { // one score at a time; the player's old entry is fetched first, for comparison
        enum { NONE, ASKING, SENDING, CHECKING } step = NONE;
        bool hasAskedAgain = false;
        std::string board;
        int64_t score = 0, rankBefore = 0, bestBefore = 0;
    };

    void addSeasons();
    void choose(std::string_view view);
    void updateLeaderboardName();
    void load(bool anew = false);
    void ask(const std::string& board) const;
    int versionOf(const std::string& board) const;
    void take(std::optional<Entries> Board::* list, const Dict& answer);
    void onFailed();
    void goOn(const Board& board);
    void finish(bool sent);

    void showBoard();
    void addRow(const PrestigeLeaderboardEntry& entry);
    void addName(const PrestigeLeaderboardEntry& entry, bool isOwn);
    void addCells(std::initializer_list<std::string> texts, bool isOwn);
    void write(const std::string& message);
    void showChoice();

    std::map<std::string, Board> boards; // by name and season
    Upload upload;
    std::string currentMode, view;
    int season = 8;
    std::vector<int> seasons;
    GridBox* grid = nullptr;
};
