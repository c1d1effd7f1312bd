/*
 * Keeps the list of registered kinds and answers look-ups by number or by name. Each registration
 * also passes the name, and the icon if there is one, to the tables in `content`.
 */
#include "content/monster/MonsterKind.h"
#include "engine/core/Text.h"
#include "systems/data/Content.h"

namespace {
// Built at the first call, so `add` finds a list whatever order the files are initialised in.
auto& kinds() {
    static std::vector<MonsterKind> all;
    return all;
}
// The result points into the list. A later `add` can move the list, so don't keep the pointer
// across registrations.
template <class Member, class Wanted> const MonsterKind* find(Member member, Wanted wanted) {
    auto found = std::ranges::find(kinds(), wanted, member);
    return found == kinds().end() ? nullptr : &*found;
}
} // namespace

const std::vector<MonsterKind>& MonsterKind::all() { return kinds(); }
void MonsterKind::add(const MonsterKind& kind, Icon icon) {
    kinds().push_back(kind);
    auto& names = content::monsterNames;
    // Kinds can register in any order: if number 5 comes first, the table gets six entries, and 0
    // to 4 stay empty until their kinds arrive.
    names.resize(std::max(names.size(), size_t(kind.type) + 1));
    names[size_t(kind.type)] = kind.breed;
    if (!icon.animation.empty())
        content::monsterIcons.all.push_back({kind.breed, icon.animation, icon.width, icon.height});
}
std::string MonsterKind::scene() const {
    return "content/monster/" + std::string(breed) + "/" + upperCamel(breed);
}
const MonsterKind* MonsterKind::of(int type) { return find(&MonsterKind::type, type); }
const MonsterKind* MonsterKind::named(std::string_view breed) { return find(&MonsterKind::breed, breed); }
