#include "base/StringUtil.h"

#include <fmt/args.h>
#include <fmt/printf.h>
#include <fmt/xchar.h>

#include <algorithm>
#include <bit>
#include <charconv>
#include <cwctype>
#include <iconv.h>
#include <stdexcept>

namespace Kesk {

// Sizes come from the arguments, so a format's own ("%lx", "%I64d") are dropped.
template <class Char> static std::basic_string<Char> DropSizes(const Char* format) {
    std::basic_string<Char> result;
    while (*format) {
        result += *format;
        if (*format++ != '%') continue;
        while (*format && std::string_view("-+ #0123456789.*").find(char(*format)) != std::string_view::npos)
            result += *format++;
        if (format[0] == 'I' && format[1] == '6' && format[2] == '4') format += 3;
        while (*format == 'l' || *format == 'h') ++format;
        if (*format) result += *format++;
    }
    return result;
}

template <class Char>
static std::basic_string<Char> FormatWith(const Char* format, std::span<const FormatArgument<Char>> arguments) {
    constexpr size_t MaxLength = 32767;
    using Context = std::conditional_t<sizeof(Char) == 1, fmt::printf_context, fmt::wprintf_context>;
    fmt::dynamic_format_arg_store<Context> store;
    for (const auto& argument : arguments) std::visit([&](auto value) { store.push_back(value); }, argument);
    std::basic_string<Char> result;
    try {
        result = fmt::vsprintf(fmt::basic_string_view<Char>(DropSizes(format)), fmt::basic_format_args<Context>(store));
    } catch (const fmt::format_error&) { result = format; }
    if (result.size() > MaxLength) result.resize(MaxLength);
    return result;
}

std::wstring FormatList(const wchar_t* format, std::span<const FormatArgument<wchar_t>> arguments) {
    return FormatWith(format, arguments);
}

std::string FormatList(const char* format, std::span<const FormatArgument<char>> arguments) {
    return FormatWith(format, arguments);
}

}

namespace Kesk::StringUtil {

static bool IsBlank(wchar_t unit) { return unit == L' ' || (unit >= L'\t' && unit <= L'\r'); }

// The part of a text that a number can be read from, which is plain ASCII.
template <class Char> static std::string NumberText(std::basic_string_view<Char> text) {
    std::string result;
    size_t begin = 0;
    while (begin < text.size() && IsBlank(text[begin])) ++begin;
    for (size_t i = begin; i < text.size() && text[i] > L' ' && text[i] < 127; ++i) result += char(text[i]);
    return result;
}

template <class Char> static int32_t ParseInt(std::basic_string_view<Char> text) {
    std::string number = NumberText(text);
    return int32_t(std::clamp<int64_t>(std::strtoll(number.c_str(), nullptr, 10), INT32_MIN, INT32_MAX));
}

template <class Char> static uint32_t ParseUInt(std::basic_string_view<Char> text) {
    std::string number = NumberText(text);
    int64_t value = std::strtoll(number.c_str(), nullptr, 0);
    return value > UINT32_MAX || value < -int64_t(UINT32_MAX) ? UINT32_MAX : uint32_t(value);
}

int32_t ToInt(std::string_view text) { return ParseInt(text); }
int32_t ToInt(std::wstring_view text) { return ParseInt(text); }
uint32_t ToUInt(std::string_view text) { return ParseUInt(text); }
uint32_t ToUInt(std::wstring_view text) { return ParseUInt(text); }

float ToFloat(std::wstring_view text) {
    std::string number = NumberText(text);
    float value = 0;
    const char* begin = number.c_str();
    if (*begin == '+') ++begin;
    std::from_chars(begin, number.data() + number.size(), value);
    return value;
}

bool ToBool(std::wstring_view text) { return !EqualNoCase(text, L"false"); }

std::wstring ToWString(float value) { return Format(L"%f", value); }
std::wstring ToWString(Math::Vector2 value) { return Format(L"(%f, %f)", value.x, value.y); }

// Converts between code pages; what has no mapping becomes "?".
static std::string Convert(const char* to, const char* from, std::string_view text, size_t unitSize) {
    iconv_t converter = iconv_open(to, from);
    if (converter == iconv_t(-1)) throw std::runtime_error(std::string("no conversion from ") + from + " to " + to);
    std::string result;
    char* input = const_cast<char*>(text.data());
    size_t left = text.size();
    while (left > 0) {
        char buffer[1024];
        char* output = buffer;
        size_t room = sizeof buffer;
        bool failed = iconv(converter, &input, &left, &output, &room) == size_t(-1) && errno != E2BIG;
        result.append(buffer, output);
        if (!failed) continue;
        size_t skipped = std::min(left, unitSize);
        input += skipped, left -= skipped;
        result += std::string_view("?\0", std::string_view(to) == "UTF-16LE" ? 2 : 1);
    }
    iconv_close(converter);
    return result;
}

std::string ToNarrow(std::wstring_view text) {
    if (std::ranges::all_of(text, [](wchar_t unit) { return unit < 128; })) return {text.begin(), text.end()};
    std::u16string units(text.begin(), text.end());
    return Convert("CP949", "UTF-16LE", {reinterpret_cast<const char*>(units.data()), units.size() * 2}, 2);
}

std::wstring ToWide(std::string_view text) {
    if (std::ranges::all_of(text, [](char c) { return uint8_t(c) < 128; })) return {text.begin(), text.end()};
    std::string bytes = Convert("UTF-16LE", "CP949", text, 1);
    std::wstring result(bytes.size() / 2, L'\0');
    for (size_t i = 0; i < result.size(); ++i)
        result[i] = wchar_t(uint8_t(bytes[2 * i]) | uint8_t(bytes[2 * i + 1]) << 8);
    return result;
}

std::wstring FromUtf8(std::string_view text) {
    constexpr wchar_t Invalid = 0xFFFD;
    constexpr uint32_t Smallest[] = {0, 0x80, 0x800, 0x10000, 0x200000, 0x4000000};
    std::wstring result;
    size_t i = 0;
    auto at = [&](size_t index) { return uint8_t(index < text.size() ? text[index] : 0); };
    while (uint8_t lead = at(i++)) {
        int ones = std::countl_one(lead);
        int more = ones == 0 ? 0 : ones == 1 || ones > 6 ? -1 : ones - 1;
        if (more <= 0) {
            result += more ? Invalid : wchar_t(lead);
            continue;
        }
        uint32_t code = lead & (0x3F >> more);
        int read = 0;
        for (; read < more && (at(i) & 0xC0) == 0x80; ++read) code = code << 6 | (at(i++) & 0x3F);
        if (read < more && !at(i)) break;
        bool valid = read == more && code >= Smallest[more] && (code < 0xD800 || code > 0xDFFF) && code != 0xFFFE &&
                     code != 0xFFFF && code <= 0x10FFFF;
        if (valid && code > 0xFFFF) {
            result += wchar_t(0xD800 + ((code - 0x10000) >> 10));
            result += wchar_t(0xDC00 + (code & 0x3FF));
        } else result += valid ? wchar_t(code) : Invalid;
    }
    return result;
}

std::string ToUtf8(std::wstring_view text) {
    std::string result;
    result.reserve(text.size());
    for (size_t i = 0; i < text.size(); ++i) {
        uint32_t code = uint16_t(text[i]);
        if (code < 0x80) {
            result += char(code);
            continue;
        }
        auto isHalf = [&](size_t index, uint32_t kind) {
            return index < text.size() && (text[index] & 0xFC00) == kind;
        };
        if (isHalf(i, 0xD800) && isHalf(i + 1, 0xDC00)) code = 0x10000 + ((code & 0x3FF) << 10) + (text[++i] & 0x3FF);
        else if (code >= 0xD800 && code < 0xE000) code = 0xFFFD; // no reader takes half a pair

        int more = code < 0x800 ? 1 : code < 0x10000 ? 2 : 3;
        result += char(0xFF00 >> (more + 1) | code >> 6 * more);
        while (more-- > 0) result += char(0x80 | (code >> 6 * more & 0x3F));
    }
    return result;
}

std::wstring Replace(std::wstring_view text, std::wstring_view from, std::wstring_view to) {
    std::wstring result;
    size_t done = 0;
    while (!from.empty()) {
        size_t found = text.find(from, done);
        if (found == text.npos) break;
        result += text.substr(done, found - done);
        result += to;
        done = found + from.size();
    }
    return result += text.substr(done);
}

void Replace(std::wstring& text, wchar_t from, wchar_t to) { std::ranges::replace(text, from, to); }

wchar_t ToLower(wchar_t unit) {
    if (unit < 128) return unit >= L'A' && unit <= L'Z' ? unit + (L'a' - L'A') : unit; // a Turkish I would lose its dot
    return wchar_t(std::towlower(wint_t(unit)));
}

std::wstring ToLower(std::wstring text) {
    for (wchar_t& unit : text) unit = ToLower(unit);
    return text;
}

bool EqualNoCase(std::wstring_view a, std::wstring_view b) {
    return std::ranges::equal(a, b, [](wchar_t x, wchar_t y) { return x == y || ToLower(x) == ToLower(y); });
}

const wchar_t* FindNoCase(const wchar_t* text, const wchar_t* pattern) {
    if (!text || !pattern || !*pattern) return nullptr;
    std::wstring_view all = text, wanted = pattern;
    for (size_t i = 0; i + wanted.size() <= all.size(); ++i)
        if (EqualNoCase(all.substr(i, wanted.size()), wanted)) return text + i;
    return nullptr;
}

std::vector<std::wstring> Split(std::wstring_view text, wchar_t separator) {
    std::vector<std::wstring> pieces(1);
    for (wchar_t unit : text)
        if (unit == separator) pieces.emplace_back();
        else pieces.back() += unit;
    return pieces;
}

std::wstring Tokenize(const std::wstring& text, const wchar_t* delimiters, int& position) {
    if (position < 0) return {};
    size_t begin = position, end = text.find_first_of(delimiters, begin);
    size_t next = end == text.npos ? text.npos : text.find_first_not_of(delimiters, end);
    position = next == text.npos ? -1 : int(next);
    return begin < text.size() ? text.substr(begin, end - begin) : std::wstring();
}

static void ReadNumbers(std::wstring_view text, std::span<float> numbers) {
    std::ranges::fill(numbers, 0.0f);
    size_t i = 0;
    auto at = [&] { return i < text.size() ? text[i] : L'\0'; };
    auto skipBlanks = [&] {
        while (at() && IsBlank(at())) ++i;
    };
    auto skipDigits = [&] {
        while (at() >= L'0' && at() <= L'9') ++i;
    };
    skipBlanks();
    if (at() != L'(') return;
    for (float& number : numbers) {
        ++i;
        skipBlanks();
        number = ToFloat(text.substr(i, text.find_first_of(L",)", i) - i));
        if (at() == L'-') ++i;
        skipDigits();
        if (at() == L'.') ++i;
        skipDigits();
        skipBlanks();
        if (at() != L',') return;
    }
}

Math::Vector2 ToVector2(std::wstring_view text) {
    float v[2];
    ReadNumbers(text, v);
    return {v[0], v[1]};
}

Math::Vector3 ToVector3(std::wstring_view text) {
    float v[3];
    ReadNumbers(text, v);
    return {v[0], v[1], v[2]};
}

Math::Vector4 ToVector4(std::wstring_view text) {
    float v[4];
    ReadNumbers(text, v);
    return {v[0], v[1], v[2], v[3]};
}

Math::Matrix4 ToMatrix4(std::wstring_view text) {
    Math::Matrix4 result;
    ReadNumbers(text, {&result.m[0][0], 16});
    return result;
}

}
