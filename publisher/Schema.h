#pragma once

#include <cstdint>
#include <string>
#include <vector>

namespace Kesk::Vorxen::GarnoManager {

struct Schema;

struct Field {
    enum Kind { Number, Text, Bytes, Nested, List };

    std::string name;
    Kind kind = Number;
    uint32_t size = 0; // the bytes of a number, or the room for a text with its closing zero
    uint64_t mask = 0; // the bits of a number that count
    uint64_t preset = 0;
    const Schema* record = nullptr;
};

// The form of a request, reply or event, or of a record inside them.
struct Schema {
    std::string name;
    uint32_t code = 0; // of a function or event
    uint16_t magic = 0;
    uint8_t version = 1;
    const Schema* base = nullptr;
    std::vector<Field> fields;
    size_t baseFields = 0;      // how many of them come from the base
    size_t inheritedFields = 0; // how many of them a derived record takes over
};

// "LoginAuth" is what the function sends, "LoginAuthReply" what comes back.
const Schema& FindSchema(std::string_view name);

// Null for an unknown code.
const Schema* FindEvent(uint32_t code);

}
