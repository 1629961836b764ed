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

// Asks the player to confirm a worship that costs something. Only scripts open this window.
struct MoBaiTiShiView : mobai_tishiUI {
    int32_t type = 1;

    MoBaiTiShiView() {
        click(okButton, [this] {
            SendEvent(Events::S_moBaiChengZhu, type);
            removeSelf();
        });
        click(cancelButton, [this] { removeSelf(); });
        UILayout::layout(*this, {Anchor::Middle, Anchor::Middle});
    }
};

// Handles the messages about the worship, also while its window is closed.
struct WorshipControl : BaseControl {
    WorshipControl() {
        // Scripts send these two events. The argument of the command tells them apart.
        addEvent(Events::S_moBaiRefreshAward, [this] { con.Send(askStatue, 0); });
        addEvent(Events::S_moBaiShiBei, [this] { con.Send(askStatue, 1); });
        // The player has worshipped the lord, so the number of participants has changed.
        reply(Events::S_moBaiChengZhu, [this] { con.Send(askWorship); });
        // The more players take part, the more experience each one gets. Another panel shows this rate, too.
        reply(askWorship, [](const WorshipRecord& record) {
            int32_t participants = record.biShiRenShu + record.moBaiRenShu;
            session<PaoDianTishiView>().beishu = Worship::rate(participants);
        });
        // The statue of the lord has been raised to a higher level, which brings more experience.
        reply(askStatue, [](int32_t level) {
            constexpr int32_t rewardRaisedText = 18015;
            constexpr const char* rateOfLevel[] = {"", "3", "6", "10"};
            if (level > 0) Alert(language(rewardRaisedText, level < 4 ? rateOfLevel[level] : ""));
        });
    }
};

// The window in which players worship the lord of the castle for experience. The more players take part, the more
// experience each one gets.
class Npc_MoBaiChengZhu : public mobaichengzhuUI {
public:
    Npc_MoBaiChengZhu() {
        labelBar();
        click(worshipButton, &Npc_MoBaiChengZhu::worship);
        addEvent(Events::refreshChengZhuView, &Npc_MoBaiChengZhu::showLord);
        addEvent(Events::s_tequansuccess, &Npc_MoBaiChengZhu::showHours);
        server_.addEvent(Events::updateMoBaiRenShu, [this](int32_t worships) {
            if (worships > 0) ++record_->moBaiRenShu;
            else ++record_->biShiRenShu;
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
    // Writes above the bar the rate of each step, and below it how many participants are needed. The first step needs
    // none.
    void labelBar() {
        int step = 0;
        for (UILabel* rate : rateLabels) rate->fillIn(Worship::steps()["freshen_rate"][step++]);
        step = 1;
        for (UILabel* participants : participantsLabels)
            participants->fillIn(Worship::steps()["freshen_double"][step++]);
        participantsBar.value(0);
    }
    void showLord(const std::shared_ptr<UsData>& lord) {
        constexpr int32_t robeOfMen = 103000001, robeOfWomen = 103000002;
        if (lord->id == record_->chengZhuID) lordFigure.setRobed(*lord, lord->gender == 1 ? robeOfMen : robeOfWomen);
    }
    void showHours() { hoursLabel.text(table("activity")[5].s("show_time")); }
    void worship() {
        constexpr int32_t doneForTodayText = -2048, worships = 1;
        bool isOpen = DateUtil::isOpenActivity(Worship::hours()[0].i(), Worship::hours()[1].i());
        if (!isOpen) return AlertCode(Texts::notBegun);
        if (record_->allNum >= Worship::mostADay) return AlertCode(doneForTodayText);
        SendEvent(Events::S_moBaiChengZhu, worships);
    }

    void recordCame(const WorshipRecord& record) {
        bool isOtherLord = record.chengZhuID != record_->chengZhuID;
        if (isOtherLord) lordFigure.setData(nullptr);
        *record_ = record;
        lordLabel.text(record_->name);
        showIf(!record_->chengZhuID, vacantImage);
        // Asks for the looks of the lord. The event "refreshChengZhuView" brings them.
        if (record_->chengZhuID)
            UserGNControl::clickother(UserGNControl::LOOK, {.id = record_->chengZhuID}, "mobaichengzhu");
        showRecord();
    }
    int32_t participants() const { return record_->biShiRenShu + record_->moBaiRenShu; }

    void showRecord() {
        record_->beishu = Worship::rate(participants());
        int worshipsLeft = std::max(Worship::mostADay - record_->allNum, 0);
        worshipsLeftLabel.text(std::to_string(worshipsLeft) + "/" + std::to_string(Worship::mostADay));
        rateLabel.fillIn(record_->beishu);
        experienceLabel.fillIn(Worship::experience(myself().lvl, record_->beishu));
        participantsLabel.fillIn(participants());
        fillBar(std::min(1., participants() / participantsOfFullBar_));
    }
    void fillBar(double share) {
        constexpr double seconds = .5;
        double fullWidth = participantsBar.width() * participantsBar.scaleX();
        barEndImage.visible(share > 0);
        Tween::to(participantsBar, seconds, {.value = share});
        Tween::to(barEndImage, seconds, {.x = participantsBar.x() + fullWidth * share - barEndImage.width() / 2});
    }

    const Value& counts_ = Worship::steps()["freshen_double"];
    const double participantsOfFullBar_ = counts_[static_cast<int>(counts_.size()) - 1].d();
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
