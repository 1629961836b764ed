#pragma once
#include "gamedata/ItemDataManager.h"
#include "zhuling_tipsUI.h"

// A place for an infused stone, with what was worked into it.
class CiTiaoTips : public zhuling_tipsUI {
public:
    using Item = ItemDataManager::Item;
    CiTiaoTips();

    // What it says above a stone of the player: that its entry goes, or that it gets one.
    enum Caption : int32_t { None, Source = 2, Target };
    int32_t showLabType = None;
    // Nothing empties it. Where one can choose an entry, the first is chosen.
    void setData(const Item& stone);
    // The stone as it would be with other entries.
    void setObjData(const Item& stone, const std::vector<Washed>& entries);
    const Item& stone() const { return stone_; }
    const std::vector<Washed>& ProArr() const { return entries_; }

    void setListClick(bool on);
    void setItemClick(Callback handler) { ct_list.selectHandler(std::move(handler)); }
    int getCiTiaoIndex() const { return ct_list.selectedIndex(); }
    void select(int entry) { ct_list.selectedIndex(entry); }

private:
    Item stone_;
    std::vector<Washed> entries_;
};
