#include "bianqiang_2_listUI.h"
#include "bianqiang_2UI.h"
#include "fuli_anniuUI.h"
#include "gamedata/Definitions.h"
#include "gamedata/XinHuoDongGanS.h"
#include "screens/panels/rules.h"
#include "screens/widgets/AddTishi.h"
#include "screens/widgets/DescLable.h"
#include "screens/widgets/TaskUtil.h"
#include "script/Offer.h"
#include "script/session.h"

namespace {

constexpr int lastPage = 19, guide = 1, comparison = 3;
constexpr double starPitch = 36;
constexpr int32_t alreadyTaken = 10143;

using All = XinHuoDongGanS;

// Whoever reads how to grow gets something, once.
bool isGiftLeft() {
    const XinHuoDong* gift = session<All>().getAwartdBySounInd(All::bianQiangId);
    return gift && !gift->countOf(0);
}

struct StrogList : fuli_anniuUI {
    StrogList() { xuanzhong.name = "selectBox"; }
    void dataSource(const Value& page) override { lab_name.text(page[0].s("title")); }
};

// A way to grow, how much it brings, and a button that leads there.
struct strongItem : bianqiang_2_listUI {
    std::vector<Image*> stars;
    std::string path;

    strongItem() {
        click(btn_qianwang, [this] { TaskUtil::exeStr(path); });
    }
    void dataSource(const Value& row) override {
        path = row.s("path");
        lab_name.text(row.s("name"));
        btn_qianwang.visible(!path.empty());
        auto count = static_cast<size_t>(std::clamp(row.i("star"), 0, 5));
        while (stars.size() < count) {
            auto& star = add<Image>("png.comp.xing1");
            star.setPosition(clip_xing.x() + static_cast<double>(stars.size()) * starPitch, clip_xing.y());
            stars.push_back(&star);
        }
        for (size_t i = 0; i < stars.size(); ++i) stars[i]->visible(i < count);
    }
};

// Tells the player how to grow: pages of ways, or of words with links in them.
struct StrongView : bianqiang_2UI {
    std::vector<Value> pages;

    StrongView() {
        for (int key = 1; key <= lastPage; ++key)
            if (const Value& page = table("mystrong")[key]; page.size()) pages.push_back(page);
        pages.push_back(std::vector<Value>{Value::object({{"type", comparison}, {"title", "战力对比"}})});
        list_fenye.array<StrogList>(pages);
        list_fenye.selectHandler(then([this](int page) {
            select(page);
            panel_wen.scrollTo();
        }));
        list_fenye.selectedIndex(0);
        click(btn_lq, [] {
            if (isGiftLeft()) All::sendDatas(All::bianQiangId, 0, 0);
            else alertLanguage(alreadyTaken);
        });
        followTishi(btn_lq, btn_lq.width() - 24, -2, isGiftLeft);
        follow(btn_lq, isGiftLeft).tell([this](bool isLeft) { btn_lq.gray(!isLeft); });
    }
    void opened() override { select(list_fenye.selectedIndex()); }
    // Whoever has followed one way finds the others still there.
    void close(const std::string& type = {}) override {
        if (type != "other") bianqiang_2UI::close(type);
    }
    void select(int index) {
        if (index < 0 || index >= static_cast<int>(pages.size())) return;
        const Value& page = pages[static_cast<size_t>(index)];
        bool isGuide = page[0].i("type") == guide, isComparison = page[0].i("type") == comparison;
        showIf(isGuide, panel_wen);
        showIf(isComparison, duibi);
        showIf(!isGuide && !isComparison, list_tujing);
        showIf(isGuide && session<All>().ActivityHave(All::bianQiangId), btn_lq);
        if (isComparison) return duibi.dataSource(Value());
        if (isGuide) showGuide(page[0].s("text"));
        else list_tujing.array<strongItem>(std::vector<Value>(page.items().begin(), page.items().end()));
    }
    void showGuide(const std::string& text) {
        panel_wen.removeAllChild();
        double y = 10;
        for (std::string_view line : split(text, '\n')) {
            auto& words = panel_wen.addChild<DescLable>(630.);
            words.setText(TaskUtil::genTrackHtml(std::string(line)));
            words.y(y);
            y = words.getLastY();
        }
    }
};

const Registered<StrongView> strong("strong");
const RedDot gift("strong", isGiftLeft);
const OfferAs giftForScripts("XinHuoDongGanS.BianQianTishi", isGiftLeft);

}  // namespace
