#include "content/monster/MonsterKind.h"
#include "engine/core/Text.h"

namespace {
// A breed's place is its number in packets: a new one goes to the end.
constexpr std::string_view BREEDS[] = {"walker",  "flyer",   "stingray",  "mucker",    "bolter",    "driller",
                                       "shifter", "rockman", "tormentor", "butterfly", "beast",     "worm",
                                       "hornet",  "diver",   "tick",      "bigtick",   "scarab",    "stag",
                                       "breeder", "phaser",  "bloater",   "burrower",  "scarabarm", "rock"};

auto& kinds() {
    static std::vector<MonsterKind> all;
    return all;
}
template <class Member, class Wanted> const MonsterKind* find(Member member, Wanted wanted) {
    auto found = std::ranges::find(kinds(), wanted, member);
    return found == kinds().end() ? nullptr : &*found;
}
} // namespace

void MonsterKind::add(std::string_view breed, Start start) {
    auto listed = std::ranges::find(BREEDS, breed);
    if (listed != std::end(BREEDS)) kinds().push_back({breed, start, int(listed - BREEDS)});
}
std::string MonsterKind::scene() const {
    return "content/monster/" + std::string(breed) + "/" + upperCamel(breed);
}
const MonsterKind* MonsterKind::of(int type) { return find(&MonsterKind::type, type); }
const MonsterKind* MonsterKind::named(std::string_view breed) { return find(&MonsterKind::breed, breed); }
