// The wardrobe: outfits that cover the visible equipment, titles, and the combo skills that the player uses together
// with his heroes.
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
#include "screens/texts.h"
#include "Server.h"
#include "Skills.h"
#include "world/notices/events.h"
#include "world/notices/messages.h"
#include "world/replication/messages.h"

namespace demo {

namespace wardrobe {

// The types of outfits, in the column "type" of the items. Footprints are an outfit that shows where the player walks.
enum Type : int32_t { Clothes = 10, Mount = 50, RareMount, Wings, RareWings, Footprints };
constexpr int32_t ingots = 1;
// The message appearanceChanged reports these kinds of change.
constexpr int32_t mountChanged = 10, footprintsChanged = 23, titlesChanged = 1;

struct Wardrobe {
    static constexpr const char* saved = "wardrobe";
    // The outfits that the player wears; 0 for none. `steps` are his footprints.
    int32_t clothes = 0, wings = 0, mount = 0, steps = 0;
    int32_t combo = 0;                  // the combo skill that he uses; 0 for the usual one
    std::map<int32_t, int32_t> titles;  // by title: the second until which he has it; 0 for always
};

// Whether the player still has an outfit. Some outfits have a time limit.
bool owns(Role& role, int32_t cid) {
    return any(role.get<Bag>().list(SequenceUtil::shizhuang).items,
               [&](const ItemRecord& fashion) { return fashion.cid == cid; });
}

// Outfits cover the equipment that other players see.
const OnDress covers([](Role& role) {
    const Wardrobe& wardrobe = role.get<Wardrobe>();
    if (owns(role, wardrobe.clothes)) role.record.fashion = wardrobe.clothes;
    if (role.record.wings && owns(role, wardrobe.wings)) role.record.wings = wardrobe.wings;
});

const OnLook seen([](Role& other, LookedAt& seen) {
    const Wardrobe& wardrobe = other.get<Wardrobe>();
    const std::pair<int32_t, int32_t> outfits[] = {{EqConst::SHIZ, wardrobe.clothes},
                                                   {EqConst::WING_SHIZ, wardrobe.wings}};
    for (auto [part, cid] : outfits)
        if (owns(other, cid)) seen.equips.push_back({{.seq = SequenceUtil::sBody + part, .cid = cid}});
});

std::vector<OwnTitle> titleListOf(Role& role) {
    std::vector<OwnTitle> titles;
    for (const auto& [id, until] : role.get<Wardrobe>().titles) titles.push_back({id, until});
    return titles;
}
// Takes away all titles for which isLost returns true. If one of them is shown over the player's head, it disappears
// there.
template <class F> void dropTitles(Role& role, F isLost) {
    PlayerRecord& record = role.record;
    for (const auto& title : role.get<Wardrobe>().titles)
        if (isLost(title)) std::erase(record.tilte, title.first);
    auto lostTitles = std::erase_if(role.get<Wardrobe>().titles, isLost);
    if (!lostTitles) return;
    role.get<Player>().tell(appearanceChanged, record.id, titlesChanged, record.chenghao, record.tilte);
    role.send(ownTitlesChanged, titleListOf(role));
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

// Sets a timer that takes a title away when its time is over. `until` is 0 for a title without a time limit.
void awaitEnd(Role& role, int32_t until) {
    if (!until) return;
    // The time is a parameter so that there can be several timers. Without it each would replace the one before.
    auto endThen = [](Role& role, int32_t) { endTitles(role); };
    role.server.after(int64_t{until - role.server.seconds()} * 1000, role, until, endThen);
}

// Returns the item that the player wears or uses after he has chosen `cid`. If he already wears `cid`, he takes it off,
// and the result is 0.
int32_t toggle(int32_t worn, int32_t cid) { return worn == cid ? 0 : cid; }

// Dresses a hero in an outfit. If another hero has worn it until now, he takes it off. The heroes are counted from 1;
// with 0 the outfit is only taken off.
void dressHero(Role& role, int32_t cid, int32_t hero) {
    Heroes& heroes = role.get<Heroes>();
    for (int32_t& fashion : heroes.fashions)
        if (fashion == cid) fashion = 0;
    if (hero) heroes.fashions[static_cast<size_t>(hero) - 1] = cid;
    heroes.change();
}

// Undresses heroes whose outfits have expired.
const OnWear heroesOutfits([](Role& role) {
    for (int32_t fashion : std::vector(role.get<Heroes>().fashions))
        if (fashion && !owns(role, fashion)) dressHero(role, fashion, 0);
});

// The mount as others see it: its outfit, or the mount itself. 0 if the player has no mount.
int32_t shownMountOf(Role& role) {
    constexpr int32_t mountPart = 52;
    const ItemRecord* mount = role.get<Bag>().worn(mountPart);
    if (!mount) return 0;
    int32_t cover = coverOf(role);
    return cover ? cover : mount->cid;
}
// Shows the mount again if its outfit has changed while the player rides.
const OnWear rides([](Role& role) {
    if (role.record.mountsid && role.record.mountsid != shownMountOf(role)) ride(role, true);
});

// Shows the player's footprints to him and to the players around him.
void showFootprints(Role& role) {
    int32_t footprints = role.get<Wardrobe>().steps;
    Player& player = role.get<Player>();
    player.look.tejie1 = footprints;
    player.tell(appearanceChanged, player.id, footprintsChanged, footprints);
}
const OnDeed returns([](Role& role, Deed deed, int32_t, int32_t) {
    if (deed != Deed::Returned) return;
    showFootprints(role);
    bool isRiding = role.record.mountsid;
    ride(role, isRiding);
    endTitles(role);
    for (const auto& [title, until] : role.get<Wardrobe>().titles) awaitEnd(role, until);
});

// Puts clothes on the player, or on a hero if `hero` isn't 0. If the player or any hero wears them already, they are
// taken off instead.
void changeClothes(Role& role, int32_t cid, int32_t hero) {
    Wardrobe& wardrobe = role.get<Wardrobe>();
    bool isWornByPlayer = wardrobe.clothes == cid;
    bool isWorn = isWornByPlayer || has(role.get<Heroes>().fashions, cid);
    if (isWornByPlayer) wardrobe.clothes = 0;
    else if (!isWorn && !hero) wardrobe.clothes = cid;
    dressHero(role, cid, isWorn ? 0 : hero);
}
// Puts on an outfit, or takes it off if it is worn already. Besides clothes there are outfits for the wings and for the
// mount, and footprints. Only clothes can be worn by a hero; `hero` is 0 for the player himself.
const OnCommand wear(wearOutfit, [](Role& role, int32_t seq, int32_t hero) {
    Bag& bag = role.get<Bag>();
    int32_t cid = bag.at(seq).cid, type = table("item")[cid].i("type");
    bool isOutfit = SequenceUtil::GetType(seq) == SequenceUtil::shizhuang;
    if (hero < 0 || hero > Heroes::count || !isOutfit) throw Refused{Texts::conditionsNotMet};
    Wardrobe& wardrobe = role.get<Wardrobe>();
    bool isForWings = type >= Wings && type != Footprints;
    if (type == Clothes) changeClothes(role, cid, hero);
    else if (type == Footprints) {
        wardrobe.steps = toggle(wardrobe.steps, cid);
        showFootprints(role);
    } else if (isForWings) {
        wardrobe.wings = toggle(wardrobe.wings, cid);
    } else {
        wardrobe.mount = toggle(wardrobe.mount, cid);
        bool isRiding = role.record.mountsid;
        ride(role, isRiding);  // shows the mount in its new outfit
    }
    bag.changeWorn();
});

// Improves an outfit by one level.
const OnCommand raise(raiseOutfit, [](Role& role, int32_t seq) {
    Bag& bag = role.get<Bag>();
    ItemRecord fashion = bag.at(seq);
    const Value& levels = table("sz_dazao")[fashion.cid];
    const Value& row = levels[fashion.reglvl];
    if (levels[fashion.reglvl + 1].isNull()) throw Refused{Texts::conditionsNotMet};
    bag.spend(row.i("sub_item"), row.i("sub_num"));
    ++fashion.reglvl;
    bag.change(fashion);
    return fashion.reglvl;
});

// All outfits and titles that the player has add their attributes, also those that he doesn't wear.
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

// Buys a combo skill. Some need a privilege.
const OnCommand buyCombo(buyOutfitSet, [](Role& role, int32_t id) {
    const Value& row = table("hj_skill")[id];
    bool mayBuy = !row.isNull() && !role.get<Skills>().level(id) && role.record.tequanLvl >= row.i("tequan");
    if (!mayBuy) throw Refused{Texts::conditionsNotMet};
    role.get<Bag>().spend(ingots, row.i("gold"));
    role.get<Skills>().learn(id);
});
const OnCommand useCombo(useOutfitSet, [](Role& role, int32_t id) {
    if (!role.get<Skills>().level(id)) throw Refused{Texts::conditionsNotMet};
    int32_t& combo = role.get<Wardrobe>().combo;
    combo = toggle(combo, id);
    return combo;
});

const OnCommand titles(Events::s_alltitle, [](Role& role) { return titleListOf(role); });

// Shows the title `on` over the player's head, in place of any other, or hides the title `off`.
const OnCommand wearTitle(Events::s_addtitle, [](Role& role, int32_t on, int32_t off) {
    if (on && !role.get<Wardrobe>().titles.contains(on)) throw Refused{Texts::conditionsNotMet};
    PlayerRecord& record = role.record;
    std::erase(record.tilte, off);
    if (on) record.tilte = {on};
    Player& player = role.get<Player>();
    player.tell(appearanceChanged, record.id, titlesChanged, record.chenghao, record.tilte);
});

// Gives the player the titles that are earned by killing a certain monster or by reaching a level.
const OnDeed earns([](Role& role, Deed deed, int32_t what, int32_t) {
    for (const Value::Field& field : table("title")["title"].fields()) {
        int32_t title = field.key.i();
        int32_t monster = field.value.i("kill"), level = field.value.i("reach");
        bool hasKilled = deed == Deed::Killed && monster == what;
        bool hasReachedLevel = deed == Deed::Reached && level && what >= level;
        bool isNew = !role.get<Wardrobe>().titles.contains(title);
        if ((hasKilled || hasReachedLevel) && isNew) entitle(role, title);
    }
});

// Gives the outfits of an office to the player who holds it, and puts them on. Takes them away from a player who
// doesn't hold it any more. Some outfits are only for one gender, so a player gets only those for his own.
void lendOutfits(Role& role, const Value& outfits, bool isHolder) {
    Bag& bag = role.get<Bag>();
    for (const Value& outfit : outfits.items()) {
        const Value& item = table("item")[outfit.i()];
        int32_t seq = SequenceUtil::shizhuang + item.i("part"), gender = item.i("sex");
        bool isForOther = gender && gender != role.record.gender;
        if (isHolder && !isForOther) bag.wearNew(outfit.i(), seq);
        if (!isHolder && bag.inSlot(seq)) bag.end(seq);
    }
}
// Gives the title and the outfits of an office to a player who holds it now, or takes them away from one who doesn't
// hold it any more, and tells him by mail. Nothing happens if his office hasn't changed.
void updateHolder(Role& role, const Office& office, bool isHolder) {
    bool wasHolder = role.get<Wardrobe>().titles.contains(office.title);
    if (isHolder == wasHolder) return;
    if (office.outfits) lendOutfits(role, office.outfits(), isHolder);
    if (isHolder) entitle(role, office.title);
    else dropTitles(role, [&](const auto& title) { return title.first == office.title; });
    std::string name = table("title")["title"][office.title].s("name");
    std::string honours = office.outfits ? "称号和专属外观" : "称号";
    std::string text = "你不再是" + name + "，" + honours + "已经交还。";
    if (isHolder) text = "恭喜你成为" + name + "！" + honours + "已放进你的衣橱，在位期间归你所有。";
    role.get<Mailbox>().send({.title = name, .text = text});
}

struct Offices {
    static constexpr bool passes = true;
    std::map<int32_t, Office::Holders> holders;  // by title
};
// Anything that a player does can change who holds an office. So after each deed the holders of all offices are
// compared with the previous ones. If they have changed, all players are updated, also those who are offline.
const OnDeed handsOver([](Role& role, Deed, int32_t, int32_t) {
    for (const Office& office : OnOffice::all()) {
        Office::Holders holders = office.holders(role.server);
        Office::Holders& knownHolders = role.server.get<Offices>().holders[office.title];
        if (!holders || knownHolders == holders) continue;
        knownHolders = holders;
        role.server.accounts.eachRole(
            [&](Role& player) { updateHolder(player, office, has(*holders, player.record.id)); });
    }
});

}  // namespace wardrobe

void entitle(Role& role, int32_t title) {
    int32_t seconds = table("title")["title"][title].i("last");  // 0: the title has no time limit
    int32_t until = seconds > 0 ? role.server.seconds() + seconds : 0;
    role.get<wardrobe::Wardrobe>().titles[title] = until;
    role.send(ownTitlesChanged, wardrobe::titleListOf(role));
    recount(role);
    wardrobe::awaitEnd(role, until);
}

void ride(Role& role, bool on) {
    Player& player = role.get<Player>();
    role.record.mountsid = on ? wardrobe::shownMountOf(role) : 0;
    player.tell(appearanceChanged, player.id, wardrobe::mountChanged, role.record.mountsid, coverOf(role));
}

int32_t coverOf(Role& role) {
    int32_t cover = role.get<wardrobe::Wardrobe>().mount;
    return wardrobe::owns(role, cover) ? cover : 0;
}
int32_t comboOf(Role& role) { return role.get<wardrobe::Wardrobe>().combo; }
int32_t comboLevel(Role& role) {
    constexpr int32_t shieldPart = 10;
    const ItemRecord* shield = role.get<Bag>().worn(shieldPart);
    return shield ? std::max(table("boss_point")[shield->cid].i("skill_level"), 1) : 1;
}

}  // namespace demo
