// Shows after a run how its mine was dug, and can save that as a film.
#pragma once
#include "content/gamemode/summary/MiningFilm.h"
#include "engine/ui/Control.h"
#include <thread>

class Button;
class Label;
class Picture;
class Texture;
class View;

class MiningSummary : public Control {
    NODE(MiningSummary, Control)
public:
    static constexpr std::string_view GIF_PATH = "gif"; // a folder in the player's folder

    void onBuilt() override;
    void onReady() override;
    void onLeave() override;
    void frame(double dt) override;

    void setMapToInitial();
    void setMapToFinal();
    void save(const std::string& path);

private:
    void setSpeed(double wait, double step);
    void setMapTo(const std::optional<MapData>& map);
    void play(double dt);
    void apply(const TileDestroyedEvent& event);
    void show();

    void openDialog();
    void writeCaption();
    void startWorker();
    void report();

    MiningFilm film; // also has the colours of what is shown
    Cells cells;
    Shared<Texture> shown;
    Picture* map = nullptr;
    Button *saveButton = nullptr, *imagesButton = nullptr;
    Label* saveInfo = nullptr;
    View* captionView = nullptr;
    size_t currentEventIndex = 0; // the next event to show
    // In seconds. `timestep` is the time of the run that each picture adds.
    double cooldown = 0, maxCooldown = 0.04, timestep = 0.4;
    bool paused = false;

    enum State : uint8_t { Idle, Preparing, Running, Done, Failed };
    std::atomic<State> state = Idle;
    std::atomic<double> exportProgress = 0;
    std::atomic<bool> aborted = false;
    std::string finalPath;
    std::thread worker;
};
