#pragma once
#include "velm/Box.h"

#include <deque>

// Short messages that appear one after the other, move up and disappear. They take no touches.
class Toasts : public Box {
protected:
    // At most `mostLines` messages are visible at the same time.
    Toasts(double bottomTextY, int mostLines, double wide = 400);

    void tell(const std::string& text);
    void offer(const std::string& text);  // ignores a text that was shown last, or that is waiting already
    void clear();                         // removes all messages, also those that are waiting
    virtual std::shared_ptr<UIBase3D> makeLine(const std::string& text) const;
    // Moves a new line to its place, and the others up.
    virtual void come(UIBase3D& /*line*/) { slideText(); }
    void slideText();

    const double bottomTextY_;  // where a new line appears

private:
    void pushText(const std::string& text);
    void showNext();
    void removeTop();

    const int mostLines_;
    std::deque<std::string> waiting_;
    std::string lastShown_;      // empty again as soon as a line has been removed
    bool isShownAtOnce_ = true;  // the next text needn't wait
};

// Messages to the player about what he does, in the lower middle of the screen, above all windows and questions.
class NewsErrAlert : public Toasts {
public:
    NewsErrAlert();

    static void push(const std::string& text);
};

// Announcements of the game, in larger letters near the upper edge, behind the windows.
class NewErrFangDa : public Toasts {
public:
    NewErrFangDa();

    static void push(const std::string& text);

private:
    void come(UIBase3D& line) override;
};
