#include "clone.h"
#include "folders.h"
#include "started.h"

namespace {

// ./bench measures what happens on its way, and would stand still where a player goes on.
TEST(PackageMeasured, TheClientFindsItsWayIntoTheScene) {
    Started programs{newFolder("measured")};
    demo::Server server(Value::object(
        {{"files", inBuild("package")}, {"accounts", programs.folder + "/accounts"}, {"time", 1800000000}}));
    auto client = programs.client(inBuild("benchmarks/bench-client"), inBuild("package"), server);
    client.push_back("account=bench");
    EXPECT_TRUE(programs.run(client, &server)) << programs.output();
    removeTree(programs.folder);
}

}  // namespace
