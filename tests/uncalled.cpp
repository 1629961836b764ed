// Calls functions that only scripts of packages use, or that nothing uses yet, so that they keep working.
#include "animations/AnmationdataManger.h"
#include "base/clock.h"
#include "base/files.h"
#include "base/timers.h"
#include "config/Setting.h"
#include "engine/core/CubeTexture.h"
#include "engine/core/FirstPersonCtrl.h"
#include "engine/core/Matrix3DUtils.h"
#include "engine/core/MeshUtils.h"
#include "engine/io/ATF.h"
#include "engine/sprites/Image3D.h"
#include "engine/sprites/ImageFilter.h"
#include "engine/sprites/NewImage3DMaterial4.h"
#include "engine/text/Text.h"
#include "folders.h"
#include "gamedata/DragVO.h"
#include "gamedata/ItemCount.h"
#include "gamedata/UserData.h"
#include "Instead.h"
#include "kit.h"
#include "launcher/Malert.h"
#include "log.h"
#include "login/GateNet.h"
#include "login/PayExtension.h"
#include "platform/ChannelSdk.h"
#include "platform/DeviceUtils.h"
#include "platform/GetOS.h"
#include "screens/NewSoundControl.h"
#include "screens/panels/KuaiSuGouMaiView.h"
#include "screens/panels/UIopenManager.h"
#include "screens/widgets/AddTishi.h"
#include "screens/widgets/BaseBoxpanel.h"
#include "screens/widgets/EffectFly.h"
#include "screens/widgets/Itembox.h"
#include "screens/widgets/ListItemPanel.h"
#include "screens/widgets/ProTextShow.h"
#include "screens/widgets/Regxing.h"
#include "screens/widgets/slotMarks.h"
#include "screens/widgets/ToolFlyUtlis.h"
#include "screens/widgets/UserViewer.h"
#include "velm/App.h"
#include "velm/Button.h"
#include "velm/CheckBox.h"
#include "velm/events.h"
#include "velm/Label.h"
#include "velm/List.h"
#include "velm/LoaderManager.h"
#include "velm/ObjFilterUtil.h"
#include "velm/ProgressBar.h"
#include "velm/StringUtils.h"
#include "velm/Tab.h"
#include "velm/TextInput.h"
#include "velm/UILayout.h"
#include "velm/UIMouseMgr.h"
#include "velm/ViewBuilder.h"

#include <GLES3/gl3.h>

namespace {

// The dark channels are 1 and not 0, so neither string has a zero byte inside. The cube test
// compares a std::string with greenPixel as a C string, which would end at the first zero. color()
// asks for more than 200, so 1 counts as dark.
constexpr const char *redPixel = "\xff\1\1\xff", *greenPixel = "\1\xff\1\xff";

// Returns the bytes of `count` pixels of this colour.
std::string many(const char* pixel, int count) {
    // Appends exactly four bytes per pixel, for example 16384 bytes for 64 * 64. A count of 0
    // gives an empty string. A negative count must not be passed, because the loop ends only when
    // the count reaches 0.
    std::string pixels;
    while (count--) pixels.append(pixel, 4);
    return pixels;
}

// `drawn` is the picture of the last frame.
struct Uncalled : Interface {
    Pixels drawn;
    Uncalled() {
        // The engine keeps a pointer to this member, so `drawn` must exist as long as frames are
        // drawn into it.
        engine.instance.drawBmd = &drawn;
        // The picture is entered under a key, so that picture("red") can load it without a file.
        textures.pushTexture("red", std::make_shared<TextureSet>(Pixels{64, 64, many(redPixel, 64 * 64)}));
    }
    // The picture belongs to the screen and stays there until removeSelf(). With both offsets at 0
    // it covers the pixel that color() reads, even with a size of only 8.
    Image3D& picture(const std::string& key, double size = 64) {
        auto& made = screen.add<Image3D>(size, size, 1, -1);
        made.offsetX = made.offsetY = 0;
        made.loadImage(key);
        return made;
    }
    // The colour of a pixel at the upper left: "r", "g", "b", or "-" for any other.
    std::string color() {
        // The frames are drawn here, so a test can change something and ask for the colour at
        // once.
        frame(2);
        // The pixel in row 2 and column 2, at four bytes each: with a width of 1280 it begins at
        // byte 4 * (1280 * 2 + 2) = 10248. The bytes are read as unsigned, because 0xFF in a
        // signed char would be -1 and not more than 200.
        const auto* pixel = reinterpret_cast<const unsigned char*>(&drawn.bytes[4 * (drawn.width * 2 + 2)]);
        // Red is asked first, so white counts as "r", too. Black gives "-".
        return pixel[0] > 200 ? "r" : pixel[1] > 200 ? "g" : pixel[2] > 200 ? "b" : "-";
    }
};

// A filter that turns red into blue.
struct Exchanged : ImageFilter {
    Exchanged() {
        // Begins with zeros, which would make the filtered picture black and transparent. The test
        // sees blue only if the engine has called update() before drawing.
        consts = {Vector3D{}};
        useUVLimit = true;
    }
    // gbra moves each colour by one channel: red (1, 0, 0) becomes (0, 0, 1), which is blue, and
    // alpha stays. Places to the right of limits.z keep their colour.
    std::string getShader() const override { return "c = place.x <= limits.z ? c.gbra * consts[0].x : c;"; }
    void update() override { consts[0] = Vector3D{1}; }
};

// Pictures can be drawn with another blending, by another function, with another material and with a filter.
TEST_F(Uncalled, ThePictureIsDrawnInOtherWays) {
    Image3D& red = picture("red");
    EXPECT_EQ(color(), "r");

    // Another blending for all pictures.
    engine.instance.customSourceFactor = Factor::Zero;
    // A source factor of zero multiplies the red of the picture by 0, so only the dark ground
    // remains.
    EXPECT_EQ(color(), "-");
    engine.instance.customSourceFactor.reset();

    // The interface is drawn by a function of the test, which draws nothing.
    PassList& interface = engine.instance.doTransform.passNodess[1];
    size_t nodes = 0;
    // The function refers to the local `nodes`, so it must be taken away again before the test
    // ends. It stands in for the whole pass, which is why the red picture isn't seen although it
    // is in the list.
    interface.customDraw = [&](const PassList& all) { nodes = all.nodes().size(); };
    EXPECT_EQ(color(), "-");
    EXPECT_EQ(nodes, 1u);
    interface.customDraw = nullptr;

    // The interface is multiplied with the black ground.
    interface.material = &NewImage3DMaterial4::getInstance("multiply");
    // Red times black is black in every channel, hence no colour is above 200.
    EXPECT_EQ(color(), "-");
    interface.material = nullptr;

    // A filter for one picture.
    setFilters(red, {std::make_shared<Exchanged>()});
    EXPECT_EQ(color(), "b");
    // An empty list takes the filter away, and the picture is red again.
    setFilters(red, {});
    EXPECT_EQ(color(), "r");
}

// A texture can have another picture for smaller sizes. Without one, it is scaled down.
TEST_F(Uncalled, SmallPicturesMayLookOtherwise) {
    Pixels levels{64, 64, many(redPixel, 64 * 64)};
    levels.cacheLevels(255);
    // 64 is halved down to 32, 16, 8, 4, 2 and 1, which makes six smaller levels.
    EXPECT_EQ(levels.levelBytes.size(), 6u);
    // Each level keeps its number of bytes: 32 * 32 pixels are 4096 bytes, and 4096 / 4 = 1024
    // green pixels take their place. The full size stays red, so the colour tells which level was
    // drawn.
    for (std::string& level : levels.levelBytes) level = many(greenPixel, int(level.size()) / 4);
    textures.pushTexture("levels", std::make_shared<TextureSet>(levels));
    // "levels" must be entered before this line, while the green levels are still there. "halves"
    // then gets nothing but the red picture in full size.
    levels.levelBytes.clear();
    textures.pushTexture("halves", std::make_shared<TextureSet>(levels));
    // At size 8 the picture of 64 is drawn from a smaller level, which is green in "levels".
    // "halves" has none of its own, so its red is scaled down.
    for (auto [key, size, expected] : {std::tuple{"levels", 64, "r"}, {"levels", 8, "g"}, {"halves", 8, "r"}}) {
        Image3D& shown = picture(key, size);
        EXPECT_EQ(color(), expected) << key << size;
        // All three pictures stand at the same place. One that was left there could give its
        // colour to the next check.
        shown.removeSelf();
    }
}

// A file with six pictures becomes a cube texture. Only the last side is green, and is read back from the graphics
// device.
TEST_F(Uncalled, SixPicturesAreTheSidesOfACube) {
    Pixels red{2, 2, many(redPixel, 4)}, green{2, 2, many(greenPixel, 4)};
    std::string file = writeATF(red);
    // Byte 12 of an ATF file holds the format in its lower seven bits and the mark of a cube in
    // the highest one. Setting just that bit leaves the format as it was.
    file[12] |= '\x80';
    // The first file brings the header and side 0. From the other five the header of 16 bytes is
    // cut off, so that only their pictures follow. Sides 1 to 4 are red and side 5 is green.
    for (int i = 1; i < 6; ++i) file += writeATF(i < 5 ? red : green).substr(16);
    auto sides = readCube(file);
    ASSERT_TRUE(sides);
    // A file that is one byte too short is refused, and so is a single picture without the mark of
    // a cube.
    EXPECT_FALSE(readCube(file.substr(0, file.size() - 1)) || readCube(writeATF(red)));

    CubeTexture cube(*sides);
    // The cube must be bound before the query below, which asks OpenGL for the name of the bound
    // texture.
    cube.bind(0);
    GLint bound = 0, before = 0;
    glGetIntegerv(GL_TEXTURE_BINDING_CUBE_MAP, &bound);
    // The framebuffer in use is remembered and bound again after reading, since the engine goes on
    // drawing into it.
    glGetIntegerv(GL_FRAMEBUFFER_BINDING, &before);
    GLuint target = 0;
    glGenFramebuffers(1, &target);
    glBindFramebuffer(GL_FRAMEBUFFER, target);
    // OpenGL ES can't read a texture directly, so one side is attached to a framebuffer. The sides
    // are numbered +X, -X, +Y, -Y, +Z, -Z, so negative Z is side 5, the green one.
    glFramebufferTexture2D(GL_FRAMEBUFFER, GL_COLOR_ATTACHMENT0, GL_TEXTURE_CUBE_MAP_NEGATIVE_Z, bound, 0);
    std::string pixel(4, '\0');  // of the last side
    glReadPixels(0, 0, 1, 1, GL_RGBA, GL_UNSIGNED_BYTE, pixel.data());
    glBindFramebuffer(GL_FRAMEBUFFER, before);
    glDeleteFramebuffers(1, &target);
    EXPECT_EQ(pixel, greenPixel);
}

// With the first camera developers fly through the scene by keys and mouse. Also checks what the engine offers for such
// tools.
TEST_F(Uncalled, DevelopersFlyThroughTheScene) {
    engine.cameraType(1);
    // Taken after cameraType(1), and used only until the type changes back. The check after
    // cameraType(0) asks the engine for its camera again.
    Camera3D& camera = *engine.instance.camera;
    engine.fp->handle({.kind = Input::KeyDown, .key = Key('W')});
    frame(2);
    // The key is pressed and not released, so the camera flies in every frame. Two frames to -994
    // and one further frame to x = 3 fit a step of 3 units per frame, beginning at -1000.
    EXPECT_NEAR(camera.z(), -994, .1);
    engine.fp->handle({.kind = Input::Press});
    // The press was at x = 0, so the finger moves by 450. A quarter turn for that means 90 / 450 =
    // 0.2 degrees per unit.
    engine.fp->handle({.kind = Input::Move, .x = 450});
    frame();
    EXPECT_NEAR(camera.x(), 3, .1) << "the camera flies to the right after a quarter turn";
    // The ray through the middle of the screen has the direction in which the camera looks, here
    // along x after the turn.
    auto ray = computePickRayDirectionMouse(camera, engine.instance.width / 2., engine.instance.height / 2.);
    EXPECT_NEAR(ray.direction[0], 1, 1e-3);
    PerspectiveCamera3D other;
    other.lookat(Vector3D{0, 0, -5}, Vector3D{}, Vector3D{0, 1});
    // The camera at z = -5 looks at the origin, thus along positive z. The third column holds the
    // opposite direction, so -1 is right.
    EXPECT_NEAR(other.matrix().columns[2][2], -1, 1e-5);
    other.orthoLH(100, 50, 0, 10, Vector3D{1, -1, 1}, Vector3D{-1, 1});
    // The lower edge must land at -1: a y of 50 in a height of 50 becomes 2, times -1 and plus 1
    // is -1. So y runs downwards from the top.
    EXPECT_NEAR((other.perspectiveProjection * Vector3D{100, 50, 10, 1})[1], -1, 1e-5);
    engine.cameraType(0);
    EXPECT_EQ(engine.instance.camera->z(), -100000);

    Layer layer;
    engine.addLayer(layer);
    layer.add<GameObject3D>();
    engine.removeLayer(layer);
    EXPECT_TRUE(layer.objs().empty());
    bool isTold = false;
    Owner developer;
    Engine3D::onUnavailable = developer.then([told = &isTold] { *told = true; });
    EXPECT_TRUE(Engine3D::checkDriver());
    Engine3D::isSoftware = true;
    EXPECT_FALSE(Engine3D::checkDriver());
    EXPECT_TRUE(isTold);
    EXPECT_EQ(MeshUtils::createCube(1, 1, 1, true)->indexBufferSet->data[1], 2);
    EXPECT_NEAR(MeshUtils::computeSphereRandom(4, 1, .5f, 0)->data[1], .5, 1e-5);
    Vector3D angles{};
    // The direction is random, so only its length of 1 can be checked.
    EXPECT_NEAR(length(MeshUtils::randomSphere(&angles)), 1, 1e-5);
}

// Moves, turns and scales matrices. text() rounds a vector to tenths.
TEST(Matrices, AreTurnedAndMoved) {
    using M = Matrix3DUtils;
    // Rounding to whole tenths hides the small errors of sine and cosine. A length of 2 is written
    // as "20", and -0.01 as "0".
    auto text = [](const Vector3D& v) {
        std::string numbers;
        for (int i = 0; i < 3; ++i) numbers += std::to_string(std::lround(v[i] * 10)) + " ";
        return numbers;
    };
    Matrix3D m, turned;
    M::setPosition(m, 1, 2, 3);
    M::setScale(m, 2, 2, 2);
    M::lookAt(m, 11, 2, 3);
    // lookAt() turns towards positive x and keeps the scale, so each axis still has the length 2.
    EXPECT_EQ(text(M::getDir(m)) + text(M::getUp(m)) + text(M::getLeft(m)), "20 0 0 0 20 0 0 0 20 ");
    Matrix3D above;
    // Looking straight up is the special case: the direction is the usual upward axis itself, so
    // another one is needed. The matrix then takes z as its upper side.
    M::lookAt(above, 0, 5, 0);
    EXPECT_EQ(text(M::getDir(above)) + text(M::getUp(above)), "0 10 0 0 0 10 ");
    // The first move goes along the matrix's own z axis, which points to x with length 2: x goes
    // from 1 to 3. The second, with false, goes along the x of the world to 4. The third adds 2 to
    // y, which gives (4, 4, 3).
    M::translateZ(m, 1);
    M::translateX(m, 1, false);
    M::translateAxis(m, 2, Vector3D{0, 1});
    EXPECT_EQ(text(M::getPosition(m)), "40 40 30 ");
    // Turns around the origin and not in place, so the position moves, too: (4, 4, 3) becomes (3,
    // 4, -4), because x takes the old z and z takes the negative old x.
    M::rotateY(m, 90, false, Vector3D{});
    EXPECT_EQ(text(M::getPosition(m)), "30 40 -40 ");
    M::setNormalOrientation(m, Vector3D{1});
    EXPECT_EQ(text(M::getUp(m)), "20 0 0 ");
    M::rotateZ(turned, 90);
    EXPECT_EQ(text(M::transformVector(turned, Vector3D{1})), "0 10 0 ");
    // decompose() gives angles in radians: 90 degrees are 1.5708. As a quaternion the same turn
    // has z = sin(45°), the root of 0.5. getRotation() below answers in degrees.
    EXPECT_NEAR(M::decompose(turned)[1][2], 1.5708, 1e-3);
    EXPECT_NEAR(M::decompose(turned, "axisAngle")[1][3], 1.5708, 1e-3);
    EXPECT_NEAR(M::decompose(turned, "quaternion")[1][2], std::sqrt(.5), 1e-5);
    Matrix3D half;
    M::interpolateTo(half, turned, .5);
    EXPECT_EQ(std::lround(M::getRotation(half)[2]), 45);
    M::resetRotation(half);
    // Before the reset this was the cosine of 45 degrees, about 0.71. Without a turn it is 1.
    EXPECT_NEAR(half[0], 1, 1e-5);
    EXPECT_TRUE(M::equal(m, m) && !M::equal(m, turned));
    EXPECT_NEAR((M::buildOrthoProjection(0, 10, 0, 10, 0, 1) * Vector3D{10, 0, 1, 1})[0], 1, 1e-5);
}

// Text and pictures can be appended to a text field, and letters can be replaced by pictures.
TEST_F(Uncalled, TextsGoOnAndHavePicturesForLetters) {
    auto& field = screen.add<TextField>("", "SimSun", 20, 0xFFFFFF);
    field.htmlText("<a href='event:x'>甲</a>");
    field.appendText("乙");
    EXPECT_EQ(field.text(), "甲乙");
    // At size 20 a character is about 20 wide, so x = 30 lies on the second one. Text that is
    // appended after a link therefore belongs to the link.
    EXPECT_EQ(field.linkAt(30, 10), "event:x");
    double before = field.getTextWidth();
    field.appendImg(make<GameObject3D>(), 20);
    EXPECT_NEAR(field.getTextWidth(), before + 20, 1);
    // The field must go before color() is asked below, because its white letters would count as
    // "r".
    field.removeSelf();

    Pixels strip{40, 40, many(greenPixel, 40 * 40)};
    CharPictures::addBmdFont(std::make_shared<TextureSet>(strip), "天地玄黄");
    EXPECT_EQ(CharPictures::find(U'黄', 20)->x, 25);
    auto& names = screen.add<Text>(20);
    auto name = make<TextLine>("天");
    names.addText(name);
    // The strip is green all over, so green at this place shows that the letter came from the
    // picture and not from the font.
    EXPECT_EQ(color(), "g");
    // The log entry comes from the call in the next line, so it must be announced before.
    expectLog("bmd null");
    CharPictures::addBmdFont(nullptr, "宇");
}

// Layouts of components, and properties of buttons, lists and bars that no window of the game sets.
TEST_F(Uncalled, ComponentsDoMore) {
    std::vector<Node3D*> nodes;
    for (int i = 0; i < 4; ++i) nodes.push_back(&screen.add<UIBase3D>());
    UILayout::doGridLayout(nodes, 5, 6);
    // Three cells of 100 stand in a row from x = 5, so the third is at 5 + 2 * 100 = 205. The
    // fourth begins the second row at y = 6 + 100 = 106.
    EXPECT_TRUE(nodes[3]->x() == 5 && nodes[3]->y() == 106 && nodes[2]->x() == 205);
    UILayout::doHLayout(nodes, 1, 2, 10);
    // The last number is the step from one component to the next, whatever their width: 1 + 3 * 10
    // = 31.
    EXPECT_TRUE(nodes[3]->x() == 31 && nodes[3]->y() == 2);
    UILayout::doVLayout(nodes, 1, 2, 10);
    EXPECT_TRUE(nodes[3]->x() == 1 && nodes[3]->y() == 32);

    auto& box = screen.add<CheckBox>("1", "x");
    double x = box.uilabel->x(), y = box.uilabel->y();
    box.labelMarginNew({5, 7, 2, 3});
    box.selected(true);
    // The label moves by the difference between the two pairs of margins: 5 - 2 = 3 and 7 - 3 = 4.
    EXPECT_TRUE(box.uilabel->x() == x + 3 && box.uilabel->y() == y + 4)
        << "the margins of the selected state count now";
    auto& bar = screen.add<ProgressBar>();
    bar.uilabel.setSize(100, 30);
    bar.updatelabelY();
    bar.setLabelOffy(2);
    EXPECT_EQ(bar.uilabel.y(), 7);
    auto& rows = screen.add<List>();
    EXPECT_TRUE(rows.set("isNeedMouseGesture", "true"));
    rows.receive({UIEvent::rollOver});
    rows.receive({UIEvent::rollOut});
    auto& tab = screen.add<Tab>();
    for (int i = 0; i < 2; ++i) tab.addItem(make<Button>("", "x"), false);
    for (const auto& item : tab.items()) item->width(50);
    for (const char* style : {"labelStroke", "labelSize", "labelBold", "labelMargin"}) EXPECT_TRUE(tab.set(style, "1"));
    tab.space(4);
    // The second button stands behind the first one with its width of 50 and the space of 4.
    EXPECT_EQ(tab.items()[1]->x(), 54);

    // A plain component takes the place of the real effect, since the test asks only whether a
    // child with the right name was added.
    Instead effects(ObjFilterUtil::makeEffect, [](const auto&) -> std::shared_ptr<Node3D> { return make<UIBase3D>(); });
    auto& button = screen.add<Button>("", "x");
    ObjFilterUtil::addEffect2(button, true);
    EXPECT_TRUE(button.getChildByName("tanbao_kuang"));

    auto list = StringUtils::fillArray({1, 2, 3}, "true,a");
    // The text replaces as many values as it has parts: "true" becomes a bool and "a" stays text.
    // The third value has no part and keeps its default of 3.
    EXPECT_TRUE(list[0].b() && list[1].s() == "a" && list[2].i() == 3);
    EXPECT_EQ(StringUtils::rectToString({1, 2.5, 3, 4}), "1,2.5,3,4");
}

// Listeners for the buttons of a window, for explanations and for drawn components. Then a component with a class of
// the package.
TEST_F(Uncalled, WindowsAndTipsAreHeard) {
    Owner hears;
    std::string heard;
    auto window = make<Dialog>();
    window->setSize(200, 200);
    auto& ok = window->add<Button>("1", "ok");
    // The name is what arrives in the closeHandler: the click goes from the button to the window,
    // onClick() closes it, and the handler gets "ok".
    ok.name = "ok";
    ok.setSize(100, 100);
    window->addEventListener(UIEvent::click, window->then(&Dialog::onClick));
    window->closeHandler(hears.then([h = &heard](const std::string& type) { *h += type; }));
    window->popup();
    frame(2);
    tap(ok);
    EXPECT_EQ(heard, "ok");

    auto tip = hears.then([h = &heard] { *h += " tip"; });
    auto& part = screen.add<Button>("1", "x");
    part.setSize(100, 100);
    part.addEventListener(UIEvent::showTip, tip);
    frame(2);
    tap(part);
    // The data of this event can be a function instead of a text. It is then called, which adds
    // the second " tip"; the first one came from the tap on the component.
    UIMouseMgr::stage.send(UIEvent::showTip, tip);
    EXPECT_EQ(heard, "ok tip tip");
    hears.addEvent(Events::renderCompleted, [h = &heard] { *h += " drawn"; });
    // The new label and the new state fall into the same frame, and " drawn" is expected just
    // once.
    part.label("y");
    part.receive({UIEvent::rollOver});
    frame();
    EXPECT_EQ(heard, "ok tip tip drawn");

    struct Own : Box {};
    // The class must be entered and its names registered before the View is built, because the
    // layout asks for them by name.
    enterClass(classOf<Own>);
    ViewBuilder::registerComponent("Own", "Own");
    ViewBuilder::registerViewRuntime("own", "Own");
    Layouts::add("test/owns.xml", "<View><Own var='a'/><Box var='b' runtime='own'/></View>");
    View owns("owns");
    // "a" gets the class through its tag. "b" is written as a Box and becomes an Own through its
    // `runtime`.
    EXPECT_TRUE(dynamic_cast<Own*>(owns.getComp("a")) && dynamic_cast<Own*>(owns.getComp("b")));
    Malert small("text", {}, {}, {});
    EXPECT_EQ(small.getChildAt(1)->x(), (StageObj::startWidth - 383) / 2.);
}

struct PackageUncalled : Kit {};

// Double taps and callbacks of slots, and the classes that show attributes, figures and flying items.
TEST_F(PackageUncalled, SlotsAndFiguresDoMore) {
    auto& grid = screen.add<BaseBoxpanel>(3, 2);
    grid.changelen(2, 2);
    grid.setData({std::make_shared<PropsVO>(210200001), std::make_shared<SkillVO>()});
    // The panel now has 2 * 2 = 4 slots instead of 3 * 2. Of the two things in them, getUserLen()
    // counts one.
    EXPECT_TRUE(grid.getitemArr().size() == 4 && grid.getUserLen() == 1);
    Owner hears;
    std::string heard;
    grid.setDoubleClick(hears.then([h = &heard](Basebox* slot) { *h += std::to_string(slot->index); }));
    frame(2);
    tap(*grid.getitemArr()[0]);
    tap(*grid.getitemArr()[0]);
    // Two taps on the same slot call the handler once, with the index 0 of that slot.
    EXPECT_EQ(heard, "0");
    auto& slot = screen.add<Itembox>();
    slot.setPosition(400, 0);
    slot.drawBackCallStart = hears.then([h = &heard] { *h += "("; });
    slot.drawBackCallEnd = hears.then([h = &heard] { *h += ")"; });
    seconds(1);
    tap(slot);
    EXPECT_EQ(heard, "0()");
    slot.receive({.type = UIEvent::click, .control = true});
    EXPECT_TRUE(slot.isCtrl && !slot.isShift);

    auto& bag = screen.add<ListItemPanel>("", ListItemPanel::Look{5, 10});
    frame(2);
    // A number behind the last cell gives no point, so a caller must check the result before using
    // it.
    EXPECT_TRUE(bag.getCellPoint(6)->y > 70 && !bag.getCellPoint(999));
    EquipVO sword(101100002);
    sword.reglvl = 3;
    EXPECT_EQ(getEquptPart(sword).i("reglvl"), 3);
    EXPECT_TRUE(getEquptPart(sword).i("maxReglvl") > 0 && getEquptPart(sword)["partProper"].size());

    auto &name = screen.add<Label>(), &value = screen.add<Label>();
    ProTextShow show;
    show.setArr(std::vector{&name}, std::vector{&value});
    show.setProt(std::vector<Value>{100}, 1);
    // Both labels together say just "100", so setProt() writes no name. setProtName() below does.
    EXPECT_EQ(name.text() + value.text(), "100");
    show.setProtName(std::vector<Value>{200}, 1);
    EXPECT_TRUE(!name.text().empty() && value.text() == "200");

    auto& figure = screen.add<UserViewer>();
    figure.setShowMoble("u1", "101100002", "wings");
    figure.setData(nullptr);
    ToolFlyUtlis::flyArr({{grid.getitemArr()[0]->icon(), {}, {10, 10}, true}},
                         hears.then([h = &heard] { *h += " landed"; }));
    seconds(1);
    EXPECT_EQ(heard, "0() landed");
    EXPECT_EQ(getTishiClip("quan", 5, 2)->name, getTishiClip("png.comp.clip_hongdian", 5, 2)->name);
}

// Stars in two colours, animations that are deleted when nobody uses them, and questions about the device.
TEST_F(PackageUncalled, StarsAnimationsAndSoundsDoMore) {
    auto& stars = screen.add<Regxing>("png.comp.xing1", "png.comp.xing2");
    stars.show(1, 2, 3);
    std::string skins;
    for (const auto& star : stars.children()) skins += static_cast<Image&>(*star).skin() + " ";
    // The three numbers are limits and not amounts: stars up to 1 have the first skin, up to 2 the
    // second one, and up to 3 that of an empty star. That makes three stars, not six.
    EXPECT_EQ(skins, "png.comp.xing1 png.comp.xing2 png.comp.tipsxinghui ");

    auto& animations = AnmationdataManger::Instance();
    auto shown = animations.getAnmationData("player", "shown", 0);
    // A weak pointer doesn't keep the data alive. purge() may therefore delete "unseen", while
    // `shown` holds its own data, which must then be returned again and not loaded anew.
    std::weak_ptr<ActionData> unseen = animations.getAnmationData("player", "unseen", 0);
    animations.purge();
    EXPECT_TRUE(unseen.expired() && animations.getAnmationData("player", "shown", 0) == shown);

    auto& sounds = NewSoundControl::getInstance();
    EXPECT_FALSE(sounds.isPlayerRecord("never"));
    sounds.closeRecord("never");
    EXPECT_NE(DeviceUtils::getMetris(), "");
    EXPECT_GT(DeviceUtils::getTime(), 0);
}

// Actions that a package can send to the channel, the publisher's part of the app.
TEST_F(PackageUncalled, TheChannelTakesMoreActions) {
    // Static, so that the function below can use it without a capture. It outlives the test, hence
    // the clear() before use.
    static std::string asked;
    asked.clear();
    ChannelSdk::asked = [](const Value& action) { asked += toJson(action); };
    PayExtension::onActivityResult(0, 0, nullptr);
    PayExtension::SelectServer();
    PayExtension::createRole("5", "a", "1", 1);
    ChannelSdk::asked = nullptr;
    // A null intent is sent as null, an action without values has no "params", and the vocation 1
    // is sent by its name.
    EXPECT_EQ(asked, R"({"action":"onActivityResult","params":{"requestCode":0,"resultCode":0,"intent":null}})"
                     R"({"action":"CHOSE_SERVER"})"
                     R"({"action":"pay_function_create_role","params":{"roleId":"5","userName":"a","zoneId":"1",)"
                     R"("vocation":"战士"}})");
}

// Windows that a package adds, and the window that shows where an item can be got.
TEST_F(PackageUncalled, PanelsOpenInOtherWays) {
    App::init({});
    auto own = make<Dialog>();
    own->setSize(100, 100);
    UIopenManager::addDiaog("own", own);
    own->show();
    EXPECT_TRUE(UIopenManager::isOpen("own"));
    TweenFlyControl::tweenDialogCenter(*own, {.alpha = 1});
    seconds(1);
    // The seconds before let the movement end. With a stage 1280 wide the window of 100 then
    // stands at (1280 - 100) / 2 = 590.
    EXPECT_EQ(own->x(), (StageObj::stageWidth() - 100) / 2);

    std::string shown;
    App::tip->defaultTipHandler = own->then([s = &shown](const std::string& text) { *s = text; });
    // The text holds a backslash and an n as two characters, the way a line break is written in
    // data. The handler must get a real line break.
    UIMouseMgr::stage.send(UIEvent::showTip, std::string("a\\nb"));
    EXPECT_EQ(shown, "a\nb");

    UIopenManager::Open({"CangbaotuAward", 0, MenuParams::OPEN});
    EXPECT_FALSE(UIopenManager::isOpen("CangbaotuAward")) << "without items the window stays closed";
    UIopenManager::Open({"CangbaotuAward", 0, MenuParams::OPEN, std::vector<ItemCount>{{210200001, 2}}});
    EXPECT_TRUE(UIopenManager::isOpen("CangbaotuAward"));
    UIopenManager::Open({"paodian", 0, MenuParams::OPEN});
    EXPECT_FALSE(UIopenManager::isOpen("paodian")) << "this window can't be opened alone";

    auto &button = screen.add<Button>("1", "x"), &target = screen.add<Button>();
    auto& ways = session<KuaiSuGouMaiView>();
    ways.addBtn(button, target, "baoshi");
    ways.clickBtn(button);
    frame(2);
    EXPECT_TRUE(ways.isPopup());
    // The window is about this target. Once the target has left the screen, the next frames must
    // close the window, too.
    target.removeSelf();
    frame(2);
    EXPECT_FALSE(ways.isPopup());
}

// The chosen role stays the same when the list of roles is sorted.
TEST_F(PackageUncalled, TheLoginKnowsTheChosenOne) {
    // The cast to a reference throws if the connection is of another class, so the test fails here
    // and not later.
    auto& net = dynamic_cast<GateNet&>(*ConnectionManager::getManager());
    net.getRoleList() = {{.id = 5, .nickname = "a"}, {.id = 6, .nickname = "b"}};
    EXPECT_FALSE(net.getSelectedRoleVO());
    net.selectRole(1);
    std::ranges::reverse(net.getRoleList());
    // "b" was chosen at index 1 and stands at index 0 after the reversal. A choice remembered by
    // its index would now give "a".
    EXPECT_EQ(net.getSelectedRoleVO()->nickname, "b");
    net.setSound(false);
    EXPECT_EQ(Setting::volume, 0);
    // The volume is shared by the whole program, so the sound is switched on again for what runs
    // afterwards.
    net.setSound(true);
}

struct UncalledFiles : OwnFolders {};

// Files can be written in another encoding, and text can be appended.
TEST_F(UncalledFiles, HaveOtherLettersAndMoreAtTheirEnd) {
    std::string file = root + "/text";
    // The order counts, since both others add to the file that the first call writes. && stops at
    // the first failure. Only the first text is in GB2312, where 剑 is BD A3; the last one stays
    // UTF-8.
    EXPECT_TRUE(writeString(file, "剑", "gb2312") && appentByte(file, "!") && appendString(file, "剑"));
    EXPECT_EQ(readFile(file), "\xBD\xA3!剑");
    // Latin-1 has no such character, so writing must report a failure.
    EXPECT_FALSE(writeString(file, "剑", "latin1"));
    EXPECT_EQ(ATFDecoder(writeATF({4, 2, many(redPixel, 8)})).toString(),
              "cubemap:false\nreserved:255\nversion:3\nformat:1(RGBA8888)\nwidth:4\nheight:2\ncount:1");
    // 0x11 switches to AMF3, 0x06 means a string, and 0x03 is its length 1, shifted by one bit
    // with the lowest bit set. The literal is in two parts, because "\x03a" would be read as one
    // longer hexadecimal number.
    EXPECT_EQ(LoaderManager::writeAMF(Value("a")),
              "\x11\x06\x03"
              "a");
}

// GetOS opens a page in the browser. The browser's request says which system and graphics device the phone has.
TEST(GetOS, ReadsWhatTheBrowserSays) {
    auto probe = make<GetOS>();
    Owner hears;
    bool isComplete = false;
    probe->complete = hears.then([c = &isComplete] { *c = true; });
    Socket browser;
    // Instead of opening a page, the test connects a socket of its own to the port and plays the
    // browser.
    probe->start([&](const std::string&) { browser.connect("127.0.0.1", GetOS::port, std::chrono::seconds(5)); });
    bool isSent = false;
    EXPECT_TRUE(patiently(
        [&] { return isComplete; },
        [&] {
            browser.poll();
            // poll() must first bring the connection to its end. The flag keeps the request from
            // being sent again in each further round.
            if (browser.state() == Socket::Connected && !isSent) {
                browser.send(
                    "GET /?r=Some%20GPU&v=Maker HTTP/1.1\r\nUser-Agent: B (Linux; Android 12.1; Phone)\r\n\r\n");
                isSent = true;
            }
            // No frames are drawn in this test, so the clock and the timers are moved on by hand
            // in each round.
            CacheTimer::stamp(CacheTimer::time + 16);
            TimerManager::pass();
        }));
    // %20 in the query becomes a space. The name of the system is the part behind the last
    // semicolon of the User-Agent and keeps its leading space, which is the one before "Phone". Of
    // the version 12.1 only 12 counts.
    EXPECT_EQ(GetOS::gpuinfo["r"] + GetOS::gpuinfo["v"] + GetOS::systemName, "Some GPUMaker Phone");
    EXPECT_EQ(GetOS::androidVersion(), 12);
}

}  // namespace
