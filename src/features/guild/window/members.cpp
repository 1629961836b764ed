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

const Refusal applicantRefusal(Silent, {Events::s_h_sqlist});
const Refusal memberRefusal(Never, {listGuildMembers});

constexpr int32_t onlineStates = 10010, postNames = 10146;  // texts that are lists

// The name of a class. An unknown one has the name "any class".
std::string classOf(int32_t faction) {
    constexpr int32_t firstClass = 10072, anyClass = 10110;
    bool isKnown = faction >= 1 && faction <= 3;
    return language(isKnown ? firstClass + faction - 1 : anyClass);
}

// For how long a member has been offline: "less than 1 hour", "5 hours", "more than a day".
std::string awaySince(int32_t second) {
    constexpr int32_t lessThan = 140084, someHours = 10311, moreThanDay = 215202;
    int64_t hours = (GlobalConfig::serverSeconds() - second) / 3600;
    if (hours < 1) return language(lessThan) + language(someHours, 1);
    return hours <= 24 ? language(someHours, hours) : language(moreThanDay);
}

// A row in the list of members.
struct Huseritem : hanghui_item2UI {
    void dataSource(const GuildMember& member) {
        const std::pair<Label*, std::string> texts[] = {
            {&nameLabel, member.name},
            {&postLabel, languageList(postNames, static_cast<size_t>(member.state))},
            {&levelLabel, std::to_string(member.lvl)},
            {&classLabel, classOf(member.faction)},
            {&contributionLabel, shortNumber(member.gongxian)},
            {&stateLabel, member.line ? languageList(onlineStates, 1) : awaySince(member.offLineTime)}};
        bool hasArrived = member.id != 0;  // else the server hasn't sent this page of the list yet
        for (const auto& [label, text] : texts) {
            label->text(hasArrived ? text : "");
            label->color(member.line ? 0xE9DEA9 : 0xCCCCCC);
        }
    }

private:
    static std::string shortNumber(int32_t points) {
        return points > 10000 ? std::to_string(points / 10000) + "W+" : std::to_string(points);
    }
};

// The text with the entries of the menu for a member. Which one it is depends on the posts of the player and the
// member.
int32_t menuFor(int32_t ownPost, int32_t memberPost) {
    using Guild = HanghuiNewControl;
    constexpr int32_t forMember = 101551, forDeputy = 101552, forElder = 1015520, ofDeputy = 101553,
                      withoutPosts = 101554;
    if (ownPost == Guild::Leader) {
        if (memberPost == Guild::Deputy) return forDeputy;
        return memberPost == Guild::Elder ? forElder : forMember;
    }
    bool canExpel = ownPost == Guild::Deputy && memberPost > Guild::Elder;
    return canExpel ? ofDeputy : withoutPosts;
}
// The entries of the menu for a member. The text of an entry decides about its action: it is compared with the texts of
// all actions.
std::vector<MobileOtherView::Entry> actionsFor(int32_t ownPost, int32_t memberPost) {
    using Do = UserGNControl;
    static constexpr std::pair<int32_t, int> actions[] = {
        {101555, Do::LOOK},              // looks at the member's equipment
        {101556, Do::COPYname},          // copies his name
        {101557, Do::ADDfriend},         // asks him to be a friend
        {10154, Do::JIANGDICHENGYUAN},   // makes him an ordinary member
        {101542, Do::JIANGDICHENGYUAN},  // the same
        {10155, Do::TISHENGFUHUIZHANG},  // makes him the deputy
        {101541, Do::TISHENGZHANGLAO},   // makes him an elder
        {101543, Do::JIANGDIZHANGLAO},   // makes the deputy an elder
        {10156, Do::TICHUHANGHUI},       // expels him
        {10157, Do::ZHUANRANG}};         // makes him the leader
    std::vector<MobileOtherView::Entry> entries;
    std::string menu = language(menuFor(ownPost, memberPost));
    for (std::string_view text : split(menu, ','))
        for (const auto& [textOfAction, action] : actions)
            if (language(textOfAction) == text) {
                entries.push_back({std::string(text), action});
                break;
            }
    return entries;
}

// The list of the guild's members (行会成员). A tap on one opens a menu with what the player can do for or with him.
class HanghuiChengyuan : public hanghui_chengyuanUI {
public:
    HanghuiChengyuan() {
        memberList.selectHandler(then(&HanghuiChengyuan::openMenu));
        memberList.clickRest = true;
        listen(memberList, UIEvent::mouseDown, [this] { hadMenu_ = session<MobileOtherView>().parent() != nullptr; });
        addEvent({Events::s_familychange, Events::s_h_money, Events::membersChanged}, [this] { request(); });
        server_.reply(listGuildMembers, *this, &HanghuiChengyuan::showPage);
    }
    void addedToStage() override { request(); }

private:
    // Requests the members again. The list keeps its place unless the player is in another guild now.
    void request() {
        if (!myself().familyId) return;
        bool isNewGuild = guild_ != myself().familyId;
        guild_ = myself().familyId;
        if (isNewGuild) members_.begin({});
        else members_.again();
    }
    void showPage(const GuildMembers& page, const Asked<GuildPageRequest>& asked) {
        members_.came(asked, page.rows, page.total);
    }
    // Opens the menu for the tapped member. If a menu was open when the finger came down, the tap only closes it.
    void openMenu(int index) {
        const GuildMember* member = memberList.getItem<GuildMember>(index);
        bool closesMenu = std::exchange(hadMenu_, false);
        bool isOtherMember = member && member->id && member->id != myself().id;
        if (closesMenu || !isOtherMember) return session<MobileOtherView>().close();
        session<MobileOtherView>().showEntries({.id = member->id, .name = member->name},
                                               actionsFor(myself().familyState, member->state));
    }

    BaseControl server_;
    PagedList<Huseritem, GuildMember, GuildPageRequest> members_{
        memberList, then([this](const GuildPageRequest& query) { server_.con.Send(listGuildMembers, query); })};
    int64_t guild_ = 0;     // whose members are shown
    bool hadMenu_ = false;  // a menu was open when the finger came down
};

// A row in the list of applicants, with the buttons to accept and to refuse the player.
struct HsqItem : hanghui_item3UI {
    int32_t id = 0;
    HsqItem() {
        click(acceptButton, [this] { SendEvent(Events::s_tongyiadd, id); });
        click(refuseButton, [this] { SendEvent(Events::s_jujueadd, id); });
    }
    void dataSource(const GuildApplicant& applicant) {
        id = applicant.id;
        nameLabel.text(applicant.name);
        levelLabel.text(std::to_string(applicant.lvl));
        classLabel.text(classOf(applicant.faction));
        timeLabel.text(DateUtil::getTimeFormat1(int64_t{applicant.time} * 1000));
    }
};

// The list of players who want to join the guild (入会申请). The leader can also let them join without an answer.
class Hsjoin : public hanghui_sqliebiaoUI {
public:
    Hsjoin() {
        click(openCheck, &Hsjoin::changeOpen);
        addEvent(Events::r_myfamilyinfo, &Hsjoin::showOpen);
        server_.reply(Events::s_h_sqlist, [this](const std::vector<GuildApplicant>& applicants) {
            applicantList.array<HsqItem>(applicants);
        });
    }
    void addedToStage() override {
        showOpen();
        SendEvent(Events::s_h_sqlist);
    }

private:
    void showOpen() { openCheck.selected(session<UserData>().hcData.zidong == 0); }
    void changeOpen() {
        bool isOpen = openCheck.selected();
        if (myself().familyState != HanghuiNewControl::Leader) return openCheck.selected(!isOpen);  // undoes the tap
        session<UserData>().hcData.zidong = !isOpen;
        SendEvent(Events::s_zidongfamily, isOpen, session<UserData>().hcData.cangkuLvl);
    }

    BaseControl server_;
};

// The journal of the guild (行会记录): who has joined, left or donated something.
class H_jiluView : public hanghui_jiluUI {
public:
    H_jiluView() { server_.reply(Events::s_hjulu, *this, &H_jiluView::showLines); }
    void addedToStage() override {
        journalPanel.scrollTo();
        SendEvent(Events::s_hjulu, 1);
    }

private:
    void showLines(const std::vector<GuildLine>& lines) {
        lines_.show(lines);
        journalPanel.refresh();
    }

    JournalLines& lines_ = journalPanel.addChild<JournalLines>(journalPanel.width() - 20);
    BaseControl server_;
};

const Registered<HanghuiChengyuan, Hsjoin, H_jiluView> hanghuiChengyuan;

const OfferRow<Huseritem, GuildMember> memberRow;
const OfferRow<HsqItem, GuildApplicant> applicantRow;

// For scripts.
const OfferMember menuOfMember[] = {
    {"setData",
     [](MobileOtherView& menu, const GuildMember& member) {
         menu.showEntries({.id = member.id, .name = member.name}, actionsFor(myself().familyState, member.state));
     }},
    {"removded", &MobileOtherView::close},
};
// The values are the number of the page, two filters, and the number of rows on a page.
const OnScript<int32_t, int32_t, int32_t, std::optional<int32_t>> membersEvent(
    "s_huser_list", [](int32_t page, int32_t kind, int32_t start, std::optional<int32_t> length) {
        Send(listGuildMembers, GuildPageRequest{page, kind, start, length.value_or(8)});
    });

}  // namespace
