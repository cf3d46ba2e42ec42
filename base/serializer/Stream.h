#pragma once

#include "base/Exception.h"
#include "base/Locator.h"
#include "base/Math.h"

#include <cstring>
#include <map>
#include <set>
#include <span>
#include <type_traits>
#include <utility>
#include <variant>
#include <vector>

namespace Kesk::Serializer {

class Exception : public Kesk::Exception {
    using Kesk::Exception::Exception;
};

// The name of a field or of a record type, with the hash that packets carry. The compiler computes it.
struct Key {
    const wchar_t* text;
    uint32_t hash;

    consteval Key(const wchar_t* text) : text(text), hash(StringUtil::Hash(text)) {}

    // The key of one of many elements: keyed data repeat the text, packets hash its number, too.
    Key(const wchar_t* text, Key numbered, uint32_t index) : text(text), hash(HashNumber(numbered.hash, index)) {}

private:
    static uint32_t HashNumber(uint32_t hash, uint32_t number) {
        return StringUtil::HashUnit(number < 10 ? hash : HashNumber(hash, number / 10), L'0' + number % 10);
    }
};

// The types that are stored as their own bytes.
using AnyNumber = std::variant<bool*, int8_t*, uint8_t*, int16_t*, uint16_t*, int32_t*, uint32_t*, int64_t*, uint64_t*,
    float*, double*, Math::Vector2*, Math::Vector3*, Math::Vector4*>;

template <class T> constexpr bool IsNumber = std::is_constructible_v<AnyNumber, T*>;
template <class T> constexpr bool IsText = std::is_same_v<T, std::wstring> || std::is_same_v<T, std::string>;
template <class T> constexpr bool IsValue = IsNumber<T> || IsText<T> || std::is_same_v<T, Locator>;

template <class T> constexpr Key TypeNameOf = T::TypeName;
template <class T> constexpr Key TypeNameOf<std::vector<T>> = L"array";
template <class T> constexpr Key TypeNameOf<std::set<T>> = L"array";
template <class K, class V> constexpr Key TypeNameOf<std::map<K, V>> = L"associative_array";
template <class K, class V> constexpr Key TypeNameOf<std::pair<K, V>> = L"pair";

// Any stream, in either direction. A record lists its fields to it once, in Fields(auto& f): a template, so that only
// who reads or writes the record compiles it.
class Stream {
public:
    const bool reading;

    virtual ~Stream() = default;

    template <class T> void operator()(Key key, T& value) {
        if constexpr (IsNumber<T>) Number(key, value);
        else if constexpr (IsText<T>) Text(key, value);
        else if constexpr (std::is_same_v<T, Locator>) Path(key, value);
        else if constexpr (std::is_enum_v<T>) {
            auto number = std::underlying_type_t<T>(value);
            Number(key, number);
            if (reading) value = T(number);
        } else if constexpr (requires { typename T::Stored; }) { // a type that converts to what is stored
            if (reading) value = T(Read<typename T::Stored>(key));
            else Write(key, static_cast<const typename T::Stored&>(value));
        } else {
            Begin(key, TypeNameOf<T>);
            try {
                Content(value);
            } catch (const Kesk::Exception&) {
                Report(key);
                throw;
            }
            End();
        }
    }

    // Keyed data may lack the value; it then keeps what it was initialized with.
    template <class T> void Optional(Key key, T& value) {
        if (!IsMissing(key)) (*this)(key, value);
    }

    // Whether this field is to be read and the data lack it; only keyed data can.
    bool IsMissing(Key key) { return reading && layout == Layout::Keyed && !Has(key); }

    // Data with keys (XML) rather than values in a row (packets, ".b" files).
    bool IsKeyed() const { return layout == Layout::Keyed; }

    // For whoever holds a stream: one whole value, read into a fresh one.
    template <class T> void Write(Key key, const T& value) { (*this)(key, const_cast<T&>(value)); }

    template <class T> T Read(Key key) {
        T value{};
        (*this)(key, value);
        return value;
    }

protected:
    enum class Layout { Packet, Cache, Keyed };

    Stream(bool reading, Layout layout, std::span<std::byte> bytes = {})
        : reading(reading), layout(layout), begin(bytes.data()), position(bytes.data()), end(position + bytes.size()) {}

    const Layout layout;
    const std::byte* const begin; // of what is read
    std::byte* position;
    std::byte* end;

private:
    // Called when fewer bytes are left than `what` takes.
    virtual void MakeRoom(size_t size, const wchar_t* what);

    // The file that the data come from, which its locators are relative to.
    virtual const Locator& Source() const;

    // Keyed streams only. Values are texts in UTF-8.
    virtual std::string_view GetValue(Key) { Unkeyed(); }
    virtual void SetValue(Key, std::string_view) { Unkeyed(); }
    virtual bool Has(Key) { Unkeyed(); }
    virtual void Enter(Key, Key) { Unkeyed(); }
    virtual void Leave() { Unkeyed(); }
    virtual uint32_t CountItems() { Unkeyed(); }
    [[noreturn]] virtual void Refuse(Key, const wchar_t*) { Unkeyed(); }
    [[noreturn]] static void Unkeyed();

    void Need(size_t size, const wchar_t* what) {
        if (size_t(end - position) < size) [[unlikely]]
            MakeRoom(size, what);
    }

    template <class T> void Number(Key key, T& value) {
        if (layout == Layout::Keyed) return NumberAsText(key, &value);
        Need(sizeof value, L"basic type");
        if (!reading) std::memcpy(position, &value, sizeof value);
        else if constexpr (std::is_same_v<T, bool>) value = *position != std::byte();
        else std::memcpy(&value, position, sizeof value);
        position += sizeof value;
        if constexpr (std::is_same_v<T, float> || std::is_same_v<T, Math::Vector3>)
            if (reading && layout == Layout::Packet) Tame(value);
    }

    // A peer's amounts and places are finite, and small enough to calculate with.
    static void Tame(float& value, float limit = 1e9f);
    static void Tame(Math::Vector3& value);

    void NumberAsText(Key key, AnyNumber value);
    template <class Char> void Text(Key key, std::basic_string<Char>& value);
    void Path(Key key, Locator& value);

    void Begin(Key key, Key type) {
        if (layout == Layout::Keyed) return Enter(key, type);
        if (layout == Layout::Cache) return;
        uint32_t hashes = uint16_t(key.hash) | type.hash << 16;
        Number(key, hashes);
        if (uint16_t(hashes) != uint16_t(key.hash)) Mismatch(key, uint16_t(hashes));
    }

    void End() {
        if (layout == Layout::Keyed) Leave();
    }

    [[noreturn]] void Mismatch(Key key, uint16_t found);
    void Report(Key key);

    // No element takes less than a byte, so a larger count is false.
    uint32_t Count(size_t size) {
        auto count = uint32_t(size);
        if (layout == Layout::Keyed) return reading ? CountItems() : count;
        Number(L"size", count);
        if (reading) Need(count, L"basic type");
        return count;
    }

    template <class T> void Content(T& record) { record.Fields(*this); }

    template <class K, class V> void Content(std::pair<K, V>& pair) {
        (*this)(L"key", pair.first);
        (*this)(L"value", pair.second);
    }

    template <class T> void Element(uint32_t index, T& value) {
        if constexpr (IsValue<T>) (*this)(L"item", value);
        else (*this)(Key(L"item", L"item_", index), value);
    }

    template <class T> void Content(std::vector<T>& values) {
        uint32_t count = Count(values.size()), index = 0;
        if (reading) {
            values.clear();
            // Elements may be larger in memory than in the data, so a false count can't ask for much.
            values.reserve(
                layout == Layout::Keyed ? count : std::min<size_t>(count, 64 + (end - position) / sizeof(T)));
            for (; index < count; ++index) Element(index, values.emplace_back());
        } else {
            for (T& value : values) Element(index++, value);
        }
    }

    template <class T> void Content(std::set<T>& values) {
        std::vector<T> list(values.begin(), values.end());
        Content(list);
        if (reading) values = std::set<T>(list.begin(), list.end());
    }

    template <class K, class V> void Content(std::map<K, V>& entries) {
        uint32_t count = Count(entries.size()), index = 0;
        if (!reading) {
            for (auto& [key, value] : entries) Entry(index++, const_cast<K&>(key), value);
            return;
        }
        for (entries.clear(); index < count; ++index) {
            std::pair<K, V> entry;
            Entry(index, entry.first, entry.second);
            entries.insert(std::move(entry));
        }
    }

    template <class K, class V> void Entry(uint32_t index, K& key, V& value) {
        if (layout == Layout::Keyed) Enter(L"item", L"pair");
        (*this)(L"key", key);
        if (layout == Layout::Keyed) (*this)(L"value", value);
        else (*this)(Key(L"value", L"item_second_", index), value);
        if (layout == Layout::Keyed) Leave();
    }
};

}

namespace Kesk {

using Serializer::Stream;

// For a record's Fields, where the data hold a value as another type: As<int32_t>(f, L"Trail", Trail);
template <class Stored, class T> void As(Stream& f, Serializer::Key key, T& value) {
    auto stored = static_cast<Stored>(value);
    f(key, stored);
    if (f.reading) value = static_cast<T>(stored);
}

template <class Stored, class T> void OptionalAs(Stream& f, Serializer::Key key, T& value) {
    if (!f.IsMissing(key)) As<Stored>(f, key, value);
}

}
