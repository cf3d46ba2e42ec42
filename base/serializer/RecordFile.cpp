/*
 * Chooses between binary and XML by the file name's ending, for reading and writing alike, so
 * callers see only a Stream. Saving builds all the bytes in memory first; if the write function
 * throws, the old file is still untouched.
 */
#include "base/serializer/RecordFile.h"

#include "base/serializer/BinaryStream.h"
#include "base/serializer/XmlStream.h"

namespace Kesk::Serializer {

static bool IsBinary(const std::wstring& name) {
    std::wstring extension = Locator(name).GetExtension();
    return StringUtil::EqualNoCase(extension, BinaryExtension) || StringUtil::EqualNoCase(extension, L".sbf");
}

std::unique_ptr<Stream> MakeReader(std::string bytes, const std::wstring& name) {
    struct Owner {
        std::string bytes;
    };
    // Bases are built in the order they are listed. Owner comes first, so the bytes are in their
    // final place before the reader points into them, and they go only after it.
    struct BinaryFileReader : Owner, BinaryStreamReader {
        BinaryFileReader(std::string bytes, const std::wstring& name)
            : Owner(std::move(bytes)), BinaryStreamReader(std::as_bytes(std::span(this->bytes)), name) {}
    };
    if (IsBinary(name)) return std::make_unique<BinaryFileReader>(std::move(bytes), name);
    return std::make_unique<XmlStreamReader>(bytes, name);
}

static std::string Store(const std::wstring& path, const std::function<void(Stream&)>& write) {
    if (IsBinary(path)) {
        BinaryStreamWriter writer;
        write(writer);
        return std::string(StringUtil::AsText(writer.Bytes()));
    }
    XmlStreamWriter writer;
    write(writer);
    return writer.Text();
}

void SaveRecords(const std::wstring& path, const std::function<void(Stream&)>& write) {
    FileIO::SaveUserFile(path, Store(path, write));
}

void KeepRecords(const std::wstring& path, const std::function<void(Stream&)>& write) {
    FileIO::KeepUserFile(path, Store(path, write));
}

}
