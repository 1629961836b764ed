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

// The road of conquest: stages with tasks, and prizes for so many of them.
class XinZhengFuMange : public BaseControl {
public:
    enum State : int32_t { Open, Claimable, Taken };

    XinZhengFuMange() {
        reply(Events::send_zhengfu_infos, [this](const RoadState& state) {
            zhenfuDate = state;
            changed();
        });
        reply(Events::send_zhengfu_award, [this] { start(); });
        reply(newRoadProgress, [this](int32_t id, int64_t progress) {
            auto task = std::ranges::find(zhenfuDate.info, id, &RoadTask::id);
            if (task == zhenfuDate.info.end()) zhenfuDate.info.push_back({id, progress, Open});
            else task->num = progress;
            changed();
            // What can be taken by now only the whole list tells.
            if (any(getListRen().items(), [&](auto& row) { return row.i("child") == id && isReached(row); })) start();
        });
    }
    void start() override { con.Send(Events::send_zhengfu_infos); }
    RoadState zhenfuDate;

    // Rows of the player's stage; none before the server has told of it.
    const Value& getListRen() const { return table("goal_award")["info"][zhenfuDate.danwei]; }
    const Value& getListAwrd() const { return table("goal_award")["award"][zhenfuDate.danwei]; }
    static bool hasDayCome(const Value& task) { return task.i("open_day") <= DateUtil::kfDayNum() + 1; }
    RoadTask single(const Value& task) const {
        for (const RoadTask& known : zhenfuDate.info)
            if (known.id == task.i("child"))
                return {known.id, known.num < 0 ? task.i("amount") : known.num, known.state};
        return {task.i("child"), 0, Open};
    }
    bool isReached(const Value& task) const { return single(task).num >= task.i("amount"); }
    int32_t single2(const Value& prize) const {
        return fieldOf(zhenfuDate.award, prize.i("num"), &RoadPrize::id, &RoadPrize::state, Open);
    }

    bool ZhenFuZhiluOver() const {
        bool isLast = table("goal_award")["info"][zhenfuDate.danwei + 1].isNull();
        return isLast && !any(getListRen().items(), [this](auto& task) { return single(task).state < Taken; }) &&
               !any(getListAwrd().items(), [this](auto& prize) { return single2(prize) < Taken; });
    }
    bool showBoo1() const {
        return any(getListRen().items(), [this](auto& task) {
            RoadTask now = single(task);
            return hasDayCome(task) && (now.state == Claimable || (now.state == Open && isReached(task)));
        });
    }
    bool showBoo2() const {
        return any(getListAwrd().items(), [this](auto& prize) { return single2(prize) == Claimable; });
    }
    bool showGanBoo() const { return showBoo1() || showBoo2(); }
    // Of the button on the main screen: each stage has its own.
    std::string skin() const {
        std::string images = getListRen()[0].s("image");
        return images.substr(0, images.find(','));
    }

private:
    void changed() {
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

// For scripts, which name tasks and prizes by their numbers.
const Offer<&Road::getListRen, &Road::showGanBoo, &Road::showBoo1, &Road::showBoo2, &Road::ZhenFuZhiluOver>
    roadForScripts;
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
         return session<Road>().single(row);
     }},
    {"XinZhengFuMange.single2",
     [](int32_t prize) -> std::optional<RoadPrize> {
         Value row = getSingObj2(prize);
         if (row.isNull()) return {};
         return RoadPrize{prize, session<Road>().single2(row)};
     }},
    {"XinZhengFuMange.getListAwrd",
     [] {
         std::vector<Value> prizes;
         for (const Value& row : session<Road>().getListAwrd().items())
             prizes.push_back(Value::object({{"data", row}, {"index", static_cast<int32_t>(prizes.size())}}));
         return prizes;
     }},
};

constexpr int32_t opensOnDay = 215432;

void showAward(Basebox& slot, const Value& row) { slot.show(row["award_item"][0].i(), row["award_num"][0].d()); }

class XinZhengFuList1 : public zhengfuzhilu_listUI {
public:
    explicit XinZhengFuList1(std::string_view document = "zhengfuzhilu_list") : zhengfuzhilu_listUI(document) {
        click(but_qiandao, [this] { SendEvent(Events::send_zhengfu_award, task_.i("child"), 0); });
        click(but_qianwang, [this] { Prompts::exeStr(task_["qianwang"][0].s()); });
    }
    void dataSource(const Value& task) override {
        task_ = task;
        showAward(item, task);
        lab_yaoqiu.text(task.s("desc"));
        RoadTask now = session<Road>().single(task);
        bool isOpen = Road::hasDayCome(task);
        bool isDone = session<Road>().isReached(task);
        lab_num.text(isOpen ? std::to_string(now.num) + "/" + task.s("amount")
                            : language(opensOnDay, task.i("open_day")));
        lab_num.color(isOpen && isDone ? Color::GREEN : Color::RED);
        showIf(isOpen && now.state == Road::Taken, lab_ylq);
        showIf(!isOpen || now.state != Road::Taken, lab_num);
        showIf(isOpen && now.state == Road::Claimable, but_qiandao);
        showIf(isOpen && now.state == Road::Open, but_qianwang);
        ObjFilterUtil::showEffect(but_qiandao, now.state == Road::Claimable);
    }

private:
    Value task_;
};

// Those on the other side of the road.
struct XinZhengFuList3 : XinZhengFuList1 {
    XinZhengFuList3() : XinZhengFuList1("zhengfuzhilu_list0") {}
};

class XinZhengFuListItem2 : public zhengfuzhilu_list1UI {
public:
    XinZhengFuListItem2() {
        click(but_lingqu66, [this] { SendEvent(Events::send_zhengfu_award, 0, prize_.i("num")); });
    }
    void dataSource(const Value& told) override {
        const Value& prize = prize_ = told["data"].isNull() ? told : told["data"];  // as getListAwrd tells scripts
        int32_t state = session<Road>().single2(prize);
        showAward(item, prize);
        item.gray(state == Road::Open);
        lab_money.fillIn(prize.s("num"));
        showReward(state, but_lingqu66, lab_ylq, lab_money);
    }

private:
    Value prize_;
};

class XinZhengFuView : public zhengfuzhiluUI {
public:
    XinZhengFuView() {
        picture_.setPosition(view_model.x() - 60, view_model.y() + 40);
        redrawOn(Events::updata_zhengfu_infos, &XinZhengFuView::returnUPdata);
    }
    void opened() override {
        returnUPdata();
        SendEvent(Events::send_zhengfu_infos);
    }

private:
    void returnUPdata() {
        constexpr size_t inFirst = 4;
        const auto& tasks = session<Road>().getListRen().items();
        const Value& prizes = session<Road>().getListAwrd();
        std::vector<Value> first(tasks.begin(), tasks.begin() + std::min(inFirst, tasks.size()));
        list_renwu1.array<XinZhengFuList3>(std::vector<Value>(tasks.begin() + first.size(), tasks.end()));
        list_renwu.array<XinZhengFuList1>(std::move(first));
        list_jl.array<XinZhengFuListItem2>(std::vector<Value>(prizes.items().begin(), prizes.items().end()));
        constexpr double pitch = 144, gap = 16;
        constexpr size_t seen = 7;
        list_jl.x((width() - static_cast<double>(std::min(prizes.size(), seen)) * pitch + gap) / 2);
        if (!tasks.empty()) img_bt.skin(split(tasks[0]["image"].view(), ',').back());
        std::string featured = prizes[0].s("showitem");
        if (featured.empty()) return;
        auto parts = split(featured, ',');
        view_model.setSourcedata("effect", std::string(parts[0]), true);
        showIf(parts.size() > 1, picture_);
        if (parts.size() > 1) picture_.skin(parts[1]);
    }

    Image& picture_ = add<Image>();
};
const Registered<XinZhengFuView> zhengfuzhilu("zhengfuzhilu");
const Offer<&XinZhengFuMange::zhenfuDate> onBlackboard("GlobalVar");

}  // namespace
