// All that the boards of prestige know of each row, a hundred on a page. A press on a player's id copies it
// as an entry for the lists of the cheat detection; with Control held, the row in short.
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
    static std::vector<std::string> cellsOf(const PrestigeLeaderboardEntry& entry); // behind the pictures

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
    int64_t oldBoard = 0; // the one looked at; 0: none, or one of today
    bool showsCheats = false, twoPlayer = false, friendly = false;
    Node* grid = nullptr;
};
