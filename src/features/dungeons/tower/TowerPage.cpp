#include "features/dungeons/tower/TowerPage.h"

#include "velm/taps.h"

namespace {

struct PaiMingListItem : tongtianta_qiansan_listUI {
    void dataSource(const TopClimber& climber) {
        clip_ph.index(climber.index - 1);
        lab_name.text(climber.name);
    }
};

}  // namespace

void showTop(List& list, std::vector<TopClimber> all) {
    std::ranges::stable_sort(all, {}, &TopClimber::index);
    if (all.size() > 3) all.resize(3);
    list.array<PaiMingListItem>(all);
}

RankingButton::RankingButton(UIBase3D& page, UIButton& button, const Screen<UIBase3D>& ranking)
    : page_(page), whole_(ranking) {
    button.clickHandler(then([this, button = &button] { appeared(*button), toggle(); }));
}

void RankingButton::toggle() {
    if (!ranking_) ranking_ = whole_.fresh();
    if (ranking_->parent()) return void(ranking_->removeSelf());
    ranking_->setPosition((page_.width() - ranking_->width()) / 2, (page_.height() - ranking_->height()) / 2);
    page_.addChild(ranking_);
}

void RankingButton::close() {
    if (ranking_) ranking_->removeSelf();
}
