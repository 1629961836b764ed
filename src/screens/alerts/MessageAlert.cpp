#include "base/lists.h"
#include "gamedata/MoneyUtil.h"
#include "gamedata/UserData.h"
#include "screens/alerts/Agreed.h"
#include "screens/alerts/writeMiddle.h"
#include "screens/panels/room.h"
#include "screens/texts.h"
#include "screens/Watcher.h"
#include "screens/widgets/Countdown.h"
#include "script/Offer.h"
#include "script/session.h"
#include "script/SpendsNothing.h"
#include "velm/Asker.h"
#include "velm/Offering.h"
#include "xinxitishiUI.h"

#include <deque>

namespace {

// A question at which the player has ticked 不再提示, with the cost to which he has agreed. It isn't asked again until
// the program ends.
struct NotAgain {
    int64_t character;
    int id;
    Cost cost;
    std::string text;
};
std::vector<NotAgain> notAgain;

// The earlier tick that answers this question, or null. The tick holds for similar costs. A question without a cost has
// to have the same text.
const NotAgain* tickedFor(int id, const Asking& asking) {
    if (!asking.cost.mayBeTicked()) return nullptr;
    auto ticked = std::ranges::find_if(notAgain, [&](const NotAgain& ticked) {
        bool isSimilar = asking.cost.isFree() ? ticked.text == asking.text : asking.cost.isWithin(ticked.cost);
        return ticked.character == myself().id && ticked.id == id && isSimilar;
    });
    return ticked == notAgain.end() ? nullptr : &*ticked;
}

// Carries out the order of a question. `ticked` is the earlier tick that has answered it, or null when the player has
// answered now. What he has agreed to is recorded for tests.
void carryOut(const Asking& asking, const NotAgain* ticked = nullptr) {
    double ingots = asking.cost.of(MoneyUtil::Yuanbao);
    if (ticked) ingots = std::min(ingots, 2 * ticked->cost.of(MoneyUtil::Yuanbao));
    if (!asking.text.empty()) Agreed::ingots += ingots;
    Agreed agreed(ticked ? ticked->text : asking.text, ticked);
    asking.yes();
}

// The window in which the player has tapped, or null.
std::weak_ptr<Dialog> tappedWindow() {
    auto asker = Asker::current.lock();
    for (Node3D* node = asker.get(); node; node = node->parent())
        if (auto* window = dynamic_cast<Dialog*>(node)) return std::static_pointer_cast<Dialog>(window->self());
    return {};
}

// The present question of the rule. It is empty when the player can't pay the cost, and then he has been told so.
Asking askingNow(const Rule& rule) {
    Asking asking = rule();
    return asking.cost.checkMoney() ? asking : Asking();
}

class QuestionWindow;
using Place = std::weak_ptr<QuestionWindow>;  // holds one window at a time
void show(Place& place, const Asking& asking, const Rule& rule, const Question& question);

// Asks again, because the question has changed since the player read it. The new window always has a button for no. An
// earlier tick at 不再提示 doesn't answer it.
void askAgain(Place& place, const Asking& asking, const Rule& rule, Question question) {
    if (asking.text.empty()) return carryOut(asking);
    question.cancel = true;
    show(place, asking, rule, question);
}

class QuestionWindow : public xinxitishiUI {
public:
    QuestionWindow(Place& place, const Asking& asked, const Rule& rule, const Question& question)
        : text(asked.text), place_(place), rule_(rule), question_(question), isNotice_(!asked.yes) {
        makeRoom(writeMiddle(textLabel, text));
        okButton.label(okText());
        noButton.label(noText());
        if (question_.cancel) okButton.x(45);
        showIf(question_.cancel, noButton);
        showIf(question_.closable, crossButton);
        showIf(question_.id && asked.cost.mayBeTicked(), dontAskBox);
        click(okButton, [this] { sayOk(); });
        click(noButton, [this] { sayNo(); });
        countdown_.overHandler(then(&QuestionWindow::timeIsOver));
        if (question_.seconds) endAfter(question_.seconds);
        if (!isNotice_) follow(*this, [this] { return change(); }).tell([this](Change change) { update(change); });
    }
    void endAfter(int seconds) { countdown_.start(seconds + 1); }  // the last second shows a 0
    // For scripts: when the time is over the window closes without an answer, and `ended` is called.
    void endAfter(int seconds, Callback ended) {
        ended_ = std::move(ended);
        endAfter(seconds);
    }
    // Closes the question when the player leaves the scene, unless the window in which he has tapped for it is still
    // open.
    void sceneEnds() {
        auto window = askedIn_.lock();
        if (!window || !window->isPopup()) close();
    }
    // The tick at 不再提示 usually counts only with a yes. It also counts with a no at the question whether to revive
    // fallen heroes, because that question isn't shown at all after a tick.
    void sayNo() {
        if (question_.id == Again::FallenHero) keepTick({});
        close("close");
        question_.refused();
    }

    const std::string text;

private:
    // How the question has changed since it was shown.
    enum Change { Unchanged, Another, Gone };
    Change change() const {
        Quietly quietly;
        Asking asking = rule_();
        if (!asking.yes) return Gone;
        bool needsNoQuestion = asking.text.empty();  // then a yes carries out the order, so the window can stay
        return needsNoQuestion || asking.text == text ? Unchanged : Another;
    }
    // Replaces or closes the question when something has changed in the game while it is shown.
    void update(Change change) {
        if (change == Another) askAgain(place_, rule_(), rule_, question_);
        if (change != Gone) return;
        close();
        rule_();  // tells the player why there is nothing to ask any more
    }
    std::string okText() const { return question_.ok.empty() ? language(Texts::ok) : question_.ok; }
    std::string noText() const { return question_.no.empty() ? language(Texts::cancel) : question_.no; }
    // Writes the seconds that are left on the button that is pressed automatically when the time is over.
    void showTimeLeft(int64_t seconds) {
        std::string left = "(" + std::to_string(std::max<int64_t>(seconds - 1, 0)) + ")";
        if (question_.cancel) noButton.label(noText() + left);
        else okButton.label(okText() + left);
    }
    void timeIsOver() {
        SpendsNothing spendsNothing;
        if (ended_) {
            close();
            (*ended_)();
        } else if (question_.cancel) {
            sayNo();
        } else {
            sayOk();
        }
    }
    // Makes the window higher for a long text.
    void makeRoom(double excess) {
        if (excess <= 0) return;
        textLabel.height(textLabel.height() + excess);
        groundImage.height(groundImage.height() + excess);
        height(height() + excess);
        for (UIBase3D* part : std::initializer_list<UIBase3D*>{&okButton, &noButton, &dontAskBox})
            part->y(part->y() + excess);
    }
    // Carries out the order only if the question hasn't changed since the player read it. Otherwise he is asked again.
    void sayOk() {
        Asker asker(self());  // needed when the countdown has pressed the button
        if (isNotice_) return close("ok");
        Asking asking = askingNow(rule_);
        if (asking.text != text) {
            close();
            return askAgain(place_, asking, rule_, question_);
        }
        keepTick(asking.cost);
        close("ok");
        carryOut(asking);
    }
    void keepTick(const Cost& cost) {
        if (dontAskBox.selected()) notAgain.push_back({myself().id, question_.id, cost, text});
    }

    Place& place_;
    const Rule rule_;
    const Question question_;
    const bool isNotice_;
    const std::weak_ptr<Dialog> askedIn_ = tappedWindow();
    std::optional<Callback> ended_;
    Countdown countdown_{then(&QuestionWindow::showTimeLeft)};
};

Place message, choice;  // the windows of MessageAlert and of MyAlert

// Shows a question in a new window. `place` is where MessageAlert or MyAlert keeps its window: an earlier question
// there is closed.
void show(Place& place, const Asking& asking, const Rule& rule, const Question& question) {
    if (auto previous = place.lock()) previous->close();
    auto window = make<QuestionWindow>(place, asking, rule, question);
    place = window;
    window->closeOther = false;
    // Questions of MyAlert stay open in the next scene: most of them come from other players.
    if (&place == &message) sceneLeft().add(window->then(&QuestionWindow::sceneEnds));
    bool isNotice = !asking.yes;  // a text with an OK button
    std::optional<Offering> offering;
    if (isNotice) offering.emplace();  // marks the window, so that it closes if the player doesn't look at it
    if (question.modal) window->popup();
    else window->show();
}

// Asks the question of a rule, or carries out its order at once when no question is needed.
void ask(Place& place, const Rule& rule, const Question& question) {
    Asking asking = askingNow(rule);
    if (asking.text.empty()) return carryOut(asking);
    if (const NotAgain* ticked = tickedFor(question.id, asking)) return carryOut(asking, ticked);
    show(place, asking, rule, question);
}

// Null when the window is closed.
QuestionWindow* shown(const Place& place) {
    auto window = place.lock();
    return window && window->isPopup() ? window.get() : nullptr;
}

// Questions that the player hasn't caused by a tap. They wait while he answers another question, because he might be
// about to tap its OK button. A question that is shown or waiting already isn't added again.
struct Waiting : Owner {
    struct Asked {
        std::string text;
        Rule rule;
        Question question;
    };
    std::deque<Asked> questions;

    void add(const Rule& rule, const Question& question) {
        std::string text = rule().text;
        const QuestionWindow* current = shown(choice);
        bool isShown = current && current->text == text, isWaiting = findIn(questions, text, &Asked::text);
        if (isShown || isWaiting) return;
        questions.push_back({text, rule, question});
        askNext();
    }
    // News, which has only an OK button, is shown as soon as no question is open. Real questions also have to wait
    // until `takeTurn` allows them: it leaves the player some time between two questions.
    void askNext() {
        if (questions.empty()) return;
        bool isNews = !questions.front().question.cancel, isFree = !shown(message) && !shown(choice);
        bool isAllowed = (isNews && isFree) || takeTurn(Turn::Question, then(&Waiting::askNext));
        if (!isAllowed) return;
        Asked next = std::move(questions.front());
        questions.pop_front();
        Offering offering;
        ask(choice, next.rule, next.question);
        askNext();
    }
};

// A rule whose question never changes.
Rule fixed(FixedText text, const Order& yes) {
    return {[](const FixedText& text, const Order& yes) -> Asking { return {text.read(), yes}; }, text, yes};
}

}  // namespace

void MessageAlert(const Rule& rule, const Question& question) { ask(message, rule, question); }
void MessageAlert(FixedText text, const Order& yes, const Question& question) {
    MessageAlert(fixed(text, yes), question);
}

void NoticeAlert(const Rule& rule, const Question& question) {
    bool hasTapped = Asker::current.lock() != nullptr;
    if (hasTapped) ask(choice, rule, question);
    else session<Waiting>().add(rule, question);
}
void NoticeAlert(FixedText text) { NoticeAlert(fixed(text, {})); }

void MyAlert(const Rule& rule, Question question) {
    question.cancel = true;
    NoticeAlert(rule, question);
}
void MyAlert(FixedText text, const Order& yes, const Question& question) { MyAlert(fixed(text, yes), question); }

void agree(const std::string& read, const Rule& rule) {
    Asking asking = askingNow(rule);
    if (asking.text == read) carryOut(asking);
    else askAgain(message, asking, rule, {});
}

void MoneyTishi(const Rule& rule) { MessageAlert(rule, {.id = Again::Draw}); }

std::string FixedText::read() const { return text ? text : language(number); }

Dialog* shownMessageAlert() { return shown(message); }
Dialog* shownMyAlert() { return shown(choice); }

bool noTishi(int id, int32_t currency) {
    return any(notAgain, [&](const NotAgain& ticked) {
        bool isSame = currency ? ticked.cost.of(currency) > 0 : !ticked.cost.of(MoneyUtil::Yuanbao);
        return ticked.character == myself().id && ticked.id == id && isSame;
    });
}

static const OfferAs endings[] = {
    {"TradingTimer.close",
     [](std::string type) {
         QuestionWindow* window = shown(message);
         if (!window) return;
         if (type == "ok") window->close(type);
         else window->sayNo();
     },
     ""},
    {"TradingTimer.daojishiText",
     [](int seconds) {
         if (QuestionWindow* window = shown(message)) window->endAfter(seconds);
     },
     30},
    {"MessageAlert.daojishiText",
     [](int seconds, Callback ended) {
         if (QuestionWindow* window = shown(message)) window->endAfter(seconds, ended);
     },
     30, nullptr},
};
