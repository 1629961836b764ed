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

// Whether the main task asks the player now to choose his first companion among the heroes of the story.
bool isChoosing() {
    const Task* task = session<TaskDataManager>().getTruckTask();
    return MapUtil::here() == HeroMapId && task && task->tState < Task::DELIVER && task->isSuperTask("yingxiong");
}

// A hero of the story whom the player can choose. He exists only on this client. As long as he can be chosen, he looks
// at the player and shows his attack.
class StoryHero : public Animal {
public:
    using Animal::Animal;

protected:
    void subFrameScript() override {
        bool canBeChosen = isChoosing();
        if (canBeChosen_ != canBeChosen) {
            canBeChosen_ = canBeChosen;
            setAction(canBeChosen ? AnConst::ATTACK : AnConst::STAND);
        }
        if (!canBeChosen) return;
        int direction = MapUtil::getDirection(pathPosition, avatar().pathPosition);
        if (direction && direction != Dir()) Dir(direction);
    }

private:
    bool canBeChosen_ = false;
};

// Makes the data of a hero from `talk`, a row of the table "fb_duibai". `index` is the number of the hero in this row.
// Men and women can choose among different heroes.
std::shared_ptr<AnData> heroData(const Value& talk, int index, int64_t id) {
    const Value& hero = talk["client_monster"][myself().gender - 1][index];
    const Value& cell = talk["monster_pos"][index];
    auto data = std::make_shared<AnData>();
    data->dir = static_cast<int8_t>(1 + chance() * 8);  // a random direction, from 1 to 8
    data->kind = AnKind::C_MONSTER;
    data->id = id;
    data->cid = hero.i();
    data->faction = index + 1;
    data->px = static_cast<int16_t>(cell[0].i());
    data->py = static_cast<int16_t>(cell[1].i());
    MoreUtil::robot(*data, false);  // fills in the other fields from the hero's row
    data->hp = data->maxhp = 100;
    return data;
}

// Adds the heroes, among whom the player chooses his first companion, to the scene. Returns false when he has chosen:
// then the main task is done, and the conversation isn't shown any more.
bool gatherHeroes(const Value& talk) {
    constexpr int64_t firstId = 9000;            // the ids of the server's creatures are larger
    session<ClientPets>().removeClientAnimal();  // the companions of earlier tasks leave
    auto& things = session<ThingSprite>();
    const Task* task = session<TaskDataManager>().getTruckTask();
    if (!task) return true;  // the conversation takes place without heroes
    if (task->tState == Task::DELIVER) return false;
    int heroes = static_cast<int>(talk["client_monster"][myself().gender - 1].size());
    for (int i = 0; i < heroes; ++i) {
        bool isThere = things.getThing({AnKind::T_THING, firstId + i}) != nullptr;
        if (!isThere) things.addThing(make<StoryHero>(heroData(talk, i, firstId + i)));
    }
    return true;
}

constexpr double barHeight = 130, slideSeconds = .8;
constexpr int timePerLine = 3000, timeToFirstLine = 600;  // in milliseconds

// A conversation of the story, between two black bars, when the player enters a scene for his main task. A dungeon is
// paused meanwhile. In other scenes the player can skip the conversation.
class TaskdescView : public duibaiUI {
public:
    TaskdescView() {
        popupCenter(false);
        face_.offsetX = face_.offsetY = 0;
        click(waitingPanel.enterButton, [this] { close(); });
        timeLeft_.overHandler(then([this] { close(); }));
        // The conversation ends with the scene. After a lost connection it begins anew.
        addEvent(Events::setmaxmapscid, [this](int32_t) {
            if (isPopup()) close();
        });
    }

    // Begins the conversation in `talk`, a row of the table "fb_duibai".
    void dataSource(const Value& talk) override {
        if (MapUtil::here() == HeroMapId && !gatherHeroes(talk)) return;
        isDungeon_ = MapUtil::here() < firstField;
        chooseLines(talk);
        if (isDungeon_) SendEvent(Events::s_stopfuben, 0);  // pauses the dungeon
        avatar().stopAction = true;
        showIf(!isDungeon_, waitingPanel);
        showIf(false, continueHint, speakerLabel, portraitFrame, face_);
        speechLabel.text("");
        popup(0);
        SendEvent(Events::mobiletask_show, false);  // hides the main screen
        slideIn();
        doOnce(timeToFirstLine, &TaskdescView::begin);
    }

    void close(const std::string& type = {}) override {
        bool wasOpen = isPopup();
        clearTimer(&TaskdescView::begin);
        clearTimer(&TaskdescView::nextLine);
        timeLeft_.stop();
        UIMouseMgr::stage.remove(UIEvent::mouseUp, then(&TaskdescView::nextLine));
        duibaiUI::close(type);
        if (!wasOpen) return;
        SendEvent(Events::mobiletask_show, !UIopenManager::isOpenModule());
        if (session<ThingSprite>().player()) goOn();
    }

    // Puts the bars to the upper and lower edge of the screen, and the speaker with his text into the lower one.
    void updateLayout() override {
        duibaiUI::updateLayout();
        double width = StageObj::startWidth, height = StageObj::startHeight;
        upperBar.width(width);
        lowerBar.width(width);
        upperBar.y(0);
        lowerBar.y(height - barHeight);
        waitingPanel.setPosition((width - waitingPanel.width()) / 2, (height - waitingPanel.height()) / 2);
        portraitFrame.setPosition(40, height - portraitFrame.height() - 20);
        face_.setPosition(portraitFrame.x() + 3, portraitFrame.y() + 3);
        speakerLabel.setPosition(250, height - barHeight + 12);
        speechLabel.setPosition(250, height - barHeight + 42);
        continueHint.setPosition(width - 200, height - 40);
    }

private:
    static constexpr int32_t firstField = 30000;  // scenes with smaller ids are dungeons

    // Some rows have two versions of the lines: the second one is for a player who has to choose his companion. They
    // can also have two lists of speakers, for men and for women.
    void chooseLines(const Value& talk) {
        const Value &lines = talk["dialogue"], &heads = talk["head_id"];
        bool hasVersions = lines[0].size() > 0, hasGenders = heads.size() == 2;
        lines_ = hasVersions ? lines[isChoosing()] : lines;
        heads_ = hasGenders ? heads[myself().gender - 1] : heads[0];
        line_ = 0;
    }

    void slideIn() {
        updateLayout();
        upperBar.y(-barHeight);
        lowerBar.y(StageObj::startHeight);
        waitingPanel.alpha(0);
        Tween::to(upperBar, slideSeconds, {.y = 0});
        Tween::to(lowerBar, slideSeconds, {.y = StageObj::startHeight - barHeight});
        Tween::to(waitingPanel, slideSeconds, {.alpha = 1});
    }
    void begin() {
        constexpr int secondsToSkip = 20;
        showIf(true, continueHint, speakerLabel, portraitFrame, face_);
        if (!isDungeon_) timeLeft_.start(secondsToSkip);
        UIMouseMgr::stage.add(UIEvent::mouseUp, then(&TaskdescView::nextLine));
        nextLine();
    }

    // Shows the next line after a tap or some seconds. Behind the last line the conversation ends.
    void nextLine() {
        if (line_ >= static_cast<int>(lines_.size())) return close();
        const Value& speaker = heads_[line_];
        speakerLabel.text(table("robot")[speaker.i()].s("name"));
        speechLabel.text(lines_[line_].s());
        ++line_;
        face_.loadImage(UrlManager::getDescHeadImg(speaker.s()));
        if (isDungeon_) lookAt(ThingUtil::getMonsterByCid(speaker.i()));
        doOnce(timePerLine, &TaskdescView::nextLine);
    }
    // Moves the view to the speaker, or to the player if `speaker` is null. If the speaker and the player fit between
    // the black bars, the view shows both of them.
    static void lookAt(const Thing* speaker) {
        constexpr double figureHeight = 100, spaceBetweenBars = 400;  // in units of the engine
        const Thing &player = avatar(), &target = speaker ? *speaker : player;
        MapPoint centre{target.x(), target.y()};
        bool fitsBoth = std::abs(player.y() - target.y()) + figureHeight <= spaceBetweenBars;
        if (speaker && fitsBoth) centre = {(player.x() + target.x()) / 2, (player.y() + target.y() - figureHeight) / 2};
        session<MapSprite>().mapMove.adjust(centre, true);
    }

    // Lets the player act again after the conversation, and continues the dungeon.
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
    Countdown timeLeft_{waitingPanel.timeLabel};
    int line_ = 0;
    bool isDungeon_ = false;
};

const Registered<TaskdescView> taskdescView;
std::vector<Thing*> heroes() { return ThingUtil::getThingsByKind(AnKind::C_MONSTER); }
const OfferAs forScripts[] = {
    {"TaskdescView.alertById",
     [](int32_t scene) {
         const Value& talk = table("fb_duibai")[scene];
         if (!talk.isNull()) session<TaskdescView>().dataSource(talk);
     }},
    {"TaskdescView.monsterArr", Told{heroes}},
    {"TaskdescView.animalCreated", Told{[] { return !heroes().empty(); }}},
};

}  // namespace
