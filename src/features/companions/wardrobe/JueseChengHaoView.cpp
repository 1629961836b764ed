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

struct Title {
    int32_t id;
    bool has;
    int32_t until;  // a second of the server, 0 for ever
};

const Value& rowOf(int32_t id) { return table("title")["title"][id]; }

// A class has a title of its own; the others don't see it.
bool isForPlayer(int32_t id) {
    constexpr int32_t ofClasses[] = {1000202, 1000204, 1000206};
    auto found = std::ranges::find(ofClasses, id);
    return found == std::end(ofClasses) || found - ofClasses == myself().faction - 1;
}

Value sumOfOwned() {
    Value sum;
    for (const OwnTitle& title : session<OwnTitles>().all)
        MoreUtil::addPro(sum, getproperArrByFac(rowOf(title.id)["property"]));
    return sum;
}

class JueseChengHaoListItemView : public juese_chenghao_xiao_listUI {
public:
    JueseChengHaoListItemView() {
        view_clip.mouseEnabled = false;
        click(xuanze, [this] {
            bool isOn = xuanze.selected();
            SendEvent(Events::s_addtitle, isOn ? title_.id : 0, isOn ? 0 : title_.id);
        });
    }
    void dataSource(const Title& title) {
        title_ = title;
        view_clip.setSourcedata("effect", std::to_string(title.id), true);
        view_clip.gray(!title.has);
        lab_name.text(rowOf(title.id).s("name"));
        xuanze.disabled(!title.has);
        xuanze.selected(std::ranges::count(myself().tilte, title.id) > 0);
        showIf(title.has && (title.until || !rowOf(title.id).i("last")), lab_time, lab_time1);
        clearTimer(&JueseChengHaoListItemView::countDown);
        countDown();
        if (title.has && title.until) doLoop(1000, &JueseChengHaoListItemView::countDown);
    }

private:
    void countDown() {
        int32_t left = std::max(GlobalConfig::daojishi(title_.until), 0);
        lab_time.text(title_.until ? DateUtil::getPeriodTimes3(left) : language(10021));
        if (!left) clearTimer(&JueseChengHaoListItemView::countDown);
    }

    Title title_{};
};

// Titles that one can earn. Whoever has some may wear them over his head, and is stronger for each.
class JueseChengHaoView : public juese_chenghaoUI {
public:
    JueseChengHaoView() {
        list_ch.selectHandler(then(&JueseChengHaoView::showTitle));
        redrawOn({Events::TitleChange, Events::r_chenghaocheng}, &JueseChengHaoView::refresh);
    }
    void dataSource(const Value&) override {
        SendEvent(Events::s_alltitle);
        list_ch.selectedIndex(0);
        refresh();
    }

private:
    void refresh() {
        std::vector<Title> all;
        for (const Value::Field& field : table("title")["title"].fields()) {
            int32_t id = field.key.i();
            if (!field.value.i("type") || !isForPlayer(id)) continue;
            const auto& owned = session<OwnTitles>().all;
            auto found = std::ranges::find(owned, id, &OwnTitle::id);
            bool has = found != owned.end();
            all.push_back({id, has, has && field.value.i("last") ? found->time : 0});
        }
        std::ranges::sort(all, {}, &Title::id);
        list_ch.array<JueseChengHaoListItemView>(all);
        list_ch.keep();
        btn_shuxing.text(language(215293));
        lab_zhanli.text(std::to_string(ZhanDouLi::eqZhanli(sumOfOwned(), myself().faction)));
        sum_.setData(getNeedProArr(sumOfOwned(), myself().faction));
    }
    void showTitle(int index) {
        const Title* title = list_ch.getItem<Title>(index);
        if (!title) return;
        const Value& row = rowOf(title->id);
        attributes_.setData(getNeedProArr(row["property"], myself().faction), {}, title->has);
        view_clip.setSourcedata("effect", std::to_string(title->id), true);
        std::string text = row.s("desc");
        size_t end = std::min(text.find('\n'), text.size());
        lab_sm.text(text.substr(0, end));
        lab_shixiao.text(end < text.size() ? text.substr(end + 1) : "");
    }

    ProPanlView &attributes_ = add<ProPanlView>(view_sx), &sum_ = add<ProPanlView>(view_all);
};

const Registered<JueseChengHaoView> jueseChengHaoView;
const OfferRow<JueseChengHaoListItemView> titleRow([](const Value& told) {
    return Title{told.i("id"), told["has"].truthy(), told.i("time") ? told.i("newtime") : 0};
});

}  // namespace
