// How a class registers its fields and operations, one line each:
//   REGISTER(Door, c) {
//       c.field("width", &Door::width)
//        .field("position", &Door::position, &Door::setPosition)
//        .choice("material", &Door::material, {"wood", "iron"})
//        .remote("open_to", &Door::openTo, FromOwner)
//        .operation("close", &Door::close);
//   }
#pragma once
#include "engine/core/ClassInfo.h"

// Does a value from a scene file or a remote call fit the type? A whole number fits a real field, never the
// other way round.
template <class T> bool fits(const Value& v) {
    using Kind = Value::Kind;
    // Takes the bounds of the length as well as the entries: with (3, 4) a colour may be [1, 0, 0]
    // or [1, 0, 0, 1], but [1, 0] is refused.
    auto numbers = [&](size_t least, size_t most) {
        if (!v.isList()) return false;
        auto list = v.list();
        if (list.size() < least || list.size() > most) return false;
        for (auto& entry : list)
            if (!entry.isNumber()) return false;
        return true;
    };
    // The order of the cases matters. bool counts as an integral type too, so its case comes
    // first; otherwise a bool field would ask for a whole number. A type without a case here fits
    // nothing.
    if constexpr (std::is_same_v<T, Value>)
        return true;
    else if constexpr (std::is_same_v<T, bool>)
        return v.isBool();
    else if constexpr (std::is_integral_v<T> || std::is_enum_v<T>)
        return v.isWhole();
    else if constexpr (std::is_floating_point_v<T>)
        return v.isNumber();
    else if constexpr (std::is_same_v<T, std::string>)
        return v.isText();
    else if constexpr (std::is_same_v<T, Vec2>)
        return v.kind() == Kind::Vec2 || v.kind() == Kind::Vec2i || numbers(2, 2);
    else if constexpr (std::is_same_v<T, Vec2i>)
        return v.kind() == Kind::Vec2i || numbers(2, 2);
    else if constexpr (std::is_same_v<T, Colour>)
        return v.kind() == Kind::Colour || v.isText() || numbers(3, 4);
    else if constexpr (std::is_same_v<T, List>)
        return v.isList();
    else if constexpr (std::is_same_v<T, Dict>)
        return v.isDict();
    else if constexpr (std::is_same_v<T, Bytes>)
        return v.isBytes();
    else if constexpr (IsVector<T>::value) {
        // Checks each entry against the element type, so nested vectors are checked down to their
        // innermost values. An empty list fits.
        if (!v.isList()) return false;
        for (auto& entry : v.list())
            if (!fits<typename T::value_type>(entry)) return false;
        return true;
    } else
        return false;
}
// The words for `wants`, chosen at compile time. As in `fits`, bool stands ahead of the integers
// because it is integral as well.
template <class T> constexpr const char* kindName() {
    if constexpr (std::is_same_v<T, bool>)
        return "true or false";
    else if constexpr (std::is_integral_v<T> || std::is_enum_v<T>)
        return "a whole number";
    else if constexpr (std::is_floating_point_v<T>)
        return "a number";
    else if constexpr (std::is_same_v<T, std::string>)
        return "a text";
    else if constexpr (std::is_same_v<T, Vec2>)
        return "[x, y]";
    else if constexpr (std::is_same_v<T, Vec2i>)
        return "[x, y] in whole numbers";
    else if constexpr (std::is_same_v<T, Colour>)
        return "\"#rrggbb\" or [r, g, b, a]";
    else if constexpr (std::is_same_v<T, Dict>)
        return "a dictionary";
    else
        return "a list";
}

template <class T> struct IsShared : std::false_type {};
template <class T> struct IsShared<Shared<T>> : std::true_type {
    using type = T;
};
// Matches a plain pointer and a Weak alike. `type` is the class behind it, which a node must have
// to be assigned.
template <class T> struct IsReference : std::false_type {};
template <class T> struct IsReference<T*> : std::true_type {
    using type = T;
};
template <class T> struct IsReference<Weak<T>> : std::true_type {
    using type = T;
};

// Reads the value of a Shared field from a scene file. CurveForms.h has the forms of curves and gradients.
template <class T> struct FileForm {
    // Used unless FileForm is specialised for T. A specialisation must be declared before the
    // field is registered, or this general form is chosen.
    static auto read(const Value& value) { return T::fromValue(value); }
};

// Fills a ClassInfo through chained calls. The functions it stores receive an Object and cast it
// to T without a check, so they may only be run on objects that really are a T.
template <class T> class ClassRecord {
public:
    explicit ClassRecord(ClassInfo& target) : info(target) {}

    // Registers a plain value, a reference to another node of the scene, or a Shared value, whose type needs
    // `static T fromValue(const Value&)` or a FileForm.
    template <class C, class F> ClassRecord& field(std::string_view name, F C::* member) {
        // The type of the member decides which functions of the Field are filled: setObject and
        // getObject for a reference, the three baked ones for a Shared value, get and set for the
        // rest. The others stay empty, so test one before calling it.
        ClassInfo::Field made{.name = name};
        if constexpr (IsReference<F>::value) {
            // An object of the wrong class becomes nullptr in the cast, which leaves the field
            // empty rather than pointing at something of another type.
            made.setObject = [member](Object& o, Object* to) {
                static_cast<T&>(o).*member = dynamic_cast<typename IsReference<F>::type*>(to);
            };
            made.getObject = [member](const Object& o) -> Object* {
                // A Weak converts to a plain pointer here and gives nullptr once its object has
                // ended. The cast to Object is dynamic since the type may be an ability that
                // doesn't derive from Object.
                typename IsReference<F>::type* to = static_cast<const T&>(o).*member;
                return dynamic_cast<Object*>(to);
            };
            made.wants = "the path of a node of the right class";
        } else if constexpr (IsShared<F>::value) {
            made.bake = [](const Value& v) {
                return std::any(F(FileForm<typename IsShared<F>::type>::read(v)));
            };
            // Copies only the Shared handle, so all instances set from one baked value refer to
            // the same T. The any must hold exactly F; any_cast throws on anything else.
            made.setBaked = [member](Object& o, const std::any& baked) {
                static_cast<T&>(o).*member = std::any_cast<F>(baked);
            };
            made.getBaked = [member](const Object& o) { return std::any(static_cast<const T&>(o).*member); };
        } else {
            made.get = [member](const Object& o) { return Value(static_cast<const T&>(o).*member); };
            // Converts without asking `accepts`; whoever sets a value from a file has to ask
            // first.
            made.set = [member](Object& o, const Value& v) { static_cast<T&>(o).*member = v.as<F>(); };
            made.accepts = fits<F>;
            made.wants = kindName<F>();
        }
        return add(std::move(made));
    }
    // Getter and setter may come from different base classes, hence C and D. The setter's argument
    // type decides how the value is read, without const and reference; a string_view is read as
    // std::string, since a view owns no text.
    template <class C, class D, class F, class Taken>
    ClassRecord& field(std::string_view name, F (C::*get)() const, void (D::*set)(Taken)) {
        using Given = std::decay_t<Taken>;
        using Plain = std::conditional_t<std::is_same_v<Given, std::string_view>, std::string, Given>;
        ClassInfo::Field made{.name = name};
        if constexpr (IsShared<Plain>::value) {
            made.bake = [](const Value& v) {
                return std::any(Plain(FileForm<typename IsShared<Plain>::type>::read(v)));
            };
            made.setBaked = [set](Object& o, const std::any& baked) {
                (static_cast<T&>(o).*set)(std::any_cast<Plain>(baked));
            };
            // Converts to the setter's type, whatever the getter returns, because setBaked can
            // only cast the any back to exactly that type.
            made.getBaked = [get](const Object& o) {
                return std::any(Plain((static_cast<const T&>(o).*get)()));
            };
        } else {
            made.get = [get](const Object& o) { return Value((static_cast<const T&>(o).*get)()); };
            made.set = [set](Object& o, const Value& v) { (static_cast<T&>(o).*set)(v.as<Plain>()); };
            made.accepts = fits<Plain>;
            made.wants = kindName<Plain>();
        }
        return add(std::move(made));
    }
    // Registers an enumeration by the names that scene files use. List them in the order of the enumerators.
    template <class C, class E>
    ClassRecord& choice(std::string_view name, E C::* member, std::vector<std::string> names) {
        // The value of an enumerator is used as an index into `names`, so the enumeration has to
        // count from 0 without gaps.
        return addChoice<E>(
            name, std::move(names), [member](const T& o) { return o.*member; },
            [member](T& o, E state) { o.*member = state; });
    }
    template <class C, class D, class E> ClassRecord&
    choice(std::string_view name, E (C::*get)() const, void (D::*set)(E), std::vector<std::string> names) {
        return addChoice<E>(
            name, std::move(names), [get](const T& o) { return (o.*get)(); },
            [set](T& o, E state) { (o.*set)(state); });
    }

    template <class C, class... A>
    ClassRecord& remote(std::string_view name, void (C::*method)(A...), int rule) {
        // Both the key and the stored function keep the member pointer: the key to find the
        // operation from a method, the function to call it. The name is only a view, so its text
        // must outlive the ClassInfo, as a literal does.
        info.operations.push_back({name, MethodKey(method), rule, sizeof...(A),
                                   [](const Value& v, size_t i) {
                                       // One check for each argument: for a method that takes
                                       // (int, bool) the list is fits<int>, fits<bool>, nullptr,
                                       // and i = 1 picks the second. The nullptr keeps the array
                                       // from being empty for a method without arguments, so i
                                       // must stay below the number of arguments.
                                       bool (*kinds[])(const Value&) = {fits<std::decay_t<A>>..., nullptr};
                                       return kinds[i](v);
                                   },
                                   [method](Object& o, std::span<const Value> args) {
                                       // Neither the number nor the types of the arguments are
                                       // checked here. Compare with `arguments` and ask `accepts`
                                       // before running it.
                                       run(static_cast<T&>(o), method, args, std::index_sequence_for<A...>{});
                                   }});
        return *this;
    }
    // Limits the arguments of the remote call registered just before, in their order. Arguments without a
    // limit here get `usualLimit`.
    //   .remote("open_to", &Door::openTo, FromOwner).accepts(sendersPlayer, within(200))
    template <class... L> ClassRecord& accepts(const L&... limits) {
        // Replaces the whole list of limits. As it takes the last operation, at least one must be
        // registered already.
        info.operations.back().limits = {limits...};
        return *this;
    }
    // Refuses the remote call registered just before unless `isTheirs` returns true. `isTheirs` can ask
    // `net().sender()` who calls.
    template <class C> ClassRecord& onlyIf(bool (C::*isTheirs)() const) {
        // Like `accepts`, this changes the last operation, so a line that registers another one in
        // between would redirect it.
        info.operations.back().isTheirs = [isTheirs](const Object& o) {
            return (static_cast<const T&>(o).*isTheirs)();
        };
        return *this;
    }
    template <class C, class... A> ClassRecord& operation(std::string_view name, void (C::*method)(A...)) {
        return remote(name, method, LocalOnly);
    }

private:
    template <class E, class Get, class Set>
    ClassRecord& addChoice(std::string_view name, std::vector<std::string> names, Get get, Set set) {
        ClassInfo::Field made{.name = name};
        // Each function keeps its own copy of the names, as the argument ends with this call. at()
        // throws if an enumerator has no name.
        made.get = [get, names](const Object& o) {
            return Value(names.at(size_t(get(static_cast<const T&>(o)))));
        };
        // Takes the name or the number: with {"wood", "iron"}, "iron" and 1 both set the second
        // enumerator. A value that matches neither leaves the field as it was.
        made.set = [set, names](Object& o, const Value& v) {
            for (size_t i = 0; i < names.size(); ++i)
                if (v == Value(names[i]) || v == Value(i)) set(static_cast<T&>(o), E(i));
        };
        made.accepts = fits<std::string>;
        made.wants = "one of its names";
        return add(std::move(made));
    }
    ClassRecord& add(ClassInfo::Field made) {
        info.fields.push_back(std::move(made));
        return *this;
    }
    // Unpacks the arguments by index: for two of them it calls method(args[0].as<A0>(),
    // args[1].as<A1>()). The types are decayed, so a parameter `const std::string&` asks for a
    // std::string.
    template <class C, class... A, size_t... I> static void
    run(T& target, void (C::*method)(A...), std::span<const Value> args, std::index_sequence<I...>) {
        (target.*method)(args[I].template as<std::decay_t<A>>()...);
    }
    // Written to directly while registering, so the ClassInfo must outlive this record.
    ClassInfo& info;
};
