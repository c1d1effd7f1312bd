// Leads what players press to whoever handles it, and does what everybody asks of their devices: shakes a
// view, gives a control the focus, changes the look of the pointer.
//
// The processors of a device form a chain: the newest hears each event first, see InputProcessor. An event
// goes to the global ones, then into the view of its player, then down that player's chain.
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
    // ---- cameras: strength 100 is a heavy blow ----
    void shake(double strength, double duration = 0.2, double period = 16, std::optional<Vec2> position = {});
    void teamShake(std::string_view teamId, double strength, double duration = 0.2, double period = 16);
    void shakeTarget(Node* target, double strength, double duration = 0.2, double period = 16);
    CameraBase* getCamera(std::string_view playerId = "") const; // the one in use; none if there is none

    // ---- menus ----
    void grabFocus(Control* control);                      // without the sound of moving there
    void grabFocusIfNone(Control* control);                // unless something in its view has it
    Vec2 getInputDirection() const;                        // where the menu actions point, at most 1 long
    void changeCursor(const std::string& look);            // "default" or "crosshairs"
    void useSystemCursor(bool use);                        // instead of the game's arrow
    static std::string cleanString(std::string_view text); // letters and blanks alone
    static void updateLinEdit(TextField* edit, std::string_view newText); // to that, while somebody types

    // ---- the chain, see InputChain.cpp ----
    InputProcessor* root() const { return rootProcessor; }
    InputProcessor* getLastChild(int deviceId = ANY_DEVICE) const; // the newest that hears this device
    void clearProcessors();                                        // ends them all
    void addProcessor(InputProcessor* processor);                  // both wait for the next frame
    void removeProcessor(InputProcessor* processor);
    bool doInputLogging = true;

    // ---- events ----
    void handleEvent(InputEvent& event); // as a device sent it
    static int getDeviceIndex(const InputEvent& event) { return event.device(); }
    // Where that device's events go first: its player's view of the world, and what lies over it.
    void registerViewport(int deviceId, View* world, View* interface = nullptr);
    void unregisterViewport(int deviceId);
    void unregisterViewports() { viewportByDeviceId.clear(); }
    bool singleFocus = false; // a screen with a focus of its own also hears what we have led on
    void pauseChanged() override;

    void onBuilt() override;
    void frame(double dt) override;

private:
    using Processors = std::vector<Weak<InputProcessor>>;
    bool isChanging() const { return !processorsToAdd.empty() || !processorsToRemove.empty(); }
    static bool is_valid_successor(const InputProcessor* processor, int deviceId);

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
    void focusChanged(bool inFocus);
    void padChanged(int pad, bool connected);

    InputProcessor* rootProcessor = nullptr;
    MouseCursorLookController* cursorLook = nullptr;
    Processors processorsToAdd, processorsToRemove;
    std::vector<int> endedDevices;           // in this frame
    std::vector<InputProcessor*> toldLeaves; // in this frame
    struct Global {
        InputProcessor* processor;
        int depth;
    };
    static void collectGlobals(const InputProcessor* from, int depth, std::vector<Global>& found);
    std::vector<Global> globals; // keeps its memory from event to event
    struct LateEvent {           // came while the chain was changing
        InputEvent event;
        Weak<InputProcessor> meantFor;
    };
    std::vector<LateEvent> lateEvents;
    struct PlayerView {
        int deviceId;
        Weak<View> world, interface;
    };
    std::vector<PlayerView> viewportByDeviceId; // in the order of their registration
    bool game_not_in_focus = false;
};

inline Service<InputSystemService> InputSystem;
