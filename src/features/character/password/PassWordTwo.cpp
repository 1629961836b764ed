#include "features/character/password/SecondPassword.h"
#include "mima_erjiUI.h"

namespace {

// Six digits on keys of its own, so that no keyboard learns them.
struct PassWordTwo : mima_erjiUI {
    static constexpr size_t length = 6;
    std::string typed, first;  // a new one is typed twice

    PassWordTwo() {
        for (int64_t digit = 1; digit <= 10; ++digit) click(*jian_[digit - 1], [this, digit] { type(digit % 10); });
        click(btn_shanchu, [this] {
            if (!typed.empty()) typed.pop_back();
            showTyped();
        });
        click(btn_wangji,
              [this] { MyAlert("清除二级密码需要三天，确定吗？", [] { session<SecondPassword>().clear(); }); });
    }
    void opened() override { begin(index ? "请输入二级密码" : "请设置六位数字密码"); }
    void close(const std::string& type = {}) override {
        typed.clear(), first.clear();
        mima_erjiUI::close(type);
    }
    void begin(const char* hint) {
        typed.clear();
        lab_tishi.text(hint);
        btn_wangji.visible(index != 0);
        showTyped();
    }
    void showTyped() {
        for (size_t i = 0; i < length; ++i)
            dian_[i]->skin(i < typed.size() ? "png.comp.tipsxing" : "png.comp.tipsxinghui");
    }
    void type(int64_t digit) {
        if (typed.size() == length) return;
        typed += std::to_string(digit);
        showTyped();
        if (typed.size() == length) doOnce(150, &PassWordTwo::finish);
    }
    void finish() {
        if (typed.size() < length) return;  // he has thought better of it
        std::string password = std::exchange(typed, {});
        if (index) {
            session<SecondPassword>().enter(password);
            return begin("请输入二级密码");
        }
        if (first.empty()) {
            first = password;
            return begin("请再输入一次");
        }
        if (std::exchange(first, {}) == password) session<SecondPassword>().set(password);
        else Alert("两次输入不一致");
        begin("请设置六位数字密码");
    }
};

const Registered<PassWordTwo> passWordTwo("PassWordTwo");

}  // namespace
