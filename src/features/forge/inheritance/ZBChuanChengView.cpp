#include "chuancheng_beibaoUI.h"
#include "features/character/outfits/QiLingData.h"
#include "features/forge/inheritance/messages.h"
#include "features/forge/washing/XiLianMange.h"
#include "features/opsactivities/window/ActivityControlS.h"
#include "gamedata/EqConst.h"
#include "gamedata/events.h"
#include "gamedata/ItemUtil.h"
#include "gamedata/OwnSlot.h"
#include "gamedata/UserData.h"
#include "gamedata/ZhanDouLi.h"
#include "net/ScriptRows.h"
#include "screens/hooks.h"
#include "screens/widgets/attributes.h"
#include "screens/widgets/TabPane.h"
#include "script/Offer.h"
#include "velm/OfferRow.h"
#include "zb_chuancheng_listUI.h"
#include "zb_chuanchengUI.h"

namespace {

constexpr int32_t ring = 4, bracelet = 6;  // one can wear two of them
constexpr size_t leastCells = 28, freeCells = 3;

using Equip = ItemDataManager::Equip;

struct ZbChuanListBag : chuancheng_beibaoUI {
    ZbChuanListBag() { item_gezi.showTips = false; }
    void dataSource(const Equip& equip) {
        item_gezi.data(equip);
        yzb.visible(equip && SequenceUtil::isBodySeq(equip->id));
    }
};

struct Gain {
    std::string name, value;
};
struct ZbChuanShu1 : zb_chuancheng_listUI {
    void dataSource(const Gain& gain) {
        lab_name.text(gain.name);
        lab_shuzhi.text(gain.value);
    }
};

// Divine equipment that was awakened further than the place where it is worn.
std::vector<Equip> awakened() {
    auto& store = session<ItemDataManager>();
    std::vector<Equip> all;
    for (const auto* items : {&store.getEQarrByIndex(0), &store.itemarr()})
        for (const auto& item : *items) {
            auto equip = asEquip(item);
            if (equip && EqConst::isShenZhuang(equip->part) &&
                equip->qlvl > session<QiLingData>().getQlingPartLvl(equip->part))
                all.push_back(equip);
        }
    return all;
}
std::vector<Equip> washed() {
    std::vector<Equip> all;
    for (const auto& item : XiLianMange::chuanXilianListrr()) all.push_back(std::static_pointer_cast<EquipVO>(item));
    return all;
}

// How much a place gains by what was done to a piece, whichever of his classes he fights with. Awakened ones belong to
// other places than washed ones.
int32_t worthOf(const std::vector<Washed>& washed) {
    Value property;
    for (const Washed& one : washed) property.set(std::to_string(one.part), one.value);
    int32_t sum = 0;
    for (int32_t job : session<UserData>().funArr) sum += ZhanDouLi::eqZhanli(property, job);
    return sum;
}
int32_t carried(const EquipVO& piece) {
    return EqConst::isShenZhuang(piece.part) ? piece.qlvl : worthOf(piece.chongzhu);
}
// Of several those are kept that are worth most to their places, also until one may hand them on again.
bool canChuanCheng(const DragVO& item) {
    auto* piece = dynamic_cast<const EquipVO*>(&item);
    int32_t worth = piece ? carried(*piece) : 0;
    if (!worth) return false;
    auto gains = [=](int32_t part) {
        return worth > (EqConst::isShenZhuang(part) ? session<QiLingData>().getQlingPartLvl(part)
                                                    : worthOf(session<XiLianMange>().chongzhu(part)));
    };
    int32_t places = gains(piece->part) + (ItemUtil::isPair(piece->part) && gains(piece->part + 1));
    return places && places > ItemUtil::countOthers(*piece, [&](const PropsVO& item) {
                         auto* other = item.part == piece->part ? dynamic_cast<const EquipVO*>(&item) : nullptr;
                         return other && std::pair(carried(*other), -other->id) > std::pair(worth, -piece->id);
                     });
}
const Answer handsOn(Hooks::canChuanCheng, canChuanCheng);

struct InheritanceControl : BaseControl {
    InheritanceControl() {
        reply(inheritWashing, [](const Asked<OwnSlot>& slot, Asked<int32_t> /*part*/) {
            handOver(slot->told, [](EquipVO& equip) { equip.chongzhu.clear(); });
        });
        reply(inheritAwakening, [](const Asked<OwnSlot>& slot, Asked<int32_t> /*part*/) {
            handOver(slot->told, [](EquipVO& equip) { equip.qlvl = 0; });
        });
    }
    static void handOver(int32_t seq, void (*forget)(EquipVO&)) {
        auto equip = asEquip(session<ItemDataManager>().getByserProvse(seq));
        if (equip) {
            forget(*equip);
            session<ItemDataManager>().announce(equip);
        }
        alertLanguage(215273);
    }
};

// What was done to a piece of equipment goes over to the place where such pieces are worn, in place of what that has.
class ZBChuanChengView : public zb_chuanchengUI {
public:
    ZBChuanChengView() {
        zhuangbei.itemFrom = "dazao";
        tabs_.addBtnArr({&but_yxl, &but_kcc});
        list_shuxing.selectEnable = list_shuxing1.selectEnable = false;
        list_zuo.selectHandler(then(&ZBChuanChengView::choose));
        click(but_qiehuan, [this] { aim(target_ == chosen_->part ? target_ + 1 : chosen_->part); });
        click(but_cc, &ZBChuanChengView::inherit);
        addEvent(Events::eqdata_update, &ZBChuanChengView::list);
        server_.reply({inheritWashing, inheritAwakening}, *this,
                      [this](const Asked<OwnSlot>& slot, Asked<int32_t> /*part*/) {
                          // Another piece may have been chosen since.
                          if (chosen_ && chosen_->id == slot->told) reChuanCheng();
                      });
    }
    void startOver() override { list_zuo.selectedIndex(-1); }
    void opened() override {
        tabs_.setindex(Washing, true);
        const ActivityVO* activity = session<ActivityControlS>().find(ActivityVO::Inheritance);
        lab_sysj.text(activity ? "活动时间：" + ActivityUtil::period(*activity) : "");
    }

    void reChuanCheng() {
        if (isPopup()) {
            startOver();
            tabs_.setindex(Washing, true);
        }
    }

private:
    enum Page { Washing, Awakening };

    void list() {
        auto items = tabs_.index() == Washing ? washed() : awakened();
        items.resize(items.size() < leastCells ? leastCells : items.size() + freeCells);
        int32_t target = target_;
        list_zuo.array<ZbChuanListBag>(items);
        list_zuo.keep(-1);
        if (chosen_) aim(target);
    }
    void choose(int place) {
        const Equip* equip = list_zuo.getItem<Equip>(place);
        chosen_ = equip ? *equip : nullptr;
        if (equip && !chosen_) return list_zuo.selectedIndex(-1);
        zhuangbei.data(chosen_);
        showIf(!chosen_, zhuangbei1);
        showIf(!!chosen_, but_0);
        bool isPaired = chosen_ && tabs_.index() == Washing && (chosen_->part == ring || chosen_->part == bracelet);
        showIf(isPaired, but_qiehuan);
        showGains(list_shuxing, zanwu1, {});
        showGains(list_shuxing1, zanwu2, brought());
        // The second place comes first while it has nothing.
        if (chosen_) aim(chosen_->part + (isPaired && session<XiLianMange>().chongzhu(chosen_->part + 1).empty()));
    }
    void aim(int32_t part) {
        target_ = part;
        but_0.skin("png.zb_zhuzao.but_" + std::to_string(part > 19 ? part : std::min(part - 1, 9)));
        but_qiehuan.label(part == chosen_->part ? "换右边" : "换左边");  // both look alike
        showGains(list_shuxing, zanwu1, replaced());
    }

    std::vector<Gain> brought() const {
        if (!chosen_) return {};
        if (tabs_.index() == Awakening) return awakenedGains(chosen_->qlvl);
        return gainsOf(chosen_->chongzhu);
    }
    // What the place has until then.
    std::vector<Gain> replaced() const {
        if (tabs_.index() == Awakening) return awakenedGains(session<QiLingData>().getQlingPartLvl(target_));
        return gainsOf(session<XiLianMange>().chongzhu(target_));
    }
    static std::vector<Gain> gainsOf(const std::vector<Washed>& washed) {
        std::vector<Gain> gains;
        for (const Washed& one : washed)
            if (one.value > 0)
                gains.push_back({XiLianMange::nameOf(one.part), XiLianMange::valueOf(one.part, one.value)});
        return gains;
    }
    std::vector<Gain> awakenedGains(int32_t level) const {
        std::vector<Gain> gains;
        for (const Attribute& one : getNeedProArr(QiLingData::gainOf(*chosen_, level), myself().faction))
            gains.push_back({attributeName(one.part), one.value});
        return gains;
    }
    static void showGains(List& list, UIBase3D& nothing, const std::vector<Gain>& gains) {
        list.array<ZbChuanShu1>(gains);
        showIf(gains.empty(), nothing);
    }

    // An awakened piece only raises its place.
    void inherit() {
        if (!chosen_) return alertLanguage(215278);
        if (tabs_.index() == Washing) MessageAlert({replacing, OwnSlot(*chosen_), target_}, {.cancel = true});
        else server_.con.Send(inheritAwakening, OwnSlot(*chosen_), chosen_->part);
    }
    static Asking replacing(const OwnSlot& piece, int32_t part) {
        constexpr int32_t names = 10116;
        std::string lost;
        for (const Gain& gain : gainsOf(session<XiLianMange>().chongzhu(part)))
            lost += (lost.empty() ? "" : "、") + gain.name + gain.value;
        Order send{[](const OwnSlot& piece, int32_t part) {
                       session<ZBChuanChengView>().server_.con.Send(inheritWashing, piece, part);
                   },
                   piece, part};
        return {
            lost.empty() ? "" : languageList(names, static_cast<size_t>(part)) + "现有的" + lost + "会被替换，确定吗？",
            send};
    }

    BaseControl server_;
    TabPane& tabs_ = add<TabPane>(then([this](int) { list(); }), false);
    Equip chosen_;
    int32_t target_ = 0;
};

const Controller<InheritanceControl> inheritance;
const Registered<ZBChuanChengView> xilianchuancheng("xilianchuancheng");

// For scripts.
const ScriptCommand inheritWashingEvent("send_chuanchengdata", inheritWashing);  // piece, part
const ScriptCommand inheritSpiritEvent("send_qiling_chuan", inheritAwakening);

struct Awakened {
    Equip data;
    int32_t wei;  // 1 worn, 2 in the bag
};
const OfferRow<ZbChuanListBag> pieceRow([](const Value& told) {
    return asEquip(session<ItemDataManager>().getByserProvse(told["data"].i("id")));
});
const Offer<&ZBChuanChengView::reChuanCheng> handedOver;
const OfferRow<ZbChuanShu1, Gain> gainRow([](const Value& told) {
    return Gain{XiLianMange::nameOf(told.i("part")), XiLianMange::valueOf(told.i("part"), told.i("value"))};
});
const OfferAs awakenedOnes("QiLingData.listdataArrs", [] {
    std::vector<Awakened> all;
    for (const Equip& piece : awakened()) all.push_back({piece, SequenceUtil::isBodySeq(piece->id) ? 1 : 2});
    return all;
});

}  // namespace
