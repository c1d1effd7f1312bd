// Creates critters (Critter.h) near the players. The host chooses their kinds and places, and each machine
// simulates its own copies.
#pragma once
#include "engine/math/Random.h"
#include "engine/render/Material.h"
#include "engine/scene/Node2D.h"
#include <map>

class Carryable;
class Critter;
class Tarrow;
class Tile;
class Map;

class Critters : public Node2D {
    NODE(Critters, Node2D)
public:
    double seconds = 0.4; // pause between two searches for places where critters can appear

    void bring(std::string_view kind, const Tarrow& tarrow); // a cheat, for the host only
    int count(size_t kind);                                  // how many live, as far as the host knows
    // Creates a critter that the host has announced.
    void spawn(int kind, Vec2 position, double rotation, int64_t uid, Vec2i cell, int drop);

    void onEnter() override;
    void physicsStep(double dt) override;

private:
    using Tiles = std::vector<Tile*>;
    using Ring = std::map<std::string, Tiles, std::less<>>; // tiles by biome
    // A critter that the host has announced to all machines. The host counts these instead of its own copies,
    // as its player may have switched critters off.
    struct Announced {
        size_t kind;
        double until;
        bool isHere;
        Weak<Critter> critter;
    };
    struct Place {
        Vec2 position;
        double rotation = 0;
        Vec2i cell{};
        int drop = -1;
    };
    Map* map() const;
    void leaveIfUnwanted(); // each player can switch critters off in the options
    void lookAround();
    Ring ringAbout(const Tarrow& tarrow) const;
    void lookAbout(const Tarrow& tarrow, const std::vector<Carryable*>& drops);
    std::vector<Carryable*> getDropsNearTarrow();
    Tile* getFreeTile(const Tiles& tiles, Vec2i offset) const;
    void choose(size_t kind, Tiles tiles, const std::vector<Carryable*>& drops);
    void besideDrops(size_t kind, const Tiles& tiles, const std::vector<Carryable*>& drops);
    bool announce(size_t kind, const Place& place); // false if there are enough critters of this kind

    std::vector<Announced> announced;
    Shared<Material> look; // lets the mine's lamps light the critters
    Random dice;           // separate from the run's random numbers, which must not depend on critters
    double clock = 0, untilLook = 0;
};
