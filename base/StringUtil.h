#pragma once

#include "base/Math.h"

#include <concepts>
#include <cstdint>
#include <span>
#include <string>
#include <string_view>
#include <variant>
#include <vector>

namespace Kesk {

// One argument of Format; each kind of text takes its own kind of string.
template <class Char> using FormatArgument =
    std::variant<int32_t, uint32_t, int64_t, uint64_t, double, Char, std::basic_string_view<Char>, const void*>;

template <class Char, class T> FormatArgument<Char> MakeFormatArgument(const T& value) {
    if constexpr (std::is_enum_v<T>) return MakeFormatArgument<Char>(static_cast<std::underlying_type_t<T>>(value));
    else if constexpr (std::is_same_v<T, Char>) return value;
    else if constexpr (std::is_integral_v<T> && sizeof(T) <= 4 && (std::is_signed_v<T> || sizeof(T) < 4))
        return int32_t(value);
    else if constexpr (std::is_integral_v<T> && sizeof(T) <= 4) return uint32_t(value);
    else if constexpr (std::is_integral_v<T> && std::is_signed_v<T>) return int64_t(value);
    else if constexpr (std::is_integral_v<T>) return uint64_t(value);
    else if constexpr (std::is_floating_point_v<T>) return double(value);
    else if constexpr (std::is_convertible_v<const T&, std::basic_string_view<Char>>)
        return std::basic_string_view<Char>(value);
    else return static_cast<const void*>(value);
}

std::wstring FormatList(const wchar_t* format, std::span<const FormatArgument<wchar_t>> arguments);
std::string FormatList(const char* format, std::span<const FormatArgument<char>> arguments);

// Formats as printf does, at most 32767 units; a wide format takes wide texts for %s, a narrow one narrow texts.
template <class Char, class... Args> std::basic_string<Char> Format(const Char* format, const Args&... args) {
    const FormatArgument<Char> list[] = {MakeFormatArgument<Char>(args)..., int32_t()};
    return FormatList(format, {list, sizeof...(args)});
}

}

namespace Kesk::StringUtil {

constexpr uint32_t HashUnit(uint32_t hash, wchar_t unit) { return (hash * 31 + uint16_t(unit) % 31) % 64000000; }

// The name hash, which keys game data, display data and messages.
constexpr uint32_t Hash(std::wstring_view text) {
    uint32_t hash = 0;
    for (wchar_t unit : text) hash = HashUnit(hash, unit);
    return hash;
}

// Leading blanks and a sign are skipped; a text without a number gives 0.
int32_t ToInt(std::string_view text);
int32_t ToInt(std::wstring_view text);

// Reads "0x1F" as hexadecimal and "017" as octal.
uint32_t ToUInt(std::string_view text);
uint32_t ToUInt(std::wstring_view text);

float ToFloat(std::wstring_view text);

// Only "false", in any case, is false.
bool ToBool(std::wstring_view text);

template <std::integral T> std::string ToString(T value) { return std::to_string(value); }
template <std::integral T> std::wstring ToWString(T value) { return std::to_wstring(value); }
std::wstring ToWString(float value);
std::wstring ToWString(Math::Vector2 value);

// The active code page of the system's data and peers is 949, whatever the machine's locale.
std::string ToNarrow(std::wstring_view text);
std::wstring ToWide(std::string_view text);

// The bytes themselves, as a text.
inline std::string_view AsText(std::span<const std::byte> bytes) {
    return {reinterpret_cast<const char*>(bytes.data()), bytes.size()};
}

std::wstring FromUtf8(std::string_view text);
std::string ToUtf8(std::wstring_view text);

std::wstring Replace(std::wstring_view text, std::wstring_view from, std::wstring_view to);
void Replace(std::wstring& text, wchar_t from, wchar_t to);

wchar_t ToLower(wchar_t unit);
std::wstring ToLower(std::wstring text);
bool EqualNoCase(std::wstring_view a, std::wstring_view b);

// The first place in the text where the pattern occurs ignoring case, or null.
const wchar_t* FindNoCase(const wchar_t* text, const wchar_t* pattern);

// Always one piece more than there are separators.
std::vector<std::wstring> Split(std::wstring_view text, wchar_t separator);

// The next token from the position, which moves behind the delimiters that follow it, or to -1 at the end.
std::wstring Tokenize(const std::wstring& text, const wchar_t* delimiters, int& position);

// Texts like "(1.5, -2, 3)"; what is missing is 0.
Math::Vector2 ToVector2(std::wstring_view text);
Math::Vector3 ToVector3(std::wstring_view text);
Math::Vector4 ToVector4(std::wstring_view text);
Math::Matrix4 ToMatrix4(std::wstring_view text);

}
