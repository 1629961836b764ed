// What the common parts write into labels.
#include "base/HtmlUtil.h"
#include "engine/text/markup.h"
#include "gamedata/ErrorUtil.h"
#include "gamedata/FilterText.h"
#include "gamedata/UserData.h"
#include "kit.h"
#include "screens/widgets/nameTip.h"
#include "screens/widgets/ProTextShow.h"
#include "screens/widgets/ShaiXuanView.h"
#include "velm/Label.h"

namespace {

TEST(Html, KeepsWhatPlayersWriteAsText) {
    std::string text = "<b>" + colored("#ff0000", "<a href='event:x'>A&B</a>") + hrefAndU("去'", "npc:1'2");
    Markup read = readMarkup(text, {});
    std::string seen;
    for (const MarkupRun& run : read.runs) seen += run.text;
    EXPECT_EQ(seen, "<b><a href='event:x'>A&B</a>去'");
    EXPECT_EQ(read.links, std::vector<std::string>{"event:npc:1'2"});
    EXPECT_EQ(read.runs[1].style.color, 0xFF0000u);
    EXPECT_EQ(removeHtml(colored("#ff0000", "a b") + "\n"), "ab");
    EXPECT_EQ(colored("#ff0000", Html::of("<u>x</u>")).markup, "<font color='#ff0000'><u>x</u></font>");
}

TEST(Html, NamesAreCheckedInOneOrder) {
    FilterText::addWord("骂人");
    const std::pair<const char*, const char*> cases[] = {
        {"", ""},
        {"龙傲天a1", ""},
        {"一二三四五", ""},
        {"骂 人", "不能含非法字符"},
        {"龙　傲", "不能包含空格字符"},
        {"龙-傲", "只能输入中文,字母,数字"},
        {"一二三四五六", "长度应为2-5个字符"},
        {"一", "长度应为2-5个字符"},
        {"friends", "长度应为2-5个字符"},
    };
    for (auto [name, complaint] : cases) {
        std::string wanted = *complaint ? "<font color='#ff0000'>角色名" + std::string(complaint) + "</font>" : "";
        EXPECT_EQ(nameTip(name, "角色名", "#ff0000", 2, 5), wanted) << name;
    }
    EXPECT_EQ(removeHtml(nameTip1("龙a", "", "#ff0000")), "只能输入字母,数字");
    EXPECT_EQ(nameSub("一二三四五六", 5), "一二三四五");
}

struct Labels : Interface {
    Session game;

    Labels() {
        ErrorUtil::langs = Value::object({{"101248", "生命,魔法,物攻,,魔攻,,道攻,,防御,,魔防,,准确,闪避,,,暴击"},
                                          {"115015", "{0}转以下"},
                                          {"115016", "不限"},
                                          {"14004", "转"},
                                          {"10072", "战士"}});
        myself().faction = 2;
    }
};

std::string written(const std::vector<Attribute>& all) {
    std::string text;
    for (const Attribute& attribute : all) text += attributeName(attribute.part) + attribute.value + " ";
    return text;
}

TEST_F(Labels, AttributesAreThoseOfTheClass) {
    Value vector = parseJson("[1000, 0, 1, 2, [3, 30], [4, 40], 0, 6, 0, 0, 0, 0, 5, 0, 0, 0, 1234]").value();
    EXPECT_EQ(written(getNeedProArr(vector, 2)), "生命1000 魔攻30 - 40 准确5 暴击12.34% ");
    EXPECT_EQ(written(getNeedProArr(getproperArrByFac(vector, 1), 0, false)),
              "生命1000 物攻1 魔攻3 道攻6 准确5 暴击12.34% ");
    EXPECT_EQ(written(getNeedProArr(vector, 2, true, true, 1.5)), "生命1000 魔攻45 - 60 准确7 暴击18.51% ");
    EXPECT_EQ(getProNameValue(16, {}), "0%");
}

TEST_F(Labels, RowsShowWhatTheyHaveRoomFor) {
    std::array<Label*, 3> names, values, next;
    std::array<Image*, 3> arrows;
    for (int i = 0; i < 3; ++i) {
        names[i] = &screen.add<Label>();
        values[i] = &screen.add<Label>();
        next[i] = &screen.add<Label>();
        arrows[i] = &screen.add<Image>();
    }
    ProTextShow show;
    show.setArr(names, values, next);
    show.setJianArr(arrows);
    auto rows = [&] {
        std::string all;
        for (int i = 0; i < 3; ++i)
            all += names[i]->text() + values[i]->text() + (arrows[i]->visible() ? ">" : "") + next[i]->text() + " ";
        return all;
    };
    show.clearNext("满级");
    EXPECT_EQ(rows(), ">满级 >满级 >满级 ");
    show.clearNext();
    show.setRegText(parseJson("[10, 20, 0, 0, 3, 4, 0, 0, 5, 6]").value());
    EXPECT_EQ(rows(), "生命:10> 魔法:20> 魔攻:3 - 4> ");
    EXPECT_EQ(show.regLen, 4);
    show.setRegText(Value::list(), 0, true, {{0, "10"}, {1, "20"}});
    show.setNext(parseJson("[10, 20]").value());
    EXPECT_EQ(rows(), "生命:0>10 魔法:0>20  ");
    show.clearNext("满级", 1);
    EXPECT_EQ(rows(), "生命:0>满级 魔法:0>  ");

    // A large range takes no more room than a small one.
    int size = values[0]->size();
    show.setRegText(parseJson("[0, 0, 0, 0, 30000000, 40000000]").value());
    EXPECT_EQ(values[0]->text(), "30000000 - 40000000");
    EXPECT_LE(values[0]->textWidth(), 130);
    show.clearReg("0", 1);
    EXPECT_EQ(values[0]->size(), size);
}

TEST_F(Labels, FiltersSayWhatTheyKeep) {
    const std::pair<const char*, const char*> cases[] = {{R"({"job": 0})", "全部"},
                                                         {R"({"job": 1})", "战士"},
                                                         {R"({"lvl": 1005, "isDown": true})", "5转以下"},
                                                         {R"({"lvl": -1, "isDown": false})", "不限"},
                                                         {R"({"qujian": 1, "lvl": [1001, 1003]})", "1转 - 3转"}};
    for (auto [filter, said] : cases) EXPECT_EQ(filterText(parseJson(filter).value()), said) << filter;
}

}  // namespace
