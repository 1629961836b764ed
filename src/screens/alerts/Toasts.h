#pragma once
#include "velm/Box.h"

#include <deque>

// Short texts that pass by, out of reach of every finger. They come one after the other.
class Toasts : public Box {
protected:
    Toasts(double bottomTextY, int longest, double wide = 400);

    void tell(const std::string& text);
    void offer(const std::string& text);  // unless it waits already, or came last
    void clear();                         // also of those that wait
    virtual std::shared_ptr<UIBase3D> makeLine(const std::string& text) const;
    // Places a line that has come, and moves the others up.
    virtual void come(UIBase3D& /*line*/) { slideText(); }
    void slideText();

    const double bottomTextY_;  // where a new line stands

private:
    void pushText(const std::string& text);
    void oncomplete();
    void removeTop();

    const int longest_;
    std::deque<std::string> strArr_;  // they wait
    std::string flystr_;              // the last one, until the first line has gone
    bool ispush_ = true;              // the next text is shown at once
};

// What happened, in the lower middle of the screen, above all windows and questions.
class NewsErrAlert : public Toasts {
public:
    NewsErrAlert();

    static void push(const std::string& text);
};

// What the game announces, larger and near the top, behind the windows.
class NewErrFangDa : public Toasts {
public:
    NewErrFangDa();

    static void push(const std::string& text);

private:
    void come(UIBase3D& line) override;
};
