/*
 * Sends the player's progress if it differs from the last upload, then shows the leaderboard of
 * friends. The requests go out in start, while the answers come back through the signals connected
 * in onReady, so onReady must have run by then. Both show and the failure handler end in write,
 * which switches between message and list.
 */
#include "stages/loadout/AssignmentLeaderboard.h"
#include "engine/core/Text.h"
#include "engine/ui/GridBox.h"
#include "game/GameWorld.h"
#include "gui/platform/gamertag/GamerTagLabel.h"
#include "systems/logger/Logger.h"
#include "systems/platform/CloudServices.h"
#include "systems/platform/Platform.h"
#include "systems/style/Style.h"

REGISTER(AssignmentLeaderboard, c) {}

namespace {
const std::string BOARD = "assignment_badges";
// Answers are matched by the name of the board, so those about other boards are ignored.
bool isOurs(const Dict& answer) { return answer.get("name") == Value(BOARD); }
} // namespace

void AssignmentLeaderboard::onReady() {
    CloudServices->friendLeaderboardLoaded.connect(this, &AssignmentLeaderboard::show);
    CloudServices->loadLeaderboardFailed.connect(this, [this](const std::string& reason) {
        Logger->warn(reason, "AssignmentLeaderboard");
        write("leaderboard.failed");
    });
    CloudServices->scoreSubmitted.connect(this, [](const Dict& answer) {
        // The score counts as uploaded only once an answer arrives, so without one the next panel
        // to start sends it again.
        if (isOurs(answer)) GameWorld->lastUploadedAssignmentScore = GameWorld->getAssignmentProgress();
    });
}

// The number of badges is sent only if the player allows online services.
void AssignmentLeaderboard::start() {
    if (std::exchange(done, true)) return;
    if (!GameWorld->isAllowOnlineMultiplayer()) return write("leaderboard.needsOnlineServices");
    write("leaderboard.loading");
    int badges = GameWorld->getAssignmentProgress();
    if (badges != GameWorld->lastUploadedAssignmentScore)
        CloudServices->submitScore(BOARD, {std::to_string(badges)}, "");
    CloudServices->getFriendLeaderboard(BOARD, 0);
}

void AssignmentLeaderboard::write(const std::string& message) {
    auto label = descendant<Label>("ErrorLabel");
    label->setText(message);
    // An empty message stands for a filled list: the label hides and the grid appears. With any
    // other message it is the other way round.
    label->setVisible(!message.empty());
    descendant<Control>("GridContainer")->setVisible(message.empty());
}

// Shows the best players, and this player's own entry whatever its place.
void AssignmentLeaderboard::show(const Dict& board) {
    constexpr int SHOWN_PLACES = 5;
    int place = 0;
    if (!isOurs(board)) return;
    // Rows of an earlier answer are freed at once, so the grid holds only new ones when it is
    // tested for emptiness at the end.
    auto grid = descendant<GridBox>("GridContainer");
    while (!grid->children().empty()) grid->children().back()->freeNow();
    for (auto& row : board.get("entries").list()) {
        const Dict& entry = row.dict();
        bool isOwn = entry.get("entity_id") == Value(CloudServices->getEntityId());
        // Skipped entries count too, and the loop goes on because the player's own entry may come
        // later. If it is in place 8, the rows shown are 1 to 5 and 8.
        if (++place > SHOWN_PLACES && !isOwn) continue;
        std::string look = isOwn ? "Highlighted" : "";
        auto name = grid->add(make<GamerTagLabel>());
        name->iconSize = 40;
        // A player's name is not a key and must be shown as it is.
        name->setTranslates(false);
        name->setGamerTag(GamerTagLabel::onBoard(entry.get("display_name").text(), isOwn),
                          Platform->getPlatformId());
        name->setExpand({1, 0});
        name->setLook("font", Value("gui/fontsettings/NormalFontSettings" + look));
        auto badges = grid->add(make<Label>());
        badges->setTranslates(false);
        badges->setText(std::to_string(entry.get("Score").whole()));
        badges->setLook("font", Value("gui/fontsettings/NumbersFontSettings" + look));
    }
    write(grid->children().empty() ? "leaderboard.empty" : "");
    Style->init(grid);
}
