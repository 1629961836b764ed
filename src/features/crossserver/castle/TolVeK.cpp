#include "features/crossserver/castle/TolVeK.h"

#include "base/lists.h"
#include "config/GlobalConfig.h"
#include "features/crossserver/castle/events.h"
#include "gamedata/DateUtil.h"
#include "gamedata/Definitions.h"
#include "gamedata/UserData.h"
#include "screens/panels/rules.h"
#include "screens/widgets/events.h"
#include "script/Offer.h"
#include "script/Script.h"
#include "world/entities/ThingUtil.h"
#include "world/entities/User.h"

namespace {

const Refusal sieges(Never, {801123, 801124});

void UpTolvekUserFamlyName() {
    for (AnKind::Kind kind : {AnKind::USER, AnKind::PLAYER})
        for (Thing* user : ThingUtil::getThingsByKind(kind)) user->sprite.upDateName();
}

bool holdsCastle(int64_t guild) {
    const auto* castle = session().find<TolVeK>();
    return castle && guild && guild == castle->owner.gonghuiID && !castle->owner.gonghuiName.empty();
}

}  // namespace

TolVeK::TolVeK() {
    reply(500547, *this, &TolVeK::onTolvekinfo);
    reply(500530, [this](const SiegeState& siege) { siegeEnds = GlobalConfig::secondsAfter(siege.timer); });
    reply(500633, [this] { isReceive = true; });
    reply(801307, *this, &TolVeK::returnTolvekName);
    reply(801123, [](const SiegeRanking&) {});
    reply(801124, [](int32_t) {});
    reply(801125, [this](const SiegeRanking& now) { *ranking = now, SendEvent(Events::TOLVEK_RANK, now); });
    addEvent(Events::up_tolveka, &TolVeK::lookother);
    addEvent(Events::castleWon, [this] { requestTolvekinfo(); });  // there is a reward for holding it
}

bool TolVeK::isOwn() const { return owner.gonghuiID && owner.gonghuiID == myself().familyId; }

void TolVeK::sendLookOther(int64_t officer) {
    if (officer) SendEvent(Events::s_lookother, officer, "wangchengzhengba");
}

void TolVeK::onTolvekinfo(const CastleRecord& record) {
    owner = record.owner, isReceive = record.isReceive;
    if (!owner.gonghuiName.empty()) UpTolvekUserFamlyName();
}

void TolVeK::returnTolvekName(const std::string& name, int64_t guild) {
    owner.gonghuiName = name, owner.gonghuiID = guild;
    SendEvent(Events::return_tolvekname);
    UpTolvekUserFamlyName();
}

void TolVeK::lookother(std::shared_ptr<UsData> seen) {
    if (has(owner.getIdArr(), seen->id)) usDatas[seen->id] = seen;
}

WangchengGan::WangchengGan() {
    reply(501821, [this](const ThroneRecord& throne) {
        ganType = any(throne.grades, [](const ThroneGrade& grade) {
            return grade.state == ThroneGrade::Claimable && !table("league_battle_award")[grade.num].isNull();
        });
    });
}

bool WangchengGan::tolvekGanBoo() const {
    const auto& castle = session<TolVeK>();
    return castle.isOwn() && !castle.isReceive;
}

// For scripts: GlobalVar.tolvek.gonghuiName.
static const Offer<&TolVeK::requestTolvekinfo, &TolVeK::sendReceive, &TolVeK::sendLookOther, &TolVeK::isReceive,
                   &WangchengGan::tolvekGanBoo, &WangchengGan::wangzuoGanBoo, &WangchengGan::youshangGanBoo>
    castleForScripts;
template <auto field> static auto ofOwner() {
    return Told{[] { return session<TolVeK>().owner.*field; }};
}
static const OfferAs siegeForScripts[] = {
    {"GlobalVar.tolvek", Told{[] { return Script::getDef("TolVeK"); }}},
    {"GlobalVar.isTolvek", Told{[]() -> Value {
         int32_t ends = session<TolVeK>().siegeEnds;
         return ends ? Value::object({{"timer", std::max(GlobalConfig::daojishi(ends), 0)}}) : Value();
     }}},
    {"TolVeK.gonghuiID", ofOwner<&GuoZhanTVKVO::gonghuiID>()},
    {"TolVeK.gonghuiName", ofOwner<&GuoZhanTVKVO::gonghuiName>()},
    {"TolVeK.huizhangID", ofOwner<&GuoZhanTVKVO::huizhangID>()},
    {"TolVeK.huizhangName", ofOwner<&GuoZhanTVKVO::huizhangName>()},
    {"TolVeK.fuhuizhang1ID", ofOwner<&GuoZhanTVKVO::fuhuizhang1ID>()},
    {"TolVeK.fuhuizhang2ID", ofOwner<&GuoZhanTVKVO::fuhuizhang2ID>()},
    {"TolVeK.zhanglao1ID", ofOwner<&GuoZhanTVKVO::zhanglao1ID>()},
    {"TolVeK.zhanglao2ID", ofOwner<&GuoZhanTVKVO::zhanglao2ID>()},
    {"TolVeK.usDatas", Told{[]() -> ScriptValue {
         auto officers = std::make_shared<ScriptMap>();
         for (const auto& [id, officer] : session<TolVeK>().usDatas)
             officers->set(std::to_string(id), toScript(officer));
         return ScriptValue(std::move(officers));
     }}},
    {"WangchengGan.ganType", Told{[] { return int{session<WangchengGan>().wangzuoGanBoo()}; }}},
};
static const Controller<TolVeK> tolVeK;
static const Controller<WangchengGan> dots;
static const Answer lords(User::holdsCastle, holdsCastle);
// While the siege runs, and for what it has brought.
static const RedDot calls("wangchengzhengba", [] {
    return DateUtil::GongChengState() == DateUtil::Running || session<WangchengGan>().youshangGanBoo();
});
