// Scenes: files beside the classes that they put together. Paths have no ending and start at the
// project's root.
//
//   class: Walker                       # or `scene: PATH`, to build on another file; both for a class of
//                                       # its own in the same scene
//   groups: [monster]
//   techId: walker
//   sprite: Sprite2D                    # a field that refers to a node takes its path
//   children:
//     Sprite2D: { class: AnimatedSprite, frames: walker, position: [0, -14] }
//     Dust:     { scene: content/effects/StepDust, opacity: 0.5, children: { Puff: { amount: 3 } } }
//
// What is big (curves, shapes, materials) is made once for each file and shared by its instances until
// one takes its own() copy.
#pragma once
#include "engine/scene/Node.h"

bool sceneExists(std::string_view path);
std::string sceneRootName(std::string_view path); // without making one

// A new instance, whole and outside the tree. A missing scene logs a line and gives none.
Node* makeScene(std::string_view path);
template <class T> T* makeScene(std::string_view path) {
    Node* made = makeScene(path);
    if (T* node = as<T>(made)) return node;
    if (made) made->free();
    return nullptr;
}

// A second one of a living subtree: classes, groups, marks and fields as they are now. What is shared
// stays shared; signal links and private state do not come along.
Node* copyOf(const Node* node);

// Every scene below a folder of the project.
std::vector<std::string> scenesIn(std::string_view folder);
