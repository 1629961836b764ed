#include "features/tasks/messages.h"
#include "gamedata/Definitions.h"
#include "gamedata/Scenes.h"
#include "net/ScriptRows.h"
#include "npc_huodong_mofangUI.h"
#include "screens/panels/NpcPage.h"
#include "script/Offer.h"

namespace {

// The text for a range of ranks that share a reward, such as "4-10", or "1" for a single place.
std::string rangeText(const Value& places) {
    std::string first = places[0].s(), last = places[1].s();
    return first == last ? first : first + "-" + last;
}

// Lists the items of a reward with their counts. If a reward contains an item several times, the counts are added up.
std::string rewardText(const Value& items, const Value& counts) {
    std::vector<std::pair<int32_t, int32_t>> sums;
    for (int i = 0; i < static_cast<int>(items.size()); ++i) {
        auto* known = findIn(sums, items[i].i(), &std::pair<int32_t, int32_t>::first);
        if (known) known->second += counts[i].i();
        else sums.push_back({items[i].i(), counts[i].i()});
    }
    std::string text;
    for (auto [item, count] : sums) text += table("item")[item].s("name") + "x" + std::to_string(count) + "  ";
    return text;
}

// The page of the NPC at the magic cube (魔方), with the rewards for the best players. Only players with a rank up to
// 20 can challenge the boss of the cube.
class NPCMoFangBossView : public npc_huodong_mofangUI {
public:
    NPCMoFangBossView() {
        placeLabel.text("");
        showRewards();
        click(challengeButton, [this] {
            constexpr int32_t lastPlace = 20, onlyForTheBest = 170016;
            if (place_ > lastPlace) Alert(language(onlyForTheBest, place_));
            else server_.con.Send(joinCube);
        });
        server_.reply(askCube, *this, &NPCMoFangBossView::awardDate);
    }
    void dataSource(const Value&) override { server_.con.Send(askCube); }
    // Shows the rank of the player.
    void awardDate(int32_t place) {
        place_ = place;
        placeLabel.fillIn(place);
    }

private:
    // Fills each label with a range of ranks and its reward. The first label's text is the pattern for all of them.
    void showRewards() {
        const Value& row = table("battle")[MAP_MOFANG];
        const Value &items = row["award_item"], &counts = row["award_num"], &ranges = row["award_rank"];
        if (items.size() != ranges.size()) return;
        const std::string pattern = rewardLabel1.text();
        for (int i = 0; i < static_cast<int>(rewardLabel.size()); ++i) {
            bool isUsed = i < static_cast<int>(ranges.size());
            std::string text = isUsed ? fillIn(pattern, {rangeText(ranges[i])}) + rewardText(items[i], counts[i]) : "";
            rewardLabel[static_cast<size_t>(i)]->text(text);
        }
    }

    int32_t place_ = 0;
    BaseControl server_;
};

const NpcPage<NPCMoFangBossView> cube(355);

// For scripts.
const Offer<&NPCMoFangBossView::awardDate> placeInCube;
const ScriptCommand cubeEvent("mofangBoss_xinxi", askCube);
const ScriptCommand enterCubeEvent("mofangBoss_join", joinCube);

}  // namespace
