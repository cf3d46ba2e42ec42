#pragma once

#include "Info/CacheFile.h"
#include "base/Find.h"

#include <deque>
#include <unordered_map>

namespace Kesk::Vorxen::Database {

// What a look-up asks for: a record's name, its hash or another number.
struct NameHash {
    uint32_t value;

    template <std::integral T> NameHash(T value) : value(uint32_t(value)) {}
    NameHash(std::wstring_view name) : value(StringUtil::Hash(name)) {}
    NameHash(const std::wstring& name) : value(StringUtil::Hash(name)) {}
    NameHash(const wchar_t* name) : value(StringUtil::Hash(name)) {}
};

// Records by key, stored as a map. With an index, each record is read from its cache when it is first asked for.
template <class K, class R> class Table {
public:
    using Stored = std::map<K, R>;
    using Index = std::map<uint32_t, FilePosData>; // by name hash

    Table() = default;
    Table(Table&&) = default;
    Table& operator=(Table&&) = default;
    explicit Table(Stored&& all) : records(std::move(all)) {
        for (auto& [key, record] : records) found.try_emplace(NameHash(key).value, &record);
    }
    Table(std::shared_ptr<CacheFile> cache, Index&& index)
        : cache(std::move(cache)), index(std::move(index)), readRecord(ReadRecord) {}
    explicit operator const Stored&() const { return records; }

    // The record or null.
    R* Find(NameHash key) {
        if (R** known = Kesk::Find(found, key.value)) return *known;
        return readRecord ? readRecord(*this, key.value) : nullptr;
    }
    const R* Find(NameHash key) const { return const_cast<Table*>(this)->Find(key); }

    // Replaces the record that has this key.
    R& Put(K key, R&& record) {
        R& place = records[key] = std::move(record);
        found[NameHash(key).value] = &place;
        return place;
    }

    // The next look-up reads the record again; without an index there is none.
    bool Remove(NameHash key) { return found.erase(key.value); }

    // Forgets what was read one by one. It stays in memory until the next time, for those who still point to it.
    void Clear() {
        if (!cache) return;
        former = std::exchange(read, {});
        found.clear();
    }

    // What was read as a whole, by key.
    auto begin() { return records.begin(); }
    auto end() { return records.end(); }
    auto begin() const { return records.begin(); }
    auto end() const { return records.end(); }
    size_t size() const { return records.size(); }

private:
    static R* ReadRecord(Table& table, uint32_t hash) {
        const FilePosData* place = Kesk::Find(table.index, hash);
        if (!place) return nullptr;
        auto reader = table.cache->OpenReader(*place);
        return table.found[hash] = &table.read.emplace_back(reader->template Read<R>(L"value"));
    }

    Stored records;
    std::unordered_map<uint32_t, R*> found;

    std::shared_ptr<CacheFile> cache;
    Index index;
    std::deque<R> read, former;
    R* (*readRecord)(Table&, uint32_t hash) = nullptr; // a pointer, so that who looks up need not compile the reading
};

}
