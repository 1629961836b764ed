#include "base/text.h"
#include "features/goals/road/events.h"
#include "features/goals/road/messages.h"
#include "gamedata/DateUtil.h"
#include "gamedata/Definitions.h"
#include "gamedata/Prompts.h"
#include "gamedata/XinHuoDongGanS.h"
#include "screens/panels/buttons.h"
#include "screens/panels/rules.h"
#include "screens/widgets/Color.h"
#include "screens/widgets/showReward.h"
#include "script/Offer.h"
#include "script/session.h"
#include "session/events.h"
#include "velm/ObjFilterUtil.h"
#include "zhengfuzhilu_list1UI.h"
#include "zhengfuzhilu_listUI.h"
#include "zhengfuzhiluUI.h"

namespace {

const Refusal road(Silent, {Events::send_zhengfu_infos});

// The player's progress on the road of conquest (征服之路). The road has stages with tasks. For a certain number of
// finished tasks the player also gets prizes.
class XinZhengFuMange : public BaseControl {
public:
    // The state of a reward: not earned yet, earned, taken.
    enum State : int32_t { Open, Claimable, Taken };

    XinZhengFuMange() {
        reply(Events::send_zhengfu_infos, [this](const RoadState& state) {
            zhenfuDate = state;
            reportChange();
        });
        reply(Events::send_zhengfu_award, [this] { start(); });
        reply(newRoadProgress, *this, &XinZhengFuMange::progressCame);
    }
    void start() override { con.Send(Events::send_zhengfu_infos); }
    RoadState zhenfuDate;

    // The tasks and the prizes of the player's stage. Empty until the server has sent the stage.
    const Value& getListRen() const { return table("goal_award")["info"][zhenfuDate.danwei]; }
    const Value& getListAwrd() const { return table("goal_award")["award"][zhenfuDate.danwei]; }
    static bool hasDayCome(const Value& task) { return task.i("open_day") <= DateUtil::kfDayNum() + 1; }
    // The player's progress with a task.
    RoadTask progressOf(const Value& task) const {
        int32_t id = task.i("child");
        const RoadTask* known = findIn(zhenfuDate.info, id, &RoadTask::id);
        if (!known) return {id, 0, Open};
        bool isFinished = known->num < 0;
        return {id, isFinished ? task.i("amount") : known->num, known->state};
    }
    bool isReached(const Value& task) const { return progressOf(task).num >= task.i("amount"); }
    // The State of a prize.
    int32_t stateOfPrize(const Value& prize) const {
        return fieldOf(zhenfuDate.award, prize.i("num"), &RoadPrize::id, &RoadPrize::state, Open);
    }

    // Whether the player has taken all rewards of the last stage.
    bool ZhenFuZhiluOver() const {
        bool isLastStage = table("goal_award")["info"][zhenfuDate.danwei + 1].isNull();
        if (!isLastStage) return false;
        bool hasTask = any(getListRen().items(), [this](auto& task) { return progressOf(task).state < Taken; });
        bool hasPrize = any(getListAwrd().items(), [this](auto& prize) { return stateOfPrize(prize) < Taken; });
        return !hasTask && !hasPrize;
    }
    // Whether the player can claim the reward of a task.
    bool showBoo1() const {
        return any(getListRen().items(), [this](auto& task) {
            if (!hasDayCome(task)) return false;
            int32_t state = progressOf(task).state;
            return state == Claimable || (state == Open && isReached(task));
        });
    }
    // Whether the player can claim a prize.
    bool showBoo2() const {
        return any(getListAwrd().items(), [this](auto& prize) { return stateOfPrize(prize) == Claimable; });
    }
    bool showGanBoo() const { return showBoo1() || showBoo2(); }
    // The picture of the button on the main screen, which is another one for each stage.
    std::string skin() const {
        std::string images = getListRen()[0].s("image");
        return images.substr(0, images.find(','));
    }

private:
    // Called when the player has made progress with a task. This message doesn't say whether he can claim a reward now,
    // so the client asks for the whole state when a task is finished.
    void progressCame(int32_t id, int64_t progress) {
        RoadTask* task = findIn(zhenfuDate.info, id, &RoadTask::id);
        if (task) task->num = progress;
        else zhenfuDate.info.push_back({id, progress, Open});
        reportChange();
        bool isFinished = any(getListRen().items(), [&](auto& row) { return row.i("child") == id && isReached(row); });
        if (isFinished) start();
    }
    void reportChange() {
        SendEvent(Events::updata_zhengfu_infos);
        if (!ZhenFuZhiluOver()) SendEvent(Events::up_zhengfuzhilu_botton, skin());
    }
};

const Controller<XinZhengFuMange> xinZhengFuMange;
const Running runs("zhengfuzhilu", [] {
    return session<XinHuoDongGanS>().ActivityHave(XinHuoDongGanS::ZhengFuZhiLuId) &&
           !session<XinZhengFuMange>().ZhenFuZhiluOver();
});
const RedDot roadWaits("zhengfuzhilu", [] { return session<XinZhengFuMange>().showGanBoo(); });
const ButtonPicture stage("zhengfuzhilu", [] { return session<XinZhengFuMange>().skin(); });

using Road = XinZhengFuMange;

// For scripts, which name a task or a prize by its number.
const Offer<&Road::getListRen, &Road::showGanBoo, &Road::showBoo1, &Road::showBoo2, &Road::ZhenFuZhiluOver>
    roadForScripts;
// Searches the tasks or the prizes of the player's stage, which `rows` returns, for the row with this number in
// `column`. Returns null when there is none.
template <auto rows> Value rowWith(const char* column, int32_t number) {
    for (const Value& row : (session<Road>().*rows)().items())
        if (row.i(column) == number) return row;
    return {};
}
Value getSingObj(int32_t task) { return rowWith<&Road::getListRen>("child", task); }
Value getSingObj2(int32_t prize) { return rowWith<&Road::getListAwrd>("num", prize); }
const OfferAs ofRoad[] = {
    {"XinZhengFuMange.getSingObj", getSingObj},
    {"XinZhengFuMange.getSingObj2", getSingObj2},
    {"XinZhengFuMange.single",
     [](int32_t task) -> std::optional<RoadTask> {
         Value row = getSingObj(task);
         if (row.isNull()) return {};
         return session<Road>().progressOf(row);
     }},
    {"XinZhengFuMange.single2",
     [](int32_t prize) -> std::optional<RoadPrize> {
         Value row = getSingObj2(prize);
         if (row.isNull()) return {};
         return RoadPrize{prize, session<Road>().stateOfPrize(row)};
     }},
    {"XinZhengFuMange.getListAwrd",
     [] {
         std::vector<Value> prizes;
         for (const Value& row : session<Road>().getListAwrd().items())
             prizes.push_back(Value::object({{"data", row}, {"index", static_cast<int32_t>(prizes.size())}}));
         return prizes;
     }},
};

void showAward(Basebox& slot, const Value& row) { slot.show(row["award_item"][0].i(), row["award_num"][0].d()); }

// A task with its reward, on the left side of the road.
class XinZhengFuList1 : public zhengfuzhilu_listUI {
public:
    explicit XinZhengFuList1(std::string_view document = "zhengfuzhilu_list") : zhengfuzhilu_listUI(document) {
        click(claimButton, [this] { SendEvent(Events::send_zhengfu_award, task_.i("child"), 0); });
        click(goThereButton, [this] { Prompts::exeStr(task_["qianwang"][0].s()); });
    }
    // Shows a task with its reward, and the button for its state. Each task opens on a certain day after the server's
    // opening. Until then the row only says on which day.
    void dataSource(const Value& task) override {
        task_ = task;
        showAward(rewardSlot, task);
        goalLabel.text(task.s("desc"));
        RoadTask progress = session<Road>().progressOf(task);
        bool isOpen = Road::hasDayCome(task), isDone = session<Road>().isReached(task);
        progressLabel.text(isOpen ? std::to_string(progress.num) + "/" + task.s("amount")
                                  : opensOn(task.i("open_day")));
        progressLabel.color(isOpen && isDone ? Color::GREEN : Color::RED);
        showIf(isOpen && progress.state == Road::Taken, claimedImage);
        showIf(!isOpen || progress.state != Road::Taken, progressLabel);
        showIf(isOpen && progress.state == Road::Claimable, claimButton);
        showIf(isOpen && progress.state == Road::Open, goThereButton);
        ObjFilterUtil::showEffect(claimButton, progress.state == Road::Claimable);
    }

private:
    static std::string opensOn(int32_t day) {
        constexpr int32_t opensOnDay = 215432;
        return language(opensOnDay, day);
    }
    Value task_;
};

// A task on the right side of the road. It only has another layout.
struct XinZhengFuList3 : XinZhengFuList1 {
    XinZhengFuList3() : XinZhengFuList1("zhengfuzhilu_list0") {}
};

// A prize for a number of finished tasks.
class XinZhengFuListItem2 : public zhengfuzhilu_list1UI {
public:
    XinZhengFuListItem2() {
        click(claimButton, [this] { SendEvent(Events::send_zhengfu_award, 0, prize_.i("num")); });
    }
    // Shows a prize. The game passes its row. Scripts pass a record with the row in the field "data", because they have
    // got it like that from getListAwrd().
    void dataSource(const Value& record) override {
        prize_ = record["data"].isNull() ? record : record["data"];
        int32_t state = session<Road>().stateOfPrize(prize_);
        showAward(rewardSlot, prize_);
        rewardSlot.gray(state == Road::Open);
        conditionLabel.fillIn(prize_.s("num"));
        showReward(state, claimButton, claimedImage, conditionLabel);
    }

private:
    Value prize_;
};

// The window with the player's stage of the road: its tasks at both sides, and the prizes below.
class XinZhengFuView : public zhengfuzhiluUI {
public:
    XinZhengFuView() {
        picture_.setPosition(prizeAnimation.x() - 60, prizeAnimation.y() + 40);
        redrawOn(Events::updata_zhengfu_infos, &XinZhengFuView::showStage);
    }
    void opened() override {
        showStage();
        SendEvent(Events::send_zhengfu_infos);
    }

private:
    void showStage() {
        showTasks();
        showPrizes();
    }
    // The first four tasks stand on the left side, the others on the right.
    void showTasks() {
        constexpr size_t mostOnLeft = 4;
        const auto& tasks = session<Road>().getListRen().items();
        auto middle = tasks.begin() + std::min(mostOnLeft, tasks.size());
        rightTaskList.array<XinZhengFuList3>(std::vector<Value>(middle, tasks.end()));
        leftTaskList.array<XinZhengFuList1>(std::vector<Value>(tasks.begin(), middle));
        if (!tasks.empty()) titleImage.skin(split(tasks[0]["image"].view(), ',').back());
    }
    // Centres the prizes, and shows the best one above them.
    void showPrizes() {
        constexpr double slotWidth = 144, gap = 16;
        constexpr size_t mostVisible = 7;
        const Value& prizes = session<Road>().getListAwrd();
        prizeList.array<XinZhengFuListItem2>(std::vector<Value>(prizes.items().begin(), prizes.items().end()));
        double visible = static_cast<double>(std::min(prizes.size(), mostVisible));
        prizeList.x((width() - visible * slotWidth + gap) / 2);
        std::string bestPrize = prizes[0].s("showitem");  // an animation, and for some prizes also a picture
        if (bestPrize.empty()) return;
        auto parts = split(bestPrize, ',');
        bool hasPicture = parts.size() > 1;
        prizeAnimation.setSourcedata("effect", std::string(parts[0]), true);
        showIf(hasPicture, picture_);
        if (hasPicture) picture_.skin(parts[1]);
    }

    Image& picture_ = add<Image>();
};
const Registered<XinZhengFuView> zhengfuzhilu("zhengfuzhilu");
const Offer<&XinZhengFuMange::zhenfuDate> onBlackboard("GlobalVar");

}  // namespace
