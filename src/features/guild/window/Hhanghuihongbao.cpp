#include "base/clock.h"
#include "base/number.h"
#include "base/text.h"
#include "fahongbaoUI.h"
#include "features/guild/events.h"
#include "features/guild/HanghuiNewControl.h"
#include "features/guild/messages.h"
#include "features/guild/window/events.h"
#include "features/guild/window/JournalLines.h"
#include "gamedata/DateUtil.h"
#include "gamedata/Definitions.h"
#include "gamedata/GameStatic.h"
#include "gamedata/MoneyUtil.h"
#include "gamedata/Prompts.h"
#include "gamedata/UserData.h"
#include "hanghui_hongbao2UI.h"
#include "hanghui_hongbaoUI.h"
#include "hanghui_huodong_itemUI.h"
#include "hanghui_huodongUI.h"
#include "hanghui_yaoyiyao_list2UI.h"
#include "hanghui_yaoyiyao_listUI.h"
#include "hanghui_yaoyiyaoUI.h"
#include "net/Connection.h"
#include "screens/Deal.h"
#include "screens/panels/SystemOpen.h"
#include "screens/texts.h"
#include "screens/widgets/AddTishi.h"
#include "screens/widgets/BaseBoxpanel.h"
#include "screens/widgets/setAwaditem.h"
#include "screens/widgets/TabPane.h"
#include "script/Offer.h"
#include "script/ScriptEvents.h"
#include "velm/Clip.h"
#include "velm/OfferRow.h"
#include "velm/Tween.h"
#include "world/replication/events.h"

namespace {

using Guild = HanghuiNewControl;

// Nothing when it is on each day.
std::string daysOf(const Value& activity) {
    constexpr size_t week = 7;
    if (activity["open_week"].size() == week) return {};
    std::string days;
    for (const Value& day : activity["open_week"].items())
        days += (days.empty() ? "" : "、") + DateUtil::weekDayName(day.i());
    return days + " ";
}

// When the guild may be called again, to whatever it is.
struct NextCall : Owner {
    double time = 0;  // of the frame clock
};

// What the guild does together. Who leads it may call the others.
class ActivityItem : public hanghui_huodong_itemUI {
public:
    ActivityItem() {
        click(btn_qw, &ActivityItem::go);
        click(btn_zj, &ActivityItem::summon);
    }
    void dataSource(int32_t id) {
        id_ = id;
        const Value& row = table("activity")[id];
        lab_name.text(row.s("name"));
        lab_time.text("活动时间：" + daysOf(row) + row.s("show_time"));
        lab_lvl.text("需要等级：" + zhuanHuan(row.i("level")));
        setAwaditem(award_, row["award"], Value::list());
    }

private:
    static constexpr int32_t siege = 19, cave = 300;  // the cave has a station

    void go() {
        const Value& row = table("activity")[id_];
        if (!reachLvl(row.i("level"), Aloud)) return;
        if (id_ == siege && !isSiege(row)) return AlertCode(Texts::notBegun);
        if (id_ != siege && row.s("name") == "瑟洛窟") return Prompts::chuansong(cave, 0);
        session<GameStatic>().sendes(row);
    }
    // The first one comes on a day of its own, whatever the day of the week.
    static bool isSiege(const Value& row) {
        const Value& hours = row["open_time"];
        return DateUtil::gongchen(row) && DateUtil::activityIsEnd(hours[0].i(), hours[1].i()) == DateUtil::Running;
    }
    void summon() {
        constexpr double pause = 10000;
        auto& next = session<NextCall>();
        if (CacheTimer::time < next.time) return;
        if (!Guild::isLeading()) return alertLanguage(215345);
        const Value& row = table("activity")[id_];
        if (id_ == siege ? !isSiege(row) : !DateUtil::OpenTimeStart(row)) return AlertCode(Texts::notBegun);
        SendEvent(Events::s_hanghuizhaoji, id_);
        next.time = CacheTimer::time + pause;
    }

    int32_t id_ = 0;
    BaseBoxpanel& award_ = addOver<BaseBoxpanel>(vie_award, 3, 1, SlotLook{.offx = 12});
};

struct HanghuiActivityNew : hanghui_huodongUI {
    HanghuiActivityNew() {
        std::vector<int32_t> all{18, 17, 19};
        drop(all, [](int32_t id) { return table("activity")[id].isNull(); });
        list_hd.array<ActivityItem>(all);
    }
};

struct ShakerAt {
    int32_t type;  // his place
    std::string name;
    int32_t lvl;
};
struct HanghuiYaoListView : hanghui_yaoyiyao_listUI {
    void dataSource(const ShakerAt& one) { dataSource(Numbered<GuildShaker>{one.type, {one.lvl, one.name}}); }
    void dataSource(const Numbered<GuildShaker>& shaker) {
        lab_1.text(std::to_string(shaker.index));
        lab_2.text(shaker.row.name);
        lab_3.text(std::to_string(shaker.row.lvl));
        const Value& awards = Guild::hanghuishuju(Guild::Shakes)["list"];
        const Value* award = &awards[0];
        for (const Value& one : awards.items())
            if (one["rank"][0].i() <= shaker.index && shaker.index <= one["rank"][1].i()) award = &one;
        setAwaditem(award_, (*award)["award_item"], (*award)["award_num"]);
    }

private:
    BaseBoxpanel& award_ = addOver<BaseBoxpanel>(vie_award, 3, 1, SlotLook{.offx = 3});
};

// What one has won, beside the dice.
struct HanghuiYaoAward : hanghui_yaoyiyao_list2UI {
    BaseBoxpanel& award = addOver<BaseBoxpanel>(vie_award, 1, 5, SlotLook{.offy = 5});
    void dataSource(const Value& won) { setAwaditem(award, won["award_item"], won["award_num"]); }
};

// Four dice for everybody who was here long enough today; those with the most points are paid.
class HanghuiYaoView : public hanghui_yaoyiyaoUI {
public:
    HanghuiYaoView() {
        for (size_t i = 0; i < dice_.size(); ++i) {
            dice_[i] = &add<Clip>("png.guild.clip_touzi", 10, 1);
            dice_[i]->setPosition(vie_touzi.x() + static_cast<double>(i) * 94, vie_touzi.y());
        }
        click(btn_yao, [] { SendEvent(Events::s_getYao); });
        addEvent(Events::r_getYaoList, &HanghuiYaoView::showState);
        server_.reply(Events::s_getYao, *this, &HanghuiYaoView::isAward);
    }
    void addedToStage() override {
        constexpr int pause = 5000;  // nobody tells when others have shaken
        doLoop(pause, &HanghuiYaoView::ask);
        isRolling_ = false;
        ask();
        showState();
    }
    void removedFromStage() override { clearTimer(&HanghuiYaoView::ask); }

private:
    void ask() { SendEvent(Events::s_getYaoList); }
    void showState() {
        if (isRolling_) return;  // the dice tell first
        auto& guild = session<Guild>();
        lab_dian.text(std::to_string(guild.shakes.zong));
        list_ph.array<HanghuiYaoListView>(numbered(guild.shakes.rows));
        countDown();
    }
    void countDown() {
        Guild::Due due = session<Guild>().yaotimes();
        lab_cishu.fillIn(due.left);
        btn_yao.disabled(due.left <= 0);
        showIf(due.left <= 0 && due.wait > 0, lab_time);
        lab_time.fillIn(DateUtil::getPeriodTimes4(due.wait));
        if (parent() && due.left <= 0 && due.wait > 0) doOnce(1000, &HanghuiYaoView::countDown);
    }
    void isAward(const std::array<int32_t, 4>& faces) {
        isRolling_ = true;
        btn_yao.disabled(true);  // until the list has come
        faces_ = faces;
        for (int64_t i = 0; i < 4; ++i)
            Tween::count(0, 30 * static_cast<double>(i + 1), 0.5 * static_cast<double>(i + 1),
                         then([this, i](double step) { dice_[i]->index(static_cast<int>(step / 2 + 1) % 10); }),
                         then([this, i] {
                             dice_[i]->index(faces_[i]);
                             if (i == 3) {
                                 isRolling_ = false;
                                 ask();
                             }
                         }));
    }

    std::array<Clip*, 4> dice_{};
    std::array<int32_t, 4> faces_{};
    bool isRolling_ = false;
    BaseControl server_;
};

// Ingots for so many members, who take them as they come.
class NewHangHuiRedBag : public fahongbaoUI {
public:
    NewHangHuiRedBag() {
        for (TextInput* field : {&num, &num1}) listen(*field, UIEvent::focusIn, [field] { field->text(""); });
        listen(num, UIEvent::change, [this] {
            if (toInt(toNumber(num.text())) > myself().yb) num.text(std::to_string(myself().yb));
        });
        click(btn_zidong, &NewHangHuiRedBag::send);
        server_.reply(Events::s_sendhongbao, [this] { close("ok"); });
        server_.unknown(Events::s_sendhongbao, [this] { close("ok"); });
        addEvent(Events::membershipEnds, [this] { close(""); });
    }
    void close(const std::string& type) override {
        fahongbaoUI::close(type);
        num.text("1000");
        num1.text("1");
    }

private:
    void send() {
        int32_t ingots = toInt(toNumber(num.text())), count = toInt(toNumber(num1.text()));
        if (ingots > myself().yb) {
            AlertCode(Texts::tooPoor);
            return close("poor");
        }
        if (count > Guild::hanghuishuju(Guild::Packets)["list"][0].i("max_gift")) return Alert("最多派发50个人");
        if (ingots <= 0) return AlertCode(101835);
        if (count <= 0) return AlertCode(101836);
        if (ingots < count) return AlertCode(101831);
        auto sending = [](int32_t ingots, int32_t count) -> Asking {
            return paying(
                {MoneyUtil::Yuanbao, ingots, false},
                language(21124, Deal::sum, Html(myself().nickname).markup) + "共" + std::to_string(count) + "份。",
                {Events::s_sendhongbao, 0, ingots, count});
        };
        MessageAlert({sending, ingots, count});
    }
    BaseControl server_;
};

class RedPackets : public hanghui_hongbao2UI {
public:
    RedPackets() {
        click(btn_qiang1, [] {
            const auto& packets = session<Guild>().packets;
            if (packets.empty()) alertLanguage(215184);
            else SendEvent(Events::s_getHongbao, packets[0].id);
        });
        click(btn_zidong, [] { session<NewHangHuiRedBag>().popup(); });
        addEvent(Events::r_getHongbaojilu, &RedPackets::showCount);
        redrawOn({Events::s_lingquhongbao, Events::s_gengxinhongbao}, &RedPackets::askJournal);
        server_.reply(listPacketJournal, *this, &RedPackets::came);
    }
    void addedToStage() override {
        ask();
        showCount();
    }

private:
    void ask() {
        SendEvent(Events::s_getHongbaojilu);
        askJournal();
    }
    void askJournal() { SendEvent(Events::s_cangkujilu); }
    void showCount() {
        size_t count = session<Guild>().packets.size();
        lab_hbsl.fillIn(count);
        showIf(count > 0, clip_hb);
    }
    void came(const std::vector<GuildLine>& all) {
        lines_.show(all);
        showIf(all.empty(), lab_wu);
        pan_jl.refresh();
    }

    JournalLines& lines_ = pan_jl.addChild<JournalLines>(pan_jl.width() - 10);
    BaseControl server_;
};

class Hhanghuihongbao : public hanghui_hongbaoUI {
public:
    Hhanghuihongbao() {
        tabs_.additem(but_huodong, huodong);
        tabs_.additem(but_yaoyiyao, vie_yaoyiyao);
        tabs_.additem(but_2, yuanbao);
        tabs_.setindex(0);
        addEvent(Events::s_gethongbaojie, [this] { jiemian(2); });
        followTishi(but_yaoyiyao, 100, 0, [] { return session<Guild>().yaotimes().left > 0; });
        followTishi(but_2, 100, 0, [] { return !session<Guild>().packets.empty(); });
    }
    void jiemian(int page) { tabs_.setindex(page); }
    void addedToStage() override {
        jiemian(std::max(std::exchange(session<GameStatic>().hongbaoIndex, 0), std::exchange(viewData, {}).i()));
    }

private:
    TabPane& tabs_ = add<TabPane>(Callback(), false);
};

const Registered<Hhanghuihongbao, HanghuiActivityNew, HanghuiYaoView, RedPackets, HanghuiYaoAward> hhanghuihongbao;
const Offer<&Hhanghuihongbao::jiemian> packetsPage;
const OfferRow<HanghuiYaoListView, ShakerAt> shakerRow;
const ScriptEvent<int32_t> s_getYaoaward("s_getYaoaward");  // what one has won; only scripts tell
// Scripts ask for the dice by a switch of their own, and open the window then.
constexpr int dicePage = 1;
const OfferAs asksForDice[] = {
    {"GlobalVar.yaoyiyao", Told{[] { return session<GameStatic>().hongbaoIndex == dicePage ? 1 : -1; }}},
    {"GlobalVar.yaoyiyao=",
     [](int32_t asked) {
         if (asked == 1) session<GameStatic>().hongbaoIndex = dicePage;
     }},
};

}  // namespace
