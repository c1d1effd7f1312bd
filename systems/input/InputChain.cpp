// Adds processors to the chain and removes them. InputSystemService::frame does this, so that the chain never
// changes while an event passes through it.
#include "game/stage/Stage.h"
#include "game/stage/StageManager.h"
#include "systems/input/InputSystem.h"
#include "systems/logger/Logger.h"

bool InputSystemService::isValidSuccessor(const InputProcessor* processor, int deviceId) {
    return processor->isInTree() &&
           (deviceId == ANY_DEVICE || processor->deviceId == ANY_DEVICE || processor->deviceId == deviceId);
}

// If a processor has several successors, follows the oldest one that accepts the device.
InputProcessor* InputSystemService::getLastChild(int deviceId) const {
    InputProcessor *current = rootProcessor, *last = rootProcessor;
    while (current) {
        auto next = std::ranges::find_if(current->successors,
                                         [=](auto each) { return isValidSuccessor(each, deviceId); });
        current = next == current->successors.end() ? nullptr : *next;
        if (current && !current->desintegrating) last = current;
    }
    return last;
}

void InputSystemService::addProcessor(InputProcessor* processor) {
    processorsToAdd.emplace_back(processor);
    if (processor->globalInput) tellLeaves(&InputProcessor::clearInput);
}
void InputSystemService::removeProcessor(InputProcessor* processor) {
    processorsToRemove.emplace_back(processor);
}

void InputSystemService::clearProcessors() {
    if (doInputLogging) Logger->info("clearing all input processors");
    auto removeBelow = [this](auto& self, const InputProcessor* from) -> void {
        for (auto successor : from->successors) {
            removeProcessor(successor);
            self(self, successor);
        }
    };
    removeBelow(removeBelow, rootProcessor);
}

void InputSystemService::stopWaiting() {
    auto removing = std::exchange(processorsToRemove, {});
    for (auto& processor : removing) {
        if (!processor) continue;
        bool waits = std::erase_if(processorsToAdd, [&](auto& each) { return each.get() == processor; });
        if (!waits && !processor->predecessor) continue; // has already ended with its predecessor
        if (waits)
            end(processor); // was stopped before it was in the chain; its opener still waits for `onStop`
        else if (processor->canStop())
            stop(processor);
        else
            refuse(processor);
    }
}

void InputSystemService::stop(InputProcessor* processor) {
    InputProcessor* above = processor->predecessor;
    above->eraseSuccessor(processor);
    if (processor->stopSuccessors)
        for (auto successor : std::exchange(processor->successors, {})) stopWithPredecessor(successor, above);
    end(processor);
}

// Stops a processor with its successors. Those that don't stop with it become successors of `above`.
void InputSystemService::stopWithPredecessor(InputProcessor* processor, InputProcessor* above) {
    auto below = std::exchange(processor->successors, {});
    if (processor->stopWithPredecessor) {
        if (doInputLogging) Logger->info("transitive stop input: " + processor->name());
        end(processor);
    } else
        above->addSuccessor(processor);
    for (auto successor : below) stopWithPredecessor(successor, above);
}

void InputSystemService::end(InputProcessor* processor) {
    processor->desintegrating = true;
    endedDevices.push_back(processor->deviceId);
    processor->onStop();
    processor->handleStop();
    processor->leaveChain();
    processor->freeNow();
}

// The processor may not stop now, so it continues.
void InputSystemService::refuse(InputProcessor* processor) {
    processor->desintegrating = false;
    endedDevices.push_back(processor->deviceId);
    Stage* stage = processor->ancestor<Stage>();
    if (!stage) stage = StageManager->currentStage;
    if (!stage) return;
    auto isIt = [=](auto& input) { return input.get() == processor; };
    if (std::ranges::none_of(stage->inputs, isIt)) stage->inputs.emplace_back(processor);
}

void InputSystemService::startWaiting() {
    for (size_t i = 0; i < processorsToAdd.size(); ++i) // by index, as starting one may add another
        if (InputProcessor* processor = processorsToAdd[i]) start(processor);
    processorsToAdd.clear();
}

void InputSystemService::start(InputProcessor* processor) {
    InputProcessor* last = getLastChild(processor->deviceId);
    last->notLeaf();
    last->addSuccessor(processor);
    processor->deleted.connect(this, [this, processor] {
        if (processor->predecessor && processor->successors.empty()) // it was deleted without being stopped
            endedDevices.push_back(processor->deviceId);
        processor->leaveChain();
    });
    toldLeaves.push_back(processor);
    processor->onStart();
    processor->handleStart();
    processor->becameLeaf();
}

void InputSystemService::tellNewLeaves() {
    for (int device : std::exchange(endedDevices, {})) {
        InputProcessor* leaf = getLastChild(device);
        if (std::ranges::find(toldLeaves, leaf) != toldLeaves.end()) continue;
        toldLeaves.push_back(leaf);
        leaf->becameLeaf();
    }
}
