/*
 * Keeps vertices or indices in an OpenGL buffer whose size is fixed at creation, and lends ranges
 * of it for writing. A caller fills memory between Lock and Unlock, and the buffer must be
 * unlocked before draws use it.
 */
#include "platform/device/IDirect3DBuffer9.h"

#include "platform/device/GlContext.h"

namespace Kesk {

// Bound only here, so that nothing else changes.
static constexpr GLenum Place = GL_COPY_WRITE_BUFFER;

IDirect3DBuffer9::IDirect3DBuffer9(const com_ptr<GlContext>& context, int size, uint32_t usage)
    : context(context), size(size) {
    glGenBuffers(1, &buffer);
    glBindBuffer(Place, buffer);
    glBufferData(Place, size, nullptr, usage & D3DUSAGE_DYNAMIC ? GL_STREAM_DRAW : GL_STATIC_DRAW);
}

IDirect3DBuffer9::~IDirect3DBuffer9() { context->DeleteObject(glDeleteBuffers, buffer); }

void* IDirect3DBuffer9::Lock(int offset, int bytes, uint32_t flags) {
    // Comparing with size - offset avoids an overflowing sum: of 100 bytes, 20 at offset 90 are
    // refused because only 10 remain.
    if (offset < 0 || bytes <= 0 || bytes > size - offset) return nullptr;
    GLbitfield access = GL_MAP_WRITE_BIT;
    if (flags & D3DLOCK_DISCARD) access |= GL_MAP_INVALIDATE_BUFFER_BIT;
    if (flags & D3DLOCK_NOOVERWRITE) access |= GL_MAP_UNSYNCHRONIZED_BIT;
    glBindBuffer(Place, buffer);
    return glMapBufferRange(Place, offset, bytes, access);
}

void IDirect3DBuffer9::Unlock() {
    // Another buffer may have been bound here since Lock.
    glBindBuffer(Place, buffer);
    glUnmapBuffer(Place);
}

}
