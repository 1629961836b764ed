#include "bianqiang_bianqiang_listUI.h"
#include "bianqiang_bianqiangUI.h"
#include "gamedata/Definitions.h"
#include "gamedata/rowIds.h"
#include "gamedata/UserData.h"
#include "gamedata/ZhanDouLi.h"
#include "screens/panels/SystemOpen.h"
#include "screens/widgets/ClipText.h"
#include "screens/widgets/TaskUtil.h"
#include "world/notices/events.h"

namespace {

// A source of power, such as equipment: the power that the player gets from it, and the power that is recommended for
// his level.
struct Compared {
    Value row;
    int32_t power;

    int32_t recommended() const { return row.i("fight"); }
    // The part of the recommended power that the player has, from 0 to 1.
    double share() const { return recommended() > 0 ? std::min(1., static_cast<double>(power) / recommended()) : 1; }
};

struct StrongList : bianqiang_bianqiang_listUI {
    std::string path;

    StrongList() {
        click(goThereButton, [this] {
            if (!path.empty()) TaskUtil::exeStr(path);
        });
    }
    void dataSource(const Value& row) override { dataSource(Compared{row, ZhanDouLi::getZhanLiBytype(row.i("id"))}); }
    void dataSource(const Compared& source) {
        double share = source.share();
        path = source.row.s("path");
        sourceIcon.skin(source.row.s("icon"));
        recommendedLabel.text(std::to_string(source.recommended()));
        ownLabel.text(std::to_string(source.power));
        shareBar.value(share);
        shareLabel.text(std::to_string(static_cast<int>(share * 100)) + "%");
        ratingImage.index(ratingOf(share));
    }
    // The frame of the picture that rates the player's share.
    static int ratingOf(double share) {
        enum Rating { Weak, Fair, Good, Full };
        if (share >= 1) return Full;
        if (share >= .71) return Good;
        return share >= .36 ? Fair : Weak;
    }
};

// The page that compares the sources of the player's power with the recommended values. The weakest source stands
// first.
class StrongZhanLiView : public bianqiang_bianqiangUI {
public:
    StrongZhanLiView() { redrawOn(Events::upzhangdouli_num, &StrongZhanLiView::redraw); }
    void dataSource(const Value&) override { redraw(); }

private:
    // The recommended values for the highest level that the player has reached.
    static const Value& recommendedValues() {
        constexpr int32_t firstLevel = 10;  // smaller keys of this table are pages of the guide
        int32_t reachedLevel = 0;
        for (int32_t level : rowIds(table("mystrong")))
            if (level >= firstLevel && reachLvl(level, Silently)) reachedLevel = level;
        return table("mystrong")[reachedLevel];
    }
    void redraw() {
        std::vector<Compared> sources;
        // The power for the level itself is added to the recommended values, because the table leaves it out.
        int32_t recommended = ZhanDouLi::getZhanLiBytype(ZhanDouLi::Level);
        for (const Value& row : recommendedValues().items()) {
            sources.push_back({row, ZhanDouLi::getZhanLiBytype(row.i("id"))});
            recommended += row.i("fight");
        }
        sortBy(sources, [](const Compared& source) { return source.share(); });
        sourceList.array<StrongList>(std::move(sources));
        ownPower_.text(std::to_string(myself().zhandou));
        recommendedPower_.text(std::to_string(recommended));
    }

    ClipText &ownPower_ = ownPowerBox.add<ClipText>(), &recommendedPower_ = recommendedPowerBox.add<ClipText>();
};
const Registered<StrongZhanLiView> strongZhanLiView;

}  // namespace
