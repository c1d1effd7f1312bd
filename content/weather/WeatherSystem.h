// The weather over one team's land, the same for all players. The host chooses it, and decides when lightning
// strikes and acid does damage. Each view's backdrop shows the pictures (WeatherEffect).
//   Worldd::of("team1")->weather()->updateWeather(WeatherSystem::RAIN, seed);    // on the host
#pragma once
#include "content/weather/WeatherEffect.h"
#include "engine/math/Random.h"
#include "systems/data/SaveRecord.h"

class ParallaxBG;

class LightningStrikePosition : public Node2D { // a place where bolts may end
    NODE(LightningStrikePosition, Node2D)
public:
    bool kolv = false; // true if this place is the roof of the Kolv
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
    // Seconds between changes of the weather, and between two hits of acid.
    double changeSeconds = 150, acidSeconds = 3;

    int weather() const { return present; }
    std::vector<int> getPotentialWeathers(); // for the next change, all equally likely; empty: clear
    void change();                           // on the host: picks one of the potential weathers
    void updateWeather(int weather, uint32_t seed);

    void keep(SaveRecord& save) override; // only for clients: saves don't contain the weather
    void onEnter() override;
    void physicsStep(double dt) override;
    void frame(double dt) override;

private:
    struct Shown { // what a backdrop shows; `effect` is none if the backdrop has no slot for it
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
    Random dice; // separate from the run's random numbers, which must not depend on the weather
    // `harm`: the fraction of damage left over, as the Kolv takes whole points.
    double clock = 0, untilStrike = 0, untilBite = 0, harm = 0;
};
