#pragma once
#include "child/screen.h"
#include "scenes/Meeting.h"

// Plays on as somebody does who only follows: he taps the task, says yes to what comes up, and looks at each window
// whose button the game opens to him, and again when it has a red dot. It tells where he is, and what he doesn't
// understand.
struct Life : Meeting {
    void live(double minutes);
    double minute() const;  // since he has begun

private:
    using Part = std::shared_ptr<UIBase3D>;

    void step();
    void follow();   // the main task
    void explore();  // all buttons of the main screen
    void tidy();     // the bag
    void visit(const std::string& button);
    void useWindow();
    void spend(const Part& part, const Dialog& page);
    void answer();  // the topmost window, with as few taps as possible
    void leave();
    bool acceptNotice();
    bool obey();  // the arrow
    bool tapPart(const Part& part);
    bool reach(const std::string& path);
    bool pressLabel(const std::string& label);

    void say(const std::string& text) const;
    void tell() const;
    void listen();

    double began_ = 0, tidied_ = 0;
    int idle_ = 0, still_ = 0;  // half seconds without anything to do, and without progress
    int32_t progress_ = 0;
    int32_t level_ = 0, task_ = 0;
    std::map<std::string, double> visited_;  // buttons, and when
    std::map<std::string, int> answered_;    // since there was no window
    std::set<std::string> heard_, told_;
};
