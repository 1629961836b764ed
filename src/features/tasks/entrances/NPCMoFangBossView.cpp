#include "features/tasks/messages.h"
#include "gamedata/Definitions.h"
#include "gamedata/Scenes.h"
#include "net/ScriptRows.h"
#include "npc_huodong_mofangUI.h"
#include "screens/panels/NpcPage.h"
#include "script/Offer.h"

namespace {

constexpr int32_t last = 20, tooLow = 170016;

std::string bandOf(const Value& places) {
    std::string first = places[0].s(), end = places[1].s();
    return first == end ? first : first + "-" + end;
}

// What a place brings. The same item may stand there several times.
std::string wordsOf(const Value& items, const Value& counts) {
    std::vector<std::pair<int32_t, int32_t>> sums;
    for (int i = 0; i < static_cast<int>(items.size()); ++i) {
        auto* known = findIn(sums, items[i].i(), &std::pair<int32_t, int32_t>::first);
        if (known) known->second += counts[i].i();
        else sums.push_back({items[i].i(), counts[i].i()});
    }
    std::string words;
    for (auto [item, count] : sums) words += table("item")[item].s("name") + "x" + std::to_string(count) + "  ";
    return words;
}

// Only the strongest may challenge what lives in the cube.
class NPCMoFangBossView : public npc_huodong_mofangUI {
public:
    NPCMoFangBossView() {
        const Value& row = table("battle")[MAP_MOFANG];
        const Value &items = row["award_item"], &bands = row["award_rank"];
        const std::string band = lab_1.text();
        label_jiangli.text("");
        UILabel* lines[] = {&lab_1, &lab_2, &lab_3, &lab_4, &lab_5};
        for (int i = 0; i < 5 && items.size() == bands.size(); ++i)
            lines[i]->text(i < static_cast<int>(bands.size())
                               ? fillIn(band, {bandOf(bands[i])}) + wordsOf(items[i], row["award_num"][i])
                               : "");
        click(btn_bc, [this] {
            if (place_ > last) Alert(language(tooLow, place_));
            else server_.con.Send(joinCube);
        });
        server_.reply(askCube, *this, &NPCMoFangBossView::awardDate);
    }
    void dataSource(const Value&) override { server_.con.Send(askCube); }
    void awardDate(int32_t place) {
        place_ = place;
        label_jiangli.fillIn(place);
    }

private:
    int32_t place_ = 0;
    BaseControl server_;
};

const NpcPage<NPCMoFangBossView> cube(355);

// For scripts.
const Offer<&NPCMoFangBossView::awardDate> placeInCube;
const ScriptCommand cubeEvent("mofangBoss_xinxi", askCube);
const ScriptCommand enterCubeEvent("mofangBoss_join", joinCube);

}  // namespace
