// The weather over one team's land: one for all who see it. The host chooses it, strikes with lightning and lets
// acid bite; whoever joins gets what is on. Each view's backdrop has pictures of it (WeatherEffect), also
// one that comes later.
//   Worldd::of("team1")->weather()->update_weather(WeatherSystem::RAIN, seed);   // on the host
#pragma once
#include "content/weather/WeatherEffect.h"
#include "engine/math/Random.h"
#include "systems/data/SaveRecord.h"

class ParallaxBG;

class LightningStrikePosition : public Node2D { // where bolts may end
    NODE(LightningStrikePosition, Node2D)
public:
    bool kolv = false; // its roof
};

class WeatherSystem : public Node2D, public Saveable {
    NODE(WeatherSystem, Node2D)
public:
    enum Weather : int8_t {
        CLEAR = -1,
        LIGHTNING,
        FOG,
        RAIN,
        THUNDERSTORM,
        SNOW,
        METEORS,
        SPORES,
        WINDSTORM,
        ACID_RAIN
    };
    std::string teamId;
    bool enabled = false;
    int ClearPercentage = 50;
    bool Lightning = true, Fog = true, Rain = true, Snow = true, Meteors = true, Spores = true;
    double changeSeconds = 150, acidSeconds = 3; // from one to the next

    int weather() const { return present; }
    std::vector<int> get_potential_weathers(); // for one change: each draws anew
    void change();                             // on the host, to one of them
    void update_weather(int weather, uint32_t seed);

    void keep(SaveRecord& save) override; // for who joins
    void onEnter() override;
    void physicsStep(double dt) override;
    void frame(double dt) override;

private:
    struct Shown { // which backdrop has seen which effect; none if it has no place for it
        Weak<ParallaxBG> background;
        size_t kind;
        Weak<WeatherEffect> effect;
    };
    void showIn(ParallaxBG& background);
    void strike(int64_t seed);
    void bite();

    int present = CLEAR;
    uint32_t seed = 0;
    std::vector<Shown> shown;
    Random dice; // of its own: the run draws the same numbers in any weather
    double clock = 0, untilStrike = 0, untilBite = 0, harm = 0; // what the Kolv's whole numbers leave over
};
