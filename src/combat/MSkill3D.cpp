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

const Screen<UIBase3D> combinedSkillButton("MobileZhenBao3DView");
const Screen<Dialog> growthWindow("KeTiShengZhanLi");
const Screen<UIBase3D> stateList("UserStateInfo");

constexpr int32_t selectPlayerFirst = 215366;  // text

// A player in the list of players nearby.
struct Nearby {
    int64_t id = 0;
    std::string nickname;
    int32_t lvl = 0;
    std::string name() const { return MapUtil::getKfName(id, nickname); }
};

// A row of the list of players nearby.
struct FujinWanjiaListView : fujinwanjia_listUI {
    void dataSource(const Nearby& user) {
        nameLabel.text(user.name());
        levelLabel.text(std::to_string(user.lvl) + "级");
    }
    // Scripts fill the row with a record of their own.
    void dataSource(const Value& record) override {
        fujinwanjia_listUI::dataSource(record);
        if (record.isNull()) return;
        dataSource(Nearby{static_cast<int64_t>(record.d("id")), record.s("nickname"), record.i("lvl")});
    }
};

// The banner that names the player whom the selection is locked to.
struct SuoDingAlertS : suodingUI {
    Nearby locked;

    SuoDingAlertS() {
        mouseEnabled = false;  // taps go to the prompts below the banner
        click(closeButton, [] { SendEvent(Events::clearSuoding); });
        standInColumn(*this, Rank::Work, Anchor::Far, 220 - height());
        follow(*this, [this] { return locked.name(); }).tell([this](const std::string& name) { nameLabel.text(name); });
    }
};

// The skill bar in the lower right corner of the main screen: the large attack button, four skills around it, and the
// buttons for picking up, locking the target and the players nearby. A swipe over the attack button selects the next
// target: down a monster, up a player.
struct MSkill3D : mobileSkillUI {
    std::vector<MSkillItem3D*> skillPlaces;
    // The buttons at the upper left edge of the bar. A tap right of them and below them is never meant for the ground.
    std::vector<const UIBase3D*> edgeButtons{&growthButton, &nearbyButton, &lockButton, &pickUpButton};
    TabPane& tabs = nearbyBox.add<TabPane>(then(&MSkill3D::refreshNearby), false);
    std::shared_ptr<SuoDingAlertS> banner = makeObject<SuoDingAlertS>();
    std::vector<Nearby> fujinList;  // the players nearby that the list shows
    DevicePoint pressedAt;
    int finger = -1;  // the finger on the attack button, -1 for none
    bool wasNearbyHinted = false;
    bool isTiSheng = false;  // the hint at the growth button was shown
    bool wasGrowthOpen = false;
    std::shared_ptr<GameClip2D> nearbyGlow, lockGlow, growthGlow;

    // Puts the bar into the lower right corner, and connects its buttons.
    MSkill3D() {
        right(0);
        bottom(0);
        showIf(false, pressedClip, monsterImage, playerImage, nearbyBox, nearbyHint);
        addSkillPlaces();
        auto combinedSkill = combinedSkillButton.fresh();
        combinedSkillBox.addChild(combinedSkill);
        edgeButtons.push_back(combinedSkill.get());
        listen(attackButton, UIEvent::mouseDown, &MSkill3D::pressAttack);
        UIMouseMgr::stage.add(UIEvent::mouseMove, then(&MSkill3D::moveAttack));
        UIMouseMgr::stage.add(UIEvent::mouseUp, then(&MSkill3D::releaseAttack));
        click(pickUpButton, [] { session<HookDataControl>().startPick(); });
        click(lockButton, [this] { setSuoDing(!session<FightConfig>().lastUserID); });
        click(nearbyButton, &MSkill3D::toggleNearby);
        click(attackKeyImage, [] { session<FightControl>().attack(); });
        addKeys();
        prepareNearbyList();
        prepareGrowthButton();

        // The bar changes with the player's class, and when he puts other skills on it.
        follow(*this, [] {
            return std::pair(std::clamp(myself().faction, 1, 3), session<SkillStore>().getHotKey());
        }).tell([this](const std::pair<int32_t, std::vector<int32_t>>& bar) { showBar(bar.first, bar.second); });
        addEvent(Events::add_hotkey, &MSkill3D::setitemkey);                // downloaded scripts send it, too
        addEvent(Events::clearMobileSelectskill, &MSkill3D::setSelect);     // another skill waits for a place
        addEvent(Events::mobileskill_visible, &MSkill3D::setSkillVisible);  // the bar is to be shown or hidden
        addEvent(Events::clearSuoding, [this] { setSuoDing(false); });      // the target is no longer locked
        doLoop(1000, &MSkill3D::refreshNearby);
    }

    // Puts the four skills where the layout has buttons for them. The keys 1 to 4 use them.
    void addSkillPlaces() {
        for (Button* placeholder : {&firstPlaceButton, &secondPlaceButton, &thirdPlaceButton, &fourthPlaceButton}) {
            auto place = makeObject<MSkillItem3D>();
            addChild(place);
            skillPlaces.push_back(place.get());
            edgeButtons.push_back(place.get());
            placeholder->visible(false);
            place->setPosition(placeholder->x(), placeholder->y());
            std::string number = std::to_string(skillPlaces.size());
            session<KeyboardControl>().addUiClickEvent(place->item, Key{number[0]}, number);
        }
    }
    void addKeys() {
        auto& keys = session<KeyboardControl>();
        keys.addUiClickEvent(attackKeyImage, Key::Space, "空格");
        keys.addUiClickEvent(nearbyButton, Key::Tab, "TAB");
        keys.addUiClickEvent(lockButton, Key{'Q'}, "Q");
        keys.addUiClickEvent(pickUpButton, Key{'F'}, "F");
    }
    void prepareNearbyList() {
        keepClearOf(nearbyBox, Rank::List);
        addEvent(Events::MObileHideRightUp, [this](bool areActivitiesOpen) {
            if (areActivitiesOpen) nearbyBox.visible(false);
        });
        tabs.addBtnArr({&allTabButton, &enemiesTabButton});
        tabs.setindex(0);
        nearbyList.selectHandler(then(&MSkill3D::choose));
        nearbyList.clickRest = true;
    }
    // The growth button opens and closes the list of ways to become stronger. A press anywhere closes this list, also a
    // press on the button itself. So `wasGrowthOpen` keeps whether the list was open before the press: then the tap
    // that follows must not open it again.
    void prepareGrowthButton() {
        listen(growthButton, UIEvent::mouseDown,
               [this](const UIMouseEvent&) { wasGrowthOpen = growthWindow.shared().isPopup(); });
        click(growthButton, [this] {
            showIf(false, growthHint);
            if (!wasGrowthOpen) growthWindow.shared().show();
        });
        addEvent(Events::showpktishi, [this] { hideHints(); });  // an arrow appears in their place
        addEvent(Events::upzhukong_singered, &MSkill3D::addItems);
        follow(*this, [] { return stateList.made() && stateList.made()->parent(); }).tell([this](bool isOpen) {
            if (isOpen) hideHints();  // the list of states covers them
        });
        follow(*this, [this] { return hasWays(); }).tell([this](bool on) { showWays(on); });
    }

    void showBar(int32_t faction, const std::vector<int32_t>& skills) {
        attackButton.skin("png.mobile.attack" + std::to_string(faction));
        for (int32_t place = 1; place <= SkillStore::perClass; ++place)
            setitemkey(place, skills[static_cast<size_t>(place - 1)]);
        // A skill that waits for a place on the ground is cancelled when its button is gone, because the player
        // couldn't cancel it any more.
        auto& fight = session<FightControl>();
        if (has(skills, fight.pointSkillid())) setSelect(fight.pointSkillid());
        else fight.clearSkillpoint();
    }
    // `place` counts from 1. Other places belong to items and aren't shown here.
    void setitemkey(int32_t place, int32_t cid) {
        if (place >= 1 && place <= SkillStore::perClass) fill(*skillPlaces[static_cast<size_t>(place - 1)], cid);
    }
    // Shows a skill or an item in a place of the bar. The skills of heroes and treasures can't be put there.
    static void fill(MSkillItem3D& place, int32_t cid) {
        constexpr int32_t idsPerGroup = 10000000, lastGroupOfClasses = 43;
        if (cid / idsPerGroup > lastGroupOfClasses) return;
        bool isSkill = ItemConst::isType(cid, ItemConst::SKILL);
        std::shared_ptr<DragVO> content;
        if (isSkill) content = session<SkillStore>().getSkillvo(cid);
        else if (cid) content = MoreUtil::getVobycid(cid);
        place.changeSkillvo(std::move(content));
    }
    // Marks the skill that waits for a place on the ground, 0 for none.
    void setSelect(int32_t skill) {
        for (MSkillItem3D* place : skillPlaces) place->showLock(skill && place->getSkillid() == skill);
    }

    // A feature tells that it offers a way to become stronger, or that it doesn't any more.
    void addItems(int32_t way, bool on) {
        auto& ways = session<GameStatic>().Listrr;
        if (has(ways, way) == on) return;
        if (on) ways.push_back(way);
        else std::erase(ways, way);
    }
    // True if the growth button is shown.
    bool hasWays() const {
        constexpr int32_t duels[] = {Map_SangShi, MAP_PELMAR_WAR};
        return !session<GameStatic>().Listrr.empty() && !has(duels, MapUtil::here()) && !nearbyBox.visible();
    }
    void showWays(bool isAny) {
        showIf(isAny, growthButton);
        if (isAny && !isTiSheng) {  // the hint is shown once
            isTiSheng = true;
            hint(growthHint);
        }
        if (!isAny) showIf(false, growthHint);
        UIeffadd::glow(growthGlow, growthButton, "guajizhong", isAny);
    }

    // Shows a hint long enough to be read. Then it disappears, because it covers the scene.
    void hint(UIBase3D& bubble) {
        constexpr int timeToRead = 6000;
        bubble.visible(true);
        doOnce(timeToRead, &MSkill3D::hideHints);
    }
    void hideHints() { showIf(false, growthHint, nearbyHint); }

    void pressAttack(const UIMouseEvent& event) {
        finger = event.touchPointID;
        pressedAt = event.place;
        pressedClip.visible(true);
        pressedClip.alpha(1);
        Tween::to(pressedClip, .25, {.alpha = 0}, then([this] { pressedClip.visible(false); }));
    }
    bool isSwipe(DevicePoint place) const {
        constexpr double shortestSwipe = 40;  // pixels
        UIPoint from = StageObj::toUI(pressedAt), to = StageObj::toUI(place);
        return std::hypot(to.x - from.x, to.y - from.y) > shortestSwipe;
    }
    // A swipe that ends over a skill must not use that skill.
    void moveAttack(const UIMouseEvent& event) {
        if (event.touchPointID == finger && isSwipe(event.place)) UIMouseMgr::cancelClick(finger);
    }
    // A tap attacks. A swipe down selects the next monster, a swipe up the next player, and the word for it appears.
    void releaseAttack(const UIMouseEvent& event) {
        constexpr double shortestWay = 5;  // pixels; a swipe to the side selects nobody
        if (event.touchPointID != finger) return;
        finger = -1;
        if (!isSwipe(event.place)) return session<FightControl>().attack();
        double wayDown = StageObj::toUI(event.place).y - StageObj::toUI(pressedAt).y;
        if (std::abs(wayDown) <= shortestWay) return;
        bool selectsPlayer = wayDown < 0;
        session<FightConfig>().autoSelectThing(selectsPlayer);
        Image& word = selectsPlayer ? playerImage : monsterImage;
        word.alpha(1);
        word.visible(true);
        Tween::to(word, 1, {.alpha = 0}, word.then([word = &word] { word->visible(false); }));
    }

    // Locks the selection to the selected player, or releases it. While it is locked, other players can't be selected.
    void setSuoDing(bool on) {
        auto& config = session<FightConfig>();
        User* user = config.getSelectUser();
        if (on && !user) return alertLanguage(selectPlayerFirst);
        config.lastUserID = on ? user->key.id : 0;
        lockButton.selected(on);
        UIeffadd::glow(lockGlow, lockButton, "hetitishi", on, lockButton.height() / 2);
        if (!on) return void(banner->removeSelf());
        const UsData& record = user->usData();
        banner->locked = {record.id, record.nickname, record.lvl};
        App::getBottom().addChild(*banner);
    }

    // Called each second: updates the button for the players nearby, and their list if it is open.
    void refreshNearby() {
        constexpr int enemiesTab = 1;
        auto players = ThingUtil::getThingsByKind(AnKind::USER);
        bool listsAll = tabs.index() != enemiesTab;
        fujinList.clear();
        for (Thing* thing : players) {
            const UsData& user = static_cast<User*>(thing)->usData();
            if (listsAll || canAttack(thing)) fujinList.push_back({user.id, user.nickname, user.lvl});
        }
        bool isAny = !players.empty();
        nearbyButton.gray(!isAny);
        UIeffadd::glow(nearbyGlow, nearbyButton, "effect_fujin", isAny, nearbyButton.height() / 2);
        if (!isAny) {
            showIf(false, nearbyHint, nearbyBox);
        } else if (!wasNearbyHinted) {
            wasNearbyHinted = true;
            hint(nearbyHint);
        }
        if (nearbyBox.visible()) nearbyList.array<FujinWanjiaListView>(fujinList);
    }
    void toggleNearby() {
        if (nearbyBox.visible()) return nearbyBox.visible(false);
        tabs.setindex(0);
        refreshNearby();
        if (fujinList.empty()) return Alert("附近没有玩家");
        showIf(true, nearbyBox);
        showIf(false, nearbyHint);
        refreshNearby();
    }
    void choose(int32_t index) {
        if (index < 0 || index >= static_cast<int32_t>(fujinList.size())) return;
        session<FightConfig>().selectID(fujinList[static_cast<size_t>(index)].id);
        nearbyBox.visible(false);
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
const OfferMember placeCalls[] = {
    {"changeSkillvo", [](MSkillItem3D& place,
                         std::shared_ptr<const DragVO> content) { MSkill3D::fill(place, content ? content->cid : 0); }},
    {"showLock", [](MSkillItem3D& place) { place.showLock(true); }},
    {"removeLock", [](MSkillItem3D& place) { place.showLock(false); }},
};
const OfferAs barCalls[] = {
    {"MSkill3D.zhenbao", Told{[] { return session<MSkill3D>().combinedSkillBox.getChildAt(0); }}},
    {"MSkill3D.setSkillVisible", [](bool on) { SendEvent(Events::mobileskill_visible, on); }},
    {"MSkill3D.clearSuoding", [] { session<MSkill3D>().setSuoDing(false); }},
    {"GlobalVar.suoDing", Told{[] { return session<FightConfig>().lastUserID != 0; }}},
    {"GlobalVar.isTiSheng", &MSkill3D::isTiSheng},
    {"GlobalVar.isTiSheng=", [](bool wasHinted) { session<MSkill3D>().isTiSheng = wasHinted; }},
    {"MSkill3D.getBtnPoint",
     [](int32_t index) {
         return index >= 0 && index < SkillStore::perClass ? std::optional(getBtnPoint(index)) : std::nullopt;
     }},
};

// Taps on the ground between the buttons of the bar are ignored, because the player has only missed a skill. That holds
// for all places right of a button at the edge and below it, up to the corner of the screen.
const TouchGuard betweenSkills([](const UIPoint& place) {
    constexpr double tolerance = 20;  // pixels
    auto& bar = session<MSkill3D>();
    auto covers = [&](const UIBase3D* button) {
        UIPoint corner = StageObj::toUI(button->devicePlace(0, 0));
        return button->visible() && place.x > corner.x - tolerance && place.y > corner.y - tolerance;
    };
    return bar.visible() && any(bar.edgeButtons, covers);
});

}  // namespace

UIPoint getBtnPoint(int index) {
    auto& bar = session<MSkill3D>();
    const MSkillItem3D& place = *bar.skillPlaces.at(static_cast<size_t>(index));
    return {bar.x() + place.x(), bar.y() + place.y()};
}

bool isNearbyShown() {
    const auto* bar = session().find<MSkill3D>();
    return bar && bar->nearbyBox.visible();
}
void hideNearby() { session<MSkill3D>().nearbyBox.visible(false); }
