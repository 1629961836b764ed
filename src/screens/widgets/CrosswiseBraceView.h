#pragma once
#include "shangchen_laxianUI.h"

// A horizontal slider with a value from 0 to 1, for example for the volume.
class CrosswiseBraceView : public shangchen_laxianUI {
public:
    void size(double w, double h);
    using shangchen_laxianUI::width;
    void width(double value) override { size(value, trackImage.height()); }
    double value() const { return value_; }
    void value(double share);
    void setProValue(double curr, double max, bool isexecute = true);
    void resetButPos() { value(0); }
    // The handler is called with the new value, and with the slider's button when the player has moved it.
    void callBackHan(Callback handler) { changed_ = std::move(handler); }
    void receive(const UIMouseEvent& event) override;

private:
    void follow();
    void release(const UIMouseEvent& event);

    Callback changed_;
    double value_ = 0;
    int finger_ = 0;
};

// A slider that returns to 0 when its window is closed.
struct ShangChengHengLaTiao : CrosswiseBraceView {
    void removedFromStage() override { resetButPos(); }
};
