#pragma once
#include "net/BaseControl.h"
#include "session/session.h"

#include <map>

struct CampOfRole {
    int64_t role;
    int32_t camp;
};

// Who fights for which camp in the scene; 0 is none.
class WarVar : public BaseControl {
public:
    WarVar();

    int32_t myCamp = 0;
    int32_t getCamp(int64_t role) const;
    bool inMyCamp(int64_t role) const { return getCamp(role) == myCamp; }
    // Takes the place of what was known of the others.
    void setCamps(const std::vector<CampOfRole>& camps);
    void clear() { dicCamps_.clear(), myCamp = 0; }

private:
    std::map<int64_t, int32_t> dicCamps_;
};
