#include "base/files.h"
#include "data/World.h"
#include "folders.h"
#include "Step.h"

#include <gtest/gtest.h>

#include <atomic>
#include <stdexcept>

namespace {

struct DemoData : testing::Test {
    const std::string project = newFolder("project");
    ~DemoData() override { removeTree(project); }

    void write(const std::string& file, const std::string& text) const { writeFile(project + "/" + file, text); }
    std::string mistakes() const {
        try {
            World world(project);
            return "";
        } catch (const std::runtime_error& error) { return error.what(); }
    }
};

TEST_F(DemoData, RowsOfAllFilesAreMerged) {
    write("demo/data/a.json5", R"({  // comments are allowed
        fields: {item: {name: "text", "limit.cool": "number?", drops: "item[]?"}, level: "int"},
        item: {1: {name: "a\"b", limit: {cool: 0.5}, drops: [2,],}},
    })");
    write("demo/data/b.json5", R"({item: {2: {name: "two"}}, level: {7: -3}})");
    write("demo/data/b.txt", "heading\n10013 = day = 1\n");
    write("demo/data/words.txt", "x=1");
    write("src/a.cpp", "table(\"item\")[1]; language(10013); language(id); language(\"x\")");
    World world(project);
    EXPECT_EQ(toJson(world.tables),
              R"({"item":{"1":{"name":"a\"b","limit":{"cool":0.5},"drops":[2]},"2":{"name":"two"}},"level":{"7":-3}})");
    EXPECT_EQ(world.texts, (std::map<std::string, std::string>{{"10013", "day = 1"}}));
}

TEST_F(DemoData, MistakesAreShownWhereTheyStand) {
    write("demo/data/a.json5", R"({
        fields: {item: {name: "text", lvl: "int?", drop: "item?", "limit.cool": "int", "npc.*.x": "int"}},
        item: {
            1: {name: 5, limit: {cool: 1}},
            2: {lvl: 1.5, drop: 9, limit: {}},
            3: {name: "", nmae: "", limit: {cool: 1}, npc: {7: {}}},
        },
        monster: {},
    })");
    write("demo/data/b.json5", "{item: {\n1: {name: \"\", limit: {cool: 1}}}}");
    write("demo/data/c.json5", "{item: {\n4: {name: \"\"\n\n]}}");
    write("demo/data/a.txt", "1=a\n1=b\n");
    write("src/a.cpp", "\ntable(\"itme\"); alertLanguage(2); AlertCode(-3, 1)");
    EXPECT_EQ(mistakes(), R"(
demo/data/a.txt:2: text 1 is there twice
demo/data/c.json5:4: expected "," or "}"
demo/data/b.json5:2: item.1 is there twice
demo/data/a.json5:4: item.1.name should be: text
demo/data/a.json5:5: item.2.lvl should be: int
demo/data/a.json5:5: item.2.drop should be: item
demo/data/a.json5:5: item.2.limit lacks "cool"
demo/data/a.json5:5: item.2 lacks "name"
demo/data/a.json5:6: item.3 has "nmae", which the code doesn't read
demo/data/a.json5:6: item.3.npc.7 lacks "x"
demo/data/a.json5:8: "fields" doesn't say what the code reads of table "monster"
src/a.cpp:2: no file in demo/data has a table "itme"
src/a.cpp:2: no file in demo/data has a text 2
src/a.cpp:2: no file in demo/data has a text -3)");
}

// With more of it on both levels than there are processors, nobody waits for one that is never given back.
TEST(DemoPack, WorkIsDividedWithinWork) {
    constexpr size_t parts = 100;
    std::atomic<size_t> done = 0;
    together(parts, [&](size_t) { together(parts, [&](size_t) { ++done; }); });
    EXPECT_EQ(done, parts * parts);
}

}  // namespace
