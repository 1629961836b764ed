#pragma once
#include "features/spirit/equipment/NewYuanShenGan.h"
#include "yuanshen_tujian_listUI.h"

class UILoader;

// A spirit as a card: the monster that lives on in it, and how far it has grown.
class YuanShenGuaiListItem : public yuanshen_tujian_listUI {
public:
    YuanShenGuaiListItem();
    // Grey while nothing is worn in the part: then it is what could be.
    void dataSource(const SpiritChoice& choice);

    NewYuanShenGan::Piece piece;  // the one that is shown
    int32_t part = 0;

private:
    void show(int32_t cid, int32_t level, int32_t stars);

    UILoader& head_;
};
