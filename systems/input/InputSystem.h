// Passes input events to the right InputProcessor. It also shakes cameras, gives controls the focus, and
// changes the look of the pointer.
//
// An event first goes to global processors, then to the controls in its player's view, then to the player's
// own processors, the newest first.
#pragma once
#include "engine/scene/Service.h"
#include "game/Listeners.h"
#include "systems/input/InputProcessor.h"
#include <optional>

class CameraBase;
class Control;
class MouseCursorLookController;
class TextField;
class View;

class InputSystemService : public Node, public PauseListener {
    NODE(InputSystemService, Node)
public:
    // ---- cameras: a shake of strength 100 is a heavy blow ----
    void shake(double strength, double duration = 0.2, double period = 16, std::optional<Vec2> position = {});
    void teamShake(std::string_view teamId, double strength, double duration = 0.2, double period = 16);
    void shakeTarget(Node* target, double strength, double duration = 0.2, double period = 16);
    CameraBase* getCamera(std::string_view playerId = "") const; // the player's present camera, or nullptr

    // ---- menus ----
    // Plays no sound, unlike a player's move of the focus.
    void grabFocus(Control* control);
    // Does nothing if another control in the same view has the focus.
    void grabFocusIfNone(Control* control);
    Vec2 getInputDirection() const; // where the keys or the stick for menus point; length at most 1
    void changeCursor(const std::string& look);            // "default" or "crosshairs"
    void useSystemCursor(bool use);                        // true: the system's arrow instead of the game's
    static std::string cleanString(std::string_view text); // keeps only letters and blanks
    static void updateLinEdit(TextField* edit, std::string_view newText); // cleans the text, keeps the caret

    // ---- the chain, see InputChain.cpp ----
    InputProcessor* root() const { return rootProcessor; }
    InputProcessor* getLastChild(int deviceId = ANY_DEVICE) const; // the newest processor for this device
    void clearProcessors();
    void addProcessor(InputProcessor* processor); // takes effect with the next frame, like removeProcessor
    void removeProcessor(InputProcessor* processor);
    bool doInputLogging = true;

    // ---- events ----
    void handleEvent(InputEvent& event); // handles an event that no control of the window has used
    static int getDeviceIndex(const InputEvent& event) { return event.device(); }
    // Sets which views get the events of a device first: its player's view, and the interface over it.
    void registerViewport(int deviceId, View* world, View* interface = nullptr);
    void unregisterViewport(int deviceId);
    void unregisterViewports() { viewportByDeviceId.clear(); }
    bool singleFocus = false; // true while a panel needs the pointer, so that Tarrows don't hide it
    void pauseChanged() override;

    void onBuilt() override;
    void frame(double dt) override;
    bool isOutOfFocus() const { return gameNotInFocus; }

private:
    using Processors = std::vector<Weak<InputProcessor>>;
    bool isChanging() const { return !processorsToAdd.empty() || !processorsToRemove.empty(); }
    static bool isValidSuccessor(const InputProcessor* processor, int deviceId);

    void stopWaiting();
    void startWaiting();
    void tellNewLeaves();
    void start(InputProcessor* processor);
    void stop(InputProcessor* processor);
    void stopWithPredecessor(InputProcessor* processor, InputProcessor* above);
    void end(InputProcessor* processor);
    void refuse(InputProcessor* processor);

    InputProcessor* newestFor(const InputEvent& event) const;
    void route(InputEvent& event);
    bool offerToGlobals(const InputEvent& event);
    bool offerToView(const InputEvent& event);
    void offerToChain(InputEvent& event);
    void tellLeaves(void (InputProcessor::*notice)());
    void readHeldInput();
    void focusChanged(bool inFocus);
    void padChanged(int pad, bool connected);

    InputProcessor* rootProcessor = nullptr;
    MouseCursorLookController* cursorLook = nullptr;
    Processors processorsToAdd, processorsToRemove;
    std::vector<int> endedDevices;           // devices on which a processor has ended, or refused to end
    std::vector<InputProcessor*> toldLeaves; // processors told in this frame that they are the newest
    struct Global {
        InputProcessor* processor;
        int depth;
    };
    static void collectGlobals(const InputProcessor* from, int depth, std::vector<Global>& found);
    std::vector<Global> globals; // a member only to reuse its memory
    struct LateEvent {           // an event that arrived while the chain was changing
        InputEvent event;
        Weak<InputProcessor> meantFor;
    };
    std::vector<LateEvent> lateEvents;
    struct PlayerView {
        int deviceId;
        Weak<View> world, interface;
    };
    std::vector<PlayerView> viewportByDeviceId; // views in order of registration
    bool gameNotInFocus = false;
};

inline Service<InputSystemService> InputSystem;
