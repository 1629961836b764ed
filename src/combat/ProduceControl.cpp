#include "app/NewSoundControl.h"
#include "combat/FightControl.h"
#include "combat/SkillConst.h"
#include "gamedata/Definitions.h"
#include "script/registry.h"
#include "session/hud/ProduceingView.h"
#include "world/entities/ThingUtil.h"
#include "world/player/Player.h"
#include "world/replication/messages.h"

namespace {

constexpr int tick = 50;  // milliseconds

// Gathers herbs and ore: the server is asked, then it takes its time, and then the server is told.
struct ProduceControl : BaseControl {
    ProduceControl() {
        reply(502313, *this, &ProduceControl::r_startProduce);
        refused(502313, [](int32_t) { fight().cancelAttack(); });
        reply(502314, *this, &ProduceControl::gathered);
        refused(502314, [](int32_t) { fight().cancelAttack(); });
        ProduceingView::clearProduce = [](ProduceingView::Kind kind) {
            auto& fight = session<FightControl>();
            if (fight.produceid && kind == ProduceingView::Node)
                session<ProduceControl>().con.Send(102313, GatherRequest{std::exchange(fight.produceid, 0), 1});
        };
    }

    void startProduce() {
        id_ = session<FightControl>().produceid;
        con.Send(102313, GatherRequest{id_, 0});
        NewSoundControl::getInstance().playAudio("wakuang");
    }
    void r_startProduce() {
        produceTime_ = 0;
        session<ProduceingView>().show();
        doLoop(tick, &ProduceControl::goOn);
    }
    void goOn() {
        if (session<FightControl>().produceid != id_) return end();
        produceTime_ += tick;
        session<ProduceingView>().upDate(static_cast<double>(produceTime_) / SkillConst::ProduceTime);
        if (produceTime_ < SkillConst::ProduceTime) return;
        clearTimer(&ProduceControl::goOn);
        if (ThingUtil::getThingById(id_)) con.Send(102314, id_);
        else fight().cancelAttack(), end();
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
};

const Registered<ProduceControl> entered;

}  // namespace

void FightControl::produce(int64_t thing) {
    cancelAttack();
    produceid = thing;
    session<ProduceControl>().startProduce();
}
