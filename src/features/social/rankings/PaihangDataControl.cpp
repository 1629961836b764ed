#include "base/lists.h"
#include "features/dungeons/tower/events.h"
#include "features/social/rankings/events.h"
#include "features/social/rankings/messages.h"
#include "net/BaseControl.h"
#include "script/Offer.h"
#include "script/registry.h"
#include "script/ScriptDetails.h"
#include "script/ScriptEvents.h"

namespace {

const Refusal rankingPlaces(Silent, {Events::s_myindex});

constexpr int32_t lastPlace = 200;  // the server keeps no more places
// Types of rankings.
constexpr int32_t levels = 1, power = 2, tower = 5, gifts = 8;

// The type of the ranking to which an event belongs. Most events have it as their last value, or in the request that is
// their last value. Only the events of the tower don't have it.
ScriptValue typeOf(const ScriptArgs& values) {
    const ScriptValue& last = values.back();
    if (last.isNumber()) return last;
    ScriptValue typeOfRequest = last.get("type");
    return typeOfRequest.isUndefined() ? ScriptValue(tower) : typeOfRequest;
}

// Scripts find the type of the ranking in each row. They also expect a second value, which the row with the player's
// own place doesn't have.
void addFields(const ScriptArgs& values) {
    ScriptValue type = typeOf(values);
    ScriptDetails::each(values[0], [&](ScriptObject& row, int) {
        row.set("type", type);
        if (!row.has("value2")) row.set("value2", 0);
    });
}

// Scripts have events of their own for some types of rankings: one for the list, and some also for the player's own
// place.
template <class T> struct OfType : ScriptEvent<T, int32_t> {
    explicit OfType(std::string_view name) : ScriptEvent<T, int32_t>(name) { ScriptDetails({name}, addFields); }
};
using Rows = OfType<std::vector<Ranked>>;
using Own = OfType<OwnRank>;
struct EventsOfType {
    int32_t type;
    Rows list;
    std::optional<Own> ownPlace{};
};
const EventsOfType eventsOfTypes[] = {{power, Rows("fencepaihang"), Own("myfencepaihang")},
                                      {6, Rows("fencepaihang"), Own("myfencepaihang")},
                                      {gifts, Rows("setPaihangJuanxian")},
                                      {10, Rows("chognzhi_paihang"), Own("my_chognzhi_paihang")},
                                      {11, Rows("baoshiorhunzhu_rank")},
                                      {12, Rows("baoshiorhunzhu_rank")},
                                      {15, Rows("new_activitymeirank"), Own("new_myactivitymeirank")},
                                      {16, Rows("new_activityrank"), Own("new_myactivityrank")}};
const Rows new_activity_lvl_zl_h("new_activity_lvl_zl_h");

// Requests pages of rankings, and the player's own place in them. All screens with rankings use it.
class PaihangDataControl : public BaseControl {
public:
    PaihangDataControl() {
        addEvent(Events::s_paihanglist, [this](const RankingRequest& request) {
            if (request.from <= lastPlace) con.Send(listRanking, request);
        });
        reply(listRanking, *this, &PaihangDataControl::showPage);
        reply(Events::s_myindex, *this, &PaihangDataControl::showOwnPlace);
    }

private:
    void showPage(const Ranking& ranking, const Asked<RankingRequest>& request) {
        int32_t type = request->type;
        for (const EventsOfType& events : eventsOfTypes)
            if (events.type == type) SendEvent(events.list, ranking.rows, type);
        if (type == tower) SendEvent(Events::tongtiantalist, ranking.rows, ranking.total, request);
        constexpr int32_t contests[] = {levels, power, tower};
        if (has(contests, type)) SendEvent(new_activity_lvl_zl_h, ranking.rows, type);
        if (type != gifts) SendEvent(Events::setpaihang, ranking.rows, ranking.total, request);
    }
    void showOwnPlace(const OwnRank& own, Asked<int32_t> type, Asked<int32_t>) {
        for (const EventsOfType& events : eventsOfTypes)
            if (events.type == type && events.ownPlace) SendEvent(*events.ownPlace, own, type);
        if (type == tower) SendEvent(Events::tongtiantamyvo, own);
        SendEvent(Events::Setmytop, own, type);
    }
};
const Controller<PaihangDataControl> paihangDataControl;
const ScriptDetails types({"setpaihang", "tongtiantalist", "Setmytop", "tongtiantamyvo"}, addFields);
const OfferAs requests[] = {{"PaihangDataControl.s_list",
                             [](int32_t type, int32_t minType, int32_t from, int32_t to) {
                                 SendEvent(Events::s_paihanglist, {type, minType, from, to});
                             }},
                            {"PaihangDataControl.getMyTop",
                             [](int32_t type, int32_t minType) { SendEvent(Events::s_myindex, type, minType); }}};

}  // namespace
