#pragma once
#include "gamedata/DragVO.h"
#include "zb_baoshi_listUI.h"

// One of the seven slots for soul stones, with what is set in.
class BaoShiItem : public zb_baoshi_listUI {
public:
    using Stone = std::shared_ptr<const PropsVO>;

    BaoShiItem();
    int part() const { return part_; }
    void part(int number);  // which of them, from 1
    const Stone& stone() const { return stone_; }
    void stone(Stone shown);
    void upshenjiErrfert();  // it flashes

    // "3级" of "3级攻击宝石".
    static std::string levelOf(const PropsVO& stone);

private:
    void draw();

    int part_ = 1;
    Stone stone_;
};
