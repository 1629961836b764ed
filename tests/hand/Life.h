#pragma once
#include "child/screen.h"
#include "scenes/Meeting.h"

// Plays as a beginner who only follows the game: taps the main task, confirms what comes up, and looks into each window
// when its button appears or has a red dot. Prints what happens, and what a player wouldn't understand.
struct Life : Meeting {
    void live(double minutes);
    double minute() const;  // the minutes of the game since live() was first called

private:
    using Part = std::shared_ptr<UIBase3D>;

    void step();
    void follow();   // goes on with the main task
    void explore();  // visits the windows of the main screen
    void tidy();     // makes room in the bag
    void visit(const std::string& button);
    void useWindow();
    void spend(const Part& part, const Dialog& page);
    void answer();  // reacts to the topmost window
    void leave();
    bool acceptNotice();
    bool obey();  // taps where the arrow for beginners points
    bool tapPart(const Part& part);
    bool reach(const std::string& path);
    bool pressLabel(const std::string& label);

    void say(const std::string& text) const;
    void tell() const;
    void listen();

    double began_ = 0;          // in milliseconds
    double tidied_ = 0;         // the minute in which the bag was tidied last
    int idle_ = 0, still_ = 0;  // half seconds without anything to do, and without progress
    int32_t progress_ = 0;
    int32_t level_ = 0, task_ = 0;
    std::map<std::string, double> visited_;  // the minute of the last visit, by the button
    std::map<std::string, int> answered_;    // how often a window was answered since the last moment without windows
    std::set<std::string> heard_;            // the short messages that are on the screen
    std::set<std::string> told_;             // what was reported already, and isn't reported again
};
