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

using Activities = XinHuoDongGanS;

// Whether the player can still take the gift for reading the guide. He gets it only once.
bool isGiftLeft() {
    const XinHuoDong* gift = session<Activities>().getAwartdBySounInd(Activities::bianQiangId);
    return gift && !gift->countOf(0);
}

// A button that selects a page.
struct StrogList : fuli_anniuUI {
    StrogList() { xuanzhong.name = "selectBox"; }
    void dataSource(const Value& page) override { lab_name.text(page[0].s("title")); }
};

// A way to become stronger, with stars for its effect, and a button that leads there.
struct strongItem : bianqiang_2_listUI {
    std::vector<Image*> stars;
    std::string path;

    strongItem() {
        click(goThereButton, [this] { TaskUtil::exeStr(path); });
    }
    void dataSource(const Value& row) override {
        path = row.s("path");
        nameLabel.text(row.s("name"));
        goThereButton.visible(!path.empty());
        showStars(static_cast<size_t>(std::clamp(row.i("star"), 0, 5)));
    }
    void showStars(size_t count) {
        constexpr double starWidth = 36;
        while (stars.size() < count) {
            auto& star = add<Image>("png.comp.xing1");
            star.setPosition(firstStar.x() + static_cast<double>(stars.size()) * starWidth, firstStar.y());
            stars.push_back(&star);
        }
        for (size_t i = 0; i < stars.size(); ++i) stars[i]->visible(i < count);
    }
};

// The window with advice for becoming stronger. Each page has a list of ways or a text with links. The last page
// compares the player's power with the values that are recommended for his level.
struct StrongView : bianqiang_2UI {
    enum PageType { Guide = 1, Comparison = 3 };  // all others are lists of ways
    std::vector<Value> pages;

    StrongView() {
        addPages();
        pageList.array<StrogList>(pages);
        pageList.selectHandler(then([this](int page) {
            select(page);
            guidePanel.scrollTo();
        }));
        pageList.selectedIndex(0);
        click(giftButton, [] { claimGift(); });
        followTishi(giftButton, giftButton.width() - 24, -2, isGiftLeft);
        follow(giftButton, isGiftLeft).tell([this](bool isLeft) { giftButton.gray(!isLeft); });
    }
    // The table has the pages with advice. The comparison is added behind them.
    void addPages() {
        constexpr int lastPage = 19;
        for (int key = 1; key <= lastPage; ++key) {
            const Value& page = table("mystrong")[key];
            if (page.size()) pages.push_back(page);
        }
        pages.push_back(std::vector<Value>{Value::object({{"type", int{Comparison}}, {"title", "战力对比"}})});
    }
    static void claimGift() {
        constexpr int32_t alreadyTaken = 10143;
        if (isGiftLeft()) Activities::sendDatas(Activities::bianQiangId, 0, 0);
        else alertLanguage(alreadyTaken);
    }
    void opened() override { select(pageList.selectedIndex()); }
    // The `type` is "other" when another window replaces this one. Then this window stays open, so that the player can
    // choose another way to become stronger afterwards.
    void close(const std::string& type = {}) override {
        if (type != "other") bianqiang_2UI::close(type);
    }
    // Shows the selected page: a text, a list of ways to become stronger, or the comparison of the player's power with
    // the recommended values.
    void select(int index) {
        if (index < 0 || index >= static_cast<int>(pages.size())) return;
        const Value& page = pages[static_cast<size_t>(index)];
        int32_t type = page[0].i("type");  // the first row of a page says what the page is
        bool isGuide = type == Guide, isComparison = type == Comparison;
        showIf(isGuide, guidePanel);
        showIf(isComparison, comparisonView);
        showIf(!isGuide && !isComparison, wayList);
        showIf(isGuide && session<Activities>().ActivityHave(Activities::bianQiangId), giftButton);
        if (isComparison) return comparisonView.dataSource(Value());
        if (isGuide) showGuide(page[0].s("text"));
        else wayList.array<strongItem>(std::vector<Value>(page.items().begin(), page.items().end()));
    }
    // Shows a text with one label for each line.
    void showGuide(const std::string& text) {
        guidePanel.removeAllChild();
        double y = 10;
        for (std::string_view line : split(text, '\n')) {
            auto& label = guidePanel.addChild<DescLable>(630.);
            label.setText(TaskUtil::genTrackHtml(std::string(line)));
            label.y(y);
            y = label.getLastY();
        }
    }
};

const Registered<StrongView> strong("strong");
const RedDot gift("strong", isGiftLeft);
const OfferAs giftForScripts("XinHuoDongGanS.BianQianTishi", isGiftLeft);

}  // namespace
