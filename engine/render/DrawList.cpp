#include "engine/render/DrawList.h"
#include "engine/render/Shaders.h"
#include <algorithm>
#include <array>
#include <cstring>
#include <numeric>

namespace {
constexpr int LOWEST_ORDER = -4096, HIGHEST_ORDER = 4095;
constexpr uint32_t NONE = ~0u;

// Brings the numbers into the order of their keys, those of one key as they came.
void sortByKey(std::vector<uint32_t>& numbers, size_t keys, auto keyOf) {
    std::vector<uint32_t> next(keys + 1), sorted(numbers.size());
    for (uint32_t number : numbers) ++next[keyOf(number) + 1];
    std::partial_sum(next.begin(), next.end(), next.begin());
    for (uint32_t number : numbers) sorted[next[keyOf(number)]++] = number;
    numbers.swap(sorted);
}
} // namespace

// ---- what the views see ----

void DrawList::begin(std::vector<Sight> given) {
    sights = std::move(given);
    areas.clear();
    sharpest = 0;
    for (auto& sight : sights) {
        areas.push_back(Bounds::of(sight.area));
        sharpest = std::max(sharpest, sight.sharpness);
    }
    lastBits = lastSeenBy = 0;
    cornerCount = 0;
    indices.clear();
    pieces.clear();
    looks.clear();
    lookNumbers.clear();
    lastKey = {};
    clips.assign(1, {}); // number 0: no clip
}

uint32_t DrawList::seenBy(uint32_t viewBits) {
    if (viewBits == lastBits) return lastSeenBy;
    uint32_t seen = 0;
    for (size_t i = 0; i < sights.size(); ++i)
        if (sights[i].bits & viewBits) seen |= 1u << i;
    lastBits = viewBits;
    return lastSeenBy = seen;
}

bool DrawList::sees(const Frame& frame, const Rect& area) const {
    Bounds bounds = Bounds::of(frame.place.toOuter(area));
    for (size_t i = 0; i < areas.size(); ++i)
        if (frame.seenBy & 1u << i && bounds.meets(areas[i])) return true;
    return false;
}

int DrawList::clipWithin(const Frame& frame, const Rect& area) {
    Rect outer = frame.place.toOuter(area);
    clips.push_back(frame.clip ? outer.intersection(clips[size_t(frame.clip)]) : outer);
    return int(clips.size()) - 1;
}

// ---- recording ----

void DrawList::record(const Drawn& item, const Frame& frame) {
    now = frame;
    itemPlace = frame.place;
    itemPieces = pieces.size();
    outerClips.clear();
    item.draw(*this);
}

void DrawList::beginClip(const Rect& area) {
    outerClips.push_back(now.clip);
    now.clip = clipWithin(now, area);
}
void DrawList::endClip() {
    if (outerClips.empty()) return;
    now.clip = outerClips.back();
    outerClips.pop_back();
}

DrawList::Corner* DrawList::addCorners(size_t count) {
    if (cornerCount + count > corners.size()) corners.resize((cornerCount + count) * 2);
    return &corners[std::exchange(cornerCount, cornerCount + count)];
}

void DrawList::quad(const Shared<Texture>& texture, const Rect& to, const Rect& uv, const Colour& colour) {
    if (texture && texture->size().x == 0) return;
    uint32_t first = uint32_t(cornerCount);
    Corner* corner = addCorners(4);
    Vec2 start = now.place.toOuter(to.position);
    Vec2 across = now.place.x * to.size.x, down = now.place.y * to.size.y;
    Vec2 from = uv.position, end = uv.end();
    Colour shown = colour * now.tint;
    corner[0] = {start, from, shown};
    corner[1] = {start + across, {end.x, from.y}, shown};
    corner[2] = {start + across + down, end, shown};
    corner[3] = {start + down, {from.x, end.y}, shown};

    Bounds bounds{start.x, start.y, start.x, start.y};
    for (int i = 1; i < 4; ++i) bounds.add(corner[i].position);
    Vec2 least = from.min(end), most = from.max(end);
    bool repeats = least.x < 0 || least.y < 0 || most.x > 1 || most.y > 1;
    if (uint32_t* index = addIndices(texture, repeats, bounds, 6))
        for (uint32_t i : {0, 1, 2, 0, 2, 3}) *index++ = first + i;
}

void DrawList::triangles(const Shared<Texture>& texture, std::span<const Corner> given,
                         std::span<const uint16_t> order) {
    if (given.empty() || order.size() < 3 || (texture && texture->size().x == 0)) return;
    uint32_t first = uint32_t(cornerCount);
    Corner* corner = addCorners(given.size());
    Vec2 start = now.place.toOuter(given[0].position), least = given[0].uv, most = least;
    Bounds bounds{start.x, start.y, start.x, start.y};
    for (auto& one : given) {
        *corner = {now.place.toOuter(one.position), one.uv, one.colour * now.tint};
        bounds.add(corner++->position);
        least = least.min(one.uv), most = most.max(one.uv);
    }
    bool repeats = least.x < 0 || least.y < 0 || most.x > 1 || most.y > 1;
    if (uint32_t* index = addIndices(texture, repeats, bounds, order.size()))
        for (uint16_t i : order) *index++ = first + i;
}

// None if nothing of it shows.
uint32_t* DrawList::addIndices(const Shared<Texture>& texture, bool repeats, const Bounds& bounds,
                               size_t count) {
    int clip = now.clip;
    if (clip) {
        Bounds area = Bounds::of(clips[size_t(clip)]);
        if (!bounds.meets(area)) return nullptr;
        bool inside = bounds.left >= area.left && bounds.top >= area.top && bounds.right <= area.right &&
                      bounds.bottom <= area.bottom;
        if (inside) clip = 0;
    }
    uint32_t look = lookOf(texture, repeats, clip), first = uint32_t(indices.size());
    indices.resize(first + count);
    if (pieces.size() > itemPieces && pieces.back().look == look) {
        Piece& piece = pieces.back();
        piece.count += uint32_t(count);
        piece.bounds.add({bounds.left, bounds.top});
        piece.bounds.add({bounds.right, bounds.bottom});
    } else
        pieces.push_back({first, uint32_t(count), look, now.seenBy, now.order, 0, bounds});
    return &indices[first];
}

uint32_t DrawList::lookOf(const Shared<Texture>& texture, bool repeats, int clip) {
    const Material* material = now.material ? now.material->get() : nullptr;
    LookKey key{texture.get(), material, clip * 4 + repeats * 2 + (now.filter == Filter::Linear)};
    if (!looks.empty() && key == lastKey) return lastLook;
    lastKey = key;
    auto [found, isNew] = lookNumbers.try_emplace(key, uint32_t(looks.size()));
    if (isNew) {
        const Shader& shader = shaders.get(material ? material->shader : std::string_view());
        looks.push_back(
            {texture, material ? *now.material : Shared<Material>(), &shader, now.filter, repeats, clip});
    }
    return lastLook = found->second;
}

size_t DrawList::LookKey::operator()(const LookKey& key) const {
    size_t hash = reinterpret_cast<size_t>(key.texture) * 31 + reinterpret_cast<size_t>(key.material);
    return (hash >> 4) * 1021 + size_t(key.rest);
}

void DrawList::Bounds::add(Vec2 point) {
    left = std::min(left, point.x), right = std::max(right, point.x);
    top = std::min(top, point.y), bottom = std::max(bottom, point.y);
}
bool DrawList::Bounds::meets(const Bounds& o) const {
    return left < o.right && o.left < right && top < o.bottom && o.top < bottom;
}
DrawList::Bounds DrawList::Bounds::of(const Rect& rect) {
    Vec2 end = rect.end();
    return {rect.position.x, rect.position.y, end.x, end.y};
}

// ---- batches ----

// Knows for each spot the highest batch that draws there. A piece joins the lowest batch of its look that
// is not below any of the spots that it covers.
class DrawList::Pile {
public:
    Pile(double spot, size_t looks) : spot(spot), newest(looks, NONE) {}
    size_t size() const { return older.size(); }

    uint32_t put(const Piece& piece, bool readsBehind) {
        auto spots = [this](float at) { return int64_t(std::floor(clamp(at / spot, -1e9, 1e9))); };
        int64_t left = spots(piece.bounds.left), right = spots(piece.bounds.right);
        int64_t top = spots(piece.bounds.top), bottom = spots(piece.bounds.bottom);
        bool everywhere = readsBehind || right - left >= SIDE || bottom - top >= SIDE;
        auto eachSpot = [&](auto call) {
            for (int64_t y = top; y <= bottom; ++y)
                for (int64_t x = left; x <= right; ++x)
                    call(highest[size_t((y & (SIDE - 1)) * SIDE + (x & (SIDE - 1)))]);
        };

        uint32_t lowest = floor;
        if (everywhere)
            lowest = std::max(lowest, uint32_t(older.empty() ? 0 : older.size() - 1));
        else
            eachSpot([&](uint32_t& spot) { lowest = std::max(lowest, spot); });

        uint32_t batch = NONE;
        if (!readsBehind)
            for (uint32_t b = newest[piece.look]; b != NONE && b >= lowest; b = older[b]) batch = b;
        if (batch == NONE) {
            batch = uint32_t(older.size());
            older.push_back(std::exchange(newest[piece.look], batch));
        }
        if (everywhere)
            floor = batch + readsBehind;
        else
            eachSpot([&](uint32_t& spot) { spot = batch; });
        return batch;
    }

private:
    static constexpr int SIDE = 64; // the spots repeat beyond: never wrong, at worst one batch more
    double spot;
    std::array<uint32_t, SIDE * SIDE> highest{};
    uint32_t floor = 0;
    std::vector<uint32_t> newest, older; // batch of each look; batch of the same look before each batch
};

void DrawList::finish() {
    sequence.resize(pieces.size());
    std::iota(sequence.begin(), sequence.end(), 0u);
    if (pieces.empty()) return;
    if (!std::ranges::is_sorted(pieces, {}, &Piece::order))
        sortByKey(sequence, HIGHEST_ORDER - LOWEST_ORDER + 1, [this](uint32_t i) {
            return size_t(clamp(pieces[i].order, LOWEST_ORDER, HIGHEST_ORDER) - LOWEST_ORDER);
        });

    constexpr int SPOTS = 48; // across a view
    Vec2 view = sights.empty() ? Vec2::ONE : sights[0].area.size;
    Pile pile(std::max({1.0f, view.x / SPOTS, view.y / SPOTS}), looks.size());
    for (uint32_t i : sequence)
        pieces[i].batch = pile.put(pieces[i], looks[pieces[i].look].shader->readsBehind);
    sortByKey(sequence, pile.size(), [this](uint32_t i) { return pieces[i].batch; });
}

void DrawList::pick(size_t sight, uint32_t firstCorner, std::vector<uint32_t>& out,
                    std::vector<Batch>& batches) const {
    uint32_t bit = 1u << sight, batch = NONE;
    for (uint32_t i : sequence) {
        const Piece& piece = pieces[i];
        if (!(piece.seenBy & bit) || !piece.bounds.meets(areas[sight])) continue;
        if (piece.batch != std::exchange(batch, piece.batch))
            batches.push_back({&looks[piece.look], uint32_t(out.size()), 0});
        batches.back().count += piece.count;
        size_t at = out.size();
        out.resize(at + piece.count);
        for (uint32_t n = 0; n < piece.count; ++n) out[at + n] = indices[piece.first + n] + firstCorner;
    }
}
