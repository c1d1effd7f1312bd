/*
 * Joins changes three ways: what was last known, what this program has now, and what the file
 * holds meanwhile. read sets the known state; write takes the folder's lock, reads the file again,
 * joins and stores.
 */
#include "engine/io/SharedRecord.h"
#include "engine/io/FolderLock.h"
#include "engine/io/Json.h"

static Value joined(const Value& before, const Value& now, const Value& others) {
    if (now == before) return others;
    if (others == before) return now;
    if (now.isNumber() && others.isNumber()) return now.real() < others.real() ? others : now;
    if (!now.isList() || !others.isList()) return now;
    // Only entries that are new in the other list are added: [a], [a, b] and [a, c] give [a, b,
    // c]. An entry that this program removed stays away.
    List all = now.list().copy();
    for (auto& entry : others.list())
        if (!before.list().has(entry) && !all.has(entry)) all.push(entry);
    return all;
}

static Dict joinedEntries(const Dict& before, const Dict& now, const Dict& others, auto join) {
    Dict all = now.copy();
    all.merge(others);
    for (auto& key : all.keys()) {
        Value value = join(before.get(key), now.get(key), others.get(key));
        // None stands for a missing key, so a key that one side removed and the other left alone
        // disappears.
        value.isNone() ? void(all.erase(key)) : all.set(key, value);
    }
    return all;
}

// Dictionaries in the record, such as the badges of each assignment, are joined entry by entry.
Dict joinedChanges(const Dict& before, const Dict& now, const Dict& others) {
    return joinedEntries(before, now, others, [](const Value& old, const Value& own, const Value& other) {
        return own.isDict() && other.isDict()
                   ? Value(joinedEntries(old.dict(), own.dict(), other.dict(), joined))
                   : joined(old, own, other);
    });
}

static Dict stored(const Folder& folder, const std::string& path) {
    return fromJson(folder.readText(path).value_or("")).dict();
}
Dict SharedRecord::read() {
    known = stored(folder, path);
    // The caller gets a deep copy, as changes to a shared one would also alter `known` and then
    // not be noticed as changes.
    return known.deepCopy();
}
FileError SharedRecord::write(const Dict& now) {
    // Held until the function returns. Otherwise another program could store something between the
    // reading and the writing below, and lose it.
    FolderLock lock(folder);
    auto fault = folder.writeText(path, toJson(joinedChanges(known, now, stored(folder, path))));
    // Remembers `now` and not the joined record: the caller's copy lacks the others' entries, and
    // the next write would take them for removed.
    if (!fault) known = now.deepCopy();
    return fault;
}
