// Offers slots for items, grids of slots and lists of attributes to scripts, which use them in their own windows.
#include "features/chat/TweenItemPanel.h"
#include "gamedata/DragVO.h"
#include "gamedata/EqConst.h"
#include "gamedata/SequenceUtil.h"
#include "screens/widgets/AddTishi.h"
#include "screens/widgets/BaseBoxpanel.h"
#include "screens/widgets/BigitemBox.h"
#include "screens/widgets/Itembox.h"
#include "screens/widgets/PageUIControl.h"
#include "screens/widgets/ProTextShow.h"
#include "screens/widgets/slotMarks.h"
#include "script/Extension.h"
#include "script/Offer.h"
#include "script/Script.h"
#include "velm/Clip.h"
#include "velm/UIButton.h"
#include "velm/UILabel.h"

namespace {

using Item = BaseBoxpanel::Item;
using Equipment = std::shared_ptr<const EquipVO>;  // needn't belong to the player

// Creates a slot. `target` is the name of its background picture, or an Image in a layout. In the second case the slot
// takes the picture's place. With `showsBackground` false the slot has no background.
template <class Slot> ScriptValue slotFor(ScriptValue target, int, int, bool showsBackground) {
    // Only an object can be a picture from a layout. For a name, object() gives null, so
    // `placeholder` stays null and the name itself becomes the skin below.
    auto* placeholder = target.object() ? fromScript<Image*>(target) : nullptr;
    std::string skin = placeholder ? placeholder->skin() : fromScript<std::string>(target);
    ScriptArgs none;
    // The slot is created through the script class, without arguments, as if a script had called
    // `new`. So `created` is an object that the script can keep, and `slot` is only a reference to
    // the part behind it, which is set up here before the script gets it.
    ScriptValue created = Script::compiled(std::string(className<Slot>()))->construct(none);
    auto& slot = *fromScript<Slot*>(created);
    slot.skin(showsBackground ? skin : "");
    if (placeholder) {
        // Only the position and the skin come from the picture, not its size. The slot isn't added
        // to a parent here, so that is left to the script.
        slot.setPosition(placeholder->x(), placeholder->y());
        placeholder->removeSelf();
    }
    return created;
}
// The four values after each function are the defaults for arguments that a script leaves out. The
// two numbers are accepted so that calls which pass them still fit, but slotFor() doesn't use
// them.
const OfferAs madeSlots[] = {
    {"Basebox.new", slotFor<Basebox>, "png.comp.gezi_beibao1", 0, 0, true},
    {"BigitemBox.new", slotFor<BigitemBox>, "png.comp.gezi_beibao1", 0, 0, true},
    {"Itembox.new", slotFor<Itembox>, "png.comp.gezi_beibao1", 0, 0, true},
};
// A script can set these two properties of a slot to false, to hide the marks for bound and for enhanced items. A
// property that no script has set allows its mark. The game's own slots don't have these properties.
constexpr char boundMark[] = "isShowBindImg", enhancedMark[] = "isShowQiangHuaLabel";
// The name is a template argument, so each mark gets a plain function of its own that fits into
// the tables below. The same name serves as the property and as the key under which the answer is
// stored.
template <auto& mark> bool allows(Basebox& slot) {
    ScriptValue isAllowed = Extension::of(slot).own.get(mark);
    return isAllowed.isUndefined() || isAllowed.truthy();
}
// This only stores the answer and doesn't touch a mark that is already shown. showbind() and
// showreglvl() look at it when they are called, so a script sets the property before it calls
// them.
template <auto& mark> void allow(Basebox& slot, bool on) { Extension::of(slot).own.set(mark, on); }
// Entries that take an Itembox need that kind of slot, and the others work with a Basebox.
// `showTips` and `_isShowTips` are two names for the same field, so a change through one is seen
// through the other. nullptr stands where there is no getter.
const OfferProperty slotProperties[] = {
    {boundMark, allows<boundMark>, allow<boundMark>},
    {enhancedMark, allows<enhancedMark>, allow<enhancedMark>},
    {"data", [](Basebox& slot) { return slot.data(); }, [](Basebox& slot, Item item) { slot.data(item); }},
    {"lock", [](Basebox& slot) { return slot.lock(); }, [](Basebox& slot, bool on) { slot.lock(on); }},
    {"itemSelect", [](Basebox& slot) { return slot.itemSelect(); },
     [](Basebox& slot, bool on) { slot.itemSelect(on); }},
    {"index", &Basebox::index},
    {"isSkill", &Basebox::isSkill},
    {"isShowZhenbao", &Basebox::isShowZhenbao},
    {"isKuan", &Basebox::isKuan},
    {"isShowColor", &Basebox::isShowColor},
    {"isShowCounts", &Basebox::isShowCounts},
    {"isShowTipsBut", &Basebox::isShowTipsBut},
    {"showTips", &Basebox::showTips},
    {"_isShowTips", &Basebox::showTips},
    {"_itemFrom", &Basebox::itemFrom},
    {"doubleHandler", nullptr, [](Basebox& slot, Callback f) { slot.doubleHandler(f); }},
    {"canDrag", &Itembox::canDrag},
    {"drawBackCallStart", &Itembox::drawBackCallStart},
    {"drawBackCallEnd", &Itembox::drawBackCallEnd},
    {"isCtrl", &Itembox::isCtrl},
    {"isShift", &Itembox::isShift},
    {"isShowJianTou", &Itembox::isShowJianTou},
    {"textStr", nullptr, [](Itembox& slot, std::string text) { slot.textStr(text); }},
    {"textShow", nullptr,
     [](Itembox& slot, bool on) {
         // Hiding erases the text, and setting `textShow` to true does nothing. To show a text
         // again, a script has to set `textStr` once more.
         if (!on) slot.textStr("");
     }},
};
// The path of the item's icon, in the form in which scripts pass it to ToolFlyVo.
Value pictureOf(Basebox& slot) { return Value::object({{"key", slot.icon()}, {"skin", slot.icon()}}); }
// These also have to work for an empty slot: `Conuts` is then 0 and `proVo` is null. `proVo` is
// null as well if the slot holds something other than a PropsVO, while `data` returns any kind of
// item.
const OfferProperty readOnlySlotProperties[] = {
    {"showimgimg", pictureOf},
    {"showimgimg3D", pictureOf},
    {"proVo",
     [](Basebox& slot) { return std::dynamic_pointer_cast<const PropsVO>(slot.data()) ? slot.data() : nullptr; }},
    {"Conuts", [](Basebox& slot) { return slot.data() ? slot.data()->counts : 0; }},
    {"itemW", [](Basebox& slot) { return slot.itemW; }},
};
// showbind() and showreglvl() don't skip the call if the script has forbidden the mark. They pass
// on false or level 0 instead, so that the slot is told about each new item. With enhanced marks
// forbidden, showreglvl(7) becomes showreglvl(0).
const OfferMember slotMembers[] = {
    {"clear", &Basebox::clear},
    {"showcool", [](Basebox&, double, double) {}},  // does nothing: these slots don't show cooldowns
    {"setImageSize", &Basebox::setImageSize},
    {"changeWH",
     [](Basebox& slot, double w, double h) {
         slot.setSize(w, h);
         slot.setImageSize(w, h);
     }},
    {"setImagePos", [](Basebox& slot, double x, double y) { slot.getChildByName("icon")->setPosition(x, y); }},
    {"showbind", [](Basebox& slot, bool on) { slot.showbind(on && allows<boundMark>(slot)); }},
    {"showreglvl", [](Basebox& slot, int level) { slot.showreglvl(allows<enhancedMark>(slot) ? level : 0); }},
    {"showZhulvl", [](Basebox& slot, int level) { showPicture(slot, "png.comp.bao", level > 0); }},
    {"showQiLinglvl",
     [](Basebox& slot, Equipment equip) {
         // The check for null has to come first, because the other two conditions read the
         // equipment. If one of the three fails, showPicture() is still called, with false.
         showPicture(slot, "png.comp.ling", equip && equip->qlvl > 0 && EqConst::isShenZhuang(equip->part));
     }},
    {"showLvl", [](Basebox& slot, Equipment equip, bool on) { showLvl(slot, equip.get(), on); }, true},
    {"addYSLable", [](Basebox& slot, Equipment equip) { addYSLable(slot, equip.get()); }},
    {"showJobImage",
     [](Basebox& slot, int job) {
         // The order matters, because the index is the number of the job minus one. Job 2 turns on
         // "png.comp.fa" and turns off the other two, and a job outside 1 to 3 turns off all
         // three, so a slot never keeps the picture of an earlier job.
         constexpr const char* skins[] = {"png.comp.zhan", "png.comp.fa", "png.comp.dao"};
         for (int i = 0; i < 3; ++i) showPicture(slot, skins[i], job == i + 1);
     }},
    {"removeColor", [](Basebox& slot) { unmark(slot, "color"); }},
    {"showTishi", [](Basebox& slot, bool on) { showTishi(slot, on); }},
    {"setOtherData",
     [](Basebox& slot, int id) {
         // The slot is emptied first, so that the mark for a closed cell is put on a slot without
         // an item.
         slot.clear();
         markClosedCell(slot, id);
     }},
    {"showOtherImg",
     [](Basebox& slot, std::string skin, double x, double y) { slot.mark<Image>("other", x, y).skin(skin); }, 0, 0},
    {"showOtherClip",
     [](Basebox& slot, std::string skin, int frame, int rows) {
         // The clip is a mark with a fixed name, apart from the "other" mark of showOtherImg(), so
         // a slot can have both. The number of rows is set before the skin, and the frame is
         // chosen last, when the division of the picture is known.
         auto& clip = slot.mark<Clip>("otherClip", 0, 0);
         clip.clipY(rows);
         clip.skin(skin);
         clip.index(frame);
     }},
    // setJianTou() and addJianTou() show an arrow for equipment that is better than the player's own. setJianTou() gets
    // the equipment and compares it, and addJianTou() gets the name of the arrow's animation. Null or an empty name
    // removes the arrow.
    {"setJianTou",
     [](Itembox& slot, Equipment equip) {
         // The old arrow goes first in every case, so none remains if the equipment is null or the
         // slot's `isShowJianTou` is false. Otherwise isBetter() decides which arrow is shown.
         unmark(slot, "jiantou");
         if (equip && slot.isShowJianTou) slot.showJianTou(Hooks::isBetter(*equip));
     },
     nullptr},
    {"addJianTou",
     [](Itembox& slot, std::string name) {
         unmark(slot, "jiantou");
         // Any name other than "lvjiantou" gives the arrow for another class. Unlike setJianTou(),
         // this doesn't look at `isShowJianTou`, because the script has already decided.
         if (!name.empty()) slot.showJianTou(name == "lvjiantou" ? Better::Now : Better::OtherClass);
     }},
    {"getEquptPart",
     [](Basebox&, Equipment equip) { return equip ? std::optional(getEquptPart(*equip)) : std::nullopt; }},
};
// Registers how an item is turned into a script value when it is an argument of a listener. The
// key is the address of Arg::of<Item>, which stands for the type, and so the cast from `const
// void*` is only right for this entry. The bool has no meaning: it exists so that the function
// runs during static initialization.
const bool itemsAreConverted = [] {
    ScriptListener::shapes[&Arg::of<Item>] = [](const void* item) { return toScript(*static_cast<const Item*>(item)); };
    return true;
}();

// `row` and `col` have no defaults. The values at the end start with `offx`, so a grid has offsets
// 9 and 8 and an `itemw` of 70 unless the script says otherwise. SlotLook takes the opposite of
// `autohide`: the default false is passed on as true.
const OfferAs grid(
    "BaseBoxpanel.new",
    [](int row, int col, int offx, int offy, std::string skin, bool autohide, bool big, bool isShowColor,
       double itemw) -> std::shared_ptr<Owner> {
        return make<BaseBoxpanel>(row, col, SlotLook{offx, offy, skin, !autohide, big, isShowColor, itemw});
    },
    9, 8, "png.comp.gezi_beibao1", false, false, true, 70);
// setData() treats null like an empty list. isTheGrey() gets a sequence number of the bag instead
// of an index and converts it: SequenceUtil::sBag + 1 is cell 0, and sBag + 3 is cell 2. After
// that it does the same as isLock().
const OfferMember gridMembers[] = {
    {"getitemArr", &BaseBoxpanel::getitemArr},
    {"setData", [](BaseBoxpanel& grid,
                   std::optional<std::vector<Item>> items) { grid.setData(items.value_or(std::vector<Item>())); }},
    {"additem", &BaseBoxpanel::additem},
    {"deleteitem", &BaseBoxpanel::deleteitem},
    {"cleartItem", &BaseBoxpanel::cleartItem},
    {"setClickhander",
     [](BaseBoxpanel& grid, Callback tapped, std::string type) {
         // Only the exact string "doubleClick" selects the double click. Every other type, and a
         // missing one, sets the handler for single taps.
         type == "doubleClick" ? grid.setDoubleClick(tapped) : grid.setClickhander(tapped);
     },
     "click"},
    {"setDoubleClick", &BaseBoxpanel::setDoubleClick},
    {"isLock", &BaseBoxpanel::isLock, false},
    {"isTheGrey", [](BaseBoxpanel& grid, int32_t seq, bool grey) { grid.isLock(seq - SequenceUtil::sBag - 1, grey); },
     false},
    {"changelen", &BaseBoxpanel::changelen},
    {"getUserLen", &BaseBoxpanel::getUserLen},
};

// The horizontal position of a part. A script gives the part itself, or a record with these fields.
struct HorizontalRange {
    double x, width;
};
// `itemw` is the width of the first slot, or 0 for a grid without slots, so the list is checked
// before its first element is read.
const OfferProperty gridProperties[] = {
    {"autohide", [](BaseBoxpanel& grid) { return grid.autohide(); },
     [](BaseBoxpanel& grid, bool on) {
         grid.autohide(on);
         // Starts again with all slots visible, whichever value was set. Otherwise a slot that was
         // hidden under the earlier setting could stay hidden.
         for (Basebox* slot : grid.getitemArr()) slot->visible(true);
     }},
    {"itemw", [](BaseBoxpanel& grid) { return grid.getitemArr().empty() ? 0 : grid.getitemArr()[0]->width(); }},
    {"isShowTips", nullptr, [](BaseBoxpanel& grid, bool on) { grid.isShowTips(on); }},
    {"targetObj", nullptr,
     [](BaseBoxpanel& grid, std::optional<HorizontalRange> place) {
         // Null changes nothing, so the grid keeps the range it had before.
         if (place) grid.targetObj(place->x, place->width);
     }},
};

// Grids whose items the player can drag. The second one has several pages.
const OfferAs grids[] = {
    {"BaseItempanel.new",
     [](std::string from, int row, int col, int offx, int offy, std::string skin) -> std::shared_ptr<Owner> {
         return make<BaseItempanel>(from, row, col, SlotLook{offx, offy, skin, true});
     },
     7, 7, "png.comp.gezi_beibao1"},
    {"TweenItemPanel.new",
     [](std::string from, int row, int col, int offx, int offy, std::string skin, bool asNeeded,
        int pages) -> std::shared_ptr<Owner> {
         // A page count of 0 is reserved for `asNeeded`. A script that passes 0 or a negative
         // number without `asNeeded` therefore gets one page, and not the other mode by accident.
         return make<TweenItemPanel>(from, row, col, asNeeded ? 0 : std::max(pages, 1),
                                     SlotLook{offx, offy, skin, true});
     },
     nullptr, 8, 7, 4, 4, "png.comp.gezi_beibao1", false, 4},
};
// The selection belongs to both kinds of grids, while getData() and chongzhiling() need the one
// with pages. chongzhiling() goes back to the first page, whose index is 0.
const OfferMember pageMembers[] = {
    {"clearSelected", &BaseItempanel::clearSelected},
    {"isSelect", &BaseItempanel::isSelect},
    {"getData", &TweenItemPanel::getData},
    {"chongzhiling", [](TweenItemPanel& grid) { grid.selectedButIndex(0); }},
};
const OfferProperty pageProperties[] = {
    {"isSelse", &BaseItempanel::isSelse},
    {"isShowJianTou", nullptr, [](BaseItempanel& grid, bool on) { grid.isShowJianTou(on); }},
    {"selectedButIndex", [](TweenItemPanel& grid) { return grid.selectedButIndex(); },
     [](TweenItemPanel& grid, int page) { grid.selectedButIndex(page); }},
    {"tweenHandler", nullptr, [](TweenItemPanel& grid, Callback turned) { grid.tweenHandler(turned); }},
    {"addButY", &TweenItemPanel::addButY},
    {"butJianJu", &TweenItemPanel::butJianJu},
    {"huaDongJuLi", &TweenItemPanel::huaDongJuLi},
};

// Divides a list into pages, and shows the page number between two buttons. If a script leaves out one of these three
// parts, an invisible one is created in its place.
struct Pager : PageUIControl {
    using Parts = std::array<std::shared_ptr<Node3D>, 3>;
    // The casts aren't checked, so `parts` must hold the left button, the right button and the
    // label in this order. The base class is built first and takes references from the parameter,
    // and the member of the same name then shares ownership, so the three parts live at least as
    // long as the pager.
    Pager(const Parts& parts, int length, Callback turned)
        : PageUIControl(static_cast<UIButton&>(*parts[0]), static_cast<UIButton&>(*parts[1]),
                        static_cast<UILabel&>(*parts[2]), length, turned),
          parts(parts) {}
    const Parts parts;
    // The whole list, of which getcurrArr() returns the current page. PageUIControl itself is only
    // told the length.
    std::vector<ScriptValue> data;
};
// A part that the script passes is shared with the script. A part created here belongs to the
// pager alone.
template <class Part> std::shared_ptr<Node3D> givenOr(Part* part) { return part ? part->self() : make<Part>(); }
const OfferAs pager("PageUIControl.new",
                    [](UIButton* left, UIButton* right, UILabel* label, int length,
                       Callback turned) -> std::shared_ptr<Owner> {
                        Pager::Parts parts{givenOr(left), givenOr(right), givenOr(label)};
                        // A length of 0 or less becomes 1, so the control never starts with an
                        // empty length.
                        return make<Pager>(parts, std::max(length, 1), turned);
                    });
const OfferMember pagerMembers[] = {
    {"setData",
     [](Pager& pager, std::vector<ScriptValue> all) {
         // The list is stored before its length is passed on. If that leads to a call of `turned`,
         // the script already gets entries of the new list from getcurrArr().
         pager.data = all;
         pager.setData(static_cast<int>(all.size()));
     }},
    {"getcurrArr", [](Pager& pager) { return pager.getcurrArr(pager.data); }},
    {"getIndexToindex", &PageUIControl::getIndexToindex},
    {"setMaxlen", &PageUIControl::setMaxlen},
    {"setIndex", &PageUIControl::setIndex},
    {"setIndexTo", &PageUIControl::setIndexTo},
    {"maxIndex", &PageUIControl::maxIndex},
    {"setVis", &PageUIControl::setVis},
};
// Writing `data` replaces only the list and doesn't pass on its length. If the number of entries
// changes, scripts use setData().
const OfferProperty pagerProperties[] = {
    {"index", &PageUIControl::index, &PageUIControl::setIndexTo},
    {"data", &Pager::data},
};

// Writes the attributes of an item into the labels of a script's window.
struct Attributes : Owner, ProTextShow {
    std::vector<std::shared_ptr<Node3D>> parts;  // keeps the labels alive, because ProTextShow has only pointers
};
using Labels = std::vector<UILabel*>;
using Images = std::vector<UIBase3D*>;
// A column may have gaps: null entries are skipped here but stay in the column, so the positions
// of the other parts don't shift. This only adds to `parts`; setArr() is what empties it.
template <class Part> void keepAlive(Attributes& show, const std::vector<Part*>& column) {
    for (Part* part : column)
        if (part) show.parts.push_back(part->self());
}
const OfferAs attributes("ProTextShow.new", []() -> std::shared_ptr<Owner> { return make<Attributes>(); });
const OfferProperty attributeCounts[] = {
    {"regLen", [](Attributes& show) { return show.regLen; }, [](Attributes& show, int all) { show.regLen = all; }},
    {"haveLen", [](Attributes& show) { return show.haveLen; }, [](Attributes& show, int all) { show.haveLen = all; }},
};
// The defaults belong to the last arguments. In setRegText() they start with the job, but
// setProt() has one only for `filter` and setProtName() only for `filter` and `ranges`, so scripts
// must pass a job to these two.
const OfferMember attributeMembers[] = {
    {"setArr",
     [](Attributes& show, Labels names, Labels values, std::optional<Labels> known, int rows) {
         Labels next = known.value_or(Labels());
         // Lets go of the labels of an earlier call and also of the pictures that setImgArr()
         // added. So setArr() comes first, and setImgArr() after it.
         show.parts.clear();
         for (Labels* column : {&names, &values, &next}) {
             // Columns are only shortened, never filled up: with 3 rows, five labels become three,
             // and two stay two. A negative number counts as 0, because it would turn into a huge
             // size when converted to size_t.
             column->resize(std::min<size_t>(column->size(), std::max(rows, 0)));
             keepAlive(show, *column);
         }
         show.setArr(names, values, next);
     },
     nullptr, 3},
    {"setImgArr",
     [](Attributes& show, std::optional<Images> arrows, std::optional<Images> grounds) {
         // The pictures are added to the labels that setArr() has stored, so both stay alive. Null
         // stands for an empty list, which also replaces the pictures given to the base class
         // before.
         keepAlive(show, arrows.value_or(Images()));
         keepAlive(show, grounds.value_or(Images()));
         show.setJianArr(arrows.value_or(Images()));
         show.setImglabArr(grounds.value_or(Images()));
     }},
    {"setRegText",
     [](Attributes& show, Value vector, int job, bool filter, std::optional<std::vector<Attribute>> following,
        bool hero) { show.setRegText(vector, job, filter, following.value_or(std::vector<Attribute>()), hero); },
     0, true, nullptr, false},
    {"setNext", [](Attributes& show, Value vector, int job, bool filter) { show.setNext(vector, job, filter); }, 0,
     true},
    {"setProt", [](Attributes& show, Value vector, int job, bool filter) { show.setProt(vector, job, filter); }, true},
    {"setProtName",
     [](Attributes& show, Value vector, int job, bool filter, bool ranges) {
         show.setProtName(vector, job, filter, ranges);
     },
     true, true},
    {"clearName", [](Attributes& show, std::string text, int count) { show.clearName(text, count); }, "", 3},
    {"clearReg", [](Attributes& show, std::string text, int count) { show.clearReg(text, count); }, "", 0},
    {"clearNext", [](Attributes& show, std::string text, int count) { show.clearNext(text, count); }, "", 0},
    {"setProtNameValu", &Attributes::setProtNameValu},
    {"clearNextAll", &Attributes::clearNextAll},
    {"setLableVisible", &Attributes::setLableVisible},
    {"setAwardText", [](Attributes& show, std::vector<std::string> ids,
                        std::vector<std::string> counts) { show.setAwardText(ids, counts); }},
};

}  // namespace
