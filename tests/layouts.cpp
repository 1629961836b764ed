#include "interface.h"
#include "log.h"
#include "velm/Button.h"
#include "velm/HBox.h"
#include "velm/VBox.h"
#include "velm/ViewBuilder.h"

namespace {

struct LayoutsTest : Interface {
    // The build generates classes like this one from layouts: each part of the layout is a member.
    struct Screen : View {
        explicit Screen(const char* layout) : View(layout) {}
        Button& ok = View::part("ok");
    };
    // Adds a screen with this layout.
    Screen& build(const std::string& xml) {
        Layouts::add("test/tried.xml", xml);
        return screen.add<Screen>("tried");
    }
};

// Packages can have older layouts, which lack some parts. The member for such a part is a button that isn't shown, so
// that the code of the screen still works.
TEST_F(LayoutsTest, AnOlderDocumentLeavesTheScreenAlive) {
    expectLog("layout tried has no Button ok");
    Screen& screenWithoutButton = build("<View><Label var='ok'/></View>");
    screenWithoutButton.ok.label("x");
    EXPECT_FALSE(screenWithoutButton.ok.parent());

    // If a layout doesn't exist or isn't valid XML, the error is logged and the view stays empty.
    expectLog("no layout gone");
    screen.add<View>("gone");
    expectLog("test/tried.xml: byte");
    expectLog("no layout tried");
    build("<View><Button var='ok'></View>");
}

// A component or attribute that doesn't exist is logged and left out. The rest of the layout is used.
TEST_F(LayoutsTest, UnknownComponentsAndAttributesAreLoggedAndIgnored) {
    expectLog("layout tried: Button has no colour");
    expectLog("layout tried: Button x: \"left\" is no number");
    expectLog("layout tried: no component Buton");
    expectLog("no class Unknown");
    Screen& view = build(
        "<View><Buton/><View runtime='Unknown'/>"
        "<Button colour='1' x='left' y='7' width='120.7' var='ok' label='好'/></View>");
    EXPECT_EQ(view.ok.y(), 7);
    EXPECT_EQ(view.ok.label(), "好");

    // A layout that contains itself is logged, and isn't built without end.
    expectLog("within one another without end");
    Layouts::add("test/ring.xml", "<View><View runtime='game.ui.test.ringUI'/></View>");
    screen.add<View>("ring");
}

// If several buttons have the name "ok", the member `ok` is the last one. A button counts as later than the buttons in
// it.
TEST_F(LayoutsTest, OfTwoPartsWithOneNameTheLaterIsMeant) {
    Screen& view = build(
        "<View><Button var='ok' label='1'/><Box var='ok'/>"
        "<Button var='ok' label='2'><Button var='ok' label='3'/></Button></View>");
    EXPECT_EQ(view.ok.label(), "2");
}

// A VBox places its children below each other, an HBox side by side.
TEST_F(LayoutsTest, BoxesArrangeWhatIsInThem) {
    Layouts::add("test/boxes.xml",
                 "<View><VBox space='5' align='center'><Image skin='1' width='100' height='20'/>"
                 "<Image skin='1' width='60' height='30'/></VBox>"
                 "<HBox space='4' align='middle' autoWidth='true'><Image skin='1' x='50' width='30' height='40'/>"
                 "<Image skin='1' width='20' height='20'/></HBox></View>");
    View& view = screen.add<View>("boxes");
    frame();
    Node3D &column = *view.getChildAt(0), &row = *view.getChildAt(1);
    auto positionOf = [](const Node3D& box, int child) {
        const Node3D& node = *box.getChildAt(child);
        return std::pair(node.x(), node.y());
    };
    EXPECT_EQ(positionOf(column, 1), std::pair(20.0, 25.0)) << "centred below the first picture";
    EXPECT_EQ(column.height(), 55);

    // In a row the children are sorted by their x. The second picture has none, so it stands at the left.
    EXPECT_EQ(positionOf(row, 0), std::pair(24.0, 0.0));
    EXPECT_EQ(positionOf(row, 1), std::pair(0.0, 10.0));
    EXPECT_EQ(row.width(), 58) << "two pictures, and a gap behind each";

    column.getChildAt(0)->height(50);
    frame();
    EXPECT_EQ(positionOf(column, 1), std::pair(20.0, 55.0)) << "a child has become higher";
}

}  // namespace
