// Brings small life near the players: the host chooses what comes where, and each machine lets it live.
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
    double seconds = 0.4; // from one look around to the next

    void bring(std::string_view kind, const Tarrow& tarrow); // for developers, on the host
    int count(size_t kind);                                  // that live, as far as the host knows
    // As the host says.
    void spawn(int kind, Vec2 position, double rotation, int64_t uid, Vec2i cell, int drop);

    void onEnter() override;
    void physicsStep(double dt) override;

private:
    using Tiles = std::vector<Tile*>;
    using Ring = std::map<std::string, Tiles, std::less<>>; // by biome
    struct Announced {                                      // on the host, which may show none itself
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
    void leaveIfUnwanted(); // each player may do without them
    void lookAround();
    Ring ringAbout(const Tarrow& tarrow) const;
    void lookAbout(const Tarrow& tarrow, const std::vector<Carryable*>& drops);
    std::vector<Carryable*> getDropsNearTarrow();
    Tile* getFreeTile(const Tiles& tiles, Vec2i offset) const;
    void choose(size_t kind, Tiles tiles, const std::vector<Carryable*>& drops);
    void besideDrops(size_t kind, const Tiles& tiles, const std::vector<Carryable*>& drops);
    bool announce(size_t kind, const Place& place); // false if there are enough

    std::vector<Announced> announced;
    Shared<Material> look; // in the light of the mine
    Random dice;           // of its own: the run draws the same numbers without them
    double clock = 0, untilLook = 0;
};
