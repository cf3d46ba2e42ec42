/*
 * Finds files by name below an ordered list of folders, where the first that has a file wins, and
 * tells listeners of changes and progress. Reading, opening and searching share one way of
 * normalizing names, so none of them leaves the folders by "..". The registry passes its calls on
 * to every cache it knows.
 */
#include "runtime/resource/Resource.h"

#include "base/Locator.h"
#include "base/serializer/RecordFile.h"

#include <algorithm>
#include <filesystem>
#include <set>

namespace Kesk::Resource {

void CacheRegistry::Update() {
    for (ICache* cache : caches) cache->Update();
}

void CacheRegistry::FreeAll(uint32_t mask, uint32_t value) {
    for (ICache* cache : caches) cache->Free(mask, value);
}

void CacheRegistry::SetFlags(uint32_t matchMask, uint32_t matchValue, uint32_t setMask, uint32_t setValue) {
    for (ICache* cache : caches) cache->SetFlags(matchMask, matchValue, setMask, setValue);
}

// The file's name below a root, without "." and ".."; empty when it leads out.
static std::wstring Normalize(const std::wstring& name) {
    std::filesystem::path path(StringUtil::ToUtf8(Locator(name).GetFilePath()));
    // "/Skill/./Old/../a.xml" becomes "Skill/a.xml". A ".." that is still in front after this has
    // nothing left to cancel it, so the name leads out.
    path = path.relative_path().lexically_normal();
    return path.begin() != path.end() && *path.begin() == ".." ? L"" : StringUtil::FromUtf8(path.string());
}

// The first root keeps its rank, and a new folder goes before those added earlier: "." and "Data"
// become ".", "Patch", "Data". The list must already have its first entry.
void Library::AddSearchPath(const std::wstring& folder) { roots.insert(roots.begin() + 1, folder); }

static std::wstring FindBelow(std::span<const std::wstring> folders, const std::wstring& name) {
    std::wstring normal = Normalize(name);
    if (normal.empty()) return {};
    for (const std::wstring& folder : folders)
        if (std::wstring path = folder + L'/' + normal; FileIO::Exists(path)) return path;
    return {};
}

std::wstring Library::FindPath(const std::wstring& name) const { return FindBelow(roots, name); }

// The shipped file whose place one in the working directory takes. That may be a data root itself.
std::wstring Library::FindReplaced(const std::wstring& name) const {
    std::span folders(roots);
    std::wstring own = FindBelow(folders.first(1), name), shipped = FindBelow(folders.subspan(1), name);
    std::error_code ignored;
    // Files are compared by identity, not by path, so a link to the shipped file replaces nothing.
    // If the comparison fails, they count as different.
    bool same = own.empty() || shipped.empty() ||
                std::filesystem::equivalent(FileIO::ResolvePath(own), FileIO::ResolvePath(shipped), ignored);
    return same ? L"" : shipped;
}

std::string Library::Read(const std::wstring& name) const {
    std::wstring path = FindPath(name);
    if (!path.empty()) return FileIO::ReadWholeFile(path);
    Log(Level::Error, L"Resource not found, name=%s", name);
    throw ResourceNotFoundException(L"Resource not found", name);
}

std::string Library::ReadIfPossible(const std::wstring& name) const {
    // Only file errors turn into an empty string, which a caller can't tell from an empty file;
    // other exceptions pass through.
    try {
        return Read(name);
    } catch (const FileIO::FileException&) { return {}; } // logged already
}

std::unique_ptr<Stream> Library::OpenReader(const std::wstring& name) const {
    std::wstring binary = Locator(name).GetFilePathNoExtension() + Serializer::BinaryExtension;
    // The binary form is a substitute for a missing file and never goes before one that exists.
    const std::wstring& existing = !Exists(name) && Exists(binary) ? binary : name;
    return Serializer::MakeReader(Read(existing), existing);
}

// When reading breaks off in the middle, what the function has already stored remains, so false
// doesn't mean that nothing was read.
bool Library::TryRecords(const std::wstring& name, const std::function<void(Stream&)>& fields) const {
    try {
        fields(*OpenReader(name));
        return true;
    } catch (const Exception& error) {
        Log(Level::Fallback, L"%s is left out: %s", name, error.What());
        return false;
    }
}

std::vector<std::wstring> Library::GetFiles(const std::wstring& folder) const {
    // A name found below several roots is listed once, and Read then takes it from the first of
    // them. The set also sorts the names. Folders within the folder aren't searched.
    std::set<std::wstring> names;
    std::wstring normal = Normalize(folder);
    if (normal.empty()) return {};
    for (const std::wstring& root : roots) {
        // With an error code, a root that lacks the folder gives an empty listing instead of an
        // exception.
        std::error_code missing;
        std::string path = FileIO::ResolvePath(root + L'/' + normal);
        for (const auto& entry : std::filesystem::directory_iterator(path, missing))
            if (entry.is_regular_file())
                names.insert(folder + L'/' + StringUtil::FromUtf8(entry.path().filename().string()));
    }
    return {names.begin(), names.end()};
}

std::wstring Library::GetCanonicalName(const std::wstring& name) const {
    if (name.starts_with(L'|')) return name;
    // Without a bar this is the name's length, so the part appended below is empty. What follows a
    // bar keeps its case.
    size_t bar = std::min(name.find(L'|'), name.size());
    return StringUtil::ToLower(Normalize(name)) + name.substr(bar);
}

void Library::NotifyChanged(const std::wstring& name) {
    std::wstring canonical = GetCanonicalName(name);
    // The loop runs over a copy, so a listener may join or leave meanwhile. One that is removed
    // during the round is still called in it and must live that long.
    for (IEventListener* listener : std::vector(listeners)) listener->OnResourceChanged(canonical);
}

void Library::NotifyProgress() {
    for (IEventListener* listener : std::vector(listeners)) listener->OnProgress();
}

Library& ResourceInstance() {
    static Library& library = *new Library; // caches unregister until the very end
    return library;
}

}
