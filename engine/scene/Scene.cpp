/*
 * Parses each scene file once per program into a tree of parts, then builds nodes from that tree
 * as often as asked. Reading checks classes and values as far as the class is known by then.
 * Building starts with the innermost scene: it creates the root, sets plain fields and children,
 * then resolves references once the file's nodes exist. onBuilt comes last, from the outermost
 * call, so it sees the settings of all files involved. Copying a live node keeps the same order:
 * nodes and values, references, onBuilt.
 */
#include "engine/scene/Scene.h"
#include "engine/io/Yaml.h"
#include "engine/scene/Program.h"
#include <yaml-cpp/yaml.h>

// A scene file. It is read once, and makes any number of instances.
class SceneFile {
public:
    struct Setting {
        std::string name;
        Value value;
        const ClassInfo::Field* field = nullptr; // nullptr: looked for once the node exists
        std::any baked;
        int line = 0;
    };
    struct Part {
        std::string name;
        const ClassInfo* type = nullptr;
        // The scene that the node is made from. Without `type` and `scene`, the part changes a node that
        // exists.
        const SceneFile* scene = nullptr;
        std::vector<std::string> groups;
        std::vector<Setting> settings;
        std::vector<Part> parts;
        int line = 0;
    };

    SceneFile(std::string path, std::string_view text);
    Node* make(const ClassInfo* as = nullptr) const; // `as`: replaces the root's class by one derived from it
    std::string rootName() const {
        if (!root.name.empty()) return root.name;
        return std::string(path->substr(path->rfind('/') + 1));
    }
    const ClassInfo* type() const { return root.type || !root.scene ? root.type : root.scene->type(); }
    bool isWhole() const { return faults.empty(); }

    static void finish(Node* node);
    static Node* copy(const Node* node, std::vector<std::pair<const Node*, Node*>>& pairs);

private:
    Part read(const YAML::Node& from, std::string name, const ClassInfo* known);
    Setting setting(const YAML::Node& from, std::string name, const ClassInfo* type);
    void apply(const Part& part, Node* node) const;
    void refer(const Part& part, Node* node, Node* top) const;
    void fault(int line, const std::string& what);
    void complain(int line, const std::string& what) const;

    std::shared_ptr<const std::string> path;
    Part root;
    std::vector<std::string> faults;
};

namespace {
class Library : public Room {
public:
    // A missing file leaves no entry and is looked for again at the next call. A faulty one stays,
    // so its faults are logged once. Entries aren't removed, so the pointers that parts hold last
    // as long as the library.
    const SceneFile* find(std::string_view path) {
        auto found = files.find(path);
        if (found != files.end()) return found->second.get();
        auto text = Program::current->settings.files.game.readText(std::string(path) + ".yaml");
        if (!text) return nullptr;
        // The entry is empty while the file is read, so a scene that contains itself can't loop for ever.
        auto& slot = files[std::string(path)];
        // Reading may add other scenes to the map; `slot` stays valid, as std::map doesn't move
        // its entries.
        auto file = std::make_unique<SceneFile>(std::string(path), *text);
        return (slot = std::move(file)).get();
    }

    bool has(std::string_view path) const { // looks for the file without reading it
        return files.contains(path) ||
               Program::current->settings.files.game.exists(std::string(path) + ".yaml");
    }

private:
    std::map<std::string, std::unique_ptr<SceneFile>, std::less<>> files;
};
Library& library() { return Program::current->room<Library>(); }
} // namespace

SceneFile::SceneFile(std::string given, std::string_view text)
    : path(std::make_shared<std::string>(std::move(given))) {
    // If this throws, `root` stays without class and scene, and `make` gives nullptr.
    try {
        root = read(YAML::Load(std::string(text)), "", nullptr);
        if (!root.type && !root.scene) fault(root.line, "the root needs a class or a scene");
    } catch (const YAML::Exception& e) {
        fault(e.mark.line + 1, e.msg);
    }
}

void SceneFile::complain(int line, const std::string& what) const {
    Program::current->log.error(*path + ".yaml:" + std::to_string(line) + ": " + what);
}
// For faults found while reading, which also make `isWhole` false. `apply` and `refer` only
// `complain`, and do so again for each instance.
void SceneFile::fault(int line, const std::string& what) {
    faults.push_back(what);
    complain(line, what);
}

// `known` is the class whose fields the settings are checked against: the part's own, else that of
// its scene. Children start with nullptr, as one with neither changes a node whose class shows
// only when building.
SceneFile::Part SceneFile::read(const YAML::Node& from, std::string name, const ClassInfo* known) {
    Part part{.name = std::move(name), .line = from.Mark().line + 1};
    if (!from.IsMap()) {
        fault(part.line, "a node is written as fields");
        return part;
    }
    if (auto type = from["class"]) {
        part.type = ClassInfo::find(type.Scalar());
        // Building calls `create` and casts the result to Node*, so abstract classes and those
        // that aren't nodes must stop here.
        if (!part.type || !part.type->create || !part.type->is(Node::info())) {
            fault(type.Mark().line + 1, "there is no class of nodes called " + type.Scalar());
            part.type = nullptr;
        }
    }
    if (auto scene = from["scene"]) {
        part.scene = library().find(scene.Scalar());
        if (!part.scene)
            fault(scene.Mark().line + 1, "there is no scene " + scene.Scalar());
        else
            known = part.scene->type();
        if (part.type && known && !part.type->is(*known))
            fault(part.line, std::string(part.type->name) + " is no " + std::string(known->name));
    }
    if (part.type) known = part.type;
    // Class and scene were resolved above, so settings are checked the same way wherever those two
    // keys stand in the file.
    for (auto entry : from) {
        std::string key = entry.first.Scalar();
        if (key == "class" || key == "scene") continue;
        if (key == "name")
            part.name = entry.second.Scalar();
        else if (key == "groups")
            for (auto group : entry.second) part.groups.push_back(group.Scalar());
        else if (key == "children")
            for (auto child : entry.second)
                part.parts.push_back(read(child.second, child.first.Scalar(), nullptr));
        else
            part.settings.push_back(setting(entry.second, key, known));
    }
    return part;
}

SceneFile::Setting SceneFile::setting(const YAML::Node& from, std::string name, const ClassInfo* type) {
    Setting made{.name = std::move(name), .value = fromYaml(from), .line = from.Mark().line + 1};
    // `field` stays nullptr if the class is unknown or lacks the field. `apply` looks again on the
    // real node and complains if there is still none.
    made.field = type ? type->field(made.name) : nullptr;
    if (!made.field) return made;
    if (made.field->bake)
        made.baked = made.field->bake(made.value);
    else if (made.field->accepts && !made.field->accepts(made.value))
        fault(made.line, made.name + " wants " + made.field->wants + ", not " + toText(made.value));
    return made;
}

// Makes the nodes below and sets all fields but references to nodes, which `refer` sets once all nodes exist.
void SceneFile::apply(const Part& part, Node* node) const {
    for (auto& group : part.groups) node->join(group);
    for (auto& setting : part.settings) {
        auto field = setting.field ? setting.field : node->classInfo().field(setting.name);
        if (field && field->setObject) continue;
        // A value baked at reading serves all instances. A part that changes an existing node had
        // no known class then, so its value is baked anew for each instance.
        if (field && field->setBaked)
            field->setBaked(*node, setting.baked.has_value() ? setting.baked : field->bake(setting.value));
        else if (!setField(*node, setting.name, setting.value))
            complain(setting.line, std::string(node->classInfo().name) + " has no field " + setting.name);
    }
    for (auto& below : part.parts) {
        Node* child = below.type || below.scene ? nullptr : node->findNamed(below.name);
        if (below.scene)
            child = below.scene->make(below.type);
        else if (below.type)
            child = static_cast<Node*>(below.type->create());
        if (!child) {
            complain(below.line, "there is no node " + below.name + " to change, and no class to make one");
            continue;
        }
        child->ownName = below.name;
        apply(below, child);
        // A new child is added only now, with its groups, plain fields and children set. One that
        // already hangs here stays in place.
        if (child->above != node) node->add(child);
    }
}

void SceneFile::refer(const Part& part, Node* node, Node* top) const {
    for (auto& setting : part.settings) {
        auto field = node->classInfo().field(setting.name);
        if (!field || !field->setObject) continue;
        // The path is tried from the node itself first, then from the root of this file's
        // instance, so a deep node can name one near the top.
        Node* target = node->child(setting.value.text());
        if (!target) target = top->child(setting.value.text());
        field->setObject(*node, target);
        // Reading the field back also catches a target that was found but that the field didn't
        // take.
        if (!target || !field->getObject(*node))
            complain(setting.line,
                     setting.name + " wants " + field->wants + ", not " + toText(setting.value));
    }
    for (auto& below : part.parts)
        if (Node* child = node->findNamed(below.name)) refer(below, child, top);
}

// `as` travels down to the innermost scene, which creates the node. If C is { scene: B, class:
// Boss } and B is { scene: A }, A creates a Boss and applies its own settings, then B, then C, so
// the outer file wins.
Node* SceneFile::make(const ClassInfo* as) const {
    if (!as) as = root.type;
    Node* node = root.scene ? root.scene->make(as) : as ? static_cast<Node*>(as->create()) : nullptr;
    if (!node) return nullptr;
    // Replaces what the scene below has set: the root carries the path and name of the outermost
    // file, until `apply` names it as a child.
    node->file = path;
    node->ownName = rootName();
    apply(root, node);
    refer(root, node, node);
    return node;
}

// Calls onBuilt, children first. Nodes made by code have had this call already.
void SceneFile::finish(Node* node) {
    // By index, so that the loop survives an onBuilt that adds nodes to this list.
    for (size_t i = 0; i < node->below.size(); ++i) finish(node->below[i].get());
    finishBuilding(node);
}

bool sceneExists(std::string_view path) { return library().has(path); }
std::string sceneRootName(std::string_view path) {
    auto file = library().find(path);
    return file ? file->rootName() : std::string();
}

Node* makeScene(std::string_view path) {
    auto file = library().find(path);
    if (!file) Program::current->log.error("there is no scene " + std::string(path));
    Node* made = file ? file->make() : nullptr;
    if (made) SceneFile::finish(made);
    return made;
}

std::vector<std::string> scenesIn(std::string_view folder) {
    std::vector<std::string> found;
    auto& files = Program::current->settings.files.game;
    for (auto& name : files.list(folder)) {
        std::string path = folder.empty() ? name : std::string(folder) + "/" + name;
        if (files.isFolder(path)) {
            auto below = scenesIn(path);
            found.insert(found.end(), below.begin(), below.end());
        } else if (path.ends_with(".yaml")) {
            // Searches the text without parsing, so other YAML files log no faults. Only a key at
            // the start of a line counts; an indented `class:` of a child doesn't.
            auto text = files.readText(path);
            if (text && (text->starts_with("class:") || text->starts_with("scene:") ||
                         text->find("\nclass:") != text->npos || text->find("\nscene:") != text->npos))
                found.push_back(path.substr(0, path.size() - 5));
        }
    }
    return found;
}

// ---- copies ----

Node* SceneFile::copy(const Node* node, std::vector<std::pair<const Node*, Node*>>& pairs) {
    // A class without a creator is left out of the copy, with everything below it.
    if (!node->classInfo().create) return nullptr;
    auto made = static_cast<Node*>(node->classInfo().create());
    pairs.emplace_back(node, made);
    made->ownName = node->ownName;
    made->file = node->file;
    for (auto& group : node->ownGroups) made->join(group);
    for (auto info = &node->classInfo(); info; info = info->base)
        for (auto& field : info->fields) {
            if (field.setBaked)
                field.setBaked(*made, field.getBaked(*node));
            else if (field.set)
                field.set(*made, field.get(*node));
        }
    for (auto& child : node->below)
        if (Node* below = copy(child.get(), pairs)) made->add(below);
    return made;
}

Node* copyOf(const Node* node) {
    std::vector<std::pair<const Node*, Node*>> pairs;
    Node* made = SceneFile::copy(node, pairs);
    for (auto [from, to] : pairs) // references between copied nodes must lead to the copies
        for (auto info = &from->classInfo(); info; info = info->base)
            for (auto& field : info->fields) {
                if (!field.setObject) continue;
                Object* target = field.getObject(*from);
                // A target inside the copied branch is swapped for its copy; one outside stays, so
                // both nodes refer to it. A swapped target can't match again, as the copies aren't
                // among the originals.
                for (auto [other, its] : pairs)
                    if (target == other) target = its;
                field.setObject(*to, target);
            }
    if (made) SceneFile::finish(made);
    return made;
}
