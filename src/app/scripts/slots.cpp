// Slots of items, grids of them, and rows of attributes, as scripts fill them in their own windows.
#include "gamedata/DragVO.h"
#include "screens/widgets/BaseBoxpanel.h"
#include "screens/widgets/Itembox.h"
#include "screens/widgets/ProTextShow.h"
#include "script/Offer.h"
#include "velm/UILabel.h"

namespace {

using Held = BaseBoxpanel::Item;

// `data`, `lock` and `itemSelect` are each one name for reading and for setting, so a plain member
// pointer would be ambiguous. The lambdas pick the overload, and the type of their second
// parameter tells what a script's value is turned into. The other entries have a single meaning
// and can be given directly.
const OfferProperty slotProperties[] = {
    {"data", [](Basebox& slot) { return slot.data(); }, [](Basebox& slot, Held thing) { slot.data(thing); }},
    {"lock", [](Basebox& slot) { return slot.lock(); }, [](Basebox& slot, bool on) { slot.lock(on); }},
    {"itemSelect", [](Basebox& slot) { return slot.itemSelect(); },
     [](Basebox& slot, bool on) { slot.itemSelect(on); }},
    {"index", &Basebox::index},
    {"canDrag", &Itembox::canDrag},
    {"drawBackCallStart", &Itembox::drawBackCallStart},
    {"drawBackCallEnd", &Itembox::drawBackCallEnd},
    {"isCtrl", &Itembox::isCtrl},
    {"isShift", &Itembox::isShift},
    {"isShowJianTou", &Itembox::isShowJianTou},
};

// The six values at the end are the defaults of the last six parameters; `row` and `col` have
// none. With only those two given, a script gets offx 9, offy 8, the usual skin, autohide and big
// off, and isShowColor on.
const OfferAs grid(
    "BaseBoxpanel.new",
    [](int row, int col, int offx, int offy, std::string skin, bool autohide, bool big,
       bool isShowColor) -> std::shared_ptr<Owner> {
        // `autohide` is turned round on its way into SlotLook: the default false arrives there as
        // true.
        return make<BaseBoxpanel>(row, col, SlotLook{offx, offy, skin, !autohide, big, isShowColor});
    },
    9, 8, "png.comp.gezi_beibao1", false, false, true);
// `setData` takes an optional list, so a script may pass null or nothing and the grid gets an
// empty list. A call of `isLock` without a value means false.
const OfferMember gridMembers[] = {
    {"getitemArr", &BaseBoxpanel::getitemArr},
    {"setData", [](BaseBoxpanel& grid,
                   std::optional<std::vector<Held>> things) { grid.setData(things.value_or(std::vector<Held>())); }},
    {"additem", &BaseBoxpanel::additem},
    {"deleteitem", &BaseBoxpanel::deleteitem},
    {"cleartItem", &BaseBoxpanel::cleartItem},
    {"setClickhander", &BaseBoxpanel::setClickhander},
    {"setDoubleClick", &BaseBoxpanel::setDoubleClick},
    {"isLock", &BaseBoxpanel::isLock, false},
    {"changelen", &BaseBoxpanel::changelen},
    {"getUserLen", &BaseBoxpanel::getUserLen},
};

// Joins the two bases, so that `make` can hand the object out as an Owner while the members below
// call ProTextShow on the same object.
struct Attributes : Owner, ProTextShow {};
using Labels = std::vector<UILabel*>;
// The new object takes no arguments; a script passes its labels afterwards with `setArr`.
const OfferAs attributes("ProTextShow.new", []() -> std::shared_ptr<Owner> { return make<Attributes>(); });
// The values after a function are defaults for its last parameters, and they differ between
// members that look alike. `setRegText` and `setNext` can do without `job`, which is then 0, but
// `setProt` and `setProtName` need it. `clearName` has a count of 3 by default, `clearReg` and
// `clearNext` have 0. The third list of `setArr` may be left out and is then empty.
const OfferMember attributeMembers[] = {
    {"setArr", [](Attributes& show, Labels names, Labels values,
                  std::optional<Labels> next) { show.setArr(names, values, next.value_or(Labels())); }},
    {"setRegText", [](Attributes& show, Value vector, int job, bool filter) { show.setRegText(vector, job, filter); },
     0, true},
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
    {"setAwardText", [](Attributes& show, std::vector<std::string> ids,
                        std::vector<std::string> counts) { show.setAwardText(ids, counts); }},
};

}  // namespace
