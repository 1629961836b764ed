#pragma once
#include "features/spirit/equipment/NewYuanShenGan.h"
#include "yuanshen_tujian_listUI.h"

class UILoader;

// The card of a spirit: its name, its level, its stars, and the picture of the monster that belongs to its part.
class YuanShenGuaiListItem : public yuanshen_tujian_listUI {
public:
    YuanShenGuaiListItem();
    // If nothing is worn on the part, the card is grey and shows a spirit that the player could get for it.
    void dataSource(const SpiritChoice& choice);

    NewYuanShenGan::Piece piece;  // the shown spirit; null if nothing is worn
    int32_t part = 0;

private:
    void show(int32_t cid, int32_t level, int32_t stars);

    UILoader& head_;
};
