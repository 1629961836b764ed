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

// Milliseconds: between two steps of the progress bar, between two searches for corpses, and how long the client waits
// for the server's answer at the end.
constexpr int tick = 50, lookPause = 500, longestWait = 10'000;

// The dead monsters in view that can be dug up.
std::vector<Animal*> corpses() {
    std::vector<Animal*> found;
    for (Thing* thing : session<ThingSprite>().thingList()) {
        auto* animal = dynamic_cast<Animal*>(thing);
        bool isDeadMonster = animal && animal->data().kind == AnKind::MONSTER && animal->isDied();
        if (!isDeadMonster || !ThingUtil::canPro(animal->key.id)) continue;
        if (table("robot")[animal->data().cid].b("isdead")) found.push_back(animal);
    }
    return found;
}

// True while the player still gathers or has something to pick up. Then he isn't led out of the scene yet.
const Answer spoils(hasSpoils, [] {
    if (!session<ThingSprite>().player()) return false;
    bool isOnItsWay = avatar().isMoving() && avatar().wish().second == Player::ACTION_PRODUCE;
    return session<Gathering>().isOn() || isOnItsWay || session<HookDataControl>().nextDrop();
});

void digUp(const Thing& corpse) {
    session<HookDataControl>().digUp(corpse.key.id);
    avatar().moveToObject(corpse.key, Player::ACTION_PRODUCE);
}

// The button that appears while there is a corpse to dig up. A tap leads the player there.
struct WaShiView : kewajueUI {
    std::map<int64_t, double> seenAt;  // the frame clock when the player saw each corpse first, by the corpse's id
    WaShiView() {
        mouseEnabled = true;
        // This place is free between the panel of the scene and the windows that open by themselves.
        UILayout::layout(*this, {Anchor::Near, Anchor::Far, 372, 338});
        clickHandler(then([] {
            if (auto found = corpses(); !found.empty()) digUp(*found[0]);
        }));
    }
};

// The corpses in the mansion (MAP_PELMAR) can be dug up several times a day. The price rises each time.
struct MansionDigs {
    Today<std::map<int32_t, int32_t>> done;  // how often the player has dug today, by the kind of monster

    // The row of a monster in the mansion; null for all other monsters. In some editions of the game the table has
    // another name.
    static const Value& rowOf(int32_t monster) {
        const char* scenes = table("pmsz_scene").isNull() ? "rizu_scene" : "pmsz_scene";
        return table(scenes)[MAP_PELMAR]["monster_info"][monster];
    }
    int32_t left(int32_t monster) const { return rowOf(monster).i("max_count") - valueIn(*done, monster); }
    int32_t price(int32_t monster) const {
        const Value& row = rowOf(monster);
        const Value& prices = row["ws_num"];
        int32_t timesDug = row.i("max_count") - left(monster);
        return prices[timesDug].i();
    }
};

// Lets the role gather herbs and ore, and dig up corpses. The server is asked for permission, then a progress bar runs,
// and at its end the server is told. For a corpse the server is only told at the end.
struct ProduceControl : BaseControl {
    // Connects the server's answers with their functions. `refused` is for orders that the server refuses, `unknown`
    // for orders without an answer because the connection was lost.
    ProduceControl() {
        reply(beginGathering, [this](const Asked<GatherRequest>& asked) {
            if (asked->stops) return;
            if (isWanted(asked->id)) r_startProduce();
            else end();  // the player has ordered something else meanwhile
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
        addEvent(Events::changemapmoster, &ProduceControl::start);  // the player is in a new scene
        doLoop(lookPause, &ProduceControl::offerToDig);
    }
    // Asks how often the player has dug in the mansion today. In other scenes the answer doesn't contain that.
    void start() override {
        if (MapUtil::here() == MAP_PELMAR) con.Send(digOut, DigRequest{});
    }

    // Marks the corpses in view, and shows the button that leads to them.
    void offerToDig() {
        auto& button = session<WaShiView>();
        auto found = corpses();
        std::map<int64_t, double> seenAt;
        for (Animal* corpse : found) {
            seenAt[corpse->key.id] = valueIn(button.seenAt, corpse->key.id, CacheTimer::time);
            int32_t monster = corpse->data().cid;
            bool isLimited = !MansionDigs::rowOf(monster).isNull();  // the mark says how often it can be dug up today
            corpse->showWashi(isLimited ? std::optional(mansion_.left(monster)) : std::nullopt);
        }
        button.seenAt = std::move(seenAt);
        bool areActivitiesOpen = session<GameStatic>().isUnfolded;  // they would cover the button
        if (found.empty() || wanted() || areActivitiesOpen) button.removeSelf();
        else if (!button.parent()) App::getBottom().addChild(button);
    }

    // The role has reached a corpse. The player is asked first if digging costs something, and if he hasn't agreed yet.
    void askToDig(const Thing& corpse) {
        int64_t id = corpse.data().id;
        int32_t monster = corpse.data().cid;
        int64_t agreed = std::exchange(agreed_, 0);
        if (agreed == id) return startProduce(id);
        bool isInMansion = !MansionDigs::rowOf(monster).isNull();
        bool hasPrice = table("robot")[monster]["drop_sub"].size();
        if (isInMansion) {
            MyAlert({digInMansion, id, monster});
            goToNext(id);  // the role doesn't wait for the player's answer
        } else if (hasPrice) {
            constexpr int32_t onlyAsksPrice = 1;
            con.Send(digOut, DigRequest{id, onlyAsksPrice});
        } else {
            startProduce(id);
        }
    }
    static Asking digInMansion(int64_t corpse, int32_t monster) {
        constexpr int32_t priceText = 215458, noMoreToday = 215461;
        const MansionDigs& digs = session<ProduceControl>().mansion_;
        int32_t left = digs.left(monster), item = MansionDigs::rowOf(monster).i("ws_item");
        if (left <= 0) {
            alertLanguage(noMoreToday);
            return Asking();
        }
        return dig(priceText, {corpse, item, digs.price(monster), "lingfu"}, left);
    }
    struct Dig {
        int64_t corpse;
        int32_t item, count;  // the price: so many pieces of an item
        std::string shop;     // the key of the offer that sells this item, or ""
    };
    // Asks whether the player wants to pay the price. `left` is how often he can dig today.
    static Asking dig(int32_t text, const Dig& wanted, int32_t left) {
        return {language(text, wanted.count, table("item")[wanted.item].s("name"), left), {pay, wanted}};
    }
    static void pay(const Dig& wanted) {
        bool canPay = heldOf(wanted.item) >= wanted.count;
        if (canPay) return session<ProduceControl>().goAndDig(wanted.corpse);
        if (!wanted.shop.empty()) Prompts::showKuaiJie(wanted.shop);
        AlertCode(Texts::itemIsMissing);
    }
    // The player has agreed to the price. His role walks back to the corpse, because it may have walked on meanwhile.
    void goAndDig(int64_t id) {
        const Thing* corpse = ThingUtil::getThingById(id);
        if (!corpse) return Alert(Texts::noLongerHere);
        agreed_ = id;
        digUp(*corpse);
    }

    // The id of what the player gathers, 0 for none. By the time of an answer he may gather something else.
    static int64_t wanted() { return session<Gathering>().id; }
    static bool isWanted(int64_t thing) { return thing && thing == wanted(); }

    void startProduce(int64_t id) {
        session<Gathering>().id = id;
        const Thing* thing = ThingUtil::getThingById(id);
        isCorpse_ = thing && thing->data().kind == AnKind::MONSTER;
        if (isCorpse_) r_startProduce();
        else con.Send(beginGathering, GatherRequest{id, 0});
        NewSoundControl::getInstance().playAudio("wakuang");
    }
    // Begins the gathering in the scene: the role's movement and the progress bar.
    void r_startProduce() {
        // The server only hears of a corpse at the end, so the client itself lets the player get off his mount.
        if (isCorpse_ && myself().mountsid) SendEvent(Events::s_addmounts);
        produceTime_ = 0;
        mount_ = myself().mountsid;
        avatar().wakuang(true);
        session<ProduceingView>().show(isCorpse_ ? ProduceingView::BeastSoul : ProduceingView::Node);
        doLoop(tick, &ProduceControl::goOn);
    }
    // Called each tick: moves the progress bar on, and tells the server when it is full. `mount_` is cleared when the
    // player gets off his mount, so that a later mount counts as a new one.
    void goOn() {
        if (!wanted()) return end();
        bool hasNoAnswer = produceTime_ >= SkillConst::ProduceTime + longestWait;
        if (hasNoAnswer) return goToNext(wanted());
        produceTime_ += tick;
        if (produceTime_ > SkillConst::ProduceTime) return;  // waits for the server's answer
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
    // The server's answer to digging, to the question for the price, and in the mansion also to the question how often
    // the player has dug.
    void dug(const Message& answer, const Asked<DigRequest>& asked) {
        if (MapUtil::here() == MAP_PELMAR) {
            auto digs = Reader(answer.body).get<MansionDigAnswer>();
            mansion_.done->clear();
            for (DigCount count : digs.counts) (*mansion_.done)[count.monster] = count.digs;
            bool hasDug = asked->id;
            if (!hasDug) return;
        } else {
            auto digs = Reader(answer.body).get<DigAnswer>();
            if (digs.isCosting) tellPrice(asked->id, digs.refusal);
        }
        goToNext(asked->id);
    }
    void tellPrice(int64_t id, int32_t refusal) {
        constexpr int32_t priceText = 215241, notNow = 215242;
        if (refusal) return alertLanguage(notNow);
        const Thing* corpse = ThingUtil::getThingById(id);
        if (!corpse) return;
        const Value& price = table("robot")[corpse->data().cid]["drop_sub"];
        int32_t item = price[0].i(), count = price[1].i();
        MyAlert({dig, priceText, Dig{id, item, count, ""}, 1});
    }
    // The server has given the player what he gathered. Some plants can be gathered several times; the role goes on
    // with them, unless the player fights automatically or has mounted meanwhile. Other plants are about to disappear.
    void gathered(Asked<int64_t> id) {
        Thing* thing = ThingUtil::getThingById(id);
        bool hasMore = thing && table("grass")[thing->data().cid].b("drop_type");
        bool goesOn = isWanted(id) && !fight().isHook() && myself().mountsid == mount_;
        if (hasMore && goesOn) return startProduce(id);
        if (!hasMore) ThingUtil::addNotPro(id);
        goToNext(id, true);
    }
    // The server has refused. The thing is left out for a while, longer if the bag is full.
    void giveUp(int64_t thing, int32_t why) {
        if (thing) ThingUtil::addNotPro(thing, why == Texts::bagFull ? LeftOut::Minute : LeftOut::Moment);
        goToNext(thing);
    }
    // Ends the gathering of this thing, and lets the role go on with what it did before. If the player already gathers
    // something else, that continues.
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
    int64_t agreed_ = 0;   // the corpse whose price the player has agreed to pay
    int produceTime_ = 0;  // milliseconds since the beginning
    int32_t mount_ = 0;    // the mount on which the player has sat since the beginning, 0 for none
    bool isCorpse_ = false;
};

const Controller<ProduceControl> produceControl;
// True for ten seconds after the death of a boss that can be dug up, so that the player has time to tap the button. A
// corpse that isn't in `seenAt` yet has only just fallen.
const Answer mayDigFirst(mayDig, [] {
    constexpr double timeToTap = 10'000;
    const auto& seenAt = session<WaShiView>().seenAt;
    return any(corpses(), [&](const Animal* corpse) {
        return CacheTimer::time - valueIn(seenAt, corpse->key.id, CacheTimer::time) < timeToTap;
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
     [](int64_t thing, bool stops) {
         if (stops) session<Gathering>().stop();
         else fight().produce(thing);
     },
     false},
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
    if (!id) return;
    constexpr int32_t stops = 1;
    con.Send(beginGathering, GatherRequest{std::exchange(id, 0), stops});
}
