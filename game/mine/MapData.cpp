/*
 * Stores a mine as three separate layers of cells and turns them into pairs of 32-bit numbers and
 * back. getLayerData writes the pairs and setLayerData checks and reads them. pack and unpack use
 * the same two methods, so a change to the pair format affects packets and packed mines alike. The
 * queries read the layers directly and keep no counts of their own.
 */
#include "game/mine/MapData.h"
#include "engine/core/ByteForm.h"
#include "engine/io/Packing.h"
#include "engine/math/Hash.h"
#include <algorithm>
#include <cstring>

namespace {
constexpr int ENTRANCE_ROW = -2;

// Packets contain a cell's value as column and row of a table, in which each layer has rows of its own.
constexpr int COLUMNS = 10, FIRST_ROW[MapData::LAYERS] = {3, 2, 0};

// The column is cut to 16 bits, or the sign bits of a negative one would overwrite the row. Cell
// (-1, 2) gives 0x0002FFFF = 196607, and parted gets -1 back through int16_t and 2 through the
// shift.
int32_t joined(int low, int high) { return int32_t(uint32_t(high) << 16 | uint16_t(low)); }
Vec2i parted(int32_t both) { return {int16_t(both), both >> 16}; }

int64_t checksum(const Bytes& bytes) {
    return int64_t(hashOf(std::string_view(reinterpret_cast<const char*>(bytes.data()), bytes.size())));
}
} // namespace

void MapData::clear() {
    for (auto& layer : layers) layer.clear();
}

// Ore, marked dirt and cells outside the mine all fail the comparison. Without offsets the result
// is true.
bool MapData::isAreaFree(Vec2i start, std::span<const Vec2i> offsets) const {
    return std::all_of(offsets.begin(), offsets.end(),
                       [&](Vec2i offset) { return getResourcev(start + offset) == TILE_DIRT_START; });
}

MapData::Cells MapData::getRevealedCells() const {
    Cells open;
    // Goes through the hardness layer, as an open cell has no entry among the resources and a cell
    // outside the mine looks the same there.
    layers[LAYER_HARDNESS].each([&](Vec2i cell, int) {
        if (getResourcev(cell) == TILE_EMPTY) open.push_back(cell);
    });
    return open;
}

// The list is ordered by kind first, and by position in the layer only within a kind.
MapData::Cells MapData::getMineableTileCoords() const {
    Cells all;
    for (int id : {TILE_IRON, TILE_WATER, TILE_SAND, TILE_GADGET, TILE_RELIC, TILE_RELIC_SWITCH,
                   TILE_SUPPLEMENT, TILE_DIRT_START}) {
        Cells some = getResourceCellsById(id);
        all.insert(all.end(), some.begin(), some.end());
    }
    return all;
}

MapData::Cells MapData::getEntryCoords(bool allowEmpty) const {
    Cells entries;
    // Searches only one row, as this is called for each opened tile.
    for (Vec2i cell : layers[LAYER_BIOME].cellsInRow(ENTRANCE_ROW))
        if (getBiomev(cell) == 0 && getHardnessv(cell) >= 0 && getResourcev(cell) == TILE_EMPTY)
            entries.push_back(cell);
    // Gives callers that don't allow an empty list at least one cell to use.
    if (entries.empty() && !allowEmpty) entries.push_back({0, 0});
    return entries;
}

int MapData::getMineableTileCount() const {
    // Digging erases only the resource, so the biome layer still counts cells that are open by
    // now.
    return int(layers[LAYER_BIOME].size()) - int(layers[LAYER_HARDNESS].count(HARDNESS_INDESTRUCTIBLE));
}
int MapData::getRemainingMineableTileCount() const {
    return int(layers[LAYER_RESOURCES].size()) - int(layers[LAYER_RESOURCES].count(TILE_BORDER));
}

Recti MapData::getUsedRect() const {
    Recti all;
    for (auto& layer : layers)
        if (layer.size() > 0) all = all.empty() ? layer.used() : all.merged(layer.used());
    // Empty layers were skipped, so their rectangles cannot stretch the result. Without any cells
    // it is a default rectangle.
    return all;
}
Vec2i MapData::getMaxSize() const {
    Recti used = getUsedRect();
    int left = std::abs(used.position.x);
    // The wider side counts twice. Columns -5 to 7 give left = 5 and 13 - 5 = 8 for the other
    // side, so the width is 2 * 8 + 2 = 18.
    return {2 * std::max(left, used.size.x - left) + 2, used.size.y + 2};
}

void MapData::stack(const MapData& other, Vec2i coordinateOffset) {
    for (int layer = 0; layer < LAYERS; ++layer)
        other.layers[layer].each(
            [&](Vec2i cell, int value) { layers[layer].set(cell + coordinateOffset, value); });
    // The copy above brings no holes, as open cells have no resource to copy. This pass makes
    // them, and the biome test tells an open cell of the other grid from one that it lacks.
    for (Vec2i cell : getUsedResourceCells()) {
        Vec2i there = cell - coordinateOffset;
        if (other.getResourcev(there) == TILE_EMPTY && other.getBiomev(there) >= 0) clearResource(cell);
    }
}

std::vector<int32_t> MapData::getLayerData(int layer) const {
    std::vector<int32_t> data;
    data.reserve(layers[layer].size() * 2);
    layers[layer].each([&](Vec2i cell, int value) {
        data.push_back(joined(cell.x, cell.y));
        // Resources up to 19 fill rows 0 and 1, hardness has row 2, and biomes begin at row 3.
        // Biome 12 becomes column 2, row 1 + 3 = 4.
        data.push_back(joined(value % COLUMNS, value / COLUMNS + FIRST_ROW[layer]));
    });
    return data;
}

bool MapData::setLayerData(int layer, std::span<const int32_t> data) {
    if (layer < 0 || layer >= LAYERS || data.size() % 2 != 0) return false;
    // Filled apart from the present layer, which is replaced only after the last pair has passed.
    CellLayer read;
    for (size_t i = 0; i < data.size(); i += 2) {
        Vec2i place = parted(data[i + 1]);
        int row = place.y - FIRST_ROW[layer];
        if (place.x < 0 || place.x >= COLUMNS || row < 0) return false;
        read.set(parted(data[i]), row * COLUMNS + place.x);
        // Each pair must add one cell: after the pair at i = 4, the size has to be 3.
        if (read.size() != i / 2 + 1) return false; // the same cell twice, or one outside the map
    }
    layers[layer] = std::move(read);
    return true;
}

Dict MapData::layersByNumber() const {
    Dict numbered;
    for (int layer = 0; layer < LAYERS; ++layer) numbered.set(layer, getLayerData(layer));
    return numbered;
}

// A packed mine begins with its unpacked size and a checksum.
Bytes MapData::pack() const {
    // unpack relies on this order: the team first, then the layers by number.
    List parts{teamId};
    for (int layer = 0; layer < LAYERS; ++layer) {
        std::vector<int32_t> data = getLayerData(layer);
        auto bytes = reinterpret_cast<const uint8_t*>(data.data());
        parts.push(Bytes(bytes, bytes + data.size() * sizeof(int32_t)));
    }
    Bytes plain = toBytes(parts);
    Bytes packed = toBytes(List{"mine", plain.size(), checksum(plain)});
    Bytes body = ::pack(plain);
    packed.insert(packed.end(), body.begin(), body.end());
    return packed;
}

std::optional<MapData> MapData::unpack(std::span<const uint8_t> packed) {
    size_t taken = 0;
    auto head = readValue(packed, taken);
    if (!head || !head->isList() || head->list().size() != 3 || head->list()[0] != Value("mine")) return {};
    // The header is read first, as it holds the size needed here, and `taken` marks where the
    // packed body begins.
    auto plain = ::unpack(packed.subspan(taken), head->list()[1].whole(-1));
    // Checked before the content is parsed, so fromBytes never sees bytes that fail the checksum.
    if (!plain || checksum(*plain) != head->list()[2].whole()) return {};

    List parts = fromBytes(*plain).list();
    if (parts.size() != 1 + LAYERS) return {};
    MapData read;
    read.teamId = parts[0].text();
    for (int layer = 0; layer < LAYERS; ++layer) {
        const Bytes& bytes = parts[size_t(layer) + 1].bytes();
        std::vector<int32_t> data(bytes.size() / sizeof(int32_t));
        // Copied because the bytes may not be aligned for 32-bit numbers. An empty layer is
        // skipped, as its pointers may be null.
        if (!data.empty()) std::memcpy(data.data(), bytes.data(), data.size() * sizeof(int32_t));
        if (!read.setLayerData(layer, data)) return {};
    }
    return read;
}
