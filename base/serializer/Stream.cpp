/*
 * Holds the parts of Stream that don't depend on a record's type: errors, numbers as text,
 * locators and strings. In the keyed layout values pass as text through GetValue and SetValue; in
 * the others strings are copied to and from a buffer at position. The same methods serve both
 * directions, and reading tells which, so a field's two forms are kept side by side. What doesn't
 * fit or can't be parsed is refused, not guessed.
 */
#include "base/serializer/Stream.h"

#include <charconv>

namespace Kesk::Serializer {

// The base can't enlarge its buffer, so it throws. A writer that owns its bytes overrides this and
// grows them.
void Stream::MakeRoom(size_t, const wchar_t* what) {
    const std::wstring file = Source().ToWString();
    throw Fail<Exception>(
        L"buffer overflow at %s %s%s", reading ? L"reading" : L"writing", what, file.empty() ? file : L" of " + file);
}

const Locator& Stream::Source() const {
    static const Locator none;
    return none;
}

void Stream::Unkeyed() { throw Fail<Exception>(L"unsurppoted method in flat stream"); }

void Stream::Mismatch(Key key, uint16_t found) {
    throw Fail<Exception>(L"NetStream value mismatched name:%s(hash %d) is not %d [stream size:%d, currentPosition:%d]",
        key.text, uint16_t(key.hash), found, end - begin, position - begin);
}

void Stream::Report(Key key) {
    if (layout == Layout::Keyed) return;
    Log(Level::Error, L"buffer overflow detected on %s %s(%d)", reading ? L"deserializing" : L"serializing", key.text,
        uint16_t(key.hash));
}

// Integers may be written with or without a sign, as long as their bits fit: flags and colours come in both ways.
template <std::integral T> static bool Parse(std::string_view text, T& value) {
    using Signed = std::make_signed_t<T>;
    using Unsigned = std::make_unsigned_t<T>;
    auto parse = [&value]<class Number>(std::string_view digits, Number number, int base) {
        auto [end, error] = std::from_chars(digits.data(), digits.data() + digits.size(), number, base);
        value = T(number);
        // The whole text must be used up, so "12a" is refused.
        return error == std::errc() && end == digits.data() + digits.size();
    };
    if (text.starts_with("0x")) return parse(text.substr(2), Unsigned(), 16);
    // For 32 bits, "4294967295" passes as unsigned and "-1" as signed, and both give the same
    // bits. Hexadecimal digits take no sign.
    return parse(text, Unsigned(), 10) || parse(text, Signed(), 10);
}

template <std::floating_point T> static bool Parse(std::string_view text, T& value) {
    auto [end, error] = std::from_chars(text.data(), text.data() + text.size(), value);
    return error == std::errc() && end == text.data() + text.size();
}

// What refers to a record by its name hash may give the name: "#Murkle".
static bool Parse(std::string_view text, uint32_t& value) {
    // The explicit type picks the template above; without it this function would call itself.
    if (!text.starts_with('#')) return Parse<uint32_t>(text, value);
    value = StringUtil::Hash(StringUtil::FromUtf8(text.substr(1)));
    return true;
}

static bool Parse(std::string_view text, bool& value) {
    std::wstring word = StringUtil::ToLower(StringUtil::FromUtf8(text));
    value = word == L"true" || word == L"1";
    // Other words are refused, not taken for false.
    return value || word == L"false" || word == L"0";
}

template <class V> static bool Parse(std::string_view text, V& value, V (*convert)(std::wstring_view)) {
    value = convert(StringUtil::FromUtf8(text));
    return text.starts_with('(');
}

static bool Parse(std::string_view text, Math::Vector2& value) { return Parse(text, value, StringUtil::ToVector2); }
static bool Parse(std::string_view text, Math::Vector3& value) { return Parse(text, value, StringUtil::ToVector3); }
static bool Parse(std::string_view text, Math::Vector4& value) { return Parse(text, value, StringUtil::ToVector4); }

static std::string Print(bool value) { return value ? "true" : "false"; }

template <class T> static std::string Print(T value) {
    // Without an exponent even the largest double takes 309 digits, so the buffer has to be this
    // long.
    char text[512];
    if constexpr (std::is_integral_v<T>) return {text, std::to_chars(text, std::end(text), value).ptr};
    // Vectors can't have an exponent.
    else return {text, std::to_chars(text, std::end(text), value, std::chars_format::fixed).ptr};
}

template <class... Numbers> static std::string PrintList(Numbers... numbers) {
    std::string text;
    ((text += (text.empty() ? "(" : ", ") + Print(numbers)), ...);
    // The values 1 and 2.5 give "(1, 2.5)". Parse looks for the opening parenthesis.
    return text + ")";
}

static std::string Print(Math::Vector2 v) { return PrintList(v.x, v.y); }
static std::string Print(Math::Vector3 v) { return PrintList(v.x, v.y, v.z); }
static std::string Print(Math::Vector4 v) { return PrintList(v.x, v.y, v.z, v.w); }

void Stream::NumberAsText(Key key, AnyNumber number) {
    if (!reading) return SetValue(key, std::visit([](auto* value) { return Print(*value); }, number));
    std::string_view text = GetValue(key);
    if (!std::visit([text](auto* value) { return Parse(text, *value); }, number))
        Refuse(key, L"has a value of the wrong form");
}

void Stream::Path(Key key, Locator& value) {
    std::wstring text = value.GetRelativePath();
    // The relative path is kept only if it leads from the source back to the same place; otherwise
    // the full one is written. When reading, Text replaces whatever was prepared here.
    if (!Source().empty() && Locator(text, Source()) != value) text = value.ToWString();
    Text(key, text);
    if (reading) value = Locator(text, Source());
}

template <class Char> void Stream::Text(Key key, std::basic_string<Char>& text) {
    using Unit = std::conditional_t<sizeof(Char) == 1, char, char16_t>;
    constexpr uint32_t MaxLength = 1023;

    if (layout == Layout::Keyed) {
        if constexpr (sizeof(Char) == 1) {
            // Keyed values are UTF-8, so narrow text takes the way over wide text in both
            // directions.
            std::wstring wide = StringUtil::ToWide(text);
            Text(key, wide);
            if (reading) text = StringUtil::ToNarrow(wide);
        } else if (reading) text = StringUtil::FromUtf8(GetValue(key)).substr(0, MaxLength);
        else SetValue(key, StringUtil::ToUtf8(text));
        return;
    }

    // Wide characters are stored as 16-bit units. L"abc" has count 4 with its zero and takes 8
    // bytes behind the count. When reading, the stored count replaces this one.
    auto count = uint32_t(std::char_traits<Char>::length(text.c_str()) + 1); // with the closing zero
    Need(sizeof(uint16_t), L"string size");
    if (layout == Layout::Packet) As<uint16_t>(*this, key, count);
    else Number(key, count);
    size_t size = count * sizeof(Unit);
    // Making room may move the buffer, so position must not be used for the units before this.
    Need(size, L"string");

    auto unitAt = [&](size_t index) {
        Unit unit;
        // Strings can begin at any byte, so units are copied instead of read through a pointer
        // that might be misaligned.
        std::memcpy(&unit, position + index * sizeof unit, sizeof unit);
        return unit;
    };
    if (reading) {
        // Ends at the first zero, at the count or at 1023 characters, whichever comes first. A
        // count of 0 gives an empty text.
        size_t length = 0;
        while (length < std::min(count, MaxLength) && unitAt(length)) ++length;
        text.resize(length);
        for (size_t i = 0; i < length; ++i) text[i] = Char(unitAt(i));
    } else {
        for (size_t i = 0; i < count; ++i) {
            auto unit = Unit(text.c_str()[i]);
            std::memcpy(position + i * sizeof unit, &unit, sizeof unit);
        }
    }
    // Passes all stored units, even those that were cut off: of 2000, 1023 are kept, and the next
    // field is still found.
    position += size;
}

// The template's body is in this file, so the two string types have to be instantiated here for
// other files to link.
template void Stream::Text(Key, std::wstring&);
template void Stream::Text(Key, std::string&);

// NaN needs its own test, because clamp's comparisons are false for it and would let it through.
// Infinity becomes the limit.
void Stream::Tame(float& value, float limit) { value = std::isnan(value) ? 0 : std::clamp(value, -limit, limit); }

void Stream::Tame(Math::Vector3& value) {
    for (float* part : {&value.x, &value.y, &value.z}) Tame(*part, 1e6f);
}

}
