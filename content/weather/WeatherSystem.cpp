/*
 * Chooses a team's weather, shows and plays it, and applies its effects. The host decides in
 * physicsStep; change picks a weather and a seed, and updateWeather makes them current and reports
 * them to the synchronizer. keep writes this state or reads it back, and reading goes through
 * updateWeather again. Each frame brings sounds and pictures in line with the present weather, so
 * they need no messages of their own. Lightning is sent as a seed from which every machine works
 * out the same strike, while acid damage is dealt by the host alone.
 */
#include "content/weather/WeatherSystem.h"
#include "content/kolv/Kolv.h"
#include "content/shared/StateSynchronizer.h"
#include "content/weather/lightning/LightningStorm.h"
#include "content/worlds/ParallaxBG.h"
#include "engine/core/ClassInfo.h"
#include "engine/scene/Scene.h"
#include "engine/scene/Tree.h"
#include "game/GameWorld.h"
#include "game/Level.h"
#include "game/Tarrows.h"
#include "game/stage/StageManager.h"
#include "systems/audio/AmbienceFade.h"
#include "systems/audio/Sound.h"
#include "systems/input/InputSystem.h"
#include "systems/logger/Logger.h"
#include "systems/network/Network.h"
#include <algorithm>
#include <cmath>

REGISTER(LightningStrikePosition, c) { c.field("kolv", &LightningStrikePosition::kolv); }
REGISTER(WeatherSystem, c) {
    using W = WeatherSystem;
    c.field("teamId", &W::teamId).field("enabled", &W::enabled).field("ClearPercentage", &W::ClearPercentage);
    c.field("Lightning", &W::Lightning).field("Fog", &W::Fog).field("Rain", &W::Rain).field("Snow", &W::Snow);
    c.field("Meteors", &W::Meteors).field("Spores", &W::Spores);
    c.field("changeSeconds", &W::changeSeconds).field("acidSeconds", &W::acidSeconds);
    c.remote("strike", &W::strike, FromHost);
}

namespace {
struct Kind {
    std::string_view scene, slot, sound;
};
// These values index KINDS, so both must keep the same order.
enum : uint8_t { STORM, BANKS, DROPS, ACID, FLAKES, STREAKS, MOTES, DUST };
constexpr Kind KINDS[] = {{"lightning/LightningStorm", "lightning", ""},
                          {"fog/Fog", "fognear", ""},
                          {"rain/Rain", "rain", "RainSound"},
                          {"acid_rain/AcidRain", "rain", "AcidSound"},
                          {"snow/Snow", "rain", "SnowSound"},
                          {"meteor/meteorshower", "meteor", ""},
                          {"spores/spores", "spores", ""},
                          {"windstorm/windstorm", "windstorm", "WindSound"}};
// Indexed by the weather's id; each row lists the kinds shown together, so a thunderstorm is rain
// plus lightning.
const std::vector<size_t> WEATHER[] = {{STORM},   {BANKS}, {DROPS}, {DROPS, STORM}, {FLAKES},
                                       {STREAKS}, {MOTES}, {DUST},  {ACID}};

// Negative ids mean no kinds at all. There is no upper check here; updateWeather refuses larger
// ids before they become present.
const std::vector<size_t>& kindsOf(int weather) {
    static const std::vector<size_t> NONE;
    return weather < 0 ? NONE : WEATHER[weather];
}
bool has(int weather, size_t kind) { return std::ranges::count(kindsOf(weather), kind); }

constexpr double LEAST_SECONDS_BETWEEN_STRIKES = 0.5, MOST_SECONDS_BETWEEN_STRIKES = 5, FLASH_CHANCE = 0.33;
constexpr double ACID_DAMAGE_PER_MINUTE = 58;
} // namespace

void WeatherSystem::onEnter() {
    if (!enabled || StageManager->isInLoadout() || StageManager->isInDeviceSelection()) return free();
    // The second team's seed is one higher, so the two teams draw different weather in the same
    // level.
    dice.setSeed(uint64_t(Level->levelSeed) + (teamId == "team2"));
    if (teamId == "team2")
        for (auto& kind : KINDS)
            if (auto sound = child<AmbienceFade>(kind.sound)) sound->setBus("World-team2");
}

// ---- choice ----

std::vector<int> WeatherSystem::getPotentialWeathers() {
    // A forced id is returned before the chance of clear weather, the season and the switches are
    // looked at, and without using up a random number.
    if (int forced = Data->ofOr("world.forcedWeatherId", CLEAR).as<int>(); forced >= 0) return {forced};
    // With ClearPercentage at 30, three draws in ten return an empty list, which change turns into
    // CLEAR.
    if (dice.real() * 100 < ClearPercentage) return {};
    // Christmas rules out rain and thunderstorms and allows snow even where Snow is off.
    bool winter = GameWorld->isChristmas, rains = Rain && !winter;
    std::vector<int> all;
    for (auto [weather, isPossible] : {std::pair(LIGHTNING, Lightning),
                                       {FOG, Fog},
                                       {RAIN, rains},
                                       {THUNDERSTORM, rains && Lightning},
                                       {SNOW, Snow || winter},
                                       {METEORS, Meteors},
                                       {SPORES, Spores}})
        if (isPossible) all.push_back(weather);
    return all;
}

void WeatherSystem::change() {
    auto candidates = getPotentialWeathers();
    int next = candidates.empty() ? int(CLEAR) : dice.pick(candidates);
    updateWeather(next, dice.whole());
}

void WeatherSystem::updateWeather(int weather, uint32_t newSeed) {
    // Has to come first, since the id is used as an index into WEATHER below.
    if (weather < CLEAR || weather >= int(std::size(WEATHER)))
        return Logger->error("there is no such weather", "WeatherSystem.update_weather",
                             Dict{{"weather", weather}});
    // Timers start only when a kind is new. Going from plain lightning to a thunderstorm keeps the
    // running countdown, and the first bite of acid comes after a full interval.
    if (has(weather, ACID) && !has(present, ACID)) untilBite = acidSeconds, harm = 0;
    if (has(weather, STORM) && !has(present, STORM)) untilStrike = MOST_SECONDS_BETWEEN_STRIKES;
    present = weather, seed = newSeed;
    // Kinds that stay get the new seed without a new fade-in. Ended ones fade out and free
    // themselves, so their entries can go at once, as can those whose background is gone.
    std::erase_if(shown, [&](Shown& one) {
        if (one.effect) has(present, one.kind) ? one.effect->setSeed(seed) : one.effect->stop();
        return !one.background || !has(present, one.kind);
    });
    if (auto sync = child<StateSynchronizer>(); sync && Network->isServer()) sync->changed();
}

void WeatherSystem::keep(SaveRecord& save) {
    // Copies are used because save either writes them or overwrites them. A loaded weather thus
    // passes the range check and sets the timers like any other.
    int weather = present;
    uint32_t itsSeed = seed;
    save("weather", weather)("seed", itsSeed);
    if (save.isReading()) updateWeather(weather, itsSeed);
}

// ---- lightning and acid ----

void WeatherSystem::physicsStep(double dt) {
    if (GameWorld->won || GameWorld->lost) return;
    bool decides = Network->isServer();
    // Without this setting first is -1, which a clock counting up from 0 never crosses, so there
    // is no extra first change.
    double first = Data->ofOr("world.initialweatherchangeseconds", -1).real(), before = clock;
    clock += dt;
    bool isFirst = before < first && clock >= first;
    // Changes whenever the clock enters a new interval: at 60 seconds, a step from 59.99 to 60.01
    // goes from 0 to 1. If the first change falls in the same step, there is still only one.
    if (decides && (isFirst || std::floor(before / changeSeconds) < std::floor(clock / changeSeconds)))
        change();

    // The countdown stands last so that it runs only on the host and only during a storm.
    if (decides && has(present, STORM) && (untilStrike -= dt) <= 0) {
        untilStrike = dice.real(LEAST_SECONDS_BETWEEN_STRIKES, MOST_SECONDS_BETWEEN_STRIKES);
        child<StateSynchronizer>()->networkRpc(remote(this, &WeatherSystem::strike, int64_t(dice.whole())),
                                               true);
    }
    if (has(present, ACID) && (untilBite -= dt) <= 0) {
        // Adding rather than setting carries the overshoot into the next interval, so bites don't
        // slowly fall behind.
        untilBite += acidSeconds;
        bite();
    }
}

// Lets lightning strike. All machines use the same random numbers for it.
void WeatherSystem::strike(int64_t seedOfStrike) {
    // pick must find the marks in the same order on every machine to choose the same one.
    std::vector<LightningStrikePosition*> marks;
    tree().each<LightningStrikePosition>(teamId + "-weather-lightningstrike",
                                         [&](auto& mark) { marks.push_back(&mark); });
    if (marks.empty()) return;
    Random its(static_cast<uint64_t>(seedOfStrike));
    auto mark = its.pick(marks);
    // A strike on the Kolv always flashes, others about one time in three. The chance is drawn
    // first, so a number is used up in either case.
    bool flashes = its.chance(FLASH_CHANCE) || mark->kolv;
    for (auto name : {"LightningSound1", "LightningSound2", "LightningSound3"})
        if (auto thunder = child<Sound>(name); thunder && !thunder->isPlaying()) {
            thunder->startSound();
            break;
        }
    if (mark->kolv) {
        InputSystem->shake(80, 1, 16, mark->globalPosition());
        child<Sound>("KolvStrikeSound")->startSound();
    }
    for (Shown& one : shown)
        if (auto storm = as<LightningStorm>(one.effect.get()))
            storm->strike(mark->globalPosition(), its, flashes);
}

void WeatherSystem::bite() {
    // Runs on every machine for the splash; the rest is for the host.
    child<Sound>("AcidSplashSound")->startSound();
    Kolv* kolv = Level->getKolv(teamId);
    if (!kolv || !Network->isServer()) return;
    // Fills in a damage per second if the team has none yet; the default gives 58 / 60, about
    // 0.967.
    if (!Data->has(teamId, ".acidrain.damage")) {
        double aMinute = Data->ofOr(teamId, ".acidrain.fixedDamagePerMinute", ACID_DAMAGE_PER_MINUTE).real();
        Data->apply(teamId, ".acidrain.damage", aMinute / 60);
    }
    harm += Data->real(teamId, ".acidrain.damage") * acidSeconds;
    // Only whole points are dealt and the rest is kept. At 0.967 per bite, the first deals 0 and
    // the second reaches 1.933, deals 1 and keeps 0.933. The tiny addition stops a sum just below
    // a whole number from losing a point to rounding.
    double whole = std::floor(harm + 1e-6);
    harm -= whole;
    kolv->requestEnvironmentalDamage(int(whole), "ACID_RAIN", kolv->globalPosition());
}

// ---- pictures ----

void WeatherSystem::frame(double) {
    // Weather is heard only if a local player belongs to this team, and not while the stage is
    // switching.
    bool isHeard = !Tarrows->local.getAllFromTeam(teamId).empty() && !StageManager->isSwitchingStage();
    for (size_t kind = 0; kind < std::size(KINDS); ++kind)
        if (auto sound = child<AmbienceFade>(KINDS[kind].sound))
            isHeard&& has(present, kind) ? sound->start() : sound->stop();
    // Asked anew each frame, so a background that appears later gets its pictures too.
    if (present != CLEAR)
        tree().each<ParallaxBG>("ParallaxBG", [this](auto& background) { showIn(background); });
}

void WeatherSystem::showIn(ParallaxBG& background) {
    if (background.isPrototype()) return;
    for (size_t kind : kindsOf(present)) {
        auto isIt = [&](Shown& one) { return one.background == &background && one.kind == kind; };
        if (std::ranges::any_of(shown, isIt)) continue;
        // Noted before the slot is checked, so a background without this slot isn't tried again
        // every frame.
        shown.push_back({&background, kind, {}});
        std::string slots = teamId + "-weather-", slot = slots + std::string(KINDS[kind].slot);
        if (!background.hasWeatherSlot(slot)) continue;
        auto effect = as<WeatherEffect>(makeScene("content/weather/" + std::string(KINDS[kind].scene)));
        shown.back().effect = effect;
        effect->join(teamId + ".weather");
        // Comes before startWeather, so that the sheets have their speeds before they fade in.
        effect->setSeed(seed);
        background.addWeatherEffectUnderSlot(effect, slot);
        effect->startWeather(background, slots);
    }
}
