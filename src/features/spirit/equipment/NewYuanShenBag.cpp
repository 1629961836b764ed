#include "features/spirit/equipment/NewYuanShenBag.h"

#include "features/items/bag/events.h"
#include "features/spirit/equipment/events.h"
#include "gamedata/events.h"
#include "screens/widgets/addFoldMark.h"
#include "screens/widgets/ListItemPanel.h"
#include "script/Offer.h"

namespace {

constexpr int qualities = 5;

}  // namespace

NewYuanShenBag::NewYuanShenBag()
    : panel_(grid.add<ListItemPanel>("beibao",
                                     ListItemPanel::Look{.row = 7, .col = 25, .offx = 10, .offy = 10, .listY = 3.3})) {
    closeOther = false;
    panel_.showJiantou = false;
    panel_.setClickhander(then(&NewYuanShenBag::itemClick));
    std::vector<std::string> groups{"全部组合"}, levels;
    for (size_t group = session<NewYuanShenGan>().getPartArr().size(); group > 0; --group)
        groups.push_back(NewYuanShenGan::groupName(group - 1));
    for (size_t quality = 0; quality <= qualities; ++quality) levels.push_back(languageList(21455, quality));
    menu_zh.fill(groups);
    menu_pz.fill(levels);
    addFoldMark(text_zh, true);
    addFoldMark(text_pz, true);
    menu_zh.choose(then(&NewYuanShenBag::setGroup));
    menu_pz.choose(then(&NewYuanShenBag::setQuality));
    click(text_zh, [this] {
        menu_zh.turn();
        menu_pz.visible(false);
    });
    click(text_pz, [this] {
        menu_pz.turn();
        menu_zh.visible(false);
    });
    click(btn_queding, &NewYuanShenBag::confirm);
    redrawOn(Events::r_yuanshengtujian, &NewYuanShenBag::refresh);
    redrawOn(Events::r_yuanbagdata, &NewYuanShenBag::refresh);
}

void NewYuanShenBag::showView(Mode mode, int32_t part) {
    mode_ = mode;
    part_ = part;
    group_ = quality_ = 0;
    if (!isPopup()) show();
    showIf(true, text_zh);
    showIf(false, btn_zuo, menu_zh, menu_pz);
    btn_queding.visible(mode != TiHuan);
    btn_queding.label(language(mode == YUAN_KA ? 215340 : 10063));
    panel_.showTips = !isChoosing();
    fill();
}

void NewYuanShenBag::setButtonShow(int32_t part) {
    group_ = std::max(session<NewYuanShenGan>().getBossType(part), 1);
    showIf(false, text_zh);
    showIf(true, btn_zuo);
    btn_zuo.label(NewYuanShenGan::groupName(static_cast<size_t>(group_ - 1)));
    fill();
}

NewYuanShenBag::Pieces NewYuanShenBag::listing() const {
    const auto& rules = session<NewYuanShenGan>();
    Pieces all = rules.worn(), carried = rules.carried();
    if (mode_ == SHENG_JI || mode_ == SHENG_XING) return all;
    if (mode_ == SHENG_JI2 || mode_ == TiHuan) all.clear();
    all.insert(all.end(), carried.begin(), carried.end());
    if (mode_ == TiHuan) drop(all, [this](const Piece& piece) { return piece->part != part_; });
    if (mode_ == SHENG_JI2)
        drop(all, [&](const Piece& piece) {
            return any(rules.arrYuanData, [&](const Piece& placed) { return placed->id == piece->id; });
        });
    if (mode_ != CHUANG_CHENG_1 && mode_ != CHUANG_CHENG_2) return all;
    bool isSource = mode_ == CHUANG_CHENG_1;
    const Piece& other = rules.chuanArr[isSource];
    drop(all, [&](const Piece& piece) {
        return NewYuanShenGan::isGrown(*piece) != isSource || (other && other->part != piece->part);
    });
    return all;
}

void NewYuanShenBag::fill() {
    panel_.untick();
    refresh();
}

void NewYuanShenBag::refresh() {
    Pieces shown = listing();
    drop(shown, [this](const Piece& piece) {
        return (group_ && session<NewYuanShenGan>().getBossType(piece->part) != group_) ||
               (quality_ && piece->color != quality_);
    });
    text_zh.label(group_ ? NewYuanShenGan::groupName(static_cast<size_t>(group_ - 1)) : allGroups_);
    text_pz.label(quality_ ? languageList(21455, qualities + 1 - quality_) : allQualities_);
    panel_.setData({shown.begin(), shown.end()});
}

// The last group stands first.
void NewYuanShenBag::setGroup(int row) {
    if (row < 0) return;
    menu_zh.visible(false);
    quality_ = 0;
    group_ = row ? static_cast<int32_t>(session<NewYuanShenGan>().getPartArr().size()) + 1 - row : 0;
    fill();
}
void NewYuanShenBag::setQuality(int row) {
    if (row < 0) return;
    menu_pz.visible(false);
    group_ = 0;
    quality_ = row ? qualities + 1 - row : 0;
    fill();
}

void NewYuanShenBag::itemClick(ListItem* cell) {
    if (!isChoosing() || !cell->data) return;
    if (mode_ == CHUANG_CHENG_1 || mode_ == CHUANG_CHENG_2) {
        auto piece = std::static_pointer_cast<EquipVO>(std::const_pointer_cast<DragVO>(cell->data));
        if (!session<NewYuanShenGan>().isChuanChen(piece, true)) return;
        SendEvent(Events::updata_yuansheng_chuangcheng, SpiritChoice{piece->part, piece}, static_cast<int32_t>(mode_));
        return close();
    }
    bool on = mode_ != SHENG_JI2 || !cell->select;
    if (mode_ != SHENG_JI2) panel_.untick();
    cell->select = on;
    panel_.refresh();
}

NewYuanShenBag::Pieces NewYuanShenBag::chosen() const {
    Pieces all;
    for (const ListItem& cell : panel_.getDataArr())
        if (cell.select && cell.data)
            all.push_back(std::static_pointer_cast<EquipVO>(std::const_pointer_cast<DragVO>(cell.data)));
    return all;
}

void NewYuanShenBag::confirm() {
    Pieces pieces = chosen();
    Mode mode = mode_;
    close();
    if (mode == YUAN_KA) return wearBest();
    if (pieces.empty()) return;
    if (mode == SHENG_JI2) SendEvent(Events::shengji_yuanshen, pieces);
    else SendEvent(Events::change_shengxing_sj_sx_cc, static_cast<int32_t>(mode), SpiritChoice{pieces[0]->part});
}

void NewYuanShenBag::wearBest() {
    const auto& rules = session<NewYuanShenGan>();
    bool isAny = false;
    for (const Piece& piece : rules.TihuanDateArr()) {
        Piece worn = rules.getPartEquip(piece->part);
        if (worn && std::pair(piece->lucky, piece->color) <= std::pair(worn->lucky, worn->color)) continue;
        SendEvent(Events::s_addequip, piece);
        isAny = true;
    }
    if (!isAny) alertLanguage(215341);
}

namespace {

const Offer<NewYuanShenBag::YUAN_KA, NewYuanShenBag::SHENG_JI, NewYuanShenBag::SHENG_XING,
            NewYuanShenBag::CHUANG_CHENG_1, NewYuanShenBag::CHUANG_CHENG_2, NewYuanShenBag::TiHuan,
            NewYuanShenBag::SHENG_JI2, &NewYuanShenBag::setButtonShow>
    bagForScripts;
const OfferAs opensBag[] = {
    {"NewYuanShenBag.SouIndNum", Told{[] { return 1000; }}},
    {"NewYuanShenBag.showView",
     [](NewYuanShenBag::Mode mode, int32_t part) { session<NewYuanShenBag>().showView(mode, part); },
     NewYuanShenBag::YUAN_KA, 0},
    {"NewYuanShenBag.closeView", [] { session<NewYuanShenBag>().close(); }},
    {"NewYuanShenBag.getXianDataArr", Told{[] { return session<NewYuanShenGan>().worn(); }}},
    {"NewYuanShenBag.getBagData",
     [] {
         auto all = session<NewYuanShenGan>().worn(), carried = session<NewYuanShenGan>().carried();
         all.insert(all.end(), carried.begin(), carried.end());
         return all;
     }},
};

}  // namespace
