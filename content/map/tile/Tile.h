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
    int max_health = 1, layer = 0, hardness = 0;
    double health = 0, hardnessMultiplier = 1;
    double maxDamagePerHit = -1; // below 0: no cap
    double richness = 0;         // drops to expect
    Vec2i coord;
    std::string biome;
    Vec2 last_damage_from;
    std::string tileOverlayType;
    Weak<Node> tileOverlay;
    bool exploded = false;

    Signal<Vec2, double, std::string, std::string>
        tile_hit; // made on this peer: direction, damage, team, Tarrow kind

    void setType(const std::string& type);
    int usualHealth() const; // of a new one, by the rules of today
    std::optional<double> usualRichness() const; // so is this, of ore
    void hit(Vec2 dir, double dmg, const std::string& teamId = "", const std::string& tarrowTechId = "");
    void remote_hit(Vec2 dir, double dmg, const std::string& teamId, const std::string& tarrowTechId = "");
    void emit_destroyed(const std::string& teamId, const std::string& tarrowTechId = "");
    double relativeHealth() const;
    void dripIfOpen(); // water, once there is room below it
    void set_collider_disabled(bool disabled) { setOff(disabled); }

    void setTileOverlay(const std::string& overlayType, const std::string& teamId = "", int overlaySeed = -1);
    void removeTileOverlay();
    Node* getTileOverlay() const { return tileOverlay; }
    bool hasTileOverlay() const { return !tileOverlayType.empty(); }
    bool isTileOverlayType(std::string_view type) const { return tileOverlayType == type; }

    void queueDelete(); // the only way to remove it: wakes what lies on it and throws dust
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
