// A Kolv falls while its blade is out. After that the sword must be silent.
#include "systems/audio/Sound.h"
#include "tests/sword/Duel.h"

TEST_CASE("the sword is silent after its Kolv has fallen with the blade out") {
    Duel duel;
    duel.hold({}, 1);
    duel.seconds(0.4);
    REQUIRE(duel.sword->extending);
    tree().each<LossListener>("lostL", [](auto& each) { each.onGameLost(); });
    duel.sword->stop(); // the player loses control of the sword
    duel.seconds(3);
    for (auto name : {"MoveSound", "RetractingSound"}) {
        auto sound = duel.sword->child<Sound>(name);
        CHECK_MESSAGE((!sound->isPlaying() || sound->isResting()), name);
    }
}
