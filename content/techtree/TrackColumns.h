// The tracks of the upgrade tree, one below the other. Where there is room they stand in two columns: the
// shorter one takes the next.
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
