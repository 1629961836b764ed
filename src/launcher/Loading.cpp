#include "config/ServerConfig.h"
#include "script/Offer.h"
#include "script/registry.h"
#include "velm/UILabel.h"
#include "velm/UILoader.h"

namespace {

// A loading screen for packages' scripts. It has a bar, a text that says what is being loaded, and the official advice
// on healthy play.
class Loading : public UIBase3D {
public:
    Loading() : frame_(add<UILoader>()), bar_(add<UILoader>()), label_(add<UILabel>()), notice_(add<UILabel>()) {
        constexpr double width = 723;  // of both texts, in pixels
        frame_.load(ServerConfig::res + "assets/loading/jd.wdp");
        bar_.load(ServerConfig::res + "assets/loading/lan.wdp");
        label_.y(10);
        label_.setSize(width, 28);
        label_.color(0xFFFFFF);
        notice_.y(75);
        notice_.setSize(width, 200);
        notice_.color(0xFFE5C7);
        notice_.size(18);
        notice_.wordWrap(true);
        for (UILabel* text : {&label_, &notice_}) {
            text->align("center");
            text->mouseEnabled = false;
        }
        const std::string gap(14, ' ');
        notice_.text("抵制不良游戏，拒绝盗版游戏" + gap + "注意自我保护，谨防受骗上当。\n适度游戏益脑，沉迷游戏伤身" +
                     gap + "合理安排时间，享受健康生活。");
    }
    void setLables(std::string_view text) { label_.text(text); }
    const std::string& getText() const { return label_.text(); }
    void setpercent(int percent) { bar_.setUVRect(0, 0, std::clamp(percent, 0, 100) / 100.0, 1); }

private:
    UILoader &frame_, &bar_;
    UILabel &label_, &notice_;
};

const Registered<Loading> loadingRow;
const OfferMember loadingMembers[] = {
    {"setLables", &Loading::setLables}, {"getText", &Loading::getText}, {"setpercent", &Loading::setpercent}};

}  // namespace
