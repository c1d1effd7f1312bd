// A remote control, with which a player uses the first station of the team's Kolv from afar.
#pragma once

class Tarrow;

struct RemoteSeat {
    virtual ~RemoteSeat() = default;
    virtual Tarrow* getTarrowInStation() const = 0;
};
