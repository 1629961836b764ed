/*
 * Keeps the values that the player's attributes have reached through kernels, as the server last
 * sent them, and compares them with the limits in the table. From this follows whether a held
 * kernel can still be used, which drives both the event after each update and the red dot. The
 * same values feed the player's combat power.
 */
#include "features/forge/beastsoul/BeastSoulControl.h"

#include "base/lists.h"
#include "features/forge/beastsoul/events.h"
#include "gamedata/ItemDataManager.h"
#include "gamedata/UserData.h"
#include "gamedata/ZhanDouLi.h"
#include "screens/panels/rules.h"
#include "screens/widgets/attributes.h"
#include "session/hud/events.h"

BeastSoulControl::BeastSoulControl() {
    request(Events::S_GetBeastSoulData, 101109);
    request(Events::S_UseBeastKernel, 101111);
    // The list is replaced as a whole, and a value's position in it is the attribute's number. The
    // event must follow the assignment, because isLianJinGan() reads the new values.
    reply(501109, [this](const std::vector<int32_t>& values) {
        lianjinValue_ = values;
        SendEvent(Events::S_BeastSoulIsTrue, isLianJinGan());
    });
    reply(501111, [this] { start(); });  // it doesn't say what they have become
}

// The table holds either a single id or a list. A list of several has one for each faction,
// counted from 1, so faction 2 takes entry 1; a list of one serves all factions.
int32_t BeastSoulControl::idOf(int32_t attribute) {
    const Value& ids = rowOf(attribute)["shuxing_id"];
    return ids.size() ? ids[ids.size() > 1 ? myself().faction - 1 : 0].i() : ids.i();
}

std::string BeastSoulControl::nameOf(int32_t attribute) { return attributeName(idOf(attribute)); }

const std::vector<BeastSoulControl::Kernel>& BeastSoulControl::kernels() {
    // Built on the first call and then kept, so the table must be loaded by then. In each row,
    // item_id and rand_numbers run in parallel: entry i of both describes the same kernel.
    static const std::vector<Kernel> all = [] {
        std::vector<Kernel> kernels;
        for (int32_t attribute = 0; attribute < attributes; ++attribute) {
            const Value& row = rowOf(attribute);
            for (int i = 0; i < static_cast<int>(row["item_id"].size()); ++i)
                kernels.push_back({row["item_id"][i].i(), attribute, row["rand_numbers"][i].i()});
        }
        return kernels;
    }();
    return all;
}

int32_t BeastSoulControl::limitOf(int32_t attribute) { return rowOf(attribute)["max_shuxing"][myself().trangeLvl].i(); }

// Gives 0 until the server's first answer, and for an attribute beyond the end of its list.
int32_t BeastSoulControl::valueOf(int32_t attribute) const {
    auto place = static_cast<size_t>(attribute);
    return place < lianjinValue_.size() ? lianjinValue_[place] : 0;
}

bool BeastSoulControl::isFull(int32_t attribute) const {
    // A limit of 0 means that there is none, so such an attribute never counts as full. With a
    // limit of 300, it is full from 300 on.
    int32_t limit = limitOf(attribute);
    return limit && valueOf(attribute) >= limit;
}

bool BeastSoulControl::canUse(const Kernel& kernel) const {
    return !isFull(kernel.attribute) && heldOf(kernel.cid) > 0;
}

bool BeastSoulControl::isLianJinGan() const {
    return any(kernels(), [this](const Kernel& kernel) { return canUse(kernel); });
}

namespace {

int32_t power() {
    // Indexed by attribute id, not by the attribute's number: if attribute 0 has id 5, its value
    // goes to place 5. Places without a kernel attribute stay empty, and at() throws if an id lies
    // beyond the end.
    std::vector<Value> property(BeastSoulControl::attributes * 8);
    for (int32_t attribute = 0; attribute < BeastSoulControl::attributes; ++attribute)
        property.at(static_cast<size_t>(BeastSoulControl::idOf(attribute))) =
            session<BeastSoulControl>().valueOf(attribute);
    return ZhanDouLi::eqZhanli(property);
}
const PowerSource kernels(ZhanDouLi::Kernels, power);
const Controller<BeastSoulControl> beastSoulControl;
const RedDot canEat("zb_zhuzao", 1, [] { return session<BeastSoulControl>().isLianJinGan(); });

}  // namespace
