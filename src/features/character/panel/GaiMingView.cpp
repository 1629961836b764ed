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

constexpr int minLength = 2, maxLength = 5;  // of a name, in characters

// The window in which the player renames his character. It uses up an item.
struct GaiMingView : gaimingUI {
    GaiMingView() {
        click(confirmButton, &GaiMingView::confirm);
        server_.reply(Events::s_changname, [this] { close(); });
        listen(nameInput, UIEvent::change, [this] {
            std::string shortened = nameSub(nameInput.text(), maxLength);
            if (shortened != nameInput.text()) nameInput.text(shortened);
        });
    }
    void show() override {
        closeOther = false;
        gaimingUI::show();
        name_.propose(myself().gender);
    }
    void confirm() {
        constexpr int32_t tooShort = 212357, specialCharacters = 13035;
        std::string name = nameInput.text();
        std::erase_if(name, [](char c) { return c == '\r' || c == '\n'; });
        if (characters(name).size() < minLength) return alertLanguage(tooShort);
        if (FilterText::validate(name)) return alertLanguage(specialCharacters);
        std::string problem = nameTip(name, "角色名", "#ff0000", minLength, maxLength);
        if (!problem.empty()) return Alert(problem);
        if (!heldOf(ItemConst::Gaiming)) return AlertCode(Texts::itemIsMissing);
        MessageAlert({askToRename, name});
    }
    // The player is always asked, because the text field already has a random name when the window opens.
    static Asking askToRename(const std::string& name) {
        return {"改名卡用掉后不能退回，确定改名为" + name + "吗？", {Events::s_changname, name}};
    }
    BaseControl server_;
    NameField name_{nameInput};
};

const Registered<GaiMingView> gaiming("gaiming");

}  // namespace
