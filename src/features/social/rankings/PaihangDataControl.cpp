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

constexpr int32_t lastPlace = 200;
constexpr int32_t ofTower = 5, ofGifts = 8, contests[] = {1, 2, ofTower};  // types of rankings

// Scripts read in each row of which ranking it is. That of his own place has no second value.
void addType(const ScriptArgs& values) {
    const ScriptValue& last = values.back();  // the type, what was asked, or his place in the tower
    ScriptValue asked = last.get("type"), type = last.isNumber() ? last : asked.isUndefined() ? ofTower : asked;
    ScriptDetails::each(values[0], [&](ScriptObject& row, int) {
        row.set("type", type);
        if (!row.has("value2")) row.set("value2", 0);
    });
}
// They hear of some by names of their own.
template <class T> struct OfType : ScriptEvent<T, int32_t> {
    explicit OfType(std::string_view name) : ScriptEvent<T, int32_t>(name) { ScriptDetails({name}, addType); }
};
using Rows = OfType<std::vector<Ranked>>;
using Own = OfType<OwnRank>;
struct Single {
    int32_t type;
    Rows list;
    std::optional<Own> own{};
};
const Single singles[] = {{2, Rows("fencepaihang"), Own("myfencepaihang")},
                          {6, Rows("fencepaihang"), Own("myfencepaihang")},
                          {ofGifts, Rows("setPaihangJuanxian")},
                          {10, Rows("chognzhi_paihang"), Own("my_chognzhi_paihang")},
                          {11, Rows("baoshiorhunzhu_rank")},
                          {12, Rows("baoshiorhunzhu_rank")},
                          {15, Rows("new_activitymeirank"), Own("new_myactivitymeirank")},
                          {16, Rows("new_activityrank"), Own("new_myactivityrank")}};
const Rows new_activity_lvl_zl_h("new_activity_lvl_zl_h");

// Asks the server for a page of a ranking, or for the player's own place in it.
class PaihangDataControl : public BaseControl {
public:
    PaihangDataControl() {
        addEvent(Events::s_paihanglist, [this](const RankingRequest& wanted) {
            if (wanted.from <= lastPlace) con.Send(listRanking, wanted);
        });
        reply(listRanking, [](const Ranking& ranking, const Asked<RankingRequest>& asked) {
            for (const Single& single : singles)
                if (single.type == asked->type) SendEvent(single.list, ranking.rows, asked->type);
            if (asked->type == ofTower) SendEvent(Events::tongtiantalist, ranking.rows, ranking.total, asked);
            if (has(contests, asked->type)) SendEvent(new_activity_lvl_zl_h, ranking.rows, asked->type);
            if (asked->type != ofGifts) SendEvent(Events::setpaihang, ranking.rows, ranking.total, asked);
        });
        reply(Events::s_myindex, [](const OwnRank& own, Asked<int32_t> type, Asked<int32_t>) {
            for (const Single& single : singles)
                if (single.type == type && single.own) SendEvent(*single.own, own, type);
            if (type == ofTower) SendEvent(Events::tongtiantamyvo, own);
            SendEvent(Events::Setmytop, own, type);
        });
    }
};
const Controller<PaihangDataControl> paihangDataControl;
const ScriptDetails types({"setpaihang", "tongtiantalist", "Setmytop", "tongtiantamyvo"}, addType);
const OfferAs requests[] = {{"PaihangDataControl.s_list",
                             [](int32_t type, int32_t minType, int32_t from, int32_t to) {
                                 SendEvent(Events::s_paihanglist, {type, minType, from, to});
                             }},
                            {"PaihangDataControl.getMyTop",
                             [](int32_t type, int32_t minType) { SendEvent(Events::s_myindex, type, minType); }}};

}  // namespace
