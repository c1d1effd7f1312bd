#include "game/SceneAlone.h"
#include "engine/render/Camera.h"
#include "engine/render/Drawn.h"
#include "engine/render/View.h"
#include "engine/scene/Scene.h"
#include "game/stage/StageManager.h"
#include <algorithm>

namespace {
const Colour BACKDROP{0.23, 0.21, 0.29}; // shows dark outlines as well as lights

// Pictures are painted in index colours, which only this material turns into the right ones.
void paint(Node* node) {
    static const std::string SPRITE_MATERIAL = "systems/style/materials/sprite_palette";
    if (node->isIn("unstyled")) return;
    if (auto item = as<Drawn>(node); item && !item->material())
        item->setMaterial(Material::load(SPRITE_MATERIAL));
    for (auto& child : node->children()) paint(child.get());
}

// The area that the scene covers; none if nothing in it has a size.
Rect extentOf(const Node* node) {
    Rect all;
    if (auto item = as<const Drawn>(node); item && item->isVisible())
        if (auto own = item->extent()) all = item->globalTransform().toOuter(*own);
    for (auto& child : node->children())
        if (Rect below = extentOf(child.get()); !below.empty()) all = all.empty() ? below : all.merged(below);
    return all;
}

bool has(const Node* node, const ClassInfo* kind) {
    return kind && (node->classInfo().is(*kind) || std::ranges::any_of(node->children(), [&](auto& child) {
                        return has(child.get(), kind);
                    }));
}

// Shows a thing of the world in the middle of the picture. Interfaces and scenes with a camera need no help.
void frame(Node* scene, double zoom) {
    if (has(scene, &Camera::info()) || (!zoom && has(scene, ClassInfo::find("Control")))) return;
    Rect extent = extentOf(scene);
    Vec2 view = View::main().logicalSize();
    if (!zoom && !extent.empty()) {
        constexpr float LARGEST_ZOOM = 16;
        double fits = std::min({LARGEST_ZOOM, view.x / extent.size.x, view.y / extent.size.y});
        zoom = fits > 1 ? std::floor(fits) : fits;
    }
    auto camera = tree().root()->add(make<Camera>());
    camera->setPosition(extent.centre());
    camera->setZoom(Vec2::ONE * (zoom ? zoom : 1));
}
} // namespace

bool showAlone(const std::string& path, double zoom) {
    StageManager->setClear(); // removes the black screen between stages
    View::main().background = BACKDROP;
    const std::string STAGE = "Stage";
    if (path.ends_with(STAGE) && sceneExists(path)) { // only the StageManager can start a stage
        StageManager->startStage(path.substr(0, path.size() - STAGE.size()));
        return true;
    }
    Node* scene = makeScene(path);
    if (!scene) return false;
    paint(scene);
    Program::current->root()->add(scene);
    Program::current->frame(0);
    frame(scene, zoom);
    return true;
}
