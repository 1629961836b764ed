/*
 * Lets scripts use the game's compiled components as if they were script objects. wrap() puts a
 * CompiledObject in front of a component, whose get() and set() look a name up among layout
 * variables, offered members, properties, methods and the fields that scripts have added.
 * CompiledClass stands for the classes, so that scripts can construct components and test for
 * them, and scripted() decides which object a script sees for a given component. The tables
 * between them adapt members, events and methods, and are filled by static objects. Listeners and
 * added fields are kept in the component's Extension, not in the wrapper, which may come and go.
 */
#include "velm/ScriptClass.h"

#include "base/lists.h"
#include "engine/text/TextField.h"
#include "script/Extension.h"
#include "script/names.h"
#include "script/Offer.h"
#include "script/Script.h"
#include "velm/App.h"
#include "velm/CheckBox.h"
#include "velm/Clip.h"
#include "velm/ComboBox.h"
#include "velm/Dialog.h"
#include "velm/DialogManager.h"
#include "velm/DragManager.h"
#include "velm/HBox.h"
#include "velm/items.h"
#include "velm/Label.h"
#include "velm/LayoutBox.h"
#include "velm/List.h"
#include "velm/Panel.h"
#include "velm/ProgressBar.h"
#include "velm/Properties.h"
#include "velm/RadioButton.h"
#include "velm/RadioGroup.h"
#include "velm/ScrollBar.h"
#include "velm/Slider.h"
#include "velm/Tab.h"
#include "velm/TextInput.h"
#include "velm/TipManager.h"
#include "velm/Tree.h"
#include "velm/UI3D.h"
#include "velm/UIClip.h"
#include "velm/UIClipText.h"
#include "velm/UILoader.h"
#include "velm/UIMouseMgr.h"
#include "velm/VBox.h"
#include "velm/ViewBuilder.h"
#include "velm/ViewStack.h"

#include <cxxabi.h>
#include <pugixml.hpp>
#include <typeindex>

namespace {

// Stands for a component in scripts. The reference to the component is weak, so the wrapper alone
// doesn't keep it alive. It does so only while `held` is set, which happens for what was made for
// a script or taken out by one. Once the component is gone, reading gives nothing, writing does
// nothing and has() says no.
struct CompiledObject : ScriptObject {
    explicit CompiledObject(std::shared_ptr<Owner> object) : object(object) {}
    ~CompiledObject() override;
    ScriptValue get(const std::string& name) override;
    void set(const std::string& name, const ScriptValue& value) override;
    bool has(const std::string& name) override;
    std::shared_ptr<Owner> handOver() override {
        // The component is locked before `held` is reset. The other way round, the last reference
        // could go before there is one to return.
        auto given = object.lock();
        held.reset();
        return given;
    }
    std::shared_ptr<Owner> behind() override { return object.lock(); }
    void release() override { held.reset(); }
    UIBase3D* part(const std::string& name) const;   // that a layout gives this variable
    UIBase3D* child(const std::string& name) const;  // behind all members: many a window has a button called "close"

    std::weak_ptr<Owner> object;
    std::string_view made;        // the name of its class, when a script has made it
    std::shared_ptr<Owner> held;  // what a script has made
    // Set when the component is added somewhere, or has a parent after a method was called on it.
    // forgetUnused() passes over wrappers without it, so what a script has just made and not shown
    // yet stays.
    bool wasShown = false;
};

// One wrapper for each component, so that a script that asks twice gets the same object. The key
// is a bare address, which a later object may get again. Therefore wrap() also checks whether the
// object of the wrapper it finds still lives.
auto& known = *new std::unordered_map<const Owner*, std::weak_ptr<CompiledObject>>;  // outlives the statics
// What was made for scripts, or added by them while it had no parent. leave() uses it to tell
// these nodes from those that the game has built in. owner_less compares the ownership and not the
// address, so an entry keeps its place in the set even after its object is gone.
std::set<std::weak_ptr<Owner>, std::owner_less<>> addedByScripts;

std::shared_ptr<CompiledObject> wrap(const std::shared_ptr<Owner>& object) {
    auto& there = known[object.get()];
    auto wrapped = there.lock();
    if (!wrapped || wrapped->object.expired()) there = wrapped = std::make_shared<CompiledObject>(object);
    return wrapped;
}

// What a script has made and shown it may show again. The script and its object hold each other: both go when nobody
// else has either of them.
void forgetUnused() {
    std::erase_if(addedByScripts, [](const auto& object) { return object.expired(); });
    // The scripts are collected here and released after the loop. Releasing one can destroy its
    // wrapper, whose destructor erases from `known`, and that must not happen while `known` is
    // being walked through.
    std::vector<std::shared_ptr<ScriptObject>> unused;
    for (const auto& [object, there] : known) {
        auto wrapped = there.lock();
        // Two references to the wrapper are expected, `wrapped` here and the one of the script
        // that extends it; a third means that somebody else uses it. The component must belong to
        // `held` alone, so one that still stands in a parent stays. An empty `held` has the count
        // 0 and drops out here too, before it is dereferenced.
        if (!wrapped || !wrapped->wasShown || wrapped.use_count() > 2 || wrapped->held.use_count() != 1 ||
            !Extension::isByScript(*wrapped->held))
            continue;
        const auto& script = Extension::of(*wrapped->held).script;
        if (auto* instance = dynamic_cast<DY*>(script.get()); instance && instance->isUnused())
            unused.push_back(script);
    }
    for (const auto& script : unused) script->release();
}

// Each name has a setter and a getter. Without the getter, CompiledObject::get() would pass the
// property over and look for a field that the script has stored.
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

// One listener for each thing that a component waits for: the next one takes its place.
Callback hear(Owner& part, const char* event, const ScriptValue& function) {
    auto& known = Extension::of(part).listeners[event];
    // Setting a handler to null empties the slot, and the component gets an empty callback in
    // place of the old one.
    if (function.isNothing()) return known.reset(), Callback();
    auto listener = ScriptListener::of(function);
    known = listener;
    return listener->then(&ScriptListener::called);
}

// In place of a text that is shown.
void tipBy(UIBase3D& part, const ScriptValue& function) {
    part.addEventListener(UIEvent::showTip, hear(part, "toolTip", function));
}

constexpr auto allRecords = [](List& list) {
    // The size of `all` is at the same time the number of the next row: for a list of three
    // records shownItem() is asked for 0, 1 and 2.
    ScriptArgs all;
    while (list.length() > std::ssize(all)) all.push_back(list.shownItem(static_cast<int>(all.size())));
    return all;
};

constexpr auto chooseRecord = [](List& list, Value record) {
    auto all = allRecords(list);
    // Records are compared by value after toValue() has converted each item. The first of several
    // equal ones is chosen, and a record that isn't in the list gives the index -1.
    auto at = std::ranges::find(all, record, toValue);
    list.selectedIndex(at == all.end() ? -1 : static_cast<int>(at - all.begin()));
};

// How many times its own height a list was scrolled, each once, for whoever asks the server for what comes next.
void tellPage(List& list) {
    auto& extension = Extension::of(list);
    // Rounded up, so that each height begun counts: in a list 400 high, an offset of 1 to 400 is
    // page 1, and 401 is page 2. The top is page 0 and isn't told. The last page told is kept in
    // `scrollIndex`, so moving within a page tells nothing new.
    double page = std::ceil(list.scrollBar()->value() / list.height());
    if (page == 0 || page == extension.own.get("scrollIndex").number()) return;
    extension.own.set("scrollIndex", page);
    // at() finds the listener because setScrollHandler() has entered it under this key before it
    // gave the list the callback that leads here.
    static_cast<ScriptListener&>(*extension.listeners.at("scroll")).run({page});
}

std::string layoutAt(std::string_view path) {  // "test/youjian.xml"
    // Takes what stands between the first slash and the last dot, so "a/b/c.xml" gives "b/c".
    // Without a slash find() returns npos, and npos + 1 is 0, so the name begins at the start.
    // Without a dot the count is larger than the rest, and substr() stops at the end.
    size_t begin = path.find('/') + 1;
    return std::string(path.substr(begin, path.rfind('.') - begin));
}

// A script may give any row of a tree or a list, by the name of its class or by its layout.
constexpr auto rowsBy = [](auto& list, ScriptValue row) {
    // A layout "test/row.xml" becomes the class name "rowUI", and any other text is taken as a
    // class name already. The list gets a function that holds a copy of the name, and the class is
    // looked up when that function is called, not here.
    std::string name = row.text();
    if (name.ends_with(".xml")) name = layoutAt(name) + "UI";
    list.itemRender([name] { return ViewBuilder({}, name, {}).runtimeInstance(name); });
};

// The tree's own records say what is open: tree.source[2].isOpen = true, and then tree.array = tree.source. A script's
// record holds the one in which it lies, and the tree its place.
constexpr auto sourceOf = [](Tree& tree) {
    // The converted records are kept in the tree's own fields. A script that changes one of them
    // and reads `source` again therefore finds its change, and fillTree() can recognize the list
    // when it comes back.
    ScriptMap& own = Extension::of(tree).own;
    if (!own.get("source").isUndefined()) return own.get("source");
    // After the conversion `nodeParent` is a row number. The loop puts the record itself in its
    // place, so 0 becomes a reference to the first record. recordsOf() does the reverse.
    ScriptValue records = toScript(tree.source());
    for (const ScriptValue& record : shapes::listOf(records)->items)
        if (ScriptValue parent = record.get("nodeParent"); parent.isNumber())
            record.object()->set("nodeParent", records.get(parent.text()));
    own.set("source", records);
    return records;
};
std::vector<Value> recordsOf(const ScriptValue& given) {
    // When nothing is given the tree gets an empty list.
    auto records = fromScript<std::optional<std::vector<Value>>>(given).value_or(std::vector<Value>());
    for (size_t i = 0; i < records.size(); ++i) {
        const ScriptArgs& all = shapes::listOf(given)->items;
        auto* parent = all[i].get("nodeParent").object();
        // Parents are found by identity, so two records with equal fields aren't mixed up. The
        // place found becomes the number that the tree expects: a parent that stands third gives
        // 2. A parent outside the list gives -1, and a record without a parent is left as it is.
        auto place = std::ranges::find(all, parent, &ScriptValue::object) - all.begin();
        if (parent) records[i].set("nodeParent", place < std::ssize(all) ? place : -1);
    }
    return records;
}
constexpr auto fillTree = [](Tree& tree, ScriptValue given) {
    auto records = recordsOf(given);
    // Getting its own list back means that the script may have changed `isOpen` in it. The tree
    // must then follow the records instead of its present state, so `keepOpenStatus` is switched
    // off for this one assignment and put back after it. With a new list the flag stays as it was.
    bool areItsOwn = given.object() && given.object() == sourceOf(tree).object();
    bool keeps = std::exchange(tree.keepOpenStatus, tree.keepOpenStatus && !areItsOwn);
    tree.array(std::move(records));
    tree.keepOpenStatus = keeps;
    Extension::of(tree).own.set("source", given);
};
constexpr auto readTree = [](Tree& tree, std::string xml) {
    // Forgets the converted records. Otherwise sourceOf() would go on returning those from before
    // this xml.
    Extension::of(tree).own.set("source", {});
    tree.xml(xml);
};

constexpr auto clipOf = [](Node3D& node) {
    const Rectangle* clip = node.scrollRect();
    // The rectangle is copied. Changing a field of the record that a script gets doesn't move the
    // clip; the script has to assign the record again.
    return clip ? std::optional(*clip) : std::nullopt;
};
constexpr auto clipTo = [](Node3D& node, std::optional<Rectangle> clip) {
    clip ? node.scrollRect(*clip) : node.removeScrollRect();
};

struct Margins {
    double right, down, left, up;
};

// Not a number, or nothing, gives a picture its own size back.
double sizeOf(const ScriptValue& given) { return given.isNothing() ? NAN : given.number(); }

using Members = std::map<std::string_view, std::vector<ScriptOffers::Member>>;
// Makes one table entry from functions for several classes. find() takes the first one that fits
// the object, so a function for a derived class has to stand before the one for its base.
template <class... F> std::vector<ScriptOffers::Member> each(F... f) { return {ScriptOffers::onEach(f)...}; }

// tab.selectHandler = pages.setIndexHandler
constexpr auto chooseIn = [](ViewStack& pages) {
    // The index goes through the script object of the pages and not directly to the ViewStack. A
    // script that extends the pages is told as well, and a wrapper whose pages are gone ignores
    // it.
    return scriptFunction([pages = scripted(pages)](const ScriptValue&, ScriptArgs& args) -> ScriptValue {
        if (!args.empty()) pages.object()->set("selectedIndex", args[0]);
        return {};
    });
};

// What scripts read and write besides the rows of Properties.
const Members readable = {
    {"name", each([](UIBase3D& part) { return part.name; })},
    {"dataSource", each([](UIBase3D& part) { return part.dataSource(); })},
    {"viewData", each([](UIBase3D& part) { return part.viewData; })},
    {"uirect", each([](UIBase3D& part) { return part.uirect; })},
    {"base", each([](UIBase3D& part) { return &part; })},
    {"id", each([](Node3D& node) { return node.id; })},
    {"parent", each([](Node3D& node) { return node.parent(); })},
    {"scene", each(&Node3D::scene)},
    {"children", each(&Node3D::children)},
    {"numChildren", each(&Node3D::numChildren)},
    {"scrollRect", each(clipOf)},
    {"measureWidth", each(&UIBase3D::measureWidth)},
    {"measureHeight", each(&UIBase3D::measureHeight)},
    {"mouseX", each(&UIBase3D::mouseX)},
    {"mouseY", each(&UIBase3D::mouseY)},
    {"textWidth", each(&UILabel::textWidth, &UIClipText::textWidth, &TextField::getTextWidth)},
    {"textHeight", each(&UILabel::textHeight, &TextField::getTextHeight)},
    {"nativeText", each([](UILabel& label) { return &label.nativeText; })},
    {"textField", each([](TextInput& field) { return &field; })},
    {"textType", each([](TextInput& field) { return field.editable() ? "input" : "dynamic"; })},
    {"isHtml", each([](UILabel& label) { return label.isHtml(); })},
    {"align", each([](UILabel& label) { return label.nativeText.autoSize(); })},
    {"autoSize", each([](UILabel& label) { return label.nativeText.autoSize(); })},
    {"wordWrap", each([](UILabel& label) { return label.nativeText.wordWrap(); })},
    {"scrollV", each([](UILabel& label) { return label.nativeText.scrollV(); })},
    {"asset", each([](Image& picture) { return picture.asset() ? std::optional(*picture.asset()) : std::nullopt; })},
    {"wh", each([](Image& picture) {
         // A picture without an asset has the size 0, 0.
         auto size = picture.asset() ? PackMgr::textureSize(*picture.asset()) : PackMgr::Size();
         return std::vector<int>{size.width, size.height};
     })},
    {"imageWidth", each(&Image::imageWidth)},
    {"imageHeight", each(&Image::imageHeight)},
    {"isPlaying", each(&UIClip::isPlaying)},
    {"totalFrame", each(&UIClip::totalFrame)},
    {"image", each([](UIButton& button) { return &button.image; })},
    {"uilabel", each([](UIButton& button) { return button.uilabel; }, [](UIProgressBar& bar) { return &bar.uilabel; })},
    {"isDown", each([](UIButton& button) { return button.isDown; })},
    {"isRollOver", each([](UIButton& button) { return button.isRollOver; })},
    {"bg", each([](UIProgressBar& bar) { return &bar.bg; })},
    {"bar", each([](UIProgressBar& bar) { return &bar.bar; })},
    {"items", each(&Group::items, &ViewStack::items)},
    {"selection", each([](Group& group) { return group.selection(); }, &List::selection, &ViewStack::selection)},
    {"selectedItem", each([](List& list) { return list.shownItem(list.selectedIndex()); },
                          [](Tree& tree) { return tree.list.shownItem(tree.list.selectedIndex()); })},
    {"array", each(allRecords, [](Tree& tree) { return allRecords(tree.list); })},
    {"source", each(sourceOf)},
    {"direction", each([](ScrollBar& bar) { return bar.vertical() ? "vertical" : "horizontal"; })},
    {"cells", each(&List::cells)},
    {"length", each(&List::length)},
    {"startIndex", each([](List& list) { return list.startIndex(); })},
    {"page", each([](List& list) { return list.page(); })},
    {"totalPage", each(&List::totalPage)},
    {"index", each([](Dialog& window) { return window.index; })},
    {"tag", each([](Dialog& window) { return window.tag; })},
    {"isPopup", each(&Dialog::isPopup)},
    {"isShowTips", each([](TipManager&) { return TipManager::isShowTips; })},
    {"closeing", each([](Dialog& window) { return window.closing || !window.isPopup(); })},
    {"list", each([](Tree& tree) { return &tree.list; })},
    {"selectedIndex", each([](Tree& tree) { return tree.list.selectedIndex(); })},
    {"content", each([](Panel& panel) { return &panel.content(); })},
    {"vScrollBar", each(&Panel::vScrollBar)},
    {"hScrollBar", each(&Panel::hScrollBar)},
    {"setIndexHandler", each(chooseIn)},
};
// A window tells a page by its tag that it was chosen. Scripts keep what they want in the tags of rows.
bool isPage(const Owner& object) {
    auto* page = dynamic_cast<const View*>(&object);
    // The exact type is compared: a plain View is no page, while a class derived from it can be
    // one. The loop then looks for a List among the ancestors at any distance, which makes the
    // object a row or a part of one.
    if (!page || typeid(*page) == typeid(View)) return false;
    const Node3D* around = page;
    while (around && !dynamic_cast<const List*>(around)) around = around->parent();
    return !around;
}
// A window that a package has put into one of its own is a page as well.
bool isInAnother(const Dialog& window) {
    // Stops at the nearest View or DialogManager. A window that the manager shows meets the
    // manager first, and one that lies in another window's layout meets that View first. Without a
    // parent the answer is no, and with a parent but neither of the two above it the answer is
    // yes.
    const Node3D* around = window.parent();
    while (around && !dynamic_cast<const View*>(around) && !dynamic_cast<const DialogManager*>(around))
        around = around->parent();
    return window.parent() && !dynamic_cast<const DialogManager*>(around);
}
ScriptValue choosePage(Owner& page, const ScriptArgs& args) {
    // For a page the tag is its record, so `page.tag = 3` calls dataSource() with 3. The cast to a
    // reference would throw for anything but a View, which isPage() has excluded before.
    dynamic_cast<View&>(page).dataSource(fromScript<Value>(args[0]));
    return {};
}

// What scripts write beyond the rows of Properties. Several names are in `readable` too but take
// another type here: `array` is read as the records shown and written as a new list. Handlers pass
// through hear(), whose slot name is what makes them replace each other, so `click` and
// `clickHandler` share one slot.
const Members writable = {
    {"click", each([](UIBase3D& part, ScriptValue f) { part.clickHandler(hear(part, "click", f)); })},
    {"clickHandler", each([](UIBase3D& part, ScriptValue f) { part.clickHandler(hear(part, "click", f)); })},
    {"closeHandler", each([](Dialog& window, ScriptValue f) { window.closeHandler(hear(window, "close", f)); })},
    {"selectHandler", each([](List& list, ScriptValue f) { list.selectHandler(hear(list, "select", f)); },
                           [](Group& group, ScriptValue f) { group.selectHandler(hear(group, "select", f)); },
                           [](ComboBox& box, ScriptValue f) { box.selectHandler(hear(box, "select", f)); })},
    {"changeHandler", each([](Slider& slider, ScriptValue f) { slider.changeHandler(hear(slider, "changes", f)); },
                           [](ScrollBar& bar, ScriptValue f) { bar.changeHandler(hear(bar, "changes", f)); })},
    {"renderHandler", each([](List& list, ScriptValue f) { list.renderHandler(hear(list, "render", f)); })},
    {"mouseHandler", each([](List& list, ScriptValue f) { list.mouseHandler(hear(list, "mouse", f)); },
                          [](Tree& tree, ScriptValue f) { tree.list.mouseHandler(hear(tree, "mouse", f)); })},
    {"itemRender", each([](List& list, ScriptValue row) { rowsBy(list, row); },
                        [](Tree& tree, ScriptValue row) { rowsBy(tree, row); })},
    {"array",
     each([](List& list,
             std::optional<std::vector<Value>> records) { list.array(records.value_or(std::vector<Value>())); },
          fillTree)},
    {"xml", each(readTree)},
    {"selectedIndex", each([](Tree& tree, int row) { tree.list.selectedIndex(row); })},
    {"selectedItem", each(chooseRecord, [](Tree& tree, Value record) { chooseRecord(tree.list, record); })},
    {"selection",
     each(
         [](Group& group, const UIBase3D* item) { item ? group.selection(*item) : group.selectedIndex(-1); },
         [](ViewStack& pages, const UIBase3D* page) { pages.selectedIndex(page ? indexOf(pages.items(), *page) : -1); },
         [](List& list, const UIBase3D* row) {
             // Cells are the list's row components, not its records, so the place of the cell is
             // added to the start index: the third cell of a list that starts at 10 is index 12. A
             // component that isn't among the cells gives -1.
             auto at = std::ranges::find(list.cells(), row, &std::shared_ptr<UIBase3D>::get);
             bool isIn = at != list.cells().end();
             list.selectedIndex(isIn ? list.startIndex() + int(at - list.cells().begin()) : -1);
         })},
    {"labelMarginNew", each([](CheckBox& box, Margins by) {
         box.labelMarginNew({by.right, by.down, by.left, by.up});
     })},
    {"dataSource", each([](UIBase3D& part, Value record) { part.dataSource(record); })},
    {"viewData", each([](UIBase3D& part, Value data) { part.viewData = data; })},
    {"uirect", each([](UIBase3D& part, std::optional<Rectangle> area) { part.uirect = area; })},
    {"scrollRect", each(clipTo)},
    {"width", each([](Image& picture, ScriptValue size) { picture.width(sizeOf(size)); })},
    {"height", each([](Image& picture, ScriptValue size) { picture.height(sizeOf(size)); })},
    {"target", each([](ScrollBar& bar, UIBase3D* part) {
         if (part) bar.target(*part);
     })},
    {"startIndex", each([](List& list, int index) { list.startIndex(index); })},
    {"tag",
     {ScriptOffers::onEach([](Dialog& window, std::any tag) {
          // The tag is stored first, so that opened() can already use it. For a window that lies
          // in another one, assigning the tag takes the place of being opened by the manager.
          window.tag = std::move(tag);
          if (isInAnother(window)) window.opened();
      }),
      {&typeid(View), isPage, choosePage}}},
    {"page", each([](List& list, int page) { list.page(page); })},
    {"defaultTipHandler",
     each([](TipManager& tip, ScriptValue f) { tip.defaultTipHandler = hear(tip, "defaultTipHandler", f); })},
};
// What a class says of itself goes before what all parts have.
const ScriptOffers::Member* find(const Owner& object, std::string_view name, ScriptOffers::Use use) {
    // An offer made for exactly this class wins at once. Otherwise the general tables are asked,
    // and an offer made for a base class is used only when they have nothing that fits. Null means
    // that none of them knows the name.
    const ScriptOffers::Member* offered = ScriptOffers::find(object, name, use);
    if (offered && *offered->of == typeid(object)) return offered;
    const Members& members = use == ScriptOffers::Read ? readable : writable;
    if (auto known = members.find(name); known != members.end())
        for (const auto& member : known->second)
            if (member.fits(object)) return &member;
    return offered;
}

// Names for the same event may occur twice, and their order matters: touchOf() looks for the name
// by the event and takes the first. A click is therefore told as "click", even to a script that
// listens to "touchTap".
constexpr std::pair<std::string_view, UIEvent> events[] = {{"click", UIEvent::click},
                                                           {"doubleClick", UIEvent::doubleClick},
                                                           {"mouseDown", UIEvent::mouseDown},
                                                           {"mouseUp", UIEvent::mouseUp},
                                                           {"mouseMove", UIEvent::mouseMove},
                                                           {"mouseWheel", UIEvent::mouseWheel},
                                                           {"rollOver", UIEvent::rollOver},
                                                           {"rollOut", UIEvent::rollOut},
                                                           {"change", UIEvent::change},
                                                           {"select", UIEvent::select},
                                                           {"resize", UIEvent::resize},
                                                           {"focusIn", UIEvent::focusIn},
                                                           {"focusOut", UIEvent::focusOut},
                                                           {"showTip", UIEvent::showTip},
                                                           {"hideTip", UIEvent::hideTip},
                                                           {"dragDrop", UIEvent::dragDrop},
                                                           {"dragComplete", UIEvent::dragComplete},
                                                           {"DialogClose", UIEvent::DialogClose},
                                                           {"touchTap", UIEvent::click},
                                                           {"touchBegin", UIEvent::mouseDown},
                                                           {"touchEnd", UIEvent::mouseUp},
                                                           {"touchMove", UIEvent::mouseMove},
                                                           {"mouseOver", UIEvent::rollOver},
                                                           {"mouseOut", UIEvent::rollOut}};
std::string listenerKey(const std::string& event, const ScriptValue& function) {
    // The address of the function belongs to the key, so an event can have several listeners, and
    // a script must remove a listener with the same function object with which it added it. The
    // slots of hear() have no "@" in their keys, so sendEvent() passes them over.
    return event + "@" + std::to_string(reinterpret_cast<uintptr_t>(function.object()));
}
ScriptValue eventOf(UIBase3D& part, const std::string& type, const ScriptValue& data) {
    auto record = std::make_shared<ScriptMap>();
    record->set("type", type), record->set("data", data), record->set("target", scripted(part));
    return record;
}
// Scripts may send events of their own, which only scripts hear.
constexpr auto sendEvent = [](UIBase3D& part, std::string event, ScriptValue data) {
    const auto listeners = Extension::of(part).listeners;  // they may stop listening
    for (const auto& [key, listener] : listeners)
        if (key.starts_with(event + "@")) static_cast<ScriptListener&>(*listener).run({eventOf(part, event, data)});
};
// Touches and drops are records already. Other events have a text, such as a window's name, or nothing.
void listen(UIBase3D& part, const std::pair<std::string_view, UIEvent>& event, ScriptListener& listener) {
    part.addEventListener(event.second, listener.then([hears = &listener, of = &part, type = &event.first](Args args) {
        bool isText = !args.empty() && args[0].type == &Arg::of<std::string>;
        // An argument that isn't a text is passed on as it came; touchOf() and dropOf() are
        // entered for the types of touches and drops. In the other cases the script gets a record
        // with `type`, `data` and `target`, in which `data` is the text, or null when the event
        // has no argument.
        if (!args.empty() && !isText) return hears->called(args);
        ScriptValue data = isText ? ScriptValue(*static_cast<const std::string*>(args[0].value)) : nullptr;
        hears->run({eventOf(*of, std::string(*type), data)});
    }));
}
// part.dispatchEvent(new UIEvent("sold", cid))
const OfferAs eventOfTheirOwn(
    "UIEvent.new",
    [](std::string type, ScriptValue data) -> ScriptValue {
        auto record = std::make_shared<ScriptMap>();
        record->set("type", type), record->set("data", data);
        return ScriptValue(std::move(record));
    },
    nullptr);
ScriptValue touchOf(const void* value) {
    const auto& event = *static_cast<const UIMouseEvent*>(value);
    auto record = std::make_shared<ScriptMap>();
    // The type has to be in `events`, because the entry found is dereferenced at once.
    record->set(
        "type",
        std::string(std::ranges::find(events, event.type, &std::pair<std::string_view, UIEvent>::second)->first));
    // The names shift here: `hit` becomes the script's `target`, and the event's own `target`
    // becomes `currentTarget`.
    record->set("target", toScript(event.hit));
    record->set("currentTarget", toScript(event.target));
    record->set("ctrlKey", event.control), record->set("shiftKey", event.shift);
    record->set("stageX", event.place.x), record->set("stageY", event.place.y);
    record->set("touchPointID", event.touchPointID);
    return record;
}
ScriptValue dropOf(const void* value) {
    const auto& event = *static_cast<const DragEvent*>(value);
    auto record = std::make_shared<ScriptMap>();
    record->set("dragInitiator", toScript(event.dragInitiator)), record->set("data", toScript(event.data));
    record->set("dropTarget", toScript(event.dropTarget));
    return ScriptValue(std::move(record));
}
// The comma expression enters both functions while the static objects are constructed. Its last
// operand is there to give the constant a value.
const bool touchesAreShown = (ScriptListener::shapes[&Arg::of<UIMouseEvent>] = touchOf,
                              ScriptListener::shapes[&Arg::of<DragEvent>] = dropOf, true);

// A tip of their own: UIMouseMgr.stage.dispatchEvent(new UIEvent("showTip", "text")). A function shows it itself.
void sendTip(const ScriptValue& event) {
    std::string type = event.get("type").text();
    ScriptValue tip = event.get("data");
    ScriptArgs none;
    // Hiding needs no data. To show a tip, an object is called as a function without arguments and
    // a text is sent to the stage. Other data, such as a number, has no effect, while an unknown
    // type is an error.
    if (type == "hideTip") UIMouseMgr::stage.send(UIEvent::hideTip);
    else if (type != "showTip") throw ScriptError("nobody sends " + type + " there");
    else if (tip.object()) tip.object()->call({}, none);
    else if (tip.isText()) UIMouseMgr::stage.send(UIEvent::showTip, tip.text());
}

// Touches wherever they are: UIMouseMgr.stage.addEventListener("mouseUp", dropped).
ScriptValue touches() {
    auto record = std::make_shared<ScriptMap>();
    // `change` is a pointer to a member function of Signals, so one piece of code serves both
    // adding and removing.
    auto offer = [&](const char* name, auto change) {
        record->set(name, scriptFunction([change](const ScriptValue&, ScriptArgs& args) -> ScriptValue {
                        auto [event, hears] = takenFrom<false, std::string, Callback>(args);
                        auto known = std::ranges::find(events, event, &std::pair<std::string_view, UIEvent>::first);
                        if (known == std::end(events)) throw ScriptError("no touch is called " + event);
                        (UIMouseMgr::stage.*change)(known->second, hears);
                        return {};
                    }));
    };
    offer("addEventListener", &Signals::add), offer("removeEventListener", &Signals::remove);
    record->set("dispatchEvent", scriptFunction([](const ScriptValue&, ScriptArgs& args) -> ScriptValue {
                    if (!args.empty()) sendTip(args[0]);
                    return {};
                }));
    return record;
}
const OfferAs everywhere("UIMouseMgr.stage", Told{touches});

// Before the next picture, once. Asked again, it keeps its first arguments, unless `renews`.
void callLater(ScriptValue function, std::optional<std::vector<ScriptValue>> args, std::optional<bool> renews) {
    // kept() gives the same listener for the same function. The callbacks of repeated requests are
    // then equal, and RenderManager, which doesn't add an equal callback twice, runs the function
    // once. exeCallLater() finds the waiting callback in the same way.
    auto listener = ScriptListener::kept(function);
    // While f still waits after callLater(f, [1]), a second callLater(f, [2]) leaves the argument
    // at 1. With `renews` it becomes 2. Missing arguments count as an empty list.
    if (!listener->later || renews.value_or(false)) listener->later = args.value_or(ScriptArgs());
    RenderManager::callLater(listener->then(&ScriptListener::drawing));
}
void exeCallLater(ScriptValue function) {
    RenderManager::exeCallLater(ScriptListener::kept(function)->then(&ScriptListener::drawing));
}
const OfferAs pictures[] = {{"RenderManager.callLater", callLater},
                            {"RenderManager.exeCallLater", exeCallLater},
                            {"RenderManager.renderAll", &RenderManager::renderAll}};

// What the game has built into a part it uses on, as a button does its picture: it lives as long as that part. Windows
// come and go.
void leave(const std::shared_ptr<Node3D>& child) {
    // The parent's Extension takes a reference to the child. This has to happen before the child
    // is moved or taken out, while parent() is still the part that built it in.
    if (child->parent() && !addedByScripts.contains(child) && !dynamic_cast<Dialog*>(child.get()))
        Extension::of(*child->parent()).functions.insert(child);
}
std::shared_ptr<Node3D> added(Node3D* child) {
    if (!child) throw ScriptError("there is nothing to add");
    auto node = child->self();
    // Runs before the caller moves the node, because leave() needs the old parent. A node that has
    // a parent at this point isn't entered as a script's own below, since it may be a part that
    // the game has built in.
    leave(node);
    if (!node->parent()) addedByScripts.insert(node);
    wrap(node)->wasShown = true;
    return node;
}
std::shared_ptr<Node3D> added(const Node3D& into, Node3D* child) {
    // Goes from the new parent up to the root. If the child were among these nodes, adding it
    // would close a ring in the tree. The walk begins with `into` itself, so a node can't be added
    // to itself either. A null child matches no node here and is refused by added().
    for (const Node3D* node = &into; node; node = node->parent())
        if (node == child) throw ScriptError("nothing stands in itself");
    return added(child);
}
std::shared_ptr<UIBase3D> addedPart(const Node3D& into, UIBase3D* part) {
    return std::static_pointer_cast<UIBase3D>(added(into, part));
}
const auto addChild = [](Node3D& node, Node3D* child) { return node.addChild(added(node, child)), child; };
const auto addChildAt = [](Node3D& node, Node3D* child, int index) {
    return node.addChildAt(added(node, child), index), child;
};
// Who takes it out may show it elsewhere.
const auto removeChild = [](Node3D& node, Node3D* child) -> ScriptValue {
    if (!child) return nullptr;
    // Comes before the removal, as leave() asks for the parent, which the child no longer has
    // afterwards.
    leave(child->self());
    auto removed = node.removeChild(*child);
    if (!removed) return nullptr;
    if (Extension::isByScript(*removed)) return scripted(*removed);
    // For a component that no script extends, the wrapper takes over the reference that
    // removeChild() returned. Without `held`, a node that had no other owner would be gone before
    // the script could add it elsewhere.
    auto wrapped = wrap(removed);
    wrapped->held = removed;
    return wrapped;
};
const auto removeSelf = [](Node3D& node) { leave(node.self()), node.removeSelf(); };
Node3D& contentOf(Node3D& node) {
    // A Panel passes adding and removing on to its inner box, but doesn't override getChildAt() or
    // children(). Asked directly, it would count the inner box and the scroll bars instead of the
    // children that a script has added.
    auto* panel = dynamic_cast<Panel*>(&node);
    return panel ? panel->content() : node;
}
const auto removeChildAt = [](Node3D& node, int index) { return removeChild(node, contentOf(node).getChildAt(index)); };
const auto removeAllChild = [](Node3D& node) {
    // For the manager, windows are closed and not merely taken out. For other nodes, the loop
    // below lets each parent keep what the game has built in before the children are removed.
    if (auto* windows = dynamic_cast<DialogManager*>(&node)) return windows->closeAll();
    for (const auto& child : contentOf(node).children()) leave(child);
    node.removeAllChild();
};
// The rows "CLASS.NAME" are there for the session's one object as well, which scripts get by
// getInstanceScript("CLASS").
const ScriptOffers::Static* rowOfClass(const Owner& object, const std::string& name) {
    using Statics = std::map<std::string, ScriptOffers::Static>;
    // Remembers the result for each class, so that the name of the type is worked out only once. A
    // class without rows is remembered with a null pointer and isn't looked up again, so the rows
    // have to be entered before a script first asks an object of that class.
    static std::unordered_map<std::type_index, const Statics*> known;
    auto [ofClass, isNew] = known.try_emplace(typeid(object));
    if (isNew) {
        auto found = ScriptOffers::statics().find(classNameOf(object));
        if (found != ScriptOffers::statics().end()) ofClass->second = &found->second;
    }
    if (!ofClass->second) return nullptr;
    auto offered = ofClass->second->find(name);
    return offered == ofClass->second->end() ? nullptr : &offered->second;
}
UIPoint placeBy(const Matrix3D& matrix, UIPoint at) {
    // The 1 in the fourth place lets the matrix move the point. With 0 it would only turn and
    // scale it.
    Vector3D place = matrix * Vector3D{static_cast<float>(at.x), static_cast<float>(at.y), 0, 1};
    return {place[0], place[1]};
}
const auto contains = [](Node3D& node, const Node3D* child) { return child && node.contains(*child); };

// Windows by the manager that shows them: a script that does so in its own show() isn't called again by it.
template <bool above> constexpr auto showBy = [](DialogManager&, Dialog* window, std::optional<bool> closeOther,
                                                 std::optional<double> alpha) {
    // Refuses a null window with an error before it is dereferenced below.
    added(window);
    // Marks "show" or "popup" as running for this window. If the script calls the game's method of
    // that name from its own one, the function made by CompiledObject::get() returns at once
    // instead of starting the same thing again.
    Extension::Running running(Extension::of(*window), above ? "popup" : "show");
    if (above) return window->popup(alpha.value_or(.4));
    window->closeOther = closeOther.value_or(false);
    window->show();
};
const OfferAs drags(
    "DragManager.doDrag",
    [](UIBase3D* initiator, Node3D* picture, std::any data) {
        // Without an initiator nothing is dragged. The picture may be missing, and is then passed
        // on as null.
        if (initiator) DragManager::doDrag(UIMouseMgr::last, *initiator, picture ? added(picture) : nullptr, data);
    },
    nullptr, nullptr);

const OfferAs ontoAll(
    "App.addChild", [](Node3D* child, bool atBottom) { App::addChild(added(UI3D::main(), child), atBottom); }, false);
// Several names can lead to the same function, and the same name can appear twice for different
// kinds of objects, which the first parameter tells apart: "addItem" exists for a Group and for a
// ViewStack.
const OfferMember methods[] = {
    {"addEventListener",
     [](UIBase3D& part, std::string event, ScriptValue f) {
         if (!f.object() || !f.object()->isFunction()) throw ScriptError("a function is needed here");
         auto listener = make<ScriptListener>(f);
         // The listener is entered for any name. If the name is in `events`, listen() also
         // connects it to the component. Otherwise it hears only what sendEvent() sends, which is
         // how scripts use events of their own.
         Extension::of(part).listeners[listenerKey(event, f)] = listener;
         auto known = std::ranges::find(events, event, &std::pair<std::string_view, UIEvent>::first);
         if (known != std::end(events)) listen(part, *known, *listener);
     }},
    {"addEventListener",
     [](TextField& text, std::string event, ScriptValue f) {
         auto listener = ScriptListener::kept(f);
         // Of the events of a text only "link" is connected. Other names are accepted and have no
         // effect.
         if (event == "link")
             text.onLink(listener->then([hears = listener.get()](const std::string& link) {
                 auto tapped = std::make_shared<ScriptMap>();
                 tapped->set("type", "link"), tapped->set("text", link);
                 hears->run({tapped});
             }));
     }},
    {"sendEvent", sendEvent, nullptr},
    {"removeEventListener", [](UIBase3D& part, std::string event,
                               ScriptValue f) { Extension::of(part).listeners.erase(listenerKey(event, f)); }},
    {"addChild", addChild},
    {"addClildObj", addChild},
    {"add", addChild},
    {"add3D", addChild},
    {"addChildAt", addChildAt},
    {"addAt", addChildAt, 0},
    {"add3dAt", addChildAt, 0},
    {"removeChild", removeChild},
    {"remove", removeChild},
    {"removeChildAt", removeChildAt},
    {"removeAllChild", removeAllChild},
    {"dispose", removeAllChild},
    {"removeSelf", removeSelf},
    {"removeFromLayer", removeSelf},
    {"contains", contains},
    {"isHaveChild", contains},
    {"globalToLocal", [](Node3D& node, UIPoint at) { return placeBy(node.inv(), at); }},
    {"localToGlobal", [](Node3D& node, UIPoint at) { return placeBy(node.worldMatrix(), at); }},
    {"callLater",
     [](UIBase3D&, ScriptValue f, std::optional<std::vector<ScriptValue>> args) { callLater(f, args, {}); }},
    {"exeCallLater", [](UIBase3D&, ScriptValue f) { exeCallLater(f); }},
    {"hasEventListener",
     [](UIBase3D& part, std::string event) {
         auto known = std::ranges::find(events, event, &std::pair<std::string_view, UIEvent>::first);
         // Asks in two places: the component's own listeners, for names in `events`, and the keys
         // that listenerKey() has made. The second also finds names that only scripts know.
         return (known != std::end(events) && part.hasEventListener(known->second)) ||
                any(Extension::of(part).listeners,
                    [&](const auto& entry) { return entry.first.starts_with(event + "@"); });
     }},
    {"dispatchEvent",
     [](UIBase3D& part, ScriptValue event) { sendEvent(part, event.get("type").text(), event.get("data")); }},
    {"show", showBy<false>},
    {"popup", showBy<true>},
    {"removeBoxAll",
     [](DialogManager& windows) {
         if (Node3D* box = windows.getChildAt(0)) box->removeAllChild();
     }},
    {"addItem",
     [](Group& group, UIBase3D* item, bool autoLayOut) { return group.addItem(addedPart(group, item), autoLayOut); },
     true},
    {"addItem", [](ViewStack& pages, UIBase3D* page) { pages.addItem(addedPart(pages, page)); }},
    {"getItem", &List::shownItem},
    {"setScrollHandler",
     [](List& list, int, ScriptValue f) {
         // hear() has to run first, since it enters the listener that tellPage() takes from the
         // Extension. When the script gives null, the callback isn't alive and the list gets an
         // empty one.
         bool hears = hear(list, "scroll", f).alive();
         list.setScrollHandler(hears ? list.then([of = &list] { tellPage(*of); }) : Callback());
     }},
    {"appendImg", [](TextField& text, Node3D* picture, double width) { text.appendImg(added(text, picture), width); }},
    {"addImgWithID",
     [](TextField& text, Node3D* picture, std::string id) { text.addImgWithID(added(text, picture), id); }},
};

CompiledObject::~CompiledObject() {
    // When this runs, the weak pointers to this wrapper have expired already, so removing the
    // expired entries also removes its own.
    std::erase_if(known, [](const auto& entry) { return entry.second.expired(); });
}

UIBase3D* CompiledObject::part(const std::string& name) const {
    // The lock lasts only until this function returns. The callers hold one of their own, without
    // which the pointer returned could outlive the view.
    auto there = object.lock();
    auto* view = dynamic_cast<View*>(there.get());
    return view ? view->getComp(name) : nullptr;
}

UIBase3D* CompiledObject::child(const std::string& name) const {
    auto there = object.lock();
    auto* node = dynamic_cast<Node3D*>(there.get());
    return node ? dynamic_cast<UIBase3D*>(node->getChildByName(name)) : nullptr;
}

ScriptValue CompiledObject::get(const std::string& name) {
    auto there = object.lock();
    if (!there) return {};
    // The order decides what a name means. A variable of the layout hides a member or property of
    // the same name, and a child found by its name comes last.
    if (UIBase3D* named = part(name)) return scripted(*named);
    if (const auto* member = find(*there, name, ScriptOffers::Read)) return member->call(*there, {});
    auto* node = dynamic_cast<Node3D*>(there.get());
    const LayoutProperty* property = node ? findProperty(*node, name) : nullptr;
    // A property that has only a setter is passed over here. Its last value is among the script's
    // own fields, where set() has stored it.
    if (property && property->get) return property->get(*node);
    const auto* method = ScriptOffers::find(*there, name);
    const auto* row = rowOfClass(*there, name);
    // Both a method and a row of the class may have this name. A method offered for exactly this
    // class wins, and one that it inherits gives way to the row.
    if (const Owner& itself = *there; method && *method->of == typeid(itself))
        row = nullptr;  // what a base has is farther than the class's row
    if (!method) {
        // Own fields count only when there is no method of that name, but they come before a row
        // of the class.
        ScriptValue own = Extension::of(*there).own.get(name);
        if (!own.isUndefined()) return own;
        if (UIBase3D* named = row ? nullptr : child(name)) return scripted(*named);
        if (!row) return {};
    }
    if (row && row->isValue) return row->call({});
    // The function holds the wrapper and not the component itself. A script that stores
    // `part.show` keeps the part alive no longer than its wrapper does, and a call after the part
    // is gone returns nothing.
    return scriptFunction([self = std::static_pointer_cast<CompiledObject>(shared_from_this()), method, name, row](
                              const ScriptValue&, ScriptArgs& args) -> ScriptValue {
        auto there = self->object.lock();
        if (!there) return {};
        auto& extension = Extension::of(*there);
        if (std::ranges::count(extension.running, name)) return {};  // the script goes on from it just now
        Extension::Running running(extension, name);
        ScriptValue result = row ? row->call(args) : method->call(*there, args);
        auto* node = dynamic_cast<Node3D*>(there.get());
        // Asked after the call, because the method itself may have given the part its parent.
        if (node && node->parent()) self->wasShown = true;
        return result;
    });
}

// Where a number is needed a flag is 1 or 0, as functions take it.
void write(const LayoutProperty& property, Node3D& node, const ScriptValue& value) {
    try {
        // Nothing becomes an empty text. For a numeric property, `true` arrives as a text that is
        // no number, so fromText() throws and the second attempt writes "1". For other values the
        // error goes on to the script.
        property.set(node, value.isNothing() ? "" : value.text());
    } catch (const std::runtime_error&) {
        if (!value.isFlag()) throw;
        property.set(node, value.truthy() ? "1" : "0");
    }
}

// What a component doesn't know is a property of the script's own, and stays with it. Nothing takes a picture or a tip
// away, but a text stands until there is another one, and so does what 0 / 0 would change.
void CompiledObject::set(const std::string& name, const ScriptValue& value) {
    auto there = object.lock();
    if (!there) return;
    auto* part = dynamic_cast<UIBase3D*>(there.get());
    auto* node = dynamic_cast<Node3D*>(there.get());
    const LayoutProperty* property = node ? findProperty(*node, name) : nullptr;
    // A script that extends this component enters itself here. From then on scripted() gives that
    // script to others instead of the wrapper.
    if (name == "__child") Extension::of(*there).script = value.shared();
    else if (const auto* member = find(*there, name, ScriptOffers::Written)) {
        Extension::Running running(Extension::of(*there), name);
        member->call(*there, {value});
        // A member that can only be written, such as a handler, is also stored as a field, so that
        // the script can read back what it has assigned.
        if (!find(*there, name, ScriptOffers::Read)) Extension::of(*there).own.set(name, value);
    } else if (const auto* taken = rowOfClass(*there, name + "=")) taken->call({value});
    else if (name == "toolTip" && part && value.object()) tipBy(*part, value);
    else {
        bool isLost = value.isNumber() && std::isnan(value.number());
        bool keeps = isLost || (value.isNothing() && (name == "text" || name == "label"));
        if (property && !keeps) write(*property, *node, value);
        // get() finds an own field before a row of the class, so a field stored here would hide
        // the value that the game computes. A property with a getter needs no copy either, as it
        // is read from the component. What remains is stored for get() to find.
        const auto* told = rowOfClass(*there, name);
        bool isGames = told && told->isValue;  // and stays so
        if (!isGames && (!property || !property->get)) Extension::of(*there).own.set(name, value);
    }
}

bool CompiledObject::has(const std::string& name) {
    auto there = object.lock();
    if (!there) return false;
    auto* node = dynamic_cast<Node3D*>(there.get());
    // One hit is enough, so unlike in get() the order has no meaning here. Names that can only be
    // written count as well.
    return name == "__child" || part(name) || child(name) || find(*there, name, ScriptOffers::Read) ||
           find(*there, name, ScriptOffers::Written) || ScriptOffers::find(*there, name) ||
           (node && findProperty(*node, name)) || Extension::of(*there).own.has(name);
}

// Under no name it would stand in for every part.
template <auto enter> void registerAs(std::string name, ScriptValue type) {
    if (name.empty() || type.isNothing()) throw ScriptError("expected a name and a class");
    // `type` may be a class or its name: text() of a CompiledClass is the name.
    enter(name, type.text());
}
// Once for each view. A script that overrides createView() says before what the classes in the layout stand for.
View* createView(View& view, const std::string& path) {
    auto document = Layouts::of(layoutAt(path));
    // An unknown layout leaves the view as it is. A view that already has children and a layout
    // isn't built again, so a second call does no harm to what scripts have changed in it since.
    if (!document || (view.numChildren() && !view.layout().empty())) return &view;
    ViewBuilder(document, layoutAt(path), {}).build(view);
    auto* window = dynamic_cast<Dialog*>(&view);
    // The button is looked for only in windows, and is used only if it is a Button. Other children
    // called "close" get no handler.
    auto* button = window ? dynamic_cast<Button*>(view.getChildByName("close")) : nullptr;
    if (button) button->clickHandler(window->then([window] { window->close("close"); }));
    return &view;
}
const OfferMember buildView("createView", createView);
const OfferMember loadUI("loadUI", [](View& view, std::string path) {
    // A createView() that the script has written runs first and may build the view through the
    // game's method. The call after it then finds children and a layout and returns. If the script
    // has none, that call builds the view.
    Extension::goOn(view, "createView", {path});
    createView(view, path);
});
std::shared_ptr<Owner> getXMLView(std::string path) {
    std::string name = layoutAt(path);
    // A path without a layout gives an empty View and not null, unlike "View.getUIXML", by which a
    // script can ask whether there is a layout.
    return Layouts::of(name) ? make<View>(name) : make<View>();
}
// View.viewClassMap["game.ui.test.user_eqUI"] = "User_eq";
template <auto enter> struct ClassMap : ScriptObject {
    // Assigning a field registers the class at once, and nothing is stored in the map itself.
    void set(const std::string& name, const ScriptValue& type) override { registerAs<enter>(name, type); }
    static ScriptValue make() { return std::make_shared<ClassMap>(); }
};
const OfferAs layoutClasses[] = {
    {"View.registerComponent", registerAs<&ViewBuilder::registerComponent>},
    {"View.registerViewRuntime", registerAs<&ViewBuilder::registerViewRuntime>},
    {"View.uiClassMap", Told{&ClassMap<&ViewBuilder::registerComponent>::make}},
    {"View.viewClassMap", Told{&ClassMap<&ViewBuilder::registerViewRuntime>::make}},
    {"View.getUIXML",  // for createView()
     [](std::string path) { return Layouts::of(layoutAt(path)) ? std::optional(path) : std::nullopt; }},
    {"View.getXMLView", getXMLView},
    {"View.createComp",
     [](std::string path, View* into, ScriptValue) {
         return into ? scripted(*createView(*into, path)) : toScript(getXMLView(path));
     },
     nullptr, nullptr},
};

// What components take behind "new". Others take their skin, if they have one.
const std::map<std::string_view, std::vector<const char*>> taken = {
    {"Clip", {"skin", "clipX", "clipY"}},
    {"Label", {"text"}},
    {"TextField", {"text", "font", "fontSize", "color"}},
    {"TextLine", {"text"}},
    {"TextInput", {"text"}},
    {"TextArea", {"text"}},
    {"LinkButton", {"label"}},
    {"Button", {"skin", "label"}},
    {"CheckBox", {"skin", "label"}},
    {"RadioButton", {"skin", "label"}},
    {"Group", {"labels", "skin"}},
    {"Tab", {"labels", "skin"}},
    {"RadioGroup", {"labels", "skin"}},
    {"ComboBox", {"skin", "labels"}},
};
const std::vector<const char*>& takenBy(const Class& known, const Owner& made) {
    // Static, because the function returns a reference, which has to stay valid after it.
    static const std::vector<const char*> skin{"skin"}, nothing;
    auto names = taken.find(known.name);
    if (names != taken.end()) return names->second;
    auto* part = dynamic_cast<const UIBase3D*>(&made);
    return part && findProperty(*part, "skin") ? skin : nothing;
}

// Also of parts that a layout has made.
template <class... T> bool isOne(const Owner& object, std::string_view name) {
    // Both must hold for one of the types: the name asked for is its name, and the object is of
    // that type or derives from it. So a RadioButton also counts as a Button.
    return ((name == className<T>() && dynamic_cast<const T*>(&object)) || ...);
}

// Behind "new", and as the base of a script's class. A View and a Dialog take the name of their layout; a class of its
// own has each layout as well, NAMEUI.
struct CompiledClass : ScriptObject {
    explicit CompiledClass(const Class& known, std::string layout = {}) : known(known), layout(std::move(layout)) {}
    static std::shared_ptr<ScriptObject> find(const std::string& name) {
        if (const Class* known = findClass(name)) return std::make_shared<CompiledClass>(*known);
        // A name that is no class can be a layout with "UI" behind it: "shop/mainUI" stands for
        // the layout "shop/main".
        std::string layout = name.ends_with("UI") ? name.substr(0, name.size() - 2) : "";
        auto document = Layouts::of(layout);
        if (!document) return nullptr;
        // The root element of the layout decides whether the script gets a window or a plain view.
        bool isWindow = document->document_element().name() == className<Dialog>();
        return std::make_shared<CompiledClass>(isWindow ? classOf<Dialog> : classOf<View>, layout);
    }
    ScriptValue get(const std::string& key) override {
        return Script::askedForOne(key, [name = known.name] { return toScript(session().getInstanceScript(name)); });
    }
    ScriptValue construct(ScriptArgs& args) override {
        // Making something new is the occasion on which objects that nobody uses any more are let
        // go.
        forgetUnused();
        bool isView = known.make == classOf<View>.make || known.make == classOf<Dialog>.make;
        // For a View or a Dialog the first argument is the name of the layout, unless the class
        // was found by its layout and has one already. ofLayout() returns a bare pointer, which
        // hold() takes over.
        auto made =
            isView ? hold(ofLayout(layout.empty() && !args.empty() ? args[0].text() : layout)) : makeCompiled(known);
        auto wrapped = wrap(made);
        // The wrapper becomes the owner here. Its other reference is weak, so without `held` the
        // object would be gone when this function returns.
        wrapped->held = made, wrapped->made = known.name;
        if (isView) return wrapped;
        const auto& names = takenBy(known, *made);
        // Arguments become properties by their place: for a Button the first is the skin and the
        // second the label. Fewer are allowed, more are an error. They go through set(), so they
        // are converted like any assignment.
        if (args.size() > names.size()) throw ScriptError(std::string(known.name) + " takes less than that");
        for (size_t i = 0; i < args.size(); ++i) wrapped->set(names[i], args[i]);
        return wrapped;
    }
    Owner* ofLayout(const std::string& layout) const {
        if (known.make == classOf<View>.make) return layout.empty() ? new View : new View(layout);
        return layout.empty() ? new Dialog : new Dialog(layout);
    }
    bool isInstance(const ScriptValue& value) override {
        // A script class can extend another one. The loop goes down from base to base until it
        // reaches an object that isn't a script's, which is the wrapper if a component lies
        // beneath.
        auto* object = value.object();
        while (auto* script = dynamic_cast<DY*>(object)) object = script->base().get();
        auto* compiled = dynamic_cast<CompiledObject*>(object);
        auto there = compiled ? compiled->object.lock() : nullptr;
        // `made` recognizes what a script has constructed under this very name, also for classes
        // that aren't in the list. The list covers base classes and the parts that a layout has
        // made.
        return there && (compiled->made == known.name ||
                         isOne<UIBase3D, View, Dialog, Box, HBox, VBox, Image, UILabel, Label, UIButton, Button,
                               CheckBox, RadioButton, UIClip, Clip, List, Panel, Group, Tab, RadioGroup, ComboBox,
                               TextInput, ProgressBar, ViewStack>(*there, known.name));
    }
    std::string text() override { return layout.empty() ? std::string(known.name) : layout + "UI"; }
    const Class known;
    const std::string layout;
};

// A function with what it is given first.
struct Handler : ScriptObject {
    Handler(ScriptValue method, ScriptArgs args) : method(std::move(method)), args(std::move(args)) {}
    bool isFunction() const override { return true; }
    ScriptValue call(const ScriptValue&, ScriptArgs& more) override {
        // The stored arguments come first: a handler with 1 and 2 that is called with 3 passes on
        // 1, 2, 3. They are copied for this, so the handler keeps its own for the next call.
        ScriptArgs all = args;
        all.insert(all.end(), more.begin(), more.end());
        return method.object() ? method.object()->call({}, all) : ScriptValue();
    }
    ScriptValue get(const std::string& name) override {
        if (name == "method") return method;
        if (name == "args") return std::make_shared<ScriptList>(args);
        // The handler can itself be called as a function, so it is its own `execute`.
        if (name == "execute") return shared_from_this();
        if (name != "executeWith") return {};
        return scriptFunction([self = shared_from_this()](const ScriptValue&, ScriptArgs& data) {
            // Only a list adds arguments. With any other value the method runs with the stored
            // ones alone.
            auto* list = data.empty() ? nullptr : dynamic_cast<ScriptList*>(data[0].object());
            ScriptArgs more = list ? list->items : ScriptArgs();
            return self->call({}, more);
        });
    }
    void set(const std::string& name, const ScriptValue& value) override {
        // Assigning something other than a list to `args` removes the stored arguments.
        ScriptList* list = shapes::listOf(value);
        if (name == "method") method = value;
        else if (name == "args") args = list ? list->items : ScriptArgs();
        else ScriptObject::set(name, value);
    }
    std::shared_ptr<Owner> behind() override { return method.object() ? method.object()->behind() : nullptr; }
    // The method or an argument can refer to an object that in turn holds this handler. Emptying
    // both breaks such a ring of shared pointers, which would otherwise keep itself alive.
    void release() override { method = {}, letGo(args); }

    ScriptValue method;
    ScriptArgs args;
};
const OfferAs handlers("Handler.new", [](ScriptValue method, std::optional<ScriptValue> args) -> ScriptValue {
    auto* list = args ? dynamic_cast<ScriptList*>(args->object()) : nullptr;
    return std::make_shared<Handler>(method, list ? list->items : ScriptArgs());
});

const ScriptShape<Owner*> objects([](Owner* const& object) { return scripted(*object); });
// Made for scripts: it lives as long as they hold it, until it is shown.
const ScriptShape<std::shared_ptr<Owner>> madeObjects([](const std::shared_ptr<Owner>& made) -> ScriptValue {
    auto wrapped = wrap(made);
    // Entered as a script's own, so that leave() doesn't take it for a part that the game has
    // built in when it is moved later.
    addedByScripts.insert(made);
    // The wrapper owns the object unless it already stands in a parent. What isn't a Node3D has no
    // parent and is held too.
    if (auto* node = dynamic_cast<Node3D*>(made.get()); !node || !node->parent()) wrapped->held = made;
    return wrapped;
});
// The listener gets the address of a variable that holds the pointer to the row, hence the two
// dereferences.
const bool rowsAreShown = (
    ScriptListener::shapes[&Arg::of<UIBase3D*>] =
        [](const void* row) { return scripted(**static_cast<UIBase3D* const*>(row)); },
    true);

const bool isKnown = (enterClass(classOf<Dialog>), enterClass(classOf<Group>), enterClass(classOf<UIBase3D>),
                      enterClass(classOf<TextField>), true);  // no layout names them
// From here on scripts that name a class reach CompiledClass::find(), which knows both the game's
// classes and the layouts.
const bool isShown = (Script::compiled = CompiledClass::find, true);

}  // namespace

// Who goes on from an object by a script is that script to others.
ScriptValue scripted(Owner& object) {
    // A script that extends the object comes first, then the script of a Lone, and the wrapper
    // last. The wrapper needs shared_from_this(), so the object has to belong to a shared_ptr
    // already and can't be passed here from its own constructor.
    if (Extension::isByScript(object)) return Extension::of(object).script;
    if (auto* lone = dynamic_cast<Lone*>(&object)) return lone->script;
    return wrap(object.shared_from_this());
}

void tellScripts(UIBase3D& part, const std::string& event) {
    // Listeners of scripts are kept in the Extension, so a part without one has nobody to tell.
    if (Extension::known(part)) sendEvent(part, event, nullptr);
}

std::string classNameOf(const Owner& object) {
    // The demangled name is allocated with malloc(), so it has to be released by free() and not by
    // delete. If demangling fails the pointer is null, and the raw name of the type is used.
    std::unique_ptr<char, void (*)(void*)> whole(abi::__cxa_demangle(typeid(object).name(), nullptr, nullptr, nullptr),
                                                 std::free);
    std::string name = whole ? whole.get() : typeid(object).name();
    // Keeps what follows the last colon, so "game::shop::Row" gives "Row". Without a colon rfind()
    // returns npos, npos + 1 is 0, and the whole name stays.
    return name.substr(name.rfind(':') + 1);
}
