#include "app/App.h"
#include "app/NewSoundControl.h"
#include "combat/FightControl.h"
#include "combat/SkillConst.h"
#include "gamedata/Definitions.h"
#include "kewajueUI.h"
#include "script/registry.h"
#include "session/hud/ProduceingView.h"
#include "velm/StageObj.h"
#include "world/entities/ThingUtil.h"
#include "world/player/Player.h"
#include "world/replication/messages.h"

namespace {

constexpr int tick = 50, lookPause = 500;  // milliseconds
constexpr double fromRight = 250, fromTop = 300;

const Thing* nearestCorpse() {
    for (const Thing* thing : session<ThingSprite>().thingList()) {
        auto* animal = dynamic_cast<const Animal*>(thing);
        bool isMonster = animal && animal->data().kind == AnKind::MONSTER;
        if (isMonster && animal->isDied() && table("robot")[animal->data().cid].b("isdead")) return thing;
    }
    return nullptr;
}

// Stands on the screen while there is something to dig for, and leads the player there.
struct WaShiView : kewajueUI {
    WaShiView() {
        mouseEnabled = true;
        clickHandler(then([] {
            if (const Thing* corpse = nearestCorpse()) avatar().moveToObject(corpse->key, Player::ACTION_PRODUCE);
        }));
    }
    void updateLayout() override { setPosition(StageObj::startWidth - fromRight, fromTop); }
};

// Gathers herbs and ore: the server is asked, then it takes its time, and then the server is told.
struct ProduceControl : BaseControl {
    ProduceControl() {
        reply(502313, *this, &ProduceControl::r_startProduce);
        refused(502313, [](int32_t) { fight().cancelAttack(); });
        reply(502314, *this, &ProduceControl::gathered);
        refused(502314, [](int32_t) { fight().cancelAttack(); });
        reply(501815, *this, &ProduceControl::dug);
        refused(501815, [](int32_t) { fight().cancelAttack(); });
        doLoop(lookPause, &ProduceControl::offerToDig);
        ProduceingView::clearProduce = [](ProduceingView::Kind kind) {
            auto& fight = session<FightControl>();
            if (fight.produceid && kind == ProduceingView::Node)
                session<ProduceControl>().con.Send(102313, GatherRequest{std::exchange(fight.produceid, 0), 1});
        };
    }

    void offerToDig() {
        auto& prompt = session<WaShiView>();
        if (!nearestCorpse()) prompt.removeSelf();
        else if (!prompt.parent()) App::getBottom().addChild(prompt), prompt.updateLayout();
    }

    void startProduce() {
        id_ = session<FightControl>().produceid;
        const Thing* thing = ThingUtil::getThingById(id_);
        isCorpse_ = thing && thing->data().kind == AnKind::MONSTER;
        if (isCorpse_) avatar().wakuang(true), r_startProduce();
        else con.Send(102313, GatherRequest{id_, 0});
        NewSoundControl::getInstance().playAudio("wakuang");
    }
    void r_startProduce() {
        produceTime_ = 0;
        session<ProduceingView>().show(isCorpse_ ? ProduceingView::BeastSoul : ProduceingView::Node);
        doLoop(tick, &ProduceControl::goOn);
    }
    void goOn() {
        if (session<FightControl>().produceid != id_) return end();
        produceTime_ += tick;
        session<ProduceingView>().upDate(static_cast<double>(produceTime_) / SkillConst::ProduceTime);
        if (produceTime_ < SkillConst::ProduceTime) return;
        clearTimer(&ProduceControl::goOn);
        if (!ThingUtil::getThingById(id_)) fight().cancelAttack(), end();
        else if (isCorpse_) con.Send(101815, DigRequest{id_, 0});
        else con.Send(102314, id_);
    }
    void dug(const DigAnswer&) {
        fight().cancelAttack();
        end();
    }
    // There may be more in it.
    void gathered() {
        Thing* thing = ThingUtil::getThingById(id_);
        bool isWanted = session<FightControl>().produceid == id_;
        if (thing && isWanted && table("grass")[thing->data().cid].b("drop_type")) return startProduce();
        fight().cancelAttack();
        end();
    }
    void end() {
        clearTimer(&ProduceControl::goOn);
        session<ProduceingView>().close();
        if (avatar().animalMove.isIdle()) avatar().wakuang(false);
    }

    int64_t id_ = 0;
    int produceTime_ = 0;
    bool isCorpse_ = false;
};

const Registered<ProduceControl> entered;

}  // namespace

void FightControl::produce(int64_t thing) {
    cancelAttack();
    produceid = thing;
    session<ProduceControl>().startProduce();
}
