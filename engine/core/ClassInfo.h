// What is known of a class by name: its fields for scene files, tweens and saves, and the operations
// that other peers, timelines and queued tweens may call.
#pragma once
#include "engine/core/Object.h"
#include "engine/core/Value.h"
#include <any>
#include <array>
#include <cstring>
#include <memory>
#include <span>
#include <string>
#include <string_view>
#include <typeinfo>
#include <vector>

// Who may send a remote call, and how it travels. Without a sender an operation is for this program alone.
enum RemoteRule : uint8_t {
    LocalOnly = 0,
    FromHost = 1,
    FromOwner = 2,   // the peer that has authority over the node
    FromMember = 4,  // whom the host has accepted
    FromAnyone = 16, // also who still asks to be accepted
    Unreliable = 8,  // may be late or lost
};

// Which member function an operation calls, to find its declaration again.
class MethodKey {
public:
    template <class C, class... A> explicit MethodKey(void (C::*method)(A...)) : type(&typeid(method)) {
        static_assert(sizeof method <= sizeof bytes);
        std::memcpy(bytes.data(), &method, sizeof method);
    }
    bool operator==(const MethodKey& other) const { return bytes == other.bytes && *type == *other.type; }

private:
    const std::type_info* type;
    std::array<unsigned char, 2 * sizeof(void*)> bytes{};
};

// Something big that scenes and nodes share: a curve, a shape, a material. Whoever wants to change
// it for one node alone takes its own copy first; a change without that shows everywhere.
template <class T> class Shared {
public:
    Shared() = default;
    Shared(T value) : held(std::make_shared<T>(std::move(value))) {}
    Shared(std::shared_ptr<T> shared) : held(std::move(shared)) {}
    T* get() const { return held.get(); }
    T* operator->() const { return held.get(); }
    T& operator*() const { return *held; }
    explicit operator bool() const { return bool(held); }
    bool operator==(const Shared&) const = default;
    T& own() { // a copy, unless nobody else holds it
        if (!held)
            held = std::make_shared<T>();
        else if (held.use_count() > 1)
            held = std::make_shared<T>(*held);
        return *held;
    }

private:
    std::shared_ptr<T> held;
};

// What a remote call accepts of one argument, beyond its kind. engine/net/Limits.h has the usual ones.
struct Limit {
    std::string_view wants; // as the log tells it: "a place near by"
    bool (*allows)(const Limit& limit, const Object& target, const Value& argument);
    double least = 0, most = 0;
};

struct ClassInfo {
    struct Field {
        std::string_view name;
        std::function<Value(const Object&)> get{};
        std::function<void(Object&, const Value&)> set{};
        bool (*accepts)(const Value&) = nullptr; // may a scene file give it this value?
        const char* wants = "";                  // what it says if not
        // For a reference: files give the path of a node.
        std::function<void(Object&, Object*)> setObject{};
        std::function<Object*(const Object&)> getObject{};
        // For what instances share: made once from the file's value, then handed to each.
        std::function<std::any(const Value&)> bake{};
        std::function<void(Object&, const std::any&)> setBaked{};
        std::function<std::any(const Object&)> getBaked{};
    };
    struct Operation {
        std::string_view name;
        MethodKey method;
        int rule;
        size_t arguments;
        std::function<bool(const Value&, size_t)> accepts; // the n-th argument: of the right kind?
        std::function<void(Object&, std::span<const Value>)> run;
        std::vector<Limit> limits{}; // of the first arguments; `usualLimit` counts for the others
        std::function<bool(const Object& target)> isTheirs{}; // may the sender call it on this object?
    };

    std::string_view name;
    const ClassInfo* base = nullptr;
    Object* (*create)() = nullptr; // none if it can't be made by name
    uint32_t callbacks = 0;        // which moments of the frame it overrides, see Node.h
    std::vector<Field> fields{};
    std::vector<Operation> operations{};

    const Field* field(std::string_view name) const;
    const Operation* operation(std::string_view name) const;
    const Operation* operation(const MethodKey& method) const;
    bool is(const ClassInfo& other) const;

    // By class name; filled before main, constant from then on.
    static const ClassInfo* find(std::string_view name);
    static std::vector<const ClassInfo*> all();
    static bool add(const ClassInfo& made);
};

// A path names a field or a part of it: "opacity", "scale:x", "tint:a". What an object makes up
// itself (the inputs of its shader) it answers through DynamicFields.
Value getField(const Object& object, std::string_view path);
bool setField(Object& object, std::string_view path, const Value& value); // false if there is no such field
// Calls an operation by name; false if it has none or wants other arguments.
bool callOperation(Object& object, std::string_view name, std::span<const Value> arguments);

struct DynamicFields {
    virtual ~DynamicFields() = default;
    virtual bool hasDynamicField(std::string_view name) const = 0;
    virtual Value getDynamicField(std::string_view name) const = 0;
    virtual void setDynamicField(std::string_view name, const Value& value) = 0;
};
