// Scenes: files beside the classes that they put together. Paths have no ending and start at the
// project's root.
//
//   class: Walker                       # or `scene: PATH`, to build on another file; give both to use that
//                                       # scene with another class
//   groups: [monster]
//   techId: walker
//   sprite: Sprite2D                    # a field that refers to a node takes its path
//   children:
//     Sprite2D: { class: AnimatedSprite, frames: content/monster/walker/walker, position: [0, -14] }
//     Dust:     { scene: content/effects/StepDust, opacity: 0.5, children: { Timer: { waitTime: 1 } } }
//
// Big fields (curves, shapes, materials) are made once for each file. All instances share them; to change one
// instance alone, change its own() copy.
#pragma once
#include "engine/scene/Node.h"

bool sceneExists(std::string_view path);
std::string sceneRootName(std::string_view path); // reads the name without making the scene

// Makes a complete instance outside the tree. A missing scene logs an error and gives nullptr.
Node* makeScene(std::string_view path);
template <class T> T* makeScene(std::string_view path) {
    Node* made = makeScene(path);
    if (T* node = as<T>(made)) return node;
    if (made) made->free();
    return nullptr;
}

// Copies a node and all below it: classes, names, groups and registered fields. Shared fields stay shared;
// marks (`setMark`), signal connections and private state aren't copied.
Node* copyOf(const Node* node);

// Every scene below a folder of the project.
std::vector<std::string> scenesIn(std::string_view folder);
