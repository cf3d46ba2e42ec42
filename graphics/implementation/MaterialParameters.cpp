#include "graphics/implementation/MaterialParameters.h"

#include "base/Exception.h"

#include <algorithm>

namespace Kesk::Graphics {

int MaterialParameters::Find(std::string_view name) const {
    int found = -1;
    ForEach([&](int id, const Entry& entry) {
        if (found < 0 && name == entry.name) found = id;
    });
    return found;
}

int MaterialParameters::GetID(int size, Type type, std::string_view name) {
    Entry entry = {size, {}, type};
    name.copy(entry.name, sizeof entry.name - 1);
    int id = Find(entry.name);
    if (id < 0) {
        id = int(bytes.size());
        bytes.resize(id + sizeof entry + size);
        std::memcpy(&bytes[id], &entry, sizeof entry);
    } else if (GetEntry(id).size != size) throw Fail(L"cannot set array to different size after initial set");
    return id;
}

void MaterialParameters::SetValue(int id, const void* value, size_t size) {
    std::memcpy(bytes.data() + id + sizeof(Entry), value, std::min<size_t>(size, GetEntry(id).size));
}

uint32_t MaterialParameters::GetSlot(int id) const {
    uint32_t slot;
    std::memcpy(&slot, GetValue(id), sizeof slot);
    return slot;
}

void MaterialParameters::SetTexture(int id, com_ptr<ITexture> texture) {
    if (!GetSlot(id)) {
        textures.emplace_back();
        Set(id, uint32_t(textures.size()));
    }
    textures[GetSlot(id) - 1] = std::move(texture);
}

ITexture* MaterialParameters::GetTexture(int id) const {
    uint32_t slot = GetSlot(id);
    return slot ? textures[slot - 1].Get() : nullptr;
}

void MaterialParameters::SetMatrixPointers(int id, const Math::Matrix4* const* list) {
    int count = GetEntry(id).size / 4;
    if (!GetSlot(id)) {
        Set(id, uint32_t(matrices.size()) + 1);
        matrices.resize(matrices.size() + count);
    }
    std::copy_n(list, count, &matrices[GetSlot(id) - 1]);
}

const Math::Matrix4* const* MaterialParameters::GetMatrixPointers(int id) const {
    uint32_t slot = GetSlot(id);
    return slot ? &matrices[slot - 1] : nullptr;
}

}
