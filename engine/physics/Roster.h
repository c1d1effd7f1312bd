// A list in order of arrival. Members may be added and removed while `each` runs. Their class needs a field
// `slot`, where the list keeps their index.
#pragma once
#include <vector>

template <class T> class Roster {
public:
    void add(T* member) {
        member->slot = members.size();
        members.push_back(member);
    }
    void remove(T* member) {
        members[member->slot] = nullptr;
        ++holes;
    }
    template <class Call> void each(Call call) {
        ++walks;
        for (size_t i = 0, count = members.size(); i < count; ++i)
            if (T* member = members[i]) call(*member);
        if (--walks == 0 && holes > members.size() / 4) sweep();
    }

private:
    void sweep() {
        std::erase(members, nullptr);
        for (size_t i = 0; i < members.size(); ++i) members[i]->slot = i;
        holes = 0;
    }
    std::vector<T*> members;
    size_t holes = 0;
    int walks = 0;
};
