// A Kolv that falls while its blade is out: nothing of the sword is heard over the ruins.
#include "systems/audio/Sound.h"
#include "tests/sword/Duel.h"

TEST_CASE("who falls with the blade out leaves a silent ruin") {
    Duel duel;
    duel.hold({}, 1);
    duel.seconds(0.4);
    REQUIRE(duel.sword->extending);
    tree().each<LossListener>("lostL", [](auto& each) { each.onGameLost(); });
    duel.sword->stop(); // its player's keys are taken away
    duel.seconds(3);
    for (auto name : {"MoveSound", "RetractingSound"}) {
        auto sound = duel.sword->child<Sound>(name);
        CHECK_MESSAGE((!sound->isPlaying() || sound->isResting()), name);
    }
}
