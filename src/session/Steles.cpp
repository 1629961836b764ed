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

// Where some bosses have fallen a stele stands, and tells when they are back.
class Steles : public Owner {
public:
    Steles() {
        addEvent(Events::player_jymonster, [this](const std::vector<EliteMonster>& monsters) {
            for (const EliteMonster& monster : monsters) creatShiBei(monster.mid, monster.mstate);
        });
    }

    // Until the boss comes back, or away with it.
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
    void upshishibei() {
        std::vector<Thing*> over;
        bool isAny = false;
        session<ThingSprite>().eachThing([&](Thing& thing) {
            if (thing.data().kind != AnKind::SHIBEI) return;
            auto& data = static_cast<AnData&>(thing.data());
            int32_t left = GlobalConfig::daojishi(static_cast<int64_t>(data.shibeistate));
            if (left <= 0) return over.push_back(&thing);
            isAny = true;
            thing.sprite.upDateName();
        });
        for (Thing* stele : over) session<ThingSprite>().removeThing(*stele);
        if (!isAny) clearTimer(&Steles::upshishibei);
    }

    static constexpr int32_t idsAbove = 20;  // the boss himself has another id each time
};

const Controller<Steles> steles;

// For scripts. What came before would count its seconds anew.
const OnScript<> again("upxinshibei", [] { SendEvent(Events::sgetmosterfash); });
const OfferMember stele("creatShiBei", [](ThingSprite&, int32_t boss, int32_t seconds) {
    session<Steles>().creatShiBei(boss, seconds);
});

}  // namespace
