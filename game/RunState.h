// Tells the things in the world that a run has ended, in any mode. Things that have to stop or to disappear
// derive from LossListener and join the group "lostL": each of them is called once.
//   tellEnd();                    // the run is lost for all
//   tellEnd("team2");             // only this team has lost its Kolv
//   tellEnd("team1-monster");     // calls only members of this group
#pragma once
#include <string>

// True as soon as the ending of the run begins: from then on no offer, menu or pause may open by itself.
bool isRunEnding();

// A node belongs to a team if it is below the team's Kolv, or in a group that begins with the team's id.
void tellEnd(const std::string& teamOrGroup = "");
