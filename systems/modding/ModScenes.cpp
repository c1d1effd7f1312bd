/*
 * Merges scenes of mods into those of the game, node by node, and refuses what the game's classes
 * may not be ready for. The merging is done on a copy, which gets into `changed` only if all of it
 * fits. Reading prefers the texts in `changed` to the game's files, so later changes build on
 * earlier ones and can use scenes that these added. What may be added where is learned from the
 * game's own scenes, at the first need.
 */
#include "systems/modding/ModScenes.h"
#include "engine/io/Yaml.h"
#include "engine/scene/Node.h"

namespace {
constexpr const char *CLASS = "class", *SCENE = "scene", *CHILDREN = "children", *GROUPS = "groups";
constexpr std::string_view ENDING = ".yaml";

// True if the field refers to another node. The class may then rely on that node.
bool isReference(const ClassInfo* type, const Value& name) {
    auto field = type ? type->field(name.text()) : nullptr;
    return field && field->setObject;
}
// Climbs from `one` to the first class that `other` also belongs to.
const ClassInfo* commonBase(const ClassInfo* one, const ClassInfo* other) {
    while (one && !other->is(*one)) one = one->base;
    return one;
}
} // namespace

Dict ModScenes::read(const std::string& scene) const {
    std::string path = scene + std::string(ENDING);
    auto known = changed.find(path);
    return fromYaml(known != changed.end() ? known->second : game.readText(path).value_or("")).dict();
}
// The node's own class counts first. Without one, the root of the scene that it names is asked in
// turn.
const ClassInfo* ModScenes::typeOf(const Dict& node, int depth) const {
    constexpr int LONGEST_SCENE_CHAIN = 20; // a longer one must be a circle
    if (node.has(CLASS)) return ClassInfo::find(node.get(CLASS).text());
    return node.has(SCENE) && depth < LONGEST_SCENE_CHAIN ? typeOf(read(node.get(SCENE).text()), depth + 1)
                                                          : nullptr;
}

bool ModScenes::change(const std::string& path, const std::string& changes) {
    Dict wanted = fromYaml(changes).dict(),
         own = read(path.substr(0, path.size() - ENDING.size())).deepCopy();
    bool isScene = typeOf(own.empty() ? wanted : own); // false: a table, such as a list of sounds
    // Without a scene at this path, the mod's text is a new scene and is judged as a whole.
    if (isScene && !(own.empty() ? mayAdd(wanted, nullptr) : apply(own, wanted))) return false;
    // Only a merged scene is written anew. New scenes and tables are taken over as the mod wrote
    // them, so a table replaces the former one entirely.
    changed[path] = isScene && !own.empty() ? toYaml(own) : changes;
    return true;
}

// `node` shares its content with the caller's Dict, so the changes show there. They also stay
// after a refusal, which is why callers pass a copy at the top.
bool ModScenes::apply(Dict node, const Dict& changes) const {
    auto type = typeOf(node);
    for (auto& [name, value] : changes) {
        bool isFixed = name == CLASS || name == SCENE || name == "name" || isReference(type, name);
        // A mod may repeat such a field, but only with the value that the node already has.
        if (isFixed && !(node.get(name) == value)) return false;
        if (name == GROUPS) { // keeps the game's groups, as code finds nodes by them
            List all = node.get(GROUPS).list();
            for (auto& group : value.list())
                if (std::ranges::find(all, group) == all.end()) all.push(group);
            node.set(GROUPS, all);
        } else if (name != CHILDREN)
            node.set(name, value);
    }
    Dict children = node.get(CHILDREN).dict();
    for (auto& [name, child] : changes.get(CHILDREN).dict()) {
        if (!child.isDict()) return false;
        if (children.has(name)) {
            if (!apply(children.get(name).dict(), child.dict())) return false;
        } else if (mayAdd(child.dict(), type))
            children.set(name, child);
        else
            return false;
    }
    // Needed if the node had no children: the Dict filled above isn't part of it yet.
    if (!children.empty()) node.set(CHILDREN, children);
    return true;
}

bool ModScenes::isUsedBelow(const std::string& part, const Dict& node, const ClassInfo* above) const {
    auto use = uses().find(part);
    return use != uses().end() && above->is(*use->second.above) &&
           std::ranges::all_of(use->second.fields, [&](auto& field) { return node.has(field); });
}
// Without `above`, the node is the root of a new scene.
bool ModScenes::mayAdd(const Dict& node, const ClassInfo* above) const {
    if (node.has(SCENE)) {
        std::string scene = node.get(SCENE).text();
        Dict whole = read(scene).deepCopy(), changes = node.copy();
        changes.erase(SCENE);
        // The game's scenes show no use of a new scene, so its root is judged as if it were added
        // here directly.
        bool isNew = !game.exists(scene + std::string(ENDING)),
             fits = !above || (isNew ? mayAdd(whole, above) : isUsedBelow(scene, {}, above));
        // The changes are tried on a copy, just to see whether they fit. A scene that can't be
        // read yet is empty and refused.
        return !whole.empty() && fits && apply(whole, changes);
    }
    auto type = typeOf(node);
    if (!type || !isUsedBelow(node.get(CLASS).text(), node, above ? above : ClassInfo::find("Control")))
        return false;
    for (auto& [name, value] : node)
        if (isReference(type, name)) return false;
    return std::ranges::all_of(node.get(CHILDREN).dict(), [&](auto& child) {
        return child.value.isDict() && mayAdd(child.value.dict(), type);
    });
}

// ---- learning from the game's own scenes ----

const std::map<std::string, ModScenes::Use>& ModScenes::uses() const {
    auto learnFrom = [this](auto& self, const std::string& folder) -> void {
        for (auto& name : game.list(folder)) {
            std::string path = folder + "/" + name;
            if (game.isFolder(path))
                self(self, path);
            else if (path.ends_with(ENDING))
                learn(fromYaml(game.readText(path).value_or("")).dict(), nullptr);
        }
    };
    if (known.empty())
        for (auto folder : {"content", "stages", "gui", "systems"}) learnFrom(learnFrom, folder);
    return known;
}
// Records how a node is used, after the nodes below it. Nodes with children or references are left
// out, as their class may need these; a class that the game uses only like that can't be added by
// mods.
void ModScenes::learn(const Dict& node, const ClassInfo* above) const {
    auto type = typeOf(node);
    if (!type) return;
    const Dict children = node.get(CHILDREN).dict();
    for (auto& [name, child] : children) learn(child.dict(), type);
    bool isScene = node.has(SCENE),
         leans = !isScene && (!children.empty() || std::ranges::any_of(node, [&](auto& entry) {
             return isReference(type, entry.key);
         }));
    if (leans || !above) return;
    std::string part = node.get(isScene ? SCENE : CLASS).text();
    auto [use, isNew] = known.try_emplace(part, Use{above, isScene ? List() : node.keys()});
    if (isNew) return;
    // Each further use can only loosen the class above and shorten the fields. After uses with
    // class, texture and tint, and with class and texture, only class and texture are still
    // required.
    use->second.above = commonBase(use->second.above, above);
    List common;
    for (auto& field : use->second.fields)
        if (node.has(field)) common.push(field);
    use->second.fields = common;
}
