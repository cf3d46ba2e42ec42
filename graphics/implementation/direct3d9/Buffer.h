#pragma once

#include "graphics/IBuffer.h"
#include "platform/device/IDirect3DBuffer9.h"
#include "platform/device/IDirect3DDevice9.h"

#include <vector>

namespace Kesk::Graphics {

// A piece of the device's memory.
struct BufferRange {
    com_ptr<IDirect3DBuffer9> memory = {};
    int offset = 0;
};

// The few large buffers that all dynamic vertices share. They are filled from front to back in each frame.
class SharedBuffers {
public:
    explicit SharedBuffers(com_ptr<IDirect3DDevice9> device = {}) : device(std::move(device)) {}

    void* Lock(int bytes, BufferRange& range);
    void Unlock(const BufferRange& range);

    // The next locks begin at the front again.
    void Discard();

    // The next locks make new buffers.
    void Release() { buffers.clear(); }

    bool areValid = true; // what the dynamic vertices report

private:
    struct Shared {
        com_ptr<IDirect3DBuffer9> memory;
        int used;
        bool discard;
        bool locked = false; // OpenGL allows one lock at a time
    };

    com_ptr<IDirect3DDevice9> device;
    std::vector<Shared> buffers;
};

struct BufferInfo {
    int count;
    int stride;
    uint32_t fvf; // 0 for indices
    PrimitiveType type;
};

class Buffer : public IBuffer {
public:
    // Keeps its content.
    Buffer(IDirect3DDevice9& device, const BufferInfo& info);

    // Takes fresh space at every lock, which the next frame discards.
    Buffer(SharedBuffers& shared, const BufferInfo& info) : info(info), shared(&shared) {}

    LockInfo Lock(int count, int start) override;
    void Unlock() override { shared ? shared->Unlock(range) : range.memory->Unlock(); }
    int GetCount() const override { return used; }
    bool IsValid() const override { return !shared || shared->areValid; }

    // How many may be drawn: of dynamic vertices those that were locked last.
    int GetCapacity() const { return shared ? used : info.count; }
    const BufferInfo& GetInfo() const { return info; }
    const BufferRange& GetRange() const { return range; }

private:
    BufferInfo info;
    SharedBuffers* shared = nullptr;
    BufferRange range;
    int used = 0;
};

}
