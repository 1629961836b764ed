#include "features/spirit/equipment/events.h"
#include "features/spirit/equipment/NewYuanShenBag.h"
#include "gamedata/Definitions.h"
#include "gamedata/events.h"
#include "gamedata/MoneyUtil.h"
#include "script/Offer.h"
#include "yuansheng_chuanchengUI.h"

namespace {

// The page for the inheritance (传承): a spirit hands its levels and stars on to another one for the same part.
struct NewYuanShenChuan : yuansheng_chuanchengUI {
    NewYuanShenGan& rules = session<NewYuanShenGan>();

    NewYuanShenChuan() {
        // A tap on either side opens the bag, in which the player chooses the spirit.
        for (UIBase3D* source : {static_cast<UIBase3D*>(&addSourceImage), static_cast<UIBase3D*>(&sourceView)})
            click(*source, [] { session<NewYuanShenBag>().showView(NewYuanShenBag::InheritFrom); });
        for (UIBase3D* target : {static_cast<UIBase3D*>(&addTargetImage), static_cast<UIBase3D*>(&targetView)})
            click(*target, [] { session<NewYuanShenBag>().showView(NewYuanShenBag::InheritTo); });
        click(inheritButton, &NewYuanShenChuan::send);
        // The player has chosen a spirit, in the bag or in another window.
        addEvent(Events::updata_yuansheng_chuangcheng, &NewYuanShenChuan::place);
        addEvent(Events::change_shengxing_cc, &NewYuanShenChuan::place);
        // A script has opened the page and chooses the spirit that hands on.
        addEvent(Events::change_shengxing_sj_sx_cc,
                 [this](int32_t page, const SpiritChoice& choice, std::optional<bool> begins) {
                     constexpr int32_t inheritance = 3;
                     if (page == inheritance && begins.value_or(false)) beginInheritance(choice);
                 });
        // The page is updated after an inheritance, and after any other change of the player's spirits.
        redrawOn({Events::return_chuancheng_yuanshen, Events::r_yuanbagdata, Events::r_yuanshengtujian},
                 &NewYuanShenChuan::refresh);
    }
    void startOver() override { clearBoth(); }
    void addedToStage() override { refresh(); }
    void clearBoth() {
        rules.inheritance = {};
        refresh();
    }
    // Chooses this spirit as the one that hands on, if it has a level or stars to hand on.
    void beginInheritance(SpiritChoice choice) {
        auto piece = choice.ev.value_or(nullptr);
        if (piece && NewYuanShenGan::isGrown(*piece)) place(choice);
    }
    // Chooses a spirit for the inheritance, and shows it on its side of the page.
    void place(const SpiritChoice& choice) {
        auto piece = choice.ev.value_or(nullptr);
        bool isEntered = piece && rules.enterInheritance(piece, true);
        if (isEntered) refresh();
    }

    // Updates a chosen spirit after a change of the player's items. It is removed if he doesn't have it any more. The
    // source is also removed when it has nothing to hand on any more, and the target when it isn't new any more.
    void update(NewYuanShenGan::Piece& piece, bool isSource) {
        auto present = piece ? asEquip(session<ItemDataManager>().getVobyseq(piece->id)) : nullptr;
        bool isSame = present && present->cid == piece->cid;
        piece = isSame && NewYuanShenGan::isGrown(*present) == isSource ? present : nullptr;
    }
    // Shows both spirits of the inheritance. In place of a missing one there is a plus.
    void refresh() {
        auto& [source, target] = rules.inheritance;
        update(source, true);
        update(target, false);
        showIf(source != nullptr, sourceView);
        showIf(!source, addSourceImage);
        showIf(target != nullptr, targetView);
        showIf(!target, addTargetImage);
        if (source) sourceView.dataSource({source->part, source});
        if (target) targetView.dataSource({target->part, target});
        showPrice();
    }
    // The row with the price. The ids of the rows consist of the stars and the level of the source: 2015 is for two
    // stars and level 15. Null if there is no source, or no row for it.
    const Value& priceRow() const {
        const auto& source = rules.inheritance[0];
        int32_t id = source ? source->reglvl * 1000 + source->lucky : 0;
        return table("equip_illustrations_inherit")[id];
    }
    void showPrice() {
        const Value& row = priceRow();
        if (row.isNull()) return priceLabel.text("");
        priceLabel.text("需要" + MoneyUtil::getMoneyStr(row["money_count"][0].d(), row["money_type"][0].i()));
    }

    // The number by which the server knows a spirit: the part if it is worn, or else its slot.
    static int32_t idOf(const EquipVO& piece) { return piece.chuan ? piece.part : piece.id; }
    // Orders the inheritance, if both spirits are chosen and the player can pay the price.
    void send() {
        const auto& [source, target] = rules.inheritance;
        if (!source) return Alert("请放入原图鉴元神");
        if (!target) return Alert("请放入目标图鉴元神");
        const Value& row = priceRow();
        if (row.isNull()) return;
        bool canPay = MoneyUtil::haveMoenyByType(row["money_count"][0].d(), row["money_type"][0].i(), Aloud);
        if (canPay) SendEvent(Events::send_yuanshen_chuang, idOf(*target), idOf(*source));
    }
};

const Registered<NewYuanShenChuan> newYuanShenChuan;
// For scripts, which call these functions on the class or on its one object.
const OfferAs inheritanceOfClass[] = {{"NewYuanShenChuan.cleartData", &NewYuanShenChuan::clearBoth},
                                      {"NewYuanShenChuan.chuanChengDate", &NewYuanShenChuan::beginInheritance}};
const OfferMember inheritanceOnPage[] = {{"cleartData", &NewYuanShenChuan::clearBoth},
                                         {"chuanChengDate", &NewYuanShenChuan::beginInheritance}};

}  // namespace
