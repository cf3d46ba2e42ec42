/*
 * Strips blanks from the ends of a wide text in place.
 */
#pragma once

#include <string>

namespace Kesk {

constexpr auto Blanks = L" \r\n\t";

inline void TrimLeft(std::wstring& text) { text.erase(0, text.find_first_not_of(Blanks)); }
/* Without a non-blank, npos + 1 wraps to 0, so the whole text is erased. */
inline void TrimRight(std::wstring& text) { text.erase(text.find_last_not_of(Blanks) + 1); }
inline void Trim(std::wstring& text) { TrimRight(text), TrimLeft(text); }

}
