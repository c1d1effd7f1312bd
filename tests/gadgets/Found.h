// A gadget that was found and set up, on all machines.
//   Found hull("chainsaw", 1);               // its id, and how many clients
//   hull.at<Chainsaw>(1)->stage;             // the client's copy
#pragma once
#include "tests/kolv/Crew.h"

struct Found : Crew {
    explicit Found(const std::string& id, int clients = 0) : Crew(clients) {
        Dict rules;
        for (size_t i = 0; i < size(); ++i) {
            on(i);
            if (i > 0) Data->replaceAll(rules);
            GameWorld->addUpgrade(id, "team1");
            if (i == 0) rules = Data->serialize();
        }
        on(0);
    }
    template <class T> T* at(size_t machine) {
        on(machine);
        T* gadget = kolv()->template descendant<T>(std::string(T::info().name) + "*");
        REQUIRE(gadget);
        return gadget;
    }
    int waterDrops() { return on(0), int(Level->drops->getAllDrops().size()); }
};
