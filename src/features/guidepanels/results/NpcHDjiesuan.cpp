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

// How an event has ended: the siege of the castle, or a contest that one player wins.
class NpcHDjiesuan : public hd_jiesuanUI {
public:
    NpcHDjiesuan() {
        closeOther = false;  // it comes by itself
        for (UIBase3D* ok : {&tolvek.but_que, &shuiyu1.but_que, &suiyu2.but_que}) click(*ok, &NpcHDjiesuan::butClick);
        left_.overHandler(then([this] { close(); }));
        const Value& awards = table("battle")[MAP_ZHENGFENG];
        const Value& gift = table("gamegift")[awards["award1"][0].i()]["award"][0];
        Basebox* slots[] = {&shuiyu1.item1, &shuiyu1.item2, &shuiyu1.item3};
        for (int i = 0; i < 3 && i < static_cast<int>(gift["award_item"].size()); ++i)
            slots[i]->show(gift["award_item"][i].i(), gift["award_num"][i].d());
        if (!awards["award2"].isNull()) suiyu2.item1.show(awards.i("award2"));
    }
    // Everybody hears of it, wherever he is.
    void showCastle(const std::string& leader, const std::string& guild) {
        tolvek.lab_3.fillIn(guild);
        tolvek.lab_4.fillIn(leader);
        bool isOurs = guild == myself().familyName;
        showCastleAward(tolvek.icon1, "chengzhu", isOurs);
        showCastleAward(tolvek.icon2, "member", isOurs);
        if (MapUtil::here() == MAP_TOLVEK) leadOut(&tolvek, Events::bigactivity_exit);
        else tellCastle();
    }
    void showDefeat(bool stays = false) { open(&suiyu2, stays); }
    void showVictory(const std::string& winner, bool stays = false) {
        shuiyu1.lab_1.text(winner);
        open(&shuiyu1, stays);
    }
    void showRanking(bool stays = false) { open(nullptr, stays); }
    void butClick() { stays_ ? close() : session<WayOut>().take(); }

private:
    // How many there are says the level of the guild, which others don't know.
    static void showCastleAward(Basebox& slot, const char* whose, bool isOurs) {
        const Value& award = table("league_battle")[MAP_TOLVEK][whose];
        int32_t level = isOurs ? std::max(myself().familyLvl - 1, 0) : 0;
        slot.show(award["award_item"][level].i(), isOurs ? award["award_num"][level].d() : 1);
    }
    void tellCastle() {
        if (takeTurn(Turn::News, then(&NpcHDjiesuan::tellCastle), this, !isInFight() && !isTimed()))
            open(&tolvek, true);
    }
    void open(UIBase3D* section, bool stays) {
        if (!stays) return leadOut(section, Events::zhenying_exit);
        choose(section, stays);
        show();
        left_.start(toRead);
    }
    void leadOut(UIBase3D* section, Order way) {
        choose(section, false);
        session<WayOut>().open(*this, toRead, std::move(way), lab_time);
    }
    void choose(UIBase3D* section, bool stays) {
        for (UIBase3D* one : {static_cast<UIBase3D*>(&duobao), static_cast<UIBase3D*>(&tolvek),
                              static_cast<UIBase3D*>(&shuiyu1), static_cast<UIBase3D*>(&suiyu2)})
            one->visible(one == section);
        stays_ = stays;
        left_.stop();  // of the one before
    }

    static constexpr int toRead = 15;
    bool stays_ = true;
    Countdown left_{lab_time};
};

struct EventResults : BaseControl {
    EventResults() {
        addEvent(Events::castleWon, [](const std::string& leader, const std::string& guild) {
            session<NpcHDjiesuan>().showCastle(leader, guild);
        });
        addEvent(Events::zhanshenDie, [] {  // who falls there is out
            if (MapUtil::here() == MAP_ZHENGFENG) session<NpcHDjiesuan>().showDefeat();
        });
        reply(battleIsOver, [](const Message& message) {
            enum End { Ranking = 1, Contest = 2 };
            Reader body(message.body);
            auto kind = body.get<int32_t>();
            if (kind == Ranking) session<NpcHDjiesuan>().showRanking();
            if (kind != Contest) return;
            auto winner = body.get<std::string>();
            if (winner == myself().nickname) session<NpcHDjiesuan>().showVictory(winner);
            else session<NpcHDjiesuan>().showDefeat();
        });
    }
};
const Controller<EventResults> eventResults;
// The second number is 0 for who has won.
void showResult(int32_t kind, int32_t variant, const Value& data, bool stays) {
    enum Kind { Ranking = 1, Contest, Castle };
    auto& view = session<NpcHDjiesuan>();
    if (kind == Ranking) view.showRanking(stays);
    if (kind == Contest) variant ? view.showDefeat(stays) : view.showVictory(data.s("name"), stays);
    if (kind == Castle) view.showCastle(data.s("HuiZname"), data.s("name"));
}
const OfferAs results("NpcHDjiesuan.updataReadyTimer", showResult, false);
const Offer<&NpcHDjiesuan::butClick> closing;

}  // namespace
