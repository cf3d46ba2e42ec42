#pragma once

#include "visuals/mirvocegui/GuiTexture.h"

#include <CEGUI/GeometryBuffer.h>
#include <CEGUI/Quaternion.h>

namespace Kesk::Vorxen::MirvoCEGUI {

class GuiRenderer;

// The quads of one widget, with their edges on whole pixels. The device keeps them until they change.
class GuiGeometry final : public CEGUI::GeometryBuffer {
public:
    explicit GuiGeometry(GuiRenderer& renderer) : renderer(renderer) {}

    // What it covers of its target, in pixels, and how to draw what lies within an area of these.
    Math::Rect GetBounds() const;
    void Draw(const Math::Rect& area) const;

    // Another number, which no other geometry has, whenever it looks different.
    uint64_t GetVersion() const { return version; }
    bool IsLive() const;

    void draw() const override;
    void setTranslation(const CEGUI::Vector3f& to) override;
    void setRotation(const CEGUI::Quaternion&) override {} // no window of ours turns
    void setPivot(const CEGUI::Vector3f&) override {}
    void setClippingRegion(const CEGUI::Rectf& region) override;
    void appendVertex(const CEGUI::Vertex& vertex) override { appendGeometry(&vertex, 1); }
    void appendGeometry(const CEGUI::Vertex* added, CEGUI::uint count) override;
    void reset() override;
    void setActiveTexture(CEGUI::Texture* active) override { texture = static_cast<GuiTexture*>(active); }
    CEGUI::Texture* getActiveTexture() const override { return texture; }
    CEGUI::uint getVertexCount() const override { return CEGUI::uint(vertices.size()); }
    CEGUI::uint getBatchCount() const override { return CEGUI::uint(batches.size()); }
    void setRenderEffect(CEGUI::RenderEffect*) override {} // no look of ours has one
    CEGUI::RenderEffect* getRenderEffect() override { return nullptr; }
    void setClippingActive(bool active) override { clipping = active; }
    bool isClippingActive() const override { return clipping; }

    struct Vertex {
        float x, y, z;
        uint32_t color;
        float u, v;
    };

private:
    struct Batch {
        GuiTexture* texture;
        int count;
        bool clipped, isLive;
    };

    float ToPixels(float units) const;
    void Change() { version = ++lastVersion; }

    static inline uint64_t lastVersion = 0;

    GuiRenderer& renderer;
    std::vector<Vertex> vertices;
    std::vector<Batch> batches;
    GuiTexture* texture = nullptr;
    Math::Matrix4 matrix;
    Math::Rect extent, clip; // before and behind the matrix
    bool clipping = true;
    uint64_t version = 0;
    mutable bool isUploaded = false;
    mutable com_ptr<IDirect3DBuffer9> buffer;
};

// Rectangles without area stay so, and add nothing.
Math::Rect Intersect(const Math::Rect& a, const Math::Rect& b);
Math::Rect Unite(const Math::Rect& a, const Math::Rect& b);
inline float GetArea(const Math::Rect& rect) { return std::max(0.0f, rect.Width()) * std::max(0.0f, rect.Height()); }

}
