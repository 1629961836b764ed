#pragma once
#include "juese_baowuUI.h"
#include "screens/widgets/Itembox.h"

#include <map>

struct UsData;

// The slots with the treasures that a player wears.
class User_bw : public juese_baowuUI {
public:
    static constexpr int parts[] = {10, 12, 15, 16, 17, 18, 53, 19};

    // `isOwn` is true for the player's own treasures. `from` is the name of the screen, see Basebox::itemFrom.
    void init(bool isOwn = false, const std::string& from = {});
    void show(int part, const Hooks::Item& worn);
    void setUsData(std::shared_ptr<const UsData> player);
    void selectItem(const Basebox& slot);
    void selectFirst();
    void clearSelected() { frame_.visible(false); }

private:
    std::map<int, Itembox*> slots_;  // by part
    Image& frame_ = add<Image>("png.yuanbaozhuanpan.xuanzhong");
};
