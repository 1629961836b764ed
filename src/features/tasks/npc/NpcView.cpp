#include "config/Bug.h"
#include "engine/sprites/Image3D.h"
#include "features/tasks/messages.h"
#include "features/tasks/npc/events.h"
#include "features/tasks/npc/TalkNpcVo.h"
#include "features/tasks/tracker/events.h"
#include "gamedata/ItemDataManager.h"
#include "gamedata/ItemUtil.h"
#include "gamedata/MoreUtil.h"
#include "gamedata/UrlManager.h"
#include "gamedata/UserData.h"
#include "net/BaseControl.h"
#include "npc_renwuUI.h"
#include "screens/alerts/alerts.h"
#include "screens/hooks.h"
#include "screens/NewSoundControl.h"
#include "screens/panels/room.h"
#include "screens/panels/UIopenManager.h"
#include "screens/Watcher.h"
#include "screens/whyDear.h"
#include "screens/widgets/BaseBoxpanel.h"
#include "screens/widgets/ByItself.h"
#include "screens/widgets/Color.h"
#include "screens/widgets/NewbieControl.h"
#include "screens/widgets/ToolFlyUtlis.h"
#include "script/Offer.h"
#include "script/ScriptDetails.h"
#include "velm/StageObj.h"
#include "world/entities/ThingUtil.h"
#include "world/map/MapUtil.h"
#include "world/player/Player.h"

namespace {

using Task = TaskTrackItemVO;

constexpr int handInAfter = 4000, perLetter = 110;  // milliseconds, for who only reads
enum Currency { Coins = 4, Experience = 5, Prestige = 15 };

// Where he makes room in his bag.
struct RoomMaker {
    int page;
    int32_t text;
    const char* label;

    static const RoomMaker& now() {
        static constexpr RoomMaker recycling{2, 101352, "回收装备"}, warehouse{3, 101353, "仓库"};
        bool isToRecycle = any(session<ItemDataManager>().bagEquip(), [](const auto& item) {
            auto equip = asEquip(item);
            return equip && isUseless(*equip);
        });
        return isToRecycle ? recycling : warehouse;
    }
};

// An NPC thanks the player for a task. A tap anywhere hands it in, and so does waiting.
struct NpcView : npc_renwuUI {
    const double usualHeight = height();
    const std::string takes = but_wcrw.label();
    BaseBoxpanel& rewards = jiangli.addOver<BaseBoxpanel>(item1, 3, 1);
    Image3D& face = add<Image3D>(144, 160, 1, -1);
    TalkNpcVo talk;
    ByItself handsIn{then(&NpcView::handIn)};
    BaseControl server_;

    NpcView() {
        popupCenter(false);
        closesWithScene(*this);
        face.offsetX = face.offsetY = 0;
        face.setPosition(21, 21);
        clickHandler(then(&NpcView::handIn));
        click(but_wcrw, &NpcView::handIn);
        addEvent(Events::talknpc, &NpcView::rechNpc);
        follow(*this, [] {
            auto player = session<ThingSprite>().player();
            return player && player->animalMove.moving;
        }).tell([this](bool goesOn) {
            if (goesOn) close();
        });
        follow(*this, [this] { return lacksRoom() ? RoomMaker::now().page : 0; }).tell([this](int) { speak(); });
        addEvent(Events::r_track_complete, [this] { but_wcrw.disabled(talk.state != Task::DELIVER); });
        server_.reply(handInTask, *this, [this](int32_t, Asked<int32_t> task, Asked<int32_t>) {
            if (task != talk.tid) return;  // he hears of the next one already
            ToolFlyUtlis::flyIntoBag(rewards.getitemArr());
            NewSoundControl::getInstance().playAudio("taskclick");
            close();
        });
        server_.unknown(handInTask, [this] { close(); });  // if it is still to be done, he is led here again
    }

    // It comes by itself, and leaves other windows open.
    void show() override {
        if (!isPopup() && !takeTurn(Turn::Story, then(&NpcView::show), this)) return;
        closeOther = false;
        npc_renwuUI::show();
        if (auto* asked = std::any_cast<TalkNpcVo>(&tag)) rechNpc(*asked);
    }

    void rechNpc(const TalkNpcVo& shown) {
        talk = shown;
        std::string cid = std::to_string(talk.npcid);
        face.loadImage(UrlManager::getDescHeadImg(cid));
        npc_name.text(table("robot")[cid].s("name"));
        renwu_name.text(talk.taskname);
        but_wcrw.disabled(talk.state != Task::DELIVER);
        setAwaditem(talk.goods);
        speak();
        session<NewbieControl>().show("npc_renwu", but_wcrw);
    }

    bool lacksRoom() const {
        return talk.state == Task::DELIVER && session<ItemDataManager>().IsBagfall() &&
               any(rewards.getitemArr(), [](const Basebox* slot) { return slot->data() != nullptr; });
    }
    // Who has no room for his reward reads it for as long as that lasts, and the button leads to where he makes some.
    void speak() {
        bool waits = lacksRoom();
        if (waits) renwuduihua.text(colored(Color::WARNING, language(RoomMaker::now().text)));
        else renwuduihua.text(talk.desc);
        but_wcrw.label(waits ? RoomMaker::now().label : takes);
        makeRoom();
        int length = static_cast<int>(characters(renwuduihua.text()).size());
        if (talk.state == Task::DELIVER && !waits) handsIn.in(std::max(handInAfter, length * perLetter));
        else handsIn.stop();
    }

    // As high as the talk is long, and lower than other windows, so that one sees who is talking.
    void makeRoom() {
        double more = std::max(0., renwuduihua.textHeight() - renwuduihua.height());
        double thirdLine = tiao3.visible() ? tiao3.y() - tiao2.y() : 0;
        jiangli.y(more);
        height(usualHeight + more + thirdLine);
        di.height(height());
        uirect = Rectangle{0, 0, width(), height()};
        double lowest = StageObj::startHeight - height();
        setPosition((StageObj::startWidth - width()) / 2, std::min(StageObj::startHeight / 2., lowest));
    }

    // Currencies are numbers, all else lies in slots.
    void setAwaditem(const Value& goods) {
        lab_4.text("0");
        lab_5.text("0");
        showIf(false, lab_3, lab_6, tiao3);
        std::vector<BaseBoxpanel::Item> items;
        for (int i = 0; i < static_cast<int>(goods["award_item"].size()); ++i) {
            std::string count = goods["award_num"][i].s();
            switch (goods["award_item"][i].i()) {
                case Experience: lab_4.text(count); break;
                case Coins: lab_5.text(count); break;
                case Prestige:
                    lab_6.text(count);
                    showIf(true, lab_3, lab_6, tiao3);
                    break;
                default: addItem(items, goods["award_item"][i].i(), goods["award_num"][i].i(), isForNobody);
            }
        }
        for (int i = 0; i < static_cast<int>(goods["hero_item"].size()); ++i)
            addItem(items, goods["hero_item"][i].i(), goods["hero_num"][i].i(), isForNoHero);
        rewards.setData(items);
    }
    static void addItem(std::vector<BaseBoxpanel::Item>& items, int32_t cid, int32_t count,
                        bool (*isUseless)(const PropsVO&)) {
        auto item = std::dynamic_pointer_cast<PropsVO>(MoreUtil::getVobycid(cid));
        if (!item || isUseless(*item)) return;
        item->counts = count;
        items.push_back(item);
    }
    static bool isForNobody(const PropsVO& item) { return ItemUtil::isEqupetJop(item); }
    // The player's heroes are of the other gender.
    static bool isForNoHero(const PropsVO& item) {
        bool isOwnGender = item.sex && item.sex == myself().gender;
        return isOwnGender || !any(myself().heroId,
                                   [&](const auto& hero) { return hero && (!item.job || item.job == hero->faction); });
    }

    void goOn() {
        constexpr int toTalk = 3;
        if (!takeTurn(Turn::Story, then(&NpcView::goOn), this)) return;
        const Thing* npc = ThingUtil::getThingById(talk.npcid);
        if (npc && MapUtil::canReach(avatar().pathPosition, npc->pathPosition, toTalk)) Hooks::checkNpc(talk.npcid);
    }
    void handIn() {
        if (!talk.tid) return;  // the tap was on the cross
        if (but_wcrw.disabled()) return;
        if (lacksRoom()) return UIopenManager::Open({"beibao", RoomMaker::now().page, MenuParams::OPEN});
        if (myself().lvl < 10) Bug::sendBug(Bug::lvlten, "click_taskBtn" + std::to_string(talk.tid));
        session<NewbieControl>().removeFormlast("npc_renwu");
        but_wcrw.disabled(true);
        SendEvent(Events::s_task_complete, talk.tid, 0);
    }

    // Behind a window that he opens meanwhile she waits until he is through with it, if he is still there.
    void close(const std::string& type = {}) override {
        leaveTurn(then(&NpcView::show));
        leaveTurn(then(&NpcView::goOn));
        handsIn.stop();
        if (std::exchange(talk.tid, 0) && type == "other") takeTurn(Turn::Story, then(&NpcView::goOn), this, false);
        npc_renwuUI::close(type);
    }
};

const Registered<NpcView> dialogue("npc", BesideTheWorld);
const Offer<&NpcView::rechNpc> thanks;

// A line that scripts put into a talk of theirs, as a link.
struct NpcTalkitem : Label {};
const Registered<NpcTalkitem> talkLine;
const OfferMember fills(
    "SetData",
    [](NpcTalkitem& line, std::string text, ScriptValue, std::string color) { line.text(href(text, "", color)); },
    nullptr, "#ffffff");

const OfferRecord<TalkNpcVo> talkRecord;
const ScriptDetails said({"talknpc"}, [](const ScriptArgs& values) {
    ScriptObject& talk = *values[0].object();
    talk.set("npcname", table("robot")[talk.get("npcid").text()].s("name"));
    talk.set("Tasklist", std::make_shared<ScriptList>());
});

}  // namespace
