// What nearly every source reads: compiled once, see CMakeLists.txt. Sources still include what they use.
#include "engine/core/ClassRecord.h"
#include "engine/render/Drawn.h"
#include "engine/scene/Node2D.h"
#include "engine/scene/Program.h"
#include "engine/scene/Task.h"
#include "engine/scene/Tween.h"
#include "game/GameWorld.h"
#include "game/Level.h"
#include "systems/network/PackedByteStream.h"
#include <algorithm>
#include <cmath>
#include <deque>
#include <functional>
#include <map>
#include <optional>
#include <ranges>
#include <set>
