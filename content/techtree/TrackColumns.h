// Places the tracks of the upgrade tree one below the other, in two columns if there is room. The next track
// goes into the shorter column.
#pragma once
#include "engine/ui/Container.h"

class TrackColumns : public Container {
    NODE(TrackColumns, Container)
public:
    void setCount(size_t columns);

protected:
    Vec2 childrenSize(double width) const override;
    void arrange(const Rect& inside) override;

private:
    static constexpr double GAP = 12;
    struct Column {
        std::vector<Control*> tracks;
        Vec2 size;
    };
    std::vector<Column> columns() const;
    size_t count = 1;
};
