#include "game/Services.h"
#include "systems/data/Data.h"
#include "systems/logger/Logger.h"
#include "systems/logger/Profiling.h"
#include "systems/network/Network.h"

void makeServices(Program& program) {
    program.enter();
    std::vector<Node*> made;
    auto provide = [&]<class T>(Service<T>& service, std::string_view name) {
        T* node = make<T>();
        node->setName(name);
        made.push_back(service.provide(node));
    };
    provide(Logger, "Logger");
    provide(Network, "Network");
    provide(Data, "Data");
    provide(Profiling, "Profiling");
    for (Node* node : made) program.root()->add(node);
}
