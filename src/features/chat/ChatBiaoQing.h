#pragma once
#include "liaotian_jiaUI.h"
#include "velm/TextInput.h"

class TabPane;

// What can be put into a message besides its letters: faces, and what he has in his bag or wears.
class ChatBiaoQing : public liaotian_jiaUI {
public:
    ChatBiaoQing();
    void setText(TextInput* input);  // faces are written there
    void showFaces();

private:
    TabPane& tabs_;
};
