#include "content/monster/MonsterKind.h"
#include "engine/core/Text.h"
#include "systems/Utils.h"

namespace {
auto& kinds() {
    static std::vector<MonsterKind> all;
    return all;
}
template <class Member, class Wanted> const MonsterKind* find(Member member, Wanted wanted) {
    auto found = std::ranges::find(kinds(), wanted, member);
    return found == kinds().end() ? nullptr : &*found;
}
} // namespace

void MonsterKind::add(std::string_view breed, Start start) { kinds().push_back({breed, start}); }
int MonsterKind::type() const { return Utils::encode_monster_type(breed); }
std::string MonsterKind::scene() const {
    return "content/monster/" + std::string(breed) + "/" + upperCamel(breed);
}
const MonsterKind* MonsterKind::of(int type) { return find(&MonsterKind::type, type); }
const MonsterKind* MonsterKind::named(std::string_view breed) { return find(&MonsterKind::breed, breed); }
