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
#include "world/notices/WayOut.h"

namespace {

// How an event has ended: the siege of the castle, or a contest that one player wins.
class NpcHDjiesuan : public hd_jiesuanUI {
public:
    NpcHDjiesuan() {
        closeOther = false;  // it comes by itself
        click(tolvek.but_que, [this] { close(); });
        for (UIBase3D* ok : {&shuiyu1.but_que, &suiyu2.but_que}) click(*ok, [] { session<WayOut>().take(); });
        left_.overHandler(then([this] { close(); }));
        for (Basebox* prize : {&tolvek.icon1, &tolvek.icon2}) prize->show(Value(prize->name).i());
        tolvek.item2.show(Value(tolvek.item2.name).i(), Value(tolvek.shuliang.text()).d());
        const Value& awards = table("battle")[MAP_ZHENGFENG];
        const Value& gift = table("gamegift")[awards["award1"][0].i()]["award"][0];
        Basebox* slots[] = {&shuiyu1.item1, &shuiyu1.item2, &shuiyu1.item3};
        for (int i = 0; i < 3 && i < static_cast<int>(gift["award_item"].size()); ++i)
            slots[i]->show(gift["award_item"][i].i(), gift["award_num"][i].d());
        if (!awards["award2"].isNull()) suiyu2.item1.show(awards["award2"].i());
    }
    void showCastle(const std::string& leader, const std::string& guild) {
        tolvek.lab_3.fillIn(guild);
        tolvek.lab_4.fillIn(leader);
        tellCastle();
    }
    void showDefeat() { open(&suiyu2, false); }
    void showWinner(const std::string& winner) {
        shuiyu1.lab_1.text(winner);
        open(winner == myself().nickname ? static_cast<UIBase3D*>(&shuiyu1) : &suiyu2, false);
    }
    void showRanking() { open(nullptr, false); }

private:
    // Everybody hears of it, wherever he is.
    void tellCastle() {
        bool wasThere = MapUtil::here() == MAP_TOLVEK;
        if (isTurn(wasThere ? Turn::Result : Turn::News, then(&NpcHDjiesuan::tellCastle), this,
                   wasThere || !isInFight()))
            open(&tolvek, true);
    }
    // After the siege one may stay where one is, and who was in the castle is led out by then.
    void open(UIBase3D* section, bool stays) {
        constexpr int toRead = 15, untilLedOut = 10;
        for (UIBase3D* one : {static_cast<UIBase3D*>(&duobao), static_cast<UIBase3D*>(&tolvek),
                              static_cast<UIBase3D*>(&shuiyu1), static_cast<UIBase3D*>(&suiyu2)})
            one->visible(one == section);
        show();
        if (stays) left_.start(untilLedOut);
        else session<WayOut>().open(*this, toRead, Events::zhenying_exit, &lab_time);
    }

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
        reply(801104, [](const Message& message) {
            enum End { Ranking = 1, Contest = 2 };
            Reader body(message.body);
            auto kind = body.get<int32_t>();
            if (kind == Ranking) session<NpcHDjiesuan>().showRanking();
            if (kind == Contest) session<NpcHDjiesuan>().showWinner(body.get<std::string>());
        });
    }
};
const Controller<EventResults> eventResults;
// The second number is 0 for who has won.
const OfferAs results("NpcHDjiesuan.updataReadyTimer", [](int32_t kind, int32_t variant, Value data) {
    constexpr int32_t ofBattle = 2, ofCastle = 3;
    auto& view = session<NpcHDjiesuan>();
    if (kind == ofCastle) view.showCastle(data.s("HuiZname"), data.s("name"));
    else if (kind == ofBattle) variant ? view.showDefeat() : view.showWinner(data.s("name"));
});

}  // namespace
