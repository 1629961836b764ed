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

// Windows that show a single group of activities have their own event for answers to claims. `id` is the group.
struct GroupEvent {
    int32_t id;
    EventOf<int32_t, int32_t, bool> event;
};
const GroupEvent groupEvents[] = {
    {All::Merge, Events::return_hefuawarddata},  {All::FirstRecharge, Events::return_xinshouchong},
    {All::Training, Events::return_jingyansuff}, {All::BossFirstKill, return_bossshousha},
    {All::IngotWheel, Events::return_zhuanpan},  {All::GrowthFund, Events::up_yuekadatas},
    {All::AllBoss, Events::return_qmbosshddata}, {All::Honour, Events::up_rognyaozhuangbei_data},
    {All::Goddess, Events::return_nvshengdata},  {All::Exclusive, Events::return_zhuanxiangdata},
    {All::Sponsor, Events::zanzhuchongzhi_info}};
// Events that are sent in addition when a reward of this activity was claimed.
const std::pair<int32_t, EventOf<>> activityEvents[] = {{All::shenqiZuLing2Id, shenqijihuo_updataGan},
                                                        {All::bianQiangId, upbianqianglibao_info},
                                                        {All::MianFeiShiZhuangId, Events::mianfeishizhuangUpdate}};

// Keeps the list of running activities, and sends claims of their rewards to the server.
class XinHuoDongCotrol : public BaseControl {
public:
    XinHuoDongCotrol() {
        // Orders of windows and scripts: ask for the list, and claim a reward.
        addEvent(Events::send_xinhuodonglist, &XinHuoDongCotrol::ask);
        addEvent(Events::send_hdawarddata, [this](int32_t hid, int32_t row, int32_t ptype) {
            claims_.push_back({hid, row, ptype});
            con.Send(claimActivity, ActivityClaim{hid, row});
        });
        // Answers of the server.
        reply(listActivities, *this, &XinHuoDongCotrol::keepList);
        reply(listActivities, [](const Asked<ActivityAsk>&, Asked<int32_t> panelType) {
            if (panelType == All::Merge) SendEvent(Events::return_hefuxinlist);
        });
        reply(claimActivity, *this, &XinHuoDongCotrol::finishClaim);
        failed(claimActivity, [this] { failOldestClaim(); });
        reply(Events::send_god_money_alljilu, *this, &XinHuoDongCotrol::keepRecords);
        reply(Events::send_xinhdrankdata, *this, &XinHuoDongCotrol::keepRanking);
        doLoop(1000, &XinHuoDongCotrol::countSeconds);
    }
    void start() override { ask({}, {}); }

    std::vector<ActivityRecords> records;

private:
    struct Claim {
        int32_t hid, row, panelType;
    };

    // Asks for all activities, or for those in `activities`. The answer's handler also gets `panelType`.
    void ask(std::optional<int32_t> panelType, const std::optional<std::vector<ActivityTag>>& activities) {
        ActivityAsk request{panelType.value_or(0) > 0};
        for (ActivityTag activity : activities.value_or(std::vector<ActivityTag>()))
            request.ids.push_back(activity.hid);
        con.Send(listActivities, request, Aside{panelType.value_or(0)});
    }

    void keepList(const ActivityList& list) {
        bool isComplete = !list.addsTo;
        if (isComplete) all_.isDispose();
        for (const XinHuoDong& activity : list.activities) all_.keeyAwardDic(activity);
        keepSpecial(list.special);
        SendEvent(Events::return_xinhuodonglist);
        if (isComplete) SendEvent(Events::activitiesRenewed);
        else
            for (const XinHuoDong& activity : list.activities) reportChange(activity.hdId);
        SendEvent(Events::up_touziyuekadatas);
        reportRunning();
    }
    // Tells scripts which of the activities with buttons of their own are running.
    void reportRunning() {
        if (!Offers::ZhuanPanOver()) SendEvent(Events::updata_choujiang_botton);
        if (all_.ActivityHave(All::ZhengFuZhiLuId)) SendEvent(Events::updata_zhengfu_botton);
        if (all_.ActivityHave(All::ShenZhuangId)) SendEvent(Events::up_shenzhuang_botton);
        if (all_.ActivityHave(All::dayChongzhiId)) SendEvent(Events::xinchangedaychong);
        bool hasArtifacts = !all_.isAllTaken(All::shenqiZuLing2Id);
        SendEvent(hasArtifacts ? Events::upyoushangshenqi_zuling2 : Events::upshenqijihuo_data);
    }

    void failOldestClaim() {
        if (claims_.empty()) return;
        int32_t hid = claims_.front().hid;
        claims_.pop_front();
        start();  // another player may have got the last reward
        SendEvent(Events::claimFailed, hid);
    }
    // The server also sends this message when the state of an activity has changed without a claim of the player.
    void finishClaim(const ActivityClaimed& answer) {
        int32_t hid = answer.activity.hdId;
        all_.keeyAwardDic(answer.activity);
        keepSpecial(answer.special);
        SendEvent(Events::up_touziyuekadatas);
        auto claim = std::ranges::find(claims_, hid, &Claim::hid);
        if (claim == claims_.end()) {
            SendEvent(Events::return_xinhuodonglist);  // renews windows and red dots
            return reportChange(hid);
        }
        Claim answered = *claim;
        claims_.erase(claim);
        reportClaim(answered);
    }
    static void reportClaim(const Claim& claim) {
        auto [hid, row, panelType] = claim;
        for (const auto& [id, event] : activityEvents)
            if (id == hid) SendEvent(event);
        if (hid == All::tzilc) return SendEvent(return_licaitouzi_awardinfo, hid, row, panelType);
        if (hid == All::XinShouChongId) return SendEvent(Events::return_xinshouchong, hid, row, true);
        for (const GroupEvent& group : groupEvents)
            if (group.id == panelType) return SendEvent(group.event, hid, row, true);
        SendEvent(Events::return_hdawarddata, hid, row, true);
    }
    // The state of an activity has changed without a claim. The windows of some groups hear this by the same event as
    // the answers to claims.
    static void reportChange(int32_t hid) {
        constexpr int32_t groupsWithClaimEvent[] = {All::Goddess, All::Exclusive, All::Sponsor};
        int32_t panelType = table("activity_info")[hid].i("panel_type");
        for (const GroupEvent& group : groupEvents)
            if (group.id == panelType && has(groupsWithClaimEvent, panelType))
                return SendEvent(group.event, hid, 0, false);
        SendEvent(Events::activityChanged, hid);
    }

    void keepSpecial(const std::vector<XinHuoDong::Row>& values) {
        for (const XinHuoDong::Row& value : values) all_.teshu[value.index] = value.value;
        countedUntil_ = CacheTimer::time;  // countSeconds() goes on from the server's number
    }

    void keepRecords(const std::vector<ActivityRecords>& newRecords) {
        records = newRecords;
        SendEvent(Events::up_yijiejilu_data);
        SendEvent(Events::r_huishouactivityjilu, recordsOf(All::HuiShouId));
    }
    // Takes the players' names from a text such as "name|text&&name|text", and tells the pages that show rankings.
    void keepRanking(const ActivityRanking& answer, Asked<int32_t> /*kind*/, Asked<int32_t> id) {
        constexpr std::string_view separator = "&&";
        XinHuoDongGanS::Ranking ranking{{}, answer.amounts};
        size_t begin = 0, end = 0;
        while (end != std::string::npos) {
            end = answer.names.find(separator, begin);
            std::string entry = answer.names.substr(begin, end == std::string::npos ? end : end - begin);
            ranking.arrname.push_back(entry.substr(0, entry.find('|')));
            begin = end + separator.size();
        }
        all_.keepRank(id, std::move(ranking));
        for (auto event : {Events::retd_xinhdrankdata, Events::up_hefurank_huodong, Events::up_zhuanxiang_huodong})
            SendEvent(event, id);
    }

    // Counts the time for the online rewards. The server sends it only from time to time.
    void countSeconds() {
        auto passedSeconds = static_cast<int32_t>((CacheTimer::time - countedUntil_) / 1000);
        countedUntil_ += passedSeconds * 1000;
        if (all_.ActivityHave(All::zaixian)) all_.teshu[All::OnlineSeconds] += passedSeconds;
    }

    XinHuoDongGanS& all_ = session<XinHuoDongGanS>();
    // Claims without an answer yet. An answer belongs to the claim for the same activity, a refusal to the oldest
    // claim.
    std::deque<Claim> claims_;
    double countedUntil_ = CacheTimer::time;  // in milliseconds
};
const Controller<XinHuoDongCotrol> xinHuoDongCotrol;
// The activity for killing bosses is also shown in the list of tasks.
const Goal bossKills(TaskDataManager::Task_Boss, []() -> std::optional<GoalState> {
    const auto& all = session<All>();
    if (all.isAllTaken(All::QuanBossId)) return {};
    return GoalState{.state = all.isAnyDue(All::QuanBossId) ? TaskTrackItemVO::DELIVER : 0};
});

// Scripts get the values of these events as records with the given fields.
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
    const ActivityRecords* found = findIn(session<XinHuoDongCotrol>().records, type, &ActivityRecords::type);
    return found ? found->records : std::vector<ActivityRecord>();
}
