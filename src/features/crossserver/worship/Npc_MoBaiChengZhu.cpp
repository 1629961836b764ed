#include "features/crossserver/worship/events.h"
#include "features/crossserver/worship/messages.h"
#include "features/crossserver/worship/worship.h"
#include "gamedata/DateUtil.h"
#include "gamedata/Today.h"
#include "gamedata/UserData.h"
#include "mobai_tishiUI.h"
#include "mobaichengzhuUI.h"
#include "net/ScriptRows.h"
#include "screens/texts.h"
#include "screens/widgets/UserGNControl.h"
#include "script/Offer.h"
#include "session/hud/PaoDianTishiView.h"
#include "velm/App.h"
#include "velm/Tween.h"
#include "velm/UILayout.h"

namespace {

// Asks once more, for a way of worship that has its price. Only scripts open it.
struct MoBaiTiShiView : mobai_tishiUI {
    int32_t type = 1;

    MoBaiTiShiView() {
        click(but_queding, [this] {
            SendEvent(Events::S_moBaiChengZhu, type);
            removeSelf();
        });
        click(but_quxiao, [this] { removeSelf(); });
        UILayout::layout(*this, {Anchor::Middle, Anchor::Middle});
    }
};

struct WorshipControl : BaseControl {
    WorshipControl() {
        addEvent(Events::S_moBaiRefreshAward, [this] { con.Send(askStatue, 0); });
        addEvent(Events::S_moBaiShiBei, [this] { con.Send(askStatue, 1); });
        reply(Events::S_moBaiChengZhu, [this] { con.Send(askWorship); });
        reply(askWorship, [](const WorshipRecord& record) {
            session<PaoDianTishiView>().beishu = Worship::rate(record.biShiRenShu + record.moBaiRenShu);
        });
        reply(askStatue, [](int32_t level) {
            constexpr int32_t raisedText = 18015;
            constexpr const char* rates[] = {"", "3", "6", "10"};
            if (level > 0) Alert(language(raisedText, level < 4 ? rates[level] : ""));
        });
    }
};

// Players worship the lord of the city for experience. The more of them take part, the more each one gets.
class Npc_MoBaiChengZhu : public mobaichengzhuUI {
public:
    Npc_MoBaiChengZhu() {
        int step = 0;
        for (UILabel* rate : clip_num) rate->fillIn(Worship::steps()["freshen_rate"][step++]);
        step = 1;
        for (UILabel* count : lab_c) count->fillIn(Worship::steps()["freshen_double"][step++]);
        exptiao.value(0);
        click(btn_mobai, &Npc_MoBaiChengZhu::worship);
        addEvent(Events::refreshChengZhuView, [this](const std::shared_ptr<UsData>& lord) {
            if (lord->id == record_->chengZhuID) renwu.setRobed(*lord, lord->gender == 1 ? 103000001 : 103000002);
        });
        addEvent(Events::s_tequansuccess, &Npc_MoBaiChengZhu::showHours);
        server_.addEvent(Events::updateMoBaiRenShu, [this](int32_t worships) {
            ++(worships > 0 ? record_->moBaiRenShu : record_->biShiRenShu);
            showRecord();
        });
        server_.reply(askWorship, *this, &Npc_MoBaiChengZhu::recordCame);
    }
    void close(const std::string& type = {}) override {
        if (auto* question = session().find<MoBaiTiShiView>()) question->removeSelf();
        mobaichengzhuUI::close(type);
    }
    void opened() override {
        showHours();
        server_.con.Send(askWorship);
    }

private:
    void showHours() { lab_time.text(table("activity")[5].s("show_time")); }
    void worship() {
        constexpr int32_t noneLeft = -2048, worships = 1;
        if (!DateUtil::isOpenActivity(Worship::hours()[0].i(), Worship::hours()[1].i()))
            return AlertCode(Texts::notBegun);
        if (record_->allNum >= Worship::mostADay) return AlertCode(noneLeft);
        SendEvent(Events::S_moBaiChengZhu, worships);
    }

    void recordCame(const WorshipRecord& record) {
        if (record.chengZhuID != record_->chengZhuID) renwu.setData(nullptr);
        *record_ = record;
        name1.text(record_->name);
        showIf(!record_->chengZhuID, xuweiyidai);
        if (record_->chengZhuID)
            UserGNControl::clickother(UserGNControl::LOOK, {.id = record_->chengZhuID}, "mobaichengzhu");
        showRecord();
    }
    int32_t participants() const { return record_->biShiRenShu + record_->moBaiRenShu; }

    void showRecord() {
        constexpr double fills = .5;
        record_->beishu = Worship::rate(participants());
        double share = std::min(1., participants() / countNum_);
        lab_num.text(std::to_string(std::max(Worship::mostADay - record_->allNum, 0)) + "/" +
                     std::to_string(Worship::mostADay));
        lab_bei.fillIn(record_->beishu);
        lab_exp.fillIn(Worship::experience(myself().lvl, record_->beishu));
        lab_num1.fillIn(participants());
        xian.visible(share > 0);
        Tween::to(exptiao, fills, {.value = share});
        Tween::to(xian, fills, {.x = exptiao.x() + exptiao.width() * exptiao.scaleX() * share - xian.width() / 2});
    }

    const Value& counts_ = Worship::steps()["freshen_double"];
    const double countNum_ = counts_[static_cast<int>(counts_.size()) - 1].d();  // of a full bar
    Today<WorshipRecord> record_;
    BaseControl server_;
};

const Controller<WorshipControl> worshipControl;
const Registered<Npc_MoBaiChengZhu, MoBaiTiShiView> npc_MoBaiChengZhu("mobaichengzhu");

// For scripts.
const ScriptCommand worshipEvent("S_moBaiChengZhuData", askWorship);
const OfferAs question("MoBaiTiShiView.getMoBaiTiShiView", [] { return &session<MoBaiTiShiView>(); });
const OfferMember questionMembers[] = {
    {"setIndex", [](MoBaiTiShiView& view, int32_t type) { view.type = type; }},
    {"addChildView", [](MoBaiTiShiView& view) { App::addChild(view.self()); }},
    {"removeChildView", [](MoBaiTiShiView& view) { view.removeSelf(); }},
};

}  // namespace
