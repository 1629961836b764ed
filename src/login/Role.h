#pragma once
#include "chuangjueUI.h"
#include "login/messages.h"
#include "login/RoleName.h"
#include "screens/widgets/WaitingCircle.h"

// The screen with the characters of the account. The player enters the game with one of them, or creates a new one.
class Role : public chuangjueUI {
public:
    explicit Role(IConnectionManager& manager);
    void updateLayout() override;

private:
    enum Type { Creation, Selection };
    // The parts of the screen that show one character. There is room for two.
    struct Slot {
        Label &name, &level, &job;
        Image& plate;
        GameClip2D& clip;
    };

    void handleTaps();
    void enteringFailed(int32_t code);
    void rolesCame();
    void setType(Type type);
    void beginCreation();
    int indexToSelect() const;
    void fill(const Slot& slot, const RoleVO* role);
    void setIndex(int index);
    void play(GameClip2D& clip);

    void setSex(int32_t sex);
    void setFaction(int32_t faction);
    void showPreview();

    void enter();
    void create();
    void proposeAnother();
    std::string wrongName(const std::string& name) const;
    void openCreation();
    void goBack();
    void wait(bool isWaiting);
    void showCircle() { circle_.visible(true); }
    void refused(int32_t code);
    void showerr(const std::string& text);

    IConnectionManager& manager_;
    const std::array<Slot, 2> slots_;
    Type type_ = Creation;
    int selectIndex_ = -1;                // index of the selected character; -1 if none is selected
    static constexpr int64_t newId = -1;  // stands for a new character whose id isn't known yet
    int64_t selectedId_ = 0;              // id of the selected character, or `newId`
    size_t shownCount_ = 0;               // number of characters when the screen was last filled
    int32_t sex_ = 1, faction_ = 1;       // of the new character, see RoleVO
    NameField name_{nameInput};
    WaitingCircle& circle_ = add<WaitingCircle>();
};
