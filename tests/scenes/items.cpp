#include "gamedata/ItemDataManager.h"
#include "gamedata/UserData.h"
#include "Play.h"
#include "screens/panels/UIopenManager.h"

namespace {

struct ItemsPlayed : Play {
    void logIn() {
        start(Value::object({{"userid", "test1"}}));
        waitFor("chuangjue");
        seconds(.5);
        tap("chuangjue/btn_jr");
        waitForEnd("chuangjue");
        until("his things are there", [] { return session<ItemDataManager>().userItemNum() > 0; });
    }
};

TEST_F(ItemsPlayed, ANewPlayerCarriesWhatOneNeeds) {
    logIn();
    auto& items = session<ItemDataManager>();
    EXPECT_EQ(items.getItemCntByItemCid(210200001), 20);
    UIopenManager::Open({"beibao"});
    seconds(1);
    picture("bag");
}

}  // namespace
