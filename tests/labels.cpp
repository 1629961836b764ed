// The texts that shared components write into labels: markup, names, attributes and filters.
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

// colored() and hrefAndU() make markup of plain texts. Markup in such a text, for example in the name of a player, is
// shown as it was written.
TEST(Html, KeepsWhatPlayersWriteAsText) {
    std::string text = "<b>" + colored("#ff0000", "<a href='event:x'>A&B</a>") + hrefAndU("去'", "npc:1'2");
    Markup markup = readMarkup(text, {});
    std::string shownText;
    for (const MarkupRun& run : markup.runs) shownText += run.text;
    EXPECT_EQ(shownText, "<b><a href='event:x'>A&B</a>去'");
    EXPECT_EQ(markup.links, std::vector<std::string>{"event:npc:1'2"});
    EXPECT_EQ(markup.runs[1].style.color, 0xFF0000u);
    EXPECT_EQ(removeHtml(colored("#ff0000", "a b") + "\n"), "ab");
    EXPECT_EQ(colored("#ff0000", Html::of("<u>x</u>")).markup, "<font color='#ff0000'><u>x</u></font>");
}

// nameTip() says why a player can't choose a name. If there are several reasons, it gives the first one in its order.
TEST(Html, NamesAreCheckedInOneOrder) {
    FilterText::addWord("骂人");
    const std::pair<const char*, const char*> cases[] = {
        {"", ""},
        {"龙傲天a1", ""},
        {"一二三四五", ""},
        {"骂 人", "不能含非法字符"},            // has a banned word
        {"龙　傲", "不能包含空格字符"},         // has a blank
        {"龙-傲", "只能输入中文,字母,数字"},    // has a sign that isn't a letter or a digit
        {"一二三四五六", "长度应为2-5个字符"},  // too long or too short
        {"一", "长度应为2-5个字符"},
        {"friends", "长度应为2-5个字符"},
    };
    for (auto [name, complaint] : cases) {
        std::string expected = *complaint ? "<font color='#ff0000'>角色名" + std::string(complaint) + "</font>" : "";
        constexpr int shortest = 2, longest = 5;
        EXPECT_EQ(nameTip(name, "角色名", "#ff0000", shortest, longest), expected) << name;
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

std::string namesAndValues(const std::vector<Attribute>& attributes) {
    std::string text;
    for (const Attribute& attribute : attributes) text += attributeName(attribute.part) + attribute.value + " ";
    return text;
}

// A list of attributes has a fixed order: life, mana, smallest and largest physical attack, smallest and largest
// magical attack, and so on. If an attribute depends on the class, it is a list with a value for each class.
TEST_F(Labels, AttributesAreThoseOfTheClass) {
    constexpr int allClasses = 0, warrior = 1, mage = 2;
    constexpr int critical = 16;  // the index of an attribute
    Value attributes = parseJson("[1000, 0, 1, 2, [3, 30], [4, 40], 0, 6, 0, 0, 0, 0, 5, 0, 0, 0, 1234]").value();
    EXPECT_EQ(namesAndValues(getNeedProArr(attributes, mage)), "生命1000 魔攻30 - 40 准确5 暴击12.34% ")
        << "the attacks of other classes are left out";

    // The values that a warrior has, with the attacks of all classes, and with one number of each attack.
    constexpr bool withRanges = true, onlyOwnAttacks = true;
    Value ofWarrior = getproperArrByFac(attributes, warrior);
    EXPECT_EQ(namesAndValues(getNeedProArr(ofWarrior, allClasses, !withRanges)),
              "生命1000 物攻1 魔攻3 道攻6 准确5 暴击12.34% ");
    EXPECT_EQ(namesAndValues(getNeedProArr(attributes, mage, withRanges, onlyOwnAttacks, 1.5)),
              "生命1000 魔攻45 - 60 准确7 暴击18.51% ")
        << "one and a half times as much, except for life";
    EXPECT_EQ(getProNameValue(critical, {}), "0%");
}

// ProTextShow writes attributes into three rows of labels: the name, the present value, an arrow, and the value after
// the next upgrade.
TEST_F(Labels, RowsShowWhatTheyHaveRoomFor) {
    std::array<Label*, 3> names, values, nextValues;
    std::array<Image*, 3> arrows;
    for (int i = 0; i < 3; ++i) {
        names[i] = &screen.add<Label>();
        values[i] = &screen.add<Label>();
        nextValues[i] = &screen.add<Label>();
        arrows[i] = &screen.add<Image>();
    }
    ProTextShow show;
    show.setArr(names, values, nextValues);
    show.setJianArr(arrows);
    // The texts of all rows, with ">" for a visible arrow.
    auto rows = [&] {
        std::string text;
        for (int i = 0; i < 3; ++i) {
            std::string arrow = arrows[i]->visible() ? ">" : "";
            text += names[i]->text() + values[i]->text() + arrow + nextValues[i]->text() + " ";
        }
        return text;
    };
    // clearNext() writes the same text into the last column of each row, here "highest level". Without a text it
    // empties the column.
    show.clearNext("满级");
    EXPECT_EQ(rows(), ">满级 >满级 >满级 ");
    show.clearNext();

    // setRegText() writes the names and the present values, and setNext() the values after the upgrade.
    show.setRegText(parseJson("[10, 20, 0, 0, 3, 4, 0, 0, 5, 6]").value());
    EXPECT_EQ(rows(), "生命:10> 魔法:20> 魔攻:3 - 4> ");
    EXPECT_EQ(show.regLen, 4) << "the fourth attribute has no row";
    // The player has no attributes yet, but gets two with the upgrade. Their rows show a present value of 0.
    show.setRegText(Value::list(), 0, true, {{0, "10"}, {1, "20"}});
    show.setNext(parseJson("[10, 20]").value());
    EXPECT_EQ(rows(), "生命:0>10 魔法:0>20  ");
    show.clearNext("满级", 1);
    EXPECT_EQ(rows(), "生命:0>满级 魔法:0>  ");

    // A long text is written smaller, so that it doesn't cover the next column. A short one gets the usual size again.
    int usualSize = values[0]->size();
    show.setRegText(parseJson("[0, 0, 0, 0, 30000000, 40000000]").value());
    EXPECT_EQ(values[0]->text(), "30000000 - 40000000");
    EXPECT_LE(values[0]->textWidth(), 130);
    show.clearReg("0", 1);  // writes "0" into the first row
    EXPECT_EQ(values[0]->size(), usualSize);
}

// A filter for a list of items is named after the class or the levels that it leaves in the list.
TEST_F(Labels, FiltersSayWhatTheyKeep) {
    const std::pair<const char*, const char*> cases[] = {{R"({"job": 0})", "全部"},
                                                         {R"({"job": 1})", "战士"},
                                                         {R"({"lvl": 1005, "isDown": true})", "5转以下"},
                                                         {R"({"lvl": -1, "isDown": false})", "不限"},
                                                         {R"({"qujian": 1, "lvl": [1001, 1003]})", "1转 - 3转"}};
    for (auto [filter, name] : cases) EXPECT_EQ(filterText(parseJson(filter).value()), name) << filter;
}

}  // namespace
