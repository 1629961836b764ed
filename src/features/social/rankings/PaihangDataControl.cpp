#include "features/social/rankings/messages.h"
#include "net/Asked.h"
#include "net/BaseControl.h"
#include "script/registry.h"

namespace {

constexpr int32_t lastPlace = 200;

// Screens that are about one ranking hear of its answers by events of their own.
template <class F> void forType(int32_t type, std::initializer_list<int32_t> types, F tell) {
    if (std::ranges::count(types, type)) tell();
}

// Asks the server for a page of a ranking, or for the player's own place in it.
class PaihangDataControl : public BaseControl {
public:
    PaihangDataControl() {
        addEvent("s_paihanglist", [this](int32_t type, int32_t minType, int32_t from, int32_t to) {
            if (from > lastPlace) return;
            lists_.add(type);
            con.Send(101401, RankingRequest{type, minType, from, to});
        });
        addEvent("s_myindex", [this](int32_t type, int32_t minType) {
            places_.add(type);
            con.Send(101402, type, minType);
        });
        reply(501401, *this, &PaihangDataControl::listCame);
        refused(501401, [this] { lists_.next(); });
        reply<Silent>(501402, *this, &PaihangDataControl::placeCame);
        refused<Silent>(501402, [this] { places_.next(); });
    }

private:
    void listCame(const Ranking& ranking) {
        int32_t type = lists_.next().value_or(0), total = ranking.total;
        const std::vector<Ranked>& rows = ranking.rows;
        forType(type, {11, 12}, [&] { SendEvent("baoshiorhunzhu_rank", rows); });
        forType(type, {5}, [&] { SendEvent("tongtiantalist", rows, total); });
        forType(type, {2, 6}, [&] { SendEvent("fencepaihang", rows); });
        forType(type, {16}, [&] { SendEvent("new_activityrank", rows); });
        forType(type, {15}, [&] { SendEvent("new_activitymeirank", rows); });
        forType(type, {10}, [&] { SendEvent("chognzhi_paihang", rows); });
        forType(type, {1, 2, 5}, [&] { SendEvent("new_activity_lvl_zl_h", rows, type); });
        if (type == 8) SendEvent("setPaihangJuanxian", rows);
        else SendEvent("setpaihang", rows, total);
    }

    void placeCame(const OwnRank& own) {
        int32_t type = places_.next().value_or(0);
        forType(type, {5}, [&] { SendEvent("tongtiantamyvo", own); });
        forType(type, {2, 6}, [&] { SendEvent("myfencepaihang", own); });
        forType(type, {10}, [&] { SendEvent("my_chognzhi_paihang", own); });
        forType(type, {16}, [&] { SendEvent("new_myactivityrank", own); });
        forType(type, {15}, [&] { SendEvent("new_myactivitymeirank", own); });
        SendEvent("Setmytop", own);
    }

    Asked<int32_t> lists_, places_;  // types of rankings
};
const Registered<PaihangDataControl> entered;

}  // namespace
