// A remote control, which takes the first station of its team's Kolv from afar.
#pragma once

class Tarrow;

struct RemoteSeat {
    virtual ~RemoteSeat() = default;
    virtual Tarrow* getTarrowInStation() const = 0;
};
