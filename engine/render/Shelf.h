// Loads each file once for a program and shares it by path: textures, materials, font settings and others.
#pragma once
#include "engine/core/ClassInfo.h"
#include "engine/scene/Program.h"

template <class T> class Shelf : public Room {
public:
    template <class Load> static Shared<T> take(std::string_view path, Load load) {
        auto& all = Program::current->room<Shelf>().all;
        auto found = all.find(path);
        if (found == all.end()) found = all.emplace(path, Shared<T>(load())).first;
        return found->second;
    }

private:
    std::map<std::string, Shared<T>, std::less<>> all;
};
