#include "features/spirit/equipment/events.h"
#include "features/spirit/equipment/NewYuanShenBag.h"
#include "gamedata/UserData.h"
#include "screens/panels/UIopenManager.h"
#include "screens/widgets/AddTishi.h"
#include "screens/widgets/ProTextShow.h"
#include "script/Offer.h"
#include "yuanshen_xiangqingUI.h"

namespace {

enum Page { Level = 1, Star, Inherit };

// One worn spirit, and what can be done with it. `index` is its part.
struct NewYuanShenXiangQing : yuanshen_xiangqingUI {
    NewYuanShenGan& rules = session<NewYuanShenGan>();
    ProTextShow attributes;

    NewYuanShenXiangQing() {
        closeOther = false;
        attributes.setArr(std::array{&lab_name1, &lab_name2, &lab_name3}, std::array{&lab_1, &lab_2, &lab_3});
        attributes.setImglabArr(std::array{&tiao1, &tiao2, &tiao3});
        follow(but_1, &NewYuanShenGan::isEquipUp);
        follow(but_2, &NewYuanShenGan::isNumb);
        follow(but_3, &NewYuanShenGan::singleChuanChen);
        followTishi(but_4, but_4.width() - 22, -6, [this] { return rules.sligeGan(index); });
        click(but_1, [this] { go(Level); });
        click(but_2, [this] { go(Star); });
        click(but_3, [this] { go(Inherit); });
        click(but_4, [this] {
            close();
            session<NewYuanShenBag>().showView(NewYuanShenBag::TiHuan, index);
        });
    }
    void opened() override {
        auto piece = rules.getPartEquip(index);
        view_yuanshen.dataSource(SpiritChoice{index});
        attributes.setRegText(Spirits::levelRow(index, piece ? std::max(piece->lucky, 1) : 1)["property"],
                              myself().faction);
        const Value& star = Spirits::starRow(piece ? piece->reglvl : 1);
        if (!star.isNull()) lab_4.text(star.s("add_property") + "%");
    }
    void follow(UIBase3D& button, bool (NewYuanShenGan::*isDue)(const EquipVO& piece) const) {
        followTishi(button, button.width() - 22, -6, [this, isDue] {
            auto piece = rules.getPartEquip(index);
            return piece && (rules.*isDue)(*piece);
        });
    }

    void go(Page page) {
        close();
        UIopenManager::Open({.type = "yuanshen", .index = page, .action = MenuParams::OPEN});
        if (page != Inherit)
            return SendEvent(Events::change_shengxing_sj_sx_cc, static_cast<int32_t>(page), SpiritChoice{index});
        SendEvent(Events::change_shengxing_cc, SpiritChoice{index, rules.getPartEquip(index)});
    }
};

const Registered<NewYuanShenXiangQing> newYuanShenXiangQing;
const OfferMember detailsForScripts[] = {
    {"showView", [](NewYuanShenXiangQing& view) { view.show(); }},
    {"closeView", [](NewYuanShenXiangQing& view) { view.close(); }},
    {"setBossData",
     [](NewYuanShenXiangQing& view, SpiritChoice spirit) {
         view.index = spirit.part;
         view.opened();
     }},
};

}  // namespace
