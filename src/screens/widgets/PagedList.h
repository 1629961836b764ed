#pragma once
#include "velm/anew.h"
#include "velm/List.h"
#include "velm/ScrollBar.h"

#include <map>

// A long list that the server tells page by page: what comes into view is asked for, and its rows are empty until it
// has come. The query is the command's body; its turn(page, rows) sets which page of how many rows is asked for,
// from 1.
template <class Cell, class Record, class Query> class PagedList : public Owner {
public:
    // `ask` sends a query.
    PagedList(List& list, Callback ask) : list_(list), ask_(std::move(ask)) {
        list_.setScrollHandler(then(&PagedList::askSeen));
    }
    // Another question: the list begins anew, at its top.
    void begin(const Query& query) {
        if (isShownAnew && query == query_) return again();
        query_ = query;
        pages_.clear();
        records_.clear();
        list_.array<Cell>(records_);
        list_.scrollTo(0);
        askSeen();
    }
    // The same one, because something has changed.
    void again() {
        pages_.clear();
        askSeen();
    }

    // False for what answers an older question.
    bool came(const Query& asked, const std::vector<Record>& page, int total) {
        constexpr int most = 10000;
        auto known = std::ranges::find_if(pages_, [&](const auto& one) { return of(one.first) == asked; });
        if (known == pages_.end()) return false;
        known->second = true;
        records_.resize(static_cast<size_t>(std::clamp(total, 0, most)));
        size_t at = static_cast<size_t>((known->first - 1) * length());
        for (size_t i = 0; i < page.size() && at + i < records_.size(); ++i) records_[at + i] = page[i];
        list_.array<Cell>(records_);
        return true;
    }

private:
    int length() const { return list_.repeatX() * list_.repeatY(); }
    Query of(int page) const {
        Query query = query_;
        query.turn(page, length());
        return query;
    }
    // Of the next page a part is seen as soon as the list has left its top. Who comes back to one that hasn't come asks
    // again.
    void askSeen() {
        int first = list_.startIndex() / length() + 1;
        int last = first + (list_.scrollBar() && list_.scrollBar()->value() > 0);
        std::erase_if(pages_, [=](const auto& one) { return !one.second && (one.first < first || one.first > last); });
        for (int page = first; page <= last; ++page) ask(page);
    }
    void ask(int page) {
        bool isThere = page == 1 || (page - 1) * length() < std::ssize(records_);
        if (isThere && pages_.try_emplace(page).second) ask_(of(page));
    }

    List& list_;
    Callback ask_;
    Query query_;
    std::vector<Record> records_;
    std::map<int, bool> pages_;  // that were asked for, and whether they have come
};
