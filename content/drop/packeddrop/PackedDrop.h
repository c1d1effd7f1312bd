// Many lumps of ore in one net, carried and delivered as one. One list of lumps determines the pictures, the
// collision shapes, what the team gets and what is saved.
//   PackedDrop::Contents pack{.lumps = {{PackedDrop::IRON, {-4, 0}}, {PackedDrop::SAND, {4, 0}}}};
//   Level->drops->networkSpawn({.type = "pack", .position = at, .data = pack.bytes()});
#pragma once
#include "content/drop/Drop.h"

class Sprite;

class PackedDrop : public Drop {
    NODE(PackedDrop, Drop)
public:
    static constexpr size_t MOST_LUMPS = 40;
    enum Ore : uint8_t { IRON, WATER, SAND };
    static std::optional<Ore> oreOf(std::string_view type);

    struct Lump {
        Ore ore = IRON;
        Vec2 at; // position in the pack, before the lumps shrink
        double turn = 0;
        void keep(SaveRecord& save);
    };
    struct Contents {
        std::vector<Lump> lumps{};
        double size = 1;     // scale of each lump, once it has shrunk
        bool isNew = false;  // the lumps still have to shrink
        uint32_t bundle = 0; // UID of the DropBundle in which the lumps flew; 0: none
        float pull = 0;      // strength of the bundle's pull when the pack was made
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
