#include "base/text.h"
#include "base/number.h"
#include "engine/sprites/Image3D.h"
#include "engine/text/Text.h"
#include "pictures.h"

namespace {

// A texture of one pixel in this colour, 0xAARRGGBB.
std::shared_ptr<TextureSet> plain(uint32_t color) {
    std::string pixel;
    for (int shift : {16, 8, 0, 24}) pixel += static_cast<char>(color >> shift);
    return std::make_shared<TextureSet>(Pixels{1, 1, pixel}, "plain");
}

struct Texts : Pictures {
    Texts() : Pictures(960, 300) {
        TextField::textGscale = 1;
        textures.textures["dark"] = plain(0xFF2A2118);
        textures.textures["light"] = plain(0xFFE8DCC0);
        textures.textures["face"] = plain(0xFFFFC617);
    }
    static std::shared_ptr<Image3D> image(const std::string& key, double width, double height) {
        auto image = make<Image3D>(width, height, 1, -1);
        image->offsetX = image->offsetY = 0;
        image->loadImage(key);
        return image;
    }
    // Adds a page that covers half of the screen with the texture `ground`.
    GameObject3D& page(const std::string& ground, double x) {
        auto& page = engine.newui2.add<GameObject3D>();
        page.x(x);
        page.add(image(ground, 480, 300));
        return page;
    }
};

struct LineOfText {
    const char* html;
    int size;
    const char* align;
    int height;
};

// Compares texts of all sizes, alignments and colours with a picture, on a dark and a light ground.
TEST_F(Texts, LookSharpOnDarkAndLight) {
    const LineOfText lines[] = {
        {"【世界】获得了 Lv.35 青龙偃月刀 x2，战力+1280", 12, "left", 20},
        {"【世界】获得了 Lv.35 青龙偃月刀 x2，战力+1280", 18, "left", 26},
        {"【世界】获得了 Lv.35 青龙偃月刀 x2", 24, "left", 36},
        {"居中<font color='#ff4020'>红色</font><font color='#30c040' size='24'>大字</font>Centre", 18, "center", 32},
        {"靠右<img src='face' width='20'/><a href='event:open'><u><font "
         "color='#30a0ff'>点击这里&nbsp;gjpqy</font></u></a>",
         18, "right", 32},
        {"勇士们，魔族的大军已经逼近了落日城！请速到<u>城门</u>集合，与 GuardCaptain 一起抵御敌人。\\n奖励：经验 x1000",
         18, "left", 100},
    };
    for (auto [ground, x, color] : {std::tuple{"dark", 0, 0xF9F5E0u}, {"light", 480, 0x402010u}}) {
        auto& page = this->page(ground, x);
        int y = 4;
        for (const LineOfText& line : lines) {
            auto& field = page.add<TextField>("", "SimSun", line.size, color);
            field.setPosition(10, y);
            field.width(440);
            field.wordWrap(true);
            field.autoSize(line.align);
            field.leading(4);
            field.addImgWithID(image("face", 16, 16), "face");
            field.htmlText(line.html);
            y += line.height;
        }
    }
    for (int frame = 0; frame < 3; ++frame) draw();  // only some new characters are drawn per frame
    expectPicture("text");
}

// The frame needs only two draw calls of the graphics library: one for the ground, and one for the names of all
// figures.
TEST_F(Texts, NamesStandOverTheWorldInOneDraw) {
    page("dark", 0);
    page("light", 480);
    auto& names = engine.top3d.add<Text>(14, Glow{0x60, 2}, 1);
    names.passIndex = 1;
    names.scaleY(-1);
    const std::pair<const char*, uint32_t> lines[] = {
        {"张三丰", 0xFFFFFF}, {"[红名] Assassin", 0xFF3020}, {"魔化哥布林 Lv.12", 0xFFC617}, {"药店老板", 0x30E060}};
    for (int x : {60, 200, 560, 700})
        for (int y = 20; auto& [text, color] : lines) {
            auto line = make<TextLine>(text);
            names.addText(line);
            line->color(color);
            y += 24;
            line->setPosition(x - std::floor(line->width() / 2), y);
        }
    draw();
    EXPECT_EQ(engine.instance.drawCounter, 2);
    expectPicture("names");
}

// The texture for characters has room for some of them only. A text with more characters must not destroy the title
// that was there before.
TEST_F(Texts, MoreCharactersThanThereIsRoomForLeaveTheOthersAlone) {
    auto& page = this->page("dark", 0);
    auto& title = page.add<TextField>("标题", "SimSun", 24, 0xFFFFFF);
    title.setPosition(10, 10);
    for (int frame = 0; frame < 3; ++frame) draw();
    std::string before = drawnPixels().bytes;
    std::string longText;
    for (char32_t character = 0x4E00; character < 0x4E00 + 2000; ++character) appendCharacter(longText, character);
    auto& text = page.add<TextField>(longText, "SimSun", 60, 0xFFFFFF);
    text.setPosition(10, 400);
    text.autoSize("left");
    text.wordWrap(true);
    text.width(400);
    for (int frame = 0; frame < 100; ++frame) draw();
    for (int frame = 0; frame < 20; ++frame) {
        draw();
        ASSERT_EQ(drawnPixels().bytes == before, true) << frame;
    }
}

// A line must not end with an opening bracket or begin with a comma, and a number isn't divided. Each line has room for
// five characters, but these texts must be broken after the fourth.
TEST_F(Texts, NoLineEndsWithWhatOpensOrBeginsWithWhatClosesOrTearsANumber) {
    for (const char* text : {"一二三四（五六七", "一二三四五，六七", "一二三四300"}) {
        auto& field = page("dark", 0).add<TextField>("", "SimSun", 20, 0xFFFFFF);
        field.width(105);
        field.wordWrap(true);
        field.text(text);
        EXPECT_LT(field.getTextWidth(), 90) << text << ": five would fit";
    }
}

// Reads a text with markup and lists its parts as "colour size underline link text|".
std::string runs(std::string_view markup) {
    std::string parts;
    Markup read = readMarkup(markup, {0x112233, 12});
    for (const MarkupRun& run : read.runs) {
        char style[64];
        snprintf(style, sizeof style, "%06x %d", run.style.color, run.style.fontSize);
        parts += style + std::string(run.style.underline ? " u" : "");
        if (run.style.link) parts += " ->" + read.links[run.style.link - 1];
        parts += " " + (run.picture.empty() ? run.text : "[" + run.picture + "]") + "|";
    }
    return parts;
}

// Texts with correct and faulty markup, and the parts that they consist of.
TEST(Markup, IsReadAsItWasMeant) {
    const char* const cases[][2] = {
        {"<font color='#ff0000'>a</font>b", "ff0000 12 a|112233 12 b|"},
        {"<font color=\"00ff00\" size='20'>a<u>b</u></font>", "00ff00 20 a|00ff00 20 u b|"},
        {"<font color='#ff0000'>a", "ff0000 12 a|"},
        {"<b><font color='#ff0000'>a</b>b</font>c", "ff0000 12 a|112233 12 b|112233 12 c|"},
        {"a</u>b", "112233 12 a|112233 12 b|"},
        {" a <b> </b>&nbsp;b&amp;&#65;&#x42;&x; & ", "112233 12 a|112233 12  b&AB&x; &|"},
        {"a\\nb\nc<br>d<br/>",
         "112233 12 a|112233 12 \n|112233 12 b|112233 12 \n|112233 12 c|112233 12 \n|"
         "112233 12 d|112233 12 \n|"},
        {"<a href=\"event:user,1&amp;2\">a</a>", "112233 12 ->event:user,1&2 a|"},
        {"<a href = 'event:7'><font color= \"#ff0000\">a</font></a>", "ff0000 12 ->event:7 a|"},
        {"a<!-- <u>b</u> -->c<!--", "112233 12 a|112233 12 c<!--|"},
        {"<img src='3' width='35'/>a", "112233 12 [3]|112233 12 a|"},
        {"<font size='x' color='zz'>a</font>", "000000 12 a|"},
        {"<帅哥> 1 < 2 <3", "112233 12 <帅哥> 1 < 2 <3|"},
    };
    for (auto& [markup, wanted] : cases) EXPECT_EQ(runs(markup), wanted) << markup;
}

// Where the visible characters are, as "character x,y".
std::string places(TextField& field) {
    std::string visible;
    std::u32string text = characters(field.text());
    for (int i = 0; i < static_cast<int>(text.size()); ++i) {
        auto place = field.getCharBoundaries(i);
        if (!place) continue;
        appendCharacter(visible, text[i]);
        visible += numberText(place->x) + "," + numberText(place->y) + " ";
    }
    return visible;
}

TEST(TextField, PutsCharactersIntoLines) {
    struct Case {
        const char* text;
        const char* align;
        double width, height, scrollV;
        bool wrap;
        const char* places;
    };
    const Case cases[] = {
        {"天\n\n地", "left", 100, 100, 0, false, "天2,2 地2,22 "},
        {"天地人", "left", 30, 100, 0, true, "天2,2 地14,2 人2,18 "},
        {"天地人", "left", 30, 100, 0, false, "天2,2 地14,2 人26,2 "},
        {"天地人，", "left", 40, 100, 0, true, "天2,2 地14,2 人2,18 ，14,18 "},
        {"天地）。", "left", 40, 100, 0, true, "天2,2 地2,18 ）14,18 。26,18 "},
        {"天，", "left", 15, 100, 0, true, "天2,2 ，2,18 "},
        {"天地人.", "none", 30, 100, 0, false, "天2,2 地14,2 .26,2 "},
        {"天地", "center", 100, 100, 0, false, "天39,2 地51,2 "},
        {"天地", "right", 100, 100, 0, false, "天76,2 地88,2 "},
        {"天<font size='24'>地</font>人", "left", 100, 100, 0, false, "天2,14 地14,2 人38,14 "},
        {"天\n地\n人", "none", 100, 20, 0, false, "天2,2 地2,18 "},
        {"天\n地\n人", "none", 100, 20, 1, false, "人2,8 "},
    };
    for (const Case& c : cases) {
        auto field = make<TextField>();
        field->width(c.width);
        field->height(c.height);
        field->leading(4);
        field->scrollV(c.scrollV);
        field->wordWrap(c.wrap);
        field->autoSize(c.align);
        field->htmlText(c.text);
        EXPECT_EQ(places(*field), c.places) << c.text << " " << c.align;
    }
}

struct LinkListener : Owner {
    std::string heard;
    void hear(const std::string& text) { heard += text + " "; }
};

// A link is found only at the place where its text is shown, and a tap on it calls the listener.
TEST(TextField, LinksAnswerWhereTheyAreSeen) {
    auto field = make<TextField>();
    field->autoSize("right");
    field->htmlText("去<a href='event:open,bag,1'>背包</a>");
    EXPECT_EQ(field->linkAt(70, 8), "");
    EXPECT_EQ(field->linkAt(80, 8), "event:open,bag,1");
    EXPECT_EQ(field->linkAt(80, 30), "");
    LinkListener listener;
    field->onLink(listener.then(&LinkListener::hear));
    field->sendLink("open,bag,1");
    EXPECT_EQ(listener.heard, "open,bag,1 ");
    field->text("去背包");
    EXPECT_FALSE(field->hasATag());
}

}  // namespace
