#pragma once

#include "base/Math.h"
#include "graphics/IBuffer.h"
#include "graphics/IMaterial.h"
#include "graphics/ITextWriter.h"
#include "platform/device/Direct3D9.h"

#include <array>
#include <functional>
#include <optional>
#include <span>

namespace Kesk {
class IDirect3DDevice9;
}

namespace Kesk::Graphics {

// Places of the frame, from back to front.
namespace Layer {
enum : int {
    Textures = 0, // pictures for the layers above
    Scene = 10,   // up to 89, with all that lies on it; only this far it glows
    Labels = 90,  // names, numbers and balloons over it
    Widgets = 100,
    Overlay = 150, // fades and the cursor
    Last = 220,
    Glow = 240,
    DebugText = 255,
};
}

// Where a command stands in its queue: by layer, then mode, then sub, then value.
struct SortKey {
    enum Mode { ByEffect, Ascending, Descending };

    int layer = 0, mode = ByEffect, sub = 0;
    float value = 0; // for the last two modes
};

// Everything about one thing to draw: either vertices in a buffer, or quads that are copied.
struct DrawCall {
    com_ptr<IBuffer> buffer = {};
    int start = 0, count = 0; // 0: all
    com_ptr<IBuffer> indices = {};
    int firstIndex = 0, indexCount = 0;
    std::span<const Vertex::PositionColorTexture2> quads = {};

    com_ptr<IMaterial> material;
    com_ptr<ITexture> texture = {};                 // the material's "diffuse_tex" for this once
    const MaterialParameters* parameters = nullptr; // copied
    const Math::Matrix4* world = nullptr;           // copied
    int layer = -1;                                 // else the material names it
    float depth = 0;                                // the sort value, where the material asks for it
    int transforms = 4;                             // one of the sets of IRender::PushMatrix
};

struct LayerEntry {
    int count; // of commands, when they were last counted
    int value; // free for the callers
};

// What is cleared is what has a value.
struct ClearValues {
    std::optional<Math::Vector4> color = {}; // red, green, blue, alpha
    std::optional<float> depth = {};
    std::optional<uint32_t> stencil = {};
};

// Applied to every draw of a flush, behind its own matrices.
struct TransformOverrides {
    std::optional<Math::Matrix4> world, view, projection;
    std::optional<Math::Vector3> clipNormal; // cuts off what lies behind the plane through the world's origin
};

// Drawing: calls go into the current queue, and whoever drives the frame sorts and flushes the queues.
class IRender {
public:
    virtual ~IRender() = default;

    virtual void Draw(const DrawCall& call) = 0;

    // Texts around the origin of the call's world matrix.
    virtual void DrawObject(IText& text, DrawCall call) = 0;
    virtual void DrawObject(const IText2::Geometry& text, DrawCall call) = 0;

    virtual void QueueClear(const SortKey& key, const ClearValues& values) = 0;

    // Lets the caller draw on the device itself. It may change all states but target, viewport and transforms.
    virtual void QueueDrawing(const SortKey& key, std::function<void(IDirect3DDevice9&)> draw) = 0;

    // White, above everything, in this frame only.
    virtual void DebugText(int x, int y, const std::wstring& text) = 0;

    // Sets 0 to 4 each have a stack of world, view and projection matrices, numbered set * 3 + 0 to 2. At first
    // set 2 covers the target from 0 to 1, set 3 does so with square units, and set 4 counts in pixels.
    virtual void PushMatrix(int stack, const Math::Matrix4& matrix) = 0;
    virtual void PopMatrix(int stack) = 0;
    virtual const Math::Matrix4& TopMatrix(int stack) = 0;
    virtual TransformOverrides& GetOverrides() = 0; // unused by the game
    virtual void SetCullInversion(bool invert) = 0;

    // Applied to every draw until the frame ends, after its own parameters.
    virtual void SetGlobalParameters(const MaterialParameters* parameters) = 0;

    // Draws into a texture at this place of the current queue, until EndSubQueue.
    virtual void BeginSubQueue(const com_ptr<ITexture>& target, const SortKey& key) = 0;
    virtual void BeginSubQueue(const com_ptr<ITexture>& target, const D3DVIEWPORT9& viewport, const SortKey& key) = 0;
    virtual void EndSubQueue() = 0;

    virtual Math::Vector2 GetTargetSize() const = 0;
    virtual const D3DVIEWPORT9& GetViewport() const = 0;
    virtual uint32_t GetPassMask() const = 0; // unused by the game

    // How many commands the current queue has in each layer.
    virtual std::array<int, 256> CountLayerItems() = 0;
    virtual LayerEntry GetLayerEntry(int layer) const = 0; // unused by the game
    virtual void SetLayerValue(int layer, int value) = 0;  // unused by the game

    // For whoever drives the frame. A queue takes the materials whose mask shares a bit with its own.
    virtual void BeginQueue(const com_ptr<ITexture>& target = {}, uint32_t passMask = 1) = 0;
    virtual void BeginQueue(const com_ptr<ITexture>& target, const D3DVIEWPORT9& viewport, uint32_t passMask) = 0;
    virtual void SortQueues() = 0;

    // Draws into another target, or the window's picture, from now on.
    virtual void SetTarget(const com_ptr<ITexture>& target, bool useDepth = true) = 0;
    virtual void SetTarget(const com_ptr<ITexture>& target, bool useDepth, const D3DVIEWPORT9& viewport) = 0;
    virtual void Clear(const ClearValues& values) = 0;
    virtual void Flush(int fromLayer, int toLayer) = 0;
    virtual void DrawDebugTexts() = 0;
    virtual void EndFrame() = 0;
    virtual void Present() = 0;
    virtual void SetGammaRamp(const D3DGAMMARAMP& ramp) = 0;
};

}
