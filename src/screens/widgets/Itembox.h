#pragma once
#include "screens/hooks.h"
#include "screens/widgets/Basebox.h"

// A slot of the bag. The player can drag the item in it. An arrow marks equipment that is better than what he wears.
class Itembox : public Basebox {
public:
    using Basebox::Basebox;
    using Basebox::data;
    void data(std::shared_ptr<const DragVO> value) override;
    void receive(const UIMouseEvent& event) override;

    bool canDrag = false;
    bool isShowJianTou = false;
    void showJianTou(Better better);
    // Called when the player presses the slot, and when he lifts this finger, also outside of the slot.
    Callback drawBackCallStart, drawBackCallEnd;
    bool isCtrl = false, isShift = false;  // keys that were held during the last tap
    // Writes a text across the middle of the slot.
    void textStr(std::string_view text);

private:
    void press(int finger);
    void release(const UIMouseEvent& event);
    void startDrag();

    int32_t pressedItem_ = 0;  // the id of the item that was in the slot when the player pressed it
    int finger_ = 0;
};
