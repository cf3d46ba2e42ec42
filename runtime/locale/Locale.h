#pragma once

#include <map>
#include <optional>
#include <string>
#include <string_view>

namespace Kesk::Locale {

// Values for names in translated texts, as long as the object lives: Parameters user{{L"Runtime.UserName", name}};
// The newest object wins.
class Parameters {
public:
    using Values = std::map<std::wstring, std::wstring>;

    explicit Parameters(Values values = {});
    Parameters(std::initializer_list<Values::value_type> values) : Parameters(Values(values)) {}
    Parameters(const Parameters&) = delete;
    ~Parameters();

    Values values;
};

// Texts in the player's language, from "Locale/<Language>/*.xml":
//     <texts name="UI.Global.MessageBox">
//         <text name="Lobby_Waiting">Please wait, $Runtime.UserName$.</text>
//     </texts>
class Translator {
public:
    // Replaces every key between dollar signs. Unknown keys stay, and parameters are taken as they are.
    // Gives at most 4068 units.
    std::wstring Translate(std::wstring_view text);

    // A number as the player's language writes it: 12,345.
    std::wstring GetNumberText(int number) const;

    // The face to use instead of another, empty for itself: the text "Font.<face>".
    std::wstring GetFontSubstitute(const std::wstring& face);

private:
    void Load();
    std::optional<std::wstring> Find(const std::wstring& name, int depth) const;
    std::wstring Expand(std::wstring_view text, int depth) const;

    std::map<std::wstring, std::wstring> texts;
};

Translator& LocaleInstance();

// Translates a text in which these values stand for names. Join what comes from outside afterwards.
std::wstring LocalizeText(std::wstring_view text, Parameters::Values values = {});

// Translates a fixed text once; the result stays until the program ends.
const std::wstring& GetLocaleString(const std::wstring& text);

}
