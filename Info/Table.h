#pragma once

#include "Info/CacheIndex.h"
#include "base/serializer/BinaryStream.h"

#include <deque>
#include <memory>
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

    Table() = default;
    explicit Table(Stored&& all) : records(std::move(all)) {
        for (auto& [key, record] : records) found.try_emplace(NameHash(key).value, &record);
    }
    explicit Table(std::unique_ptr<CacheIndex> index) : index(std::move(index)) {}
    explicit operator const Stored&() const { return records; }

    // The record or null.
    R* Find(NameHash key) {
        auto place = found.find(key.value);
        if (place != found.end()) return place->second;
        return index ? Read(key.value) : nullptr;
    }

    // Replaces the record that has this key.
    R& Put(const K& key, R&& record) {
        R& place = records[key] = std::move(record);
        found[NameHash(key).value] = &place;
        return place;
    }

    // The next look-up reads the record again; without an index there is none.
    bool Remove(NameHash key) { return found.erase(key.value); }

    // Forgets what was read one by one. It stays in memory until the next time, for those who still point to it.
    void Clear() {
        if (!index) return;
        former = std::exchange(read, {});
        found.clear();
    }

    // What was read as a whole, by key.
    auto begin() { return records.begin(); }
    auto end() { return records.end(); }
    size_t size() const { return records.size(); }

private:
    R* Read(uint32_t hash) {
        std::vector<std::byte> bytes = index->Read(hash);
        if (bytes.empty()) return nullptr;
        Serializer::BinaryStreamReader reader(bytes, index->source);
        return found[hash] = &read.emplace_back(reader.Read<R>(L"value"));
    }

    Stored records;
    std::unordered_map<uint32_t, R*> found;
    std::unique_ptr<CacheIndex> index;
    std::deque<R> read, former;
};

}
