// The properties and methods of components that scripts can use.
#include "engine/text/TextField.h"
#include "script/Offer.h"
#include "velm/CheckBox.h"
#include "velm/Clip.h"
#include "velm/Dialog.h"
#include "velm/DialogManager.h"
#include "velm/FrameClip.h"
#include "velm/Group.h"
#include "velm/Image.h"
#include "velm/items.h"
#include "velm/LayoutBox.h"
#include "velm/List.h"
#include "velm/PackMgr.h"
#include "velm/Panel.h"
#include "velm/Properties.h"
#include "velm/scripts/scripted.h"
#include "velm/ScrollBar.h"
#include "velm/Slider.h"
#include "velm/Tab.h"
#include "velm/TextArea.h"
#include "velm/TextInput.h"
#include "velm/TipManager.h"
#include "velm/UIButton.h"
#include "velm/UIClipText.h"
#include "velm/UILabel.h"
#include "velm/UILoader.h"
#include "velm/UIMouseMgr.h"
#include "velm/UIProgressBar.h"
#include "velm/ViewStack.h"

namespace {

// For methods that scripts call, but that have nothing to do, because the components do it by themselves.
constexpr auto byItself = [](UIBase3D&) {};
// The part with this name, or null if it doesn't exist or is of another class.
template <class Part> UIBase3D* partOf(View& view, std::string name) { return dynamic_cast<Part*>(view.getComp(name)); }

// Each name has a function that reads and one that writes. Because these properties can be read,
// CompiledObject::get() asks the text field itself and setProperty() keeps no copy of what a
// script wrote. A property without a reading function would show scripts their own last value
// instead.
const Properties<TextField> textProperties{{"text", &TextField::text, &TextField::text},
                                           {"htmlText", &TextField::htmlText, &TextField::htmlText},
                                           {"fontSize", &TextField::fontSize, &TextField::fontSize},
                                           {"underline", &TextField::underline, &TextField::underline},
                                           {"color", &TextField::color, &TextField::color},
                                           {"font", &TextField::font, &TextField::font},
                                           {"autoSize", &TextField::autoSize, &TextField::autoSize},
                                           {"wordWrap", &TextField::wordWrap, &TextField::wordWrap},
                                           {"leading", &TextField::leading, &TextField::leading},
                                           {"scrollV", &TextField::scrollV, &TextField::scrollV}};

// Scripts get a copy of the rectangle, or null when the node isn't clipped. Changing the copy
// doesn't move the clip: the script has to assign it to "scrollRect" again.
constexpr auto clipOf = [](Node3D& node) {
    const Rectangle* clip = node.scrollRect();
    return clip ? std::optional(*clip) : std::nullopt;
};
// Null takes the clip away, so a script can restore what it read from clipOf(), whether or not
// there was a clip.
constexpr auto clipTo = [](Node3D& node, std::optional<Rectangle> clip) {
    clip ? node.scrollRect(*clip) : node.removeScrollRect();
};

// The distances for the label of a CheckBox. They stand in the order in which labelMarginNew()
// takes them, which starts at the right.
struct Margins {
    double right, down, left, up;
};

// The width or height for an Image. Null and NaN remove a size that was set.
double sizeOf(const ScriptValue& given) { return given.isNothing() ? NAN : given.number(); }

constexpr auto textureSize = [](Image& picture) {
    // A picture without an asset gives a default Size instead of reading through a null pointer.
    // The result is a list of width and height, so a texture of 64 by 32 becomes [64, 32].
    auto size = picture.asset() ? PackMgr::textureSize(*picture.asset()) : PackMgr::Size();
    return std::vector<int>{size.width, size.height};
};
// Returns a function that switches the pages: tab.selectHandler = pages.setIndexHandler.
constexpr auto chooseIn = [](ViewStack& pages) {
    // Captures the script's view of the pages instead of a C++ reference, because a script may
    // keep the function longer than the pages exist. For a plain wrapper, which refers to its
    // object weakly, set() then does nothing.
    return scriptFunction([pages = scripted(pages)](const ScriptValue&, ScriptArgs& args) -> ScriptValue {
        // Goes through set(), as if the script had assigned "selectedIndex" itself. The first
        // argument is the index; further ones are ignored, and a call without arguments leaves the
        // page as it is.
        if (!args.empty()) pages.object()->set("selectedIndex", args[0]);
        return {};
    });
};

// Properties that scripts can read, and some of them also set. Those that layout documents can set are declared by
// Properties instead.
const OfferProperty ofParts[] = {
    {"name", [](UIBase3D& part) { return part.name; }},
    {"base", [](UIBase3D& part) { return &part; }},
    {"dataSource", [](UIBase3D& part) { return part.dataSource(); },
     [](UIBase3D& part, Value record) { part.dataSource(record); }},
    {"viewData", &UIBase3D::viewData},
    {"uirect", &UIBase3D::uirect},
    {"measureWidth", &UIBase3D::measureWidth},
    {"measureHeight", &UIBase3D::measureHeight},
    {"mouseX", &UIBase3D::mouseX},
    {"mouseY", &UIBase3D::mouseY},
    {"id", [](Node3D& node) { return node.id; }},
    {"parent", [](Node3D& node) { return node.parent(); }},
    {"scene", &Node3D::scene},
    {"children", &Node3D::children},
    {"numChildren", &Node3D::numChildren},
    {"scrollRect", clipOf, clipTo},
    {"textWidth", &UILabel::textWidth},
    {"textWidth", &UIClipText::textWidth},
    {"textWidth", &TextField::getTextWidth},
    {"textHeight", &UILabel::textHeight},
    {"textHeight", &TextField::getTextHeight},
    {"nativeText", [](UILabel& label) { return &label.nativeText; }},
    {"isHtml", [](UILabel& label) { return label.isHtml(); }},
    {"align", [](UILabel& label) { return label.nativeText.autoSize(); }},
    {"autoSize", [](UILabel& label) { return label.nativeText.autoSize(); }},
    {"wordWrap", [](UILabel& label) { return label.nativeText.wordWrap(); }},
    {"scrollV", [](UILabel& label) { return label.nativeText.scrollV(); }},
    {"textField", [](TextInput& field) { return &field; }},
    {"textType", [](TextInput& field) { return field.editable() ? "input" : "dynamic"; }},
    {"asset", [](Image& picture) { return picture.asset() ? std::optional(*picture.asset()) : std::nullopt; }},
    {"wh", textureSize},
    {"imageWidth", &Image::imageWidth},
    {"imageHeight", &Image::imageHeight},
    {"isPlaying", &UIClip::isPlaying},
    {"totalFrame", &UIClip::totalFrame},
    {"frame", [](FrameClip& clip) { return clip.index(); }, [](FrameClip& clip, int frame) { clip.index(frame); }},
    {"image", [](UIButton& button) { return &button.image; }},
    {"uilabel",
     [](UIButton& button) {
         // The label can still be null here. Setting an empty text first gives the button the
         // occasion to create it, so merely reading "uilabel" can change the button.
         if (!button.uilabel) button.label("");
         return button.uilabel;
     }},
    {"isDown", [](UIButton& button) { return button.isDown; }},
    {"isRollOver", [](UIButton& button) { return button.isRollOver; }},
    {"uilabel", [](UIProgressBar& bar) { return &bar.uilabel; }},
    {"bg", [](UIProgressBar& bar) { return &bar.bg; }},
    {"bar", [](UIProgressBar& bar) { return &bar.bar; }},
    {"direction", [](ScrollBar& bar) { return bar.vertical() ? "vertical" : "horizontal"; }},
    {"content", [](Panel& panel) { return &panel.content(); }},
    {"vScrollBar", &Panel::vScrollBar},
    {"hScrollBar", &Panel::hScrollBar},
    {"items", &Group::items},
    {"selection", [](Group& group) { return group.selection(); },
     [](Group& group, const UIBase3D* item) { item ? group.selection(*item) : group.selectedIndex(-1); }},
    {"items", &ViewStack::items},
    {"selection", &ViewStack::selection,
     [](ViewStack& pages, const UIBase3D* page) { pages.selectedIndex(page ? indexOf(pages.items(), *page) : -1); }},
    {"setIndexHandler", chooseIn},
    {"index", [](Dialog& window) { return window.index; }},
    {"tag", [](Dialog& window) { return window.tag; }},
    {"isPopup", &Dialog::isPopup},
    {"closeing", [](Dialog& window) { return window.closing || !window.isPopup(); }},
    {"isShowTips", [](TipManager&) { return TipManager::isShowTips; }},
};

// Whether the view is a page of a window. Views in the rows of lists are not, and neither are plain Views.
bool isPage(const View& view) {
    // Climbs from the view to the root. The loop ends at the nearest List, or with null when there
    // is none above.
    const Node3D* list = &view;
    while (list && !dynamic_cast<const List*>(list)) list = list->parent();
    bool isInRow = list != nullptr;
    // Compares the exact class, so a class derived from View counts as a page while a View itself
    // doesn't. A dynamic_cast couldn't tell the two apart.
    return typeid(view) != typeid(View) && !isInRow;
}
// Whether a script has added the window to another window, as one of its pages.
bool isInAnother(const Dialog& window) {
    // Looks for the nearest ancestor that is a View or the DialogManager, and skips boxes and
    // other containers between them. Whichever comes first decides.
    const Node3D* owner = window.parent();
    while (owner && !dynamic_cast<const View*>(owner) && !dynamic_cast<const DialogManager*>(owner))
        owner = owner->parent();
    // A window without a parent is in no other. One that stands in a box of a View gives true, and
    // one directly in the DialogManager gives false. If neither is found, `owner` is null, the
    // cast gives null too, and the result is true.
    return window.parent() && !dynamic_cast<const DialogManager*>(owner);
}
// Scripts set the "tag" of a page when the player chooses its tab. The page then gets the tag as its data, and is
// opened. For other views the tag is only a value that the script keeps there.
void chooseByTag(View& view, ScriptValue tag) {
    // Has to be tested before isPage(), which would also accept a class derived from Dialog and
    // then send the tag to the data source instead of to the window.
    if (auto* window = dynamic_cast<Dialog*>(&view)) {
        // Stored before opened() runs, so that the window's code finds the new tag there.
        window->tag = fromScript<std::any>(tag);
        // A window that the DialogManager shows just keeps the tag. It isn't opened a second time
        // by this assignment.
        if (isInAnother(*window)) window->opened();
    } else if (isPage(view)) {
        // For views that reach neither branch, nothing happens here. The script can still read its
        // tag, because callSetter() in CompiledObject.cpp stores values whose member isn't
        // readable. Dialogs do have a readable "tag", in ofParts.
        view.dataSource(fromScript<Value>(tag));
    }
}

// Properties that scripts can set, but not read.
const OfferProperty settable[] = {
    {"tag", nullptr, chooseByTag},
    {"width", nullptr, [](Image& picture, ScriptValue size) { picture.width(sizeOf(size)); }},
    {"height", nullptr, [](Image& picture, ScriptValue size) { picture.height(sizeOf(size)); }},
    {"labelMarginNew", nullptr,
     [](CheckBox& box, Margins by) {
         box.labelMarginNew({by.right, by.down, by.left, by.up});
     }},
    {"target", nullptr,
     [](ScrollBar& bar, UIBase3D* part) {
         // The bar takes a reference, so null can't be passed on. It leaves the present target in
         // place.
         if (part) bar.target(*part);
     }},
};
// The class of the first parameter tells which objects have a method, so a name can occur several
// times: "scrollTo" exists for TextArea, List and Panel. Values at the end of an entry stand in
// for arguments that a script leaves out, as 1, 1, 1 do for setScale().
const OfferMember methods[] = {
    {"onClick",
     [](Dialog& window, ScriptValue event) {
         // Builds a new click event and takes over nothing but the target. Other fields of the
         // script's event don't reach the window.
         window.onClick({.type = UIEvent::click, .hit = fromScript<UIBase3D*>(event.get("target"))});
     }},
    {"setUVRect", &Image::setUVRect},
    {"setBlendMode", &Image::setBlendMode},
    {"load",  // takes an address, or an object with the address in "url"
     [](UILoader& picture, ScriptValue request) {
         // Both forms end in the same call: load("a.png") passes the text itself, and load({url:
         // "a.png"}) passes the member "url".
         picture.load(fromScript<std::string>(request.object() ? request.get("url") : request));
     }},
    {"getComp", &View::getComp},
    {"getClip", partOf<UIClip>},
    {"getButton", partOf<UIButton>},
    {"getLabel", partOf<UILabel>},
    {"getImage", partOf<Image>},
    {"getProgressBar", partOf<UIProgressBar>},
    {"getChildIndex", [](Node3D& node, const Node3D* child) { return child ? node.getChildIndex(*child) : -1; }},
    {"setChildIndex",
     [](Node3D& node, Node3D* child, int index) {
         // Null is ignored here, while getChildIndex() answers it with -1.
         if (child) node.setChildIndex(*child, index);
     }},
    {"setPosition", &Node3D::setPosition, 0, 0, 0},
    {"addPosition", &Node3D::addPosition, 0, 0, 0},
    {"setRotation", &Node3D::setRotation, 0, 0, 0},
    {"addRotation", &Node3D::addRotation, 0, 0, 0},
    {"setScale", &Node3D::setScale, 1, 1, 1},
    {"getChildAt", &Node3D::getChildAt},
    {"getChildByName", &Node3D::getChildByName},
    {"setSize", &UIBase3D::setSize},
    {"initItems", &UIBase3D::initItems},
    {"updateLayout", &UIBase3D::updateLayout},
    {"createChildren", byItself},
    {"updateInput", byItself},
    {"setTextVis", [](TextInput& field, bool isRead) { isRead ? field.blur() : field.focus(); }},
    {"scrollTo", [](TextArea&, int) {}},  // has no effect: a text area always shows its caret
    {"updateScale", byItself},
    {"userDrag", byItself},
    {"setViewData", [](UIBase3D& part, Value data) { part.viewData = data; }, nullptr},
    {"show",
     [](Dialog& window, std::optional<bool> closeOther, ScriptValue, std::optional<int> index) {
         // Arguments that are left out keep the window's earlier values: after show(true), a plain
         // show() still closes the others. In contrast, dialogManager.show(window) in children.cpp
         // resets `closeOther` to false. Both fields are set before show(), which can then rely on
         // them. The third argument is accepted but has no effect.
         window.closeOther = closeOther.value_or(window.closeOther);
         window.index = index.value_or(window.index);
         window.show();
     }},
    {"close",
     [](DialogManager& windows, Dialog* window) {
         // Null closes nothing. It doesn't mean all windows, for which scripts have
         // removeAllChild().
         if (window) windows.close(*window);
     }},
    {"toBottom",
     [](DialogManager& windows, Node3D* window) {
         if (window) windows.toBottom(*window);
     }},
    {"showMask", &DialogManager::showMask},
    {"popup", [](Dialog& window, bool, double alpha) { window.popup(alpha); }, false, .4},
    {"close", [](Dialog& window, std::optional<std::string> type) { window.close(type.value_or("")); }},
    {"refresh", &List::refresh},
    {"refresh", &Panel::refresh},
    {"refresh", &LayoutBox::refresh},
    {"changeItems", &LayoutBox::changeItems},
    {"scrollTo", &List::scrollTo, 0},
    {"scrollToIndex", &List::scrollToIndex},
    {"getCell", &List::getCell},
    {"getDropIndex",
     [](List& list, ScriptValue event) {
         // The event is a script's object, so its target has to be converted to a node first. If
         // there is none, the result is -1, which can't be mistaken for a row.
         auto* target = fromScript<Node3D*>(event.get("dropTarget"));
         return target ? list.getDropIndex(*target) : -1;
     }},
    {"addItem", &List::addItem<Value>},
    {"addItemAt", &List::addItemAt<Value>},
    {"deleteItem", &List::deleteItem<Value>},
    {"changeItem", &List::changeItem<Value>},
    {"setScroll", &ScrollBar::setScroll},
    {"setTishiClip",
     [](ScrollBar& bar, Clip* clip) {
         // Null keeps the clip that was set before; it doesn't remove it.
         if (clip) bar.setTishiClip(*clip);
     }},
    {"setSlider", &Slider::setSlider},
    {"setSkin", &UIClipText::setSkin},
    {"_render", [](UIClipText& text) { text.textWidth(); }},
    {"appendText", &TextField::appendText},
    {"getTextWidth", &TextField::getTextWidth},
    {"getTextHeight", &TextField::getTextHeight},
    {"getCharBoundaries", &TextField::getCharBoundaries},
    {"play", &UIClip::play},
    {"stop", &UIClip::stop},
    {"gotoAndStop", &UIClip::gotoAndStop},
    {"gotoAndPlay", &UIClip::gotoAndPlay},
    {"playFromTo", [](UIClip& clip, int from, int to,
                      std::optional<Callback> complete) { clip.playFromTo(from, to, complete.value_or(Callback())); }},
    {"scrollTo", &Panel::scrollTo, 0, 0},
    {"updatelabelY", &UIProgressBar::updatelabelY},
    {"setLabelOffy", &UIProgressBar::setLabelOffy},
    {"delItem",
     [](Group& group, UIBase3D* item, bool autoLayOut) {
         // Null removes nothing and also skips the layout. Otherwise the group arranges its items
         // again unless the script passes false, as with "addItem" in children.cpp.
         if (item) group.delItem(*item, autoLayOut);
     },
     true},
};

}  // namespace
