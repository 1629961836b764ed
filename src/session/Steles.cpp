#include "config/GlobalConfig.h"
#include "gamedata/Definitions.h"
#include "net/ScriptRows.h"
#include "script/Offer.h"
#include "script/session.h"
#include "session/events.h"
#include "session/messages.h"
#include "world/entities/Animal.h"
#include "world/entities/ThingSprite.h"
#include "world/map/MapUtil.h"

namespace {

// Puts a stele (石碑) where some bosses have died. It counts down until the boss appears again.
class Steles : public Owner {
public:
    Steles() {
        addEvent(Events::player_jymonster, [this](const std::vector<EliteMonster>& monsters) {
            for (const EliteMonster& monster : monsters) creatShiBei(monster.mid, monster.mstate);
        });
    }

    // Adds or updates the stele of a boss that appears again in so many seconds. 0 removes it.
    void creatShiBei(int32_t boss, int32_t seconds) {
        if (!MapUtil::isAddShibei(boss, MapUtil::here())) return;
        Animal* stele = getShibeiA(boss);
        if (seconds <= 0) {
            if (stele) session<ThingSprite>().removeThing(*stele);
            return;
        }
        if (!stele) stele = &session<ThingSprite>().addAnimal(record(boss));
        stele->anData().shibeistate = GlobalConfig::secondsAfter(seconds);
        doLoop(1000, &Steles::upshishibei);
        upshishibei();
    }

private:
    static Animal* getShibeiA(int32_t boss) {
        return dynamic_cast<Animal*>(session<ThingSprite>().getThing({AnKind::T_THING, boss + idsAbove}));
    }
    // The record of a new stele, which stands where the boss lives.
    static std::shared_ptr<AnData> record(int32_t boss) {
        const Value& place = MapUtil::getScene()["monster"][boss];
        auto data = std::make_shared<AnData>();
        data->kind = AnKind::SHIBEI;
        data->id = boss + idsAbove;
        data->model = "shibei";
        data->px = static_cast<int16_t>(place.i("posX"));
        data->py = static_cast<int16_t>(place.i("posY"));
        data->dir = 1;
        data->hp = data->maxhp = 100;
        data->shibeiid = boss;
        data->shibeiname = table("robot")[boss].s("name");
        return data;
    }
    // Called each second: updates the countdowns, and removes steles whose time is over.
    void upshishibei() {
        std::vector<Thing*> expired;
        bool areAnyLeft = false;
        session<ThingSprite>().eachThing([&](Thing& thing) {
            if (thing.data().kind != AnKind::SHIBEI) return;
            auto& data = static_cast<AnData&>(thing.data());
            int32_t left = GlobalConfig::daojishi(static_cast<int64_t>(data.shibeistate));
            if (left <= 0) return expired.push_back(&thing);
            areAnyLeft = true;
            thing.sprite.upDateName();
        });
        for (Thing* stele : expired) session<ThingSprite>().removeThing(*stele);
        if (!areAnyLeft) clearTimer(&Steles::upshishibei);
    }

    // The id of a stele is that of the boss's row plus this number. The boss itself has another id each time.
    static constexpr int32_t idsAbove = 20;
};

const Controller<Steles> steles;

// When a script wants the steles to be updated, the server is asked for the present times. The old ones would begin
// their countdowns again.
const OnScript<> updatesSteles("upxinshibei", [] { SendEvent(Events::sgetmosterfash); });
const OfferMember stele("creatShiBei", [](ThingSprite&, int32_t boss, int32_t seconds) {
    session<Steles>().creatShiBei(boss, seconds);
});

}  // namespace
