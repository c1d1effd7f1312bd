// What is known of a class by name: the fields that scene files and tweens set, and the operations that other
// peers and timelines may call.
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

// Who may send a remote call, and how it travels. LocalOnly: other peers can't call the operation.
enum RemoteRule : uint8_t {
    LocalOnly = 0,
    FromHost = 1,
    FromOwner = 2,   // the peer that has authority over the node
    FromMember = 4,  // the host, and any client that it has accepted
    FromAnyone = 16, // also clients that the host hasn't accepted yet
    Unreliable = 8,  // the packet may be late or lost, but delays no other
};

// Identifies a member function, so that a call finds the operation registered for it.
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

// A big value that several nodes share: a curve, a shape, a material. To change it for one node alone, change
// the copy that own() gives; any other change shows in all of them.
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
    T& own() { // copies the value first if others share it
        if (!held)
            held = std::make_shared<T>();
        else if (held.use_count() > 1)
            held = std::make_shared<T>(*held);
        return *held;
    }

private:
    std::shared_ptr<T> held;
};

// Limits the values of one argument of a remote call. engine/net/Limits.h has the usual limits.
struct Limit {
    std::string_view wants; // what the log says was expected: "a place near by"
    bool (*allows)(const Limit& limit, const Object& target, const Value& argument);
    double least = 0, most = 0;
};

struct ClassInfo {
    struct Field {
        std::string_view name;
        std::function<Value(const Object&)> get{};
        std::function<void(Object&, const Value&)> set{};
        bool (*accepts)(const Value&) = nullptr; // may a scene file give it this value?
        const char* wants = "";                  // what the error message says was expected
        // Only for fields that refer to a node: files give its path.
        std::function<void(Object&, Object*)> setObject{};
        std::function<Object*(const Object&)> getObject{};
        // Only for Shared fields: the value is made once from the file, then given to each instance.
        std::function<std::any(const Value&)> bake{};
        std::function<void(Object&, const std::any&)> setBaked{};
        std::function<std::any(const Object&)> getBaked{};
    };
    struct Operation {
        std::string_view name;
        MethodKey method;
        int rule;
        size_t arguments;
        std::function<bool(const Value&, size_t)> accepts; // has the n-th argument the right type?
        std::function<void(Object&, std::span<const Value>)> run;
        std::vector<Limit> limits{}; // one for each argument; missing ones are `usualLimit`
        std::function<bool(const Object& target)> isTheirs{}; // may the sender call it on this object?
    };

    std::string_view name;
    const ClassInfo* base = nullptr;
    Object* (*create)() = nullptr; // nullptr for abstract classes
    uint32_t callbacks = 0;        // bits of Callback that the class overrides, see scene/Register.h
    std::vector<Field> fields{};
    std::vector<Operation> operations{};

    const Field* field(std::string_view name) const;
    const Operation* operation(std::string_view name) const;
    const Operation* operation(const MethodKey& method) const;
    bool is(const ClassInfo& other) const;

    // All classes by name. The list is filled before main begins and never changes later.
    static const ClassInfo* find(std::string_view name);
    static std::vector<const ClassInfo*> all();
    static bool add(const ClassInfo& made);
};

// A path names a field or a part of it: "opacity", "scale:x", "tint:a". Fields that only exist at run time,
// such as the inputs of a shader, come from DynamicFields.
Value getField(const Object& object, std::string_view path);
bool setField(Object& object, std::string_view path, const Value& value); // false if there is no such field
// Calls an operation by name; false if it doesn't exist or takes another number of arguments.
bool callOperation(Object& object, std::string_view name, std::span<const Value> arguments);

struct DynamicFields {
    virtual ~DynamicFields() = default;
    virtual bool hasDynamicField(std::string_view name) const = 0;
    virtual Value getDynamicField(std::string_view name) const = 0;
    virtual void setDynamicField(std::string_view name, const Value& value) = 0;
};
