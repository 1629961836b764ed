#pragma once
#include "velm/anew.h"
#include "velm/List.h"
#include "velm/ScrollBar.h"

#include <map>

// A long list whose records are requested from the server page by page, when the player scrolls there. Until a page has
// arrived, its rows are empty. `Query` is the body of the request. Its function turn(page, rows) sets the number of the
// page, which is 1 for the first one, and the number of rows on a page.
template <class Cell, class Record, class Query> class PagedList : public Owner {
public:
    // `ask` is called with a Query and has to send it.
    PagedList(List& list, Callback ask) : list_(list), ask_(std::move(ask)) {
        list_.setScrollHandler(then(&PagedList::askSeen));
    }
    // Shows the list for another query, from its top.
    void begin(const Query& query) {
        if (isShownAnew && query == query_) return again();
        query_ = query;
        pages_.clear();
        records_.clear();
        list_.array<Cell>(records_);
        list_.scrollTo(0);
        askSeen();
    }
    // Requests the visible records again, because something has changed.
    void again() {
        pages_.clear();
        askSeen();
    }

    // Call this with the answer of the server: the query, the records of that page, and the length of the whole list.
    // Returns false, and changes nothing, when the list shows another query by now.
    bool came(const Query& asked, const std::vector<Record>& page, int total) {
        constexpr int most = 10000;
        auto known = std::ranges::find_if(pages_, [&](const auto& entry) { return queryOf(entry.first) == asked; });
        if (known == pages_.end()) return false;
        auto& [number, hasArrived] = *known;
        hasArrived = true;
        records_.resize(static_cast<size_t>(std::clamp(total, 0, most)));
        size_t first = static_cast<size_t>((number - 1) * rowsOnPage());
        for (size_t i = 0; i < page.size() && first + i < records_.size(); ++i) records_[first + i] = page[i];
        list_.array<Cell>(records_);
        return true;
    }

private:
    int rowsOnPage() const { return list_.repeatX() * list_.repeatY(); }
    Query queryOf(int page) const {
        Query query = query_;
        query.turn(page, rowsOnPage());
        return query;
    }
    // Requests the pages that are visible. A page has as many rows as fit into the list, so there are two, except at
    // the top. Pages that were requested but have left the view before they arrived are requested again when they come
    // back.
    void askSeen() {
        bool isAtTop = !list_.scrollBar() || list_.scrollBar()->value() <= 0;
        int first = list_.startIndex() / rowsOnPage() + 1, last = isAtTop ? first : first + 1;
        std::erase_if(pages_, [=](const auto& entry) {
            auto [page, hasArrived] = entry;
            return !hasArrived && (page < first || page > last);
        });
        for (int page = first; page <= last; ++page) ask(page);
    }
    void ask(int page) {
        bool exists = page == 1 || (page - 1) * rowsOnPage() < std::ssize(records_);
        if (exists && pages_.try_emplace(page).second) ask_(queryOf(page));
    }

    List& list_;
    Callback ask_;
    Query query_;
    std::vector<Record> records_;
    std::map<int, bool> pages_;  // the requested pages by their numbers, and whether they have arrived
};
