// What scripts call on components, besides what ScriptClass.cpp has to know more for.
#include "engine/text/TextField.h"
#include "script/Offer.h"
#include "velm/Clip.h"
#include "velm/Dialog.h"
#include "velm/DialogManager.h"
#include "velm/FrameClip.h"
#include "velm/LayoutBox.h"
#include "velm/List.h"
#include "velm/Panel.h"
#include "velm/ScrollBar.h"
#include "velm/Slider.h"
#include "velm/Tab.h"
#include "velm/TextArea.h"
#include "velm/UIButton.h"
#include "velm/UIClipText.h"
#include "velm/UILoader.h"
#include "velm/UIMouseMgr.h"
#include "velm/UIProgressBar.h"

namespace {

// Binds the names that scripts call to C++ functions. An entry holds a member pointer where the
// script's arguments fit as they are. Otherwise it holds a lambda whose first parameter is the
// component, which turns null, missing or loosely typed arguments into what the C++ method takes
// and then forwards the call. Values after a function line up with its last parameters, as true
// does with autoLayOut in delItem.
constexpr auto byItself = [](UIBase3D&) {};  // the game has done it already
// The part of this name, when it is of this kind.
template <class Part> UIBase3D* partOf(View& view, std::string name) { return dynamic_cast<Part*>(view.getComp(name)); }

// The number passes to index() and back without an offset, so scripts and C++ count frames from
// the same start.
const OfferProperty counted(
    "frame", [](FrameClip& clip) { return clip.index(); }, [](FrameClip& clip, int frame) { clip.index(frame); });
// A name may occur more than once, told apart by the class it belongs to: "close" exists for
// DialogManager and for Dialog, "scrollTo" for TextArea, List and Panel.
const OfferMember componentMethods[] = {
    {"onClick",
     [](Dialog& window, ScriptValue event) {
         // Only the target is taken over from the script's event. The type is click whatever that
         // event says, and its other fields don't reach the window.
         window.onClick({.type = UIEvent::click, .hit = fromScript<UIBase3D*>(event.get("target"))});
     }},
    {"setUVRect", &Image::setUVRect},
    {"setBlendMode", &Image::setBlendMode},
    {"load",  // an address, or a request with one
     [](UILoader& picture, ScriptValue request) {
         // "a.png" and {url: "a.png"} load the same picture. Whatever else a request object holds
         // is dropped.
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
         // The node takes a reference, so a null child must stop here. The order then stays as it
         // was.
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
    {"scrollTo", [](TextArea&, int) {}},  // it shows where he types
    {"updateScale", byItself},
    {"userDrag", byItself},
    {"setViewData", [](UIBase3D& part, Value data) { part.viewData = data; }, nullptr},
    {"show",
     [](Dialog& window, std::optional<bool> closeOther, ScriptValue, std::optional<int> index) {
         // An argument that is left out keeps the window's present setting, while an explicit
         // false replaces it.
         window.closeOther = closeOther.value_or(window.closeOther);
         // Presence counts here, not truth: an index of 0 is stored, and a missing one leaves the
         // old index.
         window.index = index.value_or(window.index);
         // It gets no arguments, so both fields must be set before this call.
         window.show();
     }},
    {"close",
     [](DialogManager& windows, Dialog* window) {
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
         auto* target = fromScript<Node3D*>(event.get("dropTarget"));
         // Without a drop target the list isn't asked, and the script gets -1.
         return target ? list.getDropIndex(*target) : -1;
     }},
    {"addItem", &List::addItem<Value>},
    {"addItemAt", &List::addItemAt<Value>},
    {"deleteItem", &List::deleteItem<Value>},
    {"changeItem", &List::changeItem<Value>},
    {"setScroll", &ScrollBar::setScroll},
    {"setTishiClip",
     [](ScrollBar& bar, Clip* clip) {
         // The bar holds the clip only weakly, so something else must keep it alive. Passing null
         // leaves an earlier clip in place. The clip's frame first changes when the bar next
         // settles a value.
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
         if (item) group.delItem(*item, autoLayOut);
     },
     true},
};

}  // namespace
