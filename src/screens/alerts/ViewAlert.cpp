#include "screens/Column.h"
#include "velm/DialogManager.h"
#include "zhenying_huodeUI.h"

namespace {

struct WL_Boss : zhenying_huodeUI {
    void leave() { removeSelf(); }
};

// Shows a banner for some time. If the banner is still visible, its time begins again.
template <class View> void showFor(int y, int milliseconds) {
    Box& top = DialogManager::current().getTopBox();
    auto* view = static_cast<View*>(top.getChildByName(className<View>()));
    if (!view) {
        view = &top.add<View>();
        view->name = className<View>();
        view->mouseEnabled = view->mouseChildren = false;
    }
    standInColumn(*view, Rank::News, Anchor::Near, y);
    view->doOnce(milliseconds, &View::leave);
}

}  // namespace

void alertView(Banner kind, int y, int milliseconds) {
    if (kind == Banner::WL_Boss) showFor<WL_Boss>(y, milliseconds);
}
