#include "features/dungeons/tower/events.h"
#include "features/social/rankings/events.h"
#include "features/social/rankings/messages.h"
#include "net/BaseControl.h"
#include "script/registry.h"

namespace {

const Refusal rankingPlaces(Silent, {501402});

constexpr int32_t lastPlace = 200;
constexpr int32_t ofTower = 5;  // a type of ranking

// Asks the server for a page of a ranking, or for the player's own place in it.
class PaihangDataControl : public BaseControl {
public:
    PaihangDataControl() {
        addEvent(Events::s_paihanglist, [this](const RankingRequest& wanted) {
            if (wanted.from <= lastPlace) con.Send(101401, wanted);
        });
        request(Events::s_myindex, 101402);
        reply(501401, [](const Ranking& ranking, const Asked<RankingRequest>& asked) {
            SendEvent(asked->type == ofTower ? Events::tongtiantalist : Events::setpaihang, ranking, asked);
        });
        reply(501402, [](const OwnRank& own, Asked<int32_t> type, Asked<int32_t>) {
            SendEvent(type == ofTower ? Events::tongtiantamyvo : Events::Setmytop, own);
        });
    }
};
const Controller<PaihangDataControl> paihangDataControl;

}  // namespace
