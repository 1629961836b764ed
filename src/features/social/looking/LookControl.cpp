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
constexpr size_t places = 35;
constexpr int32_t firstTreasure = 12, bell = 10;  // parts that all classes share

template <class T> void put(std::vector<std::shared_ptr<T>>& list, int32_t place, const std::shared_ptr<T>& item) {
    if (place < 0 || place >= 1000) return;
    list.resize(std::max(list.size(), static_cast<size_t>(place) + 1));
    list[static_cast<size_t>(place)] = item;
}

int32_t placeOf(int32_t seq) {
    int32_t place = MapUtil::getBodyFunSeq(seq) - SequenceUtil::sBody - 1;
    return place >= 3000 ? place - 3000 : place;
}

// Another class than the first one has clothes of its own; all else is shared.
bool isSeen(const EquipVO& item, bool hasOtherClass) {
    bool isOfClass = item.part < firstTreasure && item.part != bell;
    return !hasOtherClass || !isOfClass || item.basouIndex > SequenceUtil::sBody1;
}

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

struct LookControl : BaseControl {
    LookControl() {
        addEvent(Events::s_lookother, [this](int64_t id, const std::optional<std::string>& view) {
            con.Send(lookAtPlayer, id, Aside{view.value_or(UserGNControl::lookView)});
        });
        reply(lookAtPlayer, *this, &LookControl::r_lookother);
        reply(Events::s_lookotherhero, [](const LookedAtHero& hero) {
            if (UIopenManager::isOpen("paihangbang")) SendEvent(Events::paihangUserdatahero, hero);
        });
    }

    void r_lookother(const LookedAt& seen, Asked<int64_t>, const Asked<std::string>& view) {
        auto viewed = recordOf(seen);
        wear(seen, *viewed);
        for (const auto& [level, spirit] : seen.parts) viewed->qianhuaPart.push_back({level, spirit});
        for (const auto& [part, values] : seen.washed) viewed->otherXilian[part] = values;
        for (const auto& [part, level] : seen.awakened) viewed->otherQiLingPart[part] = level;
        for (const auto& [slot, values] : seen.infused) viewed->zhulingData[slot] = values;
        session<LastViewed>().player = viewed;
        show(viewed, view);
    }

    static void wear(const LookedAt& seen, ViewedPlayer& data) {
        auto current = std::ranges::find(seen.otherJop, seen.faction);
        bool hasOtherClass = current != seen.otherJop.end() && current != seen.otherJop.begin();
        data.eqvoarr.assign(places, nullptr);
        for (const ItemRecord& record : seen.equips) {
            auto item = asEquip(record.make());
            if (!item) continue;
            item->id = 0;
            item->other = 1;
            item->basouIndex = record.seq;
            item->userData = data.weak_from_this();
            if (record.seq < SequenceUtil::sBody1) put(data.showBaseEqarr, placeOf(record.seq), item);
            if (!isSeen(*item, hasOtherClass)) continue;
            put(data.eqvoarr, placeOf(record.seq), item);
        }
        if (auto outfit = data.wornAt(EqConst::WING_SHIZ)) data.equips[EqConst::WING] = outfit->cid;
        std::vector<int32_t> awakened;
        for (const auto& [part, level] : seen.awakened)
            if (auto worn = data.wornAt(part))
                awakened.push_back(std::min(level, table("item")[worn->cid].i("qilinglvl_max")));
        data.qilinglvl = LevelSuits::reached(LevelSuits::Awakened, awakened);
        for (const auto& [seq, cid] : seen.gems)
            put(data.baoshiPart, seq - SequenceUtil::GetType(seq) - 1, std::make_shared<GemVO>(cid, seq));
    }

    // To the screen that has asked, if it is still open; or in a window of its own.
    static void show(const std::shared_ptr<UsData>& data, const std::string& view) {
        struct Asker {
            std::string_view view;
            const char* panel;
            EventOf<std::shared_ptr<UsData>> seen;
        };
        const Asker askers[] = {{"paihangbang", "paihangbang", Events::paihangUserdata},
                                {"wangchengzhengba", "wangchengzhengba", Events::up_tolveka},
                                {"DiaoXiang", "wangchengzhengba", s_diaoxiangxingxiang},
                                {"weiming", "weiming", WeiMingPaiHang}};
        for (const Asker& asker : askers)
            if (asker.view == view) return UIopenManager::isOpen(asker.panel) ? SendEvent(asker.seen, data) : void();
        if (view == "mobaichengzhu" && UIopenManager::isOpen(view)) return SendEvent(Events::refreshChengZhuView, data);
        UIopenManager::Open({"otherinfo", 0, MenuParams::OPEN, data});
    }
};

const Controller<LookControl> lookControl;

}  // namespace
