#pragma once

#include "graphics/ITexture.h"

#include <cstring>
#include <string_view>
#include <vector>

namespace Kesk::Math {
struct Matrix4;
}

namespace Kesk::Graphics {

// Named values for an effect. Materials, single draws and the whole frame each have such a table.
// It is one block of bytes; an entry's ID is its offset. Textures and matrices stand in it as indexes.
class MaterialParameters {
public:
    enum class Type : int32_t { None, Int, Float, Float2, Float3, Float4, Matrix, Texture = 8, MatrixPointers };

    struct Entry {
        int32_t size;
        char name[64];
        Type type;
    };

    // Finds or appends an entry, whose value is zero at first.
    int GetID(int size, Type type, std::string_view name);

    // -1 when there is none.
    int Find(std::string_view name) const;

    // As much as the entry has room for.
    void SetValue(int id, const void* value, size_t size);
    template <class T> void Set(int id, const T& value) { SetValue(id, &value, sizeof value); }
    void SetTexture(int id, com_ptr<ITexture> texture);

    // One for each four bytes of the entry; the matrices stay with the caller. Unused by the game.
    void SetMatrixPointers(int id, const Math::Matrix4* const* list);

    // Keeps its memory for the next values.
    void Clear() {
        bytes.clear();
        textures.clear();
        matrices.clear();
    }

    Entry GetEntry(int id) const {
        Entry entry;
        std::memcpy(&entry, &bytes[id], sizeof entry);
        return entry;
    }

    const std::byte* GetValue(int id) const { return bytes.data() + id + sizeof(Entry); }
    ITexture* GetTexture(int id) const;
    const Math::Matrix4* const* GetMatrixPointers(int id) const;

    // Calls f(id, entry) in order.
    template <class F> void ForEach(F f) const {
        for (size_t id = 0; id < bytes.size();) {
            Entry entry = GetEntry(int(id));
            f(int(id), entry);
            id += sizeof entry + entry.size;
        }
    }

private:
    // The index in an entry's first four bytes, from 1.
    uint32_t GetSlot(int id) const;

    std::vector<std::byte> bytes;
    std::vector<com_ptr<ITexture>> textures;
    std::vector<const Math::Matrix4*> matrices;
};

}
