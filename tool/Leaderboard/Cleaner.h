// Shows everything that the prestige leaderboards know about each row, a hundred on a page. A click on a
// player's id copies it as an entry for the lists of the cheat detection; with Control held it copies a
// summary of the row.
#pragma once
#include "content/gamemode/prestige/leaderboard/PrestigeLeaderboardEntry.h"
#include "tool/shared/Tool.h"

class ItemList;

class Cleaner : public Tool {
    NODE(Cleaner, Tool)
public:
    static constexpr int PAGE_SIZE = 100;
    std::string boardName() const;
    void turn(int pages);
    void copy(const PrestigeLeaderboardEntry& entry, bool inShort) const;
    // Texts of the columns after the pictures.
    static std::vector<std::string> cellsOf(const PrestigeLeaderboardEntry& entry);

    void onBuilt() override;
    void onReady() override;

private:
    void update();
    void show(const std::vector<PrestigeLeaderboardEntry>& entries);
    void readOldBoard(const std::string& name, int64_t board);
    void addRow(const PrestigeLeaderboardEntry& entry);
    void choices(std::string_view list, const std::vector<std::string>& texts, size_t first,
                 std::function<void(size_t)> chosen);

    size_t mode = 0;
    int season = 8, page = 1;
    int64_t oldBoard = 0; // id of the old board that is shown; 0 for a present one
    bool showsCheats = false, twoPlayer = false, friendly = false;
    Node* grid = nullptr;
};
