#include "base/number.h"
#include "features/social/mail/messages.h"
#include "gamedata/DateUtil.h"
#include "gamedata/events.h"
#include "gamedata/MoreUtil.h"
#include "net/ScriptRows.h"
#include "screens/panels/rules.h"
#include "screens/widgets/BaseBoxpanel.h"
#include "screens/widgets/nameTip.h"
#include "script/session.h"
#include "session/hud/events.h"
#include "velm/Label.h"
#include "velm/OfferRow.h"
#include "velm/Panel.h"
#include "velm/Taps.h"
#include "youjian_itemUI.h"
#include "youjianUI.h"

namespace {

constexpr int mailPrompt = 4;  // the button on the main screen that opens the mailbox

constexpr int32_t allWithoutItems = 0;  // in place of a letter's id, see deleteMail

constexpr int32_t allClaimed = 10241, claimBeforeDeleting = 20020, askToDeleteAll = 200406, nothingToDelete = 215207;

// Shows the player a button on the main screen while there is something for him in the mailbox. It also keeps the list
// of letters, so that the window has it when it opens.
struct MailPrompt : BaseControl {
    bool waits = false;              // the button is shown
    bool isNew = false;              // a letter has arrived since the list was requested
    std::vector<MailSummary> mails;  // in the order of the window
    MailPrompt() {
        reply(listMails, [this](const std::vector<MailSummary>& received) {
            isNew = false;
            waits = any(received, holdsItems);
            if (waits) SendEvent(Events::zhutishi, mailPrompt);
            else SendEvent(Events::guanzhutishi, mailPrompt);
        });
        reply(newMail, [this] {
            waits = true;
            isNew = true;
            SendEvent(Events::zhutishi, mailPrompt);
        });
    }
    void start() override { con.Send(listMails); }
    // Hides the button when the player has read all letters. It stays if the list is out of date.
    void stop() {
        if (isNew) return;
        waits = false;
        SendEvent(Events::guanzhutishi, mailPrompt);
    }
};

// A row in the list of letters.
struct EmailItem : youjian_itemUI {
    void dataSource(const MailSummary& mail) {
        bool isNew = mail.isRead == MailSummary::Unread, isClaimed = mail.isRead == MailSummary::Claimed;
        std::string title = shortTitle(mail.EmailTitle);
        titleLabel.text(isNew ? colored("#ffc617", title) + colored("#00ff00", "(未读)")
                              : colored("#808080", title + "(已读)"));
        senderLabel.text(mail.senderName);
        senderLabel.color(isClaimed ? 0x808080 : 0xB8A085);
        showIf(isNew, unreadIcon);
        showIf(!isNew, readIcon);
        showIf(holdsItems(mail), attachmentIcon);
    }

private:
    // The title, cut off with "…" if it needs more than the two lines of the label.
    static std::string shortTitle(const std::string& title) {
        constexpr int longest = 20;
        bool isTooLong = nameSub(title, longest) != title;
        return isTooLong ? nameSub(title, longest - 1) + "…" : title;
    }
};

const ScriptEvent<MailSummary> selectedEmail("selectedEmail");

// The mailbox (邮件): the list of letters, and beside it the selected letter with its attached items.
class EmailView : public youjianUI {
public:
    EmailView() {
        content_.setSize(contentLabel.width(), contentLabel.height());
        content_.vScrollBarSkin("1");
        text_.width(contentLabel.width() - 20);
        text_.isHtml(true);
        text_.wordWrap(true);
        text_.size(20);
        mailList.selectHandler(then(&EmailView::openMail));
        addEvent(selectedEmail, [this](const MailSummary& mail) { select(mail.id); });
        click(claimButton, [this] { server_.con.Send(claimMail, selected_); });
        click(claimAllButton, [this] { server_.con.Send(claimAllMails); });
        click(deleteButton, &EmailView::deleteSelected);
        click(deleteAllButton, [] { MessageAlert(askToDeleteMails); });
        listenToServer();
    }
    void opened() override {
        if (!selected_) hideDetails();
        server_.con.Send(listMails);
    }
    void close(const std::string& type) override {
        selected_ = 0;
        youjianUI::close(type);
    }

private:
    void listenToServer() {
        server_.reply(listMails, *this, &EmailView::EmailData);
        server_.reply(readMail, *this, &EmailView::showMail);
        server_.reply(claimMail, *this, &EmailView::markClaimed);
        server_.reply(deleteMail, *this, &EmailView::removeMails);
        server_.reply(claimAllMails, [this] {
            alertLanguage(allClaimed);
            server_.con.Send(listMails);
        });
        // If the bag is full, the player may have got some of the items.
        server_.refused({claimAllMails, claimMail}, [this] { server_.con.Send(listMails); });
        server_.reply(newMail, [this] {
            if (scene()) server_.con.Send(listMails);
        });
    }

    // Keeps the letters sorted: unread ones first and claimed ones last, and within that the latest first.
    void EmailData(const std::vector<MailSummary>& received) {
        constexpr int placeOfState[] = {0, 2, 1, 3};  // the index is a MailSummary::State
        mails_ = received;
        sortBy(mails_, [&](const MailSummary& mail) {
            return std::pair(placeOfState[std::clamp(mail.isRead, 0, 3)], -int64_t{mail.time});
        });
        claimAllButton.disabled(!any(received, holdsItems));
        showList();
        selectAgain();
    }
    // Shows the selected letter, whose text and items the server has sent.
    void showMail(const Mail& mail, Asked<int32_t> id) {
        if (id != selected_) return;  // the player has selected another letter in the meantime
        const MailSummary* summary = find(selected_);
        bool isClaimed = !summary || summary->isRead == MailSummary::Claimed;
        std::vector<BaseBoxpanel::Item> attached;
        if (!isClaimed) attached = itemsOf(mail);
        attached_.setData(attached);
        senderLabel.text(mail.senderName);
        timeLabel.text(summary ? DateUtil::getTimeFormat2(int64_t{summary->time} * 1000) : "");
        text_.text(mail.content);
        text_.height(text_.textHeight() + 15);
        showIf(true, senderLabel, timeLabel, content_);
        showIf(!attached.empty(), claimButton);
    }
    // The attached items. Money is shown as an item, too.
    static std::vector<BaseBoxpanel::Item> itemsOf(const Mail& mail) {
        constexpr int32_t ingots = 1, boundCoins = 2, coins = 3;
        std::vector<ItemCount> attached{{ingots, mail.yb}, {boundCoins, mail.bdGold}, {coins, mail.gold}};
        attached.insert(attached.end(), mail.items.begin(), mail.items.end());
        std::vector<BaseBoxpanel::Item> items;
        for (auto [cid, count] : attached) {
            auto item = MoreUtil::getVobycid(cid);
            if (!item || count <= 0) continue;
            item->counts = count;
            items.push_back(item);
        }
        return items;
    }
    void markClaimed(Asked<int32_t> id) {
        if (MailSummary* mail = find(id)) {
            mail->isRead = MailSummary::Claimed;
            mail->isHaveItem = 0;
        }
        if (id == selected_) selected_ = 0;
        EmailData(std::vector(mails_));
    }
    void removeMails(const std::vector<int32_t>& ids) {
        std::erase_if(mails_, [&](const MailSummary& mail) { return has(ids, mail.id); });
        if (has(ids, selected_)) {
            selected_ = 0;
            Taps::appeared(deleteButton);  // a quick second tap is ignored: it would delete the next letter
        }
        showList();
        selectAgain();
    }

    // Requests the letter in this row, and marks it as read.
    void openMail(int row) {
        if (row < 0) return;
        // A package may have sorted the list in another way, so the letter is found by its id.
        MailSummary* mail = find(toInt(mailList.shownItem(row).get("id").number()));
        if (!mail) return;
        if (selected_ != mail->id) {
            selected_ = mail->id;
            hideDetails();
        }
        server_.con.Send(readMail, mail->id);
        bool wasUnread = mail->isRead == MailSummary::Unread;
        if (wasUnread) mail->isRead = MailSummary::Read;
        bool hasUnread = findIn(mails_, int32_t{MailSummary::Unread}, &MailSummary::isRead) != nullptr;
        if (!hasUnread) session<MailPrompt>().stop();
        if (wasUnread) mailList.changeItem(row, *mail);
    }
    void showList() {
        bool isEmpty = mails_.empty();
        mailList.array<EmailItem>(mails_);
        showIf(!isEmpty, senderCaption, timeCaption, attachmentsCaption, dividerImage, deleteButton);
        showIf(isEmpty, noMailImage);
        if (isEmpty) {
            hideDetails();
            session<MailPrompt>().stop();
        }
    }
    // Selects the same letter again after the list has changed, or the first one if the letter is gone. While the
    // window is hidden nothing is selected, because that would mark a letter as read.
    void selectAgain() {
        if (!scene() || mails_.empty()) return;
        if (find(selected_)) select(selected_);
        else mailList.choose(0);
    }
    void select(int32_t id) {
        const MailSummary* mail = find(id);
        if (mail) mailList.choose(static_cast<int>(mail - mails_.data()));
    }
    void hideDetails() {
        showIf(false, senderLabel, timeLabel, claimButton, content_);
        content_.scrollTo();
        attached_.cleartItem();
    }
    void deleteSelected() {
        const MailSummary* mail = find(selected_);
        if (!mail) return;
        if (holdsItems(*mail)) MessageAlert(claimBeforeDeleting);
        else server_.con.Send(deleteMail, mail->id);
    }
    // The question before all letters without items are deleted.
    static Asking askToDeleteMails() {
        auto count = std::ranges::count(session<MailPrompt>().mails, false, holdsItems);
        if (!count) {
            alertLanguage(nothingToDelete);
            return Asking();
        }
        return {language(askToDeleteAll) + "（共" + std::to_string(count) + "封）",
                [] { Send(deleteMail, allWithoutItems); }};
    }
    // The letter with this id, or null.
    MailSummary* find(int32_t id) { return findIn(mails_, id, &MailSummary::id); }

    std::vector<MailSummary>& mails_ = session<MailPrompt>().mails;
    int32_t selected_ = 0;  // the id of the shown letter; 0 for none
    Panel& content_ = addOver<Panel>(contentLabel);
    Label& text_ = content_.content().add<Label>();
    BaseBoxpanel& attached_ = addOver<BaseBoxpanel>(attachmentsBox, 6, 1, SlotLook{.offx = 10});
    BaseControl server_;
};

const Registered<EmailView> youjian("youjian");
const Controller<MailPrompt> prompted;
const RedDot mails("youjian", [] { return session<MailPrompt>().waits; });

// For scripts.
const OfferRow<EmailItem, MailSummary> row;
const ScriptCommand listEvent("email", listMails), claimAllEvent("EmailYiJianLingQu", claimAllMails);
const ScriptCommand readEvent("emailData", readMail), claimEvent("toReceive", claimMail),
    deleteEvent("deleteEmail", deleteMail);

}  // namespace
