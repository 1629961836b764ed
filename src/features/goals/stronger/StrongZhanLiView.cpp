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

struct Compared {
    Value row;
    int32_t power;

    int32_t wanted() const { return row.i("fight"); }
    double share() const { return wanted() > 0 ? std::min(1., static_cast<double>(power) / wanted()) : 1; }
};

struct StrongList : bianqiang_bianqiang_listUI {
    std::string path;

    StrongList() {
        click(btn_peiyan, [this] {
            if (!path.empty()) TaskUtil::exeStr(path);
        });
    }
    void dataSource(const Value& row) override { dataSource(Compared{row, ZhanDouLi::getZhanLiBytype(row.i("id"))}); }
    void dataSource(const Compared& source) {
        constexpr double fair = .36, good = .71;
        double share = source.share();
        path = source.row.s("path");
        icon_zd.skin(source.row.s("icon"));
        lab_tuijian.text(std::to_string(source.wanted()));
        lab_yiti.text(std::to_string(source.power));
        bar_bianqiang.value(share);
        lab_jindu.text(std::to_string(static_cast<int>(share * 100)) + "%");
        clip_zt.index(share >= 1 ? 3 : share >= good ? 2 : share >= fair ? 1 : 0);
    }
};

// What the player's power comes from, beside what others of his level have. The weakest source stands first.
class StrongZhanLiView : public bianqiang_bianqiangUI {
public:
    StrongZhanLiView() { redrawOn(Events::upzhangdouli_num, &StrongZhanLiView::redraw); }
    void dataSource(const Value&) override { redraw(); }

private:
    // The highest level with advice that he has reached.
    static const Value& advice() {
        constexpr int32_t first = 10;
        int32_t best = 0;
        for (int32_t level : rowIds(table("mystrong")))
            if (level >= first && reachLvl(level, Silently)) best = level;
        return table("mystrong")[best];
    }
    void redraw() {
        std::vector<Compared> sources;
        int32_t wanted = ZhanDouLi::getZhanLiBytype(ZhanDouLi::Level);
        for (const Value& row : advice().items()) {
            sources.push_back({row, ZhanDouLi::getZhanLiBytype(row.i("id"))});
            wanted += row.i("fight");
        }
        sortBy(sources, [](const Compared& source) { return source.share(); });
        lite_item.array<StrongList>(std::move(sources));
        own_.text(std::to_string(myself().zhandou));
        wanted_.text(std::to_string(wanted));
    }

    ClipText &own_ = clip_wode.add<ClipText>(), &wanted_ = clip_tuijian.add<ClipText>();
};
const Registered<StrongZhanLiView> strongZhanLiView;

}  // namespace
