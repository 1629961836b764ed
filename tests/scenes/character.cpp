#include "gamedata/UserData.h"
#include "Play.h"
#include "screens/panels/UIopenManager.h"

namespace {

struct Character : Play {
    void open(const char* key) {
        UIopenManager::Open({key});
        seconds(1);
        picture(key);
    }
};

TEST_F(Character, LearnsASecondClassAndGoesBackToTheFirst) {
    enterGame();
    int32_t first = myself().faction, second = first == 3 ? 2 : 3;
    myself().lvl = 20;
    open("juese");
    EXPECT_EQ(text("juese_juese_xx/name_1"), myself().nickname);
    tap("juese_juese/btn_fuzhi");
    waitFor("xinxitishi");
    tap("xinxitishi/but_2");

    open("zhuanzhi");
    tap("npc_zhuanzhi/but_ck");
    picture("zhuanzhi_asked");
    tap("xinxitishi/but_1");
    until(
        "he has learnt it", [&] { return myself().faction == second; }, 5);
    EXPECT_EQ(session<UserData>().funArr, (std::vector<int32_t>{first, second}));
    open("juese");
}

TEST_F(Character, TakesANewName) {
    enterGame();
    open("gaiming");
    std::string offered = text("gaiming/juesename");
    EXPECT_GE(offered.size(), 6u);
    tap("gaiming/but_2");
    until(
        "the server knows it", [&] { return server->accounts["test1"].gate->role->record.nickname == offered; }, 3);
}

}  // namespace
