#include "animations/AnConst.h"
#include "base/random.h"
#include "duibaiUI.h"
#include "engine/sprites/Image3D.h"
#include "features/dungeons/events.h"
#include "gamedata/Definitions.h"
#include "gamedata/MoreUtil.h"
#include "gamedata/Scenes.h"
#include "gamedata/UrlManager.h"
#include "gamedata/UserData.h"
#include "screens/panels/events.h"
#include "screens/panels/UIopenManager.h"
#include "screens/TaskDataManager.h"
#include "screens/widgets/Countdown.h"
#include "script/Offer.h"
#include "velm/StageObj.h"
#include "velm/Tween.h"
#include "velm/UIMouseMgr.h"
#include "world/entities/ClinetAnimal.h"
#include "world/entities/ThingUtil.h"
#include "world/map/events.h"
#include "world/map/MapSprite.h"
#include "world/map/MapUtil.h"
#include "world/player/Player.h"
#include "world/player/PlayerRoute.h"

namespace {

using Task = TaskTrackItemVO;

// The main task asks the player to choose his first companion among the heroes of the story.
bool isChoosing() {
    const Task* task = session<TaskDataManager>().getTruckTask();
    return MapUtil::here() == HeroMapId && task && task->tState < Task::DELIVER && task->isSuperTask("yingxiong");
}

// Only the player's client knows of him. He looks at the player as long as he may be chosen.
class StoryHero : public Animal {
public:
    using Animal::Animal;

protected:
    void subFrameScript() override {
        bool isAsked = isChoosing();
        if (offers_ != isAsked) {
            offers_ = isAsked;
            setAction(isAsked ? AnConst::ATTACK : AnConst::STAND);
        }
        if (!isAsked) return;
        int direction = MapUtil::getDirection(pathPosition, avatar().pathPosition);
        if (direction && direction != Dir()) Dir(direction);
    }

private:
    bool offers_ = false;  // and shows what he is able to
};

// They stand where the row of "fb_duibai" says, as long as the main task is about them. False when it is done.
bool gatherHeroes(const Value& talk) {
    constexpr int64_t firstId = 9000;            // those of the server are larger
    session<ClientPets>().removeClientAnimal();  // he chooses others
    auto& things = session<ThingSprite>();
    const Task* task = session<TaskDataManager>().getTruckTask();
    if (!task) return true;
    if (task->tState == Task::DELIVER) return false;
    const Value& heroes = talk["client_monster"][myself().gender - 1];
    for (int i = 0; i < static_cast<int>(heroes.size()); ++i) {
        if (things.getThing({AnKind::T_THING, firstId + i})) continue;
        auto data = std::make_shared<AnData>();
        data->dir = static_cast<int8_t>(1 + chance() * 8);
        data->kind = AnKind::C_MONSTER;
        data->id = firstId + i;
        data->cid = heroes[i].i();
        data->faction = i + 1;
        const Value& cell = talk["monster_pos"][i];
        data->px = static_cast<int16_t>(cell[0].i());
        data->py = static_cast<int16_t>(cell[1].i());
        MoreUtil::robot(*data, false);
        data->hp = data->maxhp = 100;
        things.addThing(make<StoryHero>(data));
    }
    return true;
}

constexpr double bar = 130, slides = .8;
constexpr int toRead = 3000, firstLineAfter = 600;

// People talk when the player enters their scene for the main line. Nobody acts until they are through, and a dungeon
// stands still; elsewhere the player may leave them to it.
class TaskdescView : public duibaiUI {
public:
    TaskdescView() {
        popupCenter(false);
        face_.offsetX = face_.offsetY = 0;
        click(pan.but_fuben, [this] { close(); });
        left_.overHandler(then([this] { close(); }));
        addEvent(Events::setmaxmapscid, [this](int32_t) {  // also after a lost link: then they begin anew
            if (isPopup()) close();
        });
    }

    // A row of the table "fb_duibai".
    void dataSource(const Value& talk) override {
        const Value &lines = talk["dialogue"], &heads = talk["head_id"];
        if (MapUtil::here() == HeroMapId && !gatherHeroes(talk)) return;
        lines_ = lines[0].size() ? lines[isChoosing()] : lines;
        heads_ = heads.size() == 2 ? heads[myself().gender - 1] : heads[0];
        isDungeon_ = MapUtil::here() < firstField;
        line_ = 0;
        if (isDungeon_) SendEvent(Events::s_stopfuben, 0);
        avatar().stopAction = true;
        showIf(!isDungeon_, pan);
        showIf(false, lab_tishi, lab_name, frame, face_);
        lab_duibai.text("");
        popup(0);
        SendEvent(Events::mobiletask_show, false);
        slideIn();
        doOnce(firstLineAfter, &TaskdescView::begin);
    }

    void close(const std::string& type = {}) override {
        bool isOver = isPopup();
        clearTimer(&TaskdescView::begin);
        clearTimer(&TaskdescView::nextLine);
        left_.stop();
        UIMouseMgr::stage.remove(UIEvent::mouseUp, then(&TaskdescView::nextLine));
        duibaiUI::close(type);
        if (isOver) SendEvent(Events::mobiletask_show, !UIopenManager::isOpenModule());
        if (isOver && session<ThingSprite>().player()) goOn();
    }

    void updateLayout() override {
        duibaiUI::updateLayout();
        double width = StageObj::startWidth, height = StageObj::startHeight;
        img_shang.width(width);
        img_xia.width(width);
        img_shang.y(0);
        img_xia.y(height - bar);
        pan.setPosition((width - pan.width()) / 2, (height - pan.height()) / 2);
        frame.setPosition(40, height - frame.height() - 20);
        face_.setPosition(frame.x() + 3, frame.y() + 3);
        lab_name.setPosition(250, height - bar + 12);
        lab_duibai.setPosition(250, height - bar + 42);
        lab_tishi.setPosition(width - 200, height - 40);
    }

private:
    static constexpr int32_t firstField = 30000;

    void slideIn() {
        updateLayout();
        img_shang.y(-bar);
        img_xia.y(StageObj::startHeight);
        pan.alpha(0);
        Tween::to(img_shang, slides, {.y = 0});
        Tween::to(img_xia, slides, {.y = StageObj::startHeight - bar});
        Tween::to(pan, slides, {.alpha = 1});
    }
    void begin() {
        constexpr int patience = 20;  // seconds
        showIf(true, lab_tishi, lab_name, frame, face_);
        if (!isDungeon_) left_.start(patience);
        UIMouseMgr::stage.add(UIEvent::mouseUp, then(&TaskdescView::nextLine));
        nextLine();
    }

    void nextLine() {
        if (line_ >= static_cast<int>(lines_.size())) return close();
        const Value& speaker = heads_[line_];
        lab_name.text(table("robot")[speaker.i()].s("name"));
        lab_duibai.text(lines_[line_++].s());
        face_.loadImage(UrlManager::getDescHeadImg(speaker.s()));
        if (isDungeon_) lookAt(ThingUtil::getMonsterByCid(speaker.i()));
        doOnce(toRead, &TaskdescView::nextLine);
    }
    // At whoever speaks, and at the player as well where both find room between the bars.
    static void lookAt(const Thing* speaker) {
        constexpr double figure = 100, room = 400;  // engine units
        const Thing &own = avatar(), &seen = speaker ? *speaker : own;
        MapPoint place{seen.x(), seen.y()};
        if (speaker && std::abs(own.y() - seen.y()) + figure <= room)
            place = {(own.x() + seen.x()) / 2, (own.y() + seen.y() - figure) / 2};
        session<MapSprite>().mapMove.adjust(place, true);
    }

    void goOn() {
        avatar().stopAction = false;
        if (!isDungeon_) return;
        lookAt(nullptr);
        if (MapUtil::isDuplicate()) fight().startHook();
        else session<PlayerRoute>().resumeIn(1);
        SendEvent(Events::s_stopfuben, 1);
    }

    Image3D& face_ = add<Image3D>(174, 174, 1, -1);
    Value lines_, heads_;
    Countdown left_{pan.lab_timer};
    int line_ = 0;
    bool isDungeon_ = false;
};

const Registered<TaskdescView> taskdescView;
std::vector<Thing*> heroes() { return ThingUtil::getThingsByKind(AnKind::C_MONSTER); }
const OfferAs talksOf[] = {
    {"TaskdescView.alertById",
     [](int32_t scene) {
         if (const Value& talk = table("fb_duibai")[scene]; !talk.isNull()) session<TaskdescView>().dataSource(talk);
     }},
    {"TaskdescView.monsterArr", Told{heroes}},
    {"TaskdescView.animalCreated", Told{[] { return !heroes().empty(); }}},
};

}  // namespace
