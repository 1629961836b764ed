#include "features/crossserver/season/events.h"
#include "features/crossserver/season/SaiJiControl.h"
#include "gamedata/DateUtil.h"
#include "saiji_duizhen_listUI.h"
#include "saiji_duizhenjuesaiUI.h"
#include "saiji_duizhenUI.h"
#include "saiji_xiazhujilulistUI.h"
#include "saiji_xiazhujiluUI.h"
#include "screens/panels/room.h"
#include "screens/widgets/fitText.h"
#include "screens/widgets/TabPane.h"
#include "script/Offer.h"
#include "velm/OfferRow.h"

namespace {

struct SijiJiLuItem : saiji_xiazhujilulistUI {
    void dataSource(const SeasonBetRecord& bet) {
        lab_name.text(bet.name);
        lab_lvl.text(std::to_string(bet.money));
        jine.text(std::to_string(bet.mymoney));
        lab_zy.text(SaiJiControl::divisionName(bet.index));
        shijian.text(DateUtil::getTimeFormat1(int64_t{bet.time} * 1000));
    }
};
// On whom the player has bet, and what it brought.
class SijiJiLuView : public saiji_xiazhujiluUI {
public:
    SijiJiLuView() {
        closeOther = false;
        closesWithScene(*this);
        click(btn_gb, [this] { close(); });
        addEvent(Events::r_xiazhujilu,
                 [this](const std::vector<SeasonBetRecord>& bets) { Flist.array<SijiJiLuItem>(bets); });
    }
    void opened() override { season().s_xiazhuJulu(); }
};
constexpr auto showBets = [] { session<SijiJiLuView>().show(); };

// A place of the bracket. Who has lost there is faint, and so is the round for which a free one waits.
struct DuiZhenItemView : saiji_duizhen_listUI {
    void show(const BracketEntry* entry, int round, bool isOut) {
        constexpr const char* rounds[] = {"16强", "8强", "4强", "决赛", ""};
        lab_name.text(entry ? entry->name : rounds[round]);
        fitText(lab_name);
        alpha(!entry || isOut ? .5 : 1);
    }
    void dataSource(const Value& entry) override {  // in a bracket of a script
        lab_name.text(entry.s("name"));
        alpha(1);
    }
};

class SaiJiDuiZhenView : public saiji_duizhenUI {
public:
    SaiJiDuiZhenView() {
        tabs_.addBtnArr({&btn_jl, &btn_bm, &btn_jr});
        click(btn_xiazhujilu, showBets);
        addEvent(Events::r_duizhentu, [this](const std::vector<std::vector<BracketEntry>>& all) {
            all_ = all;
            redraw();
        });
    }
    void dataSource(const Value&) override {
        bool isThere = SaiJiControl::now().hasBracket();
        showIf(!isThere, gaitu);
        if (!isThere) all_.clear();  // that was the last season
        tabs_.setindex(0, true);
        if (isThere) season().s_duizhenTu();
    }

private:
    // Whoever has won so many rounds stands in that column, in the order of the bracket. Neighbours have met; should
    // none of them have got further, the upper one has won.
    void redraw() {
        auto division = static_cast<size_t>(std::max(tabs_.index(), 0));
        const auto entries = division < all_.size() ? all_[division] : std::vector<BracketEntry>();
        int32_t played = 0;
        for (const BracketEntry& entry : entries) played = std::max(played, entry.pos);
        constexpr int32_t champion = 4;
        showIf(played < champion, gj);
        for (int round = 0, places = 16; places; ++round, places /= 2) {
            std::vector<const BracketEntry*> column;
            for (const BracketEntry& entry : entries)
                if (entry.pos >= round) column.push_back(&entry);
            for (int i = 0; i < places; ++i) {
                std::string name = "view" + std::to_string(round + 1) + "_" + std::to_string(i + 1);
                const BracketEntry* entry =
                    i < static_cast<int>(column.size()) ? column[static_cast<size_t>(i)] : nullptr;
                const BracketEntry* rival =
                    (i ^ 1) < static_cast<int>(column.size()) ? column[static_cast<size_t>(i ^ 1)] : nullptr;
                bool isOut = entry && rival && round < played && rival->pos + i % 2 > entry->pos;
                dynamic_cast<DuiZhenItemView&>(*getComp(name)).show(entry, round, isOut);
            }
        }
    }

    std::vector<std::vector<BracketEntry>> all_;
    TabPane& tabs_ = add<TabPane>(then([this](int) { redraw(); }), false);
};

// Both finalists of a division: flowers and bets are for them.
class SaiJiJueSaiView : public saiji_duizhenjuesaiUI {
public:
    SaiJiJueSaiView() {
        tabs_.addBtnArr({&btn_jl, &btn_bm, &btn_jr});
        click(btn_xiazhujilu, showBets);
        addEvent(Events::r_juesaidata, [this](const std::vector<std::vector<PlayerCard>>& all) {
            all_ = all;
            select(tabs_.index());
        });
        addEvent(Events::r_sendhua, [this](int64_t id, int32_t flowers) {
            for (auto& division : all_)
                if (auto* finalist = findIn(division, id, &PlayerCard::id)) finalist->hua = flowers;
        });
    }
    void dataSource(const Value&) override {
        tabs_.setindex(0, true);
        season().s_juesai();
    }

private:
    void select(int division) {
        auto chosen = static_cast<size_t>(std::max(division, 0));
        for (size_t i = 0; i < var_.size(); ++i) {
            bool isThere = chosen < all_.size() && i < all_[chosen].size();
            if (isThere) var_[i]->dataSource(all_[chosen][i]);
            var_[i]->visible(isThere);
        }
    }

    std::vector<std::vector<PlayerCard>> all_;  // by their divisions
    TabPane& tabs_ = add<TabPane>(then(&SaiJiJueSaiView::select), false);
};

// The bracket; while the final is on, those who fight it.
class SaiJiDuiZhenMaxView : public View {
public:
    void dataSource(const Value&) override {
        bool isFinal = SaiJiControl::now().isJueSai();
        UIBase3D& page = isFinal ? static_cast<UIBase3D&>(*final_) : *bracket_;
        if (!page.parent()) {
            removeAllChild();
            addChild(page);
        }
        page.dataSource(Value());
    }

private:
    const std::shared_ptr<SaiJiDuiZhenView> bracket_ = makeObject<SaiJiDuiZhenView>();
    const std::shared_ptr<SaiJiJueSaiView> final_ = makeObject<SaiJiJueSaiView>();
};

const Registered<SaiJiDuiZhenMaxView, DuiZhenItemView> saiJiDuiZhenMaxView;
const OfferRow<SijiJiLuItem, SeasonBetRecord> betRow;
// Scripts open it by its tag, whatever that is.
const OfferProperty opensBets(
    "tag", [](SijiJiLuView& view) { return view.tag; }, [](SijiJiLuView& view, ScriptValue) { view.show(); });

}  // namespace
