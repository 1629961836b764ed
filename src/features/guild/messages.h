#pragma once
#include "gamedata/ItemRecord.h"

#include <cstdint>
#include <string>
#include <vector>

struct GuildRow {  // of the lists 500559 and 500581
    int64_t id = 0;
    std::string name, huleader;
    int32_t severID = 0, user_num = 0, lvl = 0, chou = 0;
    int32_t shenqing = 0;  // 1 when the player has asked to join
};
struct GuildPage {
    std::vector<GuildRow> rows;
    int32_t total = 0, more = 0;
};
struct GuildPageRequest {  // 100559, 100566
    int32_t page = 1, kind = 0, start = 0, length = 0;

    void turn(int number, int rows) {
        page = number;
        length = rows;
    }
    bool operator==(const GuildPageRequest&) const = default;
};

struct GuildRecord {  // 500554: the player's own one
    std::string name, huleader;
    int32_t user_num = 0, lvl = 0;
    int64_t money = 0;
    int32_t state = 0, gongxian = 0;
    std::string desc;
    int32_t hasAwad = 0, zidong = 1, cangkuLvl = 0, cangTime = 0;
};

struct GuildMember {  // 500566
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
struct GuildApplicant {  // 500564
    int32_t id = 0;
    std::string name;
    int32_t faction = 0, lvl = 0, time = 0;
};
struct GuildLine {  // of the journals 500592 and 500594
    std::string desc;
    int32_t time = 0;
};
struct GuildBuilding {  // 501122
    int32_t id = 0, lvl = 0;
};
struct GuildBuildings {
    std::vector<GuildBuilding> datatu;
};
struct GuildPacket {  // 500634
    int32_t type = 0, value = 0;
    std::string name;
    int32_t id = 0, time = 0;
    int32_t isAward = 0;  // 1 when the player has taken his share
};
struct GuildShaker {
    int32_t lvl = 0;
    std::string name;
};
struct GuildShakes {              // 500751
    int32_t cishu = 0, zong = 0;  // shakes so far, and what they brought
    std::vector<GuildShaker> rows;
};
struct GuildFunds {  // 800229
    int64_t id = 0;
    int32_t change = 0;
    int64_t money = 0;
};

struct StoredItem : ItemRecord {  // 800226: the store of the guild tells no more of mounts' gear than of other things
    template <class Stream> void body(Stream& s) {
        s(seq, cid);
        kind() == ItemConst::EQUIP ? equipment(s) : plain(s);
    }
};

struct ExpPacketState {  // 500578, of the red packets of experience
    int32_t state = 0, first = 0, second = 0, third = 0;
};

struct GuildSince {  // 500526 lists allies, 500536 enemies
    int64_t id = 0;
    int32_t time = 0;  // second in which it began
};
struct GuildAsking {
    int64_t id = 0;
    int32_t time = 0;
    std::string hname, name;  // the other guild, and who speaks for it
};
struct GuildAskings {  // 500523: who wants to be allied with whom
    std::vector<GuildAsking> came, sent;
};
