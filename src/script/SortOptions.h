#pragma once

// What scripts add up behind a list's sort() and sortOn(): Array.NUMERIC | Array.DESCENDING.
enum SortOptions { CaseInsensitive = 1, Descending = 2, Numeric = 16 };
