// Which Kolv a team has chosen, and what is mounted on it.
#pragma once
#include "engine/core/Value.h"

struct LoadoutKolv {
    std::string teamId, kolvId, primaryGadgetId;
    std::string petId; // "" or "pet0" for none
    std::vector<std::string> additionalGadgets;

    std::shared_ptr<LoadoutKolv> duplicate() const { return std::make_shared<LoadoutKolv>(*this); }

    Dict serialize() const; // for files; what is missing there gets its default
    void deserialize(const Dict& d);
    Bytes to_bytes() const; // for peers; none if the bytes are damaged
    static std::shared_ptr<LoadoutKolv> from_bytes(const Bytes& data);
};
