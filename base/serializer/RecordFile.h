#pragma once

#include "base/fileio/UserFile.h"
#include "base/serializer/Stream.h"

#include <functional>
#include <memory>

// Records in files. The name's ending tells the form: ".b" and ".sbf" are binary, everything else is XML.
namespace Kesk::Serializer {

constexpr auto BinaryExtension = L".b";

// Reads from the bytes of the named file, which its locators are relative to.
std::unique_ptr<Stream> MakeReader(std::string bytes, const std::wstring& name);

// Replaces a user file: SaveRecords(L"Options.xml", [&](Stream& f) { f.Write(L"Options", options); });
void SaveRecords(const std::wstring& path, const std::function<void(Stream&)>& write);

// The same for a file that the program can do without: failure costs a log line.
void KeepRecords(const std::wstring& path, const std::function<void(Stream&)>& write);

// A record of a user file; a fresh one when the file is missing, damaged or doesn't hold it.
template <class T> T LoadRecord(const std::wstring& path, Key key) {
    return FileIO::LoadUserFile(path, [&](std::string_view bytes) {
        T record{};
        MakeReader(std::string(bytes), path)->Optional(key, record);
        return record;
    });
}

}
