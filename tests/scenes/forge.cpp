#include "Bag.h"
#include "gamedata/GameStatic.h"
#include "gamedata/ItemDataManager.h"
#include "gamedata/UserData.h"
#include "Play.h"
#include "screens/panels/UIopenManager.h"

namespace {

struct Forging : Play {
    demo::Bag* bag = nullptr;

    void enter(int32_t level = 60) {
        bag = &enterGrown(level).get<demo::Bag>();
        bag->add(4, 1000000);
    }
    void open(const std::string& panel, int tab = 0) {
        UIopenManager::Open({.type = panel, .index = tab, .action = MenuParams::OPEN});
        seconds(1);
    }
};

TEST_F(Forging, RingsWakeAndAreRefined) {
    constexpr int32_t shard = 210207001, grindstone = 210207002;
    enter();
    bag->add(shard, 40), bag->add(grindstone, 40);
    open("tejie");
    EXPECT_FALSE(isShown("tejie_xin/btn_tjsj3")) << "no ring is awake";
    int32_t before = myself().zhandou;
    for (int32_t level = 1; level <= 9; ++level) {
        tap("tejie_xin/tejie_xin_tejie/but_jh");
        until(
            "the rings have risen", [=] { return session<GameStatic>().tejieLvl == level; }, 3);
    }
    EXPECT_GT(myself().zhandou, before);
    seconds(1);
    picture("rings");
    tap("tejie_xin/tejie_jieduan/btn_zuo");
    seconds(.5);
    picture("rings_done");
    EXPECT_TRUE(isShown("tejie_xin/tejie_xin_tejie/lab_yjh"));

    tap("tejie_xin/btn_tjsj3");
    seconds(.5);
    const std::string page = "tejie_xin/tejie_xin_damosuipian/";
    const std::string level = text(page + "lab_5");
    for (int i = 0; i < 20 && text(page + "lab_5") == level; ++i) tap(page + "btn_tjsj"), seconds(.3);
    EXPECT_NE(text(page + "lab_5"), level) << "luck helps in the end";
    picture("rings_refine");
    open("jineng", 2);
    picture("rings_skills");
}

}  // namespace
