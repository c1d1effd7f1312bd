// Measures twice how long a million writes to a property with a listener take.
#pragma once
#include "engine/scene/Task.h"
#include "systems/data/Data.h"

class DataSandbox : public Node, public PropertyListener {
    NODE(DataSandbox, Node)
public:
    void propertyChanged(const std::string&, const Value&, const Value&) override {}
    void onReady() override { measure(); }

private:
    Task measure();
    void writeAll();
};
