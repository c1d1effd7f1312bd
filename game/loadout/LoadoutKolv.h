// A team's choice of Kolv, and its equipment.
#pragma once
#include "engine/core/Value.h"

struct LoadoutKolv {
    std::string teamId, kolvId, primaryGadgetId;
    std::string petId; // "" or "pet0": no pet
    std::vector<std::string> additionalGadgets;

    std::shared_ptr<LoadoutKolv> duplicate() const { return std::make_shared<LoadoutKolv>(*this); }

    Dict serialize() const; // for files; missing fields get their default
    void deserialize(const Dict& d);
    Bytes toBytes() const; // for packets; fromBytes gives nullptr if they are damaged
    static std::shared_ptr<LoadoutKolv> fromBytes(const Bytes& data);
};
