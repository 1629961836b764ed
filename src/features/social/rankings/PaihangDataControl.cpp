#include "features/dungeons/tower/events.h"
#include "features/social/rankings/events.h"
#include "features/social/rankings/messages.h"
#include "net/Asked.h"
#include "net/BaseControl.h"
#include "script/registry.h"

namespace {

constexpr int32_t lastPlace = 200;
constexpr int32_t ofTower = 5;  // a type of ranking

// Asks the server for a page of a ranking, or for the player's own place in it.
class PaihangDataControl : public BaseControl {
public:
    PaihangDataControl() {
        addEvent(Events::s_paihanglist, [this](const RankingRequest& wanted) {
            if (wanted.from <= lastPlace) con.Send(101401, wanted), lists_.add(wanted);
        });
        addEvent(Events::s_myindex,
                 [this](int32_t type, int32_t minType) { con.Send(101402, type, minType), places_.add(type); });
        reply(501401, [this](const Ranking& ranking) {
            if (auto asked = lists_.next())
                SendEvent(asked->type == ofTower ? Events::tongtiantalist : Events::setpaihang, ranking, *asked);
        });
        refused(501401, [this] { lists_.next(); });
        reply<Silent>(501402, [this](const OwnRank& own) {
            SendEvent(places_.next() == ofTower ? Events::tongtiantamyvo : Events::Setmytop, own);
        });
        refused<Silent>(501402, [this] { places_.next(); });
    }
    void start() override { lists_ = {}, places_ = {}; }

private:
    Asked<RankingRequest> lists_;
    Asked<int32_t> places_;  // types of rankings
};
const Controller<PaihangDataControl> paihangDataControl;

}  // namespace
