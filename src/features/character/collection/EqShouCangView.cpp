#include "base/maps.h"
#include "base/text.h"
#include "features/character/collection/messages.h"
#include "gamedata/Definitions.h"
#include "gamedata/events.h"
#include "gamedata/isFor.h"
#include "gamedata/ItemDataManager.h"
#include "gamedata/ItemUtil.h"
#include "gamedata/MoreUtil.h"
#include "gamedata/Prompts.h"
#include "gamedata/rowIds.h"
#include "gamedata/UserData.h"
#include "screens/hooks.h"
#include "screens/panels/rules.h"
#include "screens/panels/SystemOpen.h"
#include "screens/whyDear.h"
#include "screens/widgets/AddTishi.h"
#include "screens/widgets/attributes.h"
#include "screens/widgets/Color.h"
#include "screens/widgets/TabPane.h"
#include "screens/widgets/TaskUtil.h"
#include "screens/widgets/UIeffadd.h"
#include "script/Offer.h"
#include "script/ScriptEvents.h"
#include "shoucang_anniuUI.h"
#include "shoucangUI.h"

#include <map>

namespace {

const ScriptEvent<> shoucangtishi("shoucangtishi");

const Refusal collections(ByCode, {collectItem});
const Refusal collectionLists(Never, {listCollected});

bool isSpare(const PropsVO& piece) {
    auto* equip = dynamic_cast<const EquipVO*>(&piece);
    return equip && !ItemUtil::isNeeded(*equip);
}

// Collections of equipment, for each class that the player has. He hands in a piece for each part.
class ShouCangDataControl : public BaseControl {
public:
    static constexpr int32_t parts[] = {1, 2, 3, 4, 5, 6, 7, 8, 9, 11};

    ShouCangDataControl() {
        reply(listCollected, [this](const std::vector<Collected>& all) {
            for (const Collected& collection : all)
                for (const CollectedParts& job : collection.classes) collected_[{collection.id, job.job}] = job.parts;
            SendEvent(shoucangtishi);
        });
        reply(collectItem, [this](const Asked<GivenPiece>& given) {
            collected_[{given->id, given->job}].push_back(given->part);
            SendEvent(shoucangtishi);
        });
        addEvent(Events::eqdata_update, [] { SendEvent(shoucangtishi); });
    }
    void start() override { con.Send(listCollected); }
    void s_jihuo(int32_t id, int32_t part, int32_t job) { con.Send(collectItem, GivenPiece{id, part, job}); }

    // Its tiers; the first one tells about the collection as well.
    static const Value& rowsOf(int32_t id) { return table("collection")[id]; }
    static int32_t pieceOf(int32_t id, size_t place, int32_t job) {  // 0 when none fits the player
        return getCanUseEQ(rowsOf(id)[0]["items"][static_cast<int>(place)], job);
    }
    static int32_t getCanUseEQ(const Value& pieces, int32_t job) {
        for (const Value& piece : pieces.items()) {
            const Value& item = table("item")[piece.i()];
            if (!item.isNull() && isFor(item, job)) return piece.i();
        }
        return 0;
    }
    bool isCollected(int32_t id, int32_t part, int32_t job) const { return has(valueIn(collected_, {id, job}), part); }
    int32_t countOf(int32_t id, int32_t job) const {
        return static_cast<int32_t>(valueIn(collected_, {id, job}).size());
    }
    // In how many of its places such a piece is still missing.
    int32_t placesFor(int32_t cid, int32_t id, int32_t job) const {
        int32_t free = 0;
        const Value& pieces = rowsOf(id)[0]["items"];
        for (size_t place = 0; place < std::size(parts); ++place)
            free += any(pieces[static_cast<int>(place)].items(), [=](const Value& one) { return one.i() == cid; }) &&
                    pieceOf(id, place, job) == cid && !isCollected(id, parts[place], job);
        return free;
    }
    // He has a piece that is missing there, and doesn't need it himself.
    bool canGive(int32_t id, size_t place, int32_t job) const {
        int32_t piece = pieceOf(id, place, job);
        if (!piece || isCollected(id, parts[place], job)) return false;
        return any(session<ItemDataManager>().getItemArrByItemCid(piece),
                   [](const auto& own) { return isSpare(*own); });
    }
    bool canGive(int32_t id, int32_t job) const {
        for (size_t place = 0; place < std::size(parts); ++place)
            if (canGive(id, place, job)) return true;
        return false;
    }

private:
    std::map<std::pair<int32_t, int32_t>, std::vector<int32_t>> collected_;
};

template <class F> bool anyCollection(F holds) {
    return any(session<UserData>().funArr, [&](int32_t job) {
        return any(table("collection").fields(), [&](const Value::Field& row) { return holds(row.key.i(), job); });
    });
}

const RedDot collectionWaits("shoucang", 0, [] {
    return anyCollection([](int32_t id, int32_t job) { return session<ShouCangDataControl>().canGive(id, job); });
});

// Who recycles equipment keeps what a collection still wants: of several that are alike the first ones.
bool isWanted(const DragVO& piece) {
    auto* equip = dynamic_cast<const EquipVO*>(&piece);
    if (!equip || !SystemOpen::OpenMobuleBoo("btn_shoucang", Silently)) return false;
    int32_t wanted = 0;
    anyCollection([&](int32_t id, int32_t job) {
        wanted += session<ShouCangDataControl>().placesFor(piece.cid, id, job);
        return false;
    });
    auto isBefore = [&](const PropsVO& other) {
        return other.cid == piece.cid && other.id < piece.id && isSpare(other);
    };
    return wanted && isSpare(*equip) && wanted > ItemUtil::countOthers(*equip, isBefore);
}
const Controller<ShouCangDataControl> shouCangDataControl;
const Answer collected(Hooks::isGanShouCang, isWanted);

struct Shown {
    int32_t id = 0;
    bool isWaiting = false;
};

struct shouCangItem : shoucang_anniuUI {
    void dataSource(const Shown& shown) {
        lab_name.text(ShouCangDataControl::rowsOf(shown.id)[0].s("name"));
        showTishi(*this, shown.isWaiting, 150, 4);
    }
    void dataSource(const Value& row) override {  // a script's list
        dataSource(Shown{row.i("id"), row["tishi"].truthy()});
    }
};

struct EqShouCangView : shoucangUI {
    ShouCangDataControl& control = session<ShouCangDataControl>();
    BaseControl server_;
    TabPane& classes = add<TabPane>(then([this](int) { draw(); }), false);
    std::vector<int32_t> ids;
    int place = -1;  // the chosen one; -1: the first to which he could give something

    EqShouCangView() {
        classes.addBtnArr({&but_juese, &btn_chenghao, &btn_tianfu});
        for (const Value::Field& row : table("collection").fields()) ids.push_back(row.key.i());
        user_zb.init(false, "shoucang");
        user_zb.selectClickHandler(then(&EqShouCangView::select));
        btnbox.selectedIndex(0);
        btnbox.selectHandler(then([this](int) {
            startOver();
            draw();
        }));
        click(btn_jihuo, &EqShouCangView::ask);
        click(lab_dm1, [this] { Prompts::exeStr(control.rowsOf(id())[0].s("jump")); });
        server_.reply(listCollected, *this, &EqShouCangView::listed);
        server_.reply(collectItem, *this, &EqShouCangView::given);
        redrawOn(shoucangtishi, &EqShouCangView::showDots);
    }
    int32_t id() const {
        auto row = static_cast<size_t>(std::max(btnbox.selectedIndex(), 0));
        return row < ids.size() ? ids[row] : 0;
    }
    int32_t job() const {
        const auto& owned = session<UserData>().funArr;
        auto tab = static_cast<size_t>(std::max(classes.index(), 0));
        return tab < owned.size() ? owned[tab] : myself().faction;
    }
    Itembox& slotAt(size_t i) const { return *user_zb.getitemBox(control.parts[i]); }

    void startOver() override { place = -1; }
    void opened() override {
        const auto& owned = session<UserData>().funArr;
        for (size_t i = 0; i < 3; ++i) {
            UIButton& button = *classes.getBut(static_cast<int>(i));
            button.visible(owned.size() > 1 && i < owned.size());
            if (i < owned.size()) button.label(MoreUtil::jobName(owned[i]));
        }
        classes.setindex(0, true);
    }
    // What he has given is done with, also when the answer was lost.
    void listed() {
        bool wasMissing = place >= 0 && btn_jihuo.visible();
        if (wasMissing && control.isCollected(id(), control.parts[place], job())) startOver();
        draw();
    }
    // He may look at another one by now.
    void given(const Asked<GivenPiece>& piece) {
        if (!isPopup()) return;
        constexpr int untilSpent = 200;  // the bag tells it behind the answer
        bool isHere = piece->id == id() && piece->job == job() && piece->part == control.parts[place];
        draw();
        if (!isHere) return;
        UIeffadd::playOnceEff(UIeffadd::JIHUO, *this, 430, 320);
        doOnce(untilSpent, [this] {
            startOver();
            draw();
        });
    }
    // What the bag could give, for each collection, class and place.
    void showDots() {
        std::vector<Shown> all;
        for (int32_t id : ids) all.push_back({id, control.canGive(id, job())});
        btnbox.array<shouCangItem>(std::move(all));
        const auto& owned = session<UserData>().funArr;
        for (size_t i = 0; i < owned.size(); ++i)
            showTishi(*classes.getBut(static_cast<int>(i)),
                      any(ids, [&](int32_t id) { return control.canGive(id, owned[i]); }), 50);
        for (size_t i = 0; i < std::size(control.parts); ++i)
            if (UIBase3D* dot = showTishi(slotAt(i), control.canGive(id(), i, job()), 44, 2)) dot->gray(false);
    }
    void draw() {
        if (!isPopup()) return;
        int chosen = place;
        auto look = std::make_shared<UsData>();
        look->gender = myself().gender;
        look->faction = job();
        for (size_t i = 0; i < std::size(control.parts); ++i)
            if (int32_t piece = control.pieceOf(id(), i, job()))
                look->wear(control.parts[i], asEquip(MoreUtil::getVobycid(piece)));
        renwu.setData(look.get());
        user_zb.usdata(look);
        const Value& rows = control.rowsOf(id());
        lab_name.text(rows[0].s("name"));
        lab_dm1.label(TaskUtil::getStrName(rows[0].s("jump")));
        showTiers(rows);
        size_t first = 0;
        for (size_t i = std::size(control.parts); i--;) {
            bool isCollected = control.isCollected(id(), control.parts[i], job());
            for (const auto& part : slotAt(i).children())  // but not the dot
                if (auto* seen = dynamic_cast<UIBase3D*>(part.get())) seen->gray(!isCollected);
            lab_buwei[i]->color(isCollected ? Color::GREEN : Color::GRAY);
            if (control.canGive(id(), i, job())) first = i;
        }
        showDots();
        user_zb.selectItem(slotAt(chosen < 0 ? first : static_cast<size_t>(chosen)));
    }
    void showTiers(const Value& rows) {
        int32_t have = control.countOf(id(), job());
        for (size_t i = 0; i < lab_shuxing.size(); ++i) {
            const Value& row = rows[static_cast<int>(i)];
            auto all = getNeedProArr(row["property"], job());
            lab_shuxing[i]->text(
                all.empty() ? "" : row.s("amount") + "件 " + attributeName(all[0].part) + ":" + all[0].value);
            lab_shuxing[i]->color(have >= row.i("amount") ? Color::GREEN : Color::GRAY);
        }
        lab_num.text(std::to_string(have) + "/" + std::to_string(std::size(control.parts)));
    }

    void select(Basebox* slot) {
        auto at = std::ranges::find(control.parts, slot->index);
        if (at == std::end(control.parts)) return;
        place = static_cast<int>(at - control.parts);
        bool isCollected = control.isCollected(id(), *at, job());
        showIf(!isCollected, btn_jihuo);
        showIf(isCollected, yijihuo);
    }
    void ask() { MyAlert({collecting, id(), place, job()}); }
    static Asking collecting(int32_t id, int place, int32_t job) {
        auto& control = session<ShouCangDataControl>();
        int32_t piece = control.pieceOf(id, static_cast<size_t>(place), job);
        if (!heldOf(piece)) {
            AlertCode(215362);
            return Asking();
        }
        auto mine = session<ItemDataManager>().lastToGo(piece, 1);
        bool isForged = !ItemUtil::isCanHuiByXilian(*mine);
        return {isForged ? language(215206, withReason(*mine)) : language(215363, mine->name),
                {[](int32_t id, int32_t part, int32_t job) { session<ShouCangDataControl>().s_jihuo(id, part, job); },
                 id, control.parts[place], job}};
    }
};

const Registered<EqShouCangView> shoucang("shoucang");

// For scripts.
struct CollectedPieces {
    std::vector<int32_t> partArr, cidArr;
};
ScriptValue dicData() {  // by collection and class: "3_2"
    auto& control = session<ShouCangDataControl>();
    auto all = std::make_shared<ScriptMap>();
    for (int32_t id : rowIds(table("collection")))
        for (int32_t job = 1; job <= 3; ++job) {
            CollectedPieces pieces;
            for (size_t place = 0; place < std::size(control.parts); ++place) {
                pieces.cidArr.push_back(control.pieceOf(id, place, job));
                if (control.isCollected(id, control.parts[place], job)) pieces.partArr.push_back(control.parts[place]);
            }
            all->set(std::to_string(id) + "_" + std::to_string(job), toScript(pieces));
        }
    return all;
}
// By the key that it has there.
bool canTishiItem(const std::string& key, std::shared_ptr<const DragVO> piece) {
    auto* equip = dynamic_cast<const EquipVO*>(piece.get());
    auto names = split(key, '_');
    int32_t id = Value(names.front()).i(), job = Value(names.back()).i();
    return equip && !ItemUtil::isNeeded(*equip) && has(session<UserData>().funArr, job) &&
           session<ShouCangDataControl>().placesFor(equip->cid, id, job);
}
const Offer<&ShouCangDataControl::s_jihuo, &ShouCangDataControl::getCanUseEQ> forScripts;
const OfferAs collectionAnswers[] = {
    {"ShouCangDataControl.S_data", &ShouCangDataControl::start},
    {"ShouCangDataControl.dicData", Told{dicData}},
    {"ShouCangDataControl.canTishiItem", canTishiItem},
    {"ShouCangDataControl.tishi", Told{[] { return RedDot::isOn("shoucang"); }}},
    {"ShouCangDataControl.isGanShouCang",
     [](std::shared_ptr<const DragVO> piece) { return piece && isWanted(*piece); }},
};

}  // namespace
