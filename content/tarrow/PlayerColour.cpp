/*
 * Finds the colour that a player's Tarrow wears in the current palette. The colour comes from the
 * living Tarrow or, before there is one, from the loadout, and is mapped only if that player's
 * flag asks for it.
 */
#include "content/tarrow/PlayerColour.h"
#include "game/Level.h"
#include "game/Tarrows.h"
#include "game/loadout/Loadout.h"
#include "systems/Utils.h"
#include "systems/data/Content.h"
#include "systems/logger/Logger.h"
#include "systems/style/Style.h"
#include <algorithm>

std::string colourInPalette(const std::string& colorId, const Dict& who) {
    auto table = std::ranges::find(content::paletteRgby, Style->paletteId, &content::PlayerColours::palette);
    // A negative number becomes a huge one here, so the check of the size below rejects it too.
    auto number = size_t(Utils::encodeColorId(colorId));
    if (table != content::paletteRgby.end() && number < table->colours.size())
        return Utils::decodeColorId(table->colours[number] - 1);
    // The colour then stays as it was chosen.
    Logger->error("wanted to remap tarrow color, but palette does not have mapping table", "Tarrow.setSkin",
                  who);
    return colorId;
}

std::string wornColour(const std::string& playerId) {
    Tarrow* tarrow = Tarrows->getTarrow(playerId);
    auto known = tarrow ? nullptr : Level->loadout->getLoadoutTarrowByPlayerId(playerId);
    std::string colour = tarrow ? tarrow->colorId : known->colorId;
    bool isMapped = tarrow ? tarrow->remapColorIdPerPalette : known->remapColorIdPerPalette;
    return isMapped ? colourInPalette(colour, {{"playerId", playerId}}) : colour;
}
