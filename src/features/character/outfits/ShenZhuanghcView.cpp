#include "features/character/outfits/events.h"
#include "features/character/outfits/messages.h"
#include "features/character/outfits/QiLingData.h"
#include "features/character/outfits/ShenZhuangControl.h"
#include "gamedata/Definitions.h"
#include "gamedata/ErrorUtil.h"
#include "gamedata/events.h"
#include "gamedata/ItemDataManager.h"
#include "gamedata/ItemUtil.h"
#include "gamedata/Prompts.h"
#include "gamedata/UserData.h"
#include "screens/Deal.h"
#include "screens/panels/cheakOpenDay.h"
#include "screens/panels/SystemOpen.h"
#include "screens/whyDear.h"
#include "screens/widgets/AddTishi.h"
#include "screens/widgets/Color.h"
#include "screens/widgets/Needed.h"
#include "screens/widgets/ProTextShow.h"
#include "screens/widgets/TabPane.h"
#include "screens/widgets/UIeffadd.h"
#include "screens/widgets/User_eq.h"
#include "script/Offer.h"
#include "script/ScriptEvents.h"
#include "shenzhuang_hcUI.h"
#include "shenzhuang_zbUI.h"
#include "velm/ObjFilterUtil.h"
#include "world/notices/events.h"

namespace {

const ScriptEvent<> fanhui_shenzhuang_hechegn("fanhui_shenzhuang_hechegn");
using Kind = ShenZhuangControl::Kind;
constexpr int32_t howToGet = 215525;

// The page in which the player makes the next better piece for a slot. On the page of the divine outfit he can also
// awaken the slots, see QiLingData. The third page is for the equipment of his second and third class.
struct ShenZhuangView : shenzhuang_zbUI {
    ShenZhuangControl& control = session<ShenZhuangControl>();
    TabPane& classes = add<TabPane>(then(&ShenZhuangView::showClass), false);
    QiLingData& awakenings = session<QiLingData>();
    BaseControl server_;
    ProTextShow attributes;
    Basebox* selectedSlot = nullptr;
    Kind kind = Kind::Divine;
    bool awakens = false;  // the player awakens slots, and doesn't make pieces

    ShenZhuangView() {
        classes.addBtnArr({&secondClassButton, &thirdClassButton});
        attributes.setArr(attributeLabel, valueLabel, nextValueLabel);
        equipmentView.init(true);
        equipmentView.setShowTips(false);
        equipmentView.selectClickHandler(then(&ShenZhuangView::select));
        click(makeButton, &ShenZhuangView::make);
        click(awakenButton, [this] {
            if (awakens || cheakOpenDay(DayFeature::Awakening)) showAwakenings(!awakens);
        });
        click(setButton, [this] { User_eq::showSet(myself(), awakens ? LevelSuits::Awakened : LevelSuits::Divine); });
        followTishi(secondClassButton, 120, 0, [] { return ShenZhuangControl::isWaiting(Kind::Second); });
        followTishi(thirdClassButton, 120, 0, [] { return ShenZhuangControl::isWaiting(Kind::Third); });
        // This button switches between making and awakening. The dot tells about the mode to which it leads.
        followTishi(awakenButton, 120, 0, [this] {
            return awakens ? ShenZhuangControl::isWaiting(Kind::Divine) : awakenings.qilingRedBoo();
        });
        server_.reply(makeOutfit, *this, [this] { celebrate(UIeffadd::SHENGJI); });
        // A script leads back from awakening to making.
        addEvent(fanhui_shenzhuang_hechegn, [this] {
            if (awakens) showAwakenings(false);
        });
        redrawOn(Events::upqiling_infodata, &ShenZhuangView::refresh);
        addEvent(Events::qiling_chenggong, &ShenZhuangView::showeff);
        redrawOn(Events::eqdata_update, &ShenZhuangView::refresh);
        // The player has put a piece on, or has taken one off.
        addEvent({Events::add_bodyitem, Events::delete_bodyitem}, [this](int32_t part) {
            equipmentView.addvo(part);
            doOnce(50, [this] {
                showFigure();
                refresh();
            });
        });
    }
    void startOver() override { awakens = false; }
    void dataSource(const Value& page) override {
        constexpr int soulPage = 1, classPage = 2;
        if (page.i() == classPage) classes.setindex(0, true);
        else showKind(page.i() == soulPage ? Kind::Soul : Kind::Divine);
    }
    // Tab 0 is for the second class, and tab 1 for the third.
    void showClass(int tab) {
        constexpr int32_t learnThirdClassFirst = 215281;
        bool isLearnt = session<UserData>().funArr.size() > static_cast<size_t>(tab) + 1;
        if (tab && !isLearnt) {
            alertLanguage(learnThirdClassFirst);
            return classes.setindex(0, true);
        }
        showKind(tab ? Kind::Third : Kind::Second);
    }
    bool isOfClass() const { return kind >= Kind::Second; }
    // The class that wears the shown equipment.
    int32_t job() const {
        const auto& learntClasses = session<UserData>().funArr;
        auto classIndex = static_cast<size_t>(kind) - 1;
        return isOfClass() && classIndex < learntClasses.size() ? learntClasses[classIndex] : myself().faction;
    }
    void showKind(Kind newKind) {
        kind = newKind;
        showIf(kind == Kind::Divine, setButton, awakenButton);
        showIf(isOfClass(), secondClassButton, thirdClassButton);
        equipmentView.funIndex(isOfClass() ? kind - 1 : -1);
        if (isOfClass()) equipmentView.upDateType(User_zb::Worn);
        else equipmentView.upDateType(kind == Kind::Soul ? User_zb::Soul : User_zb::Divine);
        showFigure();
        showAwakenings(awakens);
    }
    // Shows the player in the equipment of this page.
    void showFigure() {
        UsData figure = equipmentView.dressed();
        if (isOfClass()) figureViewer.setUncovered(figure);
        else figureViewer.setData(&figure);
    }
    void showAwakenings(bool on) {
        awakens = on;
        if (on) SendEvent(Events::sendqiling_infodata);
        awakenButton.label(on ? "返回合成" : "启灵");
        setButton.label(on ? "启灵套装" : "神装套装");
        refresh();
    }
    void refresh() {
        constexpr int lastSlot = 26;              // the slots 21 to 26 are for rebirths
        constexpr double dotY = 2, lowDotY = 44;  // the low dot doesn't cover the level of the awakening
        for (int slot = 1; slot <= lastSlot; ++slot) {
            Itembox* box = equipmentView.getitemBox(slot);
            if (!box) continue;
            int32_t part = equipmentView.partAt(slot);
            showTishi(*box, isWaiting(part), 44, awakens ? lowDotY : dotY);
            box->showreglvl(awakens ? awakenings.getQlingPartLvl(part) : 0);
        }
        if (selectedSlot) select(selectedSlot);
    }
    bool isWaiting(int32_t part) const { return awakens ? awakenings.SingRed(part) : control.isWaiting(part, kind); }

    void showeff() { celebrate(UIeffadd::JIHUO); }
    void celebrate(const char* effect) {
        if (scene() && visible()) UIeffadd::playOnceEff(effect, *this, 260, 206);
    }

    void select(Basebox* slot) {
        selectedSlot = slot;
        int32_t part = equipmentView.partAt(slot->index);
        if (awakens) showAwakening(part);
        else showNextPiece(part);
    }
    // Shows the worn piece, and the piece that the player can make next for this part.
    void showNextPiece(int32_t part) {
        auto worn = control.wornAt(part, kind);
        int32_t next = control.nextOf(part, kind);
        const Value& nextItem = table("item")[next];
        // A worn piece that the player can't make isn't in the table. It has no next piece either.
        bool isHighest = worn && !next && !control.rowOf(worn->cid).isNull();
        currentBox.data(worn);
        currentLabel.text(worn ? worn->name : "未拥有");
        if (next) nextBox.show(next);
        else nextBox.clear();
        if (next) nextLabel.text(nextItem.s("name"));
        else if (isHighest) nextLabel.text("已达最高");
        else nextLabel.text(worn ? "卸下后可合成" : "还没有这个职业");

        const Value property = worn ? worn->property : Value();
        attributes.setGrowth(property, nextItem["property"], job(), isHighest ? "Max" : "");
        showIf(isHighest, highestLevelImage);
        showIf(next != 0, makeButton);
        showPriceOf(next, worn.get());
    }
    // Shows the materials and the level that the next piece needs. `next` is its kind, and `worn` the present piece or
    // null.
    void showPriceOf(int32_t next, const EquipVO* worn) {
        const Value& row = control.rowOf(next);
        bool isMade = next && !isExchanged(worn), hasMaterials = isMade && Needed(row).isThere();
        int32_t level = row.i("hecheng_lvl");
        showIf(isMade, materialBox, materialCaption, materialLabel);
        showIf(isMade && level, requirementLabel);
        if (isMade) showMaterials(Needed(row));
        requirementLabel.text("需要" + zhuanHuan(level));
        requirementLabel.color(reachLvl(level, Silently) ? Color::GREEN : Color::RED);
        if (hasMaterials) makeButton.label(worn ? "升阶" : "合成");
        else makeButton.label(language(howToGet));
        ObjFilterUtil::showEffect(makeButton, hasMaterials && control.canMake(next));
    }
    // The first divine piece isn't made, but exchanged in the shop.
    bool isExchanged(const EquipVO* worn) const { return kind == Kind::Divine && !worn; }
    void showMaterials(const Needed& materials) {
        materialBox.show(materials.cid);
        materialCaption.text(materials.name());
        materials.show(materialLabel);
    }
    // Shows what the awakening adds to the worn piece, now and at the next level. If the worn piece can't hold that
    // level, the page shows a better piece that can.
    void showAwakening(int32_t part) {
        int32_t level = awakenings.getQlingPartLvl(part);
        auto worn = control.wornAt(part);
        int32_t limit = worn ? QiLingData::limitOf(worn->cid) : 0;
        bool isHeld = !worn || level <= limit;  // the worn piece can hold the present level
        bool isHighest = worn && isHeld && awakenings.getLevelObJ(level + 1).isNull();
        bool canAwaken = worn && isHeld && !isHighest, isAtLimit = canAwaken && level == limit;

        int32_t heldLevel = std::min(level, limit), nextLevel = isHeld ? level + 1 : level;
        auto nextPiece = worn;
        if (!isHeld || isAtLimit) nextPiece = std::make_shared<const EquipVO>(awakenings.pieceFor(part, nextLevel));
        currentBox.data(worn);
        nextBox.data(nextPiece);
        currentLabel.text("启灵+" + std::to_string(heldLevel));
        nextLabel.text(isHighest ? "已达上限" : "启灵+" + std::to_string(nextLevel));
        materialCaption.text(worn ? "换上" + nextPiece->name + "后生效" : "先兑换神装");

        Value gain = worn ? awakenings.gainOf(*worn, heldLevel) : Value(), nextGain;
        if (worn && !isHighest) nextGain = awakenings.gainOf(*nextPiece, nextLevel);
        attributes.setGrowth(gain, nextGain, myself().faction, isHighest ? "Max" : "");
        showIf(isHighest, highestLevelImage);
        showIf(!isHighest, materialCaption);
        showIf(canAwaken, materialBox, materialLabel, makeButton);
        showIf(isAtLimit, requirementLabel);
        if (canAwaken) showAwakeningPrice(part, isAtLimit);
    }
    // `isAtLimit`: the player has to wear a better piece before he can awaken the part further.
    void showAwakeningPrice(int32_t part, bool isAtLimit) {
        requirementLabel.text("需更高阶神装");
        requirementLabel.color(Color::RED);
        showMaterials(Needed(awakenings.getLevelObJ(awakenings.getQlingPartLvl(part) + 1)));
        makeButton.label(isAtLimit || awakenings.canRise(part) ? "启灵" : language(howToGet));
        ObjFilterUtil::showEffect(makeButton, awakenings.canRise(part));
    }
    void awaken(int32_t part) {
        constexpr int32_t betterPieceNeeded = 215227, pieceCantBeAwakened = 215225;
        auto worn = control.wornAt(part);
        if (!QiLingData::canBeAwakened(worn.get())) return alertLanguage(pieceCantBeAwakened);
        if (awakenings.getQlingPartLvl(part) >= QiLingData::limitOf(worn->cid)) return alertLanguage(betterPieceNeeded);
        if (awakenings.canRise(part)) SendEvent(Events::s_qilinginfo, part);
        else Prompts::showKuaiJie("qiling");
    }
    void make() {
        int32_t part = equipmentView.partAt(selectedSlot->index);
        if (awakens) return awaken(part);
        constexpr const char* sources[] = {"szdh", "hunzhuang", "juexing", "lunhui"};  // by kind, see showKuaiJie
        int32_t next = control.nextOf(part, kind);
        const Value& row = control.rowOf(next);
        auto worn = control.wornAt(part, kind);
        if (isExchanged(worn.get()) || !Needed(row).isThere()) return Prompts::showKuaiJie(sources[kind]);
        if (!reachLvl(row.i("hecheng_lvl"), Aloud)) return;
        MyAlert({askToMake, next, worn ? OwnSlot(*worn) : OwnSlot()});
    }
    // The question before a piece is made from the worn one. The new piece keeps the awakening, and loses all other
    // improvements, so the question names those.
    static Asking askToMake(int32_t next, const OwnSlot& wornSlot) {
        auto worn = wornSlot.told ? asEquip(wornSlot.find()) : nullptr;
        if (wornSlot.told && !worn) return {};
        EquipVO oldPiece = worn ? *worn : EquipVO();
        oldPiece.qlvl = 0;  // the level of the awakening, which isn't lost
        std::string improvements = ItemUtil::workOn(oldPiece);
        Needed materials(ShenZhuangControl::rowOf(next));
        Deal deal{.costs = {{materials.cid, materials.count}},
                  .note = improvements.empty() ? "" : oldPiece.name + "的" + improvements + "、",
                  .isEveryday = true};
        auto make = [](int32_t next, const OwnSlot& worn) { session<ShenZhuangControl>().make(next, worn); };
        return deal.asking(language(questionFor(oldPiece)), {make, next, wornSlot});
    }
    // The question depends on what is lost: only the materials, also the luck of the old piece, or its insurance as
    // well.
    static int32_t questionFor(const EquipVO& oldPiece) {
        constexpr int32_t askToUseUp = 215203, askToLoseLuck = 215228, askToLoseLuckAndInsurance = 215229;
        if (oldPiece.lucky <= 0) return askToUseUp;
        return oldPiece.jianding > 0 ? askToLoseLuckAndInsurance : askToLoseLuck;
    }
};

// The window in which the player makes equipment: his outfits, the equipment of his other classes, and other items.
struct ShenZhuanghcView : shenzhuang_hcUI {
    ShenZhuangView& outfit = part("view_sz");
    TabPane& tabs = add<TabPane>(then(&ShenZhuanghcView::showTab));

    ShenZhuanghcView() {
        name = "rongzhuang";
        tabs.setPosition(20, 114);
        tabs.addBtnArr({&divineButton, &soulButton, &classesButton});
        tabs.additem(shopButton, "ShengZhuangShop");
        tabs.additem(othersButton, "SzHeChengView");
    }
    void startOver() override { outfit.startOver(); }
    void opened() override { tabs.setindex(index, true); }
    // The first three tabs share the page `outfit`. The other two have pages of their own.
    void showTab(int tab) {
        UIBase3D* ownPage = tabs.getSelectComponent();
        showIf(!ownPage, outfit);
        if (ownPage) ownPage->dataSource({});
        else outfit.dataSource(tab);
    }
};

const Registered<ShenZhuanghcView> rongzhuang("rongzhuang");
const Registered<ShenZhuangView> outfitView;
const Offer<&ShenZhuangView::showeff> awakened;  // for scripts
const OfferMember slotsOfOutfit("getPartByIndex",
                                [](ShenZhuangView& view, int slot) { return view.equipmentView.partAt(slot); });

}  // namespace
