#include "gaimingUI.h"
#include "gamedata/FilterText.h"
#include "gamedata/ItemConst.h"
#include "gamedata/ItemDataManager.h"
#include "gamedata/UserData.h"
#include "login/RoleName.h"
#include "net/BaseControl.h"
#include "screens/texts.h"
#include "screens/widgets/nameTip.h"
#include "world/notices/events.h"

namespace {

constexpr int shortest = 2, longest = 5;

struct GaiMingView : gaimingUI {
    GaiMingView() {
        click(but_2, &GaiMingView::confirm);
        server_.reply(Events::s_changname, [this] { close(); });
        listen(juesename, UIEvent::change, [this] {
            std::string cut = nameSub(juesename.text(), longest);
            if (cut != juesename.text()) juesename.text(cut);
        });
    }
    void show() override {
        closeOther = false;
        gaimingUI::show();
        name_.propose(myself().gender);
    }
    void confirm() {
        std::string name = juesename.text();
        std::erase_if(name, [](char c) { return c == '\r' || c == '\n'; });
        if (characters(name).size() < shortest) return alertLanguage(212357);
        if (FilterText::validate(name)) return alertLanguage(13035);
        if (std::string problem = nameTip(name, "角色名", "#ff0000", shortest, longest); !problem.empty())
            return Alert(problem);
        if (!heldOf(ItemConst::Gaiming)) return AlertCode(Texts::itemIsMissing);
        MessageAlert({rename, name});
    }
    // The field comes with a name that he may not have chosen.
    static Asking rename(const std::string& name) {
        return {"改名卡用掉后不能退回，确定改名为" + name + "吗？", {Events::s_changname, name}};
    }
    BaseControl server_;
    NameField name_{juesename};
};

const Registered<GaiMingView> gaiming("gaiming");

}  // namespace
