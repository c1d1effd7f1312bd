// Questions that this machine has asked another one and that have no answer yet, such as "may this player take
// that drop?". Each ends with its answer, or by itself after a while: the host leaves some refusals
// unanswered, and the thing that it was asked about may be gone. Use this instead of a mark of your own, which
// a missing answer would leave set for good.
//
//   Questions<int> wanted;                                      // a member of the node that asks
//   if (wanted.ask(*this, uid)) remote(drops, &Drops::requestPickup, uid, player).toHost();
//   wanted.end(uid);                                            // in the remote call that brings the answer
//
// `Questions<>` is for a node that asks one question at a time.
#pragma once
#include "engine/scene/Node.h"
#include <algorithm>
#include <variant>

template <class What = std::monostate> class Questions {
public:
    explicit Questions(double patienceSeconds = 3) : patience(patienceSeconds) {}
    Questions(const Questions&) = delete;

    // False if the same question is still open. `unanswered` runs if no answer comes in time, just before the
    // question ends: it can do what a refusal does.
    bool ask(Node& asker, What what = {}, std::function<void()> unanswered = [] {}) {
        if (isOpen(what)) return false;
        open.emplace_back(what, ++number);
        asker.after(patience, [this, what, asked = number, unanswered = std::move(unanswered)] {
            // Compares the number, too, as the same question may have been answered and asked again.
            if (std::ranges::find(open, Open(what, asked)) == open.end()) return;
            unanswered();
            end(what);
        });
        return true;
    }
    bool isOpen(const What& what = {}) const {
        return std::ranges::find(open, what, &Open::first) != open.end();
    }
    // True if the question was open.
    bool end(const What& what = {}) {
        return std::erase_if(open, [&](auto& each) { return each.first == what; }) > 0;
    }

private:
    using Open = std::pair<What, uint64_t>;
    double patience;
    std::vector<Open> open;
    uint64_t number = 0; // of the newest question
};
