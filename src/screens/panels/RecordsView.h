#pragma once
#include "jiluUI.h"
#include "screens/widgets/TapAway.h"

#include <string>
#include <vector>

// Who got what, line by line, in a small window over the others: session<RecordsView>().setData(lines).
class RecordsView : public TapAway<jiluUI> {
public:
    void setData(const std::vector<std::string>& lines);
};
