#include "screens/widgets/ShuziGunDong.h"

#include "script/Offer.h"
#include "script/registry.h"
#include "velm/Clip.h"

namespace {

constexpr int digitPause = 100;  // milliseconds between two digits
constexpr double digitMargin = 2;
constexpr size_t mostDigits = 14;

}  // namespace

void ShuziGunDong::setClip(UIClip& sample) {
    while (cells_.size() < mostDigits) {
        auto& clip = add<Clip>(sample.skin(), 1, 10);
        clip.setSize(sample.width(), sample.height());
        clip.visible(false);
        cells_.push_back({&clip, 0});
    }
    sample.removeSelf();
}

// Shows a number whose digits appear one after the other, beginning with the last one. Each digit first runs from 0 to
// 9 for `spinTime` milliseconds. `spacing` is the distance between two digits.
void ShuziGunDong::creatStar(int64_t value, int spinTime, double spacing) {
    chongzhi();  // hides the previous number
    std::string digits = std::to_string(std::max(int64_t{0}, value));
    count_ = std::min(digits.size(), cells_.size());
    shownCount_ = 0;
    spinTime_ = spinTime;
    for (size_t i = 0; i < count_; ++i) {  // the first cell is for the last digit
        cells_[i].digit = digits[digits.size() - 1 - i] - '0';
        size_t column = count_ - 1 - i;
        cells_[i].clip->setPosition(digitMargin + static_cast<double>(column) * spacing, digitMargin);
    }
    width_ = static_cast<double>(count_) * spacing + digitMargin * 2;
    doLoop(spinTime + digitPause, &ShuziGunDong::showNextDigit);
}

void ShuziGunDong::showNextDigit() {
    if (shownCount_ == count_) return clearTimer(&ShuziGunDong::showNextDigit);
    size_t index = shownCount_;
    ++shownCount_;
    Cell& cell = cells_[index];
    cell.clip->visible(true);
    cell.clip->interval(spinTime_ / 10);
    cell.clip->playFromTo(0, 9, then([this, index] { cells_[index].clip->gotoAndStop(cells_[index].digit); }));
}

void ShuziGunDong::chongzhi() {
    clearTimer(&ShuziGunDong::showNextDigit);
    for (Cell& cell : cells_) {
        cell.clip->visible(false);
        cell.clip->gotoAndStop(0);
    }
}

static const Registered<ShuziGunDong> shuziGunDong;
// For scripts, which pass two more numbers that have no effect.
static void rollIn(ShuziGunDong& digits, int64_t value, int spin, double, double, double spacing) {
    digits.creatStar(value, spin, spacing);
}
static void beLike(ShuziGunDong& digits, UIClip* sample) {
    if (sample) digits.setClip(*sample);
}
static const OfferMember rollingDigits[] = {
    {"setClip", beLike}, {"creatStar", rollIn, 100, 0, 0, 24}, {"chongzhi", &ShuziGunDong::chongzhi}};
