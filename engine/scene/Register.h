// One NODE in each class of nodes and one REGISTER in its .cpp make the class known by name:
//   class Door : public Sprite {
//       NODE(Door, Sprite)
//   ...
//   REGISTER(Door, c) { c.field("width", &Door::width); }
#pragma once
#include "engine/core/ClassRecord.h"

class Node;

enum Callback : uint32_t {
    ON_STEP = 1,
    ON_FRAME = 2,
    ON_ADVANCE_STEP = 4,
    ON_ADVANCE = 8,
    ALL_CALLBACKS = 15
};

void adopt(Node* made); // the program owns the node until it is added to a parent
void finishBuilding(Node* made);

// Makes a node outside the tree; `add(make<Walker>())` puts it below this node.
template <class T> T* make() {
    static_assert(std::is_same_v<typename T::Self, T>, "the class lacks its NODE");
    T* node = new T;
    adopt(node);
    finishBuilding(node);
    return node;
}

// Makes a node for a scene file. Abstract classes have no creator.
template <class T> Object* (*creator())() {
    if constexpr (std::is_abstract_v<T>)
        return nullptr;
    else
        return []() -> Object* {
            T* node = new T;
            adopt(node);
            return node;
        };
}

// Whether a class overrides a callback: if not, the callback's member pointer still has the type of Node's.
template <class Method> constexpr bool overridden(Method) {
    return !std::is_same_v<Method, void (Node::*)(double)>;
}

#define NODE(Class, Base)                                                                                    \
public:                                                                                                      \
    using Self = Class;                                                                                      \
    using Super = Base;                                                                                      \
    static const ClassInfo& info();                                                                          \
    const ClassInfo& classInfo() const override { return info(); }                                           \
                                                                                                             \
private:                                                                                                     \
    static ClassInfo makeInfo();                                                                             \
    static void describe(ClassRecord<Class>&);

#define REGISTER(Class, record)                                                                              \
    ClassInfo Class::makeInfo() {                                                                            \
        ClassInfo made{.name = #Class, .base = &Super::info()};                                              \
        made.create = creator<Class>();                                                                      \
        made.callbacks = overridden(&Class::physicsStep) * ON_STEP | overridden(&Class::frame) * ON_FRAME |  \
                         overridden(&Class::advanceStep) * ON_ADVANCE_STEP |                                 \
                         overridden(&Class::advance) * ON_ADVANCE;                                           \
        ClassRecord<Class> record(made);                                                                     \
        describe(record);                                                                                    \
        return made;                                                                                         \
    }                                                                                                        \
    const ClassInfo& Class::info() {                                                                         \
        static const ClassInfo made = makeInfo();                                                            \
        return made;                                                                                         \
    }                                                                                                        \
    [[maybe_unused]] static const bool registered##Class = ClassInfo::add(Class::info());                    \
    void Class::describe([[maybe_unused]] ClassRecord<Class>& record)
