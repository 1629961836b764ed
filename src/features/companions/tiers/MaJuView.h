#pragma once
#include "features/companions/tiers/Tiers.h"
#include "screens/widgets/Basebox.h"
#include "zuoqixiaoUI.h"

struct UsData;

// Gear of a mount or of wings: one of its two sets of four. A plus leads to where one gets some.
class MaJuView : public zuoqixiaoUI {
public:
    static constexpr int count = 4;

    MaJuView();
    // Of the player himself: what is closed to him says when it opens.
    void showOwn(const Tiers& tiers, int set);
    void showOther(const Tiers& tiers, int set, const UsData& player);
    // For scripts: of his mount, or of the one of whom he looks at.
    void sheEqData(bool isOwn);
    void upDateType(int set);

private:
    void show(const Tiers& tiers, int set, bool isOwn);
    void refresh();
    void openWay();

    std::array<Basebox*, count> slots_{};
    const Tiers* tiers_ = nullptr;
    int set_ = 0;
    bool isOwn_ = false;
};
