#include "base/number.h"
#include "features/guild/events.h"
#include "features/guild/HanghuiNewControl.h"
#include "features/guild/window/events.h"
#include "gamedata/FilterText.h"
#include "gamedata/MoneyUtil.h"
#include "gamedata/UserData.h"
#include "hanghui_juanxianUI.h"
#include "hanghui_xinxiUI.h"
#include "screens/hooks.h"
#include "screens/Watcher.h"
#include "screens/widgets/Color.h"
#include "screens/widgets/TapAway.h"
#include "script/Screen.h"
#include "velm/ObjFilterUtil.h"
#include "world/replication/events.h"

namespace {

using Guild = HanghuiNewControl;

const Screen<UIBase3D> members("HanghuiChengyuan"), applicants("Hsjoin"), journal("H_jiluView");

constexpr int32_t unit = 10000;  // coins that are given at once
constexpr int64_t mostUnits = std::numeric_limits<int32_t>::max() / unit;
constexpr int guildAtTop = -2637;

struct HangHuiJuanXianView : TapAway<hanghui_juanxianUI> {
    HangHuiJuanXianView() {
        click(but_jx, &HangHuiJuanXianView::give);
        addEvent(Events::membershipEnds, [this] { close(); });
        listen(text_gxd, UIEvent::focusIn, [this] { text_gxd.text(""); });
        listen(text_gxd, UIEvent::change, [this] {  // what he gives is what he has seen there
            if (typed() > count()) text_gxd.text(std::to_string(count()));
        });
        listen(text_gxd, UIEvent::focusOut, [this] { text_gxd.text(std::to_string(count())); });
    }
    int64_t typed() const { return toInt(toNumber(text_gxd.text())); }
    // No more than the player has.
    int64_t count() const {
        return std::clamp(typed(), int64_t{1}, std::clamp(myself().gift / unit, int64_t{1}, mostUnits));
    }
    // Just what stands there: since the last time he may have less.
    void give() {
        if (typed() <= 0) return alertLanguage(101522);
        if (typed() * unit > myself().gift) return alertLanguage(21130);
        SendEvent(Events::s_juanxianmoney, static_cast<int32_t>(std::min(typed(), mostUnits) * unit));
    }
};

// The guild itself, and below it the members, who wants to join, or what has happened.
class HinfoNew : public hanghui_xinxiUI {
public:
    HinfoNew() {
        for (auto& page : pages_) page->setPosition(vie_chengyuan.x(), vie_chengyuan.y());
        click(btn_shengji, &HinfoNew::levelUp);
        click(btn_juanxian, [] { session<HangHuiJuanXianView>().show(); });
        click(btn_shenqing, [this] { open(shown_ == Applicants ? Members : Applicants); });
        click(btn_jilu, [this] { open(shown_ == Journal ? Members : Journal); });
        click(btn_tuichu, [] { MessageAlert(leaving); });
        click(btn_jiesan, [] { MessageAlert(dissolving); });
        if (auto* back = static_cast<View&>(*pages_[Applicants]).getComp("but_ruhui"))
            click(*back, [this] { open(Members); });
        listen(lab_gonggao, UIEvent::focusIn, &HinfoNew::beginNotice);
        listen(lab_gonggao, UIEvent::focusOut, &HinfoNew::sendNotice);
        addEvent(Events::r_myfamilyinfo, &HinfoNew::setInfo);
        addEvent(Events::s_h_money, &HinfoNew::setInfo);
        addEvent(Events::s_familychange, &HinfoNew::setInfo);
        follow(*this, [this] {
            return shown_ != Applicants && !session<Guild>().applicants.empty();
        }).tell([this](bool on) { ObjFilterUtil::showEffect(btn_shenqing, on); });
    }
    void addedToStage() override {
        SendEvent(Events::s_myfamilyinfo);
        if (Guild::isLeading()) SendEvent(Events::s_h_sqlist);
        setInfo();
        open(std::exchange(viewData, {}).truthy() && Guild::isLeading() ? Applicants : shown_);
    }
    // It begins at the members, unless it is only shown anew.
    void removedFromStage() override {
        doFrameOnce(1, [this] {
            if (!scene()) shown_ = Members;
        });
    }

private:
    enum Page { Members, Applicants, Journal };

    static Asking leaving() { return {language(1016227, session<UserData>().hcData.name), Events::s_exitfamily}; }
    static Asking dissolving() {
        std::string castle =
            Hooks::holdsCastle(myself().familyId) ? "你们还会失去托维克城，城主的称号、战袍和坐骑也要交还。" : "";
        return {language(1016223, session<UserData>().hcData.name) + castle, Events::s_delfamily};
    }
    void open(Page page) {
        shown_ = page;
        for (int i = Members; i <= Journal; ++i) {
            if (i != page) pages_[i]->removeSelf();
            else if (!pages_[i]->parent()) addChild(pages_[i]);
        }
        showButtons();
    }
    // Nobody leaves from another page than the first by mistake.
    void showButtons() {
        bool isLeader = myself().familyState == Guild::Leader;
        showIf(shown_ == Members && !isLeader, btn_tuichu);
        showIf(shown_ == Members && isLeader, btn_jiesan);
        showIf(shown_ != Applicants && Guild::isLeading(), btn_shenqing);
        showIf(shown_ != Applicants, btn_jilu);
    }
    void setInfo() {
        const Hhvo& guild = session<UserData>().hcData;
        const Value& levels = Guild::hanghuishuju(Guild::Levels)["update"];
        lab_name.text(guild.name);
        lab_huizhang.text(guild.huleader);
        lab_lvl.text(std::to_string(guild.lvl));
        lab_renshu.text(std::to_string(guild.user_num) + "/" + levels[guild.lvl][1].s());
        bool isTop = levels[guild.lvl + 1].isNull();
        lab_zijin.text(levels[guild.lvl].isNull() ? language(10055)
                                                  : MoneyUtil::getMoneyShowStr(static_cast<double>(guild.money)));
        lab_zijin.color(isTop || guild.money >= priceOf(guild.lvl + 1) ? Color::GREEN : Color::RED);
        if (TextInput::focused() != &lab_gonggao) lab_gonggao.text(guild.desc.empty() ? language(10127) : guild.desc);
        if (shown_ == Applicants && !Guild::isLeading()) open(Members);
        else showButtons();
    }
    static int64_t priceOf(int32_t level) {
        return static_cast<int64_t>(Guild::hanghuishuju(Guild::Levels)["update"][level][2].d());
    }
    void levelUp() {
        const Hhvo& guild = session<UserData>().hcData;
        if (Guild::hanghuishuju(Guild::Levels)["update"][guild.lvl + 1].isNull()) return AlertCode(guildAtTop);
        int64_t price = priceOf(guild.lvl + 1);
        if (price > guild.money) return Alert(language(10195, price, price - guild.money));
        SendEvent(Events::s_hclvlup);
    }
    // Small guilds keep the notice that the game gives them.
    static int32_t noticeLevel() {
        int32_t level = 0;
        for (const Value& terms : Guild::hanghuishuju(Guild::Levels)["update"].items()) {
            if (terms[6].truthy()) return level;
            ++level;
        }
        return 4;
    }
    void beginNotice() {
        if (Guild::isLeading() && session<UserData>().hcData.lvl < noticeLevel()) {
            lab_gonggao.blur();
            return Alert(language(215385, noticeLevel()));
        }
        if (lab_gonggao.text() == language(10127)) lab_gonggao.text("");
    }
    void sendNotice() {
        std::string text = FilterText::getFilterStr(lab_gonggao.text());
        const std::string& before = session<UserData>().hcData.desc;
        if (text.empty()) lab_gonggao.text(before.empty() ? language(10127) : before);
        else if (text != before && text != language(10127)) SendEvent(Events::s_changedesc, text);
    }

    const std::array<std::shared_ptr<UIBase3D>, 3> pages_{members.fresh(), applicants.fresh(), journal.fresh()};
    Page shown_ = Members;
};

const Registered<HinfoNew> hinfoNew;

}  // namespace
