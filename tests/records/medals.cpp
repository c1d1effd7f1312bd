// The notices that tell players which achievements they have earned.
#include "content/achievements/AchievementNotice.h"
#include "engine/scene/Scene.h"
#include "engine/ui/Label.h"
#include "engine/ui/Picture.h"
#include "engine/ui/Translations.h"
#include "systems/achievements/Achievements.h"
#include "tests/modes/Arena.h"
#include "tests/records/Start.h"

TEST_CASE("achievements are shown one after the other, and stay earned after a restart") {
    TemporaryFolder folder;
    {
        Start game(Folder(folder.path));
        auto notice = makeScene<AchievementNotice>("content/achievements/AchievementNotice");
        game.root()->add(notice);
        auto medal = notice->child<Control>("Medal");
        // The label may keep its text while the medal is hidden, so the name counts only if the
        // medal is visible.
        auto name = [&] { return medal->isVisible() ? medal->descendant<Label>("Name")->text() : "none"; };
        game.seconds(0.1);
        CHECK(name() == "none");
        // MINE_ALL is triggered twice but may be shown only once: after the two different notices
        // the medal has to be gone.
        for (auto id : {"MINE_ALL", "TARROW_BOTTOM", "MINE_ALL"}) Achievements->triggerIfOpen(id);
        game.seconds(0.5);
        CHECK(name() == "achievement.mine_all");
        CHECK(medal->position().y > -40);
        game.seconds(5);
        CHECK(name() == "achievement.tarrow_bottom");
        game.seconds(6);
        CHECK(name() == "none");
        for (auto& [id, picture] : notice->pictures) {
            CAPTURE(id.text());
            CHECK(Texture::exists(picture.text()));
        }
        CHECK(notice->pictures.size() == 47);
    }
    // The first game has ended with its block, so this one can know of the achievement only from
    // the files in the shared folder. `isOpen` means that it can still be earned.
    Start again(Folder(folder.path), 2);
    CHECK_FALSE(Achievements->isOpen("MINE_ALL"));
}

TEST_CASE("an unlocked thing shows its achievement with a translated name, or nothing if it has none") {
    struct {
        std::string unlock;
        bool hasAchievement;
    } cases[] = {{"world2", true},          {"kolv2", true},  {"prestige", true},
                 {"orchard-battle2", true}, {"kolv3", false}, {"prestige-miner", false}};
    for (auto& [unlock, hasAchievement] : cases) {
        CAPTURE(unlock);
        // Each case gets a fresh folder, or an achievement earned in one case would already be
        // closed in a later one.
        TemporaryFolder folder;
        Start game(Folder(folder.path));
        auto notice = makeScene<AchievementNotice>("content/achievements/AchievementNotice");
        game.root()->add(notice);
        game.seconds(0.1);
        Achievements->reactOnUnlock(unlock); // as UnlockablesPanel does
        game.seconds(0.5);
        auto medal = notice->child<Control>("Medal");
        std::string name = medal->descendant<Label>("Name")->text();
        CHECK(medal->isVisible() == hasAchievement);
        // The label holds a key. Translating a key that has no text gives the key back, so a
        // difference proves that there is a text.
        if (hasAchievement) CHECK(translated(name) != name);
    }
}

TEST_CASE("whoever wins in a land reads a translated notice, or none") {
    for (std::string land : {"world4", "world5"}) {
        CAPTURE(land);
        // `spoil` changes the start data to put the loadout in the wanted land, and copies `land`
        // for that. Without monsters nothing can end the run before the relic is given.
        Arena arena({.mode = "relichunt",
                     .config = {{"world-modifiers", List{"worldmodifiernomonsters"}}},
                     .seats = 1,
                     .spoil = [=](LevelStartData& start) { start.loadout->worldId = land; }});
        auto notice =
            tree().root()->add(makeScene<AchievementNotice>("content/achievements/AchievementNotice"));
        auto medal = notice->child<Control>("Medal");
        arena.apply("team1.inventory.relic", 1);
        // A notice is visible for a few seconds only, so the label is checked after each of the 40
        // seconds instead of once at the end. A land without a notice passes, as the medal then
        // stays hidden.
        for (int second = 0; second < 40; ++second) {
            arena.seconds(1), arena[0];
            std::string name = medal->descendant<Label>("Name")->text();
            if (medal->isVisible()) CHECK(translated(name) != name);
        }
    }
}
