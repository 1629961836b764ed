#include "gamedata/Battlefield.h"
#include "gamedata/DateUtil.h"
#include "gamedata/Definitions.h"
#include "gamedata/Scenes.h"
#include "renwuyindao_shuiyuzhengfengUI.h"
#include "screens/widgets/Basebox.h"
#include "screens/widgets/Countdown.h"
#include "script/session.h"
#include "world/notices/events.h"

namespace {

// Beside the contest in which everybody fights for himself: what it brings, and how long it lasts.
class TaskGuideZhengfeng : public renwuyindao_shuiyuzhengfengUI {
public:
    TaskGuideZhengfeng() {
        const Value& terms = table("battle")[MAP_ZHENGFENG];
        img_wp1.show(terms["award1"][0].i());
        img_wp2.show(terms["award2"].i());
        click(but_tuichu, [] { SendEvent(Events::bigactivity_exit, true); });
        addEvent(Events::s_shuiyuzhenfengtime, &TaskGuideZhengfeng::updatetime);
    }
    void dataSource(const Value&) override {
        constexpr int32_t preparation = 110050;
        left_.stop();
        lab_time.text(fillIn(words_, {language(preparation)}));
        if (session<Battlefield>().left()) updatetime();
    }
    void removedFromStage() override { left_.stop(); }

private:
    void updatetime() {
        if (parent()) left_.start(session<Battlefield>().left());
    }

    const std::string words_ = lab_time.text();
    Countdown left_{lab_time, DateUtil::getPeriodTimes};
};

const Registered<TaskGuideZhengfeng> taskGuideZhengfeng;

}  // namespace
