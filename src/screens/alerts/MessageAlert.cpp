#include "base/lists.h"
#include "screens/alerts/writeMiddle.h"
#include "screens/panels/room.h"
#include "screens/texts.h"
#include "screens/widgets/Countdown.h"
#include "script/session.h"
#include "velm/Asker.h"
#include "xinxitishiUI.h"

#include <deque>

namespace {

std::vector<int> notAgain;  // questions that the player has ticked; they hold until the program ends

// In which the player has tapped.
std::weak_ptr<Dialog> tappedWindow() {
    auto asker = Asker::current.lock();
    for (Node3D* node = asker.get(); node; node = node->parent())
        if (auto* window = dynamic_cast<Dialog*>(node)) return std::static_pointer_cast<Dialog>(window->self());
    return {};
}

class QuestionWindow : public xinxitishiUI {
public:
    QuestionWindow(const std::string& text, Order ok, Question question)
        : ok_(std::move(ok)), question_(std::move(question)) {
        makeRoom(writeMiddle(zt1, text));
        but_1.label(question_.ok.empty() ? language(Texts::ok) : question_.ok);
        but_2.label(question_.no.empty() ? language(Texts::cancel) : question_.no);
        if (question_.cancel) but_1.x(45);
        showIf(question_.cancel, but_2);
        showIf(question_.closable, guanbi);
        showIf(question_.id, denglu);
        click(but_1, [this] { sayOk(); });
        click(but_2, [this] { close("close"), question_.refused(); });
        left_.overHandler(then(&QuestionWindow::sayOk));
        if (question_.seconds) left_.start(question_.seconds + 1);  // so long that 0 is read
    }
    // It ends with the place, unless it is about a window that he goes on reading.
    void sceneEnds() {
        if (auto window = about_.lock(); !window || !window->isPopup()) close();
    }

private:
    // A long text makes the window higher.
    void makeRoom(double more) {
        if (more <= 0) return;
        zt1.height(zt1.height() + more), ground.height(ground.height() + more), height(height() + more);
        for (UIBase3D* part : std::initializer_list<UIBase3D*>{&but_1, &but_2, &denglu}) part->y(part->y() + more);
    }
    void sayOk() {
        if (question_.id && denglu.selected()) notAgain.push_back(question_.id);
        Asker asker(self());  // also when its time is over
        close("ok");
        ok_();
    }

    Order ok_;
    Question question_;
    const std::weak_ptr<Dialog> about_ = tappedWindow();
    Countdown left_;
};

std::weak_ptr<QuestionWindow> message, choice;

void ask(std::weak_ptr<QuestionWindow>& place, const std::string& text, Order ok, Question question) {
    if (question.id && noTishi(question.id)) return ok();
    if (auto before = place.lock()) before->close();
    auto window = make<QuestionWindow>(text, std::move(ok), question);
    place = window;
    window->closeOther = false;
    // What others ask him holds wherever he is.
    if (&place == &message) sceneLeft().add(window->then(&QuestionWindow::sceneEnds));
    if (question.modal) window->popup();
    else window->show();
}

Dialog* shown(const std::weak_ptr<QuestionWindow>& place) {
    auto window = place.lock();
    return window && window->isPopup() ? window.get() : nullptr;
}

// What others ask the player waits while he answers another question: his finger may be on its way to its OK. Who asks
// the same again before he has answered has asked once.
struct Waiting : Owner {
    struct Asked {
        std::string text;
        Order ok;
        Question question;
    };
    std::deque<Asked> questions;
    std::string last;  // the one that stands there, or did

    void add(Asked asked) {
        bool isThere = shown(choice) && asked.text == last;
        if (isThere || findIn(questions, asked.text, &Asked::text)) return;
        questions.push_back(std::move(asked));
        ask();
    }
    void ask() {
        if (questions.empty() || !isTurn(Turn::Question, then(&Waiting::ask))) return;
        Asked next = std::move(questions.front());
        questions.pop_front();
        last = next.text;
        ::ask(choice, next.text, std::move(next.ok), std::move(next.question));
        ask();
    }
};

}  // namespace

void MessageAlert(const std::string& text, Order ok, Question question) {
    ask(message, text, std::move(ok), std::move(question));
}

void MyAlert(const std::string& text, Order ok, Question question) {
    question.cancel = true;
    if (Asker::current.lock()) return ask(choice, text, std::move(ok), std::move(question));
    session<Waiting>().add({text, std::move(ok), std::move(question)});
}

void alertYuBaoText(int32_t ingots, Order ok) { MessageAlert(language(16009, ingots), std::move(ok)); }

Dialog* shownMessageAlert() { return shown(message); }
Dialog* shownMyAlert() { return shown(choice); }

bool noTishi(int id) { return has(notAgain, id); }
