// The backdrop of a world: layers that lag behind the camera, and slots for its weather. The world's own is
// only the pattern; each player's view has a copy that follows that player's camera, one for each land.
#pragma once
#include "engine/scene/Node2D.h"
#include <functional>

class ParallaxBG : public Node2D {
    NODE(ParallaxBG, Node2D)
public:
    std::vector<double> scrollSpeeds; // of each child: 1 stays in the world, 0 on the screen
    bool enabled = true;

    void useOnlyAsContructionPrototype() { _isPrototype = true; }
    bool isPrototype() const { return _isPrototype; }
    ParallaxBG* clone() const;
    void init(const std::string& playerId, int layerBit); // shows it in that player's view alone
    bool isRelatedToTeam(std::string_view teamId) const;

    void addBackgroundHub(Node* hub);
    bool hasWeatherSlot(std::string_view slot) const { return !slots(slot).empty(); }
    void addWeatherEffectUnderSlot(Node* effect, std::string_view slot); // the first of that name
    void addWeatherEffectToEverySlot(const std::function<Node*()>& constructor, std::string_view slot);

    void onEnter() override;
    void frame(double dt) override;

private:
    std::vector<Node*> slots(std::string_view name) const;

    bool _isPrototype = false;
    std::string _playerID;
};
