// Hits on a Kolv: the damage, what the attacker is told about it, repairs, and the collapse.
#include "content/kolv/CollapseShards.h"
#include "content/kolv/CracksOverlay.h"
#include "content/kolv/Foes.h"
#include "engine/render/AnimatedSprite.h"
#include "game/SaveGame.h"
#include "tests/kolv/Base.h"

namespace {
// Checks what a hit does to a Kolv's health and what follows from it: the answer to the attacker,
// self repair, cracks and the collapse. The tests write upgrades and state as data keys, call the
// Kolv's methods directly and read the result back, starting from a health of 1000. Foe keeps just
// the latest answer, so it shows the last callback of a hit and stays empty if there was none.
struct Foe : Attacker {
    Foe() { damageSource = "foe"; }
    std::string answer;
    void kolvAcceptsDamage() override { answer = "accepts"; }
    void kolvAbsorbsDamage() override { answer = "absorbs"; }
    void kolvReflectsDamage(double damage, double, double, double) override {
        answer = "reflects " + std::to_string(int(damage));
    }
};
enum class By { Projectile, Melee, Beam };
} // namespace

TEST_CASE("damage is reduced according to the kind of hit, and the attacker is told the outcome") {
    // `damage` is what the hull should lose. A shot of 20 with a reduction of 0.25 leaves 15. For
    // a beam, the two reductions count half each: 1 and 0 make 0.5, so 10 of 20 remain, while 1
    // and 1 leave nothing.
    struct {
        const char* what;
        By way;
        double raw, meleeReduction, projectileReduction, thorn, damage;
        const char* answer;
    } cases[] = {
        {"a shot", By::Projectile, 20, 0, 0.25, 0, 15, "accepts"},
        {"less than one point does no harm", By::Projectile, 0.9, 0, 0, 0, 0, "absorbs"},
        {"a reduction above 100 % lets nothing through", By::Projectile, 20, 0, 1.5, 0, 0, "absorbs"},
        {"a negative reduction adds no damage", By::Melee, 20, -0.5, 0, 0, 20, "accepts"},
        {"thorns hurt the attacker", By::Melee, 20, 0, 0, 7, 20, "reflects 7"},
        {"a parried blow comes back", By::Melee, 20, 1, 0, 0, 0, "reflects 0"},
        {"half of each reduction counts for a beam", By::Beam, 20, 1, 0, 0, 10, "accepts"},
        {"a beam without effect gets no answer", By::Beam, 20, 1, 1, 0, 0, ""},
    };
    for (auto& test : cases) {
        CAPTURE(test.what);
        Base base;
        Base::set(".kolv.meleedamagereduction", test.meleeReduction);
        Base::set(".kolv.projectiledamagereduction", test.projectileReduction);
        Base::set(".kolv.meleethorndamage", test.thorn);
        Foe foe;
        if (test.way == By::Projectile) Base::kolv()->requestProjectileDamage(int(test.raw), {}, &foe);
        if (test.way == By::Melee) Base::kolv()->requestMeleeDamage(int(test.raw), {}, &foe);
        if (test.way == By::Beam) Base::kolv()->requestBeamDamage(int(test.raw), {}, &foe);
        CHECK(Base::get(".kolv.health") == 1000 - test.damage);
        CHECK(foe.answer == test.answer);
        // The statistics count what got through, not the raw hit, and file it under the attacker's
        // damageSource: 15 for the shot of 20.
        CHECK(GameWorld->trackedDamageReceivedByTeamId["team1"]["foe"] == test.damage);
    }
}

TEST_CASE("the Kolv takes damage from its surroundings once a frame at most, and from harmful drops") {
    Base base;
    base.steps(1);
    Base::kolv()->requestEnvironmentalDamage(10, "quake");
    // This one falls into the same frame as the quake and takes nothing, so health is 990 and not
    // 980.
    Base::kolv()->requestEnvironmentalDamage(10, "rain");
    CHECK(Base::get(".kolv.health") == 990);
    Base::set(".harmfuldrops.sand", 4);
    StageManager->levelReady();
    base.steps(1);
    // Three drops at 4 points each cost 12: 990 - 12 = 978.
    Base::set(".inventory.sand", 3);
    CHECK(Base::get(".kolv.health") == 978);
}

TEST_CASE("the Kolv repairs itself after too much damage, once a wave") {
    Base base;
    Base::set(".kolv.autohealdamagethreshold", 100);
    Base::set(".kolv.autohealamount", 300);
    Foe foe;
    auto hit = [&](int damage) { Base::kolv()->requestProjectileDamage(damage, {}, &foe); };
    hit(400); // no repair before the first wave
    base.seconds(1);
    CHECK(Base::get(".kolv.health") == 600);
    Base::set(".monsters.wavepresent", true);
    CHECK(GameWorld->runStats["team1.damage_taken"].real() == 400);
    // The 400 from before the wave don't count towards the threshold. With 99 points in this wave
    // the repair has to wait, and one more point, 100 in all, sets it off.
    hit(99);
    base.seconds(1);
    CHECK(Base::get(".kolv.health") == 501);
    hit(1);
    // The repair is spread over time. From 500, about 150 of the 300 points are back after 1.5
    // seconds, and the full 300 make 800 in the end.
    base.seconds(1.5);
    CHECK(Base::get(".kolv.health") == doctest::Approx(650).epsilon(0.01));
    base.seconds(2);
    CHECK(Base::get(".kolv.health") == doctest::Approx(800));
    // Far above the threshold again, but the wave has had its repair, so health stays at 400.
    hit(400);
    base.seconds(1);
    CHECK(Base::get(".kolv.health") == doctest::Approx(400));
}

TEST_CASE("a repair is carried out each time it is written, but not by a save that is loaded") {
    Base base;
    Base::set(".kolv.health", 100);
    Base::set(".kolv.baserepair", 50);
    // Writing the same value again has to count as a second repair: 100 + 50 + 50, and then a
    // tenth of the maximum of 1000, make 300.
    Base::set(".kolv.baserepair", 50);
    Base::set(".kolv.healthfractionrepair", 0.1);
    CHECK(Base::get(".kolv.health") == 300);
    SaveGame->currentLoadingSavegame = true;
    Base::set(".kolv.baserepair", 50);
    CHECK(Base::get(".kolv.health") == 300);
    SaveGame->currentLoadingSavegame = false;
    Base::set(".kolv.reducedhealth", 60);
    // Going back from 60 to 0 leaves both values 60 higher than before the two writes: the maximum
    // rises from 1000 to 1060, and health from 300 to 360.
    Base::set(".kolv.reducedhealth", 0);
    CHECK(Base::get(".kolv.maxhealth") == 1060);
    CHECK(Base::get(".kolv.health") == 360);
}

TEST_CASE("cracks in the hull shrink by the share of the missing health that is repaired") {
    Base base;
    auto overlay = Base::kolv()->child<CracksOverlay>();
    Foe foe;
    Base::kolv()->requestProjectileDamage(600, {10, -50}, &foe);
    REQUIRE(overlay->cracks.size() == 1);
    CHECK(overlay->cracks[0].power == doctest::Approx(20.0 / 60));
    // Health was 400, so 600 were missing. A rise to 700 repairs 300 of them, and the crack loses
    // half its size.
    Base::set(".kolv.health", 700);
    CHECK(overlay->cracks[0].size == doctest::Approx(0.175));
    // Now 150 of the missing 300 come back, which halves the crack again. One that small is
    // removed although the Kolv isn't whole yet.
    Base::set(".kolv.health", 850);
    CHECK(overlay->cracks.empty());
}

TEST_CASE("a lost Kolv falls to pieces, once") {
    Base base;
    auto ruin = Base::kolv()->child<AnimatedSprite>("CollapseSprite");
    auto shards = Base::kolv()->child<CollapseShards>();
    int frames = 0;
    ruin->frameShown.connect(ruin, [&](int) { ++frames; });
    Base::kolv()->onGameLost();
    // Five shards are added per step, four in the last one, and the repeated 40 shows that no more
    // follow.
    for (int count : {6, 11, 16, 21, 26, 31, 36, 40, 40}) {
        base.steps(1);
        CHECK(shards->children().size() == size_t(count));
    }
    Base::kolv()->onGameLost();
    base.seconds(1);
    // Twelve frames, 0 to 11, have been shown in total. If the second onGameLost() started the
    // collapse again, there would be more frames and more shards.
    CHECK(frames == 12);
    CHECK(ruin->shownFrame() == 11);
    CHECK(shards->children().size() == 40);
    CHECK(!Base::kolv()->child<Node2D>("Foreground")->isVisible());
}

TEST_CASE("the nearest point of the hull is found wherever the Kolv stands") {
    Base base;
    Vec2 monster(-90, -40), there(960, 0), near = Base::kolv()->getCupolaClosestPos(monster);
    CHECK(near.distanceTo(monster) < 30);
    Base::kolv()->setPosition(there);
    // Kolv and monster are moved by the same 960, so the point found must move by 960 too. Taking
    // that off again gives the first point.
    CHECK((Base::kolv()->getCupolaClosestPos(monster + there) - there).distanceTo(near) < 0.01);
}
