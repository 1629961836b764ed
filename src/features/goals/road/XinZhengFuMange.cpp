/*
 * Keeps the player's tasks and prizes on a road of stages, and derives from them the red dot, the
 * button's picture and whether the road is still running. 502501 replaces the whole state, while
 * 800905 changes the progress of one task. The tables list what a stage contains, and zhenfuDate_
 * is looked up by id for what is known of each entry.
 */
#include "features/goals/road/XinZhengFuMange.h"

#include "base/lists.h"
#include "features/goals/road/events.h"
#include "gamedata/DateUtil.h"
#include "gamedata/Definitions.h"
#include "gamedata/XinHuoDongGanS.h"
#include "screens/panels/buttons.h"
#include "screens/panels/MenuParams.h"
#include "screens/panels/rules.h"
#include "script/session.h"
#include "session/events.h"
#include "session/hud/events.h"

namespace {

const Refusal road(Silent, {502501});

}  // namespace

XinZhengFuMange::XinZhengFuMange() {
    request(Events::send_zhengfu_infos, 102501);
    request(Events::send_zhengfu_award, 102502);
    reply(502501, [this](const RoadState& state) { zhenfuDate_ = state, changed(); });
    reply(502502, [this] { start(); });
    reply(800905, [this](int32_t id, int64_t progress) {
        auto task = std::ranges::find(zhenfuDate_.info, id, &RoadTask::id);
        // A task not in the state yet is added as Open; for a known one only the number changes,
        // not its state.
        if (task == zhenfuDate_.info.end()) zhenfuDate_.info.push_back({id, progress, Open});
        else task->num = progress;
        changed();
        // What can be taken by now only the whole list tells.
        if (any(getListRen().items(), [&](auto& row) { return row.i("child") == id && isReached(row); })) start();
    });
}

void XinZhengFuMange::changed() {
    SendEvent(Events::updata_zhengfu_infos);
    if (!ZhenFuZhiluOver()) SendEvent(Events::up_zhengfuzhilu_botton, skin());
}

// Of the button on the main screen: each stage has its own.
std::string XinZhengFuMange::skin() const {
    std::string images = getListRen()[0].s("image");
    // Without a comma, find returns npos and the whole text is kept.
    return images.substr(0, images.find(','));
}

const Value& XinZhengFuMange::getListRen() const { return table("goal_award")["info"][zhenfuDate_.danwei]; }
const Value& XinZhengFuMange::getListAwrd() const { return table("goal_award")["award"][zhenfuDate_.danwei]; }

// The limit is one above kfDayNum(): at 2, tasks with an open_day up to 3 count.
bool XinZhengFuMange::hasDayCome(const Value& task) { return task.i("open_day") <= DateUtil::kfDayNum() + 1; }

// A negative number stands for the full amount: with an amount of 50, -1 becomes 50. A task
// without an entry has progress 0 and is Open.
RoadTask XinZhengFuMange::single(const Value& task) const {
    for (const RoadTask& known : zhenfuDate_.info)
        if (known.id == task.i("child")) return {known.id, known.num < 0 ? task.i("amount") : known.num, known.state};
    return {task.i("child"), 0, Open};
}

int32_t XinZhengFuMange::single2(const Value& prize) const {
    for (const RoadPrize& known : zhenfuDate_.award)
        if (known.id == prize.i("num")) return known.state;
    return Open;
}

bool XinZhengFuMange::ZhenFuZhiluOver() const {
    // The road can't end while a further stage has a row, even if this stage is finished.
    bool isLast = table("goal_award")["info"][zhenfuDate_.danwei + 1].isNull();
    return isLast && !any(getListRen().items(), [this](auto& task) { return single(task).state < Taken; }) &&
           !any(getListAwrd().items(), [this](auto& prize) { return single2(prize) < Taken; });
}

bool XinZhengFuMange::showGanBoo() const {
    return any(getListRen().items(),
               [this](auto& task) {
                   // Progress can reach the goal before the state says Claimable, so an Open task
                   // that is reached counts too. Prizes have no such progress and need the state
                   // itself.
                   RoadTask now = single(task);
                   return hasDayCome(task) && (now.state == Claimable || (now.state == Open && isReached(task)));
               }) ||
           any(getListAwrd().items(), [this](auto& prize) { return single2(prize) == Claimable; });
}

static const Controller<XinZhengFuMange> xinZhengFuMange;
static const Running runs(MenuParams::ZHENGFUZHILU, [] {
    return session<XinHuoDongGanS>().ActivityHave(XinHuoDongGanS::ZhengFuZhiLuId) &&
           !session<XinZhengFuMange>().ZhenFuZhiluOver();
});
static const RedDot roadWaits(MenuParams::ZHENGFUZHILU, [] { return session<XinZhengFuMange>().showGanBoo(); });
static const ButtonPicture stage(MenuParams::ZHENGFUZHILU, [] { return session<XinZhengFuMange>().skin(); });
