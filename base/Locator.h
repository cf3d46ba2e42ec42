#pragma once

#include <string>
#include <string_view>

namespace Kesk {

// The path of a data file and, behind a "|", the name of an entry inside it: "Data/Pack.b|Items/Sword".
// Holds at most 511 units, with "/" as the only separator.
class Locator {
public:
    Locator() = default;
    Locator(std::wstring_view text);
    Locator(const std::wstring& text) : Locator(std::wstring_view(text)) {}
    Locator(const wchar_t* text) : Locator(std::wstring_view(text)) {}

    // A path that begins with "|" or "/" is an entry in the base's file or a file next to it.
    Locator(std::wstring_view path, const Locator& base);

    const std::wstring& ToWString() const { return text; }
    const wchar_t* c_str() const { return text.c_str(); }
    bool empty() const { return text.empty(); }
    bool operator==(const Locator& other) const { return text == other.text; }

    std::wstring GetFilePath() const;
    std::wstring GetInnerPath() const;
    std::wstring GetDirectory() const;
    std::wstring GetFileName() const; // unused by the game
    std::wstring GetFilePathNoExtension() const;
    std::wstring GetFilenameNoExtension() const;

    // With its dot.
    std::wstring GetExtension() const;

    // What was joined to the base.
    std::wstring GetRelativePath() const { return text.substr(prefixLength); }

private:
    std::wstring text;
    size_t prefixLength = 0;
};

}
