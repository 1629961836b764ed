#pragma once
#include "features/mall/privileges/Privileges.h"
#include "screens/widgets/BaseBoxpanel.h"
#include "screens/widgets/ClipText.h"
#include "VIP_libaoUI.h"

// The VIP levels: what each brings, which boss leads to it, its reward, and then a gift to buy.
class vipView : public VIP_libaoUI {
public:
    vipView();
    void addedToStage() override;

private:
    void fill();
    void setData(int32_t level);
    void buy();
    const Value& row() const;

    Privileges& states_ = session<Privileges>();
    BaseBoxpanel& items_ = addOver<BaseBoxpanel>(item1, 6, 1);
    ClipText& power_ = addOver<ClipText>(vip_zhanli);
    int32_t shown_ = 1, best_ = 0;
};
