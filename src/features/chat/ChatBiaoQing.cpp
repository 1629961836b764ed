/*
 * Builds a panel with three pages, which add to a chat message in two ways. The page with the
 * faces writes codes straight into the input that setText() has handed on. The pages for the bag
 * and the worn equipment know no input: they send the tapped item with Events::flauntpro, and
 * ChatControl passes it to the chat window. Both load their items again whenever they are added to
 * the stage.
 */
#include "features/chat/ChatBiaoQing.h"

#include "features/chat/events.h"
#include "features/chat/TweenItemPanel.h"
#include "gamedata/ItemDataManager.h"
#include "gamedata/UserData.h"
#include "liaotian_beibaoUI.h"
#include "liaotian_biaoqingUI.h"
#include "screens/widgets/ListItemPanel.h"
#include "screens/widgets/TabPane.h"
#include "script/Offer.h"

namespace {

// The page with the faces. In a message each face is a code such as "/05".
struct ChatFaceView : liaotian_biaoqingUI {
    ChatFaceView() {
        for (size_t i = 0; i < faceImage.size(); ++i) {
            Image& face = *faceImage[i];
            face.uirect = Rectangle{0, 0, face.width(), face.height()};
            click(face, [this, i] { addFace(i); });
        }
    }
    void addFace(size_t number) {
        // Pads to two digits: face 5 gives "/05", face 12 gives "/12".
        std::string code = (number < 10 ? "/0" : "/") + std::to_string(number);
        if (input_) input_->text(input_->text() + code);
    }
    // Shares ownership, so the input can't vanish between taps. Null clears it, and taps then do
    // nothing.
    void setText(TextInput* input) { input_ = input ? std::static_pointer_cast<TextInput>(input->self()) : nullptr; }

private:
    std::shared_ptr<TextInput> input_;
};

// The page with the items in the bag. A tap on one adds it to the message.
struct ChatItems : Box {
    ChatItems() {
        grid_.showTips = false;
        grid_.setClickhander(then([](ListItem* slot) {
            // Empty slots have no data and send nothing.
            if (slot->data) SendEvent(Events::flauntpro, slot->data);
        }));
    }
    void addedToStage() override {
        const auto& bag = session<ItemDataManager>().itemarr();
        grid_.setData(std::vector<Hooks::Item>(bag.begin(), bag.end()));
    }

private:
    ListItemPanel& grid_ =
        add<ListItemPanel>("chat", ListItemPanel::Look{.row = 6, .col = 17, .offx = 10, .offy = 10, .listY = 4.3});
};

// The page with the equipment that the player wears. A tap on a piece adds it to the message.
struct ChatBagView : liaotian_beibaoUI {
    TweenItemPanel& grid = add<TweenItemPanel>(
        "chat", 9, 2, 0, SlotLook{.offx = 1, .offy = 1, .skin = "png.comp.gezi_x1", .showsEmpty = true});

    ChatBagView() {
        constexpr double widthOfPage = 500;
        scale(widthOfPage / width());
        grid.setPosition(5, 55);
        grid.isShowTips(false);
        grid.setClickhander(then([](Basebox* slot) {
            if (slot->data()) SendEvent(Events::flauntpro, slot->data());
        }));
    }
    void addedToStage() override {
        std::vector<Hooks::Item> worn;
        // Skips empty places, so the worn pieces stand in the grid without gaps.
        for (const auto& piece : myself().eqvoarr)
            if (piece) worn.push_back(piece);
        grid.setData(worn);
    }
};
const Registered<ChatBagView, ChatBiaoQing, ChatFaceView> chatBagView;
const Offer<&ChatBiaoQing::setText, &ChatFaceView::setText> inputs;

}  // namespace

ChatBiaoQing::ChatBiaoQing() : tabs_(addOver<TabPane>(pageBox, Callback(), false)) {
    // The faces must stay the first page: setText() and showFaces() reach them by index 0.
    tabs_.additem<ChatFaceView>(facesTab);
    tabs_.additem<ChatItems>(bagTab);
    tabs_.additem<ChatBagView>(wornTab);
    click(closeButton, [this] { removeSelf(); });
    showFaces();
}

void ChatBiaoQing::setText(TextInput* input) {
    // If page 0 isn't a ChatFaceView, the cast gives null and the input is ignored.
    if (auto* faces = dynamic_cast<ChatFaceView*>(tabs_.getCom(0))) faces->setText(input);
}

void ChatBiaoQing::showFaces() { tabs_.setindex(0, true); }
