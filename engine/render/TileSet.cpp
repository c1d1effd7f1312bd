/*
 * Builds a TileSet from the fields of a data file or from fields given directly, loading a Sheet
 * for each source number.
 */
#include "engine/render/TileSet.h"
#include "engine/render/Shelf.h"
#include "engine/scene/DataFile.h"

static TileSet read(const Dict& fields) {
    TileSet set;
    set.cell = fields.get("cell", set.cell);
    for (auto& [source, path] : fields.get("sources").dict())
        set.sources[source.as<int>()] = Sheet::load(path.text());
    return set;
}

Shared<TileSet> TileSet::load(std::string_view path) {
    return Shelf<TileSet>::take(path, [path] { return read(fieldsIn(path)); });
}

// Sets given by path go through the Shelf; fields given directly make a new set on each call.
Shared<TileSet> TileSet::fromValue(const Value& value) {
    return value.isText() ? load(value.text()) : read(value.dict());
}
