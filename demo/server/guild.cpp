// Guilds (行会): founding and joining them, the posts of their members, funds, levels, buildings, the common store, red
// packets and a dice game.
#include "Asked.h"
#include "Bag.h"
#include "base/lists.h"
#include "base/maps.h"
#include "base/random.h"
#include "Deeds.h"
#include "Due.h"
#include "features/chat/messages.h"
#include "features/guild/events.h"
#include "features/guild/messages.h"
#include "features/guild/window/events.h"
#include "features/items/bag/messages.h"
#include "gamedata/Definitions.h"
#include "gamedata/MoreUtil.h"
#include "gamedata/SequenceUtil.h"
#include "Guilds.h"
#include "Mailbox.h"
#include "OnActivity.h"
#include "OnCommand.h"
#include "Scene.h"
#include "screens/texts.h"
#include "screens/widgets/events.h"
#include "SecondPasswords.h"
#include "Server.h"
#include "Team.h"
#include "world/replication/events.h"
#include "world/replication/messages.h"

namespace demo {

namespace guild {

using enum Guild::Post;
enum Refusal {
    notInGuild = -2601,
    nameTaken = -2602,
    alreadyInGuild = -2603,
    noSuchGuild = -2604,
    notAllowed = -2606,
    alreadyAnswered = -2608,
    guildFull = -2618,
    guildLevelTooLow = -2639,
    tooFewFunds = -2640,
    notStored = -2641,
    storeFull = -2642,
    nothingLeft = -2650,
    tooFewCoins = -1410,
};

constexpr int32_t ingot = 1, coin = 4;

// The table "league" lists the terms of guilds. With `levelTerms` it has a row for each level, with the columns below.
// Row 0 has the terms for founding a guild.
constexpr int32_t levelTerms = 1000, diceTerms = 1002;
enum LevelColumn { MostMembers = 1, NeededFunds = 2 };
enum FoundingColumn { FoundingPrice = 1, PrivilegeForFree = 2 };

const Value& termsOf(int32_t id, const char* column = "update") {
    const Value& league = table("league");
    for (const Value& row : league[100001].items())
        if (row.i("id") == id) return row[column];
    return league[0];  // null
}

// The name in the colour that the journal has for players.
std::string colored(const std::string& name) { return "<font color='#33b7f4'>" + name + "</font>"; }

}  // namespace guild

Maybe<Guild> Guilds::find(int64_t id) {
    auto found = std::ranges::find(all, id, &Guild::id);
    return found == all.end() ? nullptr : &*found;
}

Maybe<Guild> Guilds::find(const std::string& name) {
    auto found = std::ranges::find(all, name, &Guild::name);
    return found == all.end() ? nullptr : &*found;
}

Guild& Guilds::of(const Role& role) {
    auto guild = find(role.record.familyId);
    if (!guild) throw Refused{guild::notInGuild};
    return *guild;
}

Guild& Guilds::ledBy(const Role& role, int32_t lowest) {
    Guild& guild = of(role);
    if (guild.posts[role.record.id] > lowest) throw Refused{guild::notAllowed};
    return guild;
}

void Guilds::join(Guild& guild, Role& role, int32_t post) {
    guild.posts[role.record.id] = post;
    for (Guild& other : all) other.applicants.erase(role.record.id);
    role.record.familyId = guild.id;
    role.record.familyName = guild.name;
    role.record.familyLvl = *guild.lvl;
    role.send(guildPostChanged, post);
    tellMembers(guild);
    tellNear(role);
    note(guild, guild::colored(role.record.nickname) + "加入了行会");
}

// Removes the red packets for which `isMeant` returns true. The ingots that nobody has taken are sent back to the
// player who had given the packet.
template <class F> static void refundPackets(Server& server, Guild& guild, F isMeant) {
    std::erase_if(guild.packets, [&](const Guild::Packet& packet) {
        if (!isMeant(packet)) return false;
        auto giver = server.accounts.findRole(packet.giver);
        if (!giver) return false;
        if (packet.left)
            giver->get<Mailbox>().send(
                {.title = "行会红包", .text = "红包里剩下的元宝退还给你。", .items = {{guild::ingot, packet.left}}});
        return true;
    });
}

void Guilds::leave(Role& role) {
    Guild& guild = of(role);
    refundPackets(server, guild, [&](const Guild::Packet& packet) { return packet.giver == role.record.id; });
    note(guild, guild::colored(role.record.nickname) + "离开了行会");
    guild.posts.erase(role.record.id);
    role.record.familyId = 0;
    role.record.familyName.clear();
    role.record.familyLvl = 0;
    tellMembers(guild);
    tellNear(role);
    did(role, Deed::LeftGuild, 0);
}

// Tells the clients of all members that the guild has changed. They ask for its data and its list of members again.
void Guilds::tellMembers(const Guild& guild) {
    eachMember(guild, [&](Role& member) { member.send(newMembership, guild.id); });
}

// The clients of the players near the role show the name of its guild above its head.
void Guilds::tellNear(Role& role) {
    constexpr int32_t guildChanged = 9;
    const Player& player = role.get<Player>();
    player.tell(appearanceChanged, player.id, guildChanged, role.record.familyId, role.record.familyName);
}

// Adds a line at the top of a journal. The oldest line is removed when the journal would get too long for a message.
static void addLine(std::vector<GuildLine>& journal, const std::string& markup, int32_t time) {
    constexpr size_t mostLines = 50;
    journal.insert(journal.begin(), {markup, time});
    if (journal.size() > mostLines) journal.pop_back();
}

void Guilds::note(Guild& guild, const std::string& markup) { addLine(guild.journal, markup, server.seconds()); }

void GuildMembership::give(int32_t change) {
    points += change;
    role.send(contributionChanged, change, points);
}

namespace guild {

Guilds& guilds(const Role& role) { return role.server.get<Guilds>(); }
Guild& guildOf(const Role& role) { return guilds(role).of(role); }

Guild& ledBy(const Role& role, int32_t lowest = Deputy) { return guilds(role).ledBy(role, lowest); }

std::string nameOf(const Role& role, int64_t member) {
    auto found = role.server.accounts.findRole(member);
    return found ? found->record.nickname : "";
}

GuildPage guildPage(const Role& role, int32_t page, int32_t length) {
    const auto& guildList = guilds(role).all;
    GuildPage answer{.total = static_cast<int32_t>(guildList.size())};
    for (const Guild& guild : pageOf(guildList, page, length))
        answer.rows.push_back({.id = guild.id,
                               .name = guild.name,
                               .huleader = nameOf(role, guild.leader),
                               .severID = 1,
                               .user_num = static_cast<int32_t>(guild.posts.size()),
                               .lvl = *guild.lvl,
                               .shenqing = guild.applicants.contains(role.record.id)});
    return answer;
}

const OnCommand listForNew(listJoinableGuilds, [](Role& role) {
    constexpr int32_t mostShown = 50;
    return guildPage(role, 1, mostShown);
});
const OnCommand list(listGuilds, [](Role& role, const GuildPageRequest& request) {
    return guildPage(role, request.page, request.length);
});
const OnCommand search(searchGuild, [](Role& role, const std::string& partOfName) {
    auto isFound = [&](const Guild& guild) { return guild.name.find(partOfName) != guild.name.npos; };
    if (!any(guilds(role).all, isFound)) throw Refused{noSuchGuild};
});

// The player founds a guild, which costs ingots. With a high enough privilege his first guild is free. The answer tells
// whether he has used that up.
const OnCommand found(foundGuild, [](Role& role, const std::string& name, int32_t) {
    if (role.record.familyId) throw Refused{alreadyInGuild};
    if (!isName(name) || guilds(role).find(name)) throw Refused{nameTaken};
    const Value& terms = termsOf(levelTerms)[0];
    auto& hasFoundedForFree = role.record.chuanhui;
    bool isFree = role.record.tequanLvl >= terms[PrivilegeForFree].i() && !hasFoundedForFree;
    if (!isFree) role.get<Bag>().spend(ingot, terms[FoundingPrice].i());
    Guild guild;
    guild.id = role.server.newId();
    guild.name = name;
    guild.leader = role.record.id;
    guilds(role).all.push_back(guild);
    guilds(role).join(guilds(role).all.back(), role, Leader);
    if (isFree) hasFoundedForFree = 1;
    return int32_t{hasFoundedForFree};
});

bool isFull(const Guild& guild) {
    int32_t mostMembers = termsOf(levelTerms)[*guild.lvl][MostMembers].i();
    return guild.posts.size() >= static_cast<size_t>(mostMembers);
}

// The player applies to a guild. An open guild takes him at once. Otherwise its leader or a deputy has to accept him.
const OnCommand apply(Events::s_jionhc, [](Role& role, const std::string& name, int32_t) {
    auto guild = guilds(role).find(name);
    if (!guild) throw Refused{noSuchGuild};
    if (role.record.familyId) throw Refused{alreadyInGuild};
    if (isFull(*guild)) throw Refused{guildFull};
    if (guild->isOpen) {
        guilds(role).join(*guild, role, Member);
        return;
    }
    guild->applicants.try_emplace(role.record.id, role.server.seconds());
    guilds(role).eachMember(*guild, [&](Role& member) {
        bool mayAccept = guild->posts[member.record.id] <= Deputy;
        if (mayAccept) member.send(applicantCame);
    });
});

// Red packets end after a day. The id of the packet isn't read. It gives each packet a timer of its own, because a
// second timer with the same values would replace the first one.
constexpr int32_t packetLasts = 86400;  // seconds
void endOldPackets(Server& server, int64_t guildId, int32_t /*packetId*/) {
    if (auto guild = server.get<Guilds>().find(guildId))
        refundPackets(server, *guild,
                      [&](const Guild::Packet& packet) { return packet.shown.time + packetLasts <= server.seconds(); });
}

// The timers don't survive a restart of the server, so old packets also end when a member logs in.
const OnDeed memberReturned([](Role& role, Deed deed, int32_t, int32_t) {
    if (deed == Deed::Returned) endOldPackets(role.server, role.record.familyId, 0);
});
const OnDeed roleDeleted([](Role& role, Deed deed, int32_t, int32_t) {
    if (deed != Deed::Deleted) return;
    if (guilds(role).find(role.record.familyId)) guilds(role).leave(role);
    for (Guild& guild : guilds(role).all) guild.applicants.erase(role.record.id);
});

const OnCommand record(askGuild, [](Role& role) {
    Guild& guild = guildOf(role);
    return GuildRecord{.name = guild.name,
                       .huleader = nameOf(role, guild.leader),
                       .user_num = static_cast<int32_t>(guild.posts.size()),
                       .lvl = *guild.lvl,
                       .money = guild.money,
                       .state = guild.posts[role.record.id],
                       .gongxian = role.get<GuildMembership>().points,
                       .desc = guild.notice,
                       .hasAwad = 0,
                       .zidong = !guild.isOpen,
                       .cangkuLvl = guild.storeLevel,
                       .cangTime = 0};
});

// The members page by page, those with the highest posts first.
const OnCommand members(listGuildMembers, [](Role& role, const GuildPageRequest& request) {
    Guild& guild = guildOf(role);
    GuildMembers page{.total = static_cast<int32_t>(guild.posts.size())};
    std::vector<std::pair<int64_t, int32_t>> posts(guild.posts.begin(), guild.posts.end());
    sortBy(posts, [](const auto& member) { return member.second; });
    for (const auto& [id, post] : pageOf(posts, request.page, request.length)) {
        auto member = role.server.accounts.findRole(id);
        if (!member) continue;
        const PlayerRecord& data = member->record;
        page.rows.push_back({.id = data.id,
                             .name = data.nickname,
                             .state = post,
                             .faction = data.faction,
                             .lvl = data.lvl,
                             .gongxian = member->get<GuildMembership>().points,
                             .zhanli = data.zhandou,
                             .scid = data.sceneId,
                             .line = member->gate != nullptr,
                             .vips = data.vip,
                             .sex = data.gender,
                             .offLineTime = data.serverTime});
    }
    return page;
});

const OnCommand applicants(Events::s_h_sqlist, [](Role& role) {
    std::vector<GuildApplicant> list;
    for (const auto& [id, since] : ledBy(role).applicants) {
        auto applicant = role.server.accounts.findRole(id);
        if (!applicant) continue;
        const PlayerRecord& data = applicant->record;
        list.push_back({static_cast<int32_t>(id), data.nickname, data.faction, data.lvl, since});
    }
    shorten(list);
    return list;
});
const OnCommand accept(Events::s_tongyiadd, [](Role& role, int32_t id) {
    Guild& guild = ledBy(role);
    auto applicant = role.server.accounts.findRole(int64_t{id});
    if (!applicant || !guild.applicants.contains(applicant->record.id)) throw Refused{alreadyAnswered};
    if (isFull(guild)) throw Refused{guildFull};
    guilds(role).join(guild, *applicant, Member);
});
const OnCommand refuse(Events::s_jujueadd, [](Role& role, int32_t id) {
    bool wasApplicant = ledBy(role).applicants.erase(id) > 0;
    if (!wasApplicant) throw Refused{alreadyAnswered};
    if (auto applicant = role.server.accounts.findRole(int64_t{id}))
        applicant->send(refusedByGuild, guildOf(role).name);
});

// Returns another member of the role's guild. It refuses the command if the id is the role's own or no member's.
Role& otherMember(const Guild& guild, const Role& role, int64_t id) {
    auto member = role.server.accounts.findRole(id);
    if (!member || !guild.posts.count(id) || id == role.record.id) throw Refused{notAllowed};
    return *member;
}
// Removes the member from his guild, and tells him the reason by mail.
void removeMember(Role& member, const std::string& reason) {
    guilds(member).leave(member);
    member.send(newMembership, int64_t{0});
    member.get<Mailbox>().send({.title = "行会通知", .text = reason});
}

// Expels a member from the guild. The player must have a higher post than this member. Higher posts have smaller
// numbers.
const OnCommand expel(Events::s_out_user, [](Role& role, int64_t id) {
    Guild& guild = ledBy(role);
    Role& member = otherMember(guild, role, id);
    if (guild.posts[id] <= guild.posts[role.record.id]) throw Refused{notAllowed};
    removeMember(member, "你已被请出行会" + guild.name);
});

// The leader makes a member a deputy, an elder or a plain member again.
const OnCommand appoint(Events::s_fuhuizhang, [](Role& role, int64_t id, int32_t wantedPost) {
    constexpr int32_t asDeputy = 1, asElder = 2;
    Guild& guild = ledBy(role, Leader);
    int32_t post = Member;
    if (wantedPost == asDeputy) post = Deputy;
    if (wantedPost == asElder) post = Elder;
    Role& member = otherMember(guild, role, id);
    guild.posts[id] = post;
    member.send(guildPostChanged, post);
    guilds(role).tellMembers(guild);
});

// The leader makes another member the new leader. Some rewards can only be claimed by the leader: the first noteDue()
// notes them while he still is the leader, and the second one sends them to him by mail.
const OnCommand handOver(Events::s_zhuangrang, [](Role& role, int64_t id) {
    Guild& guild = ledBy(role, Leader);
    Role& newLeader = otherMember(guild, role, id);
    noteDue(role);
    guild.posts[role.record.id] = Elder;
    guild.posts[id] = Leader;
    guild.leader = id;
    noteDue(role);
    newLeader.send(guildPostChanged, int32_t{Leader});
    guilds(role).tellMembers(guild);
});
const OnCommand leave(Events::s_exitfamily, [](Role& role) {
    bool isLeader = guildOf(role).leader == role.record.id;
    if (isLeader) throw Refused{notAllowed};
    guilds(role).leave(role);
});

// The leader dissolves the guild. He leaves it first: otherwise his client would be told about each member who leaves
// after him. The rewards of a leader are sent to him as in `handOver`.
const OnCommand dissolve(dissolveGuild, [](Role& role, const std::string&) {
    guilds(role).endTies(ledBy(role, Leader));
    noteDue(role);
    const Guild guild = ledBy(role, Leader);  // a copy, because its members are removed one by one
    guilds(role).leave(role);
    noteDue(role);
    for (const auto& [id, post] : guild.posts) {
        auto member = id == role.record.id ? nullptr : role.server.accounts.findRole(id);
        if (member) removeMember(*member, "行会" + guild.name + "已经解散");
    }
    drop(guilds(role).all, [&](const Guild& other) { return other.id == guild.id; });
});

// The leader or a deputy calls the other members to an activity. Members who have blocked him aren't disturbed.
const OnCommand summon(summonGuild, [](Role& role, int32_t activity) {
    guilds(role).eachMember(ledBy(role), [&](Role& member) {
        if (&member != &role && !blocks(member, role)) member.send(summonGuild, activity);
    });
    return NoAnswer{};
});

const OnCommand notice(Events::s_changedesc, [](Role& role, const std::string& text) {
    Guild& guild = ledBy(role);
    guild.notice = text;
    guilds(role).tellMembers(guild);
});
const OnCommand settings(setGuildEntry, [](Role& role, int32_t isClosed, int32_t level) {
    Guild& guild = ledBy(role, Leader);
    guild.isOpen = !isClosed;
    guild.storeLevel = level;
});
const OnCommand journal(Events::s_hjulu, [](Role& role, int32_t) { return guildOf(role).journal; });

// The funds of the guild. Members donate coins to it, and the guild pays for its next level with them.

// Tells all members by how much the funds have changed, and who has changed them.
void tellFunds(Role& changedBy, Guild& guild, int32_t change) {
    guilds(changedBy).eachMember(guild, [&](Role& member) {
        member.send(guildFundsChanged, GuildFunds{changedBy.record.id, change, guild.money});
    });
}

const OnCommand levelUp(Events::s_hclvlup, [](Role& role) {
    Guild& guild = ledBy(role);
    guild.lvl.mustBeSeenBy(role);  // refuses the command if somebody else has just raised the level
    const Value& nextLevel = termsOf(levelTerms)[*guild.lvl + 1];
    int32_t price = nextLevel[NeededFunds].i();
    if (nextLevel.isNull() || guild.money < price) throw Refused{tooFewFunds};
    guild.money -= price;
    ++guild.lvl.by(role);
    guilds(role).note(guild, "行会升到了" + std::to_string(*guild.lvl) + "级");
    guilds(role).eachMember(guild, [&](Role& member) {
        member.record.familyLvl = *guild.lvl;
        member.send(guildLevelChanged, member.record.familyLvl);
    });
    tellFunds(role, guild, -price);
});

void addToFunds(Role& role, int32_t coins) {
    checkSecondPassword(role);
    Guild& guild = guildOf(role);
    guild.money += coins;
    guilds(role).note(guild, colored(role.record.nickname) + "捐献了" + std::to_string(coins) + "金币");
    tellFunds(role, guild, coins);
}

// An item that adds to the funds when it is used. At the highest level of the guild the item is useless, because the
// funds only pay for levels.
const OnUse fundsItem(
    "guild_funds",
    [](Role& role, const Value&) -> int64_t {
        bool hasHighestLevel = termsOf(levelTerms)[*guildOf(role).lvl + 1].isNull();
        return hasHighestLevel ? 0 : INT32_MAX;
    },
    [](Role& role, const Value& effect, int32_t count) { addToFunds(role, effect.i("value") * count); });

// Donates coins of a member to the guild. He gets points of contribution for them.
const OnCommand donate(Events::s_juanxianmoney, [](Role& role, int32_t coins) {
    constexpr int32_t coinsForPoint = 1000;
    if (coins <= 0) throw Refused{tooFewCoins};
    role.get<Bag>().mustHave(coin, coins);
    addToFunds(role, coins);
    role.get<Bag>().spend(coin, coins);
    role.get<GuildMembership>().give(coins / coinsForPoint);
});

// The buildings of the guild. Each member raises their levels for himself with his points of contribution, and they
// make him stronger.

const OnCommand buildings(listGuildBuildings, [](Role& role) {
    std::vector<GuildBuilding> list;
    for (const auto& [id, level] : role.get<GuildMembership>().buildings) list.push_back({id, level});
    return list;
});
const OnCommand raiseBuilding(Events::s_h_jianzhu_shengji, [](Role& role, Known<"league_build"> building) {
    auto& membership = role.get<GuildMembership>();
    const Value& nextLevel = building.row()[membership.buildings[building]];
    if (nextLevel.isNull() || *guildOf(role).lvl < nextLevel.i("level")) throw Refused{guildLevelTooLow};
    int32_t price = nextLevel.i("gongxian");
    if (membership.points < price) throw Refused{Texts::tooFewPoints};
    ++membership.buildings[building];
    membership.give(-price);
    role.get<Bag>().changeWorn();
    return int32_t{building};
});

// The attributes that the buildings add to the member. The table has three numbers for each attribute, one per class.
const OnProperty buildingBonus([](Role& role) {
    Value sum;
    for (const auto& [id, level] : role.get<GuildMembership>().buildings) {
        std::vector<Value> property;
        for (const Value& byClass : table("league_build")[id][level - 1]["property"].items())
            property.push_back(byClass[role.record.faction - 1].i());
        MoreUtil::addPro(sum, Value(property));
    }
    return sum;
});

// The store of the guild. A member who puts an item into it gets points of contribution, and pays with them for the
// items that he takes out.

constexpr int32_t storeSlots = 360;

// A player who was just expelled sees an empty store.
const OnCommand store(openGuildStore, [](Role& role) {
    ContainerList list{SequenceUtil::shcCangku, storeSlots, {}};
    if (auto guild = guilds(role).find(role.record.familyId))
        for (const auto& [seq, item] : guild->store) list.items.push_back(*item);
    role.send(listContainer, list);
    return NoAnswer{};
});

int32_t freeStoreSlot(const Guild& guild) {
    int32_t slot = SequenceUtil::shcCangku + 1;
    while (guild.store.count(slot)) ++slot;
    if (slot > SequenceUtil::shcCangku + storeSlots) throw Refused{storeFull};
    return slot;
}

const OnCommand giveItem(Events::s_juanxian, [](Role& role, OwnSlot ownSlot, Count count) {
    int32_t seq = ownSlot.told;
    checkSecondPassword(role);
    Guild& guild = guildOf(role);
    ItemRecord item = role.get<Bag>().at(seq);
    int32_t points = table("item")[item.cid].i("sell_exp");
    bool isInBag = SequenceUtil::GetType(seq) == SequenceUtil::sBag;  // and not worn
    if (!points || item.bind || !isInBag) throw Refused{notAllowed};
    int32_t slot = freeStoreSlot(guild);
    role.get<Bag>().take(seq, count, Went::HandedIn);
    item.seq = slot;
    item.counts = count;
    guild.store[slot].by(role) = item;
    role.get<GuildMembership>().give(static_cast<int32_t>(points * count));
    guilds(role).eachMember(guild, [&](Role& member) { member.send(itemStored, StoredItem{item}); });
});

// The leader can set a level: equipment below it can only be taken by himself and the deputies.
void checkMayTake(Guild& guild, const Role& role, const ItemRecord& item) {
    bool isForLeaders = table("item")[item.cid].i("lvl") < guild.storeLevel;
    if (isForLeaders && guild.posts[role.record.id] > Deputy) throw Refused{notAllowed};
}

void removeFromStore(Guild& guild, const Role& role, int32_t slot, int32_t count) {
    Shared<ItemRecord>& stored = guild.store.at(slot);
    int32_t& countLeft = stored.by(role).counts;
    countLeft -= count;
    bool isGone = countLeft == 0;
    guilds(role).eachMember(guild, [&](Role& member) {
        if (isGone) member.send(storedItemGone, slot);
        else member.send(itemStored, StoredItem{*stored});
    });
    if (isGone) guild.store.erase(slot);
}

const OnCommand takeItem(Events::s_tiqucangku, [](Role& role, OwnSlot ownSlot, Count count) {
    int32_t slot = ownSlot.told;
    Guild& guild = guildOf(role);
    const Shared<ItemRecord>* stored = findIn(guild.store, slot);
    if (!stored) throw Refused{notStored};
    stored->mustBeSeenBy(role);  // refuses the command if another member has just taken some of them
    ItemRecord item = **stored;
    bool isExpired = keepsUntil(item) <= role.server.seconds();
    if (count > item.counts || isExpired) throw Refused{notStored};
    checkMayTake(guild, role, item);
    item.counts = count;
    auto price = static_cast<int32_t>(table("item")[item.cid].i("buy_exp") * count);
    if (role.get<GuildMembership>().points < price) throw Refused{Texts::tooFewPoints};
    role.get<Bag>().pack(item, Came::Back);
    role.get<GuildMembership>().give(-price);
    removeFromStore(guild, role, slot, count);
});

// The leader or a deputy destroys items of the store. Each entry of the command is the number of a slot, or a level for
// all items of this level, together with a count. The entry 0, 0 stands for all items.
const OnCommand destroy(destroyStoredItems, [](Role& role, const std::vector<std::array<int32_t, 2>>& entries) {
    Guild& guild = ledBy(role);
    bool isAll = false;
    std::set<int32_t> slotsAndLevels;
    for (const auto& [number, count] : entries) {
        // Refuses the command if another member has just put something else into the slot.
        if (auto item = findIn(guild.store, number)) item->mustBeSeenBy(role);
        if (!number && !count) isAll = true;
        slotsAndLevels.insert(number);
    }
    std::vector<int32_t> destroyedSlots;
    for (const auto& [slot, item] : guild.store) {
        int32_t level = table("item")[item->cid].i("lvl");
        bool isMeant = isAll || slotsAndLevels.contains(slot) || slotsAndLevels.contains(level);
        // Items that the player can't have seen yet are kept.
        if (isMeant && item.isSeenBy(role)) destroyedSlots.push_back(slot);
    }
    for (int32_t slot : destroyedSlots) guild.store.erase(slot);
    guilds(role).eachMember(guild, [&](Role& member) {
        for (int32_t slot : destroyedSlots) member.send(storedItemGone, slot);
    });
});

// Red packets (红包): a member gives ingots, and the first members who open the packet get random shares of them.

const OnCommand packets(Events::s_getHongbaojilu, [](Role& role) {
    std::vector<GuildPacket> list;
    auto& packets = guildOf(role).packets;
    std::erase_if(packets, [](const Guild::Packet& packet) { return !packet.shares; });
    for (const Guild::Packet& packet : newest(packets)) {
        list.push_back(packet.shown);
        list.back().isAward = has(packet.taken, role.record.id);
    }
    return list;
});
const OnCommand packetJournal(listPacketJournal, [](Role& role, int32_t) { return guildOf(role).packetJournal; });

// There are also red packets with experience, but this server doesn't offer them.
const OnCommand experiencePackets(askExpPackets, [](Role&, int32_t) { return ExpPacketState{}; });

const OnCommand givePacket(Events::s_sendhongbao, [](Role& role, int32_t type, int32_t ingots, int32_t shares) {
    checkSecondPassword(role);
    Guild& guild = guildOf(role);
    if (shares <= 0 || ingots < shares) throw Refused{Texts::tooPoor};
    // The giver can't pay with vouchers, because the other members get ingots.
    role.get<Bag>().spendIngots(ingots, Went::HandedIn);
    const std::string& giver = role.record.nickname;
    int32_t now = role.server.seconds(), id = ++guilds(role).lastPacket;
    guild.packets.push_back({.shown = {.type = type, .value = ingots, .name = giver, .id = id, .time = now},
                             .left = ingots,
                             .shares = shares,
                             .giver = role.record.id});
    role.server.after(packetLasts * int64_t{1000}, guild.id, id, endOldPackets);
    addLine(guild.packetJournal, colored(giver) + "派发了" + std::to_string(ingots) + "元宝的红包", now);
    guilds(role).eachMember(guild, [&](Role& member) { member.send(guildPacketGiven, type, ingots, giver, id); });
});

// The last share gets all ingots that are left. The others are random, up to twice the average, and leave at least one
// ingot for each later share.
int32_t randomShare(const Guild::Packet& packet) {
    if (packet.shares == 1) return packet.left;
    float mostIngots = 2.f * packet.left / packet.shares;
    int32_t share = 1 + static_cast<int32_t>(chance() * (mostIngots - 1));
    int32_t laterShares = packet.shares - 1;
    return std::min(share, packet.left - laterShares);
}

const OnCommand takePacket(Events::s_getHongbao, [](Role& role, int32_t id) {
    Guild& guild = guildOf(role);
    auto* packet = findIn(guild.packets, id, [](const Guild::Packet& packet) { return packet.shown.id; });
    if (!packet || !packet->shares || has(packet->taken, role.record.id)) throw Refused{nothingLeft};
    int32_t ingots = randomShare(*packet);
    packet->left -= ingots;
    --packet->shares;
    packet->taken.push_back(role.record.id);
    role.get<Bag>().give(ingot, ingots, Came::Reward);
    const std::string &taker = role.record.nickname, &giver = packet->shown.name;
    addLine(guild.packetJournal,
            colored(taker) + "从" + colored(giver) + "的红包中获得" + std::to_string(ingots) + "元宝",
            role.server.seconds());
    guilds(role).eachMember(guild,
                            [&](Role& member) { member.send(guildPacketTaken, int32_t{0}, ingots, giver, taker); });
});

// The dice game (摇一摇): for each half hour that a member has played today, he can throw four dice. The points of his
// dice are added up, and at the end of the day the members with the most points are rewarded.
// GuildMembership stores the number of throws (`shakes`), the sum of the points (`best`), the day, and the guild in
// which the member has thrown the dice (`shookIn`).

int32_t onlineSeconds(Role& role) { return (*OnSpecial::find(XinHuoDongGanS::OnlineSeconds))(role); }
const OnCommand online(Events::s_sendonlinetimenum, [](Role& role) { return onlineSeconds(role); });

// Sends the rewards for the dice game of `day` to the best members of the guild. This runs as soon as one of them opens
// the game on a later day.
void rewardDice(const Server& server, int64_t guildId, int32_t day) {
    std::vector<Role*> players;
    server.accounts.eachRole([&](Role& role) {
        const auto& game = role.get<GuildMembership>();
        if (game.shookIn == guildId && game.day == day && game.best) players.push_back(&role);
    });
    sortBy(players, [](const auto& member) { return -member->template get<GuildMembership>().best; });
    for (int32_t place = 0; const auto& member : players) {
        ++place;
        member->get<GuildMembership>().best = 0;
        for (const Value& award : termsOf(diceTerms, "list").items()) {
            int32_t firstPlace = award["rank"][0].i(), lastPlace = award["rank"][1].i();
            if (place < firstPlace || place > lastPlace) continue;
            member->get<Mailbox>().reward("摇一摇排行奖励",
                                          "恭喜你在行会的摇一摇中获得第" + std::to_string(place) + "名！",
                                          award["award_item"], award["award_num"]);
        }
    }
}

// Returns the member's dice game of today. If his last game was on an earlier day, that day is rewarded first.
GuildMembership& diceGameOf(Role& role) {
    auto& game = role.get<GuildMembership>();
    int32_t today = role.server.date();
    if (game.day == today) return game;
    if (game.best) rewardDice(role.server, game.shookIn, game.day);
    game.day = today;
    game.shakes = game.best = 0;
    return game;
}

// The player's own result of today, and the results of all members of his guild, the best first.
const OnCommand diceResults(Events::s_getYaoList, [](Role& role) {
    auto& ownGame = diceGameOf(role);
    GuildShakes results{ownGame.shakes, ownGame.best, {}};
    if (!role.record.familyId) return results;
    for (const auto& [id, post] : guildOf(role).posts) {
        auto member = role.server.accounts.findRole(id);
        if (!member) continue;
        const auto& game = member->get<GuildMembership>();
        if (game.day == role.server.date() && game.best) results.rows.push_back({game.best, member->record.nickname});
    }
    sortBy(results.rows, [](const GuildShaker& result) { return -result.lvl; });
    return results;
});

// Returns how often the player can throw the dice today. That depends on the time that he has played.
int32_t allowedThrows(Role& role) {
    int32_t secondsPlayed = onlineSeconds(role), allowed = 0;
    for (const Value& span : termsOf(diceTerms).items())
        if (secondsPlayed >= span["time"][0].i()) allowed = span.i("count");
    return allowed;
}
const OnCommand throwDice(Events::s_getYao, [](Role& role) {
    auto& game = diceGameOf(role);
    guildOf(role);  // refuses players without a guild
    if (game.shakes >= allowedThrows(role)) throw Refused{nothingLeft};
    std::array<int32_t, 4> dice;
    for (int32_t& points : dice) {
        points = static_cast<int32_t>(chance() * 9.99f);  // from 0 to 9
        game.best += points;
    }
    ++game.shakes;
    game.shookIn = role.record.familyId;
    return dice;
});
const OnDeed dicePlayerReturned([](Role& role, Deed deed, int32_t, int32_t) {
    if (deed == Deed::Returned) diceGameOf(role);
});

}  // namespace guild

}  // namespace demo
