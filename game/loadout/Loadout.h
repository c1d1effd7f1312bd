// What a run starts from: mode, world, difficulty, a Kolv for each team and a Tarrow for each player.
//
// Records are shared: a copied loadout lists the same Kolvs and Tarrows until somebody takes a `duplicate` of
// one. Files hold the dictionary form, peers get the byte form.
#pragma once
#include "game/loadout/LoadoutKolv.h"
#include "game/loadout/LoadoutTarrow.h"
#include <map>

struct Loadout {
    std::vector<std::shared_ptr<LoadoutKolv>> kolvs;
    std::vector<std::shared_ptr<LoadoutTarrow>> tarrows;         // of those who play now
    std::vector<std::shared_ptr<LoadoutTarrow>> tarrowTemplates; // of everybody known: kept between runs
    std::string modeId, worldId, palette;                        // no world, no palette: the run picks them
    Dict modeConfig;                                             // by the MODE_CONFIG keys of Const
    std::map<std::string, int, std::less<>> difficultyByTeamId;  // and under "map" that of the mine
    Dict globalAreaOverrides; // gravity and the like, from world modifiers; for this run alone

    static std::shared_ptr<Loadout> default_(); // a relic hunt with the first Kolv and the first Tarrow
    static std::shared_ptr<Loadout> empty();    // the same without a mode
    static std::shared_ptr<LoadoutKolv> createDefaultKolv();
    static std::shared_ptr<LoadoutTarrow> createDefaultTarrow();

    void addKolv(const std::shared_ptr<LoadoutKolv>& kolv); // unless it is there
    LoadoutTarrow* tarrow() const { return tarrows.empty() ? nullptr : tarrows[0].get(); }
    std::vector<std::shared_ptr<LoadoutTarrow>> getLoadoutTarrows() const { return tarrowTemplates; }
    // Copies; a default record if there is no template. Devices -1 and 0 count as one.
    std::shared_ptr<LoadoutTarrow> getLoadoutTarrowByDeviceId(int deviceId) const;
    std::shared_ptr<LoadoutTarrow> getLoadoutTarrowByPlayerId(std::string_view playerId) const;

    // ---- between templates and the run ----
    void loadTarrows();                             // everybody known takes part
    void saveTarrowsToTemplates();                  // only those who play are known
    void updateTemplates();                         // those who play, behind the others
    void saveStateToTemplate(const Tarrow& tarrow); // where it stands, and its buffs

    // ---- copies ----
    std::shared_ptr<Loadout> duplicate() const; // without templates
    // For the next run: without world and palette, its Tarrows back at the start, also in this loadout.
    std::shared_ptr<Loadout> asLoadout() const;
    std::shared_ptr<Loadout> asLoadoutWithTemplates() const;

    Dict serialize() const;
    void deserialize(const Dict& d); // the Tarrows become templates
    Bytes to_bytes() const;          // without templates
    // None if the bytes are damaged.
    static std::shared_ptr<Loadout> from_bytes(const Bytes& buffer, bool set_tarrows = true);
    Bytes loadout_tarrows_to_bytes() const; // the templates
    void loadout_tarrows_from_bytes(const Bytes& buffer);
};
