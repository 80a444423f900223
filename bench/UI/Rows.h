#pragma once

#include <string>

// What the lists show: 100,000 rows with three texts, in no order. The same for every toolkit.
constexpr int ROWS = 100000;
constexpr int COLUMNS = 3;
constexpr int LIST_WIDTH = 600;
constexpr int LIST_HEIGHT = 500;

inline std::string GetRowText(int nRow, int nColumn)
{
    const int n = int(nRow * 7919LL % ROWS);
    static const char* const KINDS[] = {"Piano", "Orchestra", "String quartet"};
    if (nColumn == 0)
        return "Nocturne no. " + std::to_string(n);
    return nColumn == 1 ? std::to_string(n * 37 % 1000) : KINDS[n % 3];
}
