// Outfits, titles, and what one does together with one's heroes.
#include "Wardrobe.h"
#include "Bag.h"
#include "base/lists.h"
#include "Deeds.h"
#include "features/companions/wardrobe/messages.h"
#include "Fighter.h"
#include "gamedata/Definitions.h"
#include "gamedata/EqConst.h"
#include "gamedata/MoreUtil.h"
#include "gamedata/OwnTitles.h"
#include "gamedata/SequenceUtil.h"
#include "Heroes.h"
#include "Mailbox.h"
#include "OnCommand.h"
#include "OnLook.h"
#include "Server.h"
#include "Skills.h"
#include "world/notices/events.h"
#include "world/notices/messages.h"
#include "world/replication/messages.h"

namespace demo {

namespace wardrobe {

enum Refusal { notReady = -2222 };
enum Type : int32_t { Clothes = 10, Mount = 50, RareMount, Wings, RareWings, Steps };
constexpr int32_t ingots = 1, lookChanged = 10, stepsChanged = 23, titlesChanged = 1;

struct Wardrobe {
    static constexpr const char* saved = "wardrobe";
    int32_t clothes = 0, wings = 0, mount = 0, steps = 0;
    int32_t combo = 0;
    std::map<int32_t, int32_t> titles;  // and until when he has them
};

// Some outfits keep for a while only.
bool owns(Role& role, int32_t cid) {
    return any(role.get<Bag>().list(SequenceUtil::shizhuang).items,
               [&](const ItemRecord& fashion) { return fashion.cid == cid; });
}

// They cover what is worn.
const OnDress covers([](Role& role) {
    const Wardrobe& wears = role.get<Wardrobe>();
    if (owns(role, wears.clothes)) role.record.fashion = wears.clothes;
    if (role.record.wings && owns(role, wears.wings)) role.record.wings = wears.wings;
});

const OnLook seen([](Role& other, LookedAt& seen) {
    const Wardrobe& wears = other.get<Wardrobe>();
    const std::pair<int32_t, int32_t> outfits[] = {{EqConst::SHIZ, wears.clothes}, {EqConst::WING_SHIZ, wears.wings}};
    for (auto [part, cid] : outfits)
        if (owns(other, cid)) seen.equips.push_back({{.seq = SequenceUtil::sBody + part, .cid = cid}});
});

std::vector<OwnTitle> titlesOf(Role& role) {
    std::vector<OwnTitle> all;
    for (const auto& [id, until] : role.get<Wardrobe>().titles) all.push_back({id, until});
    return all;
}
// From over his head as well.
template <class F> void dropTitles(Role& role, F isOver) {
    PlayerRecord& record = role.record;
    for (const auto& title : role.get<Wardrobe>().titles)
        if (isOver(title)) std::erase(record.tilte, title.first);
    if (!std::erase_if(role.get<Wardrobe>().titles, isOver)) return;
    role.get<Player>().tell(appearanceChanged, record.id, titlesChanged, record.chenghao, record.tilte);
    role.send(ownTitlesChanged, titlesOf(role));
    recount(role);
}
// Takes away the titles whose time is over, and tells the player by letter.
void endTitles(Role& role) {
    auto isOver = [now = role.server.seconds()](const auto& title) { return title.second && title.second <= now; };
    for (const auto& title : role.get<Wardrobe>().titles) {
        if (!isOver(title)) continue;
        std::string name = table("title")["title"][title.first].s("name");
        role.get<Mailbox>().send({.title = name + "已到期", .text = "你的称号“" + name + "”已经到期。"});
    }
    dropTitles(role, isOver);
}

void awaitEnd(Role& role, int32_t until) {
    if (until)
        role.server.after(int64_t{until - role.server.seconds()} * 1000, role, until,
                          [](Role& role, int32_t /*each end by itself*/) { endTitles(role); });
}

int32_t toggled(int32_t worn, int32_t cid) { return worn == cid ? 0 : cid; }

void dressHero(Role& role, int32_t cid, int32_t who) {
    Heroes& heroes = role.get<Heroes>();
    for (int32_t& fashion : heroes.fashions)
        if (fashion == cid) fashion = 0;
    if (who) heroes.fashions[static_cast<size_t>(who) - 1] = cid;
    heroes.change();
}

const OnWear heroes([](Role& role) {
    for (int32_t fashion : std::vector(role.get<Heroes>().fashions))
        if (fashion && !owns(role, fashion)) dressHero(role, fashion, 0);
});

// What he rides looks otherwise when its cover has come or gone.
int32_t mountOf(Role& role) {
    constexpr int32_t mount = 52;
    const ItemRecord* own = role.get<Bag>().worn(mount);
    int32_t cover = coverOf(role);
    return !own ? 0 : cover ? cover : own->cid;
}
const OnWear rides([](Role& role) {
    if (role.record.mountsid && role.record.mountsid != mountOf(role)) ride(role, true);
});

// They are seen behind him wherever he walks.
void showSteps(Role& role) {
    Player& player = role.get<Player>();
    player.look.tejie1 = role.get<Wardrobe>().steps;
    player.tell(appearanceChanged, player.id, stepsChanged, player.look.tejie1);
}
const OnDeed returns([](Role& role, Deed deed, int32_t, int32_t) {
    if (deed != Deed::Returned) return;
    showSteps(role);
    ride(role, role.record.mountsid);
    endTitles(role);
    for (const auto& [title, until] : role.get<Wardrobe>().titles) awaitEnd(role, until);
});

// Who wears it already takes it off.
const OnCommand wear(wearOutfit, [](Role& role, int32_t seq, int32_t who) {
    Bag& bag = role.get<Bag>();
    int32_t cid = bag.at(seq).cid, type = table("item")[cid].i("type");
    if (who < 0 || who > Heroes::count || SequenceUtil::GetType(seq) != SequenceUtil::shizhuang)
        throw Refused{notReady};
    Wardrobe& wears = role.get<Wardrobe>();
    if (type == Clothes) {
        bool isWorn = wears.clothes == cid || has(role.get<Heroes>().fashions, cid);
        wears.clothes = !isWorn && !who ? cid : wears.clothes == cid ? 0 : wears.clothes;
        dressHero(role, cid, isWorn ? 0 : who);
    } else if (type == Steps) {
        wears.steps = toggled(wears.steps, cid);
        showSteps(role);
    } else if (type >= Wings) {
        wears.wings = toggled(wears.wings, cid);
    } else {
        wears.mount = toggled(wears.mount, cid);
        ride(role, role.record.mountsid);
    }
    bag.changeWorn();
});

const OnCommand raise(raiseOutfit, [](Role& role, int32_t seq) {
    Bag& bag = role.get<Bag>();
    ItemRecord fashion = bag.at(seq);
    const Value& levels = table("sz_dazao")[fashion.cid];
    const Value& row = levels[fashion.reglvl];
    if (levels[fashion.reglvl + 1].isNull()) throw Refused{notReady};
    bag.spend(row.i("sub_item"), row.i("sub_num"));
    ++fashion.reglvl;
    bag.change(fashion);
    return fashion.reglvl;
});

// All that he has makes him stronger, worn or not.
const OnProperty owned([](Role& role) {
    Value sum;
    for (const ItemRecord& fashion : role.get<Bag>().list(SequenceUtil::shizhuang).items) {
        double factor = 1 + table("sz_dazao")[fashion.cid][fashion.reglvl].d("shuxing_rate") / 100;
        MoreUtil::addPro(sum, MoreUtil::times(table("item")[fashion.cid]["property"], factor));
    }
    for (const auto& [title, until] : role.get<Wardrobe>().titles)
        MoreUtil::addPro(sum, table("title")["title"][title]["property"]);
    return sum;
});

const OnCommand buyCombo(buyOutfitSet, [](Role& role, int32_t id) {
    const Value& row = table("hj_skill")[id];
    if (row.isNull() || role.get<Skills>().level(id) || role.record.tequanLvl < row.i("tequan"))
        throw Refused{notReady};
    role.get<Bag>().spend(ingots, row.i("gold"));
    role.get<Skills>().learn(id);
});
const OnCommand useCombo(useOutfitSet, [](Role& role, int32_t id) {
    if (!role.get<Skills>().level(id)) throw Refused{notReady};
    int32_t& combo = role.get<Wardrobe>().combo;
    return combo = toggled(combo, id);
});

const OnCommand titles(Events::s_alltitle, [](Role& role) { return titlesOf(role); });

// One title at a time is worn.
const OnCommand wearTitle(Events::s_addtitle, [](Role& role, int32_t on, int32_t off) {
    if (on && !role.get<Wardrobe>().titles.contains(on)) throw Refused{notReady};
    PlayerRecord& record = role.record;
    std::erase(record.tilte, off);
    if (on) record.tilte = {on};
    Player& player = role.get<Player>();
    player.tell(appearanceChanged, record.id, titlesChanged, record.chenghao, record.tilte);
});

// Titles are earned by what one does: so often, or a level.
const OnDeed earns([](Role& role, Deed deed, int32_t what, int32_t) {
    for (const Value::Field& field : table("title")["title"].fields()) {
        int32_t id = field.key.i();
        const Value& row = field.value;
        bool isDone = (deed == Deed::Killed && row.i("kill") == what) ||
                      (deed == Deed::Reached && row.i("reach") && what >= row.i("reach"));
        if (isDone && !role.get<Wardrobe>().titles.contains(id)) entitle(role, id);
    }
});

void lend(Role& role, const Value& outfits, bool isHis) {
    Bag& bag = role.get<Bag>();
    for (const Value& outfit : outfits.items()) {
        const Value& item = table("item")[outfit.i()];
        int32_t seq = SequenceUtil::shizhuang + item.i("part");
        bool isForOther = item.i("sex") && item.i("sex") != role.record.gender;
        if (isHis && !isForOther) bag.wearNew(outfit.i(), seq);
        if (!isHis && bag.inSlot(seq)) bag.end(seq);
    }
}
void install(Role& role, const Office& office, bool isHis) {
    if (role.get<Wardrobe>().titles.contains(office.title) == isHis) return;
    if (office.outfits) lend(role, office.outfits(), isHis);
    if (isHis) entitle(role, office.title);
    else dropTitles(role, [&](const auto& title) { return title.first == office.title; });
    std::string name = table("title")["title"][office.title].s("name");
    std::string honours = office.outfits ? "称号和专属外观" : "称号";
    role.get<Mailbox>().send({.title = name,
                              .text = isHis
                                          ? "恭喜你成为" + name + "！" + honours + "已放进你的衣橱，在位期间归你所有。"
                                          : "你不再是" + name + "，" + honours + "已经交还。"});
}

struct Offices {
    static constexpr bool passes = true;
    std::map<int32_t, Office::Holders> holders;  // by titles
};
// Any deed may hand one over, also from or to somebody who isn't there.
const OnDeed handsOver([](Role& role, Deed, int32_t, int32_t) {
    for (const Office& office : OnOffice::all()) {
        Office::Holders holders = office.holders(role.server),
                        &before = role.server.get<Offices>().holders[office.title];
        if (!holders || before == holders) continue;
        before = holders;
        role.server.accounts.eachRole([&](Role& each) { install(each, office, has(*holders, each.record.id)); });
    }
});

}  // namespace wardrobe

void entitle(Role& role, int32_t title) {
    int32_t lasts = table("title")["title"][title].i("last");
    int32_t until = role.get<wardrobe::Wardrobe>().titles[title] = lasts > 0 ? role.server.seconds() + lasts : 0;
    role.send(ownTitlesChanged, wardrobe::titlesOf(role));
    recount(role);
    wardrobe::awaitEnd(role, until);
}

void ride(Role& role, bool on) {
    Player& player = role.get<Player>();
    role.record.mountsid = on ? wardrobe::mountOf(role) : 0;
    player.tell(appearanceChanged, player.id, wardrobe::lookChanged, role.record.mountsid, coverOf(role));
}

int32_t coverOf(Role& role) {
    int32_t cover = role.get<wardrobe::Wardrobe>().mount;
    return wardrobe::owns(role, cover) ? cover : 0;
}
int32_t comboOf(Role& role) { return role.get<wardrobe::Wardrobe>().combo; }
int32_t comboLevel(Role& role) {
    constexpr int32_t shield = 10;
    const ItemRecord* worn = role.get<Bag>().worn(shield);
    return worn ? std::max(table("boss_point")[worn->cid].i("skill_level"), 1) : 1;
}

}  // namespace demo
