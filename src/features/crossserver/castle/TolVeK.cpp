#include "features/crossserver/castle/TolVeK.h"

#include "base/lists.h"
#include "config/GlobalConfig.h"
#include "features/crossserver/castle/events.h"
#include "gamedata/DateUtil.h"
#include "gamedata/Definitions.h"
#include "gamedata/UserData.h"
#include "screens/hooks.h"
#include "screens/panels/rules.h"
#include "screens/widgets/events.h"
#include "script/Offer.h"
#include "world/entities/ThingUtil.h"
#include "world/entities/User.h"

namespace {

const Refusal sieges(Never, {newSiegeRanking, castleSiegeNews});

// Draws the names above all players again, because they show who belongs to the guild that holds the castle.
void UpTolvekUserFamlyName() {
    for (AnKind::Kind kind : {AnKind::USER, AnKind::PLAYER})
        for (Thing* user : ThingUtil::getThingsByKind(kind)) user->sprite.upDateName();
}

bool holdsCastle(int64_t guild) {
    const auto* castle = session().find<TolVeK>();
    if (!castle || !guild) return false;
    return guild == castle->owner.gonghuiID && !castle->owner.gonghuiName.empty();
}

}  // namespace

// Keeps what the server sends about the castle: its owner, the reward, and the state and ranking of the siege.
TolVeK::TolVeK() {
    reply(askCastle, *this, &TolVeK::onTolvekinfo);
    // The siege has begun or has reached another state, which lasts for some seconds.
    reply(siegeStateChanged, [this](const SiegeState& siege) {
        siegeEnds = GlobalConfig::secondsAfter(siege.timer);
        siegeState = siege.state;
        *isTolvek = siege.state == 0;
    });
    reply(claimCastleReward, [this] { isReceive = true; });
    // Another guild has taken the castle.
    reply(castleTaken, *this, &TolVeK::returnTolvekName);
    // The client ignores these two messages.
    reply(newSiegeRanking, [](const SiegeRanking&) {});
    reply(castleSiegeNews, [](int32_t) {});

    reply(siegeRankingChanged, [this](const SiegeRanking& result) {
        *ranking = result;
        SendEvent(Events::TOLVEK_RANK, result.rows, result.place, result.jifen);
    });
    // The server has sent how an officer of the owner looks.
    addEvent(Events::up_tolveka, &TolVeK::lookother);
    // Guilds can apply for a siege until this time.
    addEvent(Events::mayApply, [this](int32_t until) { applyTimer = until; });
    // The winner can claim a reward, so the state of the castle is asked for again.
    addEvent(Events::castleWon, [this] { requestTolvekinfo(); });
}

bool TolVeK::isOwn() const { return owner.gonghuiID && owner.gonghuiID == myself().familyId; }

void TolVeK::sendLookOther(int64_t officer) {
    if (officer) SendEvent(Events::s_lookother, officer, "wangchengzhengba");
}

void TolVeK::onTolvekinfo(const CastleRecord& record) {
    owner = record.owner;
    isReceive = record.isReceive;
    applyTimer = record.applyTimer;
    if (!owner.gonghuiName.empty()) UpTolvekUserFamlyName();
}

void TolVeK::returnTolvekName(const std::string& name, int64_t guild) {
    owner.gonghuiName = name;
    owner.gonghuiID = guild;
    SendEvent(Events::return_tolvekname);
    UpTolvekUserFamlyName();
}

// The server has sent how a role looks. This is kept if the role is an officer of the guild that holds the castle.
void TolVeK::lookother(std::shared_ptr<UsData> seen) {
    if (has(owner.getIdArr(), seen->id)) usDatas[seen->id] = seen;
}

WangchengGan::WangchengGan() {
    reply(Events::RECEIVE_WANGZUO_AWARD, [this] { start(); });
    reply(askThrone, [this](const ThroneRecord& throne) {
        ganType = any(throne.grades, [](const ThroneGrade& grade) {
            return grade.state == ThroneGrade::Claimable && !table("league_battle_award")[grade.num].isNull();
        });
    });
}

bool WangchengGan::tolvekGanBoo() const {
    const auto& castle = session<TolVeK>();
    return castle.isOwn() && !castle.isReceive;
}

static const Controller<TolVeK> tolVeK;
static const Controller<WangchengGan> dots;
static const Answer lords(Hooks::holdsCastle, holdsCastle);
// The red dot on the buttons that lead to the castle's window: the siege is running, or a reward can be claimed.
static const RedDot calls("wangchengzhengba", [] {
    return DateUtil::GongChengState() == DateUtil::Running || session<WangchengGan>().youshangGanBoo();
});
static const OfferAs onBlackboard("GlobalVar.istolvekjiangli", &TolVeK::isReceive);
