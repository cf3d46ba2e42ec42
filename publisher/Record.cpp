/*
 * Converts records, whose fields a schema describes, to the service's byte buffers and back. A
 * buffer holds a header, the payload's length, one record and a trailer; each record is a frame of
 * kind, version, encoding and length, followed by its fields in schema order, and nested records
 * are frames again. Writing and reading must therefore change together. Input that is cut short or
 * of the wrong kind ends in a RecordError.
 */
#include "publisher/Record.h"

#include "publisher/Schema.h"

#include <cstring>
#include <stdexcept>

namespace Kesk::Vorxen::GarnoManager {

static constexpr uint32_t BufferHeader = 0x001FCA34, BufferTrailer = 0x008A119E;

// Gives each field a value at once, in the schema's order, so values and schema.fields share their
// indexes. A nested field is built recursively, so a schema must not nest itself other than
// through a list. The schema is kept by pointer and must outlive the record.
Record::Record(const Schema& schema) : schema(&schema) {
    for (const Field& field : schema.fields)
        if (field.kind == Field::Nested) values.emplace_back(Record(*field.record));
        else values.emplace_back(field.preset);
}

Record::Record(std::string_view schema) : Record(FindSchema(schema)) {}

// A dotted name descends: "message.type" finds "message" and asks its first record for "type". An
// unknown name throws rather than giving an empty value.
Value& Record::operator[](std::string_view name) {
    size_t dot = name.find('.');
    for (size_t i = 0; i < values.size(); ++i)
        if (schema->fields[i].name == name.substr(0, dot))
            return dot == name.npos ? values[i] : values[i].records.front()[name.substr(dot + 1)];
    throw std::logic_error("no such field: " + std::string(name));
}

static void PutNumber(std::string& out, uint64_t number, size_t size) {
    // Copies the lowest bytes as they lie in memory, which relies on a little-endian machine and a
    // size of at most 8.
    out.append(reinterpret_cast<const char*>(&number), size);
}

// Small counts take fewer bytes; the two lowest bits tell how many.
static void PutCount(std::string& out, uint64_t count) {
    // 5 becomes the single byte 0x14. 300 needs two: 300 << 2 | 1 is 0x4B1, and Reader::Count
    // reads the 1 in the low bits, takes two bytes and shifts back to 300.
    if (count < 1 << 6) PutNumber(out, count << 2, 1);
    else if (count < 1 << 14) PutNumber(out, count << 2 | 1, 2);
    else if (count < 1 << 30) PutNumber(out, count << 2 | 2, 4);
    else PutNumber(out, count << 8 | 3, 5);
}

static void PutRecord(std::string& out, const Record& record) {
    const Schema& schema = *record.schema;
    // The low byte is the encoding: 1 means that base fields stand directly before the record's
    // own, without a frame.
    PutNumber(out, schema.magic << 16 | schema.version << 8 | 1, 4);
    size_t start = out.size() + 4;
    PutNumber(out, 0, 4);
    for (size_t i = 0; i < schema.fields.size(); ++i) {
        const Field& field = schema.fields[i];
        const Value& value = record.values[i];
        switch (field.kind) {
        case Field::Number: PutNumber(out, value.number & field.mask, field.size); break;
        case Field::Text:
            // The limit applies to the narrow form, though two bytes per unit are written, so the
            // number of characters alone doesn't tell whether a text fits.
            if (StringUtil::ToNarrow(value.text).size() >= field.size)
                throw RecordError(Format(L"a text of %d characters is too long", int(value.text.size())));
            PutCount(out, value.text.size());
            for (wchar_t unit : value.text) PutNumber(out, unit, 2);
            break;
        case Field::Bytes:
            PutCount(out, value.text.size());
            for (wchar_t byte : value.text) PutNumber(out, byte, 1);
            break;
        // A list writes its count and then its records like a nested field. A nested field has no
        // count, so it must hold exactly one record to be readable.
        case Field::List: PutNumber(out, value.records.size(), 4); [[fallthrough]];
        case Field::Nested:
            for (const Record& nested : value.records) PutRecord(out, nested);
        }
    }
    auto length = uint32_t(out.size() - start);
    // The length is known only now, after nested records were appended, and replaces the zero
    // written as a placeholder.
    std::memcpy(&out[start - 4], &length, 4);
}

std::string ToBuffer(const Record& record) {
    std::string payload, buffer;
    PutRecord(payload, record);
    PutNumber(buffer, BufferHeader, 4);
    PutNumber(buffer, payload.size(), 4);
    buffer += payload;
    PutNumber(buffer, BufferTrailer, 4);
    return buffer;
}

struct Reader {
    std::string_view bytes;

    std::string_view Take(size_t size) {
        // The reads all pass through here, so this one check keeps them inside the current frame.
        if (size > bytes.size()) throw RecordError(L"the record ends too early");
        std::string_view taken = bytes.substr(0, size);
        bytes.remove_prefix(size);
        return taken;
    }

    uint64_t Number(size_t size) {
        // Starting from zero leaves the upper bytes clear when fewer than eight are read.
        uint64_t number = 0;
        std::memcpy(&number, Take(size).data(), size);
        return number;
    }

    size_t Count() {
        constexpr size_t sizes[] = {1, 2, 4, 5};
        // Peeks at the first byte without taking it. On empty input kind 0 makes Number ask for
        // one byte, which throws.
        int kind = bytes.empty() ? 0 : bytes.front() & 3;
        uint64_t count = Number(sizes[kind]);
        return kind == 3 ? count >> 8 : count >> 2;
    }

    std::wstring Text(size_t unitSize) {
        // The whole text is taken before the loop, so a count that is too large fails before
        // anything is built.
        Reader units{Take(Count() * unitSize)};
        std::wstring text;
        while (!units.bytes.empty()) text += wchar_t(units.Number(unitSize));
        return text;
    }

    void Fields(const Schema& schema, size_t count, int encoding, std::vector<Value>& values) {
        if (schema.base) {
            // With encoding 2 the base has a frame of its own. Both ways fill the same vector:
            // with 3 base fields out of 5, the base sets 0 to 2 and the loop below 3 and 4.
            if (encoding == 2) Frame(*schema.base, schema.baseFields, values);
            else Fields(*schema.base, schema.baseFields, encoding, values);
        }
        for (size_t i = schema.baseFields; i < count; ++i) values[i] = FieldValue(schema.fields[i]);
    }

    // What a frame holds beyond its fields comes from a newer service and is skipped.
    void Frame(const Schema& schema, size_t count, std::vector<Value>& values) {
        uint64_t header = Number(4);
        // The kind must match, while the version in bits 8 to 15 is not looked at.
        if (header >> 16 != schema.magic) throw RecordError(L"the record is of another kind");
        Reader{Take(Number(4))}.Fields(schema, count, header & 0xFF, values);
    }

    Record Nested(const Schema& schema) {
        Record record(schema);
        Frame(schema, schema.fields.size(), record.values);
        return record;
    }

    Value FieldValue(const Field& field) {
        switch (field.kind) {
        case Field::Number: return Number(field.size) & field.mask;
        case Field::Text: return Text(2);
        case Field::Bytes: return Text(1);
        case Field::Nested: return Nested(*field.record);
        case Field::List: break;
        }
        std::vector<Record> records;
        // Each element takes at least eight bytes for its frame, so a count beyond the data ends
        // in an exception, not an endless loop.
        for (uint64_t left = Number(4); left > 0; --left) records.push_back(Nested(*field.record));
        return records;
    }
};

Record FromBuffer(const Schema& schema, std::string_view buffer) {
    Reader reader{buffer};
    if (reader.Number(4) != BufferHeader) throw RecordError(L"the buffer has no header");
    Reader payload{reader.Take(reader.Number(4))};
    // The trailer is checked before the payload is decoded. A payload of 20 bytes makes a buffer
    // of 32, and bytes after the trailer are ignored.
    if (reader.Number(4) != BufferTrailer) throw RecordError(L"the buffer has no end");
    return payload.Nested(schema);
}

}
