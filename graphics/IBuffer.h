#pragma once

#include "base/Exception.h"
#include "base/Math.h"
#include "base/com_ptr.h"

#include <algorithm>
#include <array>
#include <cstdint>

namespace Kesk::Graphics {

enum class PrimitiveType {
    TriangleList,
    LineList,
    PointList,
    LineStrip,
    TriangleFan,
    QuadList, // four vertices each, at most 10000
    TriangleStrip,
};

// Vertices or 16-bit indices. Dynamic vertices are written anew in every frame.
class IBuffer : public ReferenceCounted {
public:
    struct LockInfo {
        void* data;
        int count;
    };

    // A count of -1 is the whole buffer, and a start of -1 is 0.
    virtual LockInfo Lock(int count = -1, int start = -1) = 0;
    virtual void Unlock() = 0;

    // What a draw without a count of its own takes.
    virtual int GetCount() const = 0;

    // False for dynamic vertices while the device has declared them invalid.
    virtual bool IsValid() const = 0;
};

// Holds a buffer locked while it lives.
template <class T> class BufferLock {
public:
    BufferLock(com_ptr<IBuffer> buffer, int count = -1, int start = -1) : buffer(std::move(buffer)) {
        if (count == 0) throw Fail(L"no point in locking 0 vertices");
        info = this->buffer->Lock(count, start);
    }
    BufferLock(const BufferLock&) = delete;
    ~BufferLock() { buffer->Unlock(); }

    T* begin() const { return static_cast<T*>(info.data); }
    T* end() const { return begin() + info.count; }
    T& operator[](int i) const { return begin()[i]; }

private:
    com_ptr<IBuffer> buffer;
    IBuffer::LockInfo info;
};

// Red, green, blue and alpha from 0 to 1 as ARGB.
inline uint32_t PackColor(const Math::Vector4& color) {
    auto channel = [](float value) { return uint32_t(std::clamp(value, 0.f, 1.f) * 255); };
    return channel(color.w) << 24 | channel(color.x) << 16 | channel(color.y) << 8 | channel(color.z);
}

}

namespace Kesk::Graphics::Vertex {

// Colours are ARGB. The game itself draws only with the second.
struct PositionColor {
    static constexpr uint32_t FVF = 0x42;
    float x, y, z;
    uint32_t color;
};

struct PositionColorTexture2 {
    static constexpr uint32_t FVF = 0x142;
    float x, y, z;
    uint32_t color;
    float u, v;
};

// Clockwise from the left top corner, as the colours.
using Quad = std::array<PositionColorTexture2, 4>;

inline Quad MakeQuad(
    const Math::Rect& at, const std::array<uint32_t, 4>& colors, const Math::Rect& texture = {0, 0, 1, 1}) {
    return {{
        {at.left, at.top, 0, colors[0], texture.left, texture.top},
        {at.right, at.top, 0, colors[1], texture.right, texture.top},
        {at.right, at.bottom, 0, colors[2], texture.right, texture.bottom},
        {at.left, at.bottom, 0, colors[3], texture.left, texture.bottom},
    }};
}

inline Quad MakeQuad(const Math::Rect& at, uint32_t color = 0xFFFFFFFF, const Math::Rect& texture = {0, 0, 1, 1}) {
    return MakeQuad(at, std::array{color, color, color, color}, texture);
}

}
