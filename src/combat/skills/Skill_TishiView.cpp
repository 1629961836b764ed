#include "base/text.h"
#include "screens/panels/UIopenManager.h"
#include "shourengumuUI.h"

namespace {

// The window that explains how skills get better. The names of its buttons say which panel they open, and which of its
// tabs: "jineng,1".
struct Skill_TishiView : shourengumuUI {
    Skill_TishiView() {
        for (Button* button : {&booksButton, &treasureButton})
            click(*button, [button] {
                std::vector<std::string_view> words = split(button->name, ',');
                int32_t tab = words.size() > 1 ? Value(words[1]).i() : 0;
                UIopenManager::Open({std::string(words[0]), tab});
            });
    }
};

const Registered<Skill_TishiView> skill_TishiView;

}  // namespace
