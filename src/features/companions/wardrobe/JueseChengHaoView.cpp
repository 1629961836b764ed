#include "config/GlobalConfig.h"
#include "gamedata/DateUtil.h"
#include "gamedata/Definitions.h"
#include "gamedata/MoreUtil.h"
#include "gamedata/OwnTitles.h"
#include "gamedata/UserData.h"
#include "gamedata/ZhanDouLi.h"
#include "juese_chenghao_xiao_listUI.h"
#include "juese_chenghaoUI.h"
#include "screens/widgets/ProPanlView.h"
#include "velm/OfferRow.h"
#include "world/notices/events.h"
#include "world/replication/events.h"

namespace {

// A title in the list. `has`: the player owns it. `until` is the time at which it ends, in seconds; 0 if it doesn't
// end.
struct Title {
    int32_t id;
    bool has;
    int32_t until;
};

const Value& rowOf(int32_t id) { return table("title")["title"][id]; }

// Three of the titles are for one class each, and the players of other classes don't see them.
bool isForPlayer(int32_t id) {
    constexpr int32_t classTitles[] = {1000202, 1000204, 1000206};
    int classIndex = indexOf(classTitles, id, std::identity());
    return classIndex < 0 || classIndex == myself().faction - 1;
}

// The sum of the attributes of all titles that the player owns.
Value sumOfOwned() {
    Value sum;
    for (const OwnTitle& title : session<OwnTitles>().all)
        MoreUtil::addPro(sum, getproperArrByFac(rowOf(title.id)["property"]));
    return sum;
}

// A row in the list of titles. With its tick box the player shows the title above his head, or hides it.
class JueseChengHaoListItemView : public juese_chenghao_xiao_listUI {
public:
    JueseChengHaoListItemView() {
        titleClip.mouseEnabled = false;
        click(shownCheckBox, [this] {
            bool isOn = shownCheckBox.selected();
            SendEvent(Events::s_addtitle, isOn ? title_.id : 0, isOn ? 0 : title_.id);
        });
    }
    void dataSource(const Title& title) {
        title_ = title;
        titleClip.setSourcedata("effect", std::to_string(title.id), true);
        titleClip.gray(!title.has);
        nameLabel.text(rowOf(title.id).s("name"));
        shownCheckBox.disabled(!title.has);
        shownCheckBox.selected(std::ranges::count(myself().tilte, title.id) > 0);
        showIf(title.has && (title.until || !rowOf(title.id).i("last")), timeLabel, timeCaption);
        clearTimer(&JueseChengHaoListItemView::countDown);
        countDown();
        if (title.has && title.until) doLoop(1000, &JueseChengHaoListItemView::countDown);
    }

private:
    void countDown() {
        constexpr int32_t forever = 10021;
        int32_t secondsLeft = std::max(GlobalConfig::daojishi(title_.until), 0);
        timeLabel.text(title_.until ? DateUtil::getPeriodTimes3(secondsLeft) : language(forever));
        if (!secondsLeft) clearTimer(&JueseChengHaoListItemView::countDown);
    }

    Title title_{};
};

// The page of the wardrobe with all titles (称号) that the player can earn. Each title that he owns gives him
// attributes.
class JueseChengHaoView : public juese_chenghaoUI {
public:
    JueseChengHaoView() {
        titleList.selectHandler(then(&JueseChengHaoView::showTitle));
        redrawOn({Events::TitleChange, Events::r_chenghaocheng}, &JueseChengHaoView::refresh);
    }
    void dataSource(const Value&) override {
        SendEvent(Events::s_alltitle);
        titleList.selectedIndex(0);
        refresh();
    }

private:
    void refresh() {
        constexpr int32_t powerOfTitles = 215293;
        titleList.array<JueseChengHaoListItemView>(titles());
        titleList.keep();
        powerCaption.text(language(powerOfTitles));
        powerClip.text(std::to_string(ZhanDouLi::eqZhanli(sumOfOwned(), myself().faction)));
        sum_.setData(getNeedProArr(sumOfOwned(), myself().faction));
    }
    // The titles that the list shows: those that the player owns, and those that he can earn.
    static std::vector<Title> titles() {
        std::vector<Title> titles;
        for (const Value::Field& row : table("title")["title"].fields()) {
            int32_t id = row.key.i();
            bool isListed = row.value.i("type") && isForPlayer(id);
            if (!isListed) continue;
            const OwnTitle* owned = findIn(session<OwnTitles>().all, id, &OwnTitle::id);
            bool ends = owned && row.value.i("last");
            titles.push_back({id, owned != nullptr, ends ? owned->time : 0});
        }
        std::ranges::sort(titles, {}, &Title::id);
        return titles;
    }
    // The description of a title has two lines, which are shown in two labels.
    void showTitle(int index) {
        const Title* title = titleList.getItem<Title>(index);
        if (!title) return;
        const Value& row = rowOf(title->id);
        attributes_.setData(getNeedProArr(row["property"], myself().faction), {}, title->has);
        titleClip.setSourcedata("effect", std::to_string(title->id), true);
        std::string description = row.s("desc");
        size_t endOfLine = std::min(description.find('\n'), description.size());
        descriptionLabel.text(description.substr(0, endOfLine));
        periodLabel.text(endOfLine < description.size() ? description.substr(endOfLine + 1) : "");
    }

    ProPanlView& attributes_ = add<ProPanlView>(attributesBox);  // of the selected title
    ProPanlView& sum_ = add<ProPanlView>(sumBox);
};

const Registered<JueseChengHaoView> jueseChengHaoView;
const OfferRow<JueseChengHaoListItemView> titleRow([](const Value& row) {
    bool ends = row.i("time") != 0;
    return Title{row.i("id"), row["has"].truthy(), ends ? row.i("newtime") : 0};
});

}  // namespace
