// One revealed, solid cell of the mine: takes hits, shows cracks, breaks.
#pragma once
#include "engine/physics/TileGrid.h"

class Map;
class Sprite;
class Tiles;
class Tween;

class Tile : public TileBody {
    NODE(Tile, TileBody)
public:
    std::string type; // "dirt", "iron" ...
    int maxHealth = 1, layer = 0, hardness = 0;
    double health = 0, hardnessMultiplier = 1;
    double maxDamagePerHit = -1; // below 0: no limit
    double richness = 0;         // expected number of drops
    Vec2i coord;
    std::string biome;
    Vec2 lastDamageFrom;
    std::string brokenBy; // the team, once the health is gone
    std::string tileOverlayType;
    Weak<Node> tileOverlay;
    bool exploded = false;

    Signal<Vec2, double, std::string, std::string>
        tileHit; // emitted only for hits made on this peer: direction, damage, team, kind of Tarrow

    void setType(const std::string& type);
    int usualHealth() const; // health of a new tile of this kind, by the present rules
    // Expected number of drops of a new tile of this kind, by the present rules; none if it holds no ore.
    std::optional<double> usualRichness() const;
    void hit(Vec2 dir, double dmg, const std::string& teamId = "", const std::string& tarrowTechId = "");
    void remoteHit(Vec2 dir, double dmg, const std::string& teamId, const std::string& tarrowTechId = "");
    void emitDestroyed(const std::string& teamId, const std::string& tarrowTechId = "");
    double relativeHealth() const;
    void dripIfOpen(); // lets water drip if there is room below the tile
    void setColliderDisabled(bool disabled) { setOff(disabled); }

    void setTileOverlay(const std::string& overlayType, const std::string& teamId = "", int overlaySeed = -1);
    void removeTileOverlay();
    Node* getTileOverlay() const { return tileOverlay; }
    bool hasTileOverlay() const { return !tileOverlayType.empty(); }
    bool isTileOverlayType(std::string_view type) const { return tileOverlayType == type; }

    void queueDelete(); // the only way to remove a tile: also wakes drops that lie on it, and shows dust
    void free() override { queueDelete(); }
    Dict serialize() const;
    void deserialize(const Dict& data);

    void onReady() override;

private:
    Tiles* tiles() const;
    void applyDamage(Vec2 dir, double dmg, const std::string& teamId, const std::string& tarrowTechId,
                     bool local);
    void chooseSprite();
    Map* map() const;

    Sprite* resourceSprite = nullptr;
    Weak<Tween> flash;
};
