#pragma once
#include "gamedata/ItemRecord.h"
#include "net/Message.h"

#include <array>
#include <cstdint>
#include <string>
#include <vector>

// A guild in a list of guilds.
struct GuildRow {
    int64_t id = 0;
    std::string name, huleader;  // the names of the guild and of its leader
    int32_t severID = 0, user_num = 0, lvl = 0, chou = 0;
    int32_t shenqing = 0;  // 1 if the player has asked to join
};
struct GuildPage {
    std::vector<GuildRow> rows;
    int32_t total = 0, more = 0;  // `total`: the number of guilds on all pages
};
inline constexpr Command<GuildPage()> listJoinableGuilds{100581};

// Asks for one page of a long list.
struct GuildPageRequest {
    int32_t page = 1;  // from 1
    int32_t kind = 0, start = 0;
    int32_t length = 0;  // rows on a page

    void turn(int number, int rows) {  // called by PagedList
        page = number;
        length = rows;
    }
    bool operator==(const GuildPageRequest&) const = default;
};
inline constexpr Command<GuildPage(GuildPageRequest)> listGuilds{100559};

struct GuildRecord {             // the player's own guild
    std::string name, huleader;  // the names of the guild and of its leader
    int32_t user_num = 0, lvl = 0;
    int64_t money = 0;
    int32_t state = 0;     // the player's post: a HanghuiNewControl::Post
    int32_t gongxian = 0;  // the player's contribution points
    std::string desc;      // the notice to the members
    int32_t hasAwad = 0;
    int32_t zidong = 1;     // 0 if applicants become members without an answer
    int32_t cangkuLvl = 0;  // ordinary members may take equipment from this level on out of the store
    int32_t cangTime = 0;
};
inline constexpr Command<GuildRecord()> askGuild{100554};

struct GuildMember {
    int64_t id = 0;
    std::string name;
    int32_t state = 4;  // the member's post: a HanghuiNewControl::Post
    int32_t faction = 0, lvl = 0, gongxian = 0, zhanli = 0, scid = 0;
    int32_t line = 0;  // 0 while the member is offline
    int32_t vips = 0, sex = 0, offLineTime = 0;
};
struct GuildMembers {
    std::vector<GuildMember> rows;
    int32_t total = 0, more = 0;
};
inline constexpr Command<GuildMembers(GuildPageRequest)> listGuildMembers{100566};

// A player who wants to join the guild.
struct GuildApplicant {
    int32_t id = 0;
    std::string name;
    int32_t faction = 0, lvl = 0, time = 0;
};
struct GuildLine {  // an entry in a journal of the guild
    std::string desc;
    int32_t time = 0;
};
inline constexpr Command<std::vector<GuildLine>(int32_t)> listPacketJournal{100592};

// A building and the level to which the player has raised it for himself.
struct GuildBuilding {
    int32_t id = 0, lvl = 0;
};
inline constexpr Command<std::vector<GuildBuilding>()> listGuildBuildings{101122};

struct GuildBuildings {
    std::vector<GuildBuilding> datatu;
};
// A red packet: ingots that a member has given, and that other members share.
struct GuildPacket {
    int32_t type = 0, value = 0;  // `value`: how many ingots were given
    std::string name;             // the member who has given it
    int32_t id = 0, time = 0;
    int32_t isAward = 0;  // 1 if the player has taken his share
};
// A member in the ranking of the dice game.
struct GuildShaker {
    int32_t lvl = 0;  // his points
    std::string name;
};
struct GuildShakes {
    int32_t cishu = 0, zong = 0;  // how often the player has rolled the dice today, and the points that he has
    std::vector<GuildShaker> rows;
};
// The money of the guild after a change.
struct GuildFunds {
    int64_t id = 0;  // the member who has caused the change
    int32_t change = 0;
    int64_t money = 0;
};
inline constexpr Push<void(GuildFunds)> guildFundsChanged{800229};

// An item in the store of the guild. Only the equipment of players is sent with its improvements. All other items,
// also the equipment of mounts, are sent as plain ones.
struct StoredItem : ItemRecord {
    template <class Stream> void body(Stream& s) {
        s(seq, cid);
        kind() == ItemConst::EQUIP ? equipment(s) : plain(s);
    }
};
inline constexpr Push<void(StoredItem)> itemStored{800226};

struct ExpPacketState {  // the state of the red packets that contain experience
    int32_t state = 0, first = 0, second = 0, third = 0;
};
inline constexpr Command<ExpPacketState(int32_t)> askExpPackets{100578};

struct GuildSince {  // a guild that is an ally or an enemy
    int64_t id = 0;
    int32_t time = 0;  // the second in which the alliance or the war has begun
};
inline constexpr Command<std::vector<GuildSince>()> listAllies{100526};
inline constexpr Command<std::vector<GuildSince>()> listEnemies{100536};

struct GuildAsking {  // a request for an alliance
    int64_t id = 0;
    int32_t time = 0;
    std::string hname, name;  // the name of the other guild, and of the player who speaks for it
};
// The requests for an alliance that other guilds have sent to the player's guild, and those that his guild has sent.
struct GuildAskings {
    std::vector<GuildAsking> came, sent;
};
inline constexpr Command<GuildAskings()> listAllianceRequests{100523};

inline constexpr Command<void(int32_t isClosed, int32_t level)> setGuildEntry{100430};
inline constexpr Command<void(int64_t id, int32_t accepts)> answerAlliance{100525};
inline constexpr Command<int32_t(int32_t activity)> summonGuild{100546};
// `from` is 1 when the player founds the guild in the recommendation of guilds, and 0 in the window of the guild.
inline constexpr Command<int32_t(std::string name, int32_t from)> foundGuild{100551};
inline constexpr Command<void(std::string)> dissolveGuild{100557};
inline constexpr Command<void(int32_t cid, int32_t count)> buyInGuildShop{100580};  // the local server has no answer
// Each pair is a slot and a number of items, or a level of equipment and 1. A pair of zeros means all items.
inline constexpr Command<void(std::vector<std::array<int32_t, 2>>)> destroyStoredItems{100589};
inline constexpr Command<void()> openGuildStore{100591};
inline constexpr Command<void(std::string part)> searchGuild{100600};
// The server sends these two messages, but the client doesn't need them.
inline constexpr Push<void()> unusedGuildNews{800221}, otherUnusedGuildNews{800252};
inline constexpr Push<void(int64_t guild)> newMembership{800223};
inline constexpr Push<void(int32_t level)> guildLevelChanged{800224};
inline constexpr Push<void(int32_t change, int32_t now)> contributionChanged{800225};
inline constexpr Push<void(int32_t seq)> storedItemGone{800227};
inline constexpr Push<void(std::string guild)> refusedByGuild{800230};
inline constexpr Push<void(int32_t post)> guildPostChanged{800236};
inline constexpr Push<void()> warRefused{800238};
inline constexpr Push<void()> allianceRequested{800239};
inline constexpr Push<void(int32_t state, int64_t guild)> warChanged{800242};
inline constexpr Push<void()> applicantCame{800245};
inline constexpr Push<void(int32_t state, int64_t guild)> allianceChanged{800250};
