/*
 * Tests two keyed stores: the resource cache, through a fixture that counts its loads, and the
 * parameter block of a material, with a stub texture whose references can be counted. The cache
 * loads through a callback, which adds the new resource to the cache the fixture points at. A test
 * therefore calls Make, sets that pointer, and calls Get after that. What it keeps in a com_ptr
 * counts as used and what it drops at once doesn't, which decides what an update or a Free
 * removes.
 */
#include "graphics/Resource/Cache.h"
#include "graphics/implementation/MaterialParameters.h"
#include "tests/support/Support.h"

#include <gtest/gtest.h>

namespace Kesk::Resource {

using Thing = CachedResource;

class CacheTest : public testing::Test {
protected:
    Cache<Thing> Make(Cache<Thing>::Policy policy) {
        return {L"Things", policy, [this](const std::wstring& key) {
                    // Counts failed loads too. For "missing" nothing is added, so the Get that
                    // asked finds no entry afterwards and throws.
                    ++loads;
                    if (key != L"missing") cache->Add(key, MakeCounted<Thing>());
                }};
    }

    int loads = 0;
    // Must point at the cache under test before its first Get, as the loading callback writes
    // through it.
    Cache<Thing>* cache = nullptr;
};

TEST_F(CacheTest, LoadsAResourceOnceUntilItsFileChanges) {
    Cache<Thing> things = Make(Cache<Thing>::Permanent);
    cache = &things;
    com_ptr<Thing> first = things.Get(L"Some\\File.xml");
    // Case and the kind of slash don't make another key, so this finds the first entry and loads
    // stays at 1.
    EXPECT_EQ(things.Get(L"some/file.XML"), first);
    EXPECT_EQ(loads, 1);
    ResourceInstance().NotifyChanged(L"Some/File.xml");
    // The old resource is still held by first, so its address can't be reused and a different
    // pointer proves a second load.
    EXPECT_FALSE(things.Get(L"some/file.xml") == first);
    EXPECT_EQ(loads, 2);
    EXPECT_THROW(things.Get(L"missing"), Exception);
    EXPECT_FALSE(things.Find(L"missing"));
    EXPECT_THROW(things.Add(L"again", first), Exception) << "a resource stands in a cache once";
}

TEST_F(CacheTest, FreesWhatNobodyUses) {
    using Things = Cache<Thing>;
    // Every case begins with two entries, "held" and "free", and alive is how many are left after
    // act. "held" survives even Free(0, 0), whose empty mask matches all entries.
    struct {
        Things::Policy policy;
        void (*act)(Things& things);
        int alive;
    } cases[] = {
        {Things::Permanent, [](Things&) { ResourceInstance().Update(); }, 2},
        {Things::Transient, [](Things&) { ResourceInstance().Update(); }, 1},
        {Things::Permanent, [](Things& things) { things.Free(Things::IsUsed, 0); }, 1},
        {Things::Permanent, [](Things& things) { things.Free(0, 0); }, 1},
        {Things::Permanent,
            [](Things& things) {
                things.SetFlags(Things::IsUsed, 0, 1, 1); // marks what is unused, and keeps it
                // Asks for entries whose bit 1 is clear. "free" now has that bit and doesn't
                // match, while "held" matches but is in use, so both stay.
                things.Free(1, 0);
            },
            2},
    };
    for (const auto& [policy, act, alive] : cases) {
        Things things = Make(policy);
        cache = &things;
        com_ptr<Thing> held = things.Get(L"held");
        // The returned pointer dies at the end of this statement, which leaves the resource to the
        // cache alone.
        things.Get(L"free");
        act(things);
        int count = 0;
        things.ForEachAlive([&](Thing&) { ++count; });
        EXPECT_EQ(count, alive) << &alive - &cases[0].alive;
    }
}

TEST_F(CacheTest, ShowsItsEntries) {
    using Things = Cache<Thing>;
    Things things = Make(Things::Permanent);
    cache = &things;
    com_ptr<Thing> held = things.Get(L"held");
    things.Get(L"free");
    things.Add(L"added", MakeCounted<Thing>());
    std::vector<std::pair<std::wstring, uint32_t>> seen;
    things.Visit([&](const std::wstring& key, uint32_t flags, Thing&) { seen.emplace_back(key, flags); });
    // The entries come sorted by key, not in the order they were added. Get leaves WasUsed behind,
    // a plain Add doesn't, and IsUsed shows for the one still held outside.
    EXPECT_EQ(
        seen, (decltype(seen){{L"added", 0}, {L"free", Things::WasUsed}, {L"held", Things::WasUsed | Things::IsUsed}}));
}

TEST_F(CacheTest, LetsAResourceOutliveItsCache) {
    com_ptr<Thing> held;
    Tests::LogLines log;
    {
        Cache<Thing> things = Make(Cache<Thing>::Permanent);
        cache = &things;
        held = things.Get(L"held");
    }
    // The end of the inner scope has destroyed the cache, which reports by name what others still
    // hold.
    EXPECT_EQ(log.Count(L"unfreed resources, count=1"), 1);
    EXPECT_EQ(log.Count(L"Unfreed:'held'"), 1);
    held.Reset(); // must not reach the cache
}

}

namespace Kesk::Graphics {

TEST(MaterialParameters, KeepsValuesInOneBlock) {
    using Type = MaterialParameters::Type;
    // Needs no device, since the table is tested for how it keeps references and not for what a
    // texture contains.
    struct Picture : ITexture {
        LockInfo Lock(int, bool) override { return {}; }
        void Unlock(int) override {}
        const Info& GetInfo() const override { return info; }
        int GetLevelCount() const override { return 1; }
        void GenerateMipSubLevels() override {}
        void Recreate(const Info&) override {}
        void Recreate() override {}
        IDirect3DTexture9& GetD3DTexture() const override { throw Exception(L"none"); }
        bool Save(const std::wstring&) override { return false; }
        Info info;
    };
    MaterialParameters table;
    EXPECT_EQ(table.GetID(4, Type::Texture, "diffuse_tex"), 0);
    EXPECT_EQ(table.GetID(8, Type::Float2, "size"), 76);
    EXPECT_EQ(table.GetID(4, Type::Float, "diffuse_tex"), 0) << "the type of a known one doesn't matter";
    // The name is known with 4 bytes, so asking for 8 under it is refused.
    EXPECT_THROW(table.GetID(8, Type::Texture, "diffuse_tex"), Exception);
    EXPECT_EQ(table.Find("other"), -1);
    std::string longName(100, 'n');
    EXPECT_EQ(table.GetID(4, Type::Int, longName), table.GetID(4, Type::Int, longName));

    com_ptr<Picture> picture = MakeCounted<Picture>();
    table.SetTexture(0, picture);
    table.Set(76, Math::Vector2{1, 2});
    {
        MaterialParameters copy = table;
        // The three are picture, table and copy.
        EXPECT_EQ(picture->GetRefCount(), 3);
        copy.SetTexture(0, {});
        EXPECT_EQ(table.GetTexture(0), picture.Get()) << "copies are independent";
        Math::Vector2 size;
        std::memcpy(&size, copy.GetValue(76), sizeof size);
        EXPECT_EQ(size, (Math::Vector2{1, 2}));
    }
    // The copy gave up its reference when its texture was cleared, so its end must not release the
    // picture again.
    EXPECT_EQ(picture->GetRefCount(), 2);

    const Math::Matrix4 matrices[2];
    const Math::Matrix4* list[] = {&matrices[0], &matrices[1]};
    int id = table.GetID(8, Type::MatrixPointers, "bones");
    table.SetMatrixPointers(id, list);
    // The table keeps the addresses and not the matrices, so these have to live as long as the
    // list is used.
    EXPECT_EQ(table.GetMatrixPointers(id)[1], &matrices[1]);
}

}
