#include "base/number.h"
#include "base/text.h"
#include "features/goals/panels/events.h"
#include "gamedata/UserData.h"
#include "rongyaoshenzhuangUI.h"
#include "screens/panels/events.h"
#include "screens/panels/RewardPage.h"
#include "screens/widgets/ClipText.h"

namespace {

constexpr int32_t firstRebirth = 1000;  // conditions above this number count rebirths instead of levels

// The page of an activity that gives pieces of equipment for levels and rebirths. The best piece is shown above the
// list.
class XinShengZhuangView : public rongyaoshenzhuangUI, public ActivityRowsPanel {
public:
    XinShengZhuangView() {
        // The player has claimed a reward, or the server has sent the list of activities.
        addEvent(Events::up_rognyaozhuangbei_data, &XinShengZhuangView::redraw);
        addEvent(Events::return_xinhuodonglist, &XinShengZhuangView::redraw);
    }

private:
    // The texts of a row: the title, and for the best pieces also the level and the picture of the equipment.
    static std::vector<std::string> textsOf(const Value& row) {
        std::string column = row.s("special_condition_desc");
        auto texts = split(column, ',');
        return {texts.begin(), texts.end()};
    }
    // Lists the goals with the player's progress. A goal is a level, or a number of rebirths. Above the list stands the
    // best piece, which is the first one with a picture.
    void redraw() override {
        std::vector<RewardLine> lines;
        std::vector<std::string> bestPiece;  // its title, its level and its picture
        for (const ShownRow& row : rowsByState()) {
            int32_t condition = row.data.i("get_condition1");
            int32_t progress = condition > firstRebirth ? myself().trangeLvl : myself().lvl;
            std::vector<std::string> texts = textsOf(row.data);
            std::string target = std::to_string(condition % firstRebirth);
            lines.push_back({row, fillIn(texts[0], {target}), std::to_string(progress) + "/" + target});
            bool hasPicture = texts.size() > 2;
            if (bestPiece.empty() && hasPicture) bestPiece = texts;
        }
        if (!bestPiece.empty()) showPiece(toInt(toNumber(bestPiece[1])), bestPiece[2]);
        if (!lines.empty()) showRewards(rewardList, std::move(lines));
    }
    // `level` is the level that the player needs to wear the piece.
    void showPiece(int32_t level, const std::string& picture) {
        equipmentAnimation.setSourcedata("effect", picture, true);
        level_.text(std::to_string(level % firstRebirth));
        showIf(level <= firstRebirth, levelCaption);
        showIf(level > firstRebirth, rebirthCaption);
    }

    ClipText& level_ = addOver<ClipText>(levelImage);
};
const ActivityKind<XinShengZhuangView> xinShengZhuangView(73);

}  // namespace
