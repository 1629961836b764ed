#include "features/guild/city/events.h"
#include "features/guild/city/LongChengControl.h"
#include "gamedata/AnCategory.h"
#include "gamedata/Prompts.h"
#include "gamedata/UserData.h"
#include "longchengguizeUI.h"
#include "rongyaolongchengUI.h"
#include "screens/texts.h"
#include "screens/widgets/UIeffadd.h"

namespace {

constexpr int32_t station = 450;

// The layout has a label where an effect belongs, and its name is that of the effect.
std::shared_ptr<GameClip2D> playAt(UIBase3D& place, UIBase3D& target) {
    return UIeffadd::addEffect(place.x(), place.y(), place.name, &target);
}

struct CityRules : longchengguizeUI {
    CityRules() {
        for (UILabel* title : {&lab_chenghao1, &lab_chenghao2, &lab_chenghao3}) playAt(*title, *this);
        img_wp2.show(Value(img_wp2.name).i());
    }
};

// Who rules over the guild city, and the way there.
class LongChengView : public rongyaolongchengUI {
public:
    LongChengView() {
        lab_zuoqi.show(AnCategory::getUserEQ_b(lab_zuoqi.name, 1, true));
        click(btn_qianwang, [] { Prompts::chuansong(station, myself().getLongChengIndex() - 1); });
        click(but_wh, [this] { showRules(true); });
        addEvent(Events::lcchengzhuinfo, &LongChengView::setBody);
    }
    void opened() override {
        session<LongChengControl>().s_chengzhu();
        longchengkqsj.fillIn(LongChengControl::openingText());
        setBody();
    }
    void close(const std::string& type = {}) override {
        showRules(false);
        rongyaolongchengUI::close(type);
    }

private:
    void setBody() {
        const CityMaster& master = session<LongChengControl>().chengzhuobj;
        bool isRuled = master.chenzhuid != 0;
        showIf(!isRuled, xuwei_chengzhu);
        showIf(isRuled, *title_);
        lab_mingzi.text(isRuled ? master.chengzhuname : language(Texts::vacant));
        UsData player = playerOf(master.chengzhusex, master.chengzhufun, master.worn);
        renwu.setData(isRuled ? &player : nullptr);
        auto side = static_cast<size_t>(sideOf(master.chenzhuid) - 1);
        lab_mingzi2.text(isRuled ? languageList(sideNames, side) : language(Texts::vacant));
    }
    // Figures would stand before the text.
    void showRules(bool on) {
        if (on && !rules_) {
            rules_ = make<CityRules>();
            rules_->setPosition(24, 64);
            click(rules_->but_fh, [this] { showRules(false); });
        }
        if (on) addChild(rules_);
        else if (rules_) rules_->removeSelf();
        showIf(!on, renwu, lab_zuoqi);
    }

    static constexpr int32_t sideNames = 2154194;
    const std::shared_ptr<GameClip2D> title_ = playAt(lab_chenghao, *this);
    std::shared_ptr<CityRules> rules_;
};

const Registered<LongChengView> longChengView("longcheng");

}  // namespace
