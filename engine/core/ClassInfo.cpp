/*
 * Finds classes, fields and operations by name while the program runs, and reads, sets or calls
 * them on any Object. ClassInfos lie in one table by name and are linked through `base`, so a
 * lookup starts at the object's own class and climbs. Paths such as "position:x" reach one part of
 * a vector or colour. Names that no class declares can be answered by an object's DynamicFields.
 */
#include "engine/core/ClassInfo.h"
#include <atomic>
#include <map>

namespace {
std::atomic<uint64_t> lastId{0}; // shared by all programs of this process, so that ids are unique

std::map<std::string_view, const ClassInfo*>& classes() {
    // Made at the first call, so classes can be added while globals are still being set up, in
    // whatever order that happens. The table holds only views and pointers, so each ClassInfo must
    // outlive its use.
    static std::map<std::string_view, const ClassInfo*> all;
    return all;
}

template <class Entry, class Part, class Wanted>
const Entry* findIn(const ClassInfo* info, std::vector<Entry> ClassInfo::* list, Part Entry::* part,
                    const Wanted& wanted) {
    // The own class comes before its bases, so an entry there hides one of the same name further
    // up. The pointers to members choose the list and the part to compare.
    for (; info; info = info->base)
        for (auto& entry : info->*list)
            if (entry.*part == wanted) return &entry;
    return nullptr;
}

// The index of a part: 0 for x and r, 1 for y and g, 2 for b, 3 for a; -1 for any other name.
int partOf(std::string_view part) {
    constexpr std::string_view names = "xyrgba";
    constexpr int places[] = {0, 1, 0, 1, 2, 3};
    auto at = part.size() == 1 ? names.find(part[0]) : names.npos;
    return at == names.npos ? -1 : places[at];
}
} // namespace

// Counts before it is used, so the first object gets 1.
Object::Object() : number(++lastId) {}
Object::~Object() {
    // Whoever still uses the anchor sees `alive` false after the object is gone; the last user
    // deletes it.
    anchor->alive = false;
    if (--anchor->users == 0) delete anchor;
}

const ClassInfo& Object::info() {
    static const ClassInfo made{.name = "Object"};
    return made;
}

const ClassInfo::Field* ClassInfo::field(std::string_view name) const {
    return findIn(this, &ClassInfo::fields, &Field::name, name);
}
const ClassInfo::Operation* ClassInfo::operation(std::string_view name) const {
    return findIn(this, &ClassInfo::operations, &Operation::name, name);
}
const ClassInfo::Operation* ClassInfo::operation(const MethodKey& method) const {
    return findIn(this, &ClassInfo::operations, &Operation::method, method);
}
bool ClassInfo::is(const ClassInfo& other) const {
    for (auto info = this; info; info = info->base)
        if (info == &other) return true;
    return false;
}

const ClassInfo* ClassInfo::find(std::string_view name) {
    auto found = classes().find(name);
    return found == classes().end() ? nullptr : found->second;
}
std::vector<const ClassInfo*> ClassInfo::all() {
    std::vector<const ClassInfo*> all;
    for (auto& [name, info] : classes()) all.push_back(info);
    return all;
}
// False if the name is taken; the earlier class then stays in the table.
bool ClassInfo::add(const ClassInfo& made) { return classes().emplace(made.name, &made).second; }

Value getField(const Object& object, std::string_view path) {
    auto colon = path.find(':');
    // Without a colon this is the whole path, as `substr` accepts npos as a length.
    auto name = path.substr(0, colon);
    auto field = object.classInfo().field(name);
    Value whole;
    if (field && field->get)
        whole = field->get(object);
    else if (auto dynamic = dynamic_cast<const DynamicFields*>(&object))
        whole = dynamic->getDynamicField(name);
    if (colon == path.npos) return whole;

    int part = partOf(path.substr(colon + 1));
    // Vectors have no third or fourth part. Since r and g share their indices with x and y, they
    // work on vectors too.
    if (part < 0 || (part > 1 && whole.kind() != Value::Kind::Colour)) return {};
    switch (whole.kind()) {
    case Value::Kind::Vec2: return part == 1 ? whole.vec2().y : whole.vec2().x;
    case Value::Kind::Vec2i: return part == 1 ? whole.cell().y : whole.cell().x;
    case Value::Kind::Colour: {
        Colour c = whole.colour();
        return part == 1 ? c.g : part == 2 ? c.b : part == 3 ? c.a : c.r;
    }
    default: return {};
    }
}

bool setField(Object& object, std::string_view path, const Value& value) {
    auto colon = path.find(':');
    auto name = path.substr(0, colon);
    auto field = object.classInfo().field(name);
    auto dynamic = field ? nullptr : dynamic_cast<DynamicFields*>(&object);
    // A declared field without a setter can't be set at all, since dynamic fields are looked up
    // only if no declared one has the name.
    if (!(field && field->set) && !(dynamic && dynamic->hasDynamicField(name))) return false;

    Value whole = value;
    if (colon != path.npos) {
        // Setters take whole values, so a part is changed in a copy that is then set as a whole:
        // with (3, 4), setting ":y" to 7 passes on (3, 7).
        whole = getField(object, name);
        int part = partOf(path.substr(colon + 1));
        if (part < 0) return false;
        if (whole.kind() == Value::Kind::Vec2 && part < 2) {
            Vec2 v = whole.vec2();
            (part ? v.y : v.x) = value.as<float>();
            whole = v;
        } else if (whole.kind() == Value::Kind::Vec2i && part < 2) {
            Vec2i v = whole.cell();
            (part ? v.y : v.x) = value.as<int>();
            whole = v;
        } else if (whole.kind() == Value::Kind::Colour) {
            Colour c = whole.colour();
            (part == 0 ? c.r : part == 1 ? c.g : part == 2 ? c.b : c.a) = value.as<float>();
            whole = c;
        } else
            return false;
    }
    if (field)
        field->set(object, whole);
    else
        dynamic->setDynamicField(name, whole);
    return true;
}

bool callOperation(Object& object, std::string_view name, std::span<const Value> arguments) {
    auto operation = object.classInfo().operation(name);
    // The count must match exactly, so `run` can rely on having all its arguments.
    if (!operation || operation->arguments != arguments.size()) return false;
    operation->run(object, arguments);
    return true;
}
