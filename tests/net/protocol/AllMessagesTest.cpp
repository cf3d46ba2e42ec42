/*
 * Writes out the fields of the lobby, pvp and stage messages as text and compares this with
 * docs/messages.txt, so a changed field order or type shows as a difference. Each record is run
 * with a Description in place of a real stream; its Fields then lists names and types instead of
 * moving bytes. Records used as fields are described once, ahead of the messages.
 */
#include "net/protocol/AllMessages.h"
#include "tests/support/Support.h"

#include <gtest/gtest.h>

namespace Kesk::Vorxen::Net::Protocol {

using Serializer::Key;

struct Description;

// Declared ahead, as Description and NameType call each other.
template <class T> static std::string NameType(Description& page);

// What a record lists its fields to: their names and types, as they stand on the wire.
struct Description : Stream {
    explicit Description(bool fails) : Stream(true, Layout::Packet), fails(fails) {}

    template <class T> void operator()(Key key, T& value) {
        fields += (fields.empty() ? " " : ", ") + StringUtil::ToUtf8(key.text) + " " + NameType<T>(*this);
        // The number steers a record that looks at a result first: 0 lets it go on to its other
        // fields, 1 may end it there.
        if constexpr (std::is_integral_v<T>) value = fails;
    }

    template <class T> void Optional(Key key, T& value) { (*this)(key, value); }

    const bool fails; // then each number is 1, as the result of what went wrong
    std::string fields;
    std::set<std::string> records; // those that the fields are made of
};

// Lists the type on the wire, not the field's own; the field itself keeps its value.
template <class Stored, class T> static void As(Description& f, Key key, T&) {
    Stored stored{};
    f(key, stored);
}

template <class Record> static void List(Description& page) {
    Record record{};
    if constexpr (std::is_same_v<Record, DateTime>) record.date.Fields(page), record.time.Fields(page);
    else record.Fields(page);
}

template <class Record> static std::string Describe(Description& page) {
    Description whole(false), failed(true);
    List<Record>(whole);
    List<Record>(failed);
    // The note goes where the failed run stopped, so that run's text must be the beginning of the
    // whole one: " result int32" against " result int32, name text" gives " result int32 (0: the
    // rest follows), name text".
    if (failed.fields != whole.fields) whole.fields.insert(failed.fields.size(), " (0: the rest follows)");
    page.records.merge(whole.records);
    return StringUtil::ToUtf8(Serializer::TypeNameOf<Record>.text) + ":" + whole.fields + "\n";
}

// The order of the branches counts: bool is integral too, and strings and maps also have a
// value_type, so they must be caught before those branches. A map from uint32_t to std::wstring
// gives "uint32->text", a vector of pairs of int16_t and bool gives "(int16, bool)[]".
template <class T> static std::string NameType(Description& page) {
    if constexpr (std::is_enum_v<T>) return NameType<std::underlying_type_t<T>>(page);
    else if constexpr (requires { typename T::Stored; }) return NameType<typename T::Stored>(page);
    else if constexpr (std::is_same_v<T, bool>) return "bool";
    else if constexpr (std::is_same_v<T, float>) return "float";
    else if constexpr (std::is_integral_v<T>)
        return (std::is_signed_v<T> ? "int" : "uint") + std::to_string(8 * sizeof(T));
    else if constexpr (std::is_same_v<T, Math::Vector3>) return "3 float";
    else if constexpr (std::is_same_v<T, std::wstring>) return "text";
    else if constexpr (std::is_same_v<T, std::string>) return "bytes";
    else if constexpr (requires { typename T::mapped_type; })
        return NameType<typename T::key_type>(page) + "->" + NameType<typename T::mapped_type>(page);
    else if constexpr (requires { typename T::first_type; })
        return "(" + NameType<typename T::first_type>(page) + ", " + NameType<typename T::second_type>(page) + ")";
    else if constexpr (requires { typename T::value_type; }) return NameType<typename T::value_type>(page) + "[]";
    else {
        // records is a set, so a record that many messages use is listed once, and in sorted
        // order.
        page.records.insert(Describe<T>(page));
        return StringUtil::ToUtf8(Serializer::TypeNameOf<T>.text);
    }
}

template <class... Messages>
static void DescribeAll(Description& page, std::string_view way, MessageList<Messages...>) {
    page.fields += "\n";
    ((page.fields += std::string(way) + " " + Describe<Messages>(page)), ...);
}

// Client and practice server share the records, and would agree about any mistake in them.
TEST(Messages, AreThoseThatEveryServerKnows) {
    Description page(false);
    DescribeAll(page, "lobby to", Lobby::ToServer::All());
    DescribeAll(page, "lobby from", Lobby::FromServer::All());
    DescribeAll(page, "pvp to", Pvp::ToServer::All());
    DescribeAll(page, "pvp from", Pvp::FromServer::All());
    DescribeAll(page, "stage to", Stage::ToServer::All());
    DescribeAll(page, "stage from", Stage::FromServer::All());
    std::string records;
    for (const auto& record : page.records) records += record;

    const std::string known = Tests::ReadFile(Tests::SourceFolder() / "docs/messages.txt");
    // Everything up to the first blank line is left out of the comparison; the rest must agree to
    // the last newline.
    EXPECT_EQ(known.substr(known.find("\n\n") + 2), records + page.fields);
}

}
