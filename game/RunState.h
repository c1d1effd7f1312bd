// Ends a run in any mode. All that belongs to the run must be in the group "lostL": each member is called
// once when the run is over.
//   tellEnd();                    // the run is lost for all
//   tellEnd("team2");             // only this team has lost its Kolv
//   tellEnd("team1-monster");     // calls only members of this group
#pragma once
#include <string>

// True from the beginning of the ending on: no offer, menu or pause may open by itself then.
bool isRunEnding();

// A node belongs to a team if it is below the team's Kolv, or in a group that begins with the team's id.
void tellEnd(const std::string& teamOrGroup = "");
