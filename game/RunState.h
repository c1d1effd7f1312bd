// The end of a run, in every mode: whatever belongs to it is a member of the group "lostL" and hears once that it
// is over.
//   tellEnd();                    // the run is lost: all hear
//   tellEnd("team2");             // its Kolv has fallen, while the other team's stands
//   tellEnd("team1-monster");     // only members of that group
#pragma once
#include <string>

// An end plays, or has played: no offer, menu or pause may come up by itself.
bool isRunEnding();

// A thing belongs to a team if it stands on the team's Kolv or has joined a group of the team: "team2-projectile".
void tellEnd(const std::string& teamOrGroup = "");
