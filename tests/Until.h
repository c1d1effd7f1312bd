// Steps a test's machines until something has happened, as messages over a bad line may take a while.
//   CHECK(until(party, [&] { return drops(1) == 3; }));  // false if it doesn't happen within ten seconds
#pragma once

bool until(auto& machines, auto happened) {
    for (int patience = 600; patience > 0; --patience, machines.steps(1))
        if (happened()) return true;
    return false;
}
