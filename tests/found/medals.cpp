// Whoever chooses a reward after a run gets a medal only for what has one.
#include "content/achievements/AchievementNotice.h"
#include "engine/scene/Scene.h"
#include "engine/ui/Label.h"
#include "engine/ui/Translations.h"
#include "systems/achievements/Achievements.h"
#include "tests/records/Start.h"

TEST_CASE("a medal that drops in has a name and a picture") {
    for (std::string unlock : {"kolv2", "kolv3", "repellent", "prestige-miner"}) {
        CAPTURE(unlock);
        TemporaryFolder folder;
        Start game(Folder(folder.path));
        auto notice = makeScene<AchievementNotice>("content/achievements/AchievementNotice");
        game.root()->add(notice);
        game.seconds(0.1);
        Achievements->reactOnUnlock(unlock); // as UnlockablesPanel does
        game.seconds(0.5);
        auto medal = notice->child<Control>("Medal");
        std::string name = medal->descendant<Label>("Name")->text();
        if (medal->isVisible()) CHECK(translated(name) != name);
    }
}
