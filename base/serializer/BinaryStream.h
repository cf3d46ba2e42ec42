#pragma once

#include "base/serializer/Stream.h"

namespace Kesk::Serializer {

// Records as bare values in a row, for ".b" files. Where the file is named, locators lead from there to the same place.
class BinaryStreamWriter : public Stream {
public:
    explicit BinaryStreamWriter(Locator file = {}) : Stream(false, Layout::Cache), file(std::move(file)) {}

    std::span<const std::byte> Bytes() const { return {bytes.data(), GetPosition()}; }

    // Where the next record begins, for index files.
    size_t GetPosition() const { return position - bytes.data(); }

private:
    void MakeRoom(size_t size, const wchar_t*) override {
        size_t used = GetPosition();
        bytes.resize(2 * (used + size));
        position = bytes.data() + used;
        end = bytes.data() + bytes.size();
    }

    const Locator& Source() const override { return file; }

    Locator file;
    std::vector<std::byte> bytes;
};

// Reads records from bytes that stay in place; locators are relative to the source.
class BinaryStreamReader : public Stream {
public:
    explicit BinaryStreamReader(std::span<const std::byte> bytes, Locator source = {})
        : Stream(true, Layout::Cache, {const_cast<std::byte*>(bytes.data()), bytes.size()}), source(std::move(source)) {
    }

    size_t BytesLeft() const { return end - position; }

private:
    const Locator& Source() const override { return source; }

    Locator source;
};

}
