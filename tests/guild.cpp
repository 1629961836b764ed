/*
 * Drives the guild window with made-up server answers and checks the look of its pages, first for
 * a player without a guild and then for a member. The fixture prepares the player, and the sample
 * functions build rows that differ from each other in a predictable way. A page is opened, given
 * its data where the test supplies some, and then checked and kept as a picture.
 */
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
    // The server tells the player that he is a member of a guild now.
    void join() {
        // The id 99 and the name in the record are those of the first row of sampleGuilds(), so
        // the player's own guild also appears in the guild list.
        answer(newMembership, int64_t{99});
        answer(askGuild, GuildRecord{.name = "青石城守卫",
                                     .huleader = "林小雨",
                                     .user_num = 12,
                                     .lvl = 2,
                                     .money = 153000,
                                     .state = 1,
                                     .gongxian = 260,
                                     .desc = "每晚八点一起打首领，欢迎新人！"});
    }
    // The values are passed to the window as the tab index, from 0 for Members to 4 for Guilds, so
    // their order matters.
    enum Tab { Members, Activities, Store, Buildings, Guilds };
    void openTab(Tab tab) {
        UIopenManager::Open({.type = "hanghui", .index = tab, .action = MenuParams::OPEN});
        frame(5);
    }
    // Reports texts without enough room and parts that overlap, and keeps a picture for a person to look at.
    void checkLook(const char* pictureName) {
        frame(10);
        // ADD_FAILURE() doesn't end the test, so all blemishes are reported and the picture is
        // still kept.
        for (const std::string& blemish : blemishes(screen)) ADD_FAILURE() << pictureName << ": " << blemish;
        keepPicture(pictureName);
    }
};

std::vector<GuildRow> sampleGuilds() {
    std::vector<GuildRow> guilds;
    for (const char* name : {"青石城守卫", "天下会", "逍遥阁", "铁血盟"}) {
        // The size before the row is added serves as its index: the ids run from 99 to 102 and
        // user_num is 3, 12, 21 and 30.
        int index = static_cast<int>(guilds.size());
        bool hasApplied = index == 1;
        guilds.push_back({.id = index + 99,
                          .name = name,
                          .huleader = "林小雨",
                          .severID = 1,
                          .user_num = index * 9 + 3,
                          .lvl = 1,
                          .shenqing = hasApplied});
    }
    return guilds;
}
// The values vary by row: state is 0, 1, 2 and then stays 3, while faction cycles through 1 to 3
// and line through 0 to 2.
std::vector<GuildMember> sampleMembers() {
    std::vector<GuildMember> members;
    for (int i = 0; i < 12; ++i)
        members.push_back({.id = i + 1,
                           .name = "勇士" + std::to_string(i),
                           .state = std::min(i, 3),
                           .faction = i % 3 + 1,
                           .lvl = 30 + i,
                           .gongxian = i * 1500,
                           .line = i % 3});
    return members;
}

// Opens the guild window first without a guild and then with one, and checks each of its tabs.
TEST_F(PackageGuild, PagesLook) {
    // The total must be kept equal to the number of sample rows by hand.
    const GuildPage guilds{.rows = sampleGuilds(), .total = 4};
    openTab(Members);
    answer(listJoinableGuilds, guilds);
    checkLook("guild_none");

    join();
    openTab(Members);
    answer(listGuildMembers, GuildMembers{.rows = sampleMembers(), .total = 12});
    checkLook("guild_info");
    openTab(Activities);
    checkLook("guild_activities");
    openTab(Store);
    checkLook("guild_store");
    answer(listGuildBuildings, std::vector<GuildBuilding>{{1, 1}, {3, 2}});
    openTab(Buildings);
    checkLook("guild_buildings");
    openTab(Guilds);
    answer(listGuilds, guilds);
    checkLook("guild_list");
}

}  // namespace
