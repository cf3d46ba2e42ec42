#include "base/serializer/Stream.h"

namespace Kesk::Serializer {

void Stream::MakeRoom(size_t, const wchar_t* what) {
    throw Fail<Exception>(L"buffer overflow at %s %s", reading ? L"reading" : L"writing", what);
}

const Locator& Stream::Source() const {
    static const Locator none;
    return none;
}

void Stream::Unkeyed() { throw Fail<Exception>(L"unsurppoted method in flat stream"); }

void Stream::Mismatch(Key key, uint16_t found) {
    throw Fail<Exception>(L"NetStream value mismatched name:%s(hash %d) is not %d [bytes left:%d]", key.text,
        uint16_t(key.hash), found, int(end - position));
}

void Stream::Report(Key key) {
    Log(Level::Error, L"buffer overflow detected on %s %s(%d)", reading ? L"deserializing" : L"serializing", key.text,
        uint16_t(key.hash));
}

void Stream::NumberAsText(Key key, AnyNumber number) {
    std::wstring& text = TextOf(key);
    auto convert = [&]<class T>(T* value) {
        if constexpr (std::is_same_v<T, bool>) {
            if (reading) *value = StringUtil::ToBool(text) && text != L"0";
            else text = *value ? L"true" : L"false";
        } else if constexpr (std::is_arithmetic_v<T>) {
            if (reading)
                *value = std::is_integral_v<T> ? T(std::wcstoll(text.c_str(), nullptr, 0))
                                               : T(std::wcstod(text.c_str(), nullptr));
            else text = std::is_integral_v<T> ? std::to_wstring(*value) : Format(L"%.9g", double(*value));
        } else if constexpr (std::is_same_v<T, Math::Vector2>) {
            if (reading) *value = StringUtil::ToVector2(text);
            else text = Format(L"(%.9g, %.9g)", value->x, value->y);
        } else if constexpr (std::is_same_v<T, Math::Vector3>) {
            if (reading) *value = StringUtil::ToVector3(text);
            else text = Format(L"(%.9g, %.9g, %.9g)", value->x, value->y, value->z);
        } else {
            if (reading) *value = StringUtil::ToVector4(text);
            else text = Format(L"(%.9g, %.9g, %.9g, %.9g)", value->x, value->y, value->z, value->w);
        }
    };
    std::visit(convert, number);
}

void Stream::Path(Key key, Locator& value) {
    std::wstring text = value.GetRelativePath();
    Text(key, text);
    if (reading) value = Locator(text, Source());
}

template <class Char> void Stream::Text(Key key, std::basic_string<Char>& text) {
    using Unit = std::conditional_t<sizeof(Char) == 1, char, char16_t>;
    constexpr uint32_t MaxLength = 1023;

    if (layout == Layout::Keyed) {
        std::wstring& keyed = TextOf(key);
        if (reading) text.assign(keyed.begin(), keyed.begin() + std::min<size_t>(keyed.size(), MaxLength));
        else keyed.assign(text.begin(), text.end());
        return;
    }

    auto count = uint32_t(std::char_traits<Char>::length(text.c_str()) + 1); // with the closing zero
    Need(sizeof(uint16_t), L"string size");
    if (layout == Layout::Packet) As<uint16_t>(key, count);
    else Number(key, count);
    size_t size = count * sizeof(Unit);
    Need(size, L"string");

    auto unitAt = [&](size_t index) {
        Unit unit;
        std::memcpy(&unit, position + index * sizeof unit, sizeof unit);
        return unit;
    };
    if (reading) {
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
    position += size;
}

template void Stream::Text(Key, std::wstring&);
template void Stream::Text(Key, std::string&);

}
