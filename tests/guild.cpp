#include "arrangement.h"
#include "features/guild/HanghuiNewControl.h"
#include "features/guild/messages.h"
#include "gamedata/UserData.h"
#include "kit.h"
#include "screens/panels/UIopenManager.h"

namespace {

struct PackageGuild : Kit {
    PackageGuild() {
        PlayerData& player = myself();
        player.nickname = "云中剑";
        player.id = 7;
        player.faction = 1;
        player.lvl = 40;
        session<HanghuiNewControl>();
    }
    void join() {
        answer(newMembership, int64_t{99});
        answer(askGuild, GuildRecord{"青石城守卫", "林小雨", 12, 2, 153000, 1, 260, "每晚八点一起打首领，欢迎新人！"});
    }
    void open(int tab) {
        UIopenManager::Open({.type = "hanghui", .index = tab, .action = MenuParams::OPEN});
        frame(5);
    }
    void look(const char* name) {
        frame(10);
        for (const std::string& blemish : blemishes(screen)) ADD_FAILURE() << name << ": " << blemish;
        keepPicture(name);
    }
};

TEST_F(PackageGuild, PagesLook) {
    open(0);
    std::vector<GuildRow> guilds;
    for (const char* name : {"青石城守卫", "天下会", "逍遥阁", "铁血盟"})
        guilds.push_back(
            {int64_t(guilds.size()) + 99, name, "林小雨", 1, int32_t(guilds.size()) * 9 + 3, 1, 0, guilds.size() == 1});
    answer(listJoinableGuilds, GuildPage{guilds, 4, 0});
    look("guild_none");

    join();
    open(0);
    std::vector<GuildMember> members;
    for (int i = 0; i < 12; ++i)
        members.push_back(
            {i + 1, "勇士" + std::to_string(i), std::min(i, 3), i % 3 + 1, 30 + i, i * 1500, 0, 0, i % 3});
    answer(listGuildMembers, GuildMembers{members, 12, 0});
    look("guild_info");
    open(1);
    look("guild_activities");
    open(2);
    look("guild_store");
    answer(listGuildBuildings, std::vector<GuildBuilding>{{1, 1}, {3, 2}});
    open(3);
    look("guild_buildings");
    open(4);
    answer(listGuilds, GuildPage{guilds, 4, 0});
    look("guild_list");
}

}  // namespace
