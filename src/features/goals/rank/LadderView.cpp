#include "features/goals/rank/LadderView.h"

#include "features/goals/bar/events.h"
#include "gamedata/Definitions.h"
#include "gamedata/ErrorUtil.h"
#include "gamedata/JionPanel.h"
#include "gamedata/UrlManager.h"
#include "gamedata/UserData.h"
#include "screens/texts.h"
#include "screens/widgets/UIeffadd.h"
#include "script/session.h"
#include "velm/ObjFilterUtil.h"
#include "velm/Tween.h"

namespace {

constexpr int stars = 5;
constexpr double sealSize = 125;

// Without shares, which have a place of their own.
Value plain(const Value& property) {
    if (property.isNull()) return {};
    constexpr size_t attributes = 12;
    std::vector<Value> all(property.items().begin(), property.items().end());
    all.resize(std::min(all.size(), attributes));
    return all;
}

}  // namespace

bool Ladder::hasBegun() const { return table("goal")[goal].isNull() || session<JionPanel>().isUnlocked(goal); }

LadderView::LadderView(const Ladder& ladder) : ladder(ladder) {
    lab_biaoti.text(ladder.title);
    lab_tishi.text(ladder.hint);
    attributes_.setArr(lab_n_, lab_v_, lab_x_);
    double edge = (img_icon.width() - sealSize) / 2;
    seal_.setPosition(img_icon.x() + edge, img_icon.y() + edge);
    click(but_tsfh, &LadderView::rise);
    click(but_jihuo, [this] { SendEvent(Events::sendzuoshangdata, this->ladder.goal); });
    addEvent(Events::updateZuoShangTiShi, [this] {
        if (!isPopup() || !youdi.visible() || !this->ladder.hasBegun()) return;
        redraw();
        celebrate(UIeffadd::JIHUO);
    });
}

void LadderView::celebrate(const std::string& effect) {
    UIeffadd::playOnceEff(effect, *this, img_icon.x() + img_icon.width() / 2, img_icon.y() + img_icon.height() / 2);
}

void LadderView::redraw() {
    int32_t level = ladder.level();
    int64_t from = ladder.from ? ladder.from() : 0;
    int64_t points = std::max<int64_t>(0, ladder.points() - from), need = ladder.needed() - from;
    const Value &now = ladder.row(level), &next = ladder.row(level + 1);
    lab_dq.text(nameOf(level));
    if (std::string icon = iconOf(std::max(1, level)); !icon.empty())  // whoever has none yet sees what he can have
        seal_.load(UrlManager::getIcon(icon), then([this] { seal_.setSize(sealSize, sealSize); }));
    seal_.gray(!level);
    int lit = level ? (level - 1) % stars + 1 : 0;
    for (int i = 0; i < stars; ++i) xing_[i]->skin(i < lit ? "png.comp.tipsxing" : "png.comp.tipsxinghui");

    attributes_.setGrowth(plain(now["property"]), plain(next["property"]), myself().faction);

    lab_dqgx.text(need > 0 ? std::to_string(points) + "/" + std::to_string(need) : language(Texts::topLevel));
    Tween::to(weiwangtiao, .2, {.value = need > 0 ? std::min(1., double(points) / double(need)) : 1});
    bool hasBegun = ladder.hasBegun();
    showIf(!hasBegun, youdi);
    showIf(hasBegun, jindu);
    showIf(need > 0, but_tsfh);
    lab_youdi.text(table("goal")[ladder.goal].s("desc"));
    but_tsfh.label(language(ladder.canRise() ? Texts::rises : Texts::howToGet));
    ObjFilterUtil::showEffect(but_tsfh, ladder.canRise());
}
