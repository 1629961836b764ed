#pragma once
#include "screens/hooks.h"
#include "screens/widgets/Basebox.h"

// The cell of bags. What is in it can be dragged, and an arrow tells of equipment that is better than the player's.
class Itembox : public Basebox {
public:
    using Basebox::Basebox;
    using Basebox::data;
    void data(std::shared_ptr<const DragVO> value) override;
    void receive(const UIMouseEvent& event) override;

    bool canDrag = false;
    bool isShowJianTou = false;
    void showJianTou(Better better);
    // Called with each press on it, and when that finger is lifted, wherever it is then.
    Callback drawBackCallStart, drawBackCallEnd;
    bool isCtrl = false, isShift = false;  // held with the last tap
    // A text across the middle; none hides it.
    void textStr(std::string_view text);

private:
    void press(int finger);
    void release(const UIMouseEvent& event);
    void startDrag();

    int32_t pressed_ = 0;  // the item that was there when the finger came
    int finger_ = 0;
};
