#include "screens/widgets/slotMarks.h"

#include "base/text.h"
#include "gamedata/Definitions.h"
#include "gamedata/DragVO.h"
#include "gamedata/EqConst.h"
#include "gamedata/ErrorUtil.h"
#include "gamedata/Spirits.h"
#include "screens/widgets/Basebox.h"
#include "screens/widgets/ClipText.h"
#include "velm/Clip.h"
#include "velm/Label.h"

namespace {

bool isSpirit(const EquipVO& e) { return Spirits::isPart(e.part); }
bool isForged(const EquipVO& e) { return e.reglvl > 0 && !table("dazao")[e.cid].isNull(); }

// Coordinates in a slot. Negative ones are distances from the right or lower edge.
double xIn(const Basebox& slot, double x) { return x < 0 ? slot.width() + x : x; }
double yIn(const Basebox& slot, double y) { return y < 0 ? slot.height() + y : y; }

// A picture in a corner of the slot, which is shown if the equipment has some property.
struct Picture {
    const char* skin;
    double scale, x, y;
    bool (*applies)(const EquipVO&);
};
const Picture pictures[] = {
    {"png.comp.bao", 0.67, -32, 4, [](const EquipVO& e) { return e.jianding > 0; }},
    {"png.comp.ling", 0.67, 2, 4, [](const EquipVO& e) { return e.qlvl > 0 && EqConst::isShenZhuang(e.part); }},
    {"png.comp.zhan", 0.6, -25, -25, [](const EquipVO& e) { return e.job == 1; }},
    {"png.comp.fa", 0.6, -25, -25, [](const EquipVO& e) { return e.job == 2; }},
    {"png.comp.dao", 0.6, -25, -25, [](const EquipVO& e) { return e.job == 3; }},
    {"png.comp.zhuang", 1, 3, 3, [](const EquipVO& e) { return isSpirit(e) && e.chuan > 0; }},
    {"png.comp.tipsxing", 1, -22, -22, [](const EquipVO& e) { return isSpirit(e) && isForged(e); }},
};

// A picture with the characters of a font, one below the other.
struct Font {
    const char *skin, *characters;
};
constexpr Font jie{"png.comp.jie_num", "0123456789阶神灵"}, jie1{"png.comp.jie1_num", "0123456789阶"},
    jie2{"png.comp.jie2_num", "0123456789阶神"}, zhuan{"png.comp.zhuan_num", "0123456789转魂"},
    lun{"png.comp.lun", "轮"}, jue{"png.comp.jue", "觉"};

constexpr int32_t stepText = 100712;  // "{0}阶"

// How the level of a piece is written in the lower left corner, and its kind in the upper left one. The first entry
// that applies to the piece is used.
struct Level {
    bool (*applies)(const EquipVO&);
    Font font;
    std::string (*text)(const EquipVO&);
    Font kindFont;
    const char* (*kind)(const EquipVO&);
};
const Level levels[] = {
    {[](const EquipVO& e) { return e.type == 102 || EqConst::islunhui(e.part); }, lun,
     [](const EquipVO&) { return std::string(); }, lun, [](const EquipVO&) { return "轮"; }},
    {[](const EquipVO& e) { return EqConst::isHunZhuang(e.part); }, jie,
     [](const EquipVO& e) { return std::to_string(e.equip_lvl) + "阶"; }, zhuan, [](const EquipVO&) { return "魂"; }},
    {[](const EquipVO& e) { return EqConst::isrongyao(e.part); }, jie2,
     [](const EquipVO& e) { return language(stepText, e.equip_lvl); }, jie2, [](const EquipVO&) { return "神"; }},
    {[](const EquipVO& e) { return EqConst::isShenZhuang(e.part); }, jie,
     [](const EquipVO& e) { return language(stepText, e.equip_lvl); }, jie,
     [](const EquipVO& e) { return e.qlvl > 0 ? "" : "神"; }},
    {[](const EquipVO& e) { return e.uselvl > 1000; }, jie1,
     [](const EquipVO& e) { return language(stepText, e.uselvl % 1000); }, jue,
     [](const EquipVO& e) { return e.type == 101 ? "觉" : ""; }},
};

void write(Basebox& slot, const char* name, const Font& font, const std::string& text, double x, double y) {
    if (text.empty()) return;
    auto& label = slot.mark<ClipText>(name, x, yIn(slot, y));
    label.scale(0.6);
    label.setSkin(font.skin, font.characters, 1, static_cast<int>(characters(font.characters).size()));
    label.gap(-15);
    label.numIndex = -9;
    label.text(text);
}

// Writes a right-aligned text, which ends at the distance `margin` from the right edge.
void writeRight(Basebox& slot, const char* name, const std::string& text, double y, double margin = 0) {
    auto& label = slot.mark<Label>(name, 0, y);
    label.size(18);
    label.align("right");
    label.width(slot.width() - margin);
    label.text(text);
}

// Shows the stars of a forged piece of equipment in the upper right corner of its slot, its level in the lower left
// corner and its kind in the upper left one.
void markLevel(Basebox& slot, const EquipVO& equipment) {
    bool hasStars = isForged(equipment) && !isSpirit(equipment);
    if (hasStars) {
        bool isInsured = equipment.jianding > 0;
        double fromRight = isInsured ? -67 : -35;  // leaves room for the mark of insured equipment
        auto& stars = slot.mark<Clip>("xing", xIn(slot, fromRight), 6);
        stars.clipY(5);
        stars.skin("png.comp.clip_xingxing");
        stars.index(equipment.reglvl - 1);
    }
    auto level = std::ranges::find_if(levels, [&](const Level& known) { return known.applies(equipment); });
    if (level == std::end(levels)) return;
    write(slot, "lvl", level->font, level->text(equipment), 2, -25);
    write(slot, "type", level->kindFont, level->kind(equipment), 6, 6);
}

void show(Basebox& slot, const Picture& picture, bool on) {
    if (!on) return unmark(slot, picture.skin);
    auto& mark = slot.mark<Image>(picture.skin, xIn(slot, picture.x), yIn(slot, picture.y));
    mark.scale(picture.scale);
    mark.skin(picture.skin);
}

void markSpirit(Basebox& slot, const EquipVO& spirit) {
    if (spirit.lucky > 0) writeRight(slot, "lucky", "lv" + std::to_string(spirit.lucky), 3);
    if (isForged(spirit)) writeRight(slot, "reglvl", std::to_string(spirit.reglvl), slot.itemW - 25, 22);
}

// The mark on a slot of the bag that is closed. The catalogue id of its content, from `from` to `to`, is the reason.
// For 2000 to 2999 that is a privilege level, and for 3000 to 3499 a VIP level.
struct ClosedCell {
    int from, to;
    const char* skin;
    int frames;
    double x, y;
};
constexpr ClosedCell closedCells[] = {
    {1000, 1000, "png.beibao.suo", 1, 2, 2},        {1001, 1001, "png.beibao.kaiqi", 1, 9, 20},
    {1002, 1002, "png.beibao.tequan", 1, -20, 20},  {2000, 2999, "png.beibao.clip_tequan", 12, 2, 20},
    {3000, 3499, "png.beibao.clip_vip", 15, 4, 20},
};

}  // namespace

void markEquipment(Basebox& slot, const EquipVO& equipment) {
    if (EqConst::canXieXia(equipment.part)) markLevel(slot, equipment);
    for (const Picture& picture : pictures)
        if (picture.applies(equipment)) show(slot, picture, true);
    if (isSpirit(equipment)) markSpirit(slot, equipment);
}

void unmark(Basebox& slot, std::string_view mark) {
    if (Node3D* known = slot.getChildByName(mark)) known->visible(false);
}

void showPicture(Basebox& slot, std::string_view skin, bool on) {
    show(slot, *std::ranges::find(pictures, skin, &Picture::skin), on);
}

void showLvl(Basebox& slot, const EquipVO* equipment, bool on) {
    for (const char* mark : {"lvl", "type", "xing"}) unmark(slot, mark);
    if (on && equipment && EqConst::canXieXia(equipment->part)) markLevel(slot, *equipment);
    else showPicture(slot, "png.comp.ling", false);
}

void addYSLable(Basebox& slot, const EquipVO* equipment) {
    bool isOne = equipment && isSpirit(*equipment);
    for (const char* mark : {"lucky", "reglvl"}) unmark(slot, mark);
    showPicture(slot, "png.comp.zhuang", isOne && equipment->chuan > 0);
    showPicture(slot, "png.comp.tipsxing", isOne && isForged(*equipment));
    if (isOne) markSpirit(slot, *equipment);
}

bool markClosedCell(Basebox& slot, int id) {
    for (const ClosedCell& cell : closedCells) {
        if (id < cell.from || id > cell.to) continue;
        auto& mark = slot.mark<Clip>("marker", cell.x, cell.y);
        mark.clipY(cell.frames);
        mark.skin(cell.skin);
        mark.index(id % 1000);
    }
    return id >= 1000 && id < 3500;
}

Value getEquptPart(const EquipVO& equipment) {
    const Value& refine = table("part_refine");
    return Value::object({{"reglvl", equipment.reglvl},
                          {"maxReglvl", static_cast<int64_t>(refine["rafine"].size())},
                          {"partProper", refine["shuxing"][equipment.part]["property"]}});
}
