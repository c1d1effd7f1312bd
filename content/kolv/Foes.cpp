#include "content/kolv/Foes.h"
#include "game/Level.h"

WaveDirector* WaveDirector::of(std::string_view teamId) {
    auto found = Level->monstersByTeamId.find(teamId);
    return found == Level->monstersByTeamId.end() ? nullptr : as<WaveDirector>(found->second);
}
