/*
 * Hands out device memory for vertices and indices. A static buffer owns its memory and checks
 * each lock against its size, while a dynamic one asks SharedBuffers for a new piece at every lock
 * and remembers only the last. After Discard the shared buffers are filled from the front again.
 */
#include "graphics/implementation/direct3d9/Buffer.h"

#include <algorithm>

namespace Kesk::Graphics {

constexpr int SharedSize = 2 * 1024 * 1024;

void* SharedBuffers::Lock(int bytes, BufferRange& range) {
    // A buffer marked for discard counts as empty, though used still has its old value.
    auto free = [&](const Shared& buffer) { return buffer.memory->GetSize() - (buffer.discard ? 0 : buffer.used); };
    auto found =
        std::ranges::find_if(buffers, [&](const Shared& buffer) { return !buffer.locked && free(buffer) >= bytes; });
    if (found == buffers.end()) {
        // A request above 2 MiB gets a buffer of just its size.
        int size = std::max(bytes, SharedSize);
        Log(Level::Trace, L"creating a new dynamic vertex buffer, size=%d", size);
        auto memory = device->CreateBuffer(size, D3DUSAGE_DYNAMIC);
        if (!memory) throw Fail(L"failed to create vertex buffer");
        found = buffers.insert(found, {std::move(memory), 0, true});
    }

    // Discarding gives new memory while the device may still read the old; not overwriting
    // promises to leave earlier pieces alone. After Discard, locks of 1000 and 500 bytes get
    // offsets 0 and 1000.
    uint32_t flags = found->discard ? D3DLOCK_DISCARD : D3DLOCK_NOOVERWRITE;
    int offset = found->discard ? 0 : found->used;
    void* data = found->memory->Lock(offset, bytes, flags);
    if (!data) throw Fail(L"failed to lock vertex buffer");
    found->used = offset + bytes;
    found->discard = false;
    found->locked = true;
    range = {found->memory, offset};
    return data;
}

void SharedBuffers::Unlock(const BufferRange& range) {
    range.memory->Unlock();
    for (Shared& buffer : buffers)
        if (buffer.memory == range.memory) buffer.locked = false;
}

void SharedBuffers::Discard() {
    for (Shared& buffer : buffers) buffer.discard = true;
}

Buffer::Buffer(IDirect3DDevice9& device, const BufferInfo& info) : info(info) {
    if (!info.fvf) Log(Level::Trace, L"creating a new index buffer, index count=%d", info.count);
    range.memory = device.CreateBuffer(info.count * info.stride);
    if (!range.memory)
        throw Fail(
            info.fvf ? L"failed to create vertex buffer, size=%d" : L"failed to create indexbuffer, indexCount=%d",
            info.count);
}

IBuffer::LockInfo Buffer::Lock(int count, int start) {
    if (!shared && info.fvf) Log(Level::Info, L"Locking a static VB, vertexCount=%d, startIndex=%d", count, start);
    if (count < 0) count = info.count;
    bool whole = start < 0 || (start == 0 && count == info.count);
    start = std::max(start, 0);
    // Subtracting avoids an overflow of start + count. Of 100 elements, 20 from 90 on fail, since
    // only 10 are left.
    if (!shared && (start > info.count || count > info.count - start))
        throw Fail(info.fvf ? L"trying to lock more vertices than reported"
                            : L"trying to lock more indices that you reported");

    void* data = shared ? shared->Lock(count * info.stride, range)
                        : range.memory->Lock(start * info.stride, count * info.stride);
    if (!data) throw Fail(info.fvf ? L"failed to lock vertex buffer" : L"failed to lock index buffer");
    // Locking a part of a static buffer leaves the count alone, so changing a few elements does
    // not shrink what is drawn by default.
    if (whole || shared) used = count;
    return {data, count};
}

}
