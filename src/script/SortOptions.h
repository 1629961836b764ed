#pragma once

// The flags that scripts pass to the list functions sort() and sortOn(), as in `Array.NUMERIC | Array.DESCENDING`.
enum SortOptions { CaseInsensitive = 1, Descending = 2, Numeric = 16 };
