// Many lumps of ore in one net, carried and delivered as one. Its lumps are named once: they are what one
// sees, what it collides with, what its team gets and what a save keeps.
//   PackedDrop::Contents pack{.lumps = {{PackedDrop::IRON, {-4, 0}}, {PackedDrop::SAND, {4, 0}}}};
//   Level->drops->network_spawn({.type = "pack", .position = at, .data = pack.bytes()});
#pragma once
#include "content/drop/Drop.h"

class Sprite;

class PackedDrop : public Drop {
    NODE(PackedDrop, Drop)
public:
    static constexpr size_t MOST = 40; // lumps
    enum Ore : uint8_t { IRON, WATER, SAND };
    static std::optional<Ore> oreOf(std::string_view type);

    struct Lump {
        Ore ore = IRON;
        Vec2 at; // before they shrink
        double turn = 0;
        void keep(SaveRecord& save);
    };
    struct Contents {
        std::vector<Lump> lumps{};
        double size = 1;     // of each lump, once it is packed
        bool isNew = false;  // they have still to shrink
        uint32_t bundle = 0; // in which they flew, and what pull was left on them
        float pull = 0;
        Bytes bytes() const;
        void keep(SaveRecord& save);
    };
    Contents pack;

    std::vector<std::string> contents() const override;
    void keep(SaveRecord& save) override;
    void onBuilt() override;
    void onReady() override;

private:
    void fill();
    void flyOn();
    void squeeze(double size);
};
