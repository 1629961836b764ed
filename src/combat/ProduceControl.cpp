#include "base/clock.h"
#include "base/lists.h"
#include "base/maps.h"
#include "combat/FightControl.h"
#include "combat/Gathering.h"
#include "combat/HookDataControl.h"
#include "combat/messages.h"
#include "combat/ProduceingView.h"
#include "gamedata/Definitions.h"
#include "gamedata/GameStatic.h"
#include "gamedata/ItemDataManager.h"
#include "gamedata/Prompts.h"
#include "gamedata/Scenes.h"
#include "gamedata/SkillConst.h"
#include "gamedata/Today.h"
#include "gamedata/UserData.h"
#include "kewajueUI.h"
#include "screens/NewSoundControl.h"
#include "screens/texts.h"
#include "script/Offer.h"
#include "velm/App.h"
#include "velm/UILayout.h"
#include "world/entities/Animal.h"
#include "world/entities/ThingUtil.h"
#include "world/events.h"
#include "world/map/MapUtil.h"
#include "world/notices/WayOut.h"
#include "world/player/Player.h"
#include "world/replication/messages.h"

namespace {

constexpr int tick = 50, lookPause = 500, patience = 10'000;  // milliseconds

std::vector<Animal*> corpses() {
    std::vector<Animal*> found;
    for (Thing* thing : session<ThingSprite>().thingList()) {
        auto* animal = dynamic_cast<Animal*>(thing);
        bool isMonster = animal && animal->data().kind == AnKind::MONSTER && ThingUtil::canPro(animal->key.id);
        if (isMonster && animal->isDied() && table("robot")[animal->data().cid].b("isdead")) found.push_back(animal);
    }
    return found;
}

const Answer spoils(hasSpoils, [] {
    if (!session<ThingSprite>().player()) return false;
    bool digs =
        session<Gathering>().isOn() || (avatar().isMoving() && avatar().wish().second == Player::ACTION_PRODUCE);
    return digs || session<HookDataControl>().nextDrop();
});

void digUp(const Thing& corpse) {
    session<HookDataControl>().digUp(corpse.key.id);
    avatar().moveToObject(corpse.key, Player::ACTION_PRODUCE);
}

// Stands on the screen while there is something to dig for, and leads the player there.
struct WaShiView : kewajueUI {
    std::map<int64_t, double> seenAt;  // when the player saw each corpse first, by its id and the frame clock
    WaShiView() {
        mouseEnabled = true;
        // Between the panel of the place and what comes by itself, above the lucky pack.
        UILayout::layout(*this, {Anchor::Near, Anchor::Far, 372, 338});
        clickHandler(then([] {
            if (auto found = corpses(); !found.empty()) digUp(*found[0]);
        }));
    }
};

// Somebody who lies in the mansion takes more of an item each time, and only so many times a day.
struct MansionDigs {
    Today<std::map<int32_t, int32_t>> done;  // by the monsters' rows

    static const Value& rowOf(int32_t monster) {
        const char* scenes = table("pmsz_scene").isNull() ? "rizu_scene" : "pmsz_scene";  // some packages call it so
        return table(scenes)[MAP_PELMAR]["monster_info"][monster];
    }
    int32_t left(int32_t monster) const { return rowOf(monster).i("max_count") - valueIn(*done, monster); }
    int32_t price(int32_t monster) const {
        const Value& row = rowOf(monster);
        return row["ws_num"][row.i("max_count") - left(monster)].i();
    }
};

// Gathers herbs and ore, and digs in corpses: the server is asked, then it takes its time, and then the server is told.
struct ProduceControl : BaseControl {
    ProduceControl() {
        reply(beginGathering, [this](const Asked<GatherRequest>& asked) {
            if (asked->stops) return;
            isWanted(asked->id) ? r_startProduce() : end();
        });
        reply(finishGathering, *this, &ProduceControl::gathered);
        reply(digOut, *this, &ProduceControl::dug);
        refused(beginGathering, [this](int32_t code, const Asked<GatherRequest>& asked) {
            if (!asked->stops) giveUp(asked->id, code);
        });
        unknown(beginGathering, [this](const Asked<GatherRequest>& asked) {
            if (!asked->stops) goToNext(asked->id);
        });
        refused(finishGathering, [this](int32_t code, Asked<int64_t> id) { giveUp(id, code); });
        unknown(finishGathering, [this](Asked<int64_t> id) { goToNext(id); });
        refused(digOut, [this](int32_t code, const Asked<DigRequest>& asked) { giveUp(asked->id, code); });
        unknown(digOut, [this](const Asked<DigRequest>& asked) { goToNext(asked->id); });
        addEvent(Events::changemapmoster, &ProduceControl::start);
        doLoop(lookPause, &ProduceControl::offerToDig);
    }
    // Elsewhere the answer doesn't say how often he has dug.
    void start() override {
        if (MapUtil::here() == MAP_PELMAR) con.Send(digOut, DigRequest{});
    }

    void offerToDig() {
        auto& prompt = session<WaShiView>();
        auto found = corpses();
        std::map<int64_t, double> seenAt;
        for (Animal* corpse : found) {
            int32_t monster = corpse->data().cid;
            seenAt[corpse->key.id] = valueIn(prompt.seenAt, corpse->key.id, CacheTimer::time);
            corpse->showWashi(MansionDigs::rowOf(monster).isNull() ? std::nullopt
                                                                   : std::optional(mansion_.left(monster)));
        }
        bool isCovered = session<GameStatic>().isUnfolded;  // by the buttons above
        if (found.empty() || wanted() || isCovered) prompt.removeSelf();
        else if (!prompt.parent()) App::getBottom().addChild(prompt);
        prompt.seenAt = std::move(seenAt);
    }

    // Some corpses have their price.
    void askToDig(const Thing& corpse) {
        int64_t id = corpse.data().id;
        int32_t monster = corpse.data().cid;
        int64_t agreed = std::exchange(agreed_, 0);
        if (agreed == id) return startProduce(id);
        if (!MansionDigs::rowOf(monster).isNull()) {
            MyAlert({digInMansion, id, monster});
            goToNext(id);
        } else if (table("robot")[monster]["drop_sub"].size()) {
            con.Send(digOut, DigRequest{id, 1});
        } else {
            startProduce(id);
        }
    }
    static Asking digInMansion(int64_t corpse, int32_t monster) {
        constexpr int32_t price = 215458, noMore = 215461;
        const MansionDigs& digs = session<ProduceControl>().mansion_;
        int32_t left = digs.left(monster), item = MansionDigs::rowOf(monster).i("ws_item");
        if (left <= 0) {
            alertLanguage(noMore);
            return Asking();
        }
        return dig(price, {corpse, item, digs.price(monster), "lingfu"}, left);
    }
    struct Dig {
        int64_t corpse;
        int32_t item, count;  // what it takes
        std::string shop;     // where that is to be had
    };
    static Asking dig(int32_t text, const Dig& wanted, int32_t left) {
        return {language(text, wanted.count, table("item")[wanted.item].s("name"), left), {pay, wanted}};
    }
    static void pay(const Dig& wanted) {
        bool canPay = heldOf(wanted.item) >= wanted.count;
        if (canPay) return session<ProduceControl>().goAndDig(wanted.corpse);
        if (!wanted.shop.empty()) Prompts::showKuaiJie(wanted.shop);
        AlertCode(Texts::itemIsMissing);
    }
    // He may have walked on while he was asked.
    void goAndDig(int64_t id) {
        const Thing* corpse = ThingUtil::getThingById(id);
        if (!corpse) return Alert(Texts::noLongerHere);
        agreed_ = id;
        digUp(*corpse);
    }

    static int64_t wanted() { return session<Gathering>().id; }
    static bool isWanted(int64_t thing) { return thing && thing == wanted(); }  // or he has gone away meanwhile

    void startProduce(int64_t id) {
        session<Gathering>().id = id;
        const Thing* thing = ThingUtil::getThingById(id);
        isCorpse_ = thing && thing->data().kind == AnKind::MONSTER;
        if (isCorpse_) r_startProduce();
        else con.Send(beginGathering, GatherRequest{id, 0});
        NewSoundControl::getInstance().playAudio("wakuang");
    }
    void r_startProduce() {
        if (isCorpse_ && myself().mountsid) SendEvent(Events::s_addmounts);  // the server hears of it at the end only
        produceTime_ = 0;
        mount_ = myself().mountsid;
        avatar().wakuang(true);
        session<ProduceingView>().show(isCorpse_ ? ProduceingView::BeastSoul : ProduceingView::Node);
        doLoop(tick, &ProduceControl::goOn);
    }
    void goOn() {
        if (!wanted()) return end();  // also while the answer is still to come
        if (produceTime_ >= SkillConst::ProduceTime + patience) return goToNext(wanted());
        produceTime_ += tick;
        if (produceTime_ > SkillConst::ProduceTime) return;
        if (!ThingUtil::getThingById(wanted())) {
            Alert(Texts::noLongerHere);
            return goToNext(wanted());
        }
        if (!myself().mountsid) mount_ = 0;
        session<ProduceingView>().upDate(static_cast<double>(produceTime_) / SkillConst::ProduceTime);
        if (produceTime_ < SkillConst::ProduceTime) return;
        if (isCorpse_) con.Send(digOut, DigRequest{wanted(), 0});
        else con.Send(finishGathering, wanted());
    }
    void dug(const Message& answer, const Asked<DigRequest>& asked) {
        if (MapUtil::here() == MAP_PELMAR) {
            auto digs = Reader(answer.body).get<MansionDigAnswer>();
            mansion_.done->clear();
            for (DigCount count : digs.counts) (*mansion_.done)[count.monster] = count.digs;
            if (!asked->id) return;  // he has only asked how often he may
        } else if (auto digs = Reader(answer.body).get<DigAnswer>(); digs.isCosting) {
            tellPrice(asked->id, digs.refusal);
        }
        goToNext(asked->id);
    }
    void tellPrice(int64_t id, int32_t refusal) {
        constexpr int32_t price = 215241, notNow = 215242;
        if (refusal) return alertLanguage(notNow);
        const Thing* corpse = ThingUtil::getThingById(id);
        const Value& item = table("robot")[corpse ? corpse->data().cid : 0]["drop_sub"];
        if (corpse) MyAlert({dig, price, Dig{id, item[0].i(), item[1].i(), ""}, 1});
    }
    // There may be more in it, for who doesn't want to fight or ride by then. If not, it is about to leave the scene.
    void gathered(Asked<int64_t> id) {
        Thing* thing = ThingUtil::getThingById(id);
        bool hasMore = thing && table("grass")[thing->data().cid].b("drop_type");
        bool goesOn = isWanted(id) && !fight().isHook() && myself().mountsid == mount_;
        if (hasMore && goesOn) return startProduce(id);
        if (!hasMore) ThingUtil::addNotPro(id);
        goToNext(id, true);
    }
    void giveUp(int64_t thing, int32_t why) {
        if (thing) ThingUtil::addNotPro(thing, why == Texts::bagFull ? LeftOut::Minute : LeftOut::Moment);
        goToNext(thing);
    }
    // He may be at another one before he hears of this.
    void goToNext(int64_t thing, bool hasIt = false) {
        if (isWanted(thing)) {
            fight().cancelAttack();
            end();
        }
        if (!wanted()) session<HookDataControl>().gathered(thing, hasIt);
    }
    void end() {
        clearTimer(&ProduceControl::goOn);
        session<ProduceingView>().close();
        if (avatar().animalMove.isIdle()) avatar().wakuang(false);
    }

    MansionDigs mansion_;
    int64_t agreed_ = 0;  // the corpse whose price he pays
    int produceTime_ = 0;
    int32_t mount_ = 0;  // on which he sits meanwhile, if the server doesn't have him get off
    bool isCorpse_ = false;
};

const Controller<ProduceControl> produceControl;
// For ten seconds behind each boss that falls the player may tap the button to dig. A corpse that isn't in `seenAt` has
// only just fallen.
const Answer digsFirst(mayDig, [] {
    constexpr double toTap = 10'000;
    const auto& seenAt = session<WaShiView>().seenAt;
    return any(corpses(), [&](const Animal* corpse) {
        return CacheTimer::time - valueIn(seenAt, corpse->key.id, CacheTimer::time) < toTap;
    });
});
const OfferAs digs[] = {
    {"UserData.dic", Told{[] { return *session<ProduceControl>().mansion_.done; }}},
    {"UserData.getProduce", [](int32_t monster) { return valueIn(*session<ProduceControl>().mansion_.done, monster); }},
    {"FightControl.clearProduce",
     [](int32_t bar) {
         if (bar == ProduceingView::Node) session<Gathering>().stop();
     },
     ProduceingView::Node},
};
Connection& server() { return session<ProduceControl>().con; }
const OfferAs requests[] = {
    {"PlayerControl.playerProduce",
     [](int64_t thing, bool stops) { stops ? session<Gathering>().stop() : fight().produce(thing); }, false},
    {"PlayerControl.playerProducing", [](int64_t thing) { server().Send(finishGathering, thing); }},
    {"PlayerControl.playerProduceBeastSoul",
     [](int64_t corpse, int32_t asks) {
         server().Send(digOut, DigRequest{corpse, asks});
     },
     0},
};
const OfferMember leadsToCorpse("processBeastSoul", [](Animal& corpse) {
    if (has(corpses(), &corpse)) digUp(corpse);
});

}  // namespace

void FightControl::produce(int64_t thing) {
    cancelAttack();
    const Thing* found = ThingUtil::getThingById(thing);
    if (!found) {
        Alert(Texts::noLongerHere);
        return session<ProduceControl>().goToNext(thing);
    }
    if (found->data().kind == AnKind::MONSTER) return session<ProduceControl>().askToDig(*found);
    session<ProduceControl>().startProduce(thing);
}

int64_t FightControl::gathers() const { return session<Gathering>().id; }

void Gathering::stop() {
    if (id) con.Send(beginGathering, GatherRequest{std::exchange(id, 0), 1});
}
