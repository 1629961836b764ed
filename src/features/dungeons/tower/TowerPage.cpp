/*
 * Lays out what the pages of both towers have in common: the short list of the best climbers, and
 * the line of caption and number under a boss. Callers may pass climbers in any order and number.
 */
#include "features/dungeons/tower/TowerPage.h"

namespace {

struct PaiMingListItem : tongtianta_qiansan_listUI {
    // Fills the row from a record that a script has put into its list.
    void dataSource(const Value& record) override {
        tongtianta_qiansan_listUI::dataSource(record);
        dataSource(TopClimber{record.i("index"), record.s("name")});
    }
    void dataSource(const TopClimber& climber) {
        // Places count from 1 and the clip's frames from 0, so place 1 shows frame 0.
        medalClip.index(climber.index - 1);
        nameLabel.text(climber.name);
    }
};

}  // namespace

void showTop(List& list, std::vector<TopClimber> climbers) {
    constexpr size_t shownPlaces = 3;
    // Sorting comes before the cut, or a leader who arrives late in the list would be lost.
    // Climbers with equal places keep their order.
    std::ranges::stable_sort(climbers, {}, &TopClimber::index);
    if (climbers.size() > shownPlaces) climbers.resize(shownPlaces);
    list.array<PaiMingListItem>(climbers);
}

void showPower(const UIBase3D& boss, UIBase3D& caption, UIClipText& number, const std::string& power) {
    constexpr double gap = 6;
    number.text(power);
    // The number's text must be set before this, because its width counts. With a boss at 100 and
    // 200 wide, a caption of 60 and a number of 34, the caption starts at 150 and the number at
    // 216.
    caption.x(boss.x() + (boss.width() - caption.width() - gap - number.textWidth()) / 2);
    number.x(caption.x() + caption.width() + gap);
}
