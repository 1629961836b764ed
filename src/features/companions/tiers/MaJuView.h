#pragma once
#include "features/companions/tiers/Tiers.h"
#include "screens/widgets/Basebox.h"
#include "zuoqixiaoUI.h"

struct UsData;

// Shows the gear of a mount or of wings. There are two sets with four slots each, of which one is shown.
class MaJuView : public zuoqixiaoUI {
public:
    static constexpr int count = 4;  // slots

    MaJuView();
    // Shows the gear of the player. A locked slot says which tier opens it.
    void showOwn(const Tiers& tiers, int set);
    void showOther(const Tiers& tiers, int set, const UsData& player);
    // For scripts: shows the gear of the player's mount, or that of the player whose equipment has been viewed last.
    void sheEqData(bool isOwn);
    void upDateType(int set);

private:
    void show(const Tiers& tiers, int set, bool isOwn);
    void refresh();
    void openWay();  // shows where the player can get gear
    int32_t partOf(size_t slot) const { return tiers_->firstGear + set_ * count + static_cast<int32_t>(slot); }

    std::array<Basebox*, count> slots_{};
    const Tiers* tiers_ = nullptr;  // null until the gear is shown for the first time
    int set_ = 0;
    bool isOwn_ = false;
};
