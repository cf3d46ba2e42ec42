#pragma once

#include "graphics/IRender.h"
#include "graphics/implementation/direct3d9/Device.h"

namespace Kesk::Graphics {

// The drawing on one target in one frame. Its memory is used again for the next frame.
class RenderQueue {
public:
    enum class Kind : uint8_t { Draw, Clear, Drawing, SubQueue };

    struct Command {
        uint64_t key;
        uint32_t order; // keeps equal keys in the order of their calls
        uint8_t layer;
        Kind kind;
        uint32_t index;       // into the list of its kind
        const PassInfo* pass; // of a draw
    };

    void Open(const com_ptr<ITexture>& newTarget, const D3DVIEWPORT9& newViewport);

    // Lets go of everything that was drawn.
    void Close();

    void AddDraw(const DrawCall& call, uint32_t passMask);
    void Add(const SortKey& key, Kind kind, size_t index);
    void Sort();

    // Writes the quads of these layers to the device's memory, in the order of their draws.
    void Upload(Device& device, int fromLayer, int toLayer);
    DrawItem GetItem(uint32_t index) const;

    void PushMatrix(int stack, const Math::Matrix4& matrix);
    void PopMatrix(int stack);
    const Math::Matrix4& TopMatrix(int stack) const { return matrices[stacks.at(stack).back()]; }

    com_ptr<ITexture> target;
    D3DVIEWPORT9 viewport;
    bool useDepth = true;

    std::vector<Command> commands;
    std::vector<ClearValues> clears;
    std::vector<std::function<void(IDirect3DDevice9&)>> drawings;

private:
    struct Call {
        DrawCall draw;
        int firstVertex, vertexCount; // of its quads
        int parameters;               // -1 for none
        int world, view, projection;
    };

    std::vector<Call> calls;
    std::vector<Vertex::PositionColorTexture2> vertices;
    com_ptr<IBuffer> quads;
    std::vector<MaterialParameters> parameters; // those of earlier frames are written over
    size_t parameterCount = 0;
    std::vector<Math::Matrix4> matrices;     // the first one is the identity
    std::array<std::vector<int>, 15> stacks; // of places in it
};

}
