/*
 * Connects CEGUI to a Direct3D 9 device. It owns the geometry buffers and textures that CEGUI asks
 * for, the textures by name, and offers one render target as large as the display. DrawWidgets
 * lets CEGUI go through its contexts first, then sets the device's states and draws the picture.
 * Textures made by the game come in through ShowTexture and are marked as live, which GuiGeometry
 * reads when vertices are appended.
 */
#include "visuals/mirvocegui/GuiRenderer.h"

#include <CEGUI/Exceptions.h>
#include <CEGUI/RenderQueue.h>
#include <CEGUI/RenderTarget.h>
#include <CEGUI/System.h>

namespace Kesk::Vorxen::MirvoCEGUI {

using CEGUI::Rectf, CEGUI::Sizef, CEGUI::String, CEGUI::Vector2f;

namespace {

// A target that passes drawing straight on and needs no activation. It stands for the whole
// display, so points are the same before and after projection.
class Screen final : public CEGUI::RenderTarget {
public:
    void draw(const CEGUI::GeometryBuffer& buffer) override { buffer.draw(); }
    void draw(const CEGUI::RenderQueue& queue) override { queue.draw(); }
    const Rectf& getArea() const override { return area; }
    bool isImageryCache() const override { return false; }
    void activate() override {}
    void deactivate() override {}

    void setArea(const Rectf& wanted) override {
        area = wanted;
        // Tells those who listen to the target that its size is another, also when setDisplaySize
        // is called.
        CEGUI::RenderTargetEventArgs event(this);
        fireEvent(EventAreaChanged, event);
    }

    void unprojectPoint(const CEGUI::GeometryBuffer&, const Vector2f& in, Vector2f& out) const override { out = in; }

private:
    Rectf area{0, 0, 0, 0};
};

}

GuiRenderer::GuiRenderer(const com_ptr<IDirect3DDevice9>& device, const Sizef& size)
    : device(device), size(size), screen(new Screen), picture(*device) {
    screen->setArea(Rectf({0, 0}, size));
}

GuiRenderer::~GuiRenderer() = default;

void GuiRenderer::ShowTexture(const String& name, const com_ptr<IDirect3DTexture9>& shown) {
    auto& texture = textures[name];
    // A known name keeps its GuiTexture, so that pointers held by geometry remain valid while the
    // picture behind it changes.
    if (!texture) texture = std::make_unique<GuiTexture>(*device, name);
    texture->Show(shown);
    texture->isLive = true;
}

void GuiRenderer::DrawWidgets() {
    CEGUI::System::getSingleton().renderAllGUIContexts();
    SetStates();
    picture.Draw(drawn);
    // Otherwise the last scissor rectangle would also cut what is drawn after the widgets.
    device->SetRenderState(D3DRS_SCISSORTESTENABLE, false);
}

CEGUI::RenderTarget& GuiRenderer::getDefaultRenderTarget() { return *screen; }

CEGUI::GeometryBuffer& GuiRenderer::createGeometryBuffer() {
    // Each buffer is allocated on its own, so the reference holds when the list grows, until the
    // buffer is destroyed.
    return *geometry.emplace_back(std::make_unique<GuiGeometry>(*this));
}

void GuiRenderer::destroyGeometryBuffer(const CEGUI::GeometryBuffer& buffer) {
    std::erase_if(geometry, [&](const auto& owned) { return owned.get() == &buffer; });
}

void GuiRenderer::destroyAllGeometryBuffers() { geometry.clear(); }

CEGUI::Texture& GuiRenderer::createTexture(const String& name) {
    auto [place, added] = textures.try_emplace(name);
    // A name that is taken is refused and its texture left alone, since others may still point to
    // it.
    if (!added) throw CEGUI::AlreadyExistsException("texture " + name);
    place->second = std::make_unique<GuiTexture>(*device, name);
    return *place->second;
}

CEGUI::Texture& GuiRenderer::createTexture(const String& name, const String& file, const String& group) {
    CEGUI::Texture& texture = createTexture(name);
    texture.loadFromFile(file, group);
    return texture;
}

CEGUI::Texture& GuiRenderer::createTexture(const String& name, const Sizef& textureSize) {
    CEGUI::Texture& texture = createTexture(name);
    static_cast<GuiTexture&>(texture).Create(textureSize);
    return texture;
}

// The name is copied, because erasing destroys the texture it comes from.
void GuiRenderer::destroyTexture(CEGUI::Texture& texture) { destroyTexture(String(texture.getName())); }
void GuiRenderer::destroyTexture(const String& name) { textures.erase(name); }
void GuiRenderer::destroyAllTextures() { textures.clear(); }

CEGUI::Texture& GuiRenderer::getTexture(const String& name) const {
    auto found = textures.find(name);
    if (found == textures.end()) throw CEGUI::UnknownObjectException("texture " + name);
    return *found->second;
}

bool GuiRenderer::isTextureDefined(const String& name) const { return textures.contains(name); }

// Sets what GuiGeometry::Draw relies on, whatever was drawn before. The source blend factor is
// missing here, as it is chosen there for each batch.
void GuiRenderer::SetStates() {
    struct {
        D3DRENDERSTATETYPE state;
        uint32_t value;
    } constexpr states[] = {
        {D3DRS_ZENABLE, false},
        {D3DRS_ZWRITEENABLE, false},
        {D3DRS_ALPHATESTENABLE, false},
        {D3DRS_CULLMODE, D3DCULL_NONE},
        {D3DRS_FILLMODE, D3DFILL_SOLID},
        {D3DRS_STENCILENABLE, false},
        {D3DRS_SCISSORTESTENABLE, true},
        {D3DRS_COLORWRITEENABLE, 15},
        {D3DRS_ALPHABLENDENABLE, true},
        {D3DRS_DESTBLEND, D3DBLEND_INVSRCALPHA},
        {D3DRS_BLENDOP, D3DBLENDOP_ADD},
        {D3DRS_SEPARATEALPHABLENDENABLE, true}, // so that what is drawn into a texture keeps its coverage
        {D3DRS_SRCBLENDALPHA, D3DBLEND_ONE},
        {D3DRS_DESTBLENDALPHA, D3DBLEND_INVSRCALPHA},
        {D3DRS_BLENDOPALPHA, D3DBLENDOP_ADD},
    };
    for (auto [state, value] : states) device->SetRenderState(state, value);

    struct {
        D3DTEXTURESTAGESTATETYPE state;
        uint32_t value;
    } constexpr stages[] = {
        {D3DTSS_COLOROP, D3DTOP_MODULATE},
        {D3DTSS_COLORARG1, D3DTA_TEXTURE},
        {D3DTSS_COLORARG2, D3DTA_DIFFUSE},
        {D3DTSS_ALPHAOP, D3DTOP_MODULATE},
        {D3DTSS_ALPHAARG1, D3DTA_TEXTURE},
        {D3DTSS_ALPHAARG2, D3DTA_DIFFUSE},
    };
    for (auto [state, value] : stages) device->SetTextureStageState(0, state, value);
    // Ends the chain after the first stage, so that the result is texture times vertex colour.
    device->SetTextureStageState(1, D3DTSS_COLOROP, D3DTOP_DISABLE);

    // Keeps filtering at a texture's border from mixing in the opposite edge.
    for (auto state : {D3DSAMP_ADDRESSU, D3DSAMP_ADDRESSV}) device->SetSamplerState(0, state, D3DTADDRESS_CLAMP);
    device->SetSamplerState(0, D3DSAMP_MIPFILTER, D3DTEXF_NONE);

    // Without shaders the device uses the fixed pipeline, and with it the transforms and texture
    // stages set here.
    device->SetVertexShader(nullptr);
    device->SetPixelShader(nullptr);
    device->SetTransform(D3DTS_VIEW, {});
    // The device counts from the middle of a pixel, widgets from its corner.
    const D3DVIEWPORT9& area = device->GetViewport();
    // The half pixel shifts everything: x 0 falls half a pixel before the middle of the first
    // pixel, which is its left edge. Without it, edges on whole pixels would run through the
    // middle of pixels and blur the texture.
    device->SetTransform(D3DTS_PROJECTION,
        Math::OrthoOffCenterLH(0.5f, float(area.Width) + 0.5f, 0.5f, float(area.Height) + 0.5f, -1, 1));
    // Must match GuiGeometry::Vertex in content and order: three coordinates, a colour and one
    // pair for the texture.
    device->SetFVF(D3DFVF_XYZ | D3DFVF_DIFFUSE | D3DFVF_TEX1);
}

void GuiRenderer::setDisplaySize(const Sizef& wanted) {
    size = wanted;
    screen->setArea(Rectf({0, 0}, size));
}

}
