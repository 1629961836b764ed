#pragma once
#include "shangchen_laxianUI.h"

// A share from 0 to 1, chosen along a line that is filled up to the dot: volumes, thresholds, counts.
class CrosswiseBraceView : public shangchen_laxianUI {
public:
    void size(double w, double h);
    using shangchen_laxianUI::width;
    void width(double value) override { size(value, shangchendi.height()); }
    double value() const { return value_; }
    void value(double share);
    void setProValue(double curr, double max, bool isexecute = true);
    void resetButPos() { value(0); }
    // Hears the share when the player moves it, and by which dot.
    void callBackHan(Callback handler) { changed_ = std::move(handler); }
    void receive(const UIMouseEvent& event) override;

private:
    void follow();
    void release(const UIMouseEvent& event);

    Callback changed_;
    double value_ = 0;
    int finger_ = 0;
};

// The same for a question that is asked anew each time: it begins at 0 again when it leaves the screen.
struct ShangChengHengLaTiao : CrosswiseBraceView {
    void removedFromStage() override { resetButPos(); }
};
