#include "features/spirit/equipment/events.h"
#include "features/spirit/equipment/SpiritPage.h"
#include "gamedata/Definitions.h"
#include "gamedata/events.h"
#include "gamedata/Prompts.h"
#include "screens/texts.h"
#include "screens/widgets/Needed.h"
#include "screens/widgets/Regxing.h"
#include "script/Offer.h"
#include "yuanshen_shengxing_weiUI.h"
#include "yuanshen_shengxing_youUI.h"
#include "yuanshen_shengxingUI.h"

namespace {

constexpr int tier = 10;

struct ShengXingOne : SpiritPlus<yuanshen_shengxing_weiUI, NewYuanShenBag::SHENG_XING> {};

// Ten stars become a moon, and ten moons a sun.
std::string skinOf(int32_t stars) {
    constexpr const char* skins[] = {"png.zb_zhuzao.zb_xing", "png.zb_zhuzao.zb_yue", "png.zb_zhuzao.zb_tai"};
    return skins[std::clamp((stars - 1) / tier, 0, 2)];
}

// More stars make a spirit stronger, and let it rise to higher levels.
struct ShengXingTwo : yuanshen_shengxing_youUI {
    const std::string riseText = btn_xs.label();
    Regxing& stars = add<Regxing>("", "", 36);
    int32_t part = 0;

    ShengXingTwo() {
        stars.setPosition(76, 256);
        int32_t top = 0;
        for (const Value::Field& star : table("equip_illustrations_refine").fields())
            top = std::max(top, Value(star.name()).i());
        lab_7.fillIn(top);
        click(view_yuanshen, [] { session<NewYuanShenBag>().showView(NewYuanShenBag::SHENG_XING); });
        click(btn_xs, &ShengXingTwo::rise);
        click(btn_jia, [] { Prompts::showKuaiJie("t_shengxing"); });
        addEvent(
            {Events::r_yuanbagdata, Events::upyuanshen_xing, Events::return_shengxing_yuanshen, Events::eqdata_update},
            &ShengXingTwo::refresh);
    }
    void dataSource(const Value& chosen) override { setBossData(chosen.i()); }
    void setBossData(int32_t chosen) {
        part = chosen;
        refresh();
    }

    void refresh() {
        auto piece = session<NewYuanShenGan>().getPartEquip(part);
        if (!piece || !scene()) return;
        view_yuanshen.dataSource(SpiritChoice{part});
        int32_t level = piece->reglvl;
        stars.skin(skinOf(level), skinOf(level) + "1");
        stars.show(level > 0 ? (level - 1) % tier + 1 : 0, tier);
        const Value &now = Spirits::starRow(level), &next = Spirits::starRow(level + 1);
        bool isTop = next.isNull();
        showIf(!isTop, lab_icon, xiaohaodi, lab_xh, tiaodi, lab_dengjishuoming, lab_cgl, lab_di, tiao2, btn_xs, icon,
               lab_xs2, lab_xs, btn_jia);
        showIf(isTop, lab_mx);
        lab_1.text(now.s("add_property") + "%");
        lab_2.text(now.s("max_level"));
        lab_4.text(isTop ? "Max" : next.s("add_property") + "%");
        lab_3.text(isTop ? "Max" : next.s("max_level"));
        if (!isTop) showCost(*piece, now);
    }
    void showCost(const EquipVO& piece, const Value& row) {
        icon.show(row.i("item_id"));
        lab_icon.fillIn(std::to_string(Needed(row).held()) + " / " + row.s("item_num"));
        lab_cgl.fillIn(row.s("rate"));
        btn_xs.label(session<NewYuanShenGan>().isNumb(piece) ? riseText : language(Texts::howToGet));
    }
    void rise() {
        auto piece = session<NewYuanShenGan>().getPartEquip(part);
        if (!piece) return;
        if (session<NewYuanShenGan>().isNumb(*piece)) SendEvent(Events::send_yuanshen_qianghua, part);
        else Prompts::showKuaiJie("t_shengxing");
    }
};

struct NewYuanShenShengXing : SpiritPage<yuanshen_shengxingUI, NewYuanShenBag::SHENG_XING> {};

const Registered<NewYuanShenShengXing, ShengXingOne, ShengXingTwo> newYuanShenShengXing;
const OfferMember starsOnPage[] = {{"setBossData", setSpirit<NewYuanShenShengXing>},
                                   {"setBossData", setSpirit<ShengXingTwo>}};

}  // namespace
