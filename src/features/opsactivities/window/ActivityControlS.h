#pragma once
#include "features/opsactivities/window/messages.h"
#include "net/BaseControl.h"
#include "script/session.h"
#include "world/replication/events.h"

#include <set>

// The rules for the rewards of the operator's activities: which of them the player can claim now.
struct ActivityUtil {
    // `Reached` is a place in a ranking that is still running: the player gets the reward when it ends.
    enum State { Unreached, Claimable, Done, Reached };
    static State getState(const ActivityVO& activity, const ActivityItemOV& row);
    // Sorts rewards by their state: claimable ones first, claimed ones last.
    static int placeOf(State state) { return state == Claimable ? 0 : state == Done ? 2 : 1; }
    // Whether the player has all items that an exchange takes, and may still make the exchange.
    static bool canExchange(const ActivityItemOV& row);
    // Whether the activity has a red dot.
    static bool isClaimable(const ActivityVO& activity);
    // The types of activities whose red dot disappears when the player has looked at their page.
    static constexpr int32_t typesToSee[] = {ActivityVO::Hints,  702, ActivityVO::FinalBoss, 704, 705,
                                             ActivityVO::Goddess};
    // Whether the activity is of such a type and the player hasn't looked at it yet.
    static bool isNew(const ActivityVO& activity);
    // The begin and the end of an activity as a text.
    static std::string period(const ActivityVO& activity, bool showSeconds = true);
};

// Keeps the list of the activities that the operator runs, and claims their rewards from the server.
class ActivityControlS : public BaseControl {
public:
    ActivityControlS();
    void start() override { askForList(); }
    // Asks the server for the list. It isn't sent without a question.
    void askForList() { SendEvent(Events::houtaihuodong_duanxian); }

    std::vector<ActivityVO> activities;           // those in the two ordinary windows, in the server's order
    std::vector<ActivityVO> bossActivities;       // those in the window for bosses
    std::vector<ActivityVO> ownWindowActivities;  // those that have a window and a button of their own
    // The pictures of the window's button and of its title. Empty when the operator has sent none.
    std::string buttonSkin, titleSkin;
    // The activity of this type, except those for bosses. Null when none is running.
    const ActivityVO* find(int32_t type) const;
    // An activity of the ordinary windows by its id, or null.
    ActivityVO* withId(int32_t id);
    // The activities of the window for festivals, or those of the other ordinary window.
    std::vector<ActivityVO> shown(bool isFestive) const;
    bool hasDot(bool isFestive = false) const;  // whether any activity of the window has a red dot
    bool isClaimable(int32_t id);
    // Whether the player has looked at the page of an activity of this type since he logged in.
    bool isSeen(int32_t type) const { return seen_.contains(type); }
    void see(int32_t type);
    // Tells windows and buttons that rewards, prices or red dots may have changed.
    void reportChange();

private:
    void addAnswers();
    void keepList(const ActivityVOList& list);
    void keepSkins(const std::string& skins);
    void finishClaim(const std::vector<ItemCount>& items, const Asked<ActivityAward>& claim);
    void reportDraw(const ActivityAward& claim, const std::vector<ItemCount>& items);
    void markAllSold(int32_t id);
    void keepProgress(const ActivityProgress& progress);
    void keepStock(const ActivityStock& stock);

    std::set<int32_t> seen_;  // types of activities
};
