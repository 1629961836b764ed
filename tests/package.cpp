#include "base/files.h"
#include "base/text.h"
#include "clone.h"
#include "engine/io/AlphaJpg.h"
#include "engine/io/ATF.h"
#include "engine/io/OnCompFuns.h"
#include "engine/io/ReadObj.h"
#include "engine/io/UiPack.h"
#include "gamedata/Definitions.h"
#include "gamedata/ErrorUtil.h"
#include "gamedata/FilterText.h"
#include "gamedata/ItemConst.h"
#include "gamedata/MoreUtil.h"
#include "world/map/Grid.h"

#include <gtest/gtest.h>
#include <pugixml.hpp>

#include <regex>
#include <set>

// Reads the package of the demo world as the client does, and checks that nothing is missing in it.
namespace {

// Loads a picture of the package. The test fails if it can't be decoded.
Pixels picture(const std::string& path) {
    std::string problem;
    auto pixels = decodePicture(readFile(inBuild("package/assets/") + path).value_or(""), problem);
    EXPECT_TRUE(pixels) << path << ": " << problem;
    return pixels.value_or(Pixels());
}

TEST(Package, LoadingScreen) {
    EXPECT_GE(picture("loadbg3.jpg").width, 1280);
    for (const char* bar : {"loading/jd.wdp", "loading/lan.wdp"}) EXPECT_EQ(picture(bar).width, 1280) << bar;
    EXPECT_EQ(picture("loading/gonggao/bg.wdp").width, 672);
    for (const char* button : {"loading/gonggao/qd.wdp", "loading/gonggao/qx.wdp"})
        EXPECT_EQ(picture(button).width, 147) << button;
}

TEST(Package, SaysWhoMadeItsArt) {
    std::string credits = readFile(inBuild("package/CREDITS.txt")).value_or("");
    for (const char* part : {"Clint Bellanger", "ShareAlike 3.0", "Justin Jacobs"})
        EXPECT_NE(credits.find(part), credits.npos) << part;
    EXPECT_TRUE(fileExists(inBuild("package/assets/font/LICENCE")));
}

TEST(Package, Interface) {
    auto pack = readUiPack(readFile(inBuild("package/assets/ui_android.dat")).value_or(""));
    ASSERT_TRUE(pack);
    for (const char* key : {"1", "comp/chuangkou.png", "comp/btn/btn_tongyong.png", "comp/gezi60/tx_item_3.png"})
        EXPECT_TRUE(pack->images.contains(key)) << key;
    std::map<std::string, Pixels> atlases;
    for (const auto& [name, atlas] : pack->atlases) atlases[name] = readATF(atlas.texture.view()).value_or(Pixels());
    for (const auto& [key, image] : pack->images) {
        const Pixels& atlas = atlases.at(image.u);
        EXPECT_TRUE(image.x >= 0 && image.x + image.w <= atlas.width && image.y >= 0 &&
                    image.y + image.h <= atlas.height)
            << key;
    }

    auto alone = readUnpackList(readFile(inBuild("package/assets/unpack/unpack.json")).value_or(""));
    ASSERT_TRUE(alone);
    for (const auto& [key, image] : *alone) {
        std::string path = inBuild("package/assets/unpack/android/") + key.substr(0, key.find(".png")) + ".atf";
        auto texture = readATF(OnCompFuns::doAtf(readFile(path).value_or("")));
        ASSERT_TRUE(texture) << path;
        EXPECT_EQ(texture->width, image.textureWidth) << key;
    }
    auto layouts = readLayoutPack(readFile(inBuild("package/assets/ui_xml.dat")).value_or(""));
    ASSERT_TRUE(layouts);
    // A clip shows one of the equal parts of its picture, so the size of the picture must be a multiple of the parts'
    // number.
    for (const auto& [path, layout] : *layouts) {
        pugi::xml_document document;
        ASSERT_TRUE(document.load_string(layout.c_str())) << path;
        for (const pugi::xpath_node& found : document.select_nodes("//Clip[starts-with(@skin, 'png.')]")) {
            std::string key = replaceAll(found.node().attribute("skin").value() + 4, ".", "/") + ".png";
            auto image = pack->images.find(key);
            if (image == pack->images.end()) continue;
            EXPECT_EQ(image->second.w % found.node().attribute("clipX").as_int(1), 0) << path << " " << key;
            EXPECT_EQ(image->second.h % found.node().attribute("clipY").as_int(1), 0) << path << " " << key;
        }
    }
}

TEST(Package, Data) {
    ASSERT_TRUE(ErrorUtil::init(readFile(inBuild("package/assets/config/error.dat")).value_or("")));
    ASSERT_TRUE(FilterText::init(readFile(inBuild("package/assets/config/chat.conf")).value_or("")));
    ASSERT_TRUE(Definitions::onResCompleteHandlerOBJ(readFile(inBuild("package/assets/config/res.dat")).value_or("")));
    EXPECT_EQ(language(10013), "天");
    EXPECT_TRUE(FilterText::validate("卖外挂"));
    EXPECT_EQ(table("scene")[10100].s("name"), "青溪村");
    for (const char* name : {"item", "skill"})
        for (const Value::Field& row : table(name).fields())
            EXPECT_TRUE(MoreUtil::getVobycid(row.key.i()) || ItemConst::isType(row.key.i(), ItemConst::AnimalSkill))
                << row.name();
}

// The animations of a figure have a number of frames for each direction. The third list of a clip has six numbers per
// frame: the first four are the left and upper edge, the width and the height of its picture in the texture.
TEST(Package, FiguresHaveTheirFramesInTheTexture) {
    struct {
        const char* clip;
        size_t directions, frames;
    } cases[] = {{"player/android/u1/run_m", 5, 16},           {"player/android/plate_2/idle", 5, 12},
                 {"player/android/longsword_2/idle", 5, 12},   {"icon/npc/android/goblin/run", 5, 4},
                 {"icon/npc/android/peasant_man1/idle", 1, 6}, {"icon/neiguan/android/xz_3_2/idle", 1, 34}};
    for (const auto& c : cases) {
        Value clip = readOBJ(readFile(inBuild("package/assets/") + std::string(c.clip) + ".dat").value_or(""));
        Pixels texture = picture(std::string(c.clip) + ".wdp");
        EXPECT_EQ(clip[0][3].i(), texture.width) << c.clip;
        ASSERT_EQ(clip[1].size(), c.directions * c.frames) << c.clip;
        EXPECT_EQ(clip[2].size(), clip[1].size() * 6);
        for (size_t i = 0; i < clip[1].size(); ++i) {
            auto number = [&](size_t part) { return clip[2][static_cast<int64_t>(i * 6 + part)].i(); };
            EXPECT_EQ(clip[1][static_cast<int64_t>(i)].s()[0], static_cast<char>('0' + i / c.frames));
            EXPECT_TRUE(number(0) + number(2) <= texture.width && number(1) + number(3) <= texture.height) << c.clip;
        }
    }
}

// Windows show monsters, mounts and outfits in a circle. Their pictures must not reach far beyond it.
TEST(Package, FiguresFitIntoTheirCircles) {
    ASSERT_TRUE(Definitions::onResCompleteHandlerOBJ(readFile(inBuild("package/assets/config/res.dat")).value_or("")));
    std::set<std::string> models;
    for (const auto& [id, robot] : table("robot").fields()) models.insert(robot.s("jid"));
    for (const auto& [id, item] : table("item").fields())
        if (std::regex_search(item.s("jid"), std::regex("^(mount|wings|fashion|hero)_"))) models.insert(id.s());
    for (const std::string& model : models) {
        Value clip =
            readOBJ(readFile(inBuild("package/assets/icon/neiguan/android/") + model + "/idle.dat").value_or(""));
        if (!clip.size()) continue;  // windows show only models that have these frames
        double scale = clip[3].d() * 1.3, left = 0, right = 0, top = 0, bottom = 0;
        for (int64_t i = 0; i < static_cast<int64_t>(clip[1].size()); ++i) {
            auto number = [&](int64_t part) { return clip[2][i * 6 + part].d(); };
            double x = number(4) - clip[0][1].d() / 2, y = number(5) - clip[0][2].d() / 2;
            left = std::min(left, x * scale);
            right = std::max(right, (x + number(2)) * scale);
            top = std::min(top, y * scale);
            bottom = std::max(bottom, (y + number(3)) * scale);
        }
        EXPECT_TRUE(top > -255 && bottom < 60 && left > -160 && right < 160)
            << model << ": from " << left << ' ' << top << " to " << right << ' ' << bottom;
    }
}

// All cells that can be reached on foot from the cell `from`.
std::set<std::pair<int, int>> reachable(const Grid& grid, Cell from) {
    std::set<std::pair<int, int>> reached{{from.x, from.y}};
    std::vector<Cell> open{from};
    while (!open.empty()) {
        Cell at = open.back();
        open.pop_back();
        for (Cell next : {Cell{at.x + 1, at.y}, {at.x - 1, at.y}, {at.x, at.y + 1}, {at.x, at.y - 1}})
            if (grid.isOpen(next) && reached.emplace(next.x, next.y).second) open.push_back(next);
    }
    return reached;
}

TEST(Package, ScenesHaveTheirGroundAndAllThatHappensThereCanBeReached) {
    ASSERT_TRUE(Definitions::onResCompleteHandlerOBJ(readFile(inBuild("package/assets/config/res.dat")).value_or("")));
    for (const auto& [id, scene] : table("scene").fields()) {
        std::string name = "s" + (scene["loopTo"].truthy() ? scene.s("loopTo") : id.s());
        auto grid = Grid::read(table("mmp")[name + ".mmp"].view());
        ASSERT_TRUE(grid) << name;
        auto texture = [&](const std::string& file) {
            return readATF(
                OnCompFuns::doAtf(readFile(inBuild("package/assets/map_android_hd/") + file + ".atf").value_or("")));
        };
        int columns = (grid->width * 10 / 8 + 255) / 256, rows = (grid->height * 10 / 8 + 255) / 256;
        for (int row = 0; row < rows; ++row)
            for (int column = 0; column < columns; ++column) {
                std::string tile = name + "/" + name + "_" + std::to_string(row) + "_" + std::to_string(column);
                EXPECT_TRUE(texture(tile)) << tile;
            }
        EXPECT_TRUE(texture("android/" + name + "_s"));

        const Value &exit = scene["exits"][0], &entered = scene["enter"];
        auto reached = reachable(
            *grid, exit.truthy() ? Cell{exit.i("posX"), exit.i("posY")} : Cell{entered[0].i(), entered[1].i()});
        auto isInReach = [&](const Value& place, int cells) {
            for (int y = -cells; y <= cells; ++y)
                for (int x = -cells; x <= cells; ++x)
                    if (reached.contains({place.i("posX") + x, place.i("posY") + y})) return true;
            return false;
        };
        for (const char* kind : {"npc", "monster", "exits"}) {
            int talkDistance = *kind == 'n' ? 3 : 0;  // players can talk to an NPC from three cells away
            std::vector<Value> places(scene[kind].items().begin(), scene[kind].items().end());
            for (const auto& field : scene[kind].fields()) places.push_back(field.value);
            for (const Value& place : places)
                EXPECT_TRUE(isInReach(place, talkDistance)) << name << " " << kind << toJson(place);
        }
        for (const Value* spots : {&table("activity_xcxl")[id.i()]["range_pos"], &table("battle")[id.i()]["auto_pos"]})
            for (const auto& kind : spots->fields())
                for (int64_t i = 0; i + 1 < std::ssize(kind.value.items()); i += 2)
                    EXPECT_TRUE(reached.contains({kind.value[i].i(), kind.value[i + 1].i()}))
                        << name << " spot at " << kind.value[i].i() << " " << kind.value[i + 1].i();
    }
}

// Each main task names the next one, so a player who follows them gets from the first to the last one. The links in
// their texts lead to an NPC or a monster that stands in the linked scene.
TEST(Package, TheMainLineLeadsOnAndToWhereItsGoalsAre) {
    ASSERT_TRUE(Definitions::onResCompleteHandlerOBJ(readFile(inBuild("package/assets/config/res.dat")).value_or("")));
    const Value& tasks = table("t_truck");
    std::set<int32_t> followed;
    for (int32_t id = 100000001; id; id = tasks[id]["postcondition"][0].i()) {
        const Value& task = tasks[id];
        ASSERT_TRUE(!task.isNull() && followed.insert(id).second) << id;
        for (const char* part : {"exec", "comp"}) {
            std::string text = task["track"].s(part);
            static const std::regex link(R"(\((\d+),(\d+),0,0\))");
            for (std::sregex_iterator at(text.begin(), text.end(), link), end; at != end; ++at) {
                const Value& scene = table("scene")[(*at)[1].str()];
                std::string target = (*at)[2].str();
                EXPECT_TRUE(!scene["npc"][target].isNull() || !scene["monster"][target].isNull()) << id << " " << text;
            }
        }
    }
    EXPECT_EQ(followed.size(), tasks.fields().size());
}

// Each event takes place on some day of the week. The list of today's events leads the player to it: either `open` is
// the number of a place, or it is a link.
TEST(Package, EventsTakePlaceOnSomeDayAndCanBeJoined) {
    ASSERT_TRUE(Definitions::onResCompleteHandlerOBJ(readFile(inBuild("package/assets/config/res.dat")).value_or("")));
    for (const auto& [id, event] : table("activity").fields()) {
        EXPECT_GT(event["open_week"].size(), 0U) << event.s("name");
        EXPECT_TRUE(event.i("open") > 0 || event.s("open").find(',') != std::string::npos) << event.s("name");
    }
}

// If the player lacks an item, windows send him to the monsters that drop it (table "chanchu"). These monsters must
// have the item, or coins, among their drops.
TEST(Package, MonstersLeaveWhatPlayersAreSentToThemFor) {
    ASSERT_TRUE(Definitions::onResCompleteHandlerOBJ(readFile(inBuild("package/assets/config/res.dat")).value_or("")));
    for (const auto& [name, way] : table("chanchu").fields()) {
        std::string links = way.s("get");
        static const std::regex monster(R"(\(\d+,(50\d+),0,0\))");
        for (std::sregex_iterator at(links.begin(), links.end(), monster), end; at != end; ++at) {
            std::string monsterId = (*at)[1].str();
            constexpr int32_t coins = 4;
            bool isForCoins = name.s() == "yuanbao";
            bool dropsIt = !isForCoins && way["item"].size() == 0;
            for (const Value& drop : table("drop")[monsterId]["items"].items()) {
                dropsIt |= isForCoins && drop.i("item") == coins;
                for (const Value& wanted : way["item"].items()) dropsIt |= drop.i("item") == wanted.i();
            }
            EXPECT_TRUE(dropsIt) << name.s() << " isn't dropped by " << monsterId;
        }
    }
}

// The mall takes ingots, coins and other currencies. Players get the others by using items (`hs_item`).
TEST(Package, WhatTheMallIsPaidWithCanBeHad) {
    ASSERT_TRUE(Definitions::onResCompleteHandlerOBJ(readFile(inBuild("package/assets/config/res.dat")).value_or("")));
    std::set<int32_t> currencies{1, 4};  // ingots and coins
    for (const auto& [id, item] : table("item").fields())
        for (const Value& gained : item["hs_item"].items()) currencies.insert(gained.i());
    for (const auto& [page, wares] : table("mall").fields())
        for (const Value& ware : wares.items())
            EXPECT_TRUE(currencies.contains(ware.i("pay_type"))) << "nobody can pay for " << ware.s("item_id");
}

// Each item, monster, state and skill in the tables has its icon, and figures have their animations.
TEST(Package, WhatTheTablesNameHasItsPicture) {
    ASSERT_TRUE(Definitions::onResCompleteHandlerOBJ(readFile(inBuild("package/assets/config/res.dat")).value_or("")));
    auto expectFile = [](const std::string& file) {
        EXPECT_TRUE(fileExists(inBuild("package/assets/") + file)) << file;
    };
    for (const auto& [id, item] : table("item").fields()) {
        if (id.i() != 8) expectFile("icon/icon/android/" + item.s("jid", id.s()) + ".atf");  // this item has no picture
        bool isWorn = item.i("part") == 1 || item.i("part") == 2;
        if (isWorn && id.i() > 100000000 && id.i() < 200000000)
            for (const char* action : {"idle", "run_m", "attack"})
                expectFile("player/android/" + item.s("jid") + "/" + action + ".dat");
    }
    for (const auto& [id, robot] : table("robot").fields()) {
        expectFile("icon/npc/android/" + robot.s("jid") + "/idle.dat");
        expectFile("icon/boss/android/" + robot.s("jid") + ".atf");
        if (robot.i("lvl") == 1) expectFile("icon/npc_name/android/" + id.s() + ".dat");
    }
    for (const auto& [id, state] : table("state").fields()) expectFile("icon/state/android/" + id.s() + ".atf");
    auto pack = readUiPack(readFile(inBuild("package/assets/ui_android.dat")).value_or(""));
    for (const auto& [id, skill] : table("skill").fields())
        EXPECT_TRUE(pack->images.contains("skill/" + id.s() + ".png")) << id.s();
}

}  // namespace
