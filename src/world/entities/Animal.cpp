#include "world/entities/Animal.h"

#include "animations/AnConst.h"
#include "base/lists.h"
#include "base/number.h"
#include "engine/effects/EffectUtil.h"
#include "gamedata/AnCategory.h"
#include "gamedata/Definitions.h"
#include "gamedata/ItemConst.h"
#include "gamedata/Scenes.h"
#include "gamedata/TaskTrackItemVO.h"
#include "gamedata/UserData.h"
#include "screens/widgets/ClipText.h"
#include "script/Offer.h"
#include "script/PackageRule.h"
#include "script/session.h"
#include "velm/Image.h"
#include "world/entities/AnimalSonudControl.h"
#include "world/entities/events.h"
#include "world/entities/ThingSprite.h"
#include "world/map/MapData.h"
#include "world/map/MapUtil.h"
#include "world/player/FuzhuDatacontrol.h"

namespace {

constexpr int npcRange = 10;                 // distance to the player in cells up to which an NPC is drawn
constexpr double besideName = -65;           // height of the icons beside the name, relative to the titles
constexpr int32_t slowed = 62, frozen = 43;  // debuffs that halve the speed

// Functions of scripts that are called when an animal was dressed and when it has left the view.
const PackageRule dressed("AnimalScript", "AnimalLoadbody"), isGone("AnimalScript", "AnimalRemoved");

}  // namespace

Animal::Animal(std::shared_ptr<AnData> data) : Thing(std::move(data)) {
    if (anData().boss)  // the colour of a boss's name and its danger mark depend on the player's level
        addEvent(Events::playerlvlup, [this] { sprite.upDateName(); });
    double width = anData().select_w ? anData().select_w : 60;
    outline = {-width / 2, -80, width, 90};
    if (double height = anData().select_h) outline = {-width / 2, -height, width, height};
    body->addClip3D(MulitBody::BODY);
    Dir(anData().dir);
}

void Animal::setAction(int action, bool once, Callback over) {
    if (isDied() && action != AnConst::DIE) return;
    bool isMiner = AnKind::isKanggong(data().cid);
    if (isMiner && action == AnConst::STAND) action = AnConst::waKuang;  // miners dig while others stand still
    currAction_ = action;
    int shown = shownAction(action);
    bool isNew = shownAction_ != shown;
    shownAction_ = shown;
    if (isNew || once) body->setAction(shown, once || action == AnConst::DIE, std::move(over));
}

void Animal::CurrDir(int direction) {
    if (AnConst::Nodir(data().cid)) direction = 1;
    if (direction < AnConst::UP || direction > AnConst::LEFT_UP) direction = AnConst::DOWN;
    if (dir_ != direction) {
        dir_ = direction;
        body->setDir(direction);
    }
}

Cell Animal::walkEnding() const {
    return animalMove.walkingPath.empty() ? pathPosition : animalMove.walkingPath.back();
}

void Animal::goPos(Cell cell) {
    anData().attacking = nullptr;
    anData().isfly = false;
    animalMove.dispose();
    setPathPosition(cell);
    setAction(AnConst::STAND);
}

double Animal::walkSpeedRatio() const { return has(states, slowed) || has(states, frozen) ? .5 : 1; }

void Animal::fly(Cell cell, bool isCharge, int direction) {
    if (!session<MapData>().grid().contains(cell) || anData().isfly) return;
    anData().isfly = true;
    clearWalkSteps();
    animalMove.flyto(cell, isCharge, direction);
}

void Animal::flyOver(MapPoint place) {
    anData().isfly = false;
    setPathPosition(MapUtil::getPosition(place));
    setAction(AnConst::STAND);
}

// Shows the character's looks. Some monsters and NPCs wear clothes, a weapon and wings like a player.
void Animal::LoadBody() {
    // Shows the model on this part of the body. An empty name clears the part, if there is one.
    auto show = [&](MulitBody::Slot slot, const char* category, const std::string& model) {
        if (!model.empty() || body->getPart(slot)) body->addClip3D(slot).setSourcedata(category, model, true);
    };
    const std::vector<int32_t>& worn = anData().personCidArr;
    bool isTransformed = !changeId.empty();
    bool looksLikePlayer = !isTransformed && worn.size() >= 3;
    if (looksLikePlayer) {
        int32_t clothes = worn[0], weapon = worn[1], wings = worn[2];
        show(MulitBody::BODY, AnCategory::USER, AnCategory::getjid(clothes));
        show(MulitBody::WUQI, AnCategory::USER, AnCategory::getUserEQ(weapon, data().gender));
        show(MulitBody::CHIB, AnCategory::USER, AnCategory::getjid(wings));
    } else {
        show(MulitBody::BODY, AnCategory::NPC, isTransformed ? changeId : data().look());
        show(MulitBody::WUQI, AnCategory::USER, "");
        show(MulitBody::CHIB, AnCategory::USER, "");
    }
    dressed(this);  // scripts can change the looks
    changeLaodAction();
}

void Animal::changeBody(const std::string& cid) {
    changeId = cid;
    LoadBody();
}

// The action that is shown while the animal does nothing else: running if it is on its way, otherwise standing.
int Animal::restAction() const { return animalMove.isIdle() ? AnConst::STAND : AnConst::RUN; }

// Plays the action that fits the animal's state when its body was loaded. A corpse is only shown if it can be searched.
void Animal::changeLaodAction() {
    if (isGuardian()) return showGate();
    if (!isDied()) setAction(restAction());
    else if (table("robot")[data().cid].i("isdead") || data().kind == AnKind::NPC) setAction(AnConst::DIE);
    else removebody();
}

bool Animal::isGuardian() const {
    return data().kind == AnKind::MONSTER && ItemConst::isType(data().cid, ItemConst::DIAOXIANG) &&
           MapUtil::here() == MAP_TOLVEK_B;
}

void Animal::showGate() {
    constexpr double damagedBelow = .6;  // of the full health
    if (!isGuardian()) return;
    session<ThingSprite>().visTolveKexit(isDied());
    bool isDamaged = static_cast<double>(anData().hp) < damagedBelow * static_cast<double>(anData().maxhp);
    // The statue never attacks. Its animation for ATTACK shows it damaged.
    if (isDied()) setAction(AnConst::DIE);
    else setAction(isDamaged ? AnConst::ATTACK : AnConst::STAND);
}

void Animal::onEnterView() {
    sprite.added();
    LoadBody();
    showMarks();
    if (data().kind == AnKind::MONSTER) AnimalSonudControl::play(data().cid, AnimalSonudControl::LoadBody);
    const std::string& title = anData().npcKind;
    if (MulitBody::isNumber(title)) {
        body->chengeTitle({title});
        body->updateTitlePos(getTitleY());
    }
}

double Animal::getheady() const { return y() - outline.height - (data().kind == AnKind::NPC ? 0 : 5); }
int Animal::getRemoveDis() const { return data().kind == AnKind::NPC ? npcRange : Thing::getRemoveDis(); }

bool Animal::hoverTest(MapPoint finger) const {
    constexpr int32_t untouchableBoss = 11;
    const Value& row = table("robot")[data().cid];
    bool canBeSearched = row.i("isdead");
    bool canBeTapped = isDied() ? canBeSearched : isSeen() && row.i("boss") != untouchableBoss;
    return canBeTapped && Thing::hoverTest(finger);
}

bool Animal::isWanted() const {
    return data().kind != AnKind::MONSTER || AnKind::isBoss(data().cid) ||
           FuzhuDatacontrol::isShown(FuzhuDatacontrol::monsters);
}

void Animal::removed() {
    fade(0, then(&Animal::removebody));
    isGone(this);
}

void Animal::update() {
    subFrameScript();
    if (anData().isfly) animalMove.flyframeScript();
    else animalMove.frameScript();
    attack.frameScript();
}

void Animal::yingxiongheit(int seconds) {
    if (yingxiongheEff_) yingxiongheEff_->removeSelf();
    yingxiongheEff_ = seconds > 0 ? EffectUtil::getEffect("yingxiongheti") : nullptr;
    if (!yingxiongheEff_) return;
    body->addChild(yingxiongheEff_);
    doOnce(seconds * 1000, [this] { yingxiongheit(0); });
}

// The picture that tells how dangerous a boss is: safe, difficult or dangerous, depending on how many levels the boss
// is above the player. Empty for other monsters, and for bosses that aren't above him.
const char* Animal::dangerSkin() const {
    constexpr const char* skins[] = {"", "png.comp.boss_aq", "png.comp.boss_kn", "png.comp.boss_wx"};
    constexpr int32_t lastRankedKind = 10;  // the kind is 0 for ordinary monsters, and higher kinds have no mark
    const AnData& boss = anData();
    bool isRankedBoss = boss.kind == AnKind::MONSTER && boss.boss >= 1 && boss.boss <= lastRankedKind;
    int32_t levelsAbove = boss.lvl - myself().lvl;
    if (isDied() || !isRankedBoss || levelsAbove <= 0) return "";

    // The table lists for each danger how many levels above the player a boss must at least be.
    constexpr int32_t warningRow = 18;
    std::span<const Value> firstLevels = table("fight_sundry")[warningRow]["level"].items();
    size_t danger = 0;
    for (size_t i = 0; i < firstLevels.size(); ++i)
        if (levelsAbove >= firstLevels[i].i()) danger = i;
    return danger < std::size(skins) ? skins[danger] : "";
}

// Shows beside the name of a boss how dangerous it is, and how many points the player needs to fight it. While the main
// screen covers the name, the marks are hidden too.
void Animal::showMarks() {
    body->updateTitlePos(getTitleY());
    showPoints();
    if (danger_) danger_->removeSelf();
    danger_ = nullptr;
    std::string skin = dangerSkin();
    bool isNameHidden = sprite.isCovered();
    if (skin.empty() || isNameHidden) return;
    auto mark = make<Image>(skin);
    mark->setPosition(sprite.getNamewidth() / 2 + 4, besideName);
    body->addMark(mark, .5);
    danger_ = mark;
}

// Shows beside the name of a boss how many points (积分) a player needs to fight it.
void Animal::showPoints() {
    if (points_) points_->removeSelf();
    points_ = nullptr;
    int32_t points = table("robot")[data().cid].i("boss_point");
    bool needsPoints = points && !AnKind::isBoss3(data().cid), isNameHidden = sprite.isCovered();
    if (!needsPoints || isDied() || isNameHidden) return;

    constexpr const char* digits = "png.yongzhezhilu.clip_jz";  // a picture with the eleven characters
    auto mark = make<Image>("png.yongzhezhilu.icon_jz");
    auto& number = mark->add<ClipText>(digits, 1, 11);
    number.setSkin(digits, "0123456789x", 1, 11);
    number.gap(-7);
    number.text("x" + std::to_string(points));
    number.setPosition(13, -3);
    number.scaleX(.8);
    number.scaleY(.8);
    double width = points < 10 ? 42 : 62;  // of the icon with one digit, or with two
    mark->setPosition(-sprite.getNamewidth() / 2 - width, besideName - 4);
    body->addMark(mark);
    points_ = mark;
}

// Shows over an NPC the state of a task, which is a TaskTrackItemVO::State.
void Animal::updateTask(int state) {
    if (lastState_ == state) return;
    lastState_ = state;
    if (npcStateEff_) npcStateEff_->removeSelf();
    npcStateEff_ = nullptr;
    if (state == TaskTrackItemVO::Gone) return;

    constexpr const char *exclamationMark = "tanhao", *questionMark = "wenhao", *greyQuestionMark = "wenhao-hui";
    const char* effect = exclamationMark;
    if (state == TaskTrackItemVO::ACCEPTED) effect = greyQuestionMark;
    if (state == TaskTrackItemVO::DELIVER) effect = questionMark;
    npcStateEff_ = EffectUtil::getEffect(effect);
    if (!npcStateEff_) return;
    npcStateEff_->y(250);
    body->addChild(npcStateEff_);
}

static const Offer<&Animal::goPos, &Animal::moveOver, &Animal::clearWalkSteps, &Animal::walkSpeedRatio,
                   &Animal::flyOver, &Animal::LoadBody, &Animal::yingxiongheit, &Animal::updateTask, &Animal::getTitleY,
                   &Animal::stop>
    animalForScripts;
