// A signal calls its handlers at once, in the order in which they were connected. Handlers may connect,
// disconnect and free anything, and emit the same signal again.
#pragma once
#include "engine/core/Object.h"
#include <algorithm>
#include <coroutine>
#include <cstring>
#include <memory>
#include <optional>
#include <tuple>
#include <vector>

// The connection of a signal and a handler. It may outlive both, so that a Connection can always tell whether
// it still works.
struct Link {
    Weak<Object> owner;
    bool cut = false, once = false, deferred = false;
    unsigned char method[2 * sizeof(void*)] = {}; // the member function, to find the link again

    bool works() const { return !cut && owner.listens(); }
};

class Connection {
public:
    Connection() = default;
    explicit Connection(std::shared_ptr<Link> link) : link(std::move(link)) {}
    // once: the handler runs at the next emission only. deferred: it runs with the next deferred calls.
    Connection& once() { return link->once = true, *this; }
    Connection& deferred() { return link->deferred = true, *this; }
    bool connected() const { return link && link->works(); }
    void cut() {
        if (link) link->cut = true;
    }

private:
    std::shared_ptr<Link> link;
};

template <class... Args> class Signal {
public:
    // The handler gets the emitted arguments, then the bound ones. Connected twice, it is still called once.
    template <class T, class Base, class R, class... Taken, class... Bound>
        requires std::derived_from<T, Base>
    Connection connect(T* receiver, R (Base::*handler)(Taken...), Bound... bound) {
        if (auto known = find(receiver, handler)) return Connection(known);
        auto link = add(receiver, [=](Args... args) {
            callFitting(receiver, handler, std::tuple<Args..., Bound...>(args..., bound...));
        });
        std::memcpy(link->method, &handler, sizeof handler);
        return Connection(link);
    }
    // The handler is disconnected when `owner` ends.
    template <class Handler>
        requires std::invocable<Handler, Args...>
    Connection connect(Object* owner, Handler handler) {
        return Connection(add(owner, std::move(handler)));
    }
    template <class Handler>
        requires(std::invocable<Handler> && sizeof...(Args) > 0 && !std::invocable<Handler, Args...>)
    Connection connect(Object* owner, Handler handler) {
        return Connection(add(owner, [handler](Args...) mutable { handler(); }));
    }

    void disconnect(const Object* owner) {
        for (auto& link : links)
            if (link->owner.get() == owner) link->cut = true;
    }
    template <class T, class Base, class R, class... Taken>
    void disconnect(T* receiver, R (Base::*handler)(Taken...)) {
        if (auto known = find(receiver, handler)) known->cut = true;
    }
    template <class T, class Base, class R, class... Taken>
    bool isConnected(T* receiver, R (Base::*handler)(Taken...)) const {
        return bool(find(receiver, handler));
    }
    bool isConnected(const Object* owner) const {
        return std::ranges::any_of(links,
                                   [&](auto& link) { return link->works() && link->owner.get() == owner; });
    }
    bool empty() const {
        return std::ranges::none_of(links, [](auto& link) { return link->works(); });
    }

    void operator()(Args... args) {
        if (links.empty()) return;
        ++depth;
        // Handlers that are connected meanwhile wait for the next emission.
        for (size_t i = 0, count = links.size(); i < count; ++i) {
            Entry* link = links[i].get();
            if (!link->works()) continue;
            if (link->once) link->cut = true;
            if (link->deferred)
                link->owner->later([kept = links[i], args...]() mutable { kept->call(args...); });
            else
                link->call(args...);
        }
        if (--depth == 0) std::erase_if(links, [](auto& link) { return !link->works(); });
    }

    // In a Task: `co_await pickedUp.next()` goes on at the next emission and gives its arguments.
    struct Next {
        Signal* signal;
        std::optional<std::tuple<Args...>> args{};
        Connection link{};

        ~Next() { link.cut(); }
        bool await_ready() const { return false; }
        template <class Routine> void await_suspend(std::coroutine_handle<Routine> routine) {
            auto resume = [this, routine](Args... emitted) {
                args.emplace(emitted...);
                routine.promise().resume();
            };
            link = signal->connect(routine.promise().owner(), resume).once();
        }
        auto await_resume() {
            if constexpr (sizeof...(Args) == 1)
                return std::get<0>(*args);
            else if constexpr (sizeof...(Args) > 1)
                return *args;
        }
    };
    Next next() { return {this}; }

private:
    struct Entry : Link {
        std::function<void(Args...)> call;
    };

    std::shared_ptr<Entry> add(Object* owner, std::function<void(Args...)> call) {
        if (depth == 0) std::erase_if(links, [](auto& link) { return !link->works(); });
        auto entry = std::make_shared<Entry>();
        entry->owner = owner;
        entry->call = std::move(call);
        links.push_back(entry);
        return entry;
    }
    template <class Method> std::shared_ptr<Entry> find(const Object* owner, Method method) const {
        for (auto& link : links)
            if (link->works() && link->owner.get() == owner &&
                !std::memcmp(link->method, &method, sizeof method))
                return link;
        return nullptr;
    }
    // Calls the handler with as many arguments as it takes; the rest is dropped.
    template <class T, class Base, class R, class... Taken, class All>
    static void callFitting(T* receiver, R (Base::*handler)(Taken...), All all) {
        static_assert(sizeof...(Taken) <= std::tuple_size_v<All>,
                      "the handler wants more than the signal and the bound arguments give");
        [&]<size_t... I>(std::index_sequence<I...>) {
            (receiver->*handler)(std::get<I>(all)...);
        }(std::index_sequence_for<Taken...>{});
    }

    std::vector<std::shared_ptr<Entry>> links;
    int depth = 0;
};
