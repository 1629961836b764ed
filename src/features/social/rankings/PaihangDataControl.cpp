#include "features/dungeons/tower/events.h"
#include "features/social/rankings/events.h"
#include "features/social/rankings/messages.h"
#include "net/Asked.h"
#include "net/BaseControl.h"
#include "script/registry.h"

namespace {

constexpr int32_t lastPlace = 200;
constexpr int32_t ofTower = 5, ofDonations = 8;  // types of rankings

// Asks the server for a page of a ranking, or for the player's own place in it.
class PaihangDataControl : public BaseControl {
public:
    PaihangDataControl() {
        addEvent(Events::s_paihanglist, [this](int32_t type, int32_t minType, int32_t from, int32_t to) {
            if (from > lastPlace) return;
            lists_.add(type);
            con.Send(101401, RankingRequest{type, minType, from, to});
        });
        addEvent(Events::s_myindex, [this](int32_t type, int32_t minType) {
            places_.add(type);
            con.Send(101402, type, minType);
        });
        reply(501401, *this, &PaihangDataControl::listCame);
        refused(501401, [this] { lists_.next(); });
        reply<Silent>(501402, *this, &PaihangDataControl::placeCame);
        refused<Silent>(501402, [this] { places_.next(); });
    }
    void start() override { lists_ = {}, places_ = {}; }

private:
    void listCame(const Ranking& ranking) {
        int32_t type = lists_.next().value_or(0), total = ranking.total;
        const std::vector<Ranked>& rows = ranking.rows;
        if (type == ofTower) SendEvent(Events::tongtiantalist, rows, total);
        if (type != ofDonations) SendEvent(Events::setpaihang, rows, total);
    }

    void placeCame(const OwnRank& own) {
        int32_t type = places_.next().value_or(0);
        if (type == ofTower) SendEvent(Events::tongtiantamyvo, own);
        SendEvent(Events::Setmytop, own);
    }

    Asked<int32_t> lists_, places_;  // types of rankings
};
const Controller<PaihangDataControl> paihangDataControl;

}  // namespace
