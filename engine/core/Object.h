// Base of everything that a Weak reference can refer to and whose fields and operations have names.
#pragma once
#include <concepts>
#include <cstdint>
#include <functional>
#include <type_traits>
#include <utility>

struct ClassInfo;

// An Anchor outlives its object, so that a reference can ask whether the object still exists.
struct Anchor {
    int users = 1;
    bool alive = true;
    bool listens = true; // false after Node::freeNow(): signals skip the object until it is deleted
};

class Object {
public:
    Object();
    Object(const Object&) = delete;
    Object& operator=(const Object&) = delete;
    virtual ~Object();

    static const ClassInfo& info();
    virtual const ClassInfo& classInfo() const = 0;

    // An object's id is unique while the program runs, so tables may use it as a key even after the object
    // has ended.
    uint64_t id() const { return number; }
    Anchor* sharedAnchor() const { return anchor; }

    // Nodes run the call with the next deferred calls; other objects run it at once.
    virtual void later(std::function<void()> call) { call(); }

protected:
    Anchor* anchor = new Anchor;

private:
    uint64_t number;
};

// A reference that turns empty when its object ends. T is a class, or an ability: an interface that some
// classes have.
template <class T> class Weak {
public:
    Weak() = default;
    Weak(std::nullptr_t) {}
    template <class P>
        requires std::convertible_to<P*, T*>
    Weak(P* object) : target(object), anchor(object ? anchorOf(object) : nullptr) {
        hold();
    }
    Weak(const Weak& other) : target(other.target), anchor(other.anchor) { hold(); }
    Weak(Weak&& other) noexcept : target(other.target), anchor(std::exchange(other.anchor, nullptr)) {}
    Weak& operator=(Weak other) noexcept {
        std::swap(target, other.target);
        std::swap(anchor, other.anchor);
        return *this;
    }
    ~Weak() {
        if (anchor && --anchor->users == 0) delete anchor;
    }

    T* get() const { return anchor && anchor->alive ? target : nullptr; }
    operator T*() const { return get(); }
    T* operator->() const { return get(); }
    bool listens() const { return get() && anchor->listens; }
    // True if the reference had an object that has ended since.
    bool gone() const { return anchor && !anchor->alive; }

private:
    template <class P> static Anchor* anchorOf(P* object) {
        if constexpr (std::derived_from<P, Object>)
            return object->sharedAnchor();
        else
            return dynamic_cast<const Object*>(object)->sharedAnchor();
    }
    void hold() {
        if (anchor) ++anchor->users;
    }
    T* target = nullptr;
    Anchor* anchor = nullptr;
};

// Casts to a class or an ability; nullptr if the object isn't of that class or lacks the ability.
template <class T, class From> T* as(From* object) { return dynamic_cast<T*>(object); }
template <class T, class From> T* as(const Weak<From>& object) { return dynamic_cast<T*>(object.get()); }
