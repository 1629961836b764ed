#pragma once
#include "velm/UIBase3D.h"

struct UIMouseEvent;

// What a button opens over the main screen. A tap elsewhere closes it, and so does one on the button.
class ButtonPopup : public Owner {
public:
    ButtonPopup(UIBase3D& button, std::shared_ptr<UIBase3D> view);
    ~ButtonPopup() override { close(); }

    bool isOpen() const { return view_->parent(); }
    void toggle();
    void close() { view_->removeSelf(); }

private:
    void touched(const UIMouseEvent& touch);

    UIBase3D& button_;
    std::shared_ptr<UIBase3D> view_;
};
