#pragma once

#include "base/serializer/BinaryStream.h"

namespace Kesk::Tests {

// The stored form of a record, to compare all of it.
template <class T> std::vector<std::byte> Store(const T& record) {
    Serializer::BinaryStreamWriter writer;
    writer.Write(L"record", record);
    return {writer.Bytes().begin(), writer.Bytes().end()};
}

}
