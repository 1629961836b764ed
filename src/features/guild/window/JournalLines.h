#pragma once
#include "features/guild/messages.h"
#include "velm/VBox.h"

// Shows a journal of the guild: one line below the other, each with its time.
class JournalLines : public VBox {
public:
    explicit JournalLines(double width) : lineWidth_(width) { space(10); }
    void show(const std::vector<GuildLine>& lines);

private:
    const double lineWidth_;
};
