/*
 * Shows log lines on the screen by hooking append() into the log while a field is on the stage.
 */
#include "app/LogField.h"

#include "base/Log.h"

namespace {

constexpr size_t longest = 4000;  // older lines make room

}  // namespace

LogField::LogField() {
    size(20), color(0xFF0000), wordWrap(true);
    mouseEnabled = false;
}

LogField::~LogField() { removedFromStage(); }

void LogField::addedToStage() {
    shown_ = this;
    Log::textField = &LogField::append;
}

void LogField::removedFromStage() {
    // A field that was added later has taken over the hook, and must keep it when an older one
    // goes.
    if (shown_ == this) shown_ = nullptr, Log::textField = nullptr;
}

void LogField::append(const std::string& line) {
    std::string all = shown_->text() + "\n" + line;
    if (all.size() > longest) all = all.substr(all.find('\n', all.size() - longest));
    shown_->show(all);
    shown_->scrollV(1);
}
