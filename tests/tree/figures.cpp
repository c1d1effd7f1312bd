// The figures that upgrades name must agree with what the game then does.
#include "content/map/generation/TileDataGenerator.h"
#include "content/shared/WaveDelay.h"
#include "content/techtree/InPlay.h"
#include "content/techtree/TechTexts.h"
#include "engine/core/Text.h"
#include "engine/ui/Translations.h"
#include "game/RunState.h"
#include "systems/data/Data.h"
#include "tests/modes/Arena.h"

namespace {
// An unknown id ends the test here, before the empty result could be dereferenced. The reference
// points into the current world's records.
const Upgrade& record(std::string_view id) {
    auto found = GameWorld->upgrades.find(id);
    REQUIRE(found);
    return **found;
}
} // namespace

TEST_CASE("the repellent's text says for how long it will hold the wave back, with all rules of the run") {
    for (auto rule : {"", "worldmodifierlongtime", "worldmodifierhyperactive"})
        for (int waves : {0, 12}) {
            CAPTURE(rule);
            CAPTURE(waves);
            Arena arena({"relichunt", {{"world-modifiers", List{rule}}}, 1, 1});
            arena[0];
            GameWorld->addUpgrade("repellent", "team1");
            Data->apply("team1.monsters.cycle", waves);
            // Twelve waves give 15 * 12^0.7 - (14 + 24), about 47.4. Without waves the formula
            // would give -14, so that case is set to 0.
            Data->apply("team1.monsters.additionalcycletime",
                        waves ? 15 * std::pow(waves, 0.7) - (14 + 2 * waves) : 0);
            arena.steps(3);
            arena[0];
            GameWorld->addUpgrade("repellentdelay1", "team1");
            double real =
                waveDelay(Data->real("team1.repellent.wavedelay"), GameWorld->getTimeBetweenWaves("team1"));
            std::string text =
                inPlay(translated("upgrades.repellentdelay1.desc"), record("team1.repellentdelay1"));
            // The number is read from the first digit on, and stod stops where it ends. A text
            // without digits makes substr throw, which fails the test too.
            double told = std::stod(text.substr(text.find_first_of("0123456789")));
            CHECK_MESSAGE(told == doctest::Approx(real).epsilon(0.1), text, " In play: ", real);
        }
}

TEST_CASE("the panel of Resonance says how much more damage the hammers do") {
    Arena arena({"relichunt", {}, 1, 1});
    arena[0];
    GameWorld->addUpgrade("shockwave", "team1");
    GameWorld->addUpgrade("shockwavedamage", "team1");
    std::string shown;
    // The line break after each value keeps the end of one row and the start of the next from
    // forming a figure together.
    for (auto& row : TechTexts({}, "team1", "player1").rowsOf("team1.shockwavedamage"))
        shown += row.after + "\n";
    CHECK_MESSAGE(shown.find("50%") != shown.npos, shown);
}

TEST_CASE("upgrades name the number of hits that iron takes in real mines") {
    Night night;
    night.start();
    auto upgrade = GameWorld->upgrades.find("player1.drill1");
    REQUIRE(upgrade);
    // The template yields both figures in one text: "5/2" would be read as 5 before and 2 after
    // the purchase.
    std::string text = inPlay("{before}/{after}", **upgrade);
    double before = std::stod(text), after = std::stod(text.substr(text.find('/') + 1));

    double hits = 0, betterHits = 0, count = 0;
    double health = Data->real("map.tileBaseHealth") + Data->real("map.ironAdditionalHealth");
    for (int seed = 1; seed <= 5; ++seed) {
        MapArchetype archetype = MapArchetype::load("regular-medium").value();
        archetype.ensureNoiseExists();
        TileDataGenerator generator;
        generator.init(archetype, seed, "team1");
        generator.generate();
        MapData mine = *generator.popTileData();
        for (Vec2i cell : mine.getResourceCellsById(TILE_IRON)) {
            if (mine.getBiomev(cell) != 0) continue; // the uppermost layer
            double factor = Data->real("map.hardnessMultiplier", std::to_string(mine.getHardnessv(cell)));
            // A rest of health costs a whole hit. A tile with 9 health takes 5 hits at 2 damage
            // each, and 2 hits at 5.
            hits += std::ceil(std::round(health * factor) / 2);
            betterHits += std::ceil(std::round(health * factor) / 5);
            ++count;
        }
    }
    // The average over five mines may differ by about a fifth. If no iron were found, 0 / 0 would
    // give NaN, which fails both checks.
    CHECK(before == doctest::Approx(hits / count).epsilon(0.2));
    CHECK(after == doctest::Approx(betterHits / count).epsilon(0.2));
}
