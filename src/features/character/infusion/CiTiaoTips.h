#pragma once
#include "gamedata/ItemDataManager.h"
#include "zhuling_tipsUI.h"

// A place for an infused stone, with what was worked into it.
class CiTiaoTips : public zhuling_tipsUI {
public:
    using Item = ItemDataManager::Item;
    CiTiaoTips();

    void setData(const Item& stone);  // nothing empties it
    // The stone as it would be with other entries.
    void setObjData(const Item& stone, const std::vector<Washed>& entries);
    const Item& stone() const { return stone_; }
    const std::vector<Washed>& ProArr() const { return entries_; }

    void setListClick(bool on) { ct_list.selectEnable = on; }
    void setItemClick(Callback handler) { ct_list.selectHandler(std::move(handler)); }
    int getCiTiaoIndex() const { return ct_list.selectedIndex(); }
    void select(int entry) { ct_list.selectedIndex(entry); }

private:
    Item stone_;
    std::vector<Washed> entries_;
};
