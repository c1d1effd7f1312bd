#include "content/worlds/ParallaxBG.h"
#include "content/view/TarrowCamera.h"
#include "engine/render/View.h"
#include "engine/scene/Scene.h"
#include "game/Level.h"
#include "game/Tarrows.h"
#include "game/stage/StageManager.h"
#include "systems/logger/Logger.h"

REGISTER(ParallaxBG, c) {
    c.field("scrollSpeeds", &ParallaxBG::scrollSpeeds).field("enabled", &ParallaxBG::enabled);
}

void ParallaxBG::onEnter() {
    join("ParallaxBG");
    setPriority(1); // after the cameras
    enabled = false;
    hide();
    int behind = int(children().size()) - 1; // the first child is the most distant one
    for (auto& child : children())
        if (Node2D* layer = child->as2D(); layer && layer->drawOrder() == 0)
            layer->setDrawOrder(-behind--);
        else
            --behind;
}

ParallaxBG* ParallaxBG::clone() const {
    if (!prototype) {
        Logger->error("Clone can be created only from the prototype", "ParallaxBG.clone");
        return nullptr;
    }
    auto copy = as<ParallaxBG>(copyOf(this));
    copy->setPosition(globalPosition());
    return copy;
}

void ParallaxBG::init(const std::string& playerId, int layerBit) {
    playerID = playerId;
    setViewBits(1u << layerBit);
    show();
    enabled = true;
}

bool ParallaxBG::isRelatedToTeam(std::string_view teamId) const {
    Tarrow* tarrow = Tarrows->getTarrow(playerID);
    return tarrow && tarrow->teamId == teamId;
}

static constexpr double SKY_HEIGHT = 800; // height of the painted sky above the ground, in pixels

// Two lands overlap, so a view shows only the one at which its camera looks.
static bool isNearest(const Node2D& backdrop, const CameraBase& camera) {
    auto away = [&](const Node2D& land) {
        return std::abs(land.globalPosition().x - camera.globalPosition().x);
    };
    return std::ranges::none_of(Level->worldsByTeamId, [&](auto& world) {
        return world.second && away(*world.second) < away(backdrop);
    });
}

// Places the layers by the camera's height: the more distant a layer is, the more it moves with the camera.
void ParallaxBG::frame(double) {
    if (!enabled || StageManager->isInLoadout()) return;
    auto camera = as<TarrowCamera>(View::of(this).camera());
    if (!camera || !camera->hasValidTarget()) return;
    setVisible(isNearest(*this, *camera));
    double down = camera->globalPosition().y - camera->getCurrentParallaxRestPosition(camera->zoom().x),
           above = View::of(this).visibleWorld().position.y;
    // The layers move down only so far that a view of the whole mine still has sky at its top.
    down = std::min(down, std::max(0.0, above + SKY_HEIGHT));
    for (size_t i = 0; i < children().size() && i < scrollSpeeds.size(); ++i)
        if (Node2D* layer = children()[i]->as2D())
            layer->setPosition({layer->position().x, (1 - scrollSpeeds[i]) * down});
}

void ParallaxBG::addBackgroundHub(Node* hub) {
    if (Node* place = child("Marker2D/BackgroundHub")) place->add(hub);
}

// ---- weather ----

// All slots of this name: layers, or children of layers.
std::vector<Node*> ParallaxBG::slots(std::string_view name) const {
    std::vector<Node*> found;
    auto look = [&](Node* node) {
        if (node->isIn(name)) found.push_back(node);
    };
    for (auto& child : children()) {
        look(child.get());
        for (auto& inner : child->children()) look(inner.get());
    }
    return found;
}

void ParallaxBG::addWeatherEffectUnderSlot(Node* effect, std::string_view slot) {
    if (auto found = slots(slot); !found.empty()) found.front()->add(effect);
}
void ParallaxBG::addWeatherEffectToEverySlot(const std::function<Node*()>& constructor,
                                             std::string_view slot) {
    for (Node* place : slots(slot)) place->add(constructor());
}
