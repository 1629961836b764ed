#include "script/session.h"

#include "log.h"

#include <gtest/gtest.h>

namespace {

// The names of the objects that were deleted, in this order.
std::string ended;

// The shop needs the store in its constructor. The shop and the purse need each other, so they ask for each other only
// in start(), when both exist.
struct Store : Owner {
    ~Store() override { ended += "store "; }
    int items = 0;
};
struct Shop : Owner {
    Shop() { session<Store>().items = 5; }
    ~Shop() override { ended += "shop "; }
    void start() override;
};
struct Purse : Owner {
    ~Purse() override { ended += "purse "; }
    void start() override { session<Shop>(); }
};
void Shop::start() { session<Purse>(); }

// Needs itself before it exists, which is an error.
struct Impatient : Owner {
    Impatient() { session<Impatient>(); }
};

// A session creates one object per class, when it is first needed, and deletes the objects in the opposite order.
// Without a session there are none.
TEST(Session, KeepsOneObjectOfAClassAndEndsThemInTheOppositeOrder) {
    enterClass(classOf<Shop>);
    enterClass(classOf<Purse>);
    EXPECT_THROW(session<Store>(), std::logic_error);
    buryDead();
    int living = Owner::living;
    for (int time = 0; time < 2; ++time) {
        ended.clear();
        Session game;
        EXPECT_FALSE(game.find<Store>());
        EXPECT_FALSE(game.hasInstanceScript("Purse"));
        Shop& first = session<Shop>();
        EXPECT_EQ(&session<Shop>(), &first);
        EXPECT_EQ(game.getInstanceScript("Shop"), &first);
        EXPECT_EQ(game.find<Store>()->items, 5);
        EXPECT_TRUE(game.hasInstanceScript("Purse")) << "start() of the shop has created the purse";
        EXPECT_THROW(session<Impatient>(), std::logic_error);
        EXPECT_FALSE(game.find<Impatient>());
    }
    EXPECT_EQ(ended, "purse shop store ");
    EXPECT_EQ(Owner::living, living);
}

// Two controllers with the same class name in different namespaces.
namespace mail {
struct Prompt : Owner {};
const Controller<Prompt> entered;
}  // namespace mail
namespace arena {
struct Prompt : Owner {};
const Controller<Prompt> entered;
}  // namespace arena

TEST(Session, ControllersLiveThatAreCalledAlike) {
    Session game;
    for (const Class& controller : controllers())
        if (controller.name == "Prompt") game.living(controller);
    EXPECT_TRUE(game.find<mail::Prompt>());
    EXPECT_TRUE(game.find<arena::Prompt>());
    EXPECT_FALSE(findClass("Prompt")) << "the name is ambiguous for scripts";
}

// Scripts create objects by the name of their class, and windows are opened by their key.
TEST(Registry, MakesNewObjectsByNameAndPanelsByKey) {
    enterClass(classOf<Shop>);
    enterClass(classOf<Purse>);
    enterPanel({"a shop", classOf<Shop>});
    Session game;
    EXPECT_NE(runScript("Purse"), runScript("Purse"));
    EXPECT_FALSE(runScript("purse")) << "upper and lower case matter";
    expectLog("no class is called,purse");
    EXPECT_FALSE(game.getInstanceScript("purse"));
    ASSERT_TRUE(findPanel("a shop"));
    EXPECT_EQ(findPanel("a shop")->view.name, "Shop");
    EXPECT_FALSE(findPanel("Shop"));
    EXPECT_THROW(enterPanel({"a shop", classOf<Purse>}), std::logic_error);
    EXPECT_THROW(enterClass({"Purse", classOf<Shop>.make}), std::logic_error);
}

}  // namespace
