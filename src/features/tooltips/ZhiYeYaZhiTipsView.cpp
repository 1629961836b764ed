#include "chakanzyqhUI.h"
#include "features/tooltips/Glance.h"
#include "gamedata/UserData.h"
#include "screens/widgets/User_eq.h"
#include "script/Offer.h"

namespace {

// What the player has against each class, and beside it what another player has.
struct ZhiYeYaZhiTipsView : Glance<chakanzyqhUI> {
    void showText1(const UsData& player) {
        const UsData& me = myself();
        bool isOther = player.id != me.id;
        t4.text(player.nickname);
        fill({&lab_11, &lab_22, &lab_33}, me.zhiyz);
        fill({&lab_111, &lab_222, &lab_333}, me.zhidk);
        fill({&lab_1111, &lab_2222, &lab_3333}, player.zhiyz);
        fill({&lab_11111, &lab_22222, &lab_33333}, player.zhidk);
        width(isOther ? 520 : 320);
        di.width(width());
        xian.width(width() - 20);
        showIf(isOther, t4, lab_1111, lab_2222, lab_3333, lab_11111, lab_22222, lab_33333);
        for (size_t i = 0; i < tisheng.size(); ++i) {
            int32_t more = at(me, i) - at(player, i);
            showIf(isOther && more > 0, *tisheng[i]);
            showIf(isOther && more < 0, *xiajiang[i]);
        }
        show();
    }
    static void fill(std::initializer_list<Label*> labels, const std::vector<int32_t>& values) {
        size_t i = 0;
        for (Label* label : labels) {
            label->text(std::to_string(i < values.size() ? values[i] : 0));
            ++i;
        }
    }
    // Suppression of the three classes, then resistance.
    static int32_t at(const UsData& player, size_t i) {
        const auto& values = i < 3 ? player.zhiyz : player.zhidk;
        return i % 3 < values.size() ? values[i % 3] : 0;
    }
};

const Answer suppression(User_eq::showSuppression,
                         [](const UsData& player) { session<ZhiYeYaZhiTipsView>().showText1(player); });

const OfferAs suppressionOfScript("ZhiYeYaZhiTipsView.showText1", [](const AnData* one) {
    if (auto* player = dynamic_cast<const UsData*>(one)) User_eq::showSuppression(*player);
});

}  // namespace
