#include "features/dungeons/tower/TowerPage.h"

namespace {

struct PaiMingListItem : tongtianta_qiansan_listUI {
    void dataSource(const Value& told) override {
        tongtianta_qiansan_listUI::dataSource(told);
        dataSource(TopClimber{told.i("index"), told.s("name")});
    }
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

void showPower(const UIBase3D& boss, UIBase3D& caption, UIClipText& number, const std::string& power) {
    constexpr double gap = 6;
    number.text(power);
    caption.x(boss.x() + (boss.width() - caption.width() - gap - number.textWidth()) / 2);
    number.x(caption.x() + caption.width() + gap);
}
