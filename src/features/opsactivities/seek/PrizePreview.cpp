#include "features/opsactivities/seek/PrizePreview.h"

#include "screens/widgets/TapAway.h"
#include "script/session.h"
#include "xunzhaoyulanUI.h"
#include "yulan_listUI.h"

namespace {

struct ActivityType23YuLanListItem : yulan_listUI {
    void dataSource(const Prize& prize) {
        item_0.show(prize.item.itemId, prize.item.itemNum);
        showIf(prize.isBig, dj);
    }
};

struct ActivityType23YuLanView : TapAway<xunzhaoyulanUI> {};

}  // namespace

void showPrizes(std::vector<Prize> prizes) {
    auto& preview = session<ActivityType23YuLanView>();
    preview.show();
    preview.list_gezi.array<ActivityType23YuLanListItem>(std::move(prizes));
}
