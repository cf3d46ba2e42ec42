#pragma once

#include <string>
#include <vector>

// Checks of what players write. The word lists come with the language.
namespace Kesk::Vorxen::MirvoBase {

// Place and length of the first word in the list that occurs, whatever its case, or -1 and 0.
std::pair<int, int> FindForbiddenWord(const std::wstring& text, const std::vector<std::wstring>& words);

std::wstring ReplaceForbiddenWords(std::wstring text, wchar_t mask = L'*');

// For titles and other free texts; also refuses the characters that mark keys, paths and formats.
bool IsAllowedText(const std::wstring& text);

bool IsAllowedName(const std::wstring& name);

enum CharacterClasses { Digits = 1, Latin = 2, Ideographs = 4, AllCharacters = 8 };

// Whether the text has characters of these classes only, which the code page must know.
bool IsAllowedCharacters(const std::wstring& text, unsigned classes);

// Counts as the servers do: a Korean or Chinese character is two.
bool IsValidTextLength(const std::wstring& text, int minimum, int maximum);

}
