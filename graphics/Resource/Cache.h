#pragma once

#include "base/fileio/DamagedFile.h"
#include "graphics/Resource/CachedResource.h"
#include "runtime/resource/Resource.h"

#include <functional>
#include <map>

namespace Kesk::Resource {

// Named resources, each loaded when it is first asked for and again after its file changed. What nobody else uses goes
// with the next Update of a transient cache, else only when it is freed.
template <class T> class Cache : public ICache, private IEventListener {
public:
    // Adds what the key stands for, if anything.
    using Loader = std::function<void(const std::wstring& key)>;

    // The key under which a name is kept.
    using KeyRule = std::function<std::wstring(const std::wstring& name)>;

    enum Policy { Permanent, Transient };

    // Bits of an entry's flags; the others belong to the callers of SetFlags.
    enum Flag : uint32_t { WasUsed = 2, IsUsed = 4 };

    Cache(std::wstring name, Policy policy, Loader load, KeyRule makeKey = CanonicalName)
        : name(std::move(name)), policy(policy), load(std::move(load)), makeKey(std::move(makeKey)) {
        ResourceInstance().AddListener(*this);
        ResourceInstance().GetCacheRegistry().RegisterCache(*this);
    }

    Cache(const Cache&) = delete;

    ~Cache() override {
        entries.clear();
        ResourceInstance().GetCacheRegistry().UnregisterCache(*this);
        ResourceInstance().RemoveListener(*this);
        if (alive->names.empty()) return;
        Log(Level::Info, L"shutting down %s but unfreed resources, count=%d", name, alive->names.size());
        for (const auto& [resource, name] : alive->names) Log(Level::Info, L"Unfreed:'%s'", name);
    }

    com_ptr<T> Get(const std::wstring& name) {
        com_ptr<T> found = Find(name);
        if (!found) throw Fail<FileIO::DamagedFileException>(L"cannot find resource, name=%s", name);
        return found;
    }

    // Null when there is no such resource.
    com_ptr<T> Find(const std::wstring& name) {
        std::wstring key = makeKey(name);
        auto found = entries.find(key);
        if (found == entries.end()) {
            Log(Level::Info, L"Cache miss '%s'=>'%s'", name, key);
            load(key);
            found = entries.find(key);
            if (found == entries.end()) return {};
        }
        found->second.flags |= WasUsed;
        return found->second.resource;
    }

    // The key is the name itself; an earlier resource makes room.
    void Add(const std::wstring& name, com_ptr<T> resource) {
        if (alive->names.contains(resource.Get())) throw Fail(L"resource already registered to the system");
        resource->SetBeacon(MakeCounted<Beacon>(alive, resource.Get()));
        alive->names[resource.Get()] = name;
        auto [entry, isNew] = entries.try_emplace(name);
        if (!isNew) Log(Level::Info, L"Resource already exists, name=%s, replacing it with the new one", name);
        entry->second.resource = std::move(resource);
    }

    // Every resource that still exists, also when the cache has let go of it.
    template <class F> void ForEachAlive(F f) const {
        for (const auto& [resource, name] : alive->names) f(*resource);
    }

    // Calls with each entry's key, flags and resource, in the order of the keys.
    template <class F> void Visit(F visit) const {
        for (const auto& [key, entry] : entries) visit(key, GetFlags(entry), *entry.resource);
    }

    void Update() override {
        if (policy == Transient) Free(IsUsed, 0);
    }

    void Free(uint32_t mask, uint32_t value) override {
        std::erase_if(entries, [&](auto& entry) { return (mask & value) == (mask & GetFlags(entry.second)); });
    }

    void SetFlags(uint32_t matchMask, uint32_t matchValue, uint32_t setMask, uint32_t setValue) override {
        for (auto& [key, entry] : entries)
            if ((matchMask & matchValue) == (matchMask & GetFlags(entry)))
                entry.flags = (setMask & setValue) | (entry.flags & ~setMask);
    }

    static std::wstring CanonicalName(const std::wstring& name) { return ResourceInstance().GetCanonicalName(name); }

private:
    struct Entry {
        com_ptr<T> resource;
        uint32_t flags = 0;
    };

    // The names of all resources of the cache that exist; outlives the cache when they do.
    struct Alive : ReferenceCounted {
        std::map<T*, std::wstring> names;
    };

    struct Beacon : ReferenceCounted {
        Beacon(com_ptr<Alive> alive, T* resource) : alive(std::move(alive)), resource(resource) {}
        ~Beacon() override { alive->names.erase(resource); }

        com_ptr<Alive> alive;
        T* resource;
    };

    static uint32_t GetFlags(const Entry& entry) {
        return entry.resource->GetRefCount() > 1 ? entry.flags | IsUsed : entry.flags & ~IsUsed;
    }

    void OnResourceChanged(const std::wstring& name) override {
        if (entries.erase(name)) Log(Level::Trace, L"resource invalidated=%s", name);
    }

    std::wstring name;
    Policy policy;
    Loader load;
    KeyRule makeKey;
    std::map<std::wstring, Entry> entries;
    com_ptr<Alive> alive = MakeCounted<Alive>();
};

}
