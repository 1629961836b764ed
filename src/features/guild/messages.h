#pragma once
#include "gamedata/ItemRecord.h"
#include "net/Message.h"

#include <array>
#include <cstdint>
#include <string>
#include <vector>

struct GuildRow {
    int64_t id = 0;
    std::string name, huleader;
    int32_t severID = 0, user_num = 0, lvl = 0, chou = 0;
    int32_t shenqing = 0;  // 1 when the player has asked to join
};
struct GuildPage {
    std::vector<GuildRow> rows;
    int32_t total = 0, more = 0;
};
inline constexpr Command<GuildPage()> listJoinableGuilds{100581};

struct GuildPageRequest {
    int32_t page = 1, kind = 0, start = 0, length = 0;

    void turn(int number, int rows) {
        page = number;
        length = rows;
    }
    bool operator==(const GuildPageRequest&) const = default;
};
inline constexpr Command<GuildPage(GuildPageRequest)> listGuilds{100559};

struct GuildRecord {  // the player's own one
    std::string name, huleader;
    int32_t user_num = 0, lvl = 0;
    int64_t money = 0;
    int32_t state = 0, gongxian = 0;
    std::string desc;
    int32_t hasAwad = 0, zidong = 1, cangkuLvl = 0, cangTime = 0;
};
inline constexpr Command<GuildRecord()> askGuild{100554};

struct GuildMember {
    int64_t id = 0;
    std::string name;
    int32_t state = 4, faction = 0, lvl = 0, gongxian = 0, zhanli = 0, scid = 0;
    int32_t line = 0;  // 0 while he is away
    int32_t vips = 0, sex = 0, offLineTime = 0;
};
struct GuildMembers {
    std::vector<GuildMember> rows;
    int32_t total = 0, more = 0;
};
inline constexpr Command<GuildMembers(GuildPageRequest)> listGuildMembers{100566};

struct GuildApplicant {
    int32_t id = 0;
    std::string name;
    int32_t faction = 0, lvl = 0, time = 0;
};
struct GuildLine {  // of a journal
    std::string desc;
    int32_t time = 0;
};
inline constexpr Command<std::vector<GuildLine>(int32_t)> listPacketJournal{100592};

struct GuildBuilding {
    int32_t id = 0, lvl = 0;
};
inline constexpr Command<std::vector<GuildBuilding>()> listGuildBuildings{101122};

struct GuildBuildings {
    std::vector<GuildBuilding> datatu;
};
struct GuildPacket {
    int32_t type = 0, value = 0;
    std::string name;
    int32_t id = 0, time = 0;
    int32_t isAward = 0;  // 1 when the player has taken his share
};
struct GuildShaker {
    int32_t lvl = 0;
    std::string name;
};
struct GuildShakes {
    int32_t cishu = 0, zong = 0;  // shakes so far, and what they brought
    std::vector<GuildShaker> rows;
};
struct GuildFunds {
    int64_t id = 0;
    int32_t change = 0;
    int64_t money = 0;
};
inline constexpr Push<void(GuildFunds)> guildFundsChanged{800229};

struct StoredItem : ItemRecord {  // the store of the guild tells no more of mounts' gear than of other things
    template <class Stream> void body(Stream& s) {
        s(seq, cid);
        kind() == ItemConst::EQUIP ? equipment(s) : plain(s);
    }
};
inline constexpr Push<void(StoredItem)> itemStored{800226};

struct ExpPacketState {  // of the red packets of experience
    int32_t state = 0, first = 0, second = 0, third = 0;
};
inline constexpr Command<ExpPacketState(int32_t)> askExpPackets{100578};

struct GuildSince {  // an ally or an enemy
    int64_t id = 0;
    int32_t time = 0;  // second in which it began
};
inline constexpr Command<std::vector<GuildSince>()> listAllies{100526};
inline constexpr Command<std::vector<GuildSince>()> listEnemies{100536};

struct GuildAsking {
    int64_t id = 0;
    int32_t time = 0;
    std::string hname, name;  // the other guild, and who speaks for it
};
struct GuildAskings {  // who wants to be allied with whom
    std::vector<GuildAsking> came, sent;
};
inline constexpr Command<GuildAskings()> listAllianceRequests{100523};

inline constexpr Command<void(int32_t isClosed, int32_t level)> setGuildEntry{100430};
inline constexpr Command<void(int64_t id, int32_t accepts)> answerAlliance{100525};
inline constexpr Command<int32_t(int32_t activity)> summonGuild{100546};
inline constexpr Command<int32_t(std::string name, int32_t from)> foundGuild{100551};
inline constexpr Command<void(std::string)> dissolveGuild{100557};
inline constexpr Command<void(int32_t cid, int32_t count)> buyInGuildShop{100580};  // the local server has no answer
inline constexpr Command<void(std::vector<std::array<int32_t, 2>>)> destroyStoredItems{100589};
inline constexpr Command<void()> openGuildStore{100591};
inline constexpr Command<void(std::string part)> searchGuild{100600};
// The client has no use for these two.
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
