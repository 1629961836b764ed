#include "config/GlobalConfig.h"
#include "features/guild/events.h"
#include "features/guild/HanghuiNewControl.h"
#include "features/guild/messages.h"
#include "features/guild/window/events.h"
#include "features/guild/window/JournalLines.h"
#include "gamedata/DateUtil.h"
#include "gamedata/UserData.h"
#include "hanghui_chengyuanUI.h"
#include "hanghui_item2UI.h"
#include "hanghui_item3UI.h"
#include "hanghui_jiluUI.h"
#include "hanghui_sqliebiaoUI.h"
#include "net/Asked.h"
#include "net/ScriptRows.h"
#include "screens/widgets/MobileOtherView.h"
#include "screens/widgets/PagedList.h"
#include "script/Offer.h"
#include "velm/OfferRow.h"
#include "world/replication/events.h"

namespace {

const Refusal memberLists(Silent, {Events::s_h_sqlist});
const Refusal memberListsAlways(Never, {listGuildMembers});

std::string classOf(int32_t faction) { return language(faction >= 1 && faction <= 3 ? 10071 + faction : 10110); }

std::string awaySince(int32_t second) {
    int64_t hours = (GlobalConfig::serverSeconds() - second) / 3600;
    if (hours < 1) return language(140084) + language(10311, 1);
    return hours <= 24 ? language(10311, hours) : language(215202);
}

struct Huseritem : hanghui_item2UI {
    void dataSource(const GuildMember& member) {
        const std::string texts[] = {
            member.name,
            languageList(10146, static_cast<size_t>(member.state)),
            std::to_string(member.lvl),
            classOf(member.faction),
            member.gongxian > 10000 ? std::to_string(member.gongxian / 10000) + "W+" : std::to_string(member.gongxian),
            member.line ? languageList(10010, 1) : awaySince(member.offLineTime)};
        for (size_t i = 0; i < lab_.size(); ++i) {
            lab_[i]->text(member.id ? texts[i] : "");
            lab_[i]->color(member.line ? 0xE9DEA9 : 0xCCCCCC);
        }
    }
};

// What one may do with a member, by the posts of both.
int32_t menuOf(int32_t own, int32_t other) {
    using Guild = HanghuiNewControl;
    if (own == Guild::Leader) return other == Guild::Deputy ? 101552 : other == Guild::Elder ? 1015520 : 101551;
    return own == Guild::Deputy && other > Guild::Elder ? 101553 : 101554;
}
// What an entry does follows from its text.
std::vector<MobileOtherView::Entry> actionsOf(int32_t own, int32_t other) {
    using Do = UserGNControl;
    static constexpr std::pair<int32_t, int> actions[] = {{101555, Do::LOOK},
                                                          {101556, Do::COPYname},
                                                          {101557, Do::ADDfriend},
                                                          {10154, Do::JIANGDICHENGYUAN},
                                                          {101542, Do::JIANGDICHENGYUAN},
                                                          {10155, Do::TISHENGFUHUIZHANG},
                                                          {101541, Do::TISHENGZHANGLAO},
                                                          {101543, Do::JIANGDIZHANGLAO},
                                                          {10156, Do::TICHUHANGHUI},
                                                          {10157, Do::ZHUANRANG}};
    std::vector<MobileOtherView::Entry> entries;
    std::string menu = language(menuOf(own, other));
    for (std::string_view text : split(menu, ','))
        for (const auto& [id, action] : actions)
            if (language(id) == text) {
                entries.push_back({std::string(text), action});
                break;
            }
    return entries;
}

class HanghuiChengyuan : public hanghui_chengyuanUI {
public:
    HanghuiChengyuan() {
        list_zt.selectHandler(then(&HanghuiChengyuan::openMenu));
        list_zt.clickRest = true;
        listen(list_zt, UIEvent::mouseDown, [this] { hadMenu_ = session<MobileOtherView>().parent() != nullptr; });
        addEvent({Events::s_familychange, Events::s_h_money, Events::membersChanged}, [this] { ask(); });
        server_.reply(listGuildMembers, *this, &HanghuiChengyuan::came);
    }
    void addedToStage() override { ask(); }

private:
    // Whoever looks at the members of his guild goes on doing so when one comes or goes.
    void ask() {
        if (!myself().familyId) return;
        bool isOther = guild_ != myself().familyId;
        guild_ = myself().familyId;
        isOther ? members_.begin({}) : members_.again();
    }
    void came(const GuildMembers& page, const Asked<GuildPageRequest>& asked) {
        members_.came(asked, page.rows, page.total);
    }
    // A tap while the menu is there only closes it.
    void openMenu(int index) {
        const GuildMember* member = list_zt.getItem<GuildMember>(index);
        if (std::exchange(hadMenu_, false) || !member || !member->id || member->id == myself().id)
            return session<MobileOtherView>().close();
        session<MobileOtherView>().showEntries({.id = member->id, .name = member->name},
                                               actionsOf(myself().familyState, member->state));
    }

    BaseControl server_;
    PagedList<Huseritem, GuildMember, GuildPageRequest> members_{
        list_zt, then([this](const GuildPageRequest& query) { server_.con.Send(listGuildMembers, query); })};
    int64_t guild_ = 0;
    bool hadMenu_ = false;  // when the finger came down
};

struct HsqItem : hanghui_item3UI {
    int32_t id = 0;
    HsqItem() {
        click(btn_ty, [this] { SendEvent(Events::s_tongyiadd, id); });
        click(btn_jj, [this] { SendEvent(Events::s_jujueadd, id); });
    }
    void dataSource(const GuildApplicant& applicant) {
        id = applicant.id;
        lab_1.text(applicant.name);
        lab_2.text(std::to_string(applicant.lvl));
        lab_3.text(classOf(applicant.faction));
        lab_4.text(DateUtil::getTimeFormat1(int64_t{applicant.time} * 1000));
    }
};

// Who wants to join.
class Hsjoin : public hanghui_sqliebiaoUI {
public:
    Hsjoin() {
        click(check_zd, &Hsjoin::changeOpen);
        addEvent(Events::r_myfamilyinfo, &Hsjoin::showOpen);
        server_.reply(Events::s_h_sqlist,
                      [this](const std::vector<GuildApplicant>& all) { list_zt.array<HsqItem>(all); });
    }
    void addedToStage() override {
        showOpen();
        SendEvent(Events::s_h_sqlist);
    }

private:
    void showOpen() { check_zd.selected(session<UserData>().hcData.zidong == 0); }
    void changeOpen() {
        if (myself().familyState != HanghuiNewControl::Leader) return check_zd.selected(!check_zd.selected());
        session<UserData>().hcData.zidong = !check_zd.selected();
        SendEvent(Events::s_zidongfamily, check_zd.selected(), session<UserData>().hcData.cangkuLvl);
    }

    BaseControl server_;
};

// What has happened in the guild.
class H_jiluView : public hanghui_jiluUI {
public:
    H_jiluView() { server_.reply(Events::s_hjulu, *this, &H_jiluView::came); }
    void addedToStage() override {
        pan_jl.scrollTo();
        SendEvent(Events::s_hjulu, 1);
    }

private:
    void came(const std::vector<GuildLine>& all) {
        lines_.show(all);
        pan_jl.refresh();
    }

    JournalLines& lines_ = pan_jl.addChild<JournalLines>(pan_jl.width() - 20);
    BaseControl server_;
};

const Registered<HanghuiChengyuan, Hsjoin, H_jiluView> hanghuiChengyuan;

const OfferRow<Huseritem, GuildMember> memberRow;
const OfferRow<HsqItem, GuildApplicant> applicantRow;

// For scripts.
const OfferMember menuOfMember[] = {
    {"setData",
     [](MobileOtherView& menu, const GuildMember& member) {
         menu.showEntries({.id = member.id, .name = member.name}, actionsOf(myself().familyState, member.state));
     }},
    {"removded", &MobileOtherView::close},
};
// Page, two filters, and how many.
const OnScript<int32_t, int32_t, int32_t, std::optional<int32_t>> membersEvent(
    "s_huser_list", [](int32_t page, int32_t filter, int32_t second, std::optional<int32_t> length) {
        Send(listGuildMembers, GuildPageRequest{page, filter, second, length.value_or(8)});
    });

}  // namespace
