#include "content/monster/MonsterKind.h"
#include "content/monster/flyer/Flyer.h"
#include "content/monster/mucker/Mucker.h"
#include "content/monster/rockman/Rockman.h"
#include "content/monster/walker/Walker.h"

namespace {
template <class Kind> Bytes start(const std::string& variant, const std::string& teamId) {
    return Kind::get_spawn_data(variant, teamId);
}
constexpr MonsterKind KINDS[] = {
    {Monster::WALKER, "walker", "content/monster/walker/Walker", start<Walker>},
    {Monster::FLYER, "flyer", "content/monster/flyer/Flyer", start<Flyer>},
    {Monster::MUCKER, "mucker", "content/monster/mucker/Mucker", start<Mucker>},
    {Monster::ROCKMAN, "rockman", "content/monster/rockman/Rockman", start<Rockman>},
};
template <class Member, class Wanted> const MonsterKind* find(Member member, Wanted wanted) {
    auto found = std::ranges::find(KINDS, wanted, member);
    return found == std::end(KINDS) ? nullptr : found;
}
} // namespace

const MonsterKind* MonsterKind::of(int type) {
    return find([](auto& kind) { return int(kind.type); }, type);
}
const MonsterKind* MonsterKind::named(std::string_view breed) { return find(&MonsterKind::breed, breed); }
