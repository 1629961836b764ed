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

constexpr int32_t unit = 10000;  // the player enters the donation in units of 10000 coins
constexpr int64_t mostUnits = std::numeric_limits<int32_t>::max() / unit;

// Texts of the game by their numbers. The negative one belongs to an error code.
constexpr int32_t highestLevelReached = 10055, noNotice = 10127, levelIsTooExpensive = 10195, tooFewCoins = 21130,
                  enterAmount = 101522, noticeNeedsLevel = 215385, askToDissolve = 1016223, askToLeave = 1016227,
                  guildIsAtTop = -2637;

// The window in which the player donates coins (捐献) to the funds of his guild.
struct HangHuiJuanXianView : TapAway<hanghui_juanxianUI> {
    HangHuiJuanXianView() {
        click(giveButton, &HangHuiJuanXianView::give);
        addEvent(Events::membershipEnds, [this] { close(); });
        listen(amountInput, UIEvent::focusIn, [this] { amountInput.text(""); });
        listen(amountInput, UIEvent::change, [this] {
            if (enteredUnits() > possibleUnits()) amountInput.text(std::to_string(possibleUnits()));
        });
        listen(amountInput, UIEvent::focusOut, [this] { amountInput.text(std::to_string(possibleUnits())); });
    }
    int64_t enteredUnits() const { return toInt(toNumber(amountInput.text())); }
    // The entered amount, but at least 1 and no more than the player has.
    int64_t possibleUnits() const {
        int64_t most = std::clamp(myself().gift / unit, int64_t{1}, mostUnits);
        return std::clamp(enteredUnits(), int64_t{1}, most);
    }
    // Donates exactly the amount that the player sees. If he has spent coins since he entered it, nothing is donated.
    void give() {
        if (enteredUnits() <= 0) return alertLanguage(enterAmount);
        if (enteredUnits() * unit > myself().gift) return alertLanguage(tooFewCoins);
        SendEvent(Events::s_juanxianmoney, static_cast<int32_t>(std::min(enteredUnits(), mostUnits) * unit));
    }
};

// The page with the data of the guild: its name, level, funds and notice. In its lower part the player switches between
// the members, the applicants and the journal.
class HinfoNew : public hanghui_xinxiUI {
public:
    HinfoNew() {
        for (auto& page : pages_) page->setPosition(pageBox.x(), pageBox.y());
        click(levelUpButton, &HinfoNew::levelUp);
        click(donateButton, [] { session<HangHuiJuanXianView>().show(); });
        // The buttons for the applicants and for the journal open their page. A second tap on the button shows the
        // members again.
        click(applicantsButton, [this] { open(shown_ == Applicants ? Members : Applicants); });
        click(journalButton, [this] { open(shown_ == Journal ? Members : Journal); });

        click(leaveButton, [] { MessageAlert(askingToLeave); });
        click(dissolveButton, [] { MessageAlert(askingToDissolve); });
        UIBase3D* backButton = static_cast<View&>(*pages_[Applicants]).getComp("but_ruhui");
        if (backButton) click(*backButton, [this] { open(Members); });
        listen(noticeInput, UIEvent::focusIn, &HinfoNew::beginNotice);
        listen(noticeInput, UIEvent::focusOut, &HinfoNew::sendNotice);
        // The record of the guild, its money, or the player's post have changed.
        addEvent({Events::r_myfamilyinfo, Events::s_h_money, Events::s_familychange}, [this] { showGuild(); });
        follow(*this, [this] {
            return shown_ != Applicants && !session<Guild>().applicants.empty();
        }).tell([this](bool hasNewApplicants) { ObjFilterUtil::showEffect(applicantsButton, hasNewApplicants); });
    }
    void addedToStage() override {
        SendEvent(Events::s_myfamilyinfo);
        if (Guild::isLeading()) SendEvent(Events::s_h_sqlist);
        showGuild();
        bool wantsApplicants = std::exchange(viewData, {}).truthy();  // a prompt about applicants has opened the window
        open(wantsApplicants && Guild::isLeading() ? Applicants : shown_);
    }
    // The next time the page begins with the members. When it is only removed and added again within the same frame, it
    // keeps what it shows.
    void removedFromStage() override {
        doFrameOnce(1, [this] {
            if (!scene()) shown_ = Members;
        });
    }

private:
    enum Page { Members, Applicants, Journal };

    static Asking askingToLeave() {
        return {language(askToLeave, session<UserData>().hcData.name), Events::s_exitfamily};
    }
    static Asking askingToDissolve() {
        std::string castleIsLost =
            Hooks::holdsCastle(myself().familyId) ? "你们还会失去托维克城，城主的称号、战袍和坐骑也要交还。" : "";
        return {language(askToDissolve, session<UserData>().hcData.name) + castleIsLost, Events::s_delfamily};
    }
    void open(Page page) {
        shown_ = page;
        for (int i = Members; i <= Journal; ++i) {
            if (i != page) pages_[i]->removeSelf();
            else if (!pages_[i]->parent()) addChild(pages_[i]);
        }
        showButtons();
    }
    // The buttons for leaving and dissolving the guild are only shown beside the members, so that the player doesn't
    // tap them by mistake.
    void showButtons() {
        bool isLeader = myself().familyState == Guild::Leader;
        showIf(shown_ == Members && !isLeader, leaveButton);
        showIf(shown_ == Members && isLeader, dissolveButton);
        showIf(shown_ != Applicants && Guild::isLeading(), applicantsButton);
        showIf(shown_ != Applicants, journalButton);
    }
    void showGuild() {
        const Hhvo& guild = session<UserData>().hcData;
        guildLabel.text(guild.name);
        leaderLabel.text(guild.huleader);
        levelLabel.text(std::to_string(guild.lvl));
        std::string mostMembers = termsOfLevel(guild.lvl)[MostMembers].s();
        membersLabel.text(std::to_string(guild.user_num) + "/" + mostMembers);
        showFunds(guild);

        bool isEditingNotice = TextInput::focused() == &noticeInput;
        if (!isEditingNotice) noticeInput.text(guild.desc.empty() ? language(noNotice) : guild.desc);
        bool hasLostRights = shown_ == Applicants && !Guild::isLeading();
        if (hasLostRights) open(Members);
        else showButtons();
    }
    // Shows the money of the guild: green if it is enough for the next level, and red if it isn't.
    void showFunds(const Hhvo& guild) {
        fundsLabel.text(termsOfLevel(guild.lvl).isNull()
                            ? language(highestLevelReached)
                            : MoneyUtil::getMoneyShowStr(static_cast<double>(guild.money)));
        bool isAtTop = termsOfLevel(guild.lvl + 1).isNull();
        fundsLabel.color(isAtTop || guild.money >= priceOf(guild.lvl + 1) ? Color::GREEN : Color::RED);
    }
    // The columns of the table of levels that are used here.
    enum LevelColumn { MostMembers = 1, Price = 2, AllowsNotice = 6 };
    static const Value& termsOfLevel(int32_t level) { return Guild::hanghuishuju(Guild::Levels)["update"][level]; }
    static int64_t priceOf(int32_t level) { return static_cast<int64_t>(termsOfLevel(level)[Price].d()); }
    void levelUp() {
        const Hhvo& guild = session<UserData>().hcData;
        if (termsOfLevel(guild.lvl + 1).isNull()) return AlertCode(guildIsAtTop);
        int64_t price = priceOf(guild.lvl + 1);
        if (price > guild.money) return Alert(language(levelIsTooExpensive, price, price - guild.money));
        SendEvent(Events::s_hclvlup);
    }
    // The level from which on a guild can have its own notice. It is 4 if the table names none.
    static int32_t noticeLevel() {
        int32_t level = 0;
        for (const Value& terms : Guild::hanghuishuju(Guild::Levels)["update"].items()) {
            if (terms[AllowsNotice].truthy()) return level;
            ++level;
        }
        return 4;
    }
    void beginNotice() {
        if (Guild::isLeading() && session<UserData>().hcData.lvl < noticeLevel()) {
            noticeInput.blur();
            return Alert(language(noticeNeedsLevel, noticeLevel()));
        }
        if (noticeInput.text() == language(noNotice)) noticeInput.text("");
    }
    // Sends the notice when the player has finished it. An empty one is replaced by the previous one.
    void sendNotice() {
        std::string text = FilterText::getFilterStr(noticeInput.text());
        const std::string& previous = session<UserData>().hcData.desc;
        if (text.empty()) noticeInput.text(previous.empty() ? language(noNotice) : previous);
        else if (text != previous && text != language(noNotice)) SendEvent(Events::s_changedesc, text);
    }

    const std::array<std::shared_ptr<UIBase3D>, 3> pages_{members.fresh(), applicants.fresh(), journal.fresh()};
    Page shown_ = Members;
};

const Registered<HinfoNew> hinfoNew;

}  // namespace
