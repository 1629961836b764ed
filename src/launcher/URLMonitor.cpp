#include "launcher/URLMonitor.h"

#include "platform/Http.h"

void URLMonitor::start() {
    constexpr int patience = 3000;
    request_ = Http::send({.url = url_, .idle = patience}, then(&URLMonitor::came));
}

void URLMonitor::stop() {
    clearTimer(&URLMonitor::start);
    Http::cancel(request_);
}

// Also a page that doesn't exist tells that there is a way.
void URLMonitor::came(const HttpAnswer& answer) {
    if (!answer.status) return doOnce(pollInterval, &URLMonitor::start);
    available = true;
    status_();
}
