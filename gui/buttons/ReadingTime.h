// The time that a player needs to notice a question. A press before its end is no answer: it is the second one
// of the double click, or of the two quick taps, that opened the question.
//   question.begin();                 // when the question appears
//   if (!question.isOver()) return;   // before its answer is carried out
#pragma once
#include "engine/scene/Program.h"

class ReadingTime {
public:
    void begin() { end = Program::current->milliseconds() + MILLISECONDS; }
    bool isOver() const { return Program::current->milliseconds() >= end; }

private:
    static constexpr int64_t MILLISECONDS = 400; // a double click takes 100 to 300
    int64_t end = 0;
};
