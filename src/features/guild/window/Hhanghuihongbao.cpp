#include "base/clock.h"
#include "base/number.h"
#include "base/text.h"
#include "fahongbaoUI.h"
#include "features/guild/events.h"
#include "features/guild/HanghuiNewControl.h"
#include "features/guild/messages.h"
#include "features/guild/window/events.h"
#include "features/guild/window/JournalLines.h"
#include "gamedata/DateUtil.h"
#include "gamedata/Definitions.h"
#include "gamedata/GameStatic.h"
#include "gamedata/MoneyUtil.h"
#include "gamedata/Prompts.h"
#include "gamedata/UserData.h"
#include "hanghui_hongbao2UI.h"
#include "hanghui_hongbaoUI.h"
#include "hanghui_huodong_itemUI.h"
#include "hanghui_huodongUI.h"
#include "hanghui_yaoyiyao_list2UI.h"
#include "hanghui_yaoyiyao_listUI.h"
#include "hanghui_yaoyiyaoUI.h"
#include "net/Connection.h"
#include "screens/Deal.h"
#include "screens/panels/SystemOpen.h"
#include "screens/texts.h"
#include "screens/widgets/AddTishi.h"
#include "screens/widgets/BaseBoxpanel.h"
#include "screens/widgets/setAwaditem.h"
#include "screens/widgets/TabPane.h"
#include "script/Offer.h"
#include "script/ScriptEvents.h"
#include "velm/Clip.h"
#include "velm/OfferRow.h"
#include "velm/Tween.h"
#include "world/replication/events.h"

namespace {

using Guild = HanghuiNewControl;

namespace BenefitTexts {
constexpr int32_t askToGivePacket = 21124, fewerIngotsThanShares = 101831, enterIngots = 101835, enterShares = 101836,
                  noPacketLeft = 215184, onlyLeadersCall = 215345;
}

// The week days of an activity as a text: "周一、周三 ". Empty if it takes place every day.
std::string daysOf(const Value& activity) {
    constexpr size_t daysInWeek = 7;
    if (activity["open_week"].size() == daysInWeek) return {};
    std::string days;
    for (const Value& day : activity["open_week"].items())
        days += (days.empty() ? "" : "、") + DateUtil::weekDayName(day.i());
    return days + " ";
}

// The leader can call the members to an activity only every ten seconds. The pause is the same for all activities.
struct NextCall : Owner {
    double time = 0;  // when he may call them again, in CacheTimer::time
};

// A row of the list of activities that the members of a guild do together. Its leader can call the members to one.
class ActivityItem : public hanghui_huodong_itemUI {
public:
    ActivityItem() {
        click(goButton, &ActivityItem::go);
        click(summonButton, &ActivityItem::summon);
    }
    void dataSource(int32_t id) {
        id_ = id;
        const Value& row = table("activity")[id];
        nameLabel.text(row.s("name"));
        timeLabel.text("活动时间：" + daysOf(row) + row.s("show_time"));
        levelLabel.text("需要等级：" + zhuanHuan(row.i("level")));
        setAwaditem(reward_, row["award"], Value::list());
    }

private:
    static constexpr int32_t siege = 19;         // the id of the activity
    static constexpr int32_t caveStation = 300;  // leads to the cave 瑟洛窟

    void go() {
        const Value& row = table("activity")[id_];
        if (!reachLvl(row.i("level"), Aloud)) return;
        if (id_ == siege && !isSiegeRunning(row)) return AlertCode(Texts::notBegun);
        if (id_ != siege && row.s("name") == "瑟洛窟") return Prompts::chuansong(caveStation, 0);
        session<GameStatic>().sendes(row);
    }
    // The first siege takes place on a fixed day after the opening of the server, whatever week days the table has.
    static bool isSiegeRunning(const Value& row) {
        const Value& hours = row["open_time"];
        return DateUtil::gongchen(row) && DateUtil::activityIsEnd(hours[0].i(), hours[1].i()) == DateUtil::Running;
    }
    void summon() {
        constexpr double pause = 10000;
        auto& next = session<NextCall>();
        if (CacheTimer::time < next.time) return;
        if (!Guild::isLeading()) return alertLanguage(BenefitTexts::onlyLeadersCall);
        const Value& row = table("activity")[id_];
        bool isRunning = id_ == siege ? isSiegeRunning(row) : DateUtil::OpenTimeStart(row);
        if (!isRunning) return AlertCode(Texts::notBegun);
        SendEvent(Events::s_hanghuizhaoji, id_);
        next.time = CacheTimer::time + pause;
    }

    int32_t id_ = 0;  // of the activity
    BaseBoxpanel& reward_ = addOver<BaseBoxpanel>(rewardBox, 3, 1, SlotLook{.offx = 12});
};

struct HanghuiActivityNew : hanghui_huodongUI {
    HanghuiActivityNew() {
        std::vector<int32_t> activities{18, 17, 19};
        drop(activities, [](int32_t id) { return table("activity")[id].isNull(); });
        activityList.array<ActivityItem>(activities);
    }
};

// A row of the ranking as scripts create it.
struct ShakerAt {
    int32_t type;  // the member's place in the ranking
    std::string name;
    int32_t lvl;  // his points
};
// A row in the ranking of the dice game: a member, his points, and the reward for his place.
struct HanghuiYaoListView : hanghui_yaoyiyao_listUI {
    void dataSource(const ShakerAt& shaker) {
        dataSource(Numbered<GuildShaker>{shaker.type, {shaker.lvl, shaker.name}});
    }
    void dataSource(const Numbered<GuildShaker>& shaker) {
        placeLabel.text(std::to_string(shaker.index));
        nameLabel.text(shaker.row.name);
        pointsLabel.text(std::to_string(shaker.row.lvl));
        const Value& reward = rewardFor(shaker.index);
        setAwaditem(reward_, reward["award_item"], reward["award_num"]);
    }

private:
    // Each reward is for a range of places. If a place is in several ranges, the last one counts. A place in none of
    // them is shown with the first reward.
    static const Value& rewardFor(int32_t place) {
        const Value& rewards = Guild::hanghuishuju(Guild::Shakes)["list"];
        const Value* found = &rewards[0];
        for (const Value& reward : rewards.items()) {
            int32_t firstPlace = reward["rank"][0].i(), lastPlace = reward["rank"][1].i();
            if (firstPlace <= place && place <= lastPlace) found = &reward;
        }
        return *found;
    }

    BaseBoxpanel& reward_ = addOver<BaseBoxpanel>(rewardBox, 3, 1, SlotLook{.offx = 3});
};

// A column beside the dice with the items that the player has won.
struct HanghuiYaoAward : hanghui_yaoyiyao_list2UI {
    BaseBoxpanel& reward = addOver<BaseBoxpanel>(rewardBox, 1, 5, SlotLook{.offy = 5});
    void dataSource(const Value& won) { setAwaditem(reward, won["award_item"], won["award_num"]); }
};

// The page with the dice game (摇一摇). A member can roll four dice after each half hour online, and the members with
// the most points of the day are rewarded.
class HanghuiYaoView : public hanghui_yaoyiyaoUI {
public:
    HanghuiYaoView() {
        constexpr double distance = 94;
        for (size_t i = 0; i < dice_.size(); ++i) {
            dice_[i] = &add<Clip>("png.guild.clip_touzi", 10, 1);
            dice_[i]->setPosition(diceBox.x() + static_cast<double>(i) * distance, diceBox.y());
        }
        click(shakeButton, [] { SendEvent(Events::s_getYao); });
        addEvent(Events::r_getYaoList, &HanghuiYaoView::showState);
        server_.reply(Events::s_getYao, *this, &HanghuiYaoView::roll);
    }
    void addedToStage() override {
        constexpr int pause = 5000;  // the server doesn't report the points of other members
        doLoop(pause, &HanghuiYaoView::ask);
        isRolling_ = false;
        ask();
        showState();
    }
    void removedFromStage() override { clearTimer(&HanghuiYaoView::ask); }

private:
    void ask() { SendEvent(Events::s_getYaoList); }
    void showState() {
        if (isRolling_) return;  // the new points would give away what the dice are going to show
        auto& guild = session<Guild>();
        pointsLabel.text(std::to_string(guild.shakes.zong));
        rankingList.array<HanghuiYaoListView>(numbered(guild.shakes.rows));
        showRollsLeft();
    }
    // Shows how often the player can roll, or in how many seconds he can do so again.
    void showRollsLeft() {
        Guild::Due due = session<Guild>().yaotimes();
        bool mustWait = due.left <= 0 && due.wait > 0;
        shakesLabel.fillIn(due.left);
        shakeButton.disabled(due.left <= 0);
        showIf(mustWait, waitLabel);
        waitLabel.fillIn(DateUtil::getPeriodTimes4(due.wait));
        if (parent() && mustWait) doOnce(1000, &HanghuiYaoView::showRollsLeft);
    }
    // Rolls the dice until they show the faces that the server has sent. They stop one after the other.
    void roll(const std::array<int32_t, 4>& faces) {
        isRolling_ = true;
        shakeButton.disabled(true);  // showRollsLeft() enables it again
        faces_ = faces;
        for (int64_t i = 0; i < 4; ++i) {
            double steps = 30 * static_cast<double>(i + 1), seconds = 0.5 * static_cast<double>(i + 1);
            Tween::count(0, steps, seconds, then([this, i](double step) { showRollingFace(i, step); }),
                         then([this, i] { stopDie(i); }));
        }
    }
    void showRollingFace(int64_t die, double step) {
        constexpr int faces = 10;
        dice_[die]->index(static_cast<int>(step / 2 + 1) % faces);
    }
    void stopDie(int64_t die) {
        dice_[die]->index(faces_[die]);
        bool isLast = die == 3;
        if (!isLast) return;
        isRolling_ = false;
        ask();
    }

    std::array<Clip*, 4> dice_{};
    std::array<int32_t, 4> faces_{};  // what the dice show when they have stopped
    bool isRolling_ = false;
    BaseControl server_;
};

// The window in which the player gives a red packet to his guild. He chooses how many ingots are in it, and how many
// members can take a share.
class NewHangHuiRedBag : public fahongbaoUI {
public:
    NewHangHuiRedBag() {
        for (TextInput* input : {&ingotsInput, &sharesInput})
            listen(*input, UIEvent::focusIn, [input] { input->text(""); });
        listen(ingotsInput, UIEvent::change, [this] {
            if (numberIn(ingotsInput) > myself().yb) ingotsInput.text(std::to_string(myself().yb));
        });
        click(sendButton, &NewHangHuiRedBag::send);
        server_.reply(Events::s_sendhongbao, [this] { close("ok"); });
        server_.unknown(Events::s_sendhongbao, [this] { close("ok"); });
        addEvent(Events::membershipEnds, [this] { close(""); });
    }
    void close(const std::string& type) override {
        fahongbaoUI::close(type);
        ingotsInput.text("1000");
        sharesInput.text("1");
    }

private:
    static int32_t numberIn(const TextInput& input) { return toInt(toNumber(input.text())); }
    // Checks the two numbers, and asks the player before the packet is sent.
    void send() {
        int32_t ingots = numberIn(ingotsInput), shares = numberIn(sharesInput);
        if (ingots > myself().yb) {
            AlertCode(Texts::tooPoor);
            return close("poor");
        }
        int32_t mostShares = Guild::hanghuishuju(Guild::Packets)["list"][0].i("max_gift");
        if (shares > mostShares) return Alert("最多派发50个人");
        if (ingots <= 0) return AlertCode(BenefitTexts::enterIngots);
        if (shares <= 0) return AlertCode(BenefitTexts::enterShares);
        if (ingots < shares) return AlertCode(BenefitTexts::fewerIngotsThanShares);
        MessageAlert({askToSend, ingots, shares});
    }
    static Asking askToSend(int32_t ingots, int32_t shares) {
        std::string question = language(BenefitTexts::askToGivePacket, Deal::sum, Html(myself().nickname).markup);
        return paying({MoneyUtil::Yuanbao, ingots, false}, question + "共" + std::to_string(shares) + "份。",
                      {Events::s_sendhongbao, 0, ingots, shares});
    }
    BaseControl server_;
};

// The page with the red packets of the guild, and the journal of who has given and taken them.
class RedPackets : public hanghui_hongbao2UI {
public:
    RedPackets() {
        click(takeButton, [] {
            const auto& packets = session<Guild>().packets;
            if (packets.empty()) alertLanguage(BenefitTexts::noPacketLeft);
            else SendEvent(Events::s_getHongbao, packets[0].id);
        });
        click(giveButton, [] { session<NewHangHuiRedBag>().popup(); });
        addEvent(Events::r_getHongbaojilu, &RedPackets::showCount);
        redrawOn({Events::s_lingquhongbao, Events::s_gengxinhongbao}, &RedPackets::askJournal);
        server_.reply(listPacketJournal, *this, &RedPackets::showJournal);
    }
    void addedToStage() override {
        ask();
        showCount();
    }

private:
    void ask() {
        SendEvent(Events::s_getHongbaojilu);
        askJournal();
    }
    void askJournal() { SendEvent(Events::s_cangkujilu); }
    void showCount() {
        size_t count = session<Guild>().packets.size();
        countLabel.fillIn(count);
        showIf(count > 0, packetImage);
    }
    void showJournal(const std::vector<GuildLine>& lines) {
        lines_.show(lines);
        showIf(lines.empty(), emptyLabel);
        journalPanel.refresh();
    }

    JournalLines& lines_ = journalPanel.addChild<JournalLines>(journalPanel.width() - 10);
    BaseControl server_;
};

// The page of the guild's benefits (行会福利), with a tab each for activities, the dice game and red packets.
class Hhanghuihongbao : public hanghui_hongbaoUI {
public:
    Hhanghuihongbao() {
        tabs_.additem(activitiesTab, activitiesPage);
        tabs_.additem(diceTab, dicePage);
        tabs_.additem(packetsTab, packetsPage);
        tabs_.setindex(Activities);
        addEvent(Events::s_gethongbaojie, [this] { jiemian(Packets); });
        followTishi(diceTab, 100, 0, [] { return session<Guild>().yaotimes().left > 0; });
        followTishi(packetsTab, 100, 0, [] { return !session<Guild>().packets.empty(); });
    }
    void jiemian(int page) { tabs_.setindex(page); }
    // Opens the tab that a task or a prompt has requested: the task by `hongbaoIndex`, the prompt by `viewData`.
    void addedToStage() override {
        int taskPage = std::exchange(session<GameStatic>().hongbaoIndex, 0);
        int promptPage = std::exchange(viewData, {}).i();
        jiemian(std::max(taskPage, promptPage));
    }
    enum Page { Activities, Dice, Packets };

private:
    TabPane& tabs_ = add<TabPane>(Callback(), false);
};

const Registered<Hhanghuihongbao, HanghuiActivityNew, HanghuiYaoView, RedPackets, HanghuiYaoAward> hhanghuihongbao;

// For scripts.
const Offer<&Hhanghuihongbao::jiemian> openPage;
const OfferRow<HanghuiYaoListView, ShakerAt> shakerRow;
const ScriptEvent<int32_t> s_getYaoaward("s_getYaoaward");  // the item that the player has won; only scripts raise it
// Scripts set GlobalVar.yaoyiyao to 1 before they open the window, which then shows the dice game.
const OfferAs opensDice[] = {
    {"GlobalVar.yaoyiyao", Told{[] { return session<GameStatic>().hongbaoIndex == Hhanghuihongbao::Dice ? 1 : -1; }}},
    {"GlobalVar.yaoyiyao=",
     [](int32_t isWanted) {
         if (isWanted == 1) session<GameStatic>().hongbaoIndex = Hhanghuihongbao::Dice;
     }},
};

}  // namespace
