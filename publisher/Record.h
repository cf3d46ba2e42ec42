#pragma once

#include "base/Exception.h"

#include <concepts>
#include <vector>

namespace Kesk::Vorxen::GarnoManager {

struct Schema;
struct Value;

// A request, reply or event of the publisher's service, or a part of them.
class Record {
public:
    explicit Record(const Schema& schema);
    explicit Record(std::string_view schema);

    // "message.text" is a field of a nested record.
    Value& operator[](std::string_view name);
    const Value& operator[](std::string_view name) const { return const_cast<Record&>(*this)[name]; }

    const Schema* schema;
    std::vector<Value> values;
};

// What a field holds; only one of the members is in use.
struct Value {
    uint64_t number = 0;
    std::wstring text;
    std::vector<Record> records; // a list, or one nested record

    Value(std::integral auto number) : number(number) {}
    Value(std::wstring text) : text(std::move(text)) {}
    Value(Record record) : records{std::move(record)} {}
    Value(std::vector<Record> records) : records(std::move(records)) {}

    uint32_t GetU32() const { return uint32_t(number); } // for fields of at most 32 bits
};

// A buffer is not what the schema tells, or a text doesn't fit.
class RecordError : public Exception {
    using Exception::Exception;
};

std::string ToBuffer(const Record& record);
Record FromBuffer(const Schema& schema, std::string_view buffer);

}
