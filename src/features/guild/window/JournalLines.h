#pragma once
#include "features/guild/messages.h"
#include "velm/VBox.h"

// What has happened, line by line, each with its time.
class JournalLines : public VBox {
public:
    explicit JournalLines(double width) : lineWidth_(width) { space(10); }
    void show(const std::vector<GuildLine>& lines);

private:
    const double lineWidth_;
};
