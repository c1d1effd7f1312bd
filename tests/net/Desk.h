// A node that writes down each call with its sender: "1 order" is a call of `order` by peer 1.
#pragma once
#include "engine/net/Call.h"
#include "engine/scene/Node2D.h"
#include "tests/Party.h"

using Lines = std::vector<std::string>;

class Desk : public Node2D {
    NODE(Desk, Node2D)
public:
    Lines heard;
    void write(const std::string& line) { // all desks of a program share one list
        tree().root()->child<Desk>("Desk")->heard.push_back(std::to_string(net().sender()) + " " + line);
    }

    void note(int number) { write(name() + " " + std::to_string(number)); }
    void hurry(int number) { write("hurry " + std::to_string(number)); }
    void store(Bytes bytes) { write("store " + std::to_string(bytes.size())); }
    void weigh(double weight) { write("weigh " + std::to_string(int(weight))); }
    void order() { write("order"); }
    void move(Vec2 to, double speed) { write("move " + std::to_string(int(to.x + to.y + speed))); }
    void knock() { write("knock"); }
    void secret() { write("secret"); }
    void vanish() { freeNow(); }
    void outer(bool waits); // makes another call while it runs

    void put(Vec2, int drawer, std::string) { write("put " + std::to_string(drawer)); }
    void lock() { write("lock"); }
    bool hasKey() const { return key == net().sender(); }
    int key = 0; // the peer that has the key
};

// A party whose machines all have desks at the same places.
struct Office : Party {
    explicit Office(int clients = 1, Weather weather = {}) : Party(clients, weather) {
        for (size_t i = 0; i < size(); ++i)
            for (int k = 0; k < 2; ++k) (*this)[i].root()->add(make<Desk>());
    }
    Desk* desk(size_t i, const char* name = "Desk") { return (*this)[i].root()->child<Desk>(name); }
    Lines take(size_t i) { return std::exchange(desk(i)->heard, {}); }
};
