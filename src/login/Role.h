#pragma once
#include "chuangjueUI.h"
#include "login/messages.h"
#include "login/RoleName.h"
#include "screens/widgets/WaitingCircle.h"

// The account's characters: the player enters the game with one of them, or makes a new one.
class Role : public chuangjueUI {
public:
    explicit Role(IConnectionManager& manager);
    void updateLayout() override;

private:
    enum Type { Creation, Selection };
    struct Slot {
        Label &name, &level, &job;
        Image& plate;
        GameClip2D& clip;
    };

    void rolesCame();
    void setType(Type type);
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
    void wait(bool on);
    void showCircle() { circle_.visible(true); }
    void refused(int32_t code);
    void showerr(const std::string& text);

    IConnectionManager& manager_;
    const std::array<Slot, 2> slots_;
    Type type_ = Creation;
    int selectIndex_ = -1;
    static constexpr int64_t newOne = -1;
    int64_t chosen_ = 0;  // whose place that is
    size_t shown_ = 0;    // characters that were there when it was filled
    int32_t sex_ = 1, faction_ = 1;
    NameField name_{lab_mingzi};
    WaitingCircle& circle_ = add<WaitingCircle>();
};
