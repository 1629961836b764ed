#include "features/welfare/retrieval/events.h"
#include "features/welfare/retrieval/Missed.h"
#include "fuli_ziyuan_listUI.h"
#include "fuli_ziyuanUI.h"
#include "gamedata/DateUtil.h"
#include "gamedata/Definitions.h"
#include "gamedata/MoneyUtil.h"
#include "gamedata/UserData.h"
#include "gamedata/XinHuoDongGanS.h"
#include "screens/Deal.h"
#include "screens/panels/ActivityPanel.h"
#include "screens/panels/events.h"
#include "screens/widgets/BaseBoxpanel.h"
#include "screens/widgets/setAwaditem.h"
#include "script/Offer.h"
#include "script/session.h"
#include "velm/OfferRow.h"

namespace {

constexpr int32_t askToRetrieve = 215232;
constexpr const char* nothingLeftText = "没有可找回资源";

// Keeps the list of what the player has missed yesterday, in the server's order.
struct RetrievalControl : BaseControl {
    std::vector<Retrievable> rows;

    RetrievalControl() {
        reply(Events::S_ZiYuanZhaoHuiData, [this](const std::vector<Retrievable>& newRows) {
            rows = newRows;
            reportChange();
        });
        reply(Events::S_ZiYuanZhaoHui, [this](const Retrieved& retrieved) {
            for (Retrievable& row : rows)
                if (row.id == retrieved.id) row.num = retrieved.num;
            reportChange();
        });
    }
    void start() override { SendEvent(Events::S_ZiYuanZhaoHuiData); }
    void reportChange() const {
        SendEvent(Events::ziyuanzhaohuiUpdate, rows);
        SendEvent(Events::return_xinhuodonglist);  // renews the red dots
    }
    bool hasDot() const {
        return any(rows, [](const Retrievable& row) { return row.isOpen(); });
    }
};

const Value& backOf(const Retrievable& row) { return table("back")[row.id]; }
int32_t priceOf(const Retrievable& row) { return row.num * backOf(row).i("gold"); }
Missed missedOf(const Retrievable& row, int32_t runs, bool isFree) {
    return {row, runs, isFree, {DateUtil::Mydays(), myself().lvl, myself().lunlvl, myself().trangeLvl}};
}
// `mode` is a Retrievable::Mode.
void retrieve(const Retrievable& row, int32_t mode) { SendEvent(Events::S_ZiYuanZhaoHui, row.id, mode); }

// The question before the player pays for the whole reward.
Asking retrieving(int32_t id) {
    const Retrievable* row = findIn(session<RetrievalControl>().rows, id, &Retrievable::id);
    if (!row || !row->isOpen()) {
        Alert(nothingLeftText);
        return Asking();
    }
    return paying({MoneyUtil::Yuanbao, priceOf(*row)}, language(askToRetrieve),
                  {retrieve, *row, int32_t{Retrievable::Ingots}});
}

struct zhaohuiListItem : fuli_ziyuan_listUI {
    Retrievable shown{};
    BaseBoxpanel& rewards = addOver<BaseBoxpanel>(rewardSlotImage, 4, 1, SlotLook{.offx = 4});

    zhaohuiListItem() {
        click(retrieveFreeButton, [this] { retrieve(shown, Retrievable::Free); });
        click(retrieveButton, [this] { MessageAlert({retrieving, shown.id}, {.cancel = true}); });
    }
    // Shows the missed reward, and the buttons that retrieve it. A retrieved row shows what the player has got.
    void dataSource(const Retrievable& row) {
        shown = row;
        bool isRetrieved = row.num >= Retrievable::retrieved;
        int32_t runs = isRetrieved ? backOf(row).i("max_count") : row.num;
        bool wasFree = isRetrieved && row.num % Retrievable::retrieved == Retrievable::Free;
        Missed missed = missedOf(row, std::max(runs, 1), wasFree);
        setAwaditem(rewards, missed.items, missed.counts);
        nameLabel.text(missed.name + " " + std::to_string(runs) + "次");
        priceLabel.text(MoneyUtil::getMoneyShowStr(priceOf(row)));
        retrieveFreeButton.label("免费找回" + std::to_string(Missed::freePercentage(row.id)) + "%");
        showIf(row.isOpen(), retrieveFreeButton, retrieveButton, ingotIcon, priceLabel);
        showIf(isRetrieved, retrievedImage);
        showIf(row.num <= 0, nothingMissedImage);
    }
};

// The page on which the player retrieves rewards that he has missed yesterday: a part of each for free, or the whole
// reward for ingots.
struct ZiYuanZhaoHuiView : fuli_ziyuanUI, ActivityPanel {
    ZiYuanZhaoHuiView() {
        click(retrieveAllFreeButton, [] { retrieveAll(Retrievable::Free); });
        click(retrieveAllButton, [] { MessageAlert(payingForAll, {.cancel = true}); });
        addEvent(Events::ziyuanzhaohuiUpdate, &ZiYuanZhaoHuiView::setDatas);
    }
    void setDate(int32_t, int32_t) override { setDatas(); }

    static const std::vector<Retrievable>& allRows() { return session<RetrievalControl>().rows; }
    // First the rows that can be retrieved, then those without a miss, last those that were retrieved.
    static int placeInList(const Retrievable& row) {
        if (row.isOpen()) return 1;
        return row.num <= 0 ? 2 : 3;
    }
    void setDatas() {
        std::vector<Retrievable> rows = allRows();
        drop(rows,
             [](const Retrievable& row) { return missedOf(row, 1, true).name.empty(); });  // unknown to the tables
        sortBy(rows, placeInList);
        int32_t smallestPercentage = 100;
        for (const Retrievable& row : rows)
            smallestPercentage = std::min(smallestPercentage, Missed::freePercentage(row.id));
        retrieveAllFreeButton.label("全部免费找回" + std::to_string(smallestPercentage) + "%");
        missedList.array<zhaohuiListItem>(std::move(rows));
    }
    static void retrieveAll(int32_t mode) {
        if (!session<RetrievalControl>().hasDot()) return Alert(nothingLeftText);
        for (const Retrievable& row : std::vector(allRows()))  // a copy, because the answers change the list
            if (row.isOpen()) retrieve(row, mode);
    }
    static Asking payingForAll() {
        if (!session<RetrievalControl>().hasDot()) {
            Alert(nothingLeftText);
            return Asking();
        }
        int32_t sum = 0;
        for (const Retrievable& row : allRows())
            if (row.isOpen()) sum += priceOf(row);
        return paying({MoneyUtil::Yuanbao, sum}, language(askToRetrieve), {retrieveAll, int32_t{Retrievable::Ingots}});
    }
};

// The empty layout of the page, for packages that write their own page.
struct XinZiYuanZhaoHuiView : fuli_ziyuanUI {};

const Controller<RetrievalControl> retrievalControl;
// For scripts.
const Registered<XinZiYuanZhaoHuiView> emptyPage;
const OfferRow<zhaohuiListItem> missedRow;
const OfferAs missedForScripts[] = {
    {"ShieldDataControl.ziyuanzhaohuiDataArr", &RetrievalControl::rows},
    {"ShieldDataControl.maxNum", &Retrievable::retrieved},
};
const ActivityKind<ZiYuanZhaoHuiView> ziYuanZhaoHuiView(20);
const ActivityRule retrievalRule(XinHuoDongGanS::ziyuan, [] { return session<RetrievalControl>().hasDot(); });

}  // namespace
