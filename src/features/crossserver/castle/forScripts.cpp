// For scripts: the members of TolVeK and WangchengGan, such as TolVeK.gonghuiName, the name of the castle's owner.
#include "config/GlobalConfig.h"
#include "features/crossserver/castle/TolVeK.h"
#include "gamedata/UserData.h"
#include "script/Offer.h"

namespace {

const Offer<&TolVeK::requestTolvekinfo, &TolVeK::sendReceive, &TolVeK::sendLookOther, &TolVeK::isReceive,
            &TolVeK::applyTimer, &WangchengGan::tolvekGanBoo, &WangchengGan::wangzuoGanBoo,
            &WangchengGan::youshangGanBoo>
    castleForScripts;
// The field is a template argument, so the lambda captures nothing. It looks up the owner in the
// session each time it runs, so a script reads the present owner even after the castle has changed
// hands.
template <auto field> auto ofOwner() {
    return Told{[] { return session<TolVeK>().owner.*field; }};
}
// A name that ends in "=" assigns: its function takes the new value and stores it in the session's
// object. The others only read.
const OfferAs siegeForScripts[] = {
    {"GlobalVar.isTolvek", Told{[]() -> Value {
         const auto& castle = session<TolVeK>();
         // Without an end time the script gets an empty value. Once an end is set it gets an
         // object even after that time has passed: a remainder of -3 is then given as 0.
         if (!castle.siegeEnds) return {};
         int32_t left = std::max(GlobalConfig::daojishi(castle.siegeEnds), 0);
         return Value::object({{"state", castle.siegeState}, {"timer", left}});
     }}},
    {"MapUtil.isTolvek", Told{[] { return *session<TolVeK>().isTolvek; }}},
    {"TolVeK.applyTimer=", [](int32_t until) { session<TolVeK>().applyTimer = until; }},
    {"TolVeK.gonghuiID", ofOwner<&GuoZhanTVKVO::gonghuiID>()},
    {"TolVeK.gonghuiName", ofOwner<&GuoZhanTVKVO::gonghuiName>()},
    {"TolVeK.huizhangID", ofOwner<&GuoZhanTVKVO::huizhangID>()},
    {"TolVeK.huizhangName", ofOwner<&GuoZhanTVKVO::huizhangName>()},
    {"TolVeK.fuhuizhang1ID", ofOwner<&GuoZhanTVKVO::fuhuizhang1ID>()},
    {"TolVeK.fuhuizhang2ID", ofOwner<&GuoZhanTVKVO::fuhuizhang2ID>()},
    {"TolVeK.zhanglao1ID", ofOwner<&GuoZhanTVKVO::zhanglao1ID>()},
    {"TolVeK.zhanglao2ID", ofOwner<&GuoZhanTVKVO::zhanglao2ID>()},
    {"TolVeK.usDatas", Told{[]() -> ScriptValue {
         // The map is built anew for each read, so entries that a script adds or removes don't
         // reach usDatas. Its keys are the ids as text, such as "1001" for 1001.
         auto officers = std::make_shared<ScriptMap>();
         for (const auto& [id, officer] : session<TolVeK>().usDatas)
             officers->set(std::to_string(id), toScript(officer));
         return ScriptValue(std::move(officers));
     }}},
    {"WangchengGan.ganType", Told{[] { return int{session<WangchengGan>().ganType}; }}},
    {"WangchengGan.ganType=", [](int32_t type) { session<WangchengGan>().ganType = type; }},
};

}  // namespace
