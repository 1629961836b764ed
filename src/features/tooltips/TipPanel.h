#pragma once
#include "features/tooltips/TipRows.h"
#include "features/tooltips/TipsButView.h"
#include "features/tooltips/TipsTeXiao.h"
#include "screens/hooks.h"
#include "screens/widgets/ShopNumControl.h"
#include "tipsUI.h"

struct EquipVO;
struct PropsVO;

// The tip of an item: its name and picture, a text that can be scrolled, and buttons for what the player can do with
// the item. Each kind of item has its own class, and TipUIManager chooses the right one.
class TipPanel : public tipsUI {
public:
    TipPanel();
    // `from` is the place where the item was tapped, such as "beibao". `compared` is the equipment that the player
    // wears in its place; its tip stands beside this one.
    void setData(const Hooks::Item& item, bool buttons, const std::string& from,
                 std::shared_ptr<const EquipVO> compared = nullptr);

    // Updates the tip after a change of the bag. Returns false if the item isn't in its slot any more, so that the
    // buttons of the tip would do nothing.
    bool follow();
    const Hooks::Item& item() const { return item_; }
    const std::string& from() const { return from_; }
    const std::shared_ptr<const EquipVO>& compared() const { return compared_; }

    bool isBeside = false;  // this is the tip of the worn equipment, beside that of the tapped one
    // hasSides() returns whether there are pictures beside the tip. putSides() puts them on its left or on its
    // right side.
    bool hasSides() const { return !sides_.empty(); }
    void putSides(bool isLeft);

protected:
    virtual void fill() = 0;  // adds the texts for the kind of item
    virtual std::vector<TipsButView::Action> actions() const { return {}; }
    virtual bool canInsure() const { return false; }

    void title(const PropsVO& item, const std::string& name);
    void head(const PropsVO& item, const std::string& name);  // also with the class, sex and level that it needs
    // Adds a picture beside the tip.
    template <class Side = TipsTeXiao> Side& addSide() {
        auto side = makeObject<Side>();
        addChild(side);
        sides_.push_back(side.get());
        return *side;
    }
    void showLooks(const PropsVO& item);     // adds a picture of the item's look, if the table has one
    void showTimeLeft(const PropsVO& item);  // adds the time until the item disappears, if it does

    TipRows& rows_;
    Hooks::Item item_;
    std::string from_;
    std::shared_ptr<const EquipVO> compared_;

private:
    void showActions();
    void guide();
    void arrange();
    void act(size_t button);

    ShopNumControl count_{moreButton, lessButton, countInput};
    std::vector<TipsButView::Action> actions_;  // what the buttons do, by their index
    bool asksCount_ = false;                    // the player chooses how many items of the stack he uses or moves
    std::vector<TipsTeXiao*> sides_;            // the pictures beside the tip
};
