#include "features/character/equipment/ProViewJueSe.h"
#include "gamedata/events.h"
#include "gamedata/ItemDataManager.h"
#include "gamedata/MoreUtil.h"
#include "gamedata/UserData.h"
#include "juese_shenzhuangUI.h"

namespace {

// What the worn pieces of the divine outfit give together, beside their slots.
struct JueSeShenZhuang : juese_shenzhuangUI {
    JueSeShenZhuang() {
        view_sz.init(true);
        addEvent({Events::add_bodyitem, Events::delete_bodyitem}, [this](int32_t part) {
            view_sz.addvo(part);
            showSum();
        });
    }
    void dataSource(const Value&) override {
        view_sz.upDateType(User_zb::Divine);
        showSum();
    }
    void showSum() {
        constexpr int32_t first = 20, last = 30, shield = 24;
        Value sum;
        for (int32_t part = first; part <= last; ++part)
            if (auto worn = wornAt(part); worn && part != shield)
                MoreUtil::addPro(sum, getproperArrByFac(worn->property));
        auto all = getNeedProArr(sum, myself().faction);
        showIf(all.empty(), weichuandai);
        list_cz.array<ProViewJueSe>(std::move(all));
    }
};

const Registered<JueSeShenZhuang> jueSeShenZhuang;

}  // namespace
