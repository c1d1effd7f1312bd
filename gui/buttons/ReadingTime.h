// The time that a player needs to notice a question. A press before its end belongs to the press that opened the
// question: it is the second one of a double click, or of two quick taps, and no answer.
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
