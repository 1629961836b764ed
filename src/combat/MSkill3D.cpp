#include "combat/MSkill3D.h"

#include "combat/attackRules.h"
#include "combat/events.h"
#include "combat/FightConfig.h"
#include "combat/FightControl.h"
#include "combat/HookDataControl.h"
#include "combat/MSkillItem3D.h"
#include "combat/SkillStore.h"
#include "fujinwanjia_listUI.h"
#include "gamedata/GameStatic.h"
#include "gamedata/ItemConst.h"
#include "gamedata/MoreUtil.h"
#include "gamedata/Scenes.h"
#include "gamedata/UserData.h"
#include "mobileSkillUI.h"
#include "screens/Column.h"
#include "screens/Watcher.h"
#include "screens/widgets/events.h"
#include "screens/widgets/TabPane.h"
#include "screens/widgets/UIeffadd.h"
#include "script/Offer.h"
#include "script/Screen.h"
#include "suodingUI.h"
#include "velm/App.h"
#include "velm/Dialog.h"
#include "velm/StageObj.h"
#include "velm/Tween.h"
#include "velm/UIMouseMgr.h"
#include "world/entities/ThingUtil.h"
#include "world/entities/User.h"
#include "world/map/MapSprite.h"
#include "world/map/MapUtil.h"
#include "world/player/KeyboardControl.h"

namespace {

const Screen<UIBase3D> treasure("MobileZhenBao3DView");
const Screen<Dialog> waysToGrow("KeTiShengZhanLi");
const Screen<UIBase3D> stateList("UserStateInfo");

constexpr int32_t noPlayer = 215366;

struct Nearby {
    int64_t id = 0;
    std::string nickname;
    int32_t lvl = 0;
    std::string name() const { return MapUtil::getKfName(id, nickname); }
};

struct FujinWanjiaListView : fujinwanjia_listUI {
    void dataSource(const Nearby& user) {
        lab_1.text(user.name());
        lab_2.text(std::to_string(user.lvl) + "级");
    }
    void dataSource(const Value& told) override {
        fujinwanjia_listUI::dataSource(told);
        if (!told.isNull()) dataSource(Nearby{static_cast<int64_t>(told.d("id")), told.s("nickname"), told.i("lvl")});
    }
};

// Tells whom the choice is locked to.
struct SuoDingAlertS : suodingUI {
    Nearby locked;

    SuoDingAlertS() {
        mouseEnabled = false;  // below it lie the prompts
        click(but_close, [] { SendEvent(Events::clearSuoding); });
        standInColumn(*this, Rank::Work, Anchor::Far, 220 - height());
        follow(*this, [this] { return locked.name(); }).tell([this](const std::string& name) { lab_name.text(name); });
    }
};

// The large button strikes, and chooses the next target when a finger swipes over it. Around it are the skills.
struct MSkill3D : mobileSkillUI {
    std::vector<MSkillItem3D*> disArr;
    std::vector<const UIBase3D*> outermost{&btn_tisheng, &btn_xun, &btn_ht, &btn_qzsq};  // behind them are only others
    TabPane& tabs = fujin.add<TabPane>(then(&MSkill3D::refreshNearby), false);
    std::shared_ptr<SuoDingAlertS> banner = makeObject<SuoDingAlertS>();
    std::vector<Nearby> fujinList;
    DevicePoint pressedAt;
    int finger = -1;
    bool wasHinted = false, isTiSheng = false, wereWaysShown = false;
    std::shared_ptr<GameClip2D> nearbyGlow, lockGlow, waysGlow;

    MSkill3D() {
        right(0);
        bottom(0);
        showIf(false, clip_jizhong, guaiwu, wanjia, fujin, kxzfujinwanjia);
        auto& keys = session<KeyboardControl>();
        for (Button* place : {&bg_img1, &bg_img2, &bg_img3, &bg_img4}) {
            auto skill = makeObject<MSkillItem3D>();
            addChild(skill);
            disArr.push_back(skill.get());
            outermost.push_back(skill.get());
            place->visible(false);
            skill->setPosition(place->x(), place->y());
            std::string number = std::to_string(disArr.size());
            keys.addUiClickEvent(skill->item, Key{number[0]}, number);
        }
        auto combo = treasure.fresh();
        view_heji.addChild(combo);
        outermost.push_back(combo.get());
        listen(skill_but, UIEvent::mouseDown, &MSkill3D::pressAttack);
        UIMouseMgr::stage.add(UIEvent::mouseMove, then(&MSkill3D::moveAttack));
        UIMouseMgr::stage.add(UIEvent::mouseUp, then(&MSkill3D::releaseAttack));
        click(btn_qzsq, [] { session<HookDataControl>().startPick(); });
        click(btn_ht, [this] { setSuoDing(!session<FightConfig>().lastUserID); });
        click(btn_xun, &MSkill3D::toggleNearby);
        click(btn_shang, [] { session<FightControl>().attack(); });  // the key does what a tap on the large button does
        keys.addUiClickEvent(btn_shang, Key::Space, "空格");
        keys.addUiClickEvent(btn_xun, Key::Tab, "TAB");
        keys.addUiClickEvent(btn_ht, Key{'Q'}, "Q");
        keys.addUiClickEvent(btn_qzsq, Key{'F'}, "F");
        keepClearOf(fujin, Rank::List);
        addEvent(Events::MObileHideRightUp, [this](bool unfolded) {
            if (unfolded) fujin.visible(false);  // it would lie over the activities
        });
        tabs.addBtnArr({&but_quanbu, &but_didui});
        tabs.setindex(0);
        list_shenqing.selectHandler(then(&MSkill3D::choose));
        list_shenqing.clickRest = true;

        // A tap beside the ways to grow closes them, also one on their button.
        listen(btn_tisheng, UIEvent::mouseDown,
               [this](const UIMouseEvent&) { wereWaysShown = waysToGrow.shared().isPopup(); });
        click(btn_tisheng, [this] {
            showIf(false, zhanlitisheng);
            if (!wereWaysShown) waysToGrow.shared().show();
        });
        addEvent(Events::showpktishi, [this] { hideHints(); });  // an arrow stands there now
        addEvent(Events::upzhukong_singered, &MSkill3D::addItems);
        follow(*this, [] { return stateList.made() && stateList.made()->parent(); }).tell([this](bool isOpen) {
            if (isOpen) hideHints();  // it lies there
        });
        follow(*this, [this] { return hasWays(); }).tell([this](bool on) { showWays(on); });

        follow(*this, [] {
            return std::pair(std::clamp(myself().faction, 1, 3), session<SkillStore>().getHotKey());
        }).tell([this](const std::pair<int32_t, std::vector<int32_t>>& bar) {
            skill_but.skin("png.mobile.attack" + std::to_string(bar.first));
            for (int32_t place = 1; place <= SkillStore::perClass; ++place)
                setitemkey(place, bar.second[static_cast<size_t>(place - 1)]);
            auto& fight = session<FightControl>();
            if (has(bar.second, fight.pointSkillid())) setSelect(fight.pointSkillid());
            else fight.clearSkillpoint();  // no button would take it back
        });
        addEvent(Events::add_hotkey, &MSkill3D::setitemkey);  // a package's script may lay something there
        addEvent(Events::clearMobileSelectskill, &MSkill3D::setSelect);
        addEvent(Events::mobileskill_visible, &MSkill3D::setSkillVisible);
        addEvent(Events::clearSuoding, [this] { setSuoDing(false); });
        doLoop(1000, &MSkill3D::refreshNearby);
    }

    void setitemkey(int32_t place, int32_t cid) {
        if (place >= 1 && place <= SkillStore::perClass) fill(*disArr[static_cast<size_t>(place - 1)], cid);
    }
    // The bar has no room for skills of heroes and treasures.
    static void fill(MSkillItem3D& place, int32_t cid) {
        constexpr int32_t lastClass = 43;
        if (cid / 10000000 > lastClass) return;
        bool isSkill = ItemConst::isType(cid, ItemConst::SKILL);
        std::shared_ptr<DragVO> content;
        if (isSkill) content = session<SkillStore>().getSkillvo(cid);
        else if (cid) content = MoreUtil::getVobycid(cid);
        place.changeSkillvo(std::move(content));
    }
    void setSelect(int32_t skill) {
        for (MSkillItem3D* item : disArr) item->showLock(skill && item->getSkillid() == skill);
    }

    void addItems(int32_t way, bool on) {
        auto& all = session<GameStatic>().Listrr;
        if (has(all, way) == on) return;
        if (on) all.push_back(way);
        else std::erase(all, way);
    }
    bool hasWays() const {
        constexpr int32_t duels[] = {Map_SangShi, MAP_PELMAR_WAR};
        return !session<GameStatic>().Listrr.empty() && !has(duels, MapUtil::here()) && !fujin.visible();
    }
    void showWays(bool isAny) {
        showIf(isAny, btn_tisheng);
        if (isAny && !std::exchange(isTiSheng, true)) hint(zhanlitisheng);
        if (!isAny) showIf(false, zhanlitisheng);
        UIeffadd::glow(waysGlow, btn_tisheng, "guajizhong", isAny);
    }

    // Who has read it sees again what lies below.
    void hint(UIBase3D& bubble) {
        constexpr int untilRead = 6000;
        bubble.visible(true);
        doOnce(untilRead, &MSkill3D::hideHints);
    }
    void hideHints() { showIf(false, zhanlitisheng, kxzfujinwanjia); }

    void pressAttack(const UIMouseEvent& event) {
        finger = event.touchPointID;
        pressedAt = event.place;
        clip_jizhong.visible(true);
        clip_jizhong.alpha(1);
        Tween::to(clip_jizhong, .25, {.alpha = 0}, then([this] { clip_jizhong.visible(false); }));
    }
    bool isSwipe(DevicePoint place) const {
        constexpr double least = 40;
        UIPoint from = StageObj::toUI(pressedAt), to = StageObj::toUI(place);
        return std::hypot(to.x - from.x, to.y - from.y) > least;
    }
    void moveAttack(const UIMouseEvent& event) {
        if (event.touchPointID == finger && isSwipe(event.place)) UIMouseMgr::cancelClick(finger);  // over a skill
    }
    // Down chooses a monster, up a player.
    void releaseAttack(const UIMouseEvent& event) {
        constexpr double least = 5;
        if (event.touchPointID != finger) return;
        finger = -1;
        if (!isSwipe(event.place)) return session<FightControl>().attack();
        double down = StageObj::toUI(event.place).y - StageObj::toUI(pressedAt).y;
        if (std::abs(down) <= least) return;
        session<FightConfig>().autoSelectThing(down < 0);
        Image& word = down < 0 ? wanjia : guaiwu;
        word.alpha(1);
        word.visible(true);
        Tween::to(word, 1, {.alpha = 0}, word.then([word = &word] { word->visible(false); }));
    }

    void setSuoDing(bool on) {
        auto& config = session<FightConfig>();
        User* user = config.getSelectUser();
        if (on && !user) return alertLanguage(noPlayer);
        config.lastUserID = on ? user->key.id : 0;
        btn_ht.selected(on);
        UIeffadd::glow(lockGlow, btn_ht, "hetitishi", on, btn_ht.height() / 2);
        if (!on) return void(banner->removeSelf());
        const UsData& whom = user->usData();
        banner->locked = {whom.id, whom.nickname, whom.lvl};
        App::getBottom().addChild(*banner);
    }

    void refreshNearby() {
        auto players = ThingUtil::getThingsByKind(AnKind::USER);
        fujinList.clear();
        for (Thing* thing : players) {
            const UsData& user = static_cast<User*>(thing)->usData();
            if (tabs.index() != 1 || canAttack(thing)) fujinList.push_back({user.id, user.nickname, user.lvl});
        }
        bool isAny = !players.empty();
        btn_xun.gray(!isAny);
        UIeffadd::glow(nearbyGlow, btn_xun, "effect_fujin", isAny, btn_xun.height() / 2);
        if (!isAny) showIf(false, kxzfujinwanjia, fujin);
        else if (!std::exchange(wasHinted, true)) hint(kxzfujinwanjia);
        if (fujin.visible()) list_shenqing.array<FujinWanjiaListView>(fujinList);
    }
    void toggleNearby() {
        if (fujin.visible()) return fujin.visible(false);
        tabs.setindex(0);
        refreshNearby();
        if (fujinList.empty()) return Alert("附近没有玩家");
        showIf(true, fujin);
        showIf(false, kxzfujinwanjia);
        refreshNearby();
    }
    void choose(int32_t index) {
        if (index < 0 || index >= static_cast<int32_t>(fujinList.size())) return;
        session<FightConfig>().selectID(fujinList[static_cast<size_t>(index)].id);
        fujin.visible(false);
    }

    void setSkillVisible(bool on) {
        if (on) visible(true);
        Tween::to(*this, .1, {.alpha = on ? 1. : 0.}, then([this, on = int64_t{on}] { visible(on); }));
    }
};

const Registered<MSkill3D, MSkillItem3D> mSkill3D;
const Offer<&MSkill3D::setSelect, &MSkill3D::setitemkey, &MSkill3D::setSuoDing, &MSkill3D::fujinList,
            &MSkillItem3D::getSkillid>
    skillBar;
const OfferMember placeOfTheirs[] = {
    {"changeSkillvo", [](MSkillItem3D& place,
                         std::shared_ptr<const DragVO> content) { MSkill3D::fill(place, content ? content->cid : 0); }},
    {"showLock", [](MSkillItem3D& place) { place.showLock(true); }},
    {"removeLock", [](MSkillItem3D& place) { place.showLock(false); }},
};
const OfferAs skillBarToo[] = {
    {"MSkill3D.zhenbao", Told{[] { return session<MSkill3D>().view_heji.getChildAt(0); }}},
    {"MSkill3D.setSkillVisible", [](bool on) { SendEvent(Events::mobileskill_visible, on); }},
    {"MSkill3D.clearSuoding", [] { session<MSkill3D>().setSuoDing(false); }},
    {"GlobalVar.suoDing", Told{[] { return session<FightConfig>().lastUserID != 0; }}},
    {"GlobalVar.isTiSheng", &MSkill3D::isTiSheng},  // whether he was told of the ways to grow
    {"GlobalVar.isTiSheng=", [](bool told) { session<MSkill3D>().isTiSheng = told; }},
    {"MSkill3D.getBtnPoint",
     [](int32_t index) {
         return index >= 0 && index < SkillStore::perClass ? std::optional(getBtnPoint(index)) : std::nullopt;
     }},
};

// Who misses a skill by a little doesn't walk there. Whatever lies between the buttons, or between them and the edges
// of the screen, is right of one and below it.
const TouchGuard betweenSkills([](const UIPoint& place) {
    constexpr double little = 20;
    auto& bar = session<MSkill3D>();
    return bar.visible() && any(bar.outermost, [&](const UIBase3D* button) {
               UIPoint corner = StageObj::toUI(button->devicePlace(0, 0));
               return button->visible() && place.x > corner.x - little && place.y > corner.y - little;
           });
});

}  // namespace

UIPoint getBtnPoint(int index) {
    auto& bar = session<MSkill3D>();
    const MSkillItem3D& place = *bar.disArr.at(static_cast<size_t>(index));
    return {bar.x() + place.x(), bar.y() + place.y()};
}

bool isNearbyShown() {
    const auto* bar = session().find<MSkill3D>();
    return bar && bar->fujin.visible();
}
void hideNearby() { session<MSkill3D>().fujin.visible(false); }
