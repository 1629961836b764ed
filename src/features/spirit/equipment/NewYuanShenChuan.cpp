#include "features/spirit/equipment/events.h"
#include "features/spirit/equipment/NewYuanShenBag.h"
#include "gamedata/Definitions.h"
#include "gamedata/events.h"
#include "gamedata/MoneyUtil.h"
#include "script/Offer.h"
#include "yuansheng_chuanchengUI.h"

namespace {

// A piece hands all that it has grown on to another of its part.
struct NewYuanShenChuan : yuansheng_chuanchengUI {
    NewYuanShenGan& rules = session<NewYuanShenGan>();

    NewYuanShenChuan() {
        for (UIBase3D* source : {static_cast<UIBase3D*>(&btn_jia), static_cast<UIBase3D*>(&card_1)})
            click(*source, [] { session<NewYuanShenBag>().showView(NewYuanShenBag::CHUANG_CHENG_1); });
        for (UIBase3D* target : {static_cast<UIBase3D*>(&btn_jia1), static_cast<UIBase3D*>(&card_2)})
            click(*target, [] { session<NewYuanShenBag>().showView(NewYuanShenBag::CHUANG_CHENG_2); });
        click(btn_cc, &NewYuanShenChuan::send);
        addEvent(Events::updata_yuansheng_chuangcheng, &NewYuanShenChuan::place);
        addEvent(Events::change_shengxing_cc, &NewYuanShenChuan::place);
        addEvent(Events::change_shengxing_sj_sx_cc,
                 [this](int32_t wanted, const SpiritChoice& choice, std::optional<bool> begins) {
                     constexpr int32_t inherit = 3;
                     if (wanted == inherit && begins.value_or(false)) chuanChengDate(choice);
                 });
        redrawOn({Events::return_chuancheng_yuanshen, Events::r_yuanbagdata, Events::r_yuanshengtujian},
                 &NewYuanShenChuan::refresh);
    }
    void startOver() override { cleartData(); }
    void addedToStage() override { refresh(); }
    void cleartData() {
        rules.chuanArr = {};
        refresh();
    }
    void chuanChengDate(SpiritChoice choice) {
        auto piece = choice.ev.value_or(nullptr);
        if (piece && NewYuanShenGan::isGrown(*piece)) place(choice);
    }
    void place(const SpiritChoice& choice) {
        if (auto piece = choice.ev.value_or(nullptr); piece && rules.isChuanChen(piece, true)) refresh();
    }

    // What was fed to another one, has handed on its growth or has grown itself lies there no longer.
    void renew(NewYuanShenGan::Piece& piece, bool isSource) {
        auto now = piece ? asEquip(session<ItemDataManager>().getVobyseq(piece->id)) : nullptr;
        bool isThere = now && now->cid == piece->cid && NewYuanShenGan::isGrown(*now) == isSource;
        piece = isThere ? now : nullptr;
    }
    void refresh() {
        auto& [source, target] = rules.chuanArr;
        renew(source, true);
        renew(target, false);
        showIf(source != nullptr, card_1);
        showIf(!source, btn_jia);
        showIf(target != nullptr, card_2);
        showIf(!target, btn_jia1);
        if (source) card_1.dataSource({source->part, source});
        if (target) card_2.dataSource({target->part, target});
        showPrice();
    }
    const Value& price() const {
        const auto& source = rules.chuanArr[0];
        return table("equip_illustrations_inherit")[source ? source->reglvl * 1000 + source->lucky : 0];
    }
    void showPrice() {
        const Value& cost = price();
        lab_price.text(cost.isNull()
                           ? ""
                           : "需要" + MoneyUtil::getMoneyStr(cost["money_count"][0].d(), cost["money_type"][0].i()));
    }

    // Worn ones are named by their part.
    static int32_t idOf(const EquipVO& piece) { return piece.chuan ? piece.part : piece.id; }
    void send() {
        const auto& [source, target] = rules.chuanArr;
        if (!source) return Alert("请放入原图鉴元神");
        if (!target) return Alert("请放入目标图鉴元神");
        const Value& cost = price();
        if (!cost.isNull() && MoneyUtil::haveMoenyByType(cost["money_count"][0].d(), cost["money_type"][0].i(), Aloud))
            SendEvent(Events::send_yuanshen_chuang, idOf(*target), idOf(*source));
    }
};

const Registered<NewYuanShenChuan> newYuanShenChuan;
const Offer<&NewYuanShenChuan::cleartData, &NewYuanShenChuan::chuanChengDate> inheritance;

}  // namespace
