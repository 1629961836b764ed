#include "base/bytes.h"
#include "base/files.h"
#include "config/AIRUtils.h"
#include "config/GlobalConfig.h"
#include "config/ServerConfig.h"
#include "gamedata/EqConst.h"
#include "gamedata/UserData.h"
#include "kit.h"
#include "log.h"
#include "login/AnUtil.h"
#include "login/messages.h"

namespace {

// The record with which the server describes the player when he enters the game.
struct PackageRecord : Kit {
    // Handles the record as if the server had sent it. Returns false if it can't be read.
    static bool read(const PlayerRecord& record) {
        Writer writer;
        writer.put(record);
        return AnUtil::parsePlayerData(writer.bytes);
    }
    ~PackageRecord() override {
        GlobalConfig::restTime();
        ServerConfig::cm = 0;
    }
};

// The client takes the player's data, equipment and class from the record, and also the server's time.
TEST_F(PackageRecord, BecomesThePlayer) {
    PlayerRecord record{.id = 200001, .nickname = "云中鹤", .lvl = 12, .faction = 2, .wings = 7, .serverTime = 3600};
    ServerConfig::cm = 1;
    ASSERT_TRUE(read(record));
    const UserData& user = session<UserData>();
    EXPECT_EQ(user.data.nickname, "云中鹤");
    EXPECT_EQ(user.data.equips.at(EqConst::WING), 7);
    EXPECT_EQ(user.funArr, std::vector{2}) << "with an empty list the player has only his present class";
    EXPECT_FALSE(user.wallow);
    EXPECT_EQ(GlobalConfig::cipherTime(), 3600);

    EXPECT_FALSE(AnUtil::parsePlayerData("half"));
    EXPECT_EQ(user.data.id, 200001) << "an incomplete record changes nothing";
}

// The record says the oldest version of the client that may play. With an older one a window asks for an update.
TEST_F(PackageRecord, OldClientsMayNotGoOn) {
    struct {
        const char *least, *own;  // the oldest allowed version, and the installed one
        bool isOutdated;
    } cases[] = {{"", "", false},
                 {"1.2.10", "", true},
                 {"1.2.10", "1.2.9", true},
                 {"1.2.10", "1.3.0", false},
                 {"1.2.10", "1.2.10", false},
                 {"1.2.10", "1.2", true},
                 {"1.2.10", "2.0", true}};
    for (const auto& [least, own, isOutdated] : cases) {
        writeFile(AIRUtils::appStoResolvePath("assets/patch/wv.txt"), own);
        int windowsBefore = UI3D::main().numChildren();
        ASSERT_TRUE(read({.leastVersion = least}));
        EXPECT_EQ(UI3D::main().numChildren() - windowsBefore, isOutdated)
            << "at least " << least << ", installed " << own;
    }
}

}  // namespace
