// The backdrop of a world: layers that move less than the camera, and slots for weather. The world's own
// backdrop is only a template: each player's view has a copy for each land, which follows that player's
// camera.
#pragma once
#include "engine/scene/Node2D.h"
#include <functional>

class ParallaxBG : public Node2D {
    NODE(ParallaxBG, Node2D)
public:
    std::vector<double> scrollSpeeds; // for each child: 1 moves with the world, 0 stays on the screen
    bool enabled = true;

    void useOnlyAsContructionPrototype() { prototype = true; }
    bool isPrototype() const { return prototype; }
    ParallaxBG* clone() const;
    void init(const std::string& playerId, int layerBit); // makes it visible only in this player's view
    bool isRelatedToTeam(std::string_view teamId) const;

    void addBackgroundHub(Node* hub);
    bool hasWeatherSlot(std::string_view slot) const { return !slots(slot).empty(); }
    void addWeatherEffectUnderSlot(Node* effect, std::string_view slot); // uses the first slot with that name
    void addWeatherEffectToEverySlot(const std::function<Node*()>& constructor, std::string_view slot);

    void onEnter() override;
    void frame(double dt) override;

private:
    std::vector<Node*> slots(std::string_view name) const;

    bool prototype = false;
    std::string playerID;
};
