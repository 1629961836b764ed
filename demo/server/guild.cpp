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
    noGuild = -2604,
    notAllowed = -2606,
    alreadyAnswered = -2608,
    guildFull = -2618,
    tooPoor = -1410,
    tooFewFunds = -2640,
    alreadyIn = -2603,
    notStored = -2641,
    storeFull = -2642,
    nothingLeft = -2650,
};

const Value& termsOf(int32_t id, const char* kind = "update") {
    for (const Value& row : table("league")[100001].items())
        if (row.i("id") == id) return row[kind];
    return table("league")[0];
}

constexpr int32_t ingot = 1;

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

// What nobody has taken of his red packets.
template <class F> static void giveBack(Server& server, Guild& guild, F isMeant) {
    std::erase_if(guild.packets, [&](const Guild::Packet& packet) {
        Maybe<Role> giver = isMeant(packet) ? server.accounts.findRole(packet.giver) : nullptr;
        if (giver && packet.left)
            giver->get<Mailbox>().send(
                {.title = "行会红包", .text = "红包里剩下的元宝退还给你。", .items = {{guild::ingot, packet.left}}});
        return giver != nullptr;
    });
}

void Guilds::leave(Role& role) {
    Guild& guild = of(role);
    giveBack(server, guild, [&](const Guild::Packet& packet) { return packet.giver == role.record.id; });
    note(guild, guild::colored(role.record.nickname) + "离开了行会");
    guild.posts.erase(role.record.id);
    role.record.familyId = 0;
    role.record.familyName.clear();
    role.record.familyLvl = 0;
    tellMembers(guild);
    tellNear(role);
    did(role, Deed::LeftGuild, 0);
}

// Something is new in the guild: their clients ask for it and its members again.
void Guilds::tellMembers(const Guild& guild) {
    eachMember(guild, [&](Role& member) { member.send(newMembership, guild.id); });
}

// Everybody near reads the name of his guild over his head.
void Guilds::tellNear(Role& role) {
    constexpr int32_t guildChanged = 9;
    const Player& player = role.get<Player>();
    player.tell(appearanceChanged, player.id, guildChanged, role.record.familyId, role.record.familyName);
}

// The newest stands first; the oldest goes, so that the journal fits into a message.
static void enter(std::vector<GuildLine>& journal, const std::string& markup, int32_t time) {
    constexpr size_t longest = 50;
    journal.insert(journal.begin(), {markup, time});
    if (journal.size() > longest) journal.pop_back();
}

void Guilds::note(Guild& guild, const std::string& markup) { enter(guild.journal, markup, server.seconds()); }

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

GuildPage listed(const Role& role, int32_t page, int32_t length) {
    const auto& all = guilds(role).all;
    GuildPage listed{{}, static_cast<int32_t>(all.size())};
    for (const Guild& guild : pageOf(all, page, length))
        listed.rows.push_back({guild.id, guild.name, nameOf(role, guild.leader), 1,
                               static_cast<int32_t>(guild.posts.size()), *guild.lvl, 0,
                               guild.applicants.contains(role.record.id)});
    return listed;
}

const OnCommand listForNew(listJoinableGuilds, [](Role& role) { return listed(role, 1, 50); });
const OnCommand list(listGuilds,
                     [](Role& role, const GuildPageRequest& asked) { return listed(role, asked.page, asked.length); });
const OnCommand search(searchGuild, [](Role& role, const std::string& part) {
    auto isMeant = [&](const Guild& guild) { return guild.name.find(part) != guild.name.npos; };
    if (!any(guilds(role).all, isMeant)) throw Refused{noGuild};
});

const OnCommand found(foundGuild, [](Role& role, const std::string& name, int32_t) {
    const Value& terms = termsOf(1000)[0];
    if (role.record.familyId) throw Refused{alreadyIn};
    if (!isName(name) || guilds(role).find(name)) throw Refused{nameTaken};
    bool isFree = role.record.tequanLvl >= terms[2].i() && !role.record.chuanhui;
    if (!isFree) role.get<Bag>().spend(ingot, terms[1].i());
    Guild guild;
    guild.id = role.server.newId();
    guild.name = name;
    guild.leader = role.record.id;
    guilds(role).all.push_back(guild);
    guilds(role).join(guilds(role).all.back(), role, Leader);
    return role.record.chuanhui += isFree;
});

bool isFull(const Guild& guild) { return guild.posts.size() >= static_cast<size_t>(termsOf(1000)[*guild.lvl][1].i()); }

const OnCommand apply(Events::s_jionhc, [](Role& role, const std::string& name, int32_t) {
    auto guild = guilds(role).find(name);
    if (!guild || role.record.familyId) throw Refused{guild ? alreadyIn : noGuild};
    if (isFull(*guild)) throw Refused{guildFull};
    if (guild->isOpen) return guilds(role).join(*guild, role, Member);
    guild->applicants.try_emplace(role.record.id, role.server.seconds());
    guilds(role).eachMember(*guild, [&](Role& member) {
        if (guild->posts[member.record.id] <= Deputy) member.send(applicantCame);
    });
});

constexpr int32_t packetLasts = 86400;
void endPackets(Server& server, int64_t id, int32_t /*each by itself*/) {
    if (auto guild = server.get<Guilds>().find(id))
        giveBack(server, *guild,
                 [&](const Guild::Packet& packet) { return packet.shown.time + packetLasts <= server.seconds(); });
}

const OnDeed comes([](Role& role, Deed deed, int32_t, int32_t) {
    if (deed == Deed::Returned) endPackets(role.server, role.record.familyId, 0);
});
const OnDeed goes([](Role& role, Deed deed, int32_t, int32_t) {
    if (deed != Deed::Deleted) return;
    if (guilds(role).find(role.record.familyId)) guilds(role).leave(role);
    for (Guild& guild : guilds(role).all) guild.applicants.erase(role.record.id);
});

GuildRecord recordFor(Role& role) {
    Guild& guild = guildOf(role);
    return GuildRecord{guild.name,
                       nameOf(role, guild.leader),
                       static_cast<int32_t>(guild.posts.size()),
                       *guild.lvl,
                       guild.money,
                       guild.posts[role.record.id],
                       role.get<GuildMembership>().points,
                       guild.notice,
                       0,
                       !guild.isOpen,
                       guild.storeLevel,
                       0};
}
const OnCommand record(askGuild, [](Role& role) { return recordFor(role); });

const OnCommand members(listGuildMembers, [](Role& role, const GuildPageRequest& asked) {
    Guild& guild = guildOf(role);
    GuildMembers page;
    page.total = static_cast<int32_t>(guild.posts.size());
    std::vector<std::pair<int64_t, int32_t>> posts(guild.posts.begin(), guild.posts.end());
    sortBy(posts, [](const auto& member) { return member.second; });
    for (const auto& [id, post] : pageOf(posts, asked.page, asked.length)) {
        auto member = role.server.accounts.findRole(id);
        if (!member) continue;
        const PlayerRecord& r = member->record;
        page.rows.push_back({r.id, r.nickname, post, r.faction, r.lvl, member->get<GuildMembership>().points, r.zhandou,
                             r.sceneId, member->gate != nullptr, r.vip, r.gender, r.serverTime});
    }
    return page;
});

const OnCommand applicants(Events::s_h_sqlist, [](Role& role) {
    std::vector<GuildApplicant> all;
    for (const auto& [id, since] : ledBy(role).applicants)
        if (auto who = role.server.accounts.findRole(id))
            all.push_back(
                {static_cast<int32_t>(id), who->record.nickname, who->record.faction, who->record.lvl, since});
    shorten(all);
    return all;
});
const OnCommand accept(Events::s_tongyiadd, [](Role& role, int32_t id) {
    Guild& guild = ledBy(role);
    auto who = role.server.accounts.findRole(int64_t{id});
    if (!who || !guild.applicants.contains(who->record.id)) throw Refused{alreadyAnswered};
    if (isFull(guild)) throw Refused{guildFull};
    guilds(role).join(guild, *who, Member);
});
const OnCommand refuse(Events::s_jujueadd, [](Role& role, int32_t id) {
    if (!ledBy(role).applicants.erase(id)) throw Refused{alreadyAnswered};
    if (auto who = role.server.accounts.findRole(int64_t{id})) who->send(refusedByGuild, guildOf(role).name);
});

Maybe<Role> memberOf(const Guild& guild, const Role& role, int64_t id) {
    auto who = role.server.accounts.findRole(id);
    if (!who || !guild.posts.count(id) || id == role.record.id) throw Refused{notAllowed};
    return who;
}
void putOut(Role& member, const std::string& why) {
    guilds(member).leave(member);
    member.send(newMembership, int64_t{0});
    member.get<Mailbox>().send({.title = "行会通知", .text = why});
}
const OnCommand expel(Events::s_out_user, [](Role& role, int64_t id) {
    Guild& guild = ledBy(role);
    auto who = memberOf(guild, role, id);
    if (guild.posts[id] <= guild.posts[role.record.id]) throw Refused{notAllowed};
    putOut(*who, "你已被请出行会" + guild.name);
});
const OnCommand appoint(Events::s_fuhuizhang, [](Role& role, int64_t id, int32_t code) {
    Guild& guild = ledBy(role, Leader);
    int32_t post = code == 1 ? Deputy : code == 2 ? Elder : Member;
    auto member = memberOf(guild, role, id);
    guild.posts[id] = post;
    member->send(guildPostChanged, post);
    guilds(role).tellMembers(guild);
});
const OnCommand handOver(Events::s_zhuangrang, [](Role& role, int64_t id) {
    Guild& guild = ledBy(role, Leader);
    auto who = memberOf(guild, role, id);
    noteDue(role);
    guild.posts[role.record.id] = Elder;
    guild.posts[id] = Leader;
    guild.leader = id;
    noteDue(role);  // sends what only the leader could claim
    who->send(guildPostChanged, int32_t{Leader});
    guilds(role).tellMembers(guild);
});
const OnCommand leave(Events::s_exitfamily, [](Role& role) {
    if (guildOf(role).leader == role.record.id) throw Refused{notAllowed};
    guilds(role).leave(role);
});
const OnCommand dissolve(dissolveGuild, [](Role& role, const std::string&) {
    guilds(role).endTies(ledBy(role, Leader));
    noteDue(role);
    Guild guild = ledBy(role, Leader);
    guild.posts.erase(role.record.id);
    guilds(role).leave(role);  // before the others: what they hear would reach him behind the answer
    noteDue(role);             // sends what he could claim as the leader
    for (const auto& [id, post] : guild.posts)
        if (auto member = role.server.accounts.findRole(id)) putOut(*member, "行会" + guild.name + "已经解散");
    drop(guilds(role).all, [&](const Guild& one) { return one.id == guild.id; });
});

// Who leads the guild calls the others to an activity.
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

void tellFunds(Role& giver, Guild& guild, int32_t change) {
    guilds(giver).eachMember(guild, [&](Role& member) {
        member.send(guildFundsChanged, GuildFunds{giver.record.id, change, guild.money});
    });
}

const OnCommand levelUp(Events::s_hclvlup, [](Role& role) {
    Guild& guild = ledBy(role);
    guild.lvl.mustBeSeenBy(role);
    const Value& next = termsOf(1000)[*guild.lvl + 1];
    if (next.isNull() || guild.money < next[2].i()) throw Refused{tooFewFunds};
    guild.money -= next[2].i();
    ++guild.lvl.by(role);
    guilds(role).note(guild, "行会升到了" + std::to_string(*guild.lvl) + "级");
    guilds(role).eachMember(guild, [&](Role& member) {
        member.record.familyLvl = *guild.lvl;
        member.send(guildLevelChanged, member.record.familyLvl);
    });
    tellFunds(role, guild, -next[2].i());
});

void fund(Role& role, int32_t coins) {
    checkSecondPassword(role);
    Guild& guild = guildOf(role);
    guild.money += coins;
    guilds(role).note(guild, colored(role.record.nickname) + "捐献了" + std::to_string(coins) + "金币");
    tellFunds(role, guild, coins);
}
const OnUse purse(
    "guild_funds",
    [](Role& role, const Value&) -> int64_t {
        return termsOf(1000)[*guildOf(role).lvl + 1].isNull() ? 0 : INT32_MAX;  // they buy nothing but levels
    },
    [](Role& role, const Value& effect, int32_t count) { fund(role, effect.i("value") * count); });
const OnCommand donate(Events::s_juanxianmoney, [](Role& role, int32_t coins) {
    constexpr int32_t coin = 4, coinsForPoint = 1000;
    if (coins <= 0) throw Refused{tooPoor};
    role.get<Bag>().mustHave(coin, coins);
    fund(role, coins);
    role.get<Bag>().spend(coin, coins);
    role.get<GuildMembership>().give(coins / coinsForPoint);
});

const OnCommand buildings(listGuildBuildings, [](Role& role) {
    std::vector<GuildBuilding> all;
    for (const auto& [id, level] : role.get<GuildMembership>().buildings) all.push_back({id, level});
    return all;
});
const OnCommand raise(Events::s_h_jianzhu_shengji, [](Role& role, Known<"league_build"> building) {
    auto& member = role.get<GuildMembership>();
    const Value& next = building.row()[member.buildings[building]];
    if (next.isNull() || *guildOf(role).lvl < next.i("level")) throw Refused{-2639};
    if (member.points < next.i("gongxian")) throw Refused{Texts::tooFewPoints};
    ++member.buildings[building];
    member.give(-next.i("gongxian"));
    role.get<Bag>().changeWorn();
    return int32_t{building};
});
// What a member's buildings add, each attribute by his class.
const OnProperty stronger([](Role& role) {
    Value sum;
    for (const auto& [id, level] : role.get<GuildMembership>().buildings) {
        std::vector<Value> property;
        for (const Value& byClass : table("league_build")[id][level - 1]["property"].items())
            property.push_back(byClass[role.record.faction - 1].i());
        MoreUtil::addPro(sum, Value(property));
    }
    return sum;
});

// The store of all members.

constexpr int32_t storeSlots = 360;

const OnCommand store(openGuildStore, [](Role& role) {
    ContainerList list{SequenceUtil::shcCangku, storeSlots, {}};
    if (auto guild = guilds(role).find(role.record.familyId))  // else he has just been put out
        for (const auto& [seq, item] : guild->store) list.items.push_back(*item);
    role.send(listContainer, list);
    return NoAnswer{};
});
const OnCommand giveItem(Events::s_juanxian, [](Role& role, OwnSlot what, Count count) {
    int32_t seq = what.told;
    checkSecondPassword(role);
    Guild& guild = guildOf(role);
    ItemRecord item = role.get<Bag>().at(seq);
    int32_t worth = table("item")[item.cid].i("sell_exp"), slot = SequenceUtil::shcCangku + 1;
    bool isInBag = SequenceUtil::GetType(seq) == SequenceUtil::sBag;  // and isn't worn
    if (!worth || item.bind || !isInBag) throw Refused{notAllowed};
    while (guild.store.count(slot)) ++slot;
    if (slot > SequenceUtil::shcCangku + storeSlots) throw Refused{storeFull};
    role.get<Bag>().take(seq, count, Went::HandedIn);
    item.seq = slot;
    item.counts = count;
    guild.store[slot].by(role) = item;
    role.get<GuildMembership>().give(static_cast<int32_t>(worth * count));
    guilds(role).eachMember(guild, [&](Role& member) { member.send(itemStored, StoredItem{item}); });
});
const OnCommand takeItem(Events::s_tiqucangku, [](Role& role, OwnSlot what, Count count) {
    int32_t seq = what.told;
    Guild& guild = guildOf(role);
    auto stored = guild.store.find(seq);
    if (stored == guild.store.end()) throw Refused{notStored};
    stored->second.mustBeSeenBy(role);
    ItemRecord item = *stored->second;
    if (count > item.counts || keepsUntil(item) <= role.server.seconds()) throw Refused{notStored};
    if (guild.posts[role.record.id] > Deputy && table("item")[item.cid].i("lvl") < guild.storeLevel)
        throw Refused{notAllowed};
    item.counts = count;
    auto price = static_cast<int32_t>(table("item")[item.cid].i("buy_exp") * count);
    if (role.get<GuildMembership>().points < price) throw Refused{Texts::tooFewPoints};
    role.get<Bag>().pack(item, Came::Back);
    role.get<GuildMembership>().give(-price);
    int32_t& left = stored->second.by(role).counts;
    left -= count;
    bool isGone = left == 0;
    guilds(role).eachMember(guild, [&](Role& member) {
        if (isGone) member.send(storedItemGone, seq);
        else member.send(itemStored, StoredItem{*stored->second});
    });
    if (isGone) guild.store.erase(stored);
});
const OnCommand destroy(destroyStoredItems, [](Role& role, const std::vector<std::array<int32_t, 2>>& what) {
    Guild& guild = ledBy(role);
    bool isAll = false;
    std::set<int32_t> meant;  // slots and levels
    for (const auto& [number, count] : what) {
        if (auto item = findIn(guild.store, number)) item->mustBeSeenBy(role);
        isAll |= !number && !count;
        meant.insert(number);
    }
    std::vector<int32_t> gone;
    for (const auto& [seq, item] : guild.store) {
        bool isMeant = isAll || meant.contains(seq) || meant.contains(table("item")[item->cid].i("lvl"));
        if (isMeant && item.isSeenBy(role)) gone.push_back(seq);  // of many he means those that he knows
    }
    for (int32_t seq : gone) guild.store.erase(seq);
    guilds(role).eachMember(guild, [&](Role& member) {
        for (int32_t seq : gone) member.send(storedItemGone, seq);
    });
});

// Ingots that members share, as they come.

const OnCommand packets(Events::s_getHongbaojilu, [](Role& role) {
    std::vector<GuildPacket> all;
    auto& packets = guildOf(role).packets;
    std::erase_if(packets, [](const Guild::Packet& packet) { return !packet.shares; });
    for (const Guild::Packet& packet : newest(packets)) {
        all.push_back(packet.shown);
        all.back().isAward = has(packet.taken, role.record.id);
    }
    return all;
});
const OnCommand packetJournal(listPacketJournal, [](Role& role, int32_t) { return guildOf(role).packetJournal; });

// Here nobody gives experience.
const OnCommand experiencePackets(askExpPackets, [](Role&, int32_t) { return ExpPacketState{}; });

const OnCommand givePacket(Events::s_sendhongbao, [](Role& role, int32_t type, int32_t ingots, int32_t shares) {
    checkSecondPassword(role);
    Guild& guild = guildOf(role);
    // Vouchers don't count: what others take are ingots.
    if (shares <= 0 || ingots < shares) throw Refused{Texts::tooPoor};
    role.get<Bag>().spendIngots(ingots, Went::HandedIn);
    int32_t id = ++guilds(role).lastPacket;
    guild.packets.push_back(
        {{type, ingots, role.record.nickname, id, role.server.seconds(), 0}, ingots, shares, {}, role.record.id});
    role.server.after(packetLasts * int64_t{1000}, guild.id, id, endPackets);
    enter(guild.packetJournal, colored(role.record.nickname) + "派发了" + std::to_string(ingots) + "元宝的红包",
          role.server.seconds());
    guilds(role).eachMember(
        guild, [&](Role& member) { member.send(guildPacketGiven, type, ingots, role.record.nickname, id); });
});
const OnCommand takePacket(Events::s_getHongbao, [](Role& role, int32_t id) {
    Guild& guild = guildOf(role);
    auto packet = std::ranges::find(guild.packets, id, [](const Guild::Packet& one) { return one.shown.id; });
    if (packet == guild.packets.end() || !packet->shares || has(packet->taken, role.record.id))
        throw Refused{nothingLeft};
    int32_t share = packet->shares == 1
                        ? packet->left
                        : 1 + static_cast<int32_t>(chance() * (2.f * packet->left / packet->shares - 1));
    share = std::min(share, packet->left - (packet->shares - 1));
    packet->left -= share;
    --packet->shares;
    packet->taken.push_back(role.record.id);
    role.get<Bag>().give(ingot, share, Came::Reward);
    enter(guild.packetJournal,
          colored(role.record.nickname) + "从" + colored(packet->shown.name) + "的红包中获得" + std::to_string(share) +
              "元宝",
          role.server.seconds());
    guilds(role).eachMember(guild, [&](Role& member) {
        member.send(guildPacketTaken, int32_t{0}, share, packet->shown.name, role.record.nickname);
    });
});

// Four dice, for every half hour that one has played today.

int32_t onlineSeconds(Role& role) { return (*OnSpecial::find(XinHuoDongGanS::OnlineSeconds))(role); }
const OnCommand online(Events::s_sendonlinetimenum, [](Role& role) { return onlineSeconds(role); });

// Rewards the members who had the most points on `day`, by letter. That happens as soon as one of them asks again.
void rewardShakers(const Server& server, int64_t guild, int32_t day) {
    std::vector<Role*> best;
    server.accounts.eachRole([&](Role& role) {
        const auto& theirs = role.get<GuildMembership>();
        if (theirs.shookIn == guild && theirs.day == day && theirs.best) best.push_back(&role);
    });
    sortBy(best, [](const auto& member) { return -member->template get<GuildMembership>().best; });
    for (int32_t place = 0; const auto& member : best) {
        ++place;
        member->get<GuildMembership>().best = 0;
        for (const Value& award : termsOf(1002, "list").items())
            if (award["rank"][0].i() <= place && place <= award["rank"][1].i())
                member->get<Mailbox>().reward("摇一摇排行奖励",
                                              "恭喜你在行会的摇一摇中获得第" + std::to_string(place) + "名！",
                                              award["award_item"], award["award_num"]);
    }
}
GuildMembership& shakerOf(Role& role) {
    auto& own = role.get<GuildMembership>();
    int32_t today = role.server.date();
    if (own.day == today) return own;
    if (own.best) rewardShakers(role.server, own.shookIn, own.day);
    own.day = today;
    own.shakes = own.best = 0;
    return own;
}

const OnCommand shakes(Events::s_getYaoList, [](Role& role) {
    auto& own = shakerOf(role);
    int32_t today = role.server.date();
    GuildShakes all{own.shakes, own.best, {}};
    if (!role.record.familyId) return all;
    for (const auto& [id, post] : guildOf(role).posts)
        if (auto member = role.server.accounts.findRole(id)) {
            auto& theirs = member->get<GuildMembership>();
            if (theirs.day == today && theirs.best) all.rows.push_back({theirs.best, member->record.nickname});
        }
    sortBy(all.rows, [](const GuildShaker& who) { return -who.lvl; });
    return all;
});
// How often one may, by the time that one has played.
int32_t shakesDue(Role& role) {
    const Value& spans = termsOf(1002);
    int32_t time = onlineSeconds(role), due = 0;
    for (const Value& span : spans.items())
        if (time >= span["time"][0].i()) due = span.i("count");
    return due;
}
const OnCommand shake(Events::s_getYao, [](Role& role) {
    auto& own = shakerOf(role);
    guildOf(role);
    if (own.shakes >= shakesDue(role)) throw Refused{nothingLeft};
    std::array<int32_t, 4> faces;
    for (int32_t& face : faces) own.best += face = static_cast<int32_t>(chance() * 9.99f);
    ++own.shakes;
    own.shookIn = role.record.familyId;
    return faces;
});
const OnDeed returned([](Role& role, Deed deed, int32_t, int32_t) {
    if (deed == Deed::Returned) shakerOf(role);
});

}  // namespace guild

}  // namespace demo
