// The numbers of a run, on the panel that appears at its end. The host computes them and sends them to the
// clients.
#pragma once
#include "engine/ui/LineBox.h"

class Button;
class PopupInput;
struct EndingPanel;

class RunStats : public ColumnBox {
    NODE(RunStats, ColumnBox)
public:
    // On a client the table stays empty until the host's numbers arrive; then this is called again.
    void init(EndingPanel* runFinishedPopup, const std::string& teamId, bool isServer,
              bool singleColumn = false);
    Button* popTimelapseButton(); // removes the button from here, for a panel that has another place for it
    void onBuilt() override;

private:
    void reckon(const std::string& team) const;
    void addRow(Node* grid, std::string_view title, const std::string& value);
    void showDetails(Button* from);
    void showTimelapse(Button* from);
    PopupInput* open(Control* popup, Button* from); // `from` gets the focus back

    EndingPanel* runFinishedPopup = nullptr;
    std::string teamId;
};
