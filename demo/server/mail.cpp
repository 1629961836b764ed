#include "Asked.h"
#include "Bag.h"
#include "gamedata/ItemConst.h"
#include "Mailbox.h"
#include "OnCommand.h"
#include "screens/texts.h"
#include "Server.h"

namespace mail {

using namespace demo;

constexpr int32_t noSuchMail = -1;

using Letter = Mailbox::Letter;

Letter& letterOf(Role& role, int32_t id) {
    auto& all = role.get<Mailbox>().letters;
    auto found = std::ranges::find(all, id, &Letter::id);
    if (found == all.end()) throw Refused{noSuchMail};
    return *found;
}

// What no table knows any more can't come out.
bool holdsSomething(const Letter& letter) {
    auto isKnown = [](const auto& item) { return !table("item")[item.cid].isNull(); };
    return any(letter.items, isKnown) || any(letter.things, isKnown);
}

std::vector<MailSummary> summaries(Role& role) {
    std::vector<MailSummary> all;
    for (const Letter& letter : newest(role.get<Mailbox>().letters))
        all.push_back({letter.id, letter.time, letter.state, holdsSomething(letter), letter.sender, letter.title});
    return all;
}
const OnCommand list(listMails, [](Role& role) { return summaries(role); });

const OnCommand read(readMail, [](Role& role, int32_t id) {
    Letter& letter = letterOf(role, id);
    if (letter.state == MailSummary::Unread) letter.state = MailSummary::Read;
    Mail mail{letter.id, letter.sender, letter.title, letter.text, 0, 0, 0, {}};
    for (const ItemCount& item : letter.items) {
        if (item.cid == 1) mail.yb += item.count;
        else if (item.cid == 2) mail.bdGold += item.count;
        else if (item.cid == 3) mail.gold += item.count;
        else mail.items.push_back(item);
    }
    for (const ItemRecord& item : letter.things) mail.items.push_back({item.cid, item.counts});
    return mail;
});

// What doesn't fit into the bag stays in the letter. What comes out may bring others, as a level does: then this one
// lies elsewhere.
bool take(Role& role, int32_t id) {
    auto& bag = role.get<Bag>();
    Letter left = letterOf(role, id);
    std::erase_if(left.items, [&](const ItemCount& item) { return bag.add(item.cid, item.count, Came::Mailed); });
    std::erase_if(left.things, [&](const ItemRecord& item) { return bag.put(item, Came::Mailed); });
    if (!holdsSomething(left)) left.state = MailSummary::Claimed;
    letterOf(role, id) = left;
    return !holdsSomething(left);
}

const OnCommand claim(claimMail, [](Role& role, int32_t id) {
    if (!take(role, id)) throw Partly{Texts::bagFull};
});

const OnCommand claimAll(claimAllMails, [](Role& role) {
    bool isAll = true;
    for (const Letter& letter : std::vector(role.get<Mailbox>().letters))
        if (holdsSomething(letter)) isAll &= take(role, letter.id);
    if (!isAll) throw Partly{Texts::bagFull};
});

const OnCommand remove(deleteMail, [](Role& role, int32_t id) {
    std::vector<int32_t> removed;
    std::erase_if(role.get<Mailbox>().letters, [&](const Letter& letter) {
        bool goes = !holdsSomething(letter) && (!id || letter.id == id);
        if (goes) removed.push_back(letter.id);
        return goes;
    });
    return removed;
});

}  // namespace mail

namespace demo {

Mailbox::Mailbox(Role& role) : role_(role) {
    letters.push_back(
        {++lastId_,
         role.server.seconds(),
         MailSummary::Unread,
         "青溪村村长",
         "欢迎来到青溪村",
         "<font color='#ffc617'>年轻人：</font>\n\n村里好久没有来过像你这样的人了。这点东西你先拿着，路上用得着。\n\n"
         "往东走就是树林，哥布林多，小心。\n\n激活码<font color='#ffc617'>hello2026</font>还能换一份礼物。",
         {{ItemConst::YBjuan, 100}, {3, 500}, {210200001, 10}}});
}

void Mailbox::send(Letter letter) {
    constexpr size_t most = 300;
    auto oldest = letters.size() < most ? letters.end() : std::ranges::find_if_not(letters, mail::holdsSomething);
    if (oldest != letters.end()) letters.erase(oldest);
    letter.id = ++lastId_;
    letter.time = role_.server.seconds();
    letters.push_back(std::move(letter));
    role_.send(newMail);
}

void Mailbox::keep(const ItemRecord& item) {
    constexpr const char* title = "背包已满";
    bool isBegun = !letters.empty() && letters.back().title == title && letters.back().time == role_.server.seconds();
    if (!isBegun) send({.title = title, .text = "你的背包放不下这些物品，请整理背包后领取。"});
    letters.back().things.push_back(item);
}

void Mailbox::reward(const std::string& title, const std::string& text, const Value& items, const Value& counts) {
    Letter letter{.title = title, .text = text};
    for (int i = 0; i < static_cast<int>(items.size()); ++i) letter.items.push_back({items[i].i(), counts[i].i(1)});
    send(std::move(letter));
}

}  // namespace demo
