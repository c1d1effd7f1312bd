// Applies the scenes of mods. A mod's scene changes the game's scene of the same path. Everything else in
// that scene stays, as the program would end if a class missed one of its nodes.
//
//   children:
//     Sprite2D: { tint: "#ff8080" }                     # changes a node
//     Smoke: { scene: content/effects/StepDust }        # adds a scene that the game also uses like this
//     Glow: { class: Sprite, texture: my/glow }         # adds a node whose class needs no nodes below it
#pragma once
#include "engine/core/ClassInfo.h"
#include "engine/io/Files.h"
#include <map>

class ModScenes {
public:
    explicit ModScenes(Folder game) : game(std::move(game)) {}
    // Applies a mod's changes to a scene. False if they don't fit: the scene then stays as it was.
    bool change(const std::string& path, const std::string& changes);
    std::map<std::string, std::string> changed; // texts of scenes by path

private:
    Dict read(const std::string& scene) const;
    const ClassInfo* typeOf(const Dict& node, int depth = 0) const; // nullptr if unknown
    bool apply(Dict node, const Dict& changes) const;
    bool mayAdd(const Dict& node, const ClassInfo* above) const;
    bool isUsedBelow(const std::string& part, const Dict& node, const ClassInfo* above) const;

    // How the game's own scenes use another scene, or a class without nodes below it: always below a node of
    // the class `above`, and always with these fields. Mods may only use it in the same way.
    struct Use {
        const ClassInfo* above;
        List fields;
    };
    const std::map<std::string, Use>& uses() const; // uses by name of the class or path of the scene
    void learn(const Dict& node, const ClassInfo* above) const;

    Folder game;
    mutable std::map<std::string, Use> known;
};
