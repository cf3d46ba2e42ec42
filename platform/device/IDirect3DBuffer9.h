#pragma once

#include "base/com_ptr.h"

#include <cstdint>

namespace Kesk {

class GlContext;

// Vertices or 16-bit indices in the device's memory.
class IDirect3DBuffer9 : public ReferenceCounted {
public:
    int GetSize() const { return size; }

    // Discarding gives fresh memory at once; without overwriting, the caller keeps off what draws still read.
    // Null when the range lies outside.
    void* Lock(int offset, int bytes, uint32_t flags = 0);

    void Unlock();

private:
    friend class IDirect3DDevice9;

    IDirect3DBuffer9(const com_ptr<GlContext>& context, int size, uint32_t usage);
    ~IDirect3DBuffer9() override;

    com_ptr<GlContext> context;
    int size;
    uint32_t buffer = 0;
};

}
