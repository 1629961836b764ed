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

// Questions that he has ticked, with what he has agreed to; they hold until the program ends. Where there is no sum
// each text is a question of its own.
struct NotAgain {
    int64_t character;
    int id;
    Cost cost;
    std::string text;
};
std::vector<NotAgain> notAgain;
const NotAgain* tickedFor(int id, const Asking& now) {
    if (!now.cost.mayBeTicked()) return nullptr;
    auto ticked = std::ranges::find_if(notAgain, [&](const NotAgain& ticked) {
        bool isSame = now.cost.isFree() ? ticked.text == now.text : now.cost.isWithin(ticked.cost);
        return ticked.character == myself().id && ticked.id == id && isSame;
    });
    return ticked == notAgain.end() ? nullptr : &*ticked;
}

void carryOut(const Asking& agreed, const NotAgain* ticked = nullptr) {
    double ingots = agreed.cost.of(MoneyUtil::Yuanbao);
    if (!agreed.text.empty())
        Agreed::ingots += ticked ? std::min(ingots, 2 * ticked->cost.of(MoneyUtil::Yuanbao)) : ingots;
    Agreed now(ticked ? ticked->text : agreed.text, ticked);
    agreed.yes();
}

// In which the player has tapped.
std::weak_ptr<Dialog> tappedWindow() {
    auto asker = Asker::current.lock();
    for (Node3D* node = asker.get(); node; node = node->parent())
        if (auto* window = dynamic_cast<Dialog*>(node)) return std::static_pointer_cast<Dialog>(window->self());
    return {};
}

// What there is to ask now, if he can pay for it.
Asking askingNow(const Rule& rule) {
    Asking now = rule();
    return now.cost.checkMoney() ? now : Asking();
}

class QuestionWindow;
using Place = std::weak_ptr<QuestionWindow>;
void show(Place& place, const Asking& now, const Rule& rule, const Question& question);
// What he has agreed to has become something else: here a no is as near as a yes, and 不再提示 isn't one.
void putAnew(Place& place, const Asking& now, const Rule& rule, Question question) {
    if (now.text.empty()) return carryOut(now);
    question.cancel = true;
    show(place, now, rule, question);
}

class QuestionWindow : public xinxitishiUI {
public:
    QuestionWindow(Place& place, const Asking& asked, const Rule& rule, const Question& question)
        : text(asked.text), place_(place), rule_(rule), question_(question), isNotice_(!asked.yes) {
        makeRoom(writeMiddle(zt1, text));
        but_1.label(okText());
        but_2.label(noText());
        if (question_.cancel) but_1.x(45);
        showIf(question_.cancel, but_2);
        showIf(question_.closable, guanbi);
        showIf(question_.id && asked.cost.mayBeTicked(), denglu);
        click(but_1, [this] { sayOk(); });
        click(but_2, [this] { sayNo(); });
        left_.overHandler(then([this] {
            SpendsNothing spendsNothing;
            if (ended_) {
                close();
                return (*ended_)();
            }
            question_.cancel ? sayNo() : sayOk();
        }));
        if (question_.seconds) endAfter(question_.seconds);
        if (!isNotice_) follow(*this, [this] { return stateNow(); }).tell([this](State now) { follows(now); });
    }
    void endAfter(int seconds) { left_.start(seconds + 1); }  // so long that 0 is read
    // In place of an answer a script's function is called then.
    void endAfter(int seconds, Callback ended) {
        ended_ = std::move(ended);
        endAfter(seconds);
    }
    // It ends with the place, unless it is about a window that he goes on reading.
    void sceneEnds() {
        if (auto window = about_.lock(); !window || !window->isPopup()) close();
    }
    // Ticking 不再提示 counts only with a yes, which is given at once from then on. The question whether fallen heroes
    // are called isn't put at all then, so there it counts with a no as well.
    void sayNo() {
        if (question_.id == Again::FallenHero) keepTick({});
        close("close");
        question_.refused();
    }

    const std::string text;

private:
    enum State { Same, Another, Gone };
    State stateNow() const {
        Quietly quietly;
        Asking now = rule_();
        bool isSame = now.text == text || now.text.empty();  // what is free by now is done at once
        return !now.yes ? Gone : isSame ? Same : Another;
    }
    // What it asks about goes on behind it.
    void follows(State now) {
        if (now == Another) putAnew(place_, rule_(), rule_, question_);
        else if (now == Gone) {
            close();
            rule_();  // tells the player why
        }
    }
    std::string okText() const { return question_.ok.empty() ? language(Texts::ok) : question_.ok; }
    std::string noText() const { return question_.no.empty() ? language(Texts::cancel) : question_.no; }
    // They stand on the button that silence presses.
    void showLeft(int64_t seconds) {
        std::string left = "(" + std::to_string(std::max<int64_t>(seconds - 1, 0)) + ")";
        question_.cancel ? but_2.label(noText() + left) : but_1.label(okText() + left);
    }
    // A long text makes the window higher.
    void makeRoom(double more) {
        if (more <= 0) return;
        zt1.height(zt1.height() + more);
        ground.height(ground.height() + more);
        height(height() + more);
        for (UIBase3D* part : std::initializer_list<UIBase3D*>{&but_1, &but_2, &denglu}) part->y(part->y() + more);
    }
    // To what he has read, and to nothing else.
    void sayOk() {
        Asker asker(self());  // also when its time is over
        if (isNotice_) return close("ok");
        Asking now = askingNow(rule_);
        if (now.text != text) {
            close();
            return putAnew(place_, now, rule_, question_);
        }
        keepTick(now.cost);
        close("ok");
        carryOut(now);
    }
    void keepTick(const Cost& cost) {
        if (denglu.selected()) notAgain.push_back({myself().id, question_.id, cost, text});
    }

    Place& place_;
    const Rule rule_;
    const Question question_;
    const bool isNotice_;
    const std::weak_ptr<Dialog> about_ = tappedWindow();
    std::optional<Callback> ended_;
    Countdown left_{then(&QuestionWindow::showLeft)};
};

Place message, choice;

void show(Place& place, const Asking& now, const Rule& rule, const Question& question) {
    if (auto before = place.lock()) before->close();
    auto window = make<QuestionWindow>(place, now, rule, question);
    place = window;
    window->closeOther = false;
    // What others ask him holds wherever he is.
    if (&place == &message) sceneLeft().add(window->then(&QuestionWindow::sceneEnds));
    std::optional<Offering> notice;  // which asks him nothing
    if (!now.yes) notice.emplace();
    if (question.modal) window->popup();
    else window->show();
}

void put(Place& place, const Rule& rule, const Question& question) {
    Asking now = askingNow(rule);
    const NotAgain* ticked = now.text.empty() ? nullptr : tickedFor(question.id, now);
    now.text.empty() || ticked ? carryOut(now, ticked) : show(place, now, rule, question);
}

QuestionWindow* shown(const Place& place) {
    auto window = place.lock();
    return window && window->isPopup() ? window.get() : nullptr;
}

// What others ask the player waits while he answers another question: his finger may be on its way to its OK. Who asks
// the same again before he has answered has asked once.
struct Waiting : Owner {
    struct Asked {
        std::string text;
        Rule rule;
        Question question;
    };
    std::deque<Asked> questions;

    void add(const Rule& rule, const Question& question) {
        std::string text = rule().text;
        const QuestionWindow* there = shown(choice);
        if ((there && there->text == text) || findIn(questions, text, &Asked::text)) return;
        questions.push_back({text, rule, question});
        ask();
    }
    // News comes as soon as he has answered: only whoever asks him has to leave him time to play.
    void ask() {
        if (questions.empty()) return;
        bool isNews = !questions.front().question.cancel, isFree = !shown(message) && !shown(choice);
        if (!(isNews && isFree) && !takeTurn(Turn::Question, then(&Waiting::ask))) return;
        Asked next = std::move(questions.front());
        questions.pop_front();
        Offering offering;
        put(choice, next.rule, next.question);
        ask();
    }
};

Rule fixed(FixedText text, const Order& yes) {
    return {[](const FixedText& text, const Order& yes) -> Asking { return {text.read(), yes}; }, text, yes};
}

}  // namespace

void MessageAlert(const Rule& rule, const Question& question) { put(message, rule, question); }
void MessageAlert(FixedText text, const Order& yes, const Question& question) {
    MessageAlert(fixed(text, yes), question);
}

void NoticeAlert(const Rule& rule, const Question& question) {
    if (Asker::current.lock()) put(choice, rule, question);
    else session<Waiting>().add(rule, question);
}
void NoticeAlert(FixedText text) { NoticeAlert(fixed(text, {})); }

void MyAlert(const Rule& rule, Question question) {
    question.cancel = true;
    NoticeAlert(rule, question);
}
void MyAlert(FixedText text, const Order& yes, const Question& question) { MyAlert(fixed(text, yes), question); }

void agree(const std::string& read, const Rule& rule) {
    Asking now = askingNow(rule);
    now.text == read ? carryOut(now) : putAnew(message, now, rule, {});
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
         if (QuestionWindow* asked = shown(message)) type == "ok" ? asked->close(type) : asked->sayNo();
     },
     ""},
    {"TradingTimer.daojishiText",
     [](int seconds) {
         if (QuestionWindow* asked = shown(message)) asked->endAfter(seconds);
     },
     30},
    {"MessageAlert.daojishiText",
     [](int seconds, Callback ended) {
         if (QuestionWindow* asked = shown(message)) asked->endAfter(seconds, ended);
     },
     30, nullptr},
};
