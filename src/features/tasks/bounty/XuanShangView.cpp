#include "features/tasks/bounty/events.h"
#include "features/tasks/tracker/events.h"
#include "gamedata/DateUtil.h"
#include "gamedata/MoneyUtil.h"
#include "gamedata/Period.h"
#include "gamedata/UserData.h"
#include "screens/alerts/ArawdAlert.h"
#include "screens/Deal.h"
#include "screens/events.h"
#include "screens/panels/NpcService.h"
#include "screens/panels/SystemOpen.h"
#include "screens/TaskDataManager.h"
#include "screens/widgets/BaseBoxpanel.h"
#include "screens/widgets/Countdown.h"
#include "screens/widgets/setAwaditem.h"
#include "screens/widgets/TaskUtil.h"
#include "session/events.h"
#include "session/messages.h"
#include "velm/ObjFilterUtil.h"
#include "xuanshang_listUI.h"
#include "xuanshangUI.h"

namespace {

using Task = TaskTrackItemVO;

constexpr const char* bountyWindow = "xuanshang";
constexpr int32_t bountyGiver = 387;  // the type of the NPC
constexpr int32_t completed = 10035, ingots = 10049;
constexpr size_t mostOffers = 3;

// The rules for bounties, such as the number for a day and the price of new offers.
const Value& bountyRules() { return table("token"); }

// A bounty on the board. It shows the goal, the rewards, and the buttons for the present state of the bounty.
struct XuanShangListItem : xuanshang_listUI {
    Task task;
    BaseBoxpanel& award = add<BaseBoxpanel>(3, 1, SlotLook{.offx = 13, .isShowColor = false});

    XuanShangListItem() {
        award.setPosition(18, 216);
        click(acceptButton, &XuanShangListItem::acceptOrGoThere);
        click(goThereButton, &XuanShangListItem::acceptOrGoThere);
        click(finishAtOnceButton, &XuanShangListItem::finishAtOnce);
        click(rewardButton, &XuanShangListItem::showRewards);
    }

    // Scripts fill the row with a record of their own.
    void dataSource(const Value& record) override {
        xuanshang_listUI::dataSource(record);
        dataSource(Task{.tID = record.i("tID"), .tState = record.i("tState")});
    }
    // Shows a bounty with the buttons for its state.
    void dataSource(const Task& shown) {
        task = shown;
        int32_t grade = task.tID % 10;
        targetPicture.skin("png.xuanshan.xiaotu" + std::to_string(grade));
        setAwaditem(award, task.goods()["award_item"], counts());
        int32_t state = task.tState;
        goalLabel.text(state >= Task::DELIVER ? language(completed) : goalText());
        bool isOffered = state == Task::ACCEPT, isDone = state >= Task::DELIVER;
        showIf(isOffered, acceptButton);
        showIf(!isOffered && !isDone, goThereButton, finishAtOnceButton);
        showIf(state == Task::DELIVER, rewardButton);
        showIf(state == Task::DELIVERED, finishedImage);
        ObjFilterUtil::showEffect(goThereButton, state == Task::ACCEPTED);
        ObjFilterUtil::showEffect(rewardButton, state == Task::DELIVER);
    }

    std::string goalText() const {
        return "<font color='#42cf1c'>" + task.showinfo() + " " + std::to_string(task.totalValue()) + "个</font>";
    }
    // The numbers of the reward items, which depend on the days since the server's opening.
    Value counts() const { return Period::scaled(task.goods()["award_num"], task.row(), DateUtil::Mydays()); }

    // Accepts the bounty, or takes the player to its goal if he has accepted it already.
    void acceptOrGoThere() {
        if (task.tState == Task::ACCEPT) return SendEvent(Events::s_accpet, task.tID);
        if (auto route = task.autoRoute()) TaskUtil::flyByauto(route);
    }
    // Finishes the bounty without a fight. The player needs a privilege or a certain level for this.
    void finishAtOnce() {
        constexpr int32_t needsLevelOrPrivilege = 215481;
        int32_t level = bountyRules().i("wancheng_level");
        bool hasPrivilege = session<UserData>().getCurrTeQuan().b("xuanshang_wancheng");
        if (!hasPrivilege && !reachLvl(level, Silently)) return Alert(language(needsLevelOrPrivilege, level));
        SendEvent(Events::yijianxuanshang, task.tID);
    }
    // Shows the rewards. The player can take them as they are, or pay for twice as many.
    void showRewards() {
        session<ArawdAlert>().setData(task.goods()["award_item"], counts(), {Events::s_task_complete, task.tID, 0},
                                      {doubling, task.tID});
    }
    static Asking doubling(int32_t bounty) {
        constexpr int32_t askToMultiply = 21507;
        Price price{MoneyUtil::Yuanbao, bountyRules().i("double")};
        return paying(price, language(askToMultiply, Deal::sum, 2), {claimTwice, bounty});
    }
    // Hands in the bounty for its reward, and then claims the reward a second time.
    static void claimTwice(int32_t bounty) {
        SendEvent(Events::s_task_complete, bounty, 0);
        SendEvent(Events::duobeixuanshang, bounty);
    }
};

struct XuanshangControl : BaseControl {
    XuanshangControl() {
        // After a successful refresh the server sends the new offers. When it refuses, the client has to ask for the
        // present ones.
        refused(Events::upforgeequiplvlshua, [] { SendEvent(Events::s_xuanshang); });
    }
};

// The window with the board of bounties (悬赏). The player can replace the offers by new ones: a few times a day for
// free, afterwards for ingots.
struct XuanShangView : xuanshangUI {
    std::vector<Task> offers;
    int32_t freeRefreshes = 0, price = bountyRules().i("gold");
    Countdown nextFree{nextFreeLabel, DateUtil::getPeriodTimes};  // until the player gets another free refresh

    XuanShangView() {
        // Leaves the labels for the refreshes and for the bounties of today empty until the server has sent the
        // numbers.
        for (UILabel* label : {&freeRefreshesLabel, &bountiesLeftLabel, &nextFreeLabel}) label->text("");
        // This event asks the server for the offers and for the number of free refreshes.
        nextFree.overHandler(then([] { SendEvent(Events::s_xuanshang); }));
        click(refreshButton, &XuanShangView::refreshOffers);
        addEvent(Events::r_xuanshangnum, &XuanShangView::showCounts);
        addEvent(Events::r_xuanshang, &XuanShangView::showOffers);
        addEvent(Events::taskupdate, &XuanShangView::updateOffer);
    }
    void opened() override { SendEvent(Events::s_xuanshang); }
    void removedFromStage() override { nextFree.stop(); }

    // Shows the offers that the server has sent.
    void showOffers(const std::vector<Bounty>& bounties) {
        offers.clear();
        for (const Bounty& bounty : bounties) offers.push_back({.tID = bounty.id, .tState = bounty.type});
        bountyList.array<XuanShangListItem>(offers);
    }

    // Shows how many bounties and free refreshes the player has left today, and the price of a further refresh.
    // `refreshed` is the number of refreshes that he has paid for today. Each of them makes the next one dearer.
    void showCounts(int32_t freeLeft, int32_t refreshed, int32_t finished) {
        const Value& rules = bountyRules();
        freeRefreshes = freeLeft;
        bountiesLeftLabel.fillIn(rules.i("max_cnt") - finished);
        freeRefreshesLabel.fillIn(freeRefreshes);
        if (!freeRefreshes) price = refreshed * rules.i("add_gold") + rules.i("gold");
        refreshPriceLabel.text(std::to_string(price) + language(ingots));
        showIf(!freeRefreshes, refreshPriceImage, refreshPriceLabel);
        showIf(freeRefreshes, freeRefreshesLabel);
        // The player gets another free refresh after some time, until he has the largest number.
        bool hasAllFree = freeRefreshes >= rules.i("max_free");
        showIf(!hasAllFree, nextFreeLabel);
        nextFree.stop();
        if (!hasAllFree && isPopup()) startCountdown();
    }
    // The player gets a free refresh at the end of each period. The periods are counted from midnight.
    void startCountdown() {
        constexpr int32_t minute = 60;
        int32_t wholeMinutes = bountyRules().i("free_time") / minute * minute;
        int32_t period = std::max(wholeMinutes, minute);
        nextFree.start(period - DateUtil::getMiaoNum() % period);
    }

    // Updates one bounty. When the server removes a bounty, it stays on the board as finished until the next refresh.
    void updateOffer(const Task& task) {
        // Tasks of the type T_fuben are bounties.
        if (task.typeindex() != Task::T_fuben || offers.empty()) return;
        Task* offer = findIn(offers, task.tID, &Task::tID);
        if (offer && task.exeType == Task::U_DEL) offer->tState = Task::DELIVERED;
        else if (offer) *offer = task;
        else if (task.exeType == Task::U_ADD && offers.size() < mostOffers) offers.push_back(task);
        else return;
        bountyList.array<XuanShangListItem>(offers);
    }

    // Returns the number of the text that says why the player can't refresh the offers now, or 0 when he can.
    int32_t refusal() const {
        constexpr int32_t claimFirst = -2818, allAccepted = 212358, allAreBest = 215399;
        if (any(offers, [](const Task& task) { return task.tState == Task::DELIVER; })) return claimFirst;
        if (offers.empty()) return 0;
        if (std::ranges::all_of(offers, [](const Task& task) { return task.tState == Task::ACCEPTED; }))
            return allAccepted;
        if (std::ranges::all_of(offers, isBestAndOpen)) return allAreBest;
        return 0;
    }
    // The last digit of a bounty's id is its grade.
    static bool isBestAndOpen(const Task& task) {
        constexpr int32_t bestGrade = 5;
        return task.tID % 10 == bestGrade && task.tState != Task::DELIVERED;
    }
    void refreshOffers() { MessageAlert(refreshing, {.id = Again::Bounties}); }
    // The question before a refresh. It is made again when the player confirms it, because a bounty may have been
    // finished in the meantime.
    static Asking refreshing() {
        constexpr int32_t askToRefreshBounties = 1012252;
        const auto& board = session<XuanShangView>();
        if (int32_t reason = board.refusal()) {
            alertLanguage(reason);
            return Asking();
        }
        Price price{MoneyUtil::Yuanbao, board.freeRefreshes > 0 ? 0 : board.price};
        return paying(price, language(askToRefreshBounties), Events::upforgeequiplvlshua);
    }
};

const Registered<XuanShangView> board(bountyWindow);
const Controller<XuanshangControl> offersControl;
const NpcService giver(bountyGiver, [](int32_t npc) {
    if (!reachLvl(bountyRules().i("level"), Aloud)) return;
    openAt(npc, {bountyWindow, 0, MenuParams::OPEN});
});

}  // namespace
