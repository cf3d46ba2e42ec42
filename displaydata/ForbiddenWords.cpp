/*
 * Checks and masks texts against comma-separated word lists that come from the locale. The lists
 * are split once, on first use, and shared from then on, so the locale must be ready before the
 * first check. Texts and names go through one search for forbidden words, and each adds a rule of
 * its own. Character classes and length are separate tests that do not use the lists.
 */
#include "displaydata/ForbiddenWords.h"

#include "base/StringUtil.h"
#include "runtime/locale/Locale.h"

#include <algorithm>

namespace Kesk::Vorxen::MirvoBase {

namespace {

struct WordLists {
    std::vector<std::wstring> ForbiddenStrings = Load(L"$InvalidStrings.FobbidenStrings$");
    std::vector<std::wstring> ForbiddenNames = Load(L"$InvalidStrings.FobbidenNames$");
    std::vector<std::wstring> InvalidNames = Load(L"$InvalidStrings.InvalidNames$");

    static std::vector<std::wstring> Load(const wchar_t* key) {
        return StringUtil::Split(Locale::LocaleInstance().Translate(key), L',');
    }
};

const WordLists& Words() {
    static const WordLists lists;
    return lists;
}

bool HasForbiddenWord(const std::wstring& text) {
    return FindForbiddenWord(text, Words().ForbiddenStrings).second ||
           FindForbiddenWord(text, Words().ForbiddenNames).second;
}

}

std::pair<int, int> FindForbiddenWord(const std::wstring& text, const std::vector<std::wstring>& words) {
    for (const std::wstring& word : words)
        if (const wchar_t* found = StringUtil::FindNoCase(text.c_str(), word.c_str()))
            return {int(found - text.c_str()), int(word.size())};
    return {-1, 0};
}

std::wstring ReplaceForbiddenWords(std::wstring text, wchar_t mask) {
    for (const std::wstring& word : Words().ForbiddenStrings) {
        const wchar_t* from = text.c_str();
        while ((from = StringUtil::FindNoCase(from, word.c_str()))) {
            // The mask is as long as the word, so the text is not resized and the pointer into it
            // stays valid. A four-letter word found at index 2 overwrites 2 to 5, and the search
            // goes on at 6.
            std::fill_n(text.begin() + (from - text.c_str()), word.size(), mask);
            from += word.size();
        }
    }
    return text;
}

bool IsAllowedText(const std::wstring& text) {
    return !HasForbiddenWord(text) && text.find_first_of(L"{}$/%&") == text.npos;
}

bool IsAllowedName(const std::wstring& name) {
    // Invalid names refuse only an equal name, while forbidden words refuse a name that contains
    // them.
    return !HasForbiddenWord(name) && std::ranges::none_of(Words().InvalidNames, [&](const std::wstring& word) {
        return StringUtil::EqualNoCase(word, name);
    });
}

static int GetClass(wchar_t unit) {
    auto between = [unit](wchar_t first, wchar_t last) { return first <= unit && unit <= last; };
    if (between(L'0', L'9')) return Digits;
    if (between(L'A', L'Z') || between(L'a', L'z')) return Latin;
    return between(0x4E00, 0x9FA5) ? Ideographs : 0;
}

bool IsAllowedCharacters(const std::wstring& text, unsigned classes) {
    if (classes & AllCharacters) classes = Digits | Latin | Ideographs;
    // A unit outside the three classes gives 0 and is refused. That covers a typed question mark
    // too, so one in the narrow text can only stand for an ideograph that the code page lacks.
    return std::ranges::all_of(text, [&](wchar_t unit) { return classes & GetClass(unit); }) &&
           (!(classes & Ideographs) || StringUtil::ToNarrow(text).find('?') == std::string::npos);
}

bool IsValidTextLength(const std::wstring& text, int minimum, int maximum) {
    int length = int(StringUtil::ToNarrow(text).size());
    return minimum <= length && length <= maximum;
}

}
