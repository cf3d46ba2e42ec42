#pragma once

#include <map>
#include <string>

namespace Kesk::Options {

// The values of one file by dotted keys: <graphics width="1024"/> is "graphics.width".
class XmlHandler {
public:
    enum Keys { Lowered, AsWritten };

    explicit XmlHandler(Keys keys = Lowered) : keys(keys) {}

    // Adds what a file of the resources holds.
    void Load(const std::wstring& file);

    // Adds what a file of the player's own holds, if there is one.
    void LoadOwn(const std::wstring& file);

    // Into the working directory. False when the player keeps a read-only file.
    bool Save(const std::wstring& file, const std::wstring& root) const;

    bool Exists(const std::wstring& key) const { return values.contains(Spell(key)); }
    const std::wstring& GetValue(const std::wstring& key) const;
    void SetValue(const std::wstring& key, std::wstring value) { values[Spell(key)] = std::move(value); }
    void DeleteParameter(const std::wstring& key);

private:
    using Values = std::map<std::wstring, std::wstring>;

    std::wstring Spell(const std::wstring& key) const;
    Values Read(std::string_view document, const std::wstring& file) const;

    Keys keys;
    Values values;
};

// What the tool's files share: a text as an attribute's value, and a whole file in UTF-16.
std::wstring Escape(const std::wstring& text);
void SaveUtf16(const std::wstring& file, const std::wstring& text);

}
