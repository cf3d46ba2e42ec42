#pragma once

#include "base/fileio/UserFile.h"
#include "base/serializer/Stream.h"

#include <functional>
#include <memory>
#include <optional>

namespace Kesk::Resource {

// `fileName` tells what is missing.
struct ResourceNotFoundException : FileIO::FileNotFoundException {
    using FileNotFoundException::FileNotFoundException;
};

// What the player reads where the game can't go on without them. The translations may be missing, too.
constexpr auto MissingFilesText =
    L"Some of the game's files are missing. Start the game from its own folder, or install it again.\n\n"
    L"게임 파일이 없습니다. 게임 폴더에서 실행하거나 다시 설치해 주세요.";

class IEventListener {
public:
    virtual ~IEventListener() = default;
    virtual void OnProgress() {}
    virtual void OnResourceChanged(const std::wstring& /*canonicalName*/) {}
};

// What the library asks of a resource cache.
class ICache {
public:
    virtual ~ICache() = default;
    virtual void Update() = 0;
    virtual void Free(uint32_t mask, uint32_t value) = 0;
    virtual void SetFlags(uint32_t matchMask, uint32_t matchValue, uint32_t setMask, uint32_t setValue) = 0;
};

class CacheRegistry {
public:
    void RegisterCache(ICache& cache) { caches.push_back(&cache); }
    void UnregisterCache(ICache& cache) { std::erase(caches, &cache); }

    void Update();

    // Mask 0 frees everything.
    void FreeAll(uint32_t mask, uint32_t value);
    void SetFlags(uint32_t matchMask, uint32_t matchValue, uint32_t setMask, uint32_t setValue);

private:
    std::vector<ICache*> caches;
};

// The data files, looked for in the working directory and then in the data roots, the newest root first. Names take
// either separator and any case; none leads out of the roots. Missing files throw ResourceNotFoundException.
class Library {
public:
    void AddSearchPath(const std::wstring& folder);

    // Where the file or folder lies on the disk; empty when there is none.
    std::wstring FindPath(const std::wstring& name) const;

    // Whether there is a file or folder of this name.
    bool Exists(const std::wstring& name) const { return !FindPath(name).empty(); }

    // A whole file.
    std::string Read(const std::wstring& name) const;

    // The same for a file that one can do without: empty, with a log line, when it can't be read.
    std::string ReadIfPossible(const std::wstring& name) const;

    // What `read` makes of a file's bytes. The player may have one of his own in the working directory; when that is
    // damaged, it is set aside and the shipped one holds.
    template <class Read> auto Load(const std::wstring& name, Read read) const {
        if (std::wstring shipped = FindReplaced(name); !shipped.empty()) {
            auto own = [&](std::string_view bytes) { return std::optional(read(bytes)); };
            if (auto result = FileIO::LoadUserFile(FindPath(name), own)) return std::move(*result);
            return read(FileIO::ReadWholeFile(shipped));
        }
        return read(this->Read(name));
    }

    // Where the shipped file lies behind one of the player's own; empty without such a one.
    std::wstring FindReplaced(const std::wstring& name) const;

    // The records of a file, XML or binary as its ending says:
    //     ResourceInstance().OpenReader(L"Display/StageInfo.xml")->Read<StageInfos>(L"StageInfos")
    std::unique_ptr<Stream> OpenReader(const std::wstring& name) const;

    // The same for what one can do without: a file that is missing or damaged costs what it describes, and a log line.
    bool TryRecords(const std::wstring& name, const std::function<void(Stream&)>& fields) const;
    template <class T> T TryRecord(const std::wstring& name, Serializer::Key key) const {
        T record{};
        return TryRecords(name, [&](Stream& f) { f(key, record); }) ? record : T{};
    }

    // The names of the files in a folder of any root, in order.
    std::vector<std::wstring> GetFiles(const std::wstring& folder) const;

    // One spelling for each resource. What stands behind a "|" is kept.
    std::wstring GetCanonicalName(const std::wstring& name) const;

    void AddListener(IEventListener& listener) { listeners.push_back(&listener); }
    void RemoveListener(IEventListener& listener) { std::erase(listeners, &listener); }

    // For who replaces a file while the program runs: tells the holders of what was made of it. Unused by the game.
    void NotifyChanged(const std::wstring& name);

    // Steps of a long load: set them, then notify.
    int done = 0, total = 0;
    void NotifyProgress();

    CacheRegistry& GetCacheRegistry() { return caches; }

    // Once per frame.
    void Update() { caches.Update(); }

private:
    std::vector<std::wstring> roots{L"."};
    std::vector<IEventListener*> listeners;
    CacheRegistry caches;
};

Library& ResourceInstance();

}
