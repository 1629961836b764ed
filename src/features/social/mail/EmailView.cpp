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

constexpr int mailPrompt = 4;  // that of the main screen which leads here

// Tells the player on the main screen that something waits in his mailbox.
struct MailPrompt : BaseControl {
    bool waits = false, isNew = false;  // a letter that no list has named yet
    std::vector<MailSummary> mails;     // as the window shows them
    MailPrompt() {
        reply(listMails, [this](const std::vector<MailSummary>& mails) {
            isNew = false;
            waits = any(mails, holdsItems);
            if (waits) SendEvent(Events::zhutishi, mailPrompt);
            else SendEvent(Events::guanzhutishi, mailPrompt);
        });
        reply(newMail, [this] {
            waits = isNew = true;
            SendEvent(Events::zhutishi, mailPrompt);
        });
    }
    void start() override { con.Send(listMails); }
    // He has seen all that his list names.
    void stop() {
        if (isNew) return;
        waits = false;
        SendEvent(Events::guanzhutishi, mailPrompt);
    }
};

struct EmailItem : youjian_itemUI {
    void dataSource(const MailSummary& mail) {
        constexpr int longest = 20;  // that there is room for, in two lines
        std::string title = nameSub(mail.EmailTitle, longest);
        if (title != mail.EmailTitle) title = nameSub(title, longest - 1) + "…";
        bool isNew = mail.isRead == MailSummary::Unread;
        titleLabel.text(isNew ? colored("#ffc617", title) + colored("#00ff00", "(未读)")
                              : colored("#808080", title + "(已读)"));
        senderLabel.text(mail.senderName);
        senderLabel.color(mail.isRead == MailSummary::Claimed ? 0x808080 : 0xB8A085);
        showIf(isNew, unreadIcon);
        showIf(!isNew, readIcon);
        showIf(holdsItems(mail), attachmentIcon);
    }
};

const ScriptEvent<MailSummary> selectedEmail("selectedEmail");

class EmailView : public youjianUI {
public:
    EmailView() {
        content_.setSize(contentLabel.width(), contentLabel.height());
        content_.vScrollBarSkin("1");
        text_.width(contentLabel.width() - 20);
        text_.isHtml(true);
        text_.wordWrap(true);
        text_.size(20);
        server_.reply(listMails, *this, &EmailView::EmailData);
        server_.reply(readMail, *this, &EmailView::EmailInfo);
        server_.reply(claimMail, *this, &EmailView::receiveReturn);
        server_.reply(claimAllMails, [this] {
            alertLanguage(10241);
            server_.con.Send(listMails);
        });
        // A full bag may have taken some of it.
        server_.refused({claimAllMails, claimMail}, [this] { server_.con.Send(listMails); });
        server_.reply(deleteMail, *this, &EmailView::deleteEmail);
        server_.reply(newMail, [this] {  // another one has come; a list that nobody sees would only end its prompt
            if (scene()) server_.con.Send(listMails);
        });
        mailList.selectHandler(then(&EmailView::read));
        addEvent(selectedEmail, [this](const MailSummary& mail) {
            if (const MailSummary* listed = find(mail.id))
                mailList.choose(static_cast<int>(listed - EmailDataSource_.data()));
        });
        click(claimButton, [this] { server_.con.Send(claimMail, selected_); });
        click(claimAllButton, [this] { server_.con.Send(claimAllMails); });
        click(deleteButton, &EmailView::remove);
        click(deleteAllButton, [] { MessageAlert(removingAll); });
    }
    void opened() override {
        if (!selected_) hideDetails();  // else it is only shown anew
        server_.con.Send(listMails);
    }
    void close(const std::string& type) override {
        selected_ = 0;
        youjianUI::close(type);
    }

    // What is new stands first, and what is done with last.
    void EmailData(const std::vector<MailSummary>& mails) {
        constexpr int places[] = {0, 2, 1, 3};  // by the state
        EmailDataSource_ = mails;
        sortBy(EmailDataSource_, [&](const MailSummary& mail) {
            return std::pair(places[std::clamp(mail.isRead, 0, 3)], -int64_t{mail.time});
        });
        claimAllButton.disabled(!any(mails, holdsItems));
        showList();
        readOn();
    }
    void EmailInfo(const Mail& mail, Asked<int32_t> id) {
        if (id != selected_) return;  // another one was chosen meanwhile
        std::vector<ItemCount> all{{1, mail.yb}, {2, mail.bdGold}, {3, mail.gold}};
        all.insert(all.end(), mail.items.begin(), mail.items.end());
        std::vector<BaseBoxpanel::Item> attached;
        const MailSummary* listed = find(selected_);
        bool isClaimed = !listed || listed->isRead == MailSummary::Claimed;
        for (auto [cid, count] : all)
            if (auto item = MoreUtil::getVobycid(cid); item && count > 0 && !isClaimed) {
                item->counts = count;
                attached.push_back(item);
            }
        attached_.setData(attached);
        senderLabel.text(mail.senderName);
        timeLabel.text(listed ? DateUtil::getTimeFormat2(int64_t{listed->time} * 1000) : "");
        text_.text(mail.content);
        text_.height(text_.textHeight() + 15);
        showIf(true, senderLabel, timeLabel, content_);
        showIf(!attached.empty(), claimButton);
    }
    void receiveReturn(Asked<int32_t> id) {
        if (MailSummary* mail = find(id)) {
            mail->isRead = MailSummary::Claimed;
            mail->isHaveItem = 0;
        }
        if (id == selected_) selected_ = 0;
        EmailData(std::vector(EmailDataSource_));
    }
    void deleteEmail(const std::vector<int32_t>& ids) {
        std::erase_if(EmailDataSource_, [&](const MailSummary& mail) { return has(ids, mail.id); });
        if (has(ids, selected_)) {
            selected_ = 0;
            Taps::appeared(deleteButton);  // from now on it deletes the next mail
        }
        showList();
        readOn();
    }

private:
    void read(int row) {
        // A package may show them in another order.
        MailSummary* mail = row < 0 ? nullptr : find(toInt(mailList.shownItem(row).get("id").number()));
        if (!mail) return;
        if (selected_ != mail->id) {
            selected_ = mail->id;
            hideDetails();
        }
        server_.con.Send(readMail, mail->id);
        bool isNew = mail->isRead == MailSummary::Unread;
        if (isNew) mail->isRead = MailSummary::Read;
        if (!any(EmailDataSource_, [](const MailSummary& other) { return other.isRead == MailSummary::Unread; }))
            session<MailPrompt>().stop();
        if (isNew) mailList.changeItem(row, *mail);
    }
    void showList() {
        bool isEmpty = EmailDataSource_.empty();
        mailList.array<EmailItem>(EmailDataSource_);
        showIf(!isEmpty, senderCaption, timeCaption, attachmentsCaption, dividerImage, deleteButton);
        showIf(isEmpty, noMailImage);
        if (isEmpty) {
            hideDetails();
            session<MailPrompt>().stop();
        }
    }
    // The same letter, also when others come; without one the first. What nobody sees isn't read.
    void readOn() {
        const MailSummary* open = find(selected_);
        if (scene() && !EmailDataSource_.empty())
            mailList.choose(open ? static_cast<int>(open - EmailDataSource_.data()) : 0);
    }
    void hideDetails() {
        showIf(false, senderLabel, timeLabel, claimButton, content_);
        content_.scrollTo();
        attached_.cleartItem();
    }
    void remove() {
        const MailSummary* mail = find(selected_);
        if (!mail) return;
        if (holdsItems(*mail)) MessageAlert(20020);
        else server_.con.Send(deleteMail, mail->id);
    }
    static Asking removingAll() {
        auto count = std::ranges::count(session<MailPrompt>().mails, false, holdsItems);
        if (!count) {
            alertLanguage(215207);
            return Asking();
        }
        return {language(200406) + "（共" + std::to_string(count) + "封）", [] { Send(deleteMail, 0); }};
    }
    MailSummary* find(int32_t id) { return findIn(EmailDataSource_, id, &MailSummary::id); }

    std::vector<MailSummary>& EmailDataSource_ = session<MailPrompt>().mails;
    int32_t selected_ = 0;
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
