// A mod's scene changes the game's own of the same path, and what it leaves out stays as it is: classes lean on the
// nodes that their scenes have, and would end the program without them.
//
//   children:
//     Sprite2D: { tint: "#ff8080" }                     # changes a node
//     Smoke: { scene: content/effects/StepDust }        # adds a scene that the game uses as a part as well
//     Glow: { class: Sprite, texture: my/glow }         # adds a node of a class that needs nothing below it
#pragma once
#include "engine/core/ClassInfo.h"
#include "engine/io/Files.h"
#include <map>

class ModScenes {
public:
    explicit ModScenes(Folder game) : game(std::move(game)) {}
    // False if the changes don't fit; the scene stays as it was then.
    bool change(const std::string& path, const std::string& changes);
    std::map<std::string, std::string> changed; // texts of scenes by path

private:
    Dict read(const std::string& scene) const;
    const ClassInfo* typeOf(const Dict& node, int depth = 0) const; // nullptr if unknown
    bool apply(Dict node, const Dict& changes) const;
    bool mayAdd(const Dict& node, const ClassInfo* above) const;
    bool isUsedBelow(const std::string& part, const Dict& node, const ClassInfo* above) const;

    // How the game's own scenes use a class without anything below it, or another scene: always below this class,
    // and with these fields.
    struct Use {
        const ClassInfo* above;
        List fields;
    };
    const std::map<std::string, Use>& uses() const; // by class or path of the scene
    void learn(const Dict& node, const ClassInfo* above) const;

    Folder game;
    mutable std::map<std::string, Use> known;
};
