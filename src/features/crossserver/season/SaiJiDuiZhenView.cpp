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

// A row with one of the player's bets.
struct SijiJiLuItem : saiji_xiazhujilulistUI {
    void dataSource(const SeasonBetRecord& bet) {
        nameLabel.text(bet.name);
        betLabel.text(std::to_string(bet.money));
        gainLabel.text(std::to_string(bet.mymoney));
        divisionLabel.text(SaiJiControl::divisionName(bet.index));
        timeLabel.text(DateUtil::getTimeFormat1(int64_t{bet.time} * 1000));
    }
};
// The window with the player's bets on finalists, and what he has won.
class SijiJiLuView : public saiji_xiazhujiluUI {
public:
    SijiJiLuView() {
        closeOther = false;
        closesWithScene(*this);
        click(closeButton, [this] { close(); });
        addEvent(Events::r_xiazhujilu,
                 [this](const std::vector<SeasonBetRecord>& bets) { betsList.array<SijiJiLuItem>(bets); });
    }
    void opened() override { season().s_xiazhuJulu(); }
};
constexpr auto showBets = [] { session<SijiJiLuView>().show(); };

// The place of a player in the bracket. A player who has lost there is drawn pale. So is a free place, which shows the
// name of its round.
struct DuiZhenItemView : saiji_duizhen_listUI {
    // With null the place is free.
    void show(const BracketEntry* player, int round, bool hasLost) {
        constexpr const char* nameOfRound[] = {"16强", "8强", "4强", "决赛", ""};
        nameLabel.text(player ? player->name : nameOfRound[round]);
        fitText(nameLabel);
        bool isPale = !player || hasLost;
        alpha(isPale ? .5 : 1);
    }
    // Fills the place from a record that a script has put into its bracket.
    void dataSource(const Value& player) override {
        nameLabel.text(player.s("name"));
        alpha(1);
    }
};

// The bracket of the knockout, for each division: sixteen players and four rounds.
class SaiJiDuiZhenView : public saiji_duizhenUI {
public:
    SaiJiDuiZhenView() {
        tabs_.addBtnArr({&firstDivisionTab, &secondDivisionTab, &thirdDivisionTab});
        click(betsButton, showBets);
        addEvent(Events::r_duizhentu, [this](const std::vector<std::vector<BracketEntry>>& divisions) {
            divisions_ = divisions;
            redraw();
        });
    }
    void dataSource(const Value&) override {
        bool hasBracket = SaiJiControl::now().hasBracket();
        showIf(!hasBracket, noBracketLabel);
        if (!hasBracket) divisions_.clear();  // the bracket of the last season
        tabs_.setindex(0, true);
        if (hasBracket) season().s_duizhenTu();
    }

private:
    using Column = std::vector<const BracketEntry*>;

    // Shows the bracket of the selected division. Each round has a column of places, which is half as long as the one
    // before. The last column has a single place, for the champion.
    void redraw() {
        constexpr int32_t roundsOfChampion = 4;
        constexpr int playersInFirstRound = 16;
        auto division = static_cast<size_t>(std::max(tabs_.index(), 0));
        const auto players = division < divisions_.size() ? divisions_[division] : std::vector<BracketEntry>();
        int32_t roundsPlayed = 0;
        for (const BracketEntry& player : players) roundsPlayed = std::max(roundsPlayed, player.pos);
        bool hasChampion = roundsPlayed >= roundsOfChampion;
        showIf(!hasChampion, championClip);
        for (int round = 0, places = playersInFirstRound; places; ++round, places /= 2)
            showRound(players, round, places, round < roundsPlayed);
    }
    // Fills the column of a round with the players who have reached it. After the round the losers are drawn pale.
    void showRound(const std::vector<BracketEntry>& players, int round, int places, bool isPlayed) {
        Column column;
        for (const BracketEntry& player : players)
            if (player.pos >= round) column.push_back(&player);
        for (int place = 0; place < places; ++place) {
            // In the layout the places are called view1_1 to view5_1.
            std::string name = "view" + std::to_string(round + 1) + "_" + std::to_string(place + 1);
            bool hasLost = isPlayed && isBeaten(column, place);
            dynamic_cast<DuiZhenItemView&>(*getComp(name)).show(playerAt(column, place), round, hasLost);
        }
    }
    static const BracketEntry* playerAt(const Column& column, int place) {
        return place < static_cast<int>(column.size()) ? column[static_cast<size_t>(place)] : nullptr;
    }
    // Two neighbours in a column have played against each other: 0 and 1, 2 and 3, and so on. The winner has won more
    // rounds. If both have won equally many, the upper one counts as the winner.
    static bool isBeaten(const Column& column, int place) {
        bool isLower = place % 2;
        const BracketEntry* player = playerAt(column, place);
        const BracketEntry* rival = playerAt(column, isLower ? place - 1 : place + 1);
        if (!player || !rival) return false;
        return isLower ? rival->pos >= player->pos : rival->pos > player->pos;
    }

    std::vector<std::vector<BracketEntry>> divisions_;
    TabPane& tabs_ = add<TabPane>(then([this](int) { redraw(); }), false);
};

// Before the final: both finalists of a division, to whom the player can send flowers and on whom he can bet.
class SaiJiJueSaiView : public saiji_duizhenjuesaiUI {
public:
    SaiJiJueSaiView() {
        tabs_.addBtnArr({&firstDivisionTab, &secondDivisionTab, &thirdDivisionTab});
        click(betsButton, showBets);
        addEvent(Events::r_juesaidata, [this](const std::vector<std::vector<PlayerCard>>& divisions) {
            divisions_ = divisions;
            select(tabs_.index());
        });
        addEvent(Events::r_sendhua, [this](int64_t id, int32_t flowers) {
            for (auto& division : divisions_)
                if (auto* finalist = findIn(division, id, &PlayerCard::id)) finalist->hua = flowers;
        });
    }
    void dataSource(const Value&) override {
        tabs_.setindex(0, true);
        season().s_juesai();
    }

private:
    void select(int division) {
        auto selected = static_cast<size_t>(std::max(division, 0));
        for (size_t i = 0; i < finalistView.size(); ++i) {
            bool isKnown = selected < divisions_.size() && i < divisions_[selected].size();
            if (isKnown) finalistView[i]->dataSource(divisions_[selected][i]);
            finalistView[i]->visible(isKnown);
        }
    }

    std::vector<std::vector<PlayerCard>> divisions_;  // the finalists of each division
    TabPane& tabs_ = add<TabPane>(then(&SaiJiJueSaiView::select), false);
};

// The page of the knockout. It shows the bracket, or the finalists when the final is next.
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
// Scripts open the window of the bets by setting its tag to any value.
const OfferProperty opensBets(
    "tag", [](SijiJiLuView& view) { return view.tag; }, [](SijiJiLuView& view, ScriptValue) { view.show(); });

}  // namespace
