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

struct ChatFaceView : liaotian_biaoqingUI {
    ChatFaceView() {
        for (size_t i = 0; i < bq_.size(); ++i) {
            bq_[i]->uirect = Rectangle{0, 0, bq_[i]->width(), bq_[i]->height()};
            click(*bq_[i], [this, i] {
                char code[] = {'/', static_cast<char>('0' + i / 10), static_cast<char>('0' + i % 10), 0};
                if (input_) input_->text(input_->text() + code);
            });
        }
    }
    void setText(TextInput* input) { input_ = input ? std::static_pointer_cast<TextInput>(input->self()) : nullptr; }

private:
    std::shared_ptr<TextInput> input_;
};

struct ChatItems : Box {
    ChatItems() {
        grid_.showTips = false;
        grid_.setClickhander(then([](ListItem* cell) {
            if (cell->data) SendEvent(Events::flauntpro, cell->data);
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

// The same for what the player wears.
struct ChatBagView : liaotian_beibaoUI {
    TweenItemPanel& grid = add<TweenItemPanel>(
        "chat", 9, 2, 0, SlotLook{.offx = 1, .offy = 1, .skin = "png.comp.gezi_x1", .showsEmpty = true});

    ChatBagView() {
        constexpr double room = 500;  // beside the chat
        scale(room / width());
        grid.setPosition(5, 55);
        grid.isShowTips(false);
        grid.setClickhander(then([](Basebox* slot) {
            if (slot->data()) SendEvent(Events::flauntpro, slot->data());
        }));
    }
    void addedToStage() override {
        std::vector<Hooks::Item> worn;
        for (const auto& piece : myself().eqvoarr)
            if (piece) worn.push_back(piece);
        grid.setData(worn);
    }
};
const Registered<ChatBagView, ChatBiaoQing, ChatFaceView> chatBagView;
const Offer<&ChatBiaoQing::setText, &ChatFaceView::setText> inputs;

}  // namespace

ChatBiaoQing::ChatBiaoQing() : tabs_(addOver<TabPane>(vie_page, Callback(), false)) {
    tabs_.additem<ChatFaceView>(but_shenshang);
    tabs_.additem<ChatItems>(but_beibao);
    tabs_.additem<ChatBagView>(but_zhuangbei);
    click(close, [this] { removeSelf(); });
    showFaces();
}

void ChatBiaoQing::setText(TextInput* input) {
    if (auto* faces = dynamic_cast<ChatFaceView*>(tabs_.getCom(0))) faces->setText(input);
}

void ChatBiaoQing::showFaces() { tabs_.setindex(0, true); }
