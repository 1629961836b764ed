#include "features/crossserver/castle/GuoZhanControl.h"

#include "features/crossserver/season/messages.h"
#include "gamedata/Scenes.h"
#include "script/Offer.h"
#include "script/registry.h"

namespace {

const Refusal league(Silent, {askCastleLord});
const Refusal leagueAlways(Never, {leagueTimeChanged});

}  // namespace

GuoZhanControl::GuoZhanControl() {
    reply(leagueTimeChanged, [this](const LeagueTime& time) {
        openTime = time.openTime;
        servers.insert(servers.end(), time.servers.begin(), time.servers.end());
    });
    reply(askCastleLord, [this](const GuoZhanTVKVO& owner) { tolvekvo = owner; });
    // The answer belongs to the season. Only its first number is read here, the time for which servers are connected.
    reply(listFinalists, [this](const Message& answer) { lianFuTime = Reader(answer.body).get<int32_t>(); });
    reply(askCastleEntries, [](const std::vector<LeagueLevel>&) {});
}

namespace {

const Controller<GuoZhanControl> guoZhanControl;

// For scripts.
const Offer<&GuoZhanControl::s_tolvekBazhu, &GuoZhanControl::send_exitTolVeK, &GuoZhanControl::send_dengjidata,
            &GuoZhanControl::send_GuoZhanRefreshShangCheng, &GuoZhanControl::send_GuoZhanBuyShangCheng,
            &GuoZhanControl::send_GuoZhanJiFen, &GuoZhanControl::send_ShengWangData, &GuoZhanControl::openTime,
            &GuoZhanControl::lianFuTime, &GuoZhanControl::servers, &GuoZhanControl::tolvekvo>
    rows;
const OfferAs moreOfLeague[] = {
    {"GuoZhanControl.GuoZhanMapId", Told{[] {
         std::vector<int32_t> maps;
         for (int32_t map = MAP_GUOZHAN_MIN; map <= MAP_GUOZHAN_MAX; ++map) maps.push_back(map);
         return maps;
     }}},
    // The game has no war of leagues yet, so these answers are fixed.
    {"GuoZhanControl.isTvkOpen", [] { return false; }},
    {"GuoZhanControl.getTvkOpenTime", [] { return 0; }},
    {"GuoZhanControl.getEnterScid", [] { return -1; }},
    {"GuoZhanControl.getHefuispIndex", [] { return -1; }},
};

}  // namespace
