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

const ScriptEvent<> shoucangtishi("shoucangtishi");  // the collections have changed, or what the player could hand in

const Refusal collections(ByCode, {collectItem});
const Refusal collectionLists(Never, {listCollected});

bool isSpare(const PropsVO& item) {
    auto* equip = dynamic_cast<const EquipVO*>(&item);
    return equip && !ItemUtil::isNeeded(*equip);
}

// The collections of equipment (收藏). For each of his classes the player can hand in a piece for each part of the
// body. `part` is the number of a body part, `place` its index in `parts`.
class ShouCangDataControl : public BaseControl {
public:
    static constexpr int32_t parts[] = {1, 2, 3, 4, 5, 6, 7, 8, 9, 11};

    ShouCangDataControl() {
        reply(listCollected, [this](const std::vector<Collected>& collections) {
            for (const Collected& collection : collections)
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

    // The tiers of a collection. The first row also has the name and the pieces of the whole collection.
    static const Value& rowsOf(int32_t id) { return table("collection")[id]; }
    // The kind of item that is collected in a place. 0 when the class can use none of them.
    static int32_t pieceOf(int32_t id, size_t place, int32_t job) {
        return getCanUseEQ(rowsOf(id)[0]["items"][static_cast<int>(place)], job);
    }
    // The first of these kinds of items that the class can use, or 0.
    static int32_t getCanUseEQ(const Value& kinds, int32_t job) {
        for (const Value& kind : kinds.items()) {
            const Value& item = table("item")[kind.i()];
            if (!item.isNull() && isFor(item, job)) return kind.i();
        }
        return 0;
    }
    bool isCollected(int32_t id, int32_t part, int32_t job) const { return has(valueIn(collected_, {id, job}), part); }
    int32_t countOf(int32_t id, int32_t job) const {
        return static_cast<int32_t>(valueIn(collected_, {id, job}).size());
    }
    // In how many places of the collection an item of the kind `cid` is still missing.
    int32_t placesFor(int32_t cid, int32_t id, int32_t job) const {
        int32_t missing = 0;
        const Value& kinds = rowsOf(id)[0]["items"];
        for (size_t place = 0; place < std::size(parts); ++place) {
            bool isListed =
                any(kinds[static_cast<int>(place)].items(), [=](const Value& kind) { return kind.i() == cid; });
            bool isWantedHere = isListed && pieceOf(id, place, job) == cid;
            if (isWantedHere && !isCollected(id, parts[place], job)) ++missing;
        }
        return missing;
    }
    // Whether the player has a piece that is missing in this place and that he doesn't need himself.
    bool canGive(int32_t id, size_t place, int32_t job) const {
        int32_t kind = pieceOf(id, place, job);
        if (!kind || isCollected(id, parts[place], job)) return false;
        return any(session<ItemDataManager>().getItemArrByItemCid(kind),
                   [](const auto& item) { return isSpare(*item); });
    }
    bool canGive(int32_t id, int32_t job) const {
        for (size_t place = 0; place < std::size(parts); ++place)
            if (canGive(id, place, job)) return true;
        return false;
    }

private:
    std::map<std::pair<int32_t, int32_t>, std::vector<int32_t>> collected_;  // parts, by collection and class
};

// Whether `holds` returns true for at least one collection and class of the player.
template <class F> bool anyCollection(F holds) {
    return any(session<UserData>().funArr, [&](int32_t job) {
        return any(table("collection").fields(), [&](const Value::Field& row) { return holds(row.key.i(), job); });
    });
}

const RedDot collectionWaits("shoucang", 0, [] {
    return anyCollection([](int32_t id, int32_t job) { return session<ShouCangDataControl>().canGive(id, job); });
});

// Whether a collection still needs this piece of equipment, so that it shouldn't be recycled. If the player has more
// equal pieces than the collections need, this is only true for the first ones.
bool isWanted(const DragVO& piece) {
    auto* equip = dynamic_cast<const EquipVO*>(&piece);
    if (!equip || !SystemOpen::OpenMobuleBoo("btn_shoucang", Silently)) return false;
    int32_t missing = 0;
    for (int32_t job : session<UserData>().funArr)
        for (const Value::Field& row : table("collection").fields())
            missing += session<ShouCangDataControl>().placesFor(piece.cid, row.key.i(), job);
    if (!missing || !isSpare(*equip)) return false;

    auto isEarlierEqual = [&](const PropsVO& other) {
        return other.cid == piece.cid && other.id < piece.id && isSpare(other);
    };
    return ItemUtil::countOthers(*equip, isEarlierEqual) < missing;
}
const Controller<ShouCangDataControl> shouCangDataControl;
const Answer collected(Hooks::isGanShouCang, isWanted);

// A row in the list of collections. `canGive`: the player has something to hand in.
struct ListedCollection {
    int32_t id = 0;
    bool canGive = false;
};

struct shouCangItem : shoucang_anniuUI {
    void dataSource(const ListedCollection& collection) {
        lab_name.text(ShouCangDataControl::rowsOf(collection.id)[0].s("name"));
        showTishi(*this, collection.canGive, 150, 4);
    }
    void dataSource(const Value& row) override {  // a row from a script
        dataSource(ListedCollection{row.i("id"), row["tishi"].truthy()});
    }
};

// The window in which the player hands in equipment for a collection.
struct EqShouCangView : shoucangUI {
    static constexpr int firstPossible = -1;

    ShouCangDataControl& control = session<ShouCangDataControl>();
    BaseControl server_;
    TabPane& classes = add<TabPane>(then([this](int) { draw(); }), false);
    std::vector<int32_t> ids;  // the collections, in the order of the list
    // The place that the player has chosen. With `firstPossible` it is the first place for which he has a piece.
    int place = firstPossible;

    EqShouCangView() {
        classes.addBtnArr({&classButton1, &classButton2, &classButton3});
        for (const Value::Field& row : table("collection").fields()) ids.push_back(row.key.i());
        equipmentView.init(false, "shoucang");
        equipmentView.selectClickHandler(then(&EqShouCangView::select));
        collectionList.selectedIndex(0);
        collectionList.selectHandler(then([this](int) {
            startOver();
            draw();
        }));
        click(collectButton, &EqShouCangView::ask);
        click(sourceButton, [this] { Prompts::exeStr(control.rowsOf(id())[0].s("jump")); });
        server_.reply(listCollected, *this, &EqShouCangView::listed);
        server_.reply(collectItem, *this, &EqShouCangView::given);
        redrawOn(shoucangtishi, &EqShouCangView::showDots);
    }
    int32_t id() const {
        auto row = static_cast<size_t>(std::max(collectionList.selectedIndex(), 0));
        return row < ids.size() ? ids[row] : 0;
    }
    int32_t job() const {
        const auto& owned = session<UserData>().funArr;
        auto tab = static_cast<size_t>(std::max(classes.index(), 0));
        return tab < owned.size() ? owned[tab] : myself().faction;
    }
    Itembox& slotAt(size_t i) const { return *equipmentView.getitemBox(control.parts[i]); }

    void startOver() override { place = firstPossible; }
    void opened() override {
        const auto& ownedClasses = session<UserData>().funArr;
        for (size_t i = 0; i < 3; ++i) {
            UIButton& button = *classes.getBut(static_cast<int>(i));
            button.visible(ownedClasses.size() > 1 && i < ownedClasses.size());
            if (i < ownedClasses.size()) button.label(MoreUtil::jobName(ownedClasses[i]));
        }
        classes.setindex(0, true);
    }
    // Forgets the chosen place when its piece has been collected. The answer to `collectItem` does the same, but it may
    // have been lost.
    void listed() {
        bool wasMissing = place >= 0 && collectButton.visible();
        if (wasMissing && control.isCollected(id(), control.parts[place], job())) startOver();
        draw();
    }
    // The effect is only played if the player still looks at the place for which he has handed in the piece.
    void given(const Asked<GivenPiece>& piece) {
        if (!isPopup()) return;
        constexpr int untilBagIsUpdated = 200;  // milliseconds; the server updates the bag after its answer
        bool isChosen = piece->id == id() && piece->job == job() && piece->part == control.parts[place];
        draw();
        if (!isChosen) return;
        UIeffadd::playOnceEff(UIeffadd::JIHUO, *this, 430, 320);
        doOnce(untilBagIsUpdated, [this] {
            startOver();
            draw();
        });
    }
    // Puts a red dot on each collection, class and place for which the player has a piece.
    void showDots() {
        std::vector<ListedCollection> collections;
        for (int32_t id : ids) collections.push_back({id, control.canGive(id, job())});
        collectionList.array<shouCangItem>(std::move(collections));

        const auto& ownedClasses = session<UserData>().funArr;
        for (size_t i = 0; i < ownedClasses.size(); ++i) {
            bool canGiveAny = any(ids, [&](int32_t id) { return control.canGive(id, ownedClasses[i]); });
            showTishi(*classes.getBut(static_cast<int>(i)), canGiveAny, 50);
        }

        for (size_t i = 0; i < std::size(control.parts); ++i) {
            UIBase3D* dot = showTishi(slotAt(i), control.canGive(id(), i, job()), 44, 2);
            if (dot) dot->gray(false);  // the slot may be grey
        }
    }
    // Shows the selected collection: a figure that wears its pieces, the tiers and the red dots.
    void draw() {
        if (!isPopup()) return;
        int chosenPlace = place;  // filling the slots below can change `place`
        showPieces();
        const Value& tiers = control.rowsOf(id());
        nameLabel.text(tiers[0].s("name"));
        sourceButton.label(TaskUtil::getStrName(tiers[0].s("jump")));
        showTiers(tiers);
        for (size_t i = 0; i < std::size(control.parts); ++i) markCollected(i);
        size_t shownPlace = chosenPlace < 0 ? firstPlaceToFill() : static_cast<size_t>(chosenPlace);
        showDots();
        equipmentView.selectItem(slotAt(shownPlace));
    }
    // Shows a figure that wears all pieces of the collection, and the pieces in the slots around it.
    void showPieces() {
        auto figure = std::make_shared<UsData>();
        figure->gender = myself().gender;
        figure->faction = job();
        for (size_t i = 0; i < std::size(control.parts); ++i) {
            int32_t kind = control.pieceOf(id(), i, job());
            if (kind) figure->wear(control.parts[i], asEquip(MoreUtil::getVobycid(kind)));
        }
        figureViewer.setData(figure.get());
        equipmentView.usdata(figure);
    }
    // Pieces that the player hasn't handed in yet are grey.
    void markCollected(size_t i) {
        bool isCollected = control.isCollected(id(), control.parts[i], job());
        for (const auto& child : slotAt(i).children())
            if (auto* component = dynamic_cast<UIBase3D*>(child.get())) component->gray(!isCollected);
        partLabel[i]->color(isCollected ? Color::GREEN : Color::GRAY);
    }
    // The first place for which the player has a piece. 0 if there is none.
    size_t firstPlaceToFill() const {
        for (size_t i = 0; i < std::size(control.parts); ++i)
            if (control.canGive(id(), i, job())) return i;
        return 0;
    }
    // Each tier is a number of pieces with the attribute that they give. The tiers that the player has reached are
    // green.
    void showTiers(const Value& tiers) {
        int32_t collectedCount = control.countOf(id(), job());
        for (size_t i = 0; i < tierLabel.size(); ++i) {
            const Value& tier = tiers[static_cast<int>(i)];
            std::string text;
            auto attributes = getNeedProArr(tier["property"], job());
            if (!attributes.empty())
                text = tier.s("amount") + "件 " + attributeName(attributes[0].part) + ":" + attributes[0].value;
            tierLabel[i]->text(text);
            tierLabel[i]->color(collectedCount >= tier.i("amount") ? Color::GREEN : Color::GRAY);
        }
        countLabel.text(std::to_string(collectedCount) + "/" + std::to_string(std::size(control.parts)));
    }

    void select(Basebox* slot) {
        auto part = std::ranges::find(control.parts, slot->index);
        if (part == std::end(control.parts)) return;
        place = static_cast<int>(part - control.parts);
        bool isCollected = control.isCollected(id(), *part, job());
        showIf(!isCollected, collectButton);
        showIf(isCollected, collectedImage);
    }
    void ask() { MyAlert({collecting, id(), place, job()}); }
    // The question before the player hands in a piece. It warns him if he has improved the piece.
    static Asking collecting(int32_t id, int place, int32_t job) {
        constexpr int32_t pieceIsMissing = 215362, improvedIsLost = 215206, askToCollect = 215363;
        auto& control = session<ShouCangDataControl>();
        int32_t kind = control.pieceOf(id, static_cast<size_t>(place), job);
        if (!heldOf(kind)) {
            AlertCode(pieceIsMissing);
            return Asking();
        }
        auto item = session<ItemDataManager>().lastToGo(kind, 1);
        bool isImproved = !ItemUtil::isCanHuiByXilian(*item);
        auto collect = [](int32_t id, int32_t part, int32_t job) {
            session<ShouCangDataControl>().s_jihuo(id, part, job);
        };
        return {isImproved ? language(improvedIsLost, withReason(*item)) : language(askToCollect, item->name),
                {collect, id, control.parts[place], job}};
    }
};

const Registered<EqShouCangView> shoucang("shoucang");

// For scripts: the parts that the player has handed in, and the kinds of items that are collected.
struct CollectedPieces {
    std::vector<int32_t> partArr, cidArr;
};
// The pieces of all collections. The key "3_2" stands for collection 3 and class 2.
ScriptValue dicData() {
    auto& control = session<ShouCangDataControl>();
    auto piecesByKey = std::make_shared<ScriptMap>();
    for (int32_t id : rowIds(table("collection")))
        for (int32_t job = 1; job <= 3; ++job) {
            CollectedPieces pieces;
            for (size_t place = 0; place < std::size(control.parts); ++place) {
                pieces.cidArr.push_back(control.pieceOf(id, place, job));
                if (control.isCollected(id, control.parts[place], job)) pieces.partArr.push_back(control.parts[place]);
            }
            piecesByKey->set(std::to_string(id) + "_" + std::to_string(job), toScript(pieces));
        }
    return piecesByKey;
}
// Whether the player could hand in this piece for a collection. `key` is one of the keys in dicData().
bool canTishiItem(const std::string& key, std::shared_ptr<const DragVO> piece) {
    auto* equip = dynamic_cast<const EquipVO*>(piece.get());
    auto numbers = split(key, '_');
    int32_t id = Value(numbers.front()).i(), job = Value(numbers.back()).i();
    bool isPossible = equip && !ItemUtil::isNeeded(*equip) && has(session<UserData>().funArr, job);
    return isPossible && session<ShouCangDataControl>().placesFor(equip->cid, id, job);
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
