#include "chakanzyqhUI.h"
#include "features/tooltips/Glance.h"
#include "gamedata/UserData.h"
#include "screens/widgets/User_eq.h"
#include "script/Offer.h"

namespace {

// The window about the player's advantages over other classes: his suppression (压制) of each class, and his resistance
// (抗性) against it. If another player is viewed, his values stand beside them, with arrows for the differences.
struct ZhiYeYaZhiTipsView : Glance<chakanzyqhUI> {
    // Shows the player's own values for the suppression (`zhiyz`) and the resistance (`zhidk`), and beside them those
    // of `player`. If `player` is the player himself, there is only one column.
    void showFor(const UsData& player) {
        const UsData& me = myself();
        bool isOther = player.id != me.id;
        otherNameLabel.text(player.nickname);
        fill(ownSuppressionLabel, me.zhiyz);
        fill(ownResistanceLabel, me.zhidk);
        fill(otherSuppressionLabel, player.zhiyz);
        fill(otherResistanceLabel, player.zhidk);
        constexpr double widthForTwo = 520, widthForOne = 320;
        width(isOther ? widthForTwo : widthForOne);
        backgroundImage.width(width());
        lineImage.width(width() - 20);
        showIf(isOther, otherNameLabel);
        for (auto* labels : {&otherSuppressionLabel, &otherResistanceLabel})
            for (Label* label : *labels) showIf(isOther, *label);
        for (size_t i = 0; i < higherImage.size(); ++i) {
            int32_t difference = valueOf(me, i) - valueOf(player, i);
            showIf(isOther && difference > 0, *higherImage[i]);
            showIf(isOther && difference < 0, *lowerImage[i]);
        }
        show();
    }
    static void fill(const auto& labels, const std::vector<int32_t>& values) {
        for (size_t i = 0; i < labels.size(); ++i) labels[i]->text(std::to_string(i < values.size() ? values[i] : 0));
    }
    // The value in a row of the window. The first three rows are the suppression of each class, and the next three the
    // resistance against it.
    static int32_t valueOf(const UsData& player, size_t row) {
        constexpr size_t classes = 3;
        const auto& values = row < classes ? player.zhiyz : player.zhidk;
        size_t index = row % classes;
        return index < values.size() ? values[index] : 0;
    }
};

const Answer suppression(User_eq::showSuppression,
                         [](const UsData& player) { session<ZhiYeYaZhiTipsView>().showFor(player); });

const OfferAs suppressionOfScript("ZhiYeYaZhiTipsView.showText1", [](const AnData* creature) {
    if (auto* player = dynamic_cast<const UsData*>(creature)) User_eq::showSuppression(*player);
});

}  // namespace
