// The letters of a character, and the items in them.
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
    auto* letter = findIn(role.get<Mailbox>().letters, id, &Letter::id);
    if (!letter) throw Refused{noSuchMail};
    return *letter;
}

// Returns whether the player can still take something out of the letter. Items that the tables don't know any more
// don't count, because they can't be taken out.
bool hasContent(const Letter& letter) {
    auto isKnown = [](const auto& item) { return !table("item")[item.cid].isNull(); };
    return any(letter.items, isKnown) || any(letter.things, isKnown);
}

const OnCommand list(listMails, [](Role& role) {
    std::vector<MailSummary> mails;
    for (const Letter& letter : newest(role.get<Mailbox>().letters))
        mails.push_back({letter.id, letter.time, letter.state, hasContent(letter), letter.sender, letter.title});
    return mails;
});

// The text and the content of a letter. Money has fields of its own in the answer.
const OnCommand read(readMail, [](Role& role, int32_t id) {
    constexpr int32_t ingots = 1, boundCoins = 2, coins = 3;
    Letter& letter = letterOf(role, id);
    if (letter.state == MailSummary::Unread) letter.state = MailSummary::Read;
    Mail mail{letter.id, letter.sender, letter.title, letter.text, 0, 0, 0, {}};
    for (const ItemCount& item : letter.items) {
        if (item.cid == ingots) mail.yb += item.count;
        else if (item.cid == boundCoins) mail.bdGold += item.count;
        else if (item.cid == coins) mail.gold += item.count;
        else mail.items.push_back(item);
    }
    for (const ItemRecord& item : letter.things) mail.items.push_back({item.cid, item.counts});
    return mail;
});

// Puts the content of a letter into the bag. Items for which the bag has no room stay in the letter. Returns whether
// the letter is empty now.
bool takeContent(Role& role, int32_t id) {
    auto& bag = role.get<Bag>();
    // This works on a copy: an item can raise the player's level, which may bring another letter and move this one.
    Letter letter = letterOf(role, id);
    std::erase_if(letter.items, [&](const ItemCount& item) { return bag.add(item.cid, item.count, Came::Mailed); });
    std::erase_if(letter.things, [&](const ItemRecord& item) { return bag.put(item, Came::Mailed); });
    bool isEmpty = !hasContent(letter);
    if (isEmpty) letter.state = MailSummary::Claimed;
    letterOf(role, id) = letter;
    return isEmpty;
}

const OnCommand claim(claimMail, [](Role& role, int32_t id) {
    if (!takeContent(role, id)) throw Partly{Texts::bagFull};
});

const OnCommand claimAll(claimAllMails, [](Role& role) {
    bool isAllTaken = true;
    const std::vector<Letter> letters = role.get<Mailbox>().letters;  // a copy, because new letters may arrive
    for (const Letter& letter : letters)
        if (hasContent(letter) && !takeContent(role, letter.id)) isAllTaken = false;
    if (!isAllTaken) throw Partly{Texts::bagFull};
});

// Deletes one letter, or with the id 0 all letters. Letters with content are kept. The answer lists what was deleted.
const OnCommand remove(deleteMail, [](Role& role, int32_t id) {
    std::vector<int32_t> removedIds;
    std::erase_if(role.get<Mailbox>().letters, [&](const Letter& letter) {
        bool isMeant = !id || letter.id == id;
        if (!isMeant || hasContent(letter)) return false;
        removedIds.push_back(letter.id);
        return true;
    });
    return removedIds;
});

}  // namespace mail

namespace demo {

// Each new character has a letter of welcome from the village head.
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

// If the mailbox is full, the oldest letter without content is deleted.
void Mailbox::send(Letter letter) {
    constexpr size_t mostLetters = 300;
    if (letters.size() >= mostLetters) {
        auto oldestEmpty = std::ranges::find_if_not(letters, mail::hasContent);
        if (oldestEmpty != letters.end()) letters.erase(oldestEmpty);
    }
    letter.id = ++lastId_;
    letter.time = role_.server.seconds();
    letters.push_back(std::move(letter));
    role_.send(newMail);
}

void Mailbox::keep(const ItemRecord& item) {
    constexpr const char* title = "背包已满";
    bool hasLetterOfNow =
        !letters.empty() && letters.back().title == title && letters.back().time == role_.server.seconds();
    if (!hasLetterOfNow) send({.title = title, .text = "你的背包放不下这些物品，请整理背包后领取。"});
    letters.back().things.push_back(item);
}

void Mailbox::reward(const std::string& title, const std::string& text, const Value& items, const Value& counts) {
    Letter letter{.title = title, .text = text};
    for (int i = 0; i < static_cast<int>(items.size()); ++i) letter.items.push_back({items[i].i(), counts[i].i(1)});
    send(std::move(letter));
}

}  // namespace demo
