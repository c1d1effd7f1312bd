// The weather of each team: which kinds there are, when it changes, what it does, and who sees it.
#include "content/kolv/Kolv.h"
#include "content/view/ViewportContainer.h"
#include "content/weather/WeatherSystem.h"
#include "content/weather/lightning/LightningStorm.h"
#include "content/weather/meteor/MeteorShower.h"
#include "content/weather/snow/SnowFall.h"
#include "content/worlds/ParallaxBG.h"
#include "content/worlds/Worldd.h"
#include "engine/render/Line.h"
#include "engine/ui/ColourRect.h"
#include "game/CameraBase.h"
#include "game/Tarrows.h"
#include "systems/audio/Sound.h"
#include "systems/network/Lobby.h"
#include "tests/Trip.h"
#include "tests/level/Night.h"
#include <ranges>

namespace {
// Finds the weather anew on each call, so in a test with several machines it is that of the
// machine selected last.
WeatherSystem& weather() { return *Worldd::of("team1")->weather(); }
// Lists the effects as text, with the names of each view sorted and closed by a bar. Two views
// with rain give "Rain | Rain | ", and a view without effects gives a bar alone. Sorting makes the
// result independent of the order in the group.
std::string effects() { // effects that aren't fading out, by view
    std::string all;
    tree().each<ParallaxBG>("ParallaxBG", [&](auto& background) {
        // Prototypes aren't views, and would add a bar too many.
        if (background.isPrototype()) return;
        std::vector<std::string> names;
        // The group holds the effects of all views, so each background picks those that it is
        // above.
        for (Node* effect : tree().group("team1.weather"))
            if (background.isAbove(effect) && !effect->isDying())
                names.push_back(effect->scenePath().substr(effect->scenePath().rfind('/') + 1));
        std::ranges::sort(names);
        for (auto& name : names) all += name + " ";
        all += "| ";
    });
    return all;
}
// Keeps the weather from changing by itself.
void holdSky() { Data->apply("world.initialweatherchangeseconds", 1e6); }
// A weather of -1 forces nothing.
void force(int weather) { Data->apply("world.forcedWeatherId", weather); }
} // namespace

TEST_CASE("the weather is chosen from the kinds that the land and the season allow") {
    Night night;
    night.start();
    WeatherSystem& system = weather();
    using List = std::vector<int>;
    // Each case sets all of the flags, so nothing is carried over from the case before.
    struct Case {
        const char* what;
        int clear, forced;
        bool december, rain, snow;
        List candidates;
    };
    // In December kinds 2 and 3 drop out although rain is allowed, and 4 stays although snow
    // isn't. A clear percentage of 100 leaves no candidates, but a forced kind beats both that and
    // the flags.
    const Case cases[] = {{"all", 0, -1, false, true, true, {0, 1, 2, 3, 4, 5, 6}},
                          {"December", 0, -1, true, true, false, {0, 1, 4, 5, 6}},
                          {"no rain", 0, -1, false, false, false, {0, 1, 5, 6}},
                          {"always fine", 100, -1, false, true, true, {}},
                          {"forced", 100, 8, false, false, false, {8}}};
    for (auto& c : cases) {
        INFO(c.what);
        system.ClearPercentage = c.clear, system.Rain = c.rain, system.Snow = c.snow;
        system.Lightning = system.Fog = system.Meteors = system.Spores = true;
        GameWorld->isChristmas = c.december;
        force(c.forced);
        CHECK(system.getPotentialWeathers() == c.candidates);
    }
    GameWorld->isChristmas = false;
    // A kind that doesn't exist must give one error and a clear sky.
    system.updateWeather(40, 1);
    CHECK(night.takeErrors().size() == 1);
    CHECK(system.weather() == WeatherSystem::CLEAR);
}

TEST_CASE("the weather changes after 40 seconds of a run, and then after 150, 300 and so on") {
    Night night;
    night.startForTwo();
    std::vector<int> changes;
    // Until the first change the weather is -1, the value that "before" starts with, so the start
    // itself isn't counted.
    for (int second = 3, before = -1; second < 305; ++second) {
        // The forced kind switches at 100 and 200, between the changes expected at 40, 150 and
        // 300. So each change brings another kind and can be noticed: -1 to 0, 0 to 1, 1 to 2.
        force(second < 100 ? 0 : second < 200 ? 1 : 2);
        night.seconds(1);
        if (weather().weather() != before) changes.push_back(second);
        before = weather().weather();
    }
    REQUIRE(changes.size() == 3);
    // The weather is looked at once a second, so a change can be seen up to a second off.
    CHECK(std::abs(changes[0] - 40) <= 1);
    CHECK(std::abs(changes[1] - 150) <= 1);
    CHECK(std::abs(changes[2] - 300) <= 1);
}

TEST_CASE("each view has the weather, and what two weathers share goes on") {
    Night night;
    night.startForTwo();
    holdSky();
    weather().updateWeather(WeatherSystem::THUNDERSTORM, 7);
    night.steps(2);
    CHECK(effects() == "LightningStorm Rain | LightningStorm Rain | ");
    // The rain is remembered by address, to prove later that it went on and wasn't replaced by new
    // rain.
    std::vector<Node*> rain;
    for (Node* effect : tree().group("team1.weather"))
        if (effect->name().starts_with("Rain")) rain.push_back(effect);
    weather().updateWeather(WeatherSystem::RAIN, 8);
    night.seconds(4);
    CHECK(effects() == "Rain | Rain | ");
    // This compares the whole group, with effects that are fading out. So after four seconds the
    // lightning must be gone entirely.
    CHECK(rain == std::vector<Node*>(tree().group("team1.weather")));
    weather().updateWeather(WeatherSystem::CLEAR, 0);
    night.seconds(1);
    weather().updateWeather(WeatherSystem::RAIN, 9); // new rain begins while the old one fades
    night.seconds(4);
    CHECK(effects() == "Rain | Rain | ");
    // Every kind up to acid rain must start after any fading remains of the one before.
    for (int any = 0; any <= WeatherSystem::ACID_RAIN; ++any) {
        weather().updateWeather(any, 3);
        night.seconds(6);
        CHECK(weather().weather() == any);
    }
}

TEST_CASE("lightning strikes only at its marks, and sometimes at the Kolv's roof") {
    Night night;
    night.start();
    holdSky();
    weather().updateWeather(WeatherSystem::LIGHTNING, 7);
    // The marks are read once, and the first of them is taken for the one on the roof.
    std::vector<Vec2> marks;
    tree().each<LightningStrikePosition>("team1-weather-lightningstrike",
                                         [&](auto& mark) { marks.push_back(mark.globalPosition()); });
    CHECK(marks.size() == 12);
    int strikes = 0, roof = 0;
    // 7200 steps of a sixtieth of a second make two minutes. The last bolt seen is kept from round
    // to round.
    for (Node* last = nullptr; auto step : std::views::iota(0, 120 * 60)) {
        night.steps(1);
        // Looking at every sixth step, ten times a second, is enough to find the bolts.
        if (step % 6) continue;
        auto storm = as<LightningStorm>(tree().group("team1.weather")[0]);
        Line* bolt = nullptr;
        // A bolt is a line with more than two points. If there are several, the last child counts.
        for (auto& node : storm->children())
            if (auto line = as<Line>(node.get()); line && line->points.size() > 2) bolt = line;
        // A bolt stays for more than one look, and must be counted only once.
        if (!bolt || bolt == last) continue;
        last = bolt;
        // Points are relative to the bolt, while the marks were stored in global coordinates.
        Vec2 end = bolt->toGlobal(bolt->points.back());
        CHECK(std::ranges::any_of(marks, [&](Vec2 mark) { return mark.distanceTo(end) < 2; }));
        ++strikes, roof += end.distanceTo(marks[0]) < 2;
    }
    MESSAGE(strikes << " strikes in two minutes, " << roof << " of them into the roof");
    CHECK(strikes > 25);
    CHECK(roof > 0);
}

TEST_CASE("meteors burst, stand still in a pause and go with their shower, and ice thaws after snow") {
    Night night;
    night.start();
    holdSky();
    weather().updateWeather(WeatherSystem::METEORS, 7);
    // Collects the meteors anew each time, since those found earlier may be gone by then.
    auto flying = [] {
        std::vector<Meteor*> all;
        for (Node* shower : tree().group("team1.weather"))
            for (auto& node : shower->children())
                if (auto meteor = as<Meteor>(node.get())) all.push_back(meteor);
        return all;
    };
    int bursts = 0;
    for (int i = 0; i < 300; ++i) {
        night.seconds(0.1);
        // Adds up sightings and not meteors: a burst that is visible in three looks counts three
        // times.
        for (Meteor* meteor : flying()) bursts += meteor->child<Node2D>("Burst")->isVisible();
        CHECK(flying().size() < 12);
    }
    CHECK(bursts > 5);
    REQUIRE(!flying().empty());
    GameWorld->pause(true);
    // The pause gets two steps to take hold before the place is noted.
    night.steps(2);
    Vec2 place = flying().back()->position();
    night.seconds(1);
    CHECK(flying().back()->position() == place);
    GameWorld->unpause();
    weather().updateWeather(WeatherSystem::SNOW, 7);
    // Ten seconds are enough for the shower to go with all its meteors, which leaves the snow as
    // the first effect in the group.
    night.seconds(10);
    CHECK(flying().empty());

    auto snow = as<SnowFall>(tree().group("team1.weather")[0]);
    auto ice = snow->descendant<ColourRect>("Overlay");
    // The ice can't be seen until something freezes.
    CHECK(!ice->isVisible());
    snow->freeze(0.5);
    night.steps(2);
    CHECK(ice->material()->get<double>("strength") == doctest::Approx(0.5).epsilon(0.05));
    weather().updateWeather(WeatherSystem::CLEAR, 0);
    // The ice is read while its snow goes away, and must thaw meanwhile from about 0.5 to less
    // than 0.3.
    night.seconds(2);
    CHECK(ice->material()->get<double>("strength") < 0.3);
}

TEST_CASE("acid rain does the same damage for one player as for four, and none in a pause") {
    for (int players : {1, 4}) {
        CAPTURE(players);
        Night night;
        if (players > 1) Network->multiplayerMode = OFFLINE_SPLITSCREEN;
        // A single player may use any device. Four players get devices 0 to 3.
        for (int device = 0; device < players; ++device) Lobby->simpleAdd(players > 1 ? device : ANY_DEVICE);
        night.start();
        holdSky();
        // Puts off the waves for longer than the test lasts, about 85 seconds, so that only the
        // rain can harm the Kolv.
        Data->apply("monsters.waveinterval", 500), Data->apply("team1.monsters.wavecooldown", 500);
        night.seconds(4);
        weather().updateWeather(WeatherSystem::ACID_RAIN, 1);
        night.steps(2);
        // There is one bar for each view, so four players do have four views of the rain. Their
        // number must not multiply the damage.
        CHECK(std::ranges::count(effects(), '|') == players);
        double before = Data->real("team1.kolv.health");
        night.seconds(60.5);
        // The tolerance admits about 56 to 60. Damage done once for each of four views would be
        // near 232.
        CHECK(before - Data->real("team1.kolv.health") == doctest::Approx(58).epsilon(0.035));
        GameWorld->pause(true);
        // One value serves both for the pause and for the time after the game is won: neither may
        // cost any health.
        before = Data->real("team1.kolv.health");
        night.seconds(10);
        GameWorld->unpause();
        GameWorld->won = true;
        night.seconds(10);
        CHECK(Data->real("team1.kolv.health") == before);
    }
}

TEST_CASE("all machines show and hear the same storm, also after players have joined or left") {
    // Machine 0 is the host. An index into the trip selects the machine on which the services, the
    // tree and the helpers above then work.
    Trip trip(2, {.delay = 0.1, .loss = 0.05});
    REQUIRE(trip.reach(LOADOUT_STAGE_SYNC));
    // The third machine gets a second player, and so a second view.
    trip[2];
    Lobby->simpleAdd(1);
    trip.seconds(1);
    trip[0].tap("ui_accept");
    REQUIRE(trip.reach(LEVEL_STAGE_SYNC));
    trip.seconds(3);
    trip[0];
    holdSky();
    // The weather is set on the host alone, and has to reach the others over the line.
    weather().updateWeather(WeatherSystem::THUNDERSTORM, 7);
    trip.seconds(1);
    // This machine joins in the middle of the storm, and must be told of weather that began before
    // it came.
    size_t late = trip.join();
    REQUIRE(trip.reach(LEVEL_STAGE_SYNC));
    trip.seconds(1); // the line may lose the news of the weather once
    const std::string one = "LightningStorm Rain | ";
    // Selects the machine first, and then lists the effects there.
    auto seen = [&](size_t machine) { return trip[machine], effects(); };
    CHECK(seen(0) == one);
    CHECK(seen(1) == one);
    CHECK(seen(2) == one + one);
    CHECK(seen(late) == one);

    trip[2];
    // The second player leaves by a request from machine 2 to the host. The remaining view must
    // keep its storm.
    remote(Lobby.get(), &LobbyService::remove, -1, int(Tarrows->local.getCount())).toHost();
    trip.seconds(1);
    CHECK(seen(2) == one);
    CHECK(Tarrows->local.getCount() == 1);
    CHECK(weather().weather() == WeatherSystem::THUNDERSTORM);

    // The first lightning of the next storm hits the Kolv. Each machine must hear and feel it once.
    trip[0];
    weather().updateWeather(WeatherSystem::CLEAR, 0);
    // The old storm needs time to fade, or its thunder could be counted with the new one.
    trip.seconds(3);
    // One counter for each machine, with the state at the last step beside it.
    std::vector<int> heard(trip.size()), felt(trip.size());
    std::vector<bool> plays(trip.size()), shakes(trip.size());
    for (size_t machine = 0; machine < trip.size(); ++machine) {
        trip[machine];
        // Every mark counts as one on the Kolv, on each machine, so the very first strike is a hit
        // wherever it lands.
        tree().each<LightningStrikePosition>("team1-weather-lightningstrike",
                                             [](auto& mark) { mark.kolv = true; });
    }
    trip[0];
    weather().updateWeather(WeatherSystem::LIGHTNING, 8);
    // Waits at most ten seconds for the strike.
    for (int left = 10 * 60; left > 0; --left) {
        trip.steps(1);
        for (size_t machine = 0; machine < trip.size(); ++machine) {
            trip[machine];
            bool cracks = weather().child<Sound>("KolvStrikeSound")->isPlaying(), moves = false;
            tree().each<CameraBase>("cameras",
                                    [&](auto& camera) { moves = moves || camera.offset() != Vec2(); });
            // Only the step from silence to sound counts, and likewise from a still camera to a
            // moving one. A sound that plays for 50 steps is therefore heard once.
            heard[machine] += cracks && !plays[machine], felt[machine] += moves && !shakes[machine];
            plays[machine] = cracks, shakes[machine] = moves;
        }
        trip[0];
        // Once the host has heard the strike, the sky clears before a second one can come, and
        // three more seconds let the news reach the other machines. The check for a clear sky
        // keeps this from happening again, which would set the countdown back at each step.
        if (heard[0] > 0 && weather().weather() != WeatherSystem::CLEAR)
            weather().updateWeather(WeatherSystem::CLEAR, 0), left = 3 * 60;
    }
    for (size_t machine = 0; machine < trip.size(); ++machine) {
        CAPTURE(machine);
        // A 0 would mean that the strike was lost on the way, and a 2 that it was played twice.
        CHECK(heard[machine] == 1);
        CHECK(felt[machine] == 1);
    }
}
