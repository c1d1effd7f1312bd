// A team's choice of Kolv, and its equipment.
#pragma once
#include "engine/core/Value.h"

struct LoadoutKolv {
    std::string teamId, kolvId, primaryGadgetId;
    std::string petId; // "" or "pet0": no pet
    std::vector<std::string> additionalGadgets;

    std::shared_ptr<LoadoutKolv> duplicate() const { return std::make_shared<LoadoutKolv>(*this); }

    Dict serialize() const;          // for files
    void deserialize(const Dict& d); // missing fields get their default
    Bytes toBytes() const;           // for packets
    // Returns nullptr if the bytes are damaged.
    static std::shared_ptr<LoadoutKolv> fromBytes(const Bytes& data);
};
