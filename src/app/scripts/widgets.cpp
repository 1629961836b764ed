// What scripts build their own windows with, besides components: places on the display, glows, and icons that fly.
#include "screens/widgets/Basebox.h"
#include "screens/widgets/ToolFlyUtlis.h"
#include "script/Offer.h"
#include "velm/ObjFilterUtil.h"
#include "velm/StringUtils.h"
#include "velm/UIButton.h"
#include "velm/UILayout.h"

namespace {

const Offer<&StageObj::startWidth, &StageObj::startHeight, &StageObj::stageWidth, &StageObj::stageHeight> display;
const OfferRecord<ToolFlyVo> flight;

const OfferAs tools[] = {
    {"UILayout.layout",
     [](Node3D* part, double percentX, double percentY, std::optional<UIPoint> offset) {
         UIPoint by = offset.value_or(UIPoint());
         if (part) UILayout::layout(*part, percentX, percentY, by.x, by.y);
     },
     0, 0, nullptr},
    {"UILayout.doHLayout", &UILayout::doHLayout, 0, 0, 100},
    {"UILayout.doVLayout", &UILayout::doVLayout, 0, 0, 100},
    {"UILayout.doGridLayout", &UILayout::doGridLayout, 0, 0, 100, 100, 3},
    {"ObjFilterUtil.showEffect",
     [](Node3D* part, bool on) {
         if (part) ObjFilterUtil::showEffect(*part, on);
     }},
    {"ObjFilterUtil.addEffect1",
     [](UIButton* button, bool on, bool, bool second) {
         if (button) ObjFilterUtil::addEffect1(*button, on, second);
     },
     false, false},
    {"ObjFilterUtil.addEffect2",
     [](UIButton* button, bool on, std::string name) {
         if (button) ObjFilterUtil::addEffect2(*button, on, name);
     },
     "tanbao_kuang"},
    {"ObjectUtils.gray",
     [](UIBase3D* part, bool on) {
         if (part) part->gray(on);
     },
     true},
    {"StringUtils.fillArray",
     [](std::vector<Value> list, std::string text) { return StringUtils::fillArray(std::move(list), text); }},
    {"StringUtils.rectToString", &StringUtils::rectToString},
    {"ToolFlyUtlis.flyArr", &ToolFlyUtlis::flyArr, nullptr},
    {"ToolFlyUtlis.flyBuyitemArr", &ToolFlyUtlis::flyBuyitemArr, false, false},
    {"ToolFlyUtlis.flyImgBuySkin", &ToolFlyUtlis::flyImgBuySkin, nullptr, 0, 0},
};

}  // namespace
