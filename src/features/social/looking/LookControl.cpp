#include "features/crossserver/castle/events.h"
#include "features/crossserver/worship/events.h"
#include "features/social/looking/messages.h"
#include "features/social/rankings/events.h"
#include "gamedata/Definitions.h"
#include "gamedata/EqConst.h"
#include "gamedata/LevelSuits.h"
#include "gamedata/SequenceUtil.h"
#include "gamedata/ViewedPlayer.h"
#include "net/BaseControl.h"
#include "screens/panels/UIopenManager.h"
#include "screens/widgets/events.h"
#include "screens/widgets/UserGNControl.h"
#include "script/registry.h"
#include "script/ScriptEvents.h"
#include "world/map/MapUtil.h"

namespace {

const Refusal looks(Silent, {lookAtPlayer, Events::s_lookotherhero});

const ScriptEvent<std::shared_ptr<UsData>> s_diaoxiangxingxiang("s_diaoxiangxingxiang");
const ScriptEvent<std::shared_ptr<UsData>> WeiMingPaiHang("WeiMingPaiHang");
constexpr size_t partCount = 35;  // parts of the body that can have equipment

// Puts an item into a list by its index. Does nothing when the server has sent an index that makes no sense.
template <class T> void putAt(std::vector<std::shared_ptr<T>>& list, int32_t index, const std::shared_ptr<T>& item) {
    if (index < 0 || index >= 1000) return;
    list.resize(std::max(list.size(), static_cast<size_t>(index) + 1));
    list[static_cast<size_t>(index)] = item;
}

// The index of the part of the body that belongs to a slot. Each class of the player has slots of its own for the same
// parts.
int32_t partIndexOf(int32_t seq) {
    constexpr int32_t toHero = SequenceUtil::nyBody - SequenceUtil::sBody;  // a hero has slots of his own
    int32_t index = MapUtil::getBodyFunSeq(seq) - SequenceUtil::sBody - 1;
    return index >= toHero ? index - toHero : index;
}

// Whether the player wears this item with his present class. `usesOtherClass` means that it isn't his first one. Each
// class has its own clothes and weapons, while the other equipment is shared by all classes.
bool isWornNow(const EquipVO& item, bool usesOtherClass) {
    constexpr int32_t firstSharedPart = 12, bell = 10;  // the bell is shared, too
    bool isShared = item.part >= firstSharedPart || item.part == bell;
    bool isOfOtherClass = item.basouIndex > SequenceUtil::sBody1;
    return !usesOtherClass || isShared || isOfOtherClass;
}

// Converts the player from the server's message into the record that the windows show. His equipment is added later.
std::shared_ptr<ViewedPlayer> recordOf(const LookedAt& seen) {
    auto data = std::make_shared<ViewedPlayer>();
    data->kind = AnKind::USER;
    data->id = seen.id;
    data->nickname = seen.nickname;
    data->faction = seen.faction;
    data->gender = seen.gender;
    data->zhandou = seen.zhandou;
    data->lvl = seen.lvl;
    data->trangeLvl = seen.trangeLvl;
    data->familyId = seen.familyId;
    data->familyName = seen.familyName;
    data->otherJop = seen.otherJop;
    for (const auto& [suppression, resistance] : seen.zhi) {
        data->zhiyz.push_back(suppression);
        data->zhidk.push_back(resistance);
    }
    return data;
}

// Requests the equipment of another player, and passes it to the screen on which the player has asked for it.
struct LookControl : BaseControl {
    LookControl() {
        addEvent(Events::s_lookother, [this](int64_t id, const std::optional<std::string>& view) {
            con.Send(lookAtPlayer, id, Aside{view.value_or(UserGNControl::lookView)});
        });
        reply(lookAtPlayer, *this, &LookControl::showPlayer);
        reply(Events::s_lookotherhero, [](const LookedAtHero& hero) {
            if (UIopenManager::isOpen("paihangbang")) SendEvent(Events::paihangUserdatahero, hero);
        });
    }

    void showPlayer(const LookedAt& seen, Asked<int64_t>, const Asked<std::string>& view) {
        auto viewed = recordOf(seen);
        addEquipment(seen, *viewed);
        for (const auto& [level, spirit] : seen.parts) viewed->qianhuaPart.push_back({level, spirit});
        for (const auto& [part, values] : seen.washed) viewed->otherXilian[part] = values;
        for (const auto& [part, level] : seen.awakened) viewed->otherQiLingPart[part] = level;
        for (const auto& [slot, values] : seen.infused) viewed->zhulingData[slot] = values;
        session<LastViewed>().player = viewed;
        show(viewed, view);
    }

    // Adds all that the player wears: the equipment of his present class, that of his first class, and the gems.
    static void addEquipment(const LookedAt& seen, ViewedPlayer& player) {
        auto currentClass = std::ranges::find(seen.otherJop, seen.faction);
        bool usesOtherClass = currentClass != seen.otherJop.end() && currentClass != seen.otherJop.begin();
        player.eqvoarr.assign(partCount, nullptr);
        for (const ItemRecord& record : seen.equips) {
            auto item = asEquip(record.make());
            if (!item) continue;
            item->id = 0;
            item->other = 1;  // it belongs to another player
            item->basouIndex = record.seq;
            item->userData = player.weak_from_this();
            bool isOfFirstClass = record.seq < SequenceUtil::sBody1;
            if (isOfFirstClass) putAt(player.showBaseEqarr, partIndexOf(record.seq), item);
            if (isWornNow(*item, usesOtherClass)) putAt(player.eqvoarr, partIndexOf(record.seq), item);
        }
        if (auto wingOutfit = player.wornAt(EqConst::WING_SHIZ)) player.equips[EqConst::WING] = wingOutfit->cid;
        addAwakening(seen, player);
        for (const auto& [seq, cid] : seen.gems)
            putAt(player.baoshiPart, seq - SequenceUtil::GetType(seq) - 1, std::make_shared<GemVO>(cid, seq));
    }
    // Computes which set bonus the player has reached by awakening his equipment. A level above the highest one of the
    // worn item doesn't count.
    static void addAwakening(const LookedAt& seen, ViewedPlayer& player) {
        std::vector<int32_t> levels;
        for (const auto& [part, level] : seen.awakened)
            if (auto item = player.wornAt(part))
                levels.push_back(std::min(level, table("item")[item->cid].i("qilinglvl_max")));
        player.qilinglvl = LevelSuits::reached(LevelSuits::Awakened, levels);
    }

    // Passes the player to the screen `view` that has asked for him. If it was closed in the meantime, nothing happens.
    // For other screens a window with his equipment opens.
    static void show(const std::shared_ptr<UsData>& player, const std::string& view) {
        struct Asker {
            std::string_view view;
            const char* panel;  // the key of the panel that contains the screen
            EventOf<std::shared_ptr<UsData>> event;
        };
        const Asker askers[] = {{"paihangbang", "paihangbang", Events::paihangUserdata},
                                {"wangchengzhengba", "wangchengzhengba", Events::up_tolveka},
                                {"DiaoXiang", "wangchengzhengba", s_diaoxiangxingxiang},
                                {"weiming", "weiming", WeiMingPaiHang}};
        const Asker* asker = std::ranges::find(askers, view, &Asker::view);
        if (asker != std::end(askers)) {
            if (UIopenManager::isOpen(asker->panel)) SendEvent(asker->event, player);
            return;
        }
        bool isWorship = view == "mobaichengzhu" && UIopenManager::isOpen(view);
        if (isWorship) return SendEvent(Events::refreshChengZhuView, player);
        UIopenManager::Open({"otherinfo", 0, MenuParams::OPEN, player});
    }
};

const Controller<LookControl> lookControl;

}  // namespace
