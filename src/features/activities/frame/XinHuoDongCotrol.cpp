#include "base/clock.h"
#include "base/lists.h"
#include "features/activities/exclusive/events.h"
#include "features/activities/frame/events.h"
#include "features/activities/frame/messages.h"
#include "features/activities/merge/events.h"
#include "features/activities/recycle/events.h"
#include "features/activities/training/events.h"
#include "features/bosses/activities/events.h"
#include "features/companions/freeoutfits/events.h"
#include "features/draws/firstrecharge/events.h"
#include "features/draws/fund/events.h"
#include "features/draws/recharge/events.h"
#include "features/draws/wheel/events.h"
#include "features/goals/panels/events.h"
#include "features/opsactivities/blessing/events.h"
#include "gamedata/Definitions.h"
#include "gamedata/events.h"
#include "gamedata/Offers.h"
#include "net/BaseControl.h"
#include "net/ScriptRows.h"
#include "screens/Goal.h"
#include "screens/panels/ActivityMenu.h"
#include "screens/panels/events.h"
#include "screens/panels/MenuParams.h"
#include "script/registry.h"
#include "script/ScriptEvents.h"
#include "script/session.h"
#include "world/replication/events.h"

#include <deque>

namespace {

const Refusal rankings(Silent, {Events::send_xinhdrankdata});

using All = XinHuoDongGanS;

const ScriptEvent<int32_t, int32_t, bool> return_bossshousha("return_bossshousha");
const ScriptEvent<> shenqijihuo_updataGan("shenqijihuo_updataGan"), upbianqianglibao_info("upbianqianglibao_info");
const ScriptEvent<int32_t, int32_t, int32_t> return_licaitouzi_awardinfo("return_licaitouzi_awardinfo");

// Who hears that a claim was answered: by the activity, or by the window in which it was made.
struct Asker {
    int32_t id;
    EventOf<int32_t, int32_t, bool> event;
};
const std::pair<int32_t, EventOf<>> told[] = {{All::shenqiZuLing2Id, shenqijihuo_updataGan},
                                              {All::bianQiangId, upbianqianglibao_info},
                                              {All::MianFeiShiZhuangId, Events::mianfeishizhuangUpdate}};
const Asker byPanel[] = {{3, Events::return_hefuawarddata}, {4, Events::return_xinshouchong},
                         {5, Events::return_jingyansuff},   {6, return_bossshousha},
                         {8, Events::return_zhuanpan},      {9, Events::up_yuekadatas},
                         {10, Events::return_qmbosshddata}, {11, Events::up_rognyaozhuangbei_data},
                         {16, Events::return_nvshengdata},  {17, Events::return_zhuanxiangdata},
                         {20, Events::zanzhuchongzhi_info}};

// Learns from the server which activities run, and claims what they give.
class XinHuoDongCotrol : public BaseControl {
public:
    XinHuoDongCotrol() {
        addEvent(Events::send_xinhuodonglist, &XinHuoDongCotrol::ask);
        addEvent(Events::send_hdawarddata, [this](int32_t hid, int32_t row, int32_t ptype) {
            claims_.push_back({hid, row, ptype});
            con.Send(claimActivity, ActivityClaim{hid, row});
        });
        reply(Events::send_god_money_alljilu, [this](const std::vector<ActivityRecords>& all) {
            records = all;
            SendEvent(Events::up_yijiejilu_data);
            SendEvent(Events::r_huishouactivityjilu, recordsOf(All::HuiShouId));
        });
        reply(Events::send_xinhdrankdata, *this, &XinHuoDongCotrol::ranked);
        reply(listActivities, *this, &XinHuoDongCotrol::listCame);
        reply(listActivities, [](const Asked<ActivityAsk>&, Asked<int32_t> panelType) {
            if (panelType == All::Merge) SendEvent(Events::return_hefuxinlist);
        });
        reply(claimActivity, *this, &XinHuoDongCotrol::claimed);
        failed(claimActivity, [this] {
            if (claims_.empty()) return;
            int32_t hid = claims_.front().hid;
            claims_.pop_front();
            start();  // somebody else may have had the last one
            SendEvent(Events::claimFailed, hid);
        });
        doLoop(1000, &XinHuoDongCotrol::countSeconds);
    }
    void start() override { ask({}, {}); }

    std::vector<ActivityRecords> records;

private:
    void ask(std::optional<int32_t> panelType, const std::optional<std::vector<ActivityTag>>& of) {
        ActivityAsk asked{panelType.value_or(0) > 0};
        for (ActivityTag one : of.value_or(std::vector<ActivityTag>())) asked.ids.push_back(one.hid);
        con.Send(listActivities, asked, Aside{panelType.value_or(0)});
    }

    void listCame(const ActivityList& list) {
        if (!list.addsTo) all_.isDispose();
        for (const XinHuoDong& activity : list.activities) all_.keeyAwardDic(activity);
        keepSpecial(list.special);
        SendEvent(Events::return_xinhuodonglist);
        if (!list.addsTo) SendEvent(Events::activitiesRenewed);
        for (const XinHuoDong& activity : list.activities)
            if (list.addsTo) changed(activity.hdId);
        changed();
        tellRunning();
    }
    // For whoever shows something of his own while they go on.
    void tellRunning() {
        auto tell = [](bool runs, EventOf<> event) {
            if (runs) SendEvent(event);
        };
        bool hasArtifacts = !all_.isAllTaken(All::shenqiZuLing2Id);
        tell(!Offers::ZhuanPanOver(), Events::updata_choujiang_botton);
        tell(all_.ActivityHave(All::ZhengFuZhiLuId), Events::updata_zhengfu_botton);
        tell(all_.ActivityHave(All::ShenZhuangId), Events::up_shenzhuang_botton);
        tell(all_.ActivityHave(All::dayChongzhiId), Events::xinchangedaychong);
        SendEvent(hasArtifacts ? Events::upyoushangshenqi_zuling2 : Events::upshenqijihuo_data);
    }

    void claimed(const ActivityClaimed& answer) {
        int32_t hid = answer.activity.hdId;
        all_.keeyAwardDic(answer.activity);
        keepSpecial(answer.special);
        changed();
        auto found = std::ranges::find(claims_, hid, &Claim::hid);
        if (found == claims_.end()) {
            SendEvent(Events::return_xinhuodonglist);
            return changed(hid);
        }
        auto [_, row, panelType] = *found;
        claims_.erase(found);
        for (const auto& [id, event] : told)
            if (id == hid) SendEvent(event);
        if (hid == All::tzilc) return SendEvent(return_licaitouzi_awardinfo, hid, row, panelType);
        if (hid == All::XinShouChongId) return SendEvent(Events::return_xinshouchong, hid, row, true);
        for (const Asker& asker : byPanel)
            if (asker.id == panelType) return SendEvent(asker.event, hid, row, true);
        SendEvent(Events::return_hdawarddata, hid, row, true);
    }
    // The player has claimed nothing of it. Some groups tell so in the words of a claim.
    static void changed(int32_t hid) {
        constexpr int32_t alike[] = {All::Goddess, All::Exclusive, All::Sponsor};
        int32_t group = table("activity_info")[hid].i("panel_type");
        for (const Asker& asker : byPanel)
            if (asker.id == group && has(alike, group)) return SendEvent(asker.event, hid, 0, false);
        SendEvent(Events::activityChanged, hid);
    }

    void keepSpecial(const std::vector<XinHuoDong::Row>& values) {
        for (const XinHuoDong::Row& value : values) all_.teshu[value.index] = value.value;
        counted_ = CacheTimer::time;  // it mustn't be ahead of the server, which would refuse him
    }

    static void changed() { SendEvent(Events::up_touziyuekadatas); }

    void ranked(const ActivityRanking& answer, Asked<int32_t> /*kind*/, Asked<int32_t> id) {
        XinHuoDongGanS::Ranking ranking{{}, answer.amounts};
        for (size_t at = 0, end = 0; end != std::string::npos; at = end + 2) {
            end = answer.names.find("&&", at);
            std::string entry = answer.names.substr(at, end == std::string::npos ? end : end - at);
            ranking.arrname.push_back(entry.substr(0, entry.find('|')));
        }
        all_.keepRank(id, std::move(ranking));
        for (auto event : {Events::retd_xinhdrankdata, Events::up_hefurank_huodong, Events::up_zhuanxiang_huodong})
            SendEvent(event, id);
    }

    // The reward for being online counts by itself between two answers, also in the background.
    void countSeconds() {
        auto passed = static_cast<int32_t>((CacheTimer::time - counted_) / 1000);
        counted_ += passed * 1000;
        if (all_.ActivityHave(All::zaixian)) all_.teshu[All::OnlineSeconds] += passed;
    }

    XinHuoDongGanS& all_ = session<XinHuoDongGanS>();
    struct Claim {
        int32_t hid, row, panelType;
    };
    // Not answered yet. The server tells of activities under the same number by itself, so an answer goes by what it
    // is about; a refusal is that of the oldest.
    std::deque<Claim> claims_;
    double counted_ = CacheTimer::time;  // up to there
};
const Controller<XinHuoDongCotrol> xinHuoDongCotrol;
// The bosses that all players hunt stand among the tasks, too.
const Goal hunted(TaskDataManager::Task_Boss, []() -> std::optional<GoalState> {
    const auto& all = session<All>();
    if (all.isAllTaken(All::QuanBossId)) return {};
    return GoalState{.state = all.isAnyDue(All::QuanBossId) ? TaskTrackItemVO::DELIVER : 0};
});

// To scripts a claim and its answer are records.
const ScriptRecord claim({"send_hdawarddata", "return_licaitouzi_awardinfo"}, {"hid", "index", "ptype"});
const ScriptRecord answer({"return_hdawarddata", "return_hefuawarddata", "return_jingyansuff", "return_nvshengdata",
                           "return_qmbosshddata", "return_xinshouchong", "return_zhuanpan", "return_zhuanxiangdata",
                           "up_liangxuchongzhi2", "up_rognyaozhuangbei_data", "up_yuekadatas", "zanzhuchongzhi_info",
                           "return_bossshousha"},
                          {"hid", "index", "iaw"});

// For scripts.
const ScriptNews<> exclusive("RETURN_SINGLELIST_ZX", listActivities,
                             [](const Asked<ActivityAsk>&, Asked<int32_t> panelType) {
                                 return panelType == All::Exclusive;
                             });
const ScriptNews<> levelGifts[] = {{"uplevelgift_info", {listActivities}},
                                   {"uplevelgift_info", claimActivity,
                                    [](const ActivityClaimed& claim) { return claim.activity.hdId == All::DengjiId; }}};

}  // namespace

std::vector<ActivityRecord> recordsOf(int32_t type) {
    const ActivityRecords* one = findIn(session<XinHuoDongCotrol>().records, type, &ActivityRecords::type);
    return one ? one->records : std::vector<ActivityRecord>();
}
