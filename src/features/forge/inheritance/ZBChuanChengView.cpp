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

// Inheritance (传承): the player transfers the improvements of a piece of equipment to the part of the body where such
// pieces are worn. There are two kinds of improvements: attributes from washing (洗炼), which ordinary equipment has,
// and the level of the awakening (启灵), which the divine outfit has.

using Equip = ItemDataManager::Equip;

// A cell in the list of pieces. Null leaves it empty.
struct ZbChuanListBag : chuancheng_beibaoUI {
    ZbChuanListBag() { itemBox.showTips = false; }
    void dataSource(const Equip& equip) {
        itemBox.data(equip);
        wornClip.visible(equip && SequenceUtil::isBodySeq(equip->id));
    }
};

// The name and the value of an attribute, as texts.
struct Gain {
    std::string name, value;
};
struct ZbChuanShu1 : zb_chuancheng_listUI {
    void dataSource(const Gain& gain) {
        nameLabel.text(gain.name);
        valueLabel.text(gain.value);
    }
};

// The pieces of the divine outfit that are awakened to a higher level than their part.
std::vector<Equip> awakenedPieces() {
    auto& store = session<ItemDataManager>();
    std::vector<Equip> pieces;
    for (const auto* items : {&store.getEQarrByIndex(0), &store.itemarr()})
        for (const auto& item : *items) {
            auto equip = asEquip(item);
            if (!equip || !EqConst::isShenZhuang(equip->part)) continue;
            int32_t levelOfPart = session<QiLingData>().getQlingPartLvl(equip->part);
            if (equip->qlvl > levelOfPart) pieces.push_back(equip);
        }
    return pieces;
}
std::vector<Equip> washedPieces() {
    std::vector<Equip> pieces;
    for (const auto& item : XiLianMange::washedPieces()) pieces.push_back(std::static_pointer_cast<EquipVO>(item));
    return pieces;
}

// The combat power that washed attributes give to the player, added up for all of his classes.
int32_t powerOf(const std::vector<Washed>& attributes) {
    Value property;
    for (const Washed& attribute : attributes) property.set(std::to_string(attribute.part), attribute.value);
    int32_t sum = 0;
    for (int32_t job : session<UserData>().funArr) sum += ZhanDouLi::eqZhanli(property, job);
    return sum;
}
// Returns a number that says how good the improvements of a piece are. It can be compared with the number for other
// pieces of the same part, and with the improvements of the part itself.
int32_t improvementOf(const EquipVO& piece) {
    return EqConst::isShenZhuang(piece.part) ? piece.qlvl : powerOf(piece.chongzhu);
}
int32_t improvementOfPart(int32_t part) {
    if (EqConst::isShenZhuang(part)) return session<QiLingData>().getQlingPartLvl(part);
    return powerOf(session<XiLianMange>().chongzhu(part));
}
// Whether the player should keep this piece, because its improvements are better than those of its part. If he has
// several such pieces he only needs the best one, or the best two for parts that come in pairs. He also keeps them
// while inheritance isn't possible, because it is an activity that comes again.
bool canChuanCheng(const DragVO& item) {
    auto* piece = dynamic_cast<const EquipVO*>(&item);
    int32_t improvement = piece ? improvementOf(*piece) : 0;
    if (!improvement) return false;
    int32_t partsToImprove = 0;
    if (improvement > improvementOfPart(piece->part)) ++partsToImprove;
    if (ItemUtil::isPair(piece->part) && improvement > improvementOfPart(piece->part + 1)) ++partsToImprove;
    if (!partsToImprove) return false;

    // Returns true if another piece is better improved than this one. If both pieces are equal, the one with the lower
    // id counts as better.
    auto isBetter = [&](const PropsVO& item) {
        auto* other = item.part == piece->part ? dynamic_cast<const EquipVO*>(&item) : nullptr;
        return other && std::pair(improvementOf(*other), -other->id) > std::pair(improvement, -piece->id);
    };
    return ItemUtil::countOthers(*piece, isBetter) < partsToImprove;
}
const Answer inheritable(Hooks::canChuanCheng, canChuanCheng);

// Removes the improvements from a piece when the server has transferred them.
struct InheritanceControl : BaseControl {
    InheritanceControl() {
        reply(inheritWashing, [](const Asked<OwnSlot>& slot, Asked<int32_t> /*part*/) {
            transferred(slot->told, [](EquipVO& equip) { equip.chongzhu.clear(); });
        });
        reply(inheritAwakening, [](const Asked<OwnSlot>& slot, Asked<int32_t> /*part*/) {
            transferred(slot->told, [](EquipVO& equip) { equip.qlvl = 0; });
        });
    }
    static void transferred(int32_t seq, void (*removeImprovements)(EquipVO&)) {
        constexpr int32_t success = 215273;
        auto equip = asEquip(session<ItemDataManager>().getByserProvse(seq));
        if (equip) {
            removeImprovements(*equip);
            session<ItemDataManager>().announce(equip);
        }
        alertLanguage(success);
    }
};

// The window in which the player transfers the improvements of a piece to a part. They replace those of the part.
class ZBChuanChengView : public zb_chuanchengUI {
public:
    ZBChuanChengView() {
        pieceBox.itemFrom = "dazao";
        tabs_.addBtnArr({&washingButton, &awakeningButton});
        targetGainList.selectEnable = pieceGainList.selectEnable = false;
        pieceList.selectHandler(then(&ZBChuanChengView::choose));
        click(otherTargetButton, [this] { showTarget(target_ == chosen_->part ? target_ + 1 : chosen_->part); });
        click(inheritButton, &ZBChuanChengView::inherit);
        addEvent(Events::eqdata_update, &ZBChuanChengView::list);
        server_.reply({inheritWashing, inheritAwakening}, *this,
                      [this](const Asked<OwnSlot>& slot, Asked<int32_t> /*part*/) {
                          bool isStillChosen = chosen_ && chosen_->id == slot->told;
                          if (isStillChosen) reChuanCheng();
                      });
    }
    void startOver() override { pieceList.selectedIndex(-1); }
    void opened() override {
        tabs_.setindex(Washing, true);
        const ActivityVO* activity = session<ActivityControlS>().find(ActivityVO::Inheritance);
        periodLabel.text(activity ? "活动时间：" + ActivityUtil::period(*activity) : "");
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
        constexpr size_t minCells = 28, emptyCells = 3;
        auto pieces = tabs_.index() == Washing ? washedPieces() : awakenedPieces();
        pieces.resize(pieces.size() < minCells ? minCells : pieces.size() + emptyCells);
        int32_t target = target_;  // keep() selects the piece again, and so changes target_
        pieceList.array<ZbChuanListBag>(pieces);
        pieceList.keep(-1);
        if (chosen_) showTarget(target);
    }
    // Shows the piece in this cell of the list, and the part that would get its improvements.
    void choose(int cell) {
        const Equip* equip = pieceList.getItem<Equip>(cell);
        chosen_ = equip ? *equip : nullptr;
        bool isEmptyCell = equip && !chosen_;
        if (isEmptyCell) return pieceList.selectedIndex(-1);
        pieceBox.data(chosen_);
        showIf(!chosen_, choosePieceLabel);
        showIf(!!chosen_, targetImage);
        showIf(hasTwoTargets(), otherTargetButton);
        showGains(targetGainList, noTargetGainLabel, {});
        showGains(pieceGainList, noPieceGainLabel, gainsOfPiece());
        if (chosen_) showTarget(firstTarget());
    }
    // Washed rings and bracelets fit two parts, with consecutive numbers. The player chooses one of them.
    bool hasTwoTargets() const {
        constexpr int32_t ring = 4, bracelet = 6;
        return chosen_ && tabs_.index() == Washing && (chosen_->part == ring || chosen_->part == bracelet);
    }
    // The part that is suggested for the chosen piece: the second one if it has no washed attributes yet.
    int32_t firstTarget() const {
        int32_t secondPart = chosen_->part + 1;
        bool isSecondFree = hasTwoTargets() && session<XiLianMange>().chongzhu(secondPart).empty();
        return isSecondFree ? secondPart : chosen_->part;
    }
    void showTarget(int32_t part) {
        constexpr int32_t lastOrdinaryPart = 19;
        target_ = part;
        int32_t picture = part > lastOrdinaryPart ? part : std::min(part - 1, 9);
        targetImage.skin("png.zb_zhuzao.but_" + std::to_string(picture));
        otherTargetButton.label(part == chosen_->part ? "换右边"
                                                      : "换左边");  // the pictures of both parts are the same
        showGains(targetGainList, noTargetGainLabel, gainsOfTarget());
    }

    std::vector<Gain> gainsOfPiece() const {
        if (!chosen_) return {};
        if (tabs_.index() == Awakening) return awakenedGains(chosen_->qlvl);
        return washedGains(chosen_->chongzhu);
    }
    // The improvements of the part, which the transfer replaces.
    std::vector<Gain> gainsOfTarget() const {
        if (tabs_.index() == Awakening) return awakenedGains(session<QiLingData>().getQlingPartLvl(target_));
        return washedGains(session<XiLianMange>().chongzhu(target_));
    }
    static std::vector<Gain> washedGains(const std::vector<Washed>& attributes) {
        std::vector<Gain> gains;
        for (auto [part, value] : attributes)
            if (value > 0) gains.push_back({XiLianMange::nameOf(part), XiLianMange::valueOf(part, value)});
        return gains;
    }
    std::vector<Gain> awakenedGains(int32_t level) const {
        std::vector<Gain> gains;
        for (const Attribute& attribute : getNeedProArr(QiLingData::gainOf(*chosen_, level), myself().faction))
            gains.push_back({attributeName(attribute.part), attribute.value});
        return gains;
    }
    // Fills a list of attributes. `emptyHint` is shown if there are none.
    static void showGains(List& list, UIBase3D& emptyHint, const std::vector<Gain>& gains) {
        list.array<ZbChuanShu1>(gains);
        showIf(gains.empty(), emptyHint);
    }

    // An awakening is transferred without a question, because the piece always has a higher level than its part.
    void inherit() {
        constexpr int32_t choosePieceFirst = 215278;
        if (!chosen_) return alertLanguage(choosePieceFirst);
        if (tabs_.index() == Washing) MessageAlert({askToReplace, OwnSlot(*chosen_), target_}, {.cancel = true});
        else server_.con.Send(inheritAwakening, OwnSlot(*chosen_), chosen_->part);
    }
    // The question names the washed attributes that the part loses. If it has none, there is no question.
    static Asking askToReplace(const OwnSlot& piece, int32_t part) {
        constexpr int32_t partNames = 10116;
        std::string lostAttributes;
        for (const Gain& gain : washedGains(session<XiLianMange>().chongzhu(part)))
            lostAttributes += (lostAttributes.empty() ? "" : "、") + gain.name + gain.value;
        auto send = [](const OwnSlot& piece, int32_t part) {
            session<ZBChuanChengView>().server_.con.Send(inheritWashing, piece, part);
        };
        std::string question;
        if (!lostAttributes.empty())
            question =
                languageList(partNames, static_cast<size_t>(part)) + "现有的" + lostAttributes + "会被替换，确定吗？";
        return {question, {send, piece, part}};
    }

    BaseControl server_;
    TabPane& tabs_ = add<TabPane>(then([this](int) { list(); }), false);
    Equip chosen_;        // the piece whose improvements are transferred; null if the player has chosen none
    int32_t target_ = 0;  // the part that gets them
};

const Controller<InheritanceControl> inheritance;
const Registered<ZBChuanChengView> xilianchuancheng("xilianchuancheng");

// For scripts.
const ScriptCommand inheritWashingEvent("send_chuanchengdata", inheritWashing);  // piece, part
const ScriptCommand inheritSpiritEvent("send_qiling_chuan", inheritAwakening);

// An awakened piece. `wei` is 1 if the player wears it, and 2 if it is in his bag.
struct Awakened {
    Equip data;
    int32_t wei;
};
const OfferRow<ZbChuanListBag> pieceRow([](const Value& row) {
    return asEquip(session<ItemDataManager>().getByserProvse(row["data"].i("id")));
});
const Offer<&ZBChuanChengView::reChuanCheng> showsFirstPage;
const OfferRow<ZbChuanShu1, Gain> gainRow([](const Value& row) {
    int32_t part = row.i("part");
    return Gain{XiLianMange::nameOf(part), XiLianMange::valueOf(part, row.i("value"))};
});
const OfferAs awakenedList("QiLingData.listdataArrs", [] {
    std::vector<Awakened> pieces;
    for (const Equip& piece : awakenedPieces()) pieces.push_back({piece, SequenceUtil::isBodySeq(piece->id) ? 1 : 2});
    return pieces;
});

}  // namespace
