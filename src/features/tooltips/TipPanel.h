#pragma once
#include "features/tooltips/TipRows.h"
#include "features/tooltips/TipsButView.h"
#include "features/tooltips/TipsTeXiao.h"
#include "screens/hooks.h"
#include "screens/widgets/ShopNumControl.h"
#include "tipsUI.h"

struct EquipVO;
struct PropsVO;

// What tells all about an item: its head, a column that scrolls when there is much to say, and buttons for what can be
// done where it lies. Each kind of item has a panel of its own; TipUIManager picks it.
class TipPanel : public tipsUI {
public:
    TipPanel();
    // `from` is the screen in which the item was tapped; what it is compared with stands beside it.
    void setData(const Hooks::Item& item, bool buttons, const std::string& from,
                 std::shared_ptr<const EquipVO> compared = nullptr);

    // False when what it offers to do can't be done any more: he has used the item up, or another one lies there.
    bool follow();
    const Hooks::Item& item() const { return item_; }
    const std::string& from() const { return from_; }
    const std::shared_ptr<const EquipVO>& compared() const { return compared_; }

    bool isBeside = false;  // it is what another one is compared with
    // The views beside it.
    bool isShowTexiao() const { return !sides_.empty(); }
    void setTexiaoLeft(bool left);

protected:
    virtual void fill() = 0;
    virtual std::vector<TipsButView::Action> actions() const { return {}; }
    virtual bool canInsure() const { return false; }

    void title(const PropsVO& item, const std::string& name);
    void head(const PropsVO& item, const std::string& name);  // with what it takes to use it
    template <class Side = TipsTeXiao> Side& addTexiao() {
        auto side = makeObject<Side>();
        addChild(side);
        sides_.push_back(side.get());
        return *side;
    }
    void showLooks(const PropsVO& item);     // when its row says what it looks like
    void showTimeLeft(const PropsVO& item);  // of what doesn't stay

    TipRows& rows_;
    Hooks::Item item_;
    std::string from_;
    std::shared_ptr<const EquipVO> compared_;

private:
    void showActions();
    void arrange();
    void act(size_t button);

    ShopNumControl count_{but_jia, but_jiang, text_num};
    std::vector<TipsButView::Action> actions_;  // of the buttons
    bool asksCount_ = false;
    std::vector<TipsTeXiao*> sides_;
};
