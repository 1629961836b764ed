#pragma once
#include "gamedata/DragVO.h"
#include "zb_baoshi_listUI.h"

// A slot for a gem (宝石). Each part of the body has seven such slots, and each of them takes another kind of gem.
class BaoShiItem : public zb_baoshi_listUI {
public:
    using Stone = std::shared_ptr<const PropsVO>;

    BaoShiItem();
    int part() const { return part_; }
    void part(int number);  // the number of the slot, from 1 to 7
    const Stone& stone() const { return stone_; }
    void stone(Stone newStone);  // null empties the slot
    void upshenjiErrfert();      // plays the effect of an upgrade

    // The level of a gem, which is the beginning of its name: "3级" of "3级攻击宝石". Empty if the name has none.
    static std::string levelOf(const PropsVO& stone);

private:
    void draw();

    int part_ = 1;
    Stone stone_;
};
