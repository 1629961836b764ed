#pragma once
#include "velm/List.h"
#include "velm/ScrollBar.h"

#include <set>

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
        query_ = query;
        asked_.clear(), records_.clear();
        list_.array<Cell>(records_);
        list_.scrollTo(0);
        askSeen();
    }
    // The same one, because something has changed.
    void again() { asked_.clear(), askSeen(); }

    // False for what answers an older question.
    bool came(const Query& asked, const std::vector<Record>& page, int total) {
        constexpr int most = 10000;
        auto number = std::ranges::find_if(asked_, [&](int number) { return of(number) == asked; });
        if (number == asked_.end()) return false;
        records_.resize(static_cast<size_t>(std::clamp(total, 0, most)));
        size_t at = static_cast<size_t>((*number - 1) * length());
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
    // Of the next page a part is seen as soon as the list has left its top.
    void askSeen() {
        int page = list_.startIndex() / length() + 1;
        ask(page);
        if (list_.scrollBar() && list_.scrollBar()->value() > 0) ask(page + 1);
    }
    void ask(int page) {
        bool isThere = page == 1 || (page - 1) * length() < std::ssize(records_);
        if (isThere && asked_.insert(page).second) ask_(of(page));
    }

    List& list_;
    Callback ask_;
    Query query_;
    std::vector<Record> records_;
    std::set<int> asked_;
};
