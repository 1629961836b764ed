#pragma once
#include "screens/widgets/Basebox.h"
#include "screens/widgets/RunningLight.h"
#include "velm/Box.h"

// The prizes of a draw in a ring of slots around the middle of a page. A light runs over the slots while the server
// draws a prize, and stops at the prize.
class PrizeRing : public Box {
public:
    // The number of slots in a row and in a column, and the size of the ring in pixels.
    struct Shape {
        int columns, rows, width, height;
    };
    PrizeRing(Shape shape, RunningLight::Pace pace);
    const std::vector<Basebox*>& cells() const { return cells_; }
    // Marks a prize that the player has already won. The light passes over its slot.
    void tick(size_t cell, bool on);
    void removedFromStage() override;

private:
    void addCells(const Shape& shape, int left, int top);
    void addBackground(const char* skin, Rectangle area);

    std::vector<Basebox*> cells_;
    Image& frame_ = add<Image>();

public:
    RunningLight light;  // declared behind `frame_`, which it moves
};
