// The pets of a Kolv: the same ones at the same places on all machines, also after loading and for joining
// peers. The host moves them while no player can see it.
//   if (Pets* pets = Pets::of("team1")) pets->addPet("pet3");   // on the host
#pragma once
#include "engine/math/Random.h"
#include "engine/scene/Node2D.h"
#include "systems/data/SaveRecord.h"

class Pet;

class Pets : public Node2D, public Saveable {
    NODE(Pets, Node2D)
public:
    static Pets* of(std::string_view teamId);
    void addPet(const std::string& id, bool hasHatched = false);
    void only(const std::string& id); // makes this the only pet; "" or "pet0": no pet

    void keep(SaveRecord& save) override;
    void onBuilt() override;
    void physicsStep(double dt) override;
    void frame(double dt) override;

private:
    struct Record {
        std::string id, place;
        uint32_t uid = 0, seed = 0;
        bool isMirrored = false, hatchedThisRun = false;
        void keep(SaveRecord& save);
    };
    struct Kept {
        Record record;
        Weak<Pet> pet;
        double rests = 0; // seconds until the pet may move
    };
    void take(const std::vector<Record>& wanted);
    Node* places(Pet& pet) const;
    void put(Kept& kept);
    std::vector<Node2D*> placesFor(const Kept& kept) const;
    void findRandomPlace(Kept& kept);
    void move(Kept& kept, const Node2D& place);
    bool isMirrored(const Kept& kept, const Node2D& place);
    bool sit(const Kept& kept) const; // false if there is no such place
    bool isWatched() const;
    void changed() const;

    std::vector<Kept> pets;
    Random dice; // separate from the run's random numbers, which must not depend on pets
};
