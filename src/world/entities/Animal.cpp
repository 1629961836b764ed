#include "world/entities/Animal.h"

#include "animations/AnConst.h"
#include "base/lists.h"
#include "base/number.h"
#include "engine/effects/EffectUtil.h"
#include "gamedata/AnCategory.h"
#include "gamedata/Definitions.h"
#include "gamedata/ItemConst.h"
#include "gamedata/Scenes.h"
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

constexpr int npcRange = 10;
constexpr double besideName = -65;  // from where titles begin
constexpr int32_t slowed = 62, frozen = 43;

const PackageRule dressed("AnimalScript", "AnimalLoadbody"), isGone("AnimalScript", "AnimalRemoved");

}  // namespace

Animal::Animal(std::shared_ptr<AnData> data) : Thing(std::move(data)) {
    if (anData().boss) addEvent(Events::playerlvlup, [this] { sprite.upDateName(); });  // and its marks
    double width = anData().select_w ? anData().select_w : 60, height = anData().select_h;
    outline = {-width / 2, height ? -height : -80, width, height ? height : 90};
    body->addClip3D(MulitBody::BODY);
    Dir(anData().dir);
}

// Miners work where others stand.
void Animal::setAction(int action, bool once, Callback over) {
    if (isDied() && action != AnConst::DIE) return;
    if (action == AnConst::STAND && AnKind::isKanggong(data().cid)) action = AnConst::waKuang;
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
    if (!session<MapData>().grid().contains(cell) || std::exchange(anData().isfly, true)) return;
    clearWalkSteps();
    animalMove.flyto(cell, isCharge, direction);
}

void Animal::flyOver(MapPoint place) {
    anData().isfly = false;
    setPathPosition(MapUtil::getPosition(place));
    setAction(AnConst::STAND);
}

void Animal::LoadBody() {
    auto show = [&](MulitBody::Slot slot, const char* category, const std::string& id) {
        if (!id.empty() || body->getPart(slot)) body->addClip3D(slot).setSourcedata(category, id, true);
    };
    const std::vector<int32_t>& worn = anData().personCidArr;
    bool isDressed = changeId.empty() && worn.size() >= 3;
    if (isDressed) show(MulitBody::BODY, AnCategory::USER, AnCategory::getjid(worn[0]));
    else show(MulitBody::BODY, AnCategory::NPC, changeId.empty() ? data().look() : changeId);
    show(MulitBody::WUQI, AnCategory::USER, isDressed ? AnCategory::getUserEQ(worn[1], data().gender) : "");
    show(MulitBody::CHIB, AnCategory::USER, isDressed ? AnCategory::getjid(worn[2]) : "");
    dressed(this);
    changeLaodAction();
}

void Animal::changeBody(const std::string& cid) {
    changeId = cid;
    LoadBody();
}

// He may come into view on his way.
int Animal::restAction() const { return animalMove.isIdle() ? AnConst::STAND : AnConst::RUN; }

// Only corpses that hold something stay.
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
    constexpr double shaken = .6;  // of his life
    if (!isGuardian()) return;
    session<ThingSprite>().visTolveKexit(isDied());
    bool isShaken = static_cast<double>(anData().hp) < shaken * static_cast<double>(anData().maxhp);
    setAction(isDied() ? AnConst::DIE : isShaken ? AnConst::ATTACK : AnConst::STAND);
}

void Animal::onEnterView() {
    sprite.added();
    LoadBody();
    showMarks();
    if (data().kind == AnKind::MONSTER) AnimalSonudControl::play(data().cid, AnimalSonudControl::LoadBody);
    if (const std::string& title = anData().npcKind;
        !title.empty() && std::to_string(toInt(toNumber(title))) == title) {
        body->chengeTitle({title});
        body->updateTitlePos(getTitleY());
    }
}

double Animal::getheady() const { return y() - outline.height - (data().kind == AnKind::NPC ? 0 : 5); }
int Animal::getRemoveDis() const { return data().kind == AnKind::NPC ? npcRange : Thing::getRemoveDis(); }

bool Animal::hoverTest(MapPoint finger) const {
    const Value& row = table("robot")[data().cid];
    if (isDied() ? !row.i("isdead") : row.i("boss") == 11 || !isSeen()) return false;
    return Thing::hoverTest(finger);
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

// The further it is above the player, the more its mark warns.
const char* Animal::danger() const {
    constexpr const char* skins[] = {"", "png.comp.boss_aq", "png.comp.boss_kn", "png.comp.boss_wx"};
    const AnData& boss = anData();
    if (isDied() || boss.kind != AnKind::MONSTER || boss.boss < 1 || boss.boss > 10) return "";
    int32_t above = boss.lvl - myself().lvl;
    size_t danger = 0, place = 0;
    for (const Value& level : table("fight_sundry")[18]["level"].items()) {
        if (above > 0 && above >= level.i()) danger = place;
        ++place;
    }
    return danger < std::size(skins) ? skins[danger] : "";
}

void Animal::showMarks() {
    body->updateTitlePos(getTitleY());
    if (danger_) danger_->removeSelf();
    danger_ = nullptr;
    showPoints();
    std::string skin = danger();
    if (skin.empty() || sprite.isCovered()) return;
    auto mark = make<Image>(skin);
    mark->setPosition(sprite.getNamewidth() / 2 + 4, besideName);
    body->addMark(mark, .5);
    danger_ = mark;
}

// Only who has won so many points on others may fight it.
void Animal::showPoints() {
    if (points_) points_->removeSelf();
    points_ = nullptr;
    const Value& row = table("robot")[data().cid];
    if (isDied() || sprite.isCovered() || !row.i("boss_point") || AnKind::isBoss3(data().cid)) return;
    auto mark = make<Image>("png.yongzhezhilu.icon_jz");
    auto& number = mark->add<ClipText>("png.yongzhezhilu.clip_jz", 1, 11);
    number.setSkin("png.yongzhezhilu.clip_jz", "0123456789x", 1, 11);
    number.gap(-7);
    number.text("x" + row.s("boss_point"));
    number.setPosition(13, -3);
    number.scaleX(.8);
    number.scaleY(.8);
    double aside = row.i("boss_point") < 10 ? 42 : 62;
    mark->setPosition(-sprite.getNamewidth() / 2 - aside, besideName - 4);
    body->addMark(mark);
    points_ = mark;
}

void Animal::updateTask(int state) {
    if (lastState_ == state) return;
    lastState_ = state;
    if (npcStateEff_) npcStateEff_->removeSelf();
    npcStateEff_ = state == -1 ? nullptr
                               : EffectUtil::getEffect(state == 3   ? "wenhao-hui"
                                                       : state == 4 ? "wenhao"
                                                                    : "tanhao");
    if (!npcStateEff_) return;
    npcStateEff_->y(250);
    body->addChild(npcStateEff_);
}

static const Offer<&Animal::goPos, &Animal::moveOver, &Animal::clearWalkSteps, &Animal::walkSpeedRatio,
                   &Animal::flyOver, &Animal::LoadBody, &Animal::yingxiongheit, &Animal::updateTask, &Animal::getTitleY,
                   &Animal::stop>
    animalForScripts;
