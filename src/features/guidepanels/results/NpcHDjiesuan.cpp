#include "combat/events.h"
#include "features/crossserver/castle/events.h"
#include "gamedata/Definitions.h"
#include "gamedata/Scenes.h"
#include "gamedata/UserData.h"
#include "hd_jiesuanUI.h"
#include "screens/panels/room.h"
#include "screens/widgets/Countdown.h"
#include "script/Offer.h"
#include "world/map/MapUtil.h"
#include "world/notices/events.h"
#include "world/notices/messages.h"
#include "world/notices/WayOut.h"

namespace {

// The window with the result of a battle: the siege of the castle, or the contest that one player wins. Each has its
// own part of the layout.
class NpcHDjiesuan : public hd_jiesuanUI {
public:
    NpcHDjiesuan() {
        closeOther = false;  // the window opens by itself, so it doesn't close others
        for (UIBase3D* ok : {&castlePart.but_que, &victoryPart.but_que, &defeatPart.but_que})
            click(*ok, &NpcHDjiesuan::butClick);
        timeLeft_.overHandler(then([this] { close(); }));
        showPrizes();
    }
    // Shows who has won the castle. All players see this window, also those who are elsewhere.
    void showCastle(const std::string& leader, const std::string& guild) {
        castlePart.lab_3.fillIn(guild);
        castlePart.lab_4.fillIn(leader);
        bool isOurs = guild == myself().familyName;
        showCastleAward(castlePart.icon1, "chengzhu", isOurs);
        showCastleAward(castlePart.icon2, "member", isOurs);
        if (MapUtil::here() == MAP_TOLVEK) leadOut(&castlePart, Events::bigactivity_exit);
        else showCastleElsewhere();
    }
    // With `staysHere` the player isn't taken out of the battle after he has read the result.
    void showDefeat(bool staysHere = false) { open(&defeatPart, staysHere); }
    void showVictory(const std::string& winner, bool staysHere = false) {
        victoryPart.lab_1.text(winner);
        open(&victoryPart, staysHere);
    }
    void showRanking(bool staysHere = false) { open(nullptr, staysHere); }
    void butClick() {
        if (staysHere_) close();
        else session<WayOut>().take();
    }

private:
    // The prizes of the contest: the winner gets the items of a gift, the others one item.
    void showPrizes() {
        const Value& rules = table("battle")[MAP_ZHENGFENG];
        const Value& gift = table("gamegift")[rules["award1"][0].i()]["award"][0];
        const Value &items = gift["award_item"], &counts = gift["award_num"];
        Basebox* slots[] = {&victoryPart.item1, &victoryPart.item2, &victoryPart.item3};
        for (int i = 0; i < 3 && i < static_cast<int>(items.size()); ++i) slots[i]->show(items[i].i(), counts[i].d());
        if (!rules["award2"].isNull()) defeatPart.item1.show(rules.i("award2"));
    }
    // Shows the reward of the castle's lord or of his guild members. The number depends on the level of the guild,
    // which only its members know. Others see a single item.
    static void showCastleAward(Basebox& slot, const char* receiver, bool isOurs) {
        const Value& award = table("league_battle")[MAP_TOLVEK][receiver];
        int32_t level = isOurs ? std::max(myself().familyLvl - 1, 0) : 0;
        slot.show(award["award_item"][level].i(), isOurs ? award["award_num"][level].d() : 1);
    }
    // Shows who has won the castle to a player who is elsewhere. Waits until he isn't in a fight, nor in a place with a
    // time limit.
    void showCastleElsewhere() {
        bool isQuiet = !isInFight() && !isTimed();
        if (takeTurn(Turn::News, then(&NpcHDjiesuan::showCastleElsewhere), this, isQuiet)) open(&castlePart, true);
    }
    // Shows a part of the window. If `part` is null, the window only shows the button and the time.
    void open(UIBase3D* part, bool staysHere) {
        if (!staysHere) return leadOut(part, Events::zhenying_exit);
        choose(part, staysHere);
        show();
        timeLeft_.start(secondsToRead);
    }
    // Shows the result for some seconds, and then takes the player out by the order `exit`.
    void leadOut(UIBase3D* part, Order exit) {
        choose(part, false);
        session<WayOut>().open(*this, secondsToRead, std::move(exit), timeLabel);
    }
    void choose(UIBase3D* chosen, bool staysHere) {
        for (UIBase3D* part : {static_cast<UIBase3D*>(&treasurePart), static_cast<UIBase3D*>(&castlePart),
                               static_cast<UIBase3D*>(&victoryPart), static_cast<UIBase3D*>(&defeatPart)})
            part->visible(part == chosen);
        staysHere_ = staysHere;
        timeLeft_.stop();  // the countdown of the last result
    }

    static constexpr int secondsToRead = 15;
    bool staysHere_ = true;
    Countdown timeLeft_{timeLabel};
};

// Opens the window when a battle is over.
struct EventResults : BaseControl {
    EventResults() {
        addEvent(Events::castleWon, [](const std::string& leader, const std::string& guild) {
            session<NpcHDjiesuan>().showCastle(leader, guild);
        });
        // A player who dies in the contest has lost.
        addEvent(Events::zhanshenDie, [] {
            if (MapUtil::here() == MAP_ZHENGFENG) session<NpcHDjiesuan>().showDefeat();
        });
        reply(battleIsOver, *this, &EventResults::battleEnded);
    }
    // The message begins with the kind of the battle. In the contest the name of the winner follows.
    void battleEnded(const Message& message) {
        enum Battle { WithRanking = 1, Contest = 2 };
        Reader body(message.body);
        auto battle = body.get<int32_t>();
        if (battle == WithRanking) session<NpcHDjiesuan>().showRanking();
        if (battle != Contest) return;
        auto winner = body.get<std::string>();
        if (winner == myself().nickname) session<NpcHDjiesuan>().showVictory(winner);
        else session<NpcHDjiesuan>().showDefeat();
    }
};
const Controller<EventResults> eventResults;
// For scripts: shows the result of a battle. In the contest `variant` is 0 if the player has won.
void showResult(int32_t battle, int32_t variant, const Value& data, bool staysHere) {
    enum Battle { WithRanking = 1, Contest, Castle };
    bool isWinner = variant == 0;
    auto& view = session<NpcHDjiesuan>();
    if (battle == WithRanking) view.showRanking(staysHere);
    if (battle == Contest && isWinner) view.showVictory(data.s("name"), staysHere);
    if (battle == Contest && !isWinner) view.showDefeat(staysHere);
    if (battle == Castle) view.showCastle(data.s("HuiZname"), data.s("name"));
}
const OfferAs results("NpcHDjiesuan.updataReadyTimer", showResult, false);
const Offer<&NpcHDjiesuan::butClick> closing;

}  // namespace
