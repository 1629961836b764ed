#pragma once
#include "gamedata/ItemDataManager.h"
#include "zhuling_tipsUI.h"

// Shows an infused stone (灵石) with its name and its entries. An entry (词条) is an attribute or an effect that the
// player has infused into the stone.
class CiTiaoTips : public zhuling_tipsUI {
public:
    using Item = ItemDataManager::Item;
    CiTiaoTips();

    // The caption above a stone when an entry is transferred: the stone that loses the entry, or the one that gets it.
    enum Caption : int32_t { None, Source = 2, Target };
    int32_t showLabType = None;
    // Shows a stone of the player, or an empty slot if `stone` is null. If the player can select entries here, the
    // first entry is selected.
    void setData(const Item& stone);
    // Shows a stone with other entries than it has, as a preview.
    void setObjData(const Item& stone, const std::vector<Washed>& entries);
    const Item& stone() const { return stone_; }
    const std::vector<Washed>& entries() const { return entries_; }

    void setListClick(bool on);  // whether the player can select an entry
    void setItemClick(Callback handler) { entryList.selectHandler(std::move(handler)); }
    int getCiTiaoIndex() const { return entryList.selectedIndex(); }  // the selected entry, or -1
    void select(int entry) { entryList.selectedIndex(entry); }

private:
    Item stone_;
    std::vector<Washed> entries_;
};
