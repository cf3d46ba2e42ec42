#pragma once

#include "Info/Loader.h"
#include "Info/Name.h"
#include "runtime/resource/Resource.h"

namespace Kesk::Vorxen::Database {

// What a record names, by hash when it tells no text.
struct Reference {
    uint32_t hash;
    std::wstring text;

    Reference(const Info::Name& name) : hash(name.hash), text(name.text) {}
    Reference(const std::wstring& name) : Reference(Info::Name(name)) {}
    Reference(uint32_t hash) : hash(hash), text(std::to_wstring(hash)) {}
};

// The base of the checks: loads from XML and collects what can't be read and what is named but isn't there.
class ReferenceChecker {
public:
    std::vector<std::wstring> problems;

protected:
    ReferenceChecker() { load.problems = &problems; }

    // What the next problems are about.
    void At(const std::wstring& newFile, const std::wstring& newRecord) {
        file = newFile;
        record = newRecord;
    }

    void Need(bool there, const wchar_t* what, const Reference& name) {
        if (!there) problems.push_back(Format(L"%s: %s: there is no %s %s", file, record, what, name.text));
    }

    void NeedKey(uint32_t key, const Reference& name) {
        Need(key == name.hash, L"record of this name under the key", key);
    }

    void NeedFile(const std::wstring& name) {
        Need(name.empty() || Resource::ResourceInstance().Exists(name), L"file", name);
    }

    Loader load{Loader::Xml};

private:
    std::wstring file, record;
};

}
