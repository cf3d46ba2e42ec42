/*
 * Replaces keys between dollar signs by texts that are loaded at the first translation, or by the
 * values of living Parameters objects. Expand cuts out a key and asks Find, which calls Expand
 * again for our own texts but hands parameters back untouched. The list of parameters is shared by
 * the whole program, and its order decides which value wins.
 */
#include "runtime/locale/Locale.h"

#include "base/Find.h"
#include "base/xml/Parser.h"
#include "runtime/config/Config.h"
#include "runtime/resource/Resource.h"

#include <ranges>
#include <vector>

namespace Kesk::Locale {

constexpr size_t MaxLength = 4068;

static std::vector<const Parameters*> registered;

Parameters::Parameters(Values values) : values(std::move(values)) { registered.push_back(this); }

// Removal goes by address, so the objects may end in any order.
Parameters::~Parameters() { std::erase(registered, this); }

// Only elements without children become texts. Names are joined on the way down: "UI.Global" and
// "OK" below it give "UI.Global.OK". A name that comes again replaces the earlier text.
static void Collect(const Xml::Element& element, std::wstring name, std::map<std::wstring, std::wstring>& texts) {
    name += element.Get(L"name");
    if (element.begin() == element.end()) texts[name] = element.GetText();
    for (const Xml::Element& child : element) Collect(child, name.empty() ? name : name + L'.', texts);
}

void Translator::Load() {
    std::wstring language = Setting(L"Locale", L"Language", L"Korean");
    std::vector<std::wstring> files = Resource::ResourceInstance().GetFiles(L"Locale/" + language);
    if (files.empty()) {
        files = Resource::ResourceInstance().GetFiles(L"Locale/English");
        if (!files.empty()) Log(Level::Fallback, L"there are no texts in %s, so they are English", language);
    }
    // A damaged file costs only its own texts, as the loop goes on after the error.
    for (const std::wstring& file : files) try {
            Collect(Xml::Parser(Resource::ResourceInstance().Read(file), file).GetRoot(), L"", texts);
        } catch (const Exception&) { Log(Level::Fallback, L"the texts of %s are missing", file); }
}

std::wstring Translator::Translate(std::wstring_view text) {
    if (texts.empty()) Load();
    // Expand stops only after a piece has passed the limit, so the rest is cut here.
    return Expand(text, 0).substr(0, MaxLength);
}

// Only our own texts may hold further keys, not the parameters.
std::optional<std::wstring> Translator::Find(const std::wstring& name, int depth) const {
    constexpr int MaxDepth = 8;
    // The depth ends texts that name each other in a circle: after eight levels the key is no
    // longer expanded and stays as it is, unless a parameter has it.
    if (const std::wstring* text = Kesk::Find(texts, name); text && depth < MaxDepth) return Expand(*text, depth + 1);
    for (const Parameters* parameters : registered | std::views::reverse)
        if (const std::wstring* value = Kesk::Find(parameters->values, name)) return *value;
    return {};
}

std::wstring Translator::Expand(std::wstring_view text, int depth) const {
    std::wstring result;
    while (result.size() < MaxLength) {
        size_t begin = text.find(L'$'), end = text.find(L'$', begin + 1);
        if (begin == text.npos || end == text.npos) return result += text;
        std::wstring name(text.substr(begin + 1, end - begin - 1));
        auto found = Find(name, depth);
        result += text.substr(0, begin);
        result += found ? *found : L'$' + name;
        // In "$5 for $Name$" the first pair encloses "5 for ", which is no key. Its second sign is
        // kept, and the next round finds "Name".
        text.remove_prefix(found ? end + 1 : end); // the second sign of what is no key may begin one
    }
    return result;
}

std::wstring Translator::GetNumberText(int number) const {
    std::wstring text = std::to_wstring(number);
    size_t first = number < 0;
    // For -1234567 the commas go in at 5 and then at 2, which gives -1,234,567. Counting the sign
    // in first keeps -123 from becoming -,123.
    for (size_t i = text.size(); i > first + 3;) text.insert(i -= 3, 1, L',');
    return text;
}

std::wstring Translator::GetFontSubstitute(const std::wstring& face) {
    std::wstring key = L"$Font." + face + L'$', text = Translate(key);
    // An unknown key comes back unchanged, which is how a missing substitute shows.
    return text == key ? L"" : text;
}

Translator& LocaleInstance() {
    static Translator translator;
    return translator;
}

std::wstring LocalizeText(std::wstring_view text, Parameters::Values values) {
    // Registered just for this call, and as the newest it hides older values of the same names.
    Parameters parameters(std::move(values));
    return LocaleInstance().Translate(text);
}

const std::wstring& GetLocaleString(const std::wstring& text) {
    static std::map<std::wstring, std::wstring> translated;
    auto found = translated.find(text);
    // Parameters that live at the first call are fixed in the result. References stay valid
    // because a map doesn't move its entries when it grows.
    if (found == translated.end()) found = translated.emplace(text, LocalizeText(text)).first;
    return found->second;
}

}
