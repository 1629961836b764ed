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

constexpr int handInAfter = 4000, readingTimePerLetter = 110;  // in milliseconds
enum Currency { Coins = 4, Experience = 5, Prestige = 15 };

// The page of the bag in which the player can make room for his reward. `text` asks him to do so, and `label` stands on
// the button that leads there.
struct RoomMaker {
    int page;
    int32_t text;
    const char* label;

    // Recycling if the bag has useless equipment, otherwise the warehouse.
    static const RoomMaker& best() {
        static constexpr RoomMaker recycling{2, 101352, "回收装备"}, warehouse{3, 101353, "仓库"};
        bool hasUseless = any(session<ItemDataManager>().bagEquip(), [](const auto& item) {
            auto equip = asEquip(item);
            return equip && isUseless(*equip);
        });
        return hasUseless ? recycling : warehouse;
    }
};

// The window in which an NPC thanks the player for a task and shows the rewards. The player taps anywhere to hand in
// the task. If he waits, the task is handed in automatically.
struct NpcView : npc_renwuUI {
    const double usualHeight = height();
    const std::string claimText = claimButton.label();
    BaseBoxpanel& rewards = rewardsBox.addOver<BaseBoxpanel>(itemsPlace, 3, 1);
    Image3D& face = add<Image3D>(144, 160, 1, -1);
    TalkNpcVo talk;
    ByItself handsIn{then(&NpcView::handIn)};
    BaseControl server_;

    // A tap on the window or on its button hands in the task. Then the server's answer closes the window.
    NpcView() {
        popupCenter(false);
        closesWithScene(*this);
        face.offsetX = face.offsetY = 0;
        face.setPosition(21, 21);
        clickHandler(then(&NpcView::handIn));
        click(claimButton, &NpcView::handIn);
        addEvent(Events::talknpc, &NpcView::rechNpc);
        // The window closes when the player walks away.
        follow(*this, isPlayerMoving).tell([this](bool isMoving) {
            if (isMoving) close();
        });
        // The text and the button change when the player gets room in his bag, or has none left.
        follow(*this, [this] { return lacksRoom() ? RoomMaker::best().page : 0; }).tell([this](int) { speak(); });
        // After a refusal the player can tap the button again.
        addEvent(Events::r_track_complete, [this] { claimButton.disabled(talk.state != Task::DELIVER); });
        server_.reply(handInTask, *this, &NpcView::handedIn);
        // If the answer is lost, the client doesn't know whether the task was handed in. The window closes, and if the
        // task is still open, the game leads the player here again.
        server_.unknown(handInTask, [this] { close(); });
    }
    static bool isPlayerMoving() {
        auto player = session<ThingSprite>().player();
        return player && player->animalMove.moving;
    }

    // The game opens this window by itself, so it waits for its turn and doesn't close other windows.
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
        npcLabel.text(table("robot")[cid].s("name"));
        taskLabel.text(talk.taskname);
        claimButton.disabled(talk.state != Task::DELIVER);
        setAwaditem(talk.goods);
        speak();
        session<NewbieControl>().show("npc_renwu", claimButton);
    }

    // Whether the rewards have items, but the bag is full.
    bool lacksRoom() const {
        bool hasItems = any(rewards.getitemArr(), [](const Basebox* slot) { return slot->data() != nullptr; });
        return talk.state == Task::DELIVER && hasItems && session<ItemDataManager>().IsBagfall();
    }
    // Shows what the NPC says, and starts the time after which the task is handed in automatically. While the bag is
    // full, the text asks the player to make room, and the button leads him there.
    void speak() {
        bool isBagFull = lacksRoom();
        if (isBagFull) speechLabel.text(colored(Color::WARNING, language(RoomMaker::best().text)));
        else speechLabel.text(talk.desc);
        claimButton.label(isBagFull ? RoomMaker::best().label : claimText);
        fitHeight();
        int letters = static_cast<int>(characters(speechLabel.text()).size());
        if (talk.state == Task::DELIVER && !isBagFull)
            handsIn.in(std::max(handInAfter, letters * readingTimePerLetter));
        else handsIn.stop();
    }

    // Makes the window as high as its text needs. It stands in the lower half of the screen, so that the player sees
    // the NPC above it.
    void fitHeight() {
        double extraText = std::max(0., speechLabel.textHeight() - speechLabel.height());
        double extraLine = thirdLine.visible() ? thirdLine.y() - secondLine.y() : 0;
        rewardsBox.y(extraText);
        height(usualHeight + extraText + extraLine);
        backgroundImage.height(height());
        uirect = Rectangle{0, 0, width(), height()};
        double lowest = StageObj::startHeight - height();
        setPosition((StageObj::startWidth - width()) / 2, std::min(StageObj::startHeight / 2., lowest));
    }

    // Shows the rewards: experience, coins and prestige as numbers, everything else as items in slots. Items that the
    // player or his heroes can't use are left out.
    void setAwaditem(const Value& goods) {
        const Value &kinds = goods["award_item"], &counts = goods["award_num"];
        const Value &heroItems = goods["hero_item"], &heroCounts = goods["hero_num"];
        experienceLabel.text("0");
        coinsLabel.text("0");
        showIf(false, prestigeCaption, prestigeLabel, thirdLine);
        std::vector<BaseBoxpanel::Item> items;
        for (int i = 0; i < static_cast<int>(kinds.size()); ++i)
            if (!showCurrency(kinds[i].i(), counts[i].s()))
                addItem(items, kinds[i].i(), counts[i].i(), isUselessForPlayer);
        for (int i = 0; i < static_cast<int>(heroItems.size()); ++i)
            addItem(items, heroItems[i].i(), heroCounts[i].i(), isUselessForHeroes);
        rewards.setData(items);
    }
    // Shows an amount of experience, coins or prestige. Returns false if the reward is an item.
    bool showCurrency(int32_t kind, const std::string& amount) {
        switch (kind) {
            case Experience: experienceLabel.text(amount); return true;
            case Coins: coinsLabel.text(amount); return true;
            case Prestige:
                prestigeLabel.text(amount);
                showIf(true, prestigeCaption, prestigeLabel, thirdLine);
                return true;
            default: return false;
        }
    }
    // Adds an item to the list unless `isLeftOut` returns true for it.
    static void addItem(std::vector<BaseBoxpanel::Item>& items, int32_t cid, int32_t count,
                        bool (*isLeftOut)(const PropsVO&)) {
        auto item = std::dynamic_pointer_cast<PropsVO>(MoreUtil::getVobycid(cid));
        if (!item || isLeftOut(*item)) return;
        item->counts = count;
        items.push_back(item);
    }
    static bool isUselessForPlayer(const PropsVO& item) { return ItemUtil::isEqupetJop(item); }
    // The player's heroes have the other gender, so they can't use items for his own gender.
    static bool isUselessForHeroes(const PropsVO& item) {
        if (item.sex && item.sex == myself().gender) return true;
        return !any(myself().heroId,
                    [&](const auto& hero) { return hero && (!item.job || item.job == hero->faction); });
    }

    // Begins the conversation again if the player still stands beside the NPC.
    void talkAgain() {
        constexpr int talkDistance = 3;  // in cells
        if (!takeTurn(Turn::Story, then(&NpcView::talkAgain), this)) return;
        const Thing* npc = ThingUtil::getThingById(talk.npcid);
        bool isNear = npc && MapUtil::canReach(avatar().pathPosition, npc->pathPosition, talkDistance);
        if (isNear) Hooks::checkNpc(talk.npcid);
    }
    void handIn() {
        if (!talk.tid) return;  // the player has tapped the button that closes the window
        if (claimButton.disabled()) return;
        if (lacksRoom()) return UIopenManager::Open({"beibao", RoomMaker::best().page, MenuParams::OPEN});
        if (myself().lvl < 10) Bug::sendBug(Bug::lvlten, "click_taskBtn" + std::to_string(talk.tid));
        session<NewbieControl>().removeFormlast("npc_renwu");
        claimButton.disabled(true);
        SendEvent(Events::s_task_complete, talk.tid, 0);
    }
    // Called when the server has accepted a finished task.
    void handedIn(int32_t, Asked<int32_t> task, Asked<int32_t>) {
        if (task != talk.tid) return;  // the window shows another task already
        ToolFlyUtlis::flyIntoBag(rewards.getitemArr());
        NewSoundControl::getInstance().playAudio("taskclick");
        close();
    }

    // If another window has taken the place of this one, the conversation begins again when that window closes.
    void close(const std::string& type = {}) override {
        leaveTurn(then(&NpcView::show));
        leaveTurn(then(&NpcView::talkAgain));
        handsIn.stop();
        bool hadTask = talk.tid != 0, isReplaced = type == "other";
        talk.tid = 0;
        if (hadTask && isReplaced) takeTurn(Turn::Story, then(&NpcView::talkAgain), this, false);
        npc_renwuUI::close(type);
    }
};

const Registered<NpcView> dialogue("npc", BesideTheWorld);
const Offer<&NpcView::rechNpc> thanks;

// A line of text that scripts add to a conversation as a link.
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
