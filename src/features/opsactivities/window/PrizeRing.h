#pragma once
#include "base/order.h"
#include "screens/widgets/Basebox.h"
#include "velm/Box.h"

// Prizes in a ring. A light runs around it while the server draws one of them, and stops there, or when nobody looks
// any more.
class PrizeRing : public Box {
public:
    PrizeRing(int columns, int rows);
    const std::vector<Basebox*>& cells() const { return cells_; }

    // It asks for the draw on its way, and runs until it is told where to stop. Ticked cells are passed over.
    void run(Order ask);
    // With a last lap it slows down on the cell, and comes to it once more.
    void stopOn(size_t cell, Callback done, bool hasLastLap = false);
    void stopHere(Callback done) { stopOn(at_, std::move(done)); }
    void halt();
    bool isRunning() const { return isRunning_; }
    void removedFromStage() override;

private:
    void step();
    void beginLastLap();
    void mark(size_t cell);

    std::vector<Basebox*> cells_;
    Image& light_ = add<Image>();
    Order ask_;
    Callback done_;
    size_t at_ = 0;
    std::optional<size_t> target_;
    int untilAsking_ = 0, untilLastLap_ = 0;
    bool isRunning_ = false;
};
