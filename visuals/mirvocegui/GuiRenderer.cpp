#include "visuals/mirvocegui/GuiRenderer.h"

#include "base/Log.h"
#include "platform/device/D3DX.h"
#include "visuals/mirvocegui/Text.h"

#include <CEGUI/Exceptions.h>
#include <CEGUI/GeometryBuffer.h>
#include <CEGUI/PropertyHelper.h>
#include <CEGUI/RenderEffect.h>
#include <CEGUI/RenderQueue.h>
#include <CEGUI/ResourceProvider.h>
#include <CEGUI/System.h>
#include <CEGUI/Texture.h>
#include <CEGUI/TextureTarget.h>
#include <CEGUI/Vertex.h>

#include <algorithm>
#include <cstring>
#include <set>

namespace Kesk::Vorxen::MirvoCEGUI {

using CEGUI::Rectf, CEGUI::Sizef, CEGUI::String, CEGUI::Vector2f, CEGUI::Vector3f, CEGUI::Quaternion;

class GuiTexture final : public CEGUI::Texture {
public:
    GuiTexture(IDirect3DDevice9& device, const String& name) : device(device), name(name) {}

    void Show(const com_ptr<IDirect3DTexture9>& shown) const {
        picture = shown;
        D3DSURFACE_DESC desc = picture->GetLevelDesc(0);
        size = {float(desc.Width), float(desc.Height)};
        scale = {1 / size.d_width, 1 / size.d_height};
    }

    void Create(const Sizef& wanted, uint32_t usage = 0) const {
        D3DPOOL pool = usage ? D3DPOOL_DEFAULT : D3DPOOL_MANAGED;
        auto created = device.CreateTexture(int(wanted.d_width), int(wanted.d_height), 1, usage, D3DFMT_A8R8G8B8, pool);
        if (!created) throw RendererException("no texture of this size: " + name);
        Show(created);
    }

    const String& getName() const override { return name; }
    const Sizef& getSize() const override { return Load(), size; }
    const Sizef& getOriginalDataSize() const override { return getSize(); }
    const Vector2f& getTexelScaling() const override { return Load(), scale; }
    bool isPixelFormatSupported(PixelFormat format) const override { return format == PF_RGB || format == PF_RGBA; }

    // It is read when it is first drawn: most pictures are not shown for a long time.
    void loadFromFile(const String& wanted, const String& inGroup) override { file = wanted, group = inGroup; }

    void loadFromMemory(const void* pixels, const Sizef& pixelSize, PixelFormat format) override {
        Create(pixelSize);
        Copy(pixels, Rectf({0, 0}, pixelSize), format == PF_RGB ? 3 : 4);
    }

    void blitFromMemory(const void* pixels, const Rectf& area) override { Copy(pixels, area, 4); }

    void blitToMemory(void* pixels) override {
        auto* to = static_cast<uint8_t*>(pixels);
        for (uint32_t pixel : picture->ReadPixels())
            for (int shift : {16, 8, 0, 24}) *to++ = uint8_t(pixel >> shift);
    }

    mutable com_ptr<IDirect3DTexture9> picture;
    bool isMultiplied = false; // its colours with its alpha, as whatever was drawn into an empty picture

private:
    void Load() const {
        if (file.empty()) return;
        CEGUI::ResourceProvider& provider = *CEGUI::System::getSingleton().getResourceProvider();
        CEGUI::RawDataContainer raw;
        com_ptr<IDirect3DTexture9> loaded;
        try {
            provider.loadRawDataContainer(std::exchange(file, ""), raw, group);
            auto bytes = std::as_bytes(std::span(raw.getDataPtr(), raw.getSize()));
            loaded = D3DXCreateTextureFromFileInMemory(device, bytes, {.levels = 1, .format = D3DFMT_A8R8G8B8});
            provider.unloadRawDataContainer(raw);
        } catch (const std::exception&) {} // a missing file is no worse than a broken one
        if (loaded) return Show(loaded);
        Log(Level::Data, L"cannot read the picture %s", CEGUIStringToWide(name));
        Create({1, 1});
    }

    // From bytes in the order red, green, blue, alpha.
    void Copy(const void* pixels, const Rectf& area, int bytesPerPixel) {
        auto* from = static_cast<const uint8_t*>(pixels);
        D3DLOCKED_RECT locked = picture->LockRect(0);
        for (int y = int(area.top()); y < int(area.bottom()); ++y) {
            auto* row = reinterpret_cast<uint32_t*>(static_cast<std::byte*>(locked.pBits) + y * locked.Pitch);
            for (int x = int(area.left()); x < int(area.right()); ++x, from += bytesPerPixel) {
                uint32_t alpha = bytesPerPixel == 4 ? from[3] : 255;
                row[x] = alpha << 24 | uint32_t(from[0]) << 16 | uint32_t(from[1]) << 8 | from[2];
            }
        }
        picture->UnlockRect(0);
    }

    IDirect3DDevice9& device;
    String name;
    mutable String file; // while it is unread
    String group;
    mutable Sizef size{0, 0};
    mutable Vector2f scale{0, 0};
};

static Vector3f Cross(const Vector3f& a, const Vector3f& b) {
    return {a.d_y * b.d_z - a.d_z * b.d_y, a.d_z * b.d_x - a.d_x * b.d_z, a.d_x * b.d_y - a.d_y * b.d_x};
}

static Vector3f Rotate(const Quaternion& by, const Vector3f& v) {
    Vector3f axis(by.d_x, by.d_y, by.d_z), side = Cross(axis, v) * 2.0f;
    return v + side * by.d_w + Cross(axis, side);
}

class GuiGeometry final : public CEGUI::GeometryBuffer {
public:
    explicit GuiGeometry(IDirect3DDevice9& device) : device(device) {}

    void draw() const override {
        isDrawn = true;
        if (vertices.empty()) return;
        Upload();
        device.SetStreamSource(buffer, 0, sizeof(Vertex));
        device.SetTransform(D3DTS_WORLD, matrix);

        int passes = effect ? effect->getPassCount() : 1;
        for (int pass = 0; pass < passes; ++pass) {
            if (effect) effect->performPreRenderFunctions(pass);
            int first = 0;
            for (const Batch& batch : batches) {
                bool isMultiplied = d_blendMode == CEGUI::BM_RTT_PREMULTIPLIED || IsMultiplied(batch.texture);
                device.SetRenderState(D3DRS_SRCBLEND, isMultiplied ? D3DBLEND_ONE : D3DBLEND_SRCALPHA);
                device.SetRenderState(D3DRS_SCISSORTESTENABLE, batch.clipped);
                if (batch.clipped)
                    device.SetScissorRect({clip.left() * pixels.d_x, clip.top() * pixels.d_y, clip.right() * pixels.d_x,
                        clip.bottom() * pixels.d_y});
                device.SetTexture(0, batch.texture ? batch.texture->picture.Get() : nullptr);
                device.DrawPrimitive(D3DPT_TRIANGLELIST, first, batch.count / 3);
                first += batch.count;
            }
        }
        if (effect) effect->performPostRenderFunctions();
    }

    void setTranslation(const Vector3f& to) override { Move(translation, to); }
    void setRotation(const Quaternion& to) override { Move(rotation, to); }
    void setPivot(const Vector3f& to) override { Move(pivot, to); }

    void setClippingRegion(const Rectf& region) override {
        clip = Rectf(std::max(0.f, region.left()), std::max(0.f, region.top()), std::max(0.f, region.right()),
            std::max(0.f, region.bottom()));
    }

    void appendVertex(const CEGUI::Vertex& vertex) override { appendGeometry(&vertex, 1); }

    void appendGeometry(const CEGUI::Vertex* added, CEGUI::uint count) override {
        if (batches.empty() || batches.back().texture != texture || batches.back().clipped != clipping)
            batches.push_back({texture, 0, clipping});
        for (const CEGUI::Vertex& vertex : std::span(added, count)) {
            CEGUI::Colour colour = vertex.colour_val;
            if (float alpha = colour.getAlpha(); IsMultiplied(texture))
                colour.setRGB(colour.getRed() * alpha, colour.getGreen() * alpha, colour.getBlue() * alpha);
            vertices.push_back({vertex.position.d_x, vertex.position.d_y, vertex.position.d_z, colour.getARGB(),
                vertex.tex_coords.d_x, vertex.tex_coords.d_y});
        }
        batches.back().count += int(count);
        changed = true;
    }

    void reset() override {
        vertices.clear();
        batches.clear();
        texture = nullptr;
        clipping = true;
    }

    void setActiveTexture(CEGUI::Texture* active) override { texture = static_cast<GuiTexture*>(active); }
    CEGUI::Texture* getActiveTexture() const override { return texture; }
    CEGUI::uint getVertexCount() const override { return CEGUI::uint(vertices.size()); }
    CEGUI::uint getBatchCount() const override { return CEGUI::uint(batches.size()); }
    void setRenderEffect(CEGUI::RenderEffect* used) override { effect = used; }
    CEGUI::RenderEffect* getRenderEffect() override { return effect; }
    void setClippingActive(bool active) override { clipping = active; }
    bool isClippingActive() const override { return clipping; }

    // A piece of the texture where it lies there.
    void AppendQuad(const Rectf& area) {
        for (Vector2f corner : {area.getPosition(), {area.right(), area.top()}, Vector2f(area.right(), area.bottom()),
                 area.getPosition(), {area.right(), area.bottom()}, {area.left(), area.bottom()}}) {
            CEGUI::Vertex vertex;
            vertex.position = {corner.d_x, corner.d_y, 0};
            vertex.tex_coords = {
                corner.d_x * texture->getTexelScaling().d_x, corner.d_y * texture->getTexelScaling().d_y};
            vertex.colour_val = 0xFFFFFFFF;
            appendVertex(vertex);
        }
    }

    // What its quads cover on the target.
    std::vector<Rectf> GetQuads() const {
        std::vector<Rectf> quads;
        for (size_t i = 0; i + 6 <= vertices.size(); i += 6) {
            Rectf quad(1e9f, 1e9f, -1e9f, -1e9f);
            for (const Vertex& vertex : std::span(&vertices[i], 6)) {
                Math::Vector4 at = Math::Vector4{vertex.x, vertex.y, vertex.z, 1} * matrix;
                quad = {std::min(quad.left(), at.x), std::min(quad.top(), at.y), std::max(quad.right(), at.x),
                    std::max(quad.bottom(), at.y)};
            }
            quads.push_back(clipping ? quad.getIntersection(clip) : quad);
        }
        return quads;
    }

    static inline Vector2f pixels{1, 1}; // that a unit of the active target takes
    mutable bool isDrawn = false;
    bool hasMoved = false;

    // The point of this geometry that lies below a point of its target.
    Vector2f Unproject(const Vector2f& point) const {
        Quaternion back(rotation.d_w, -rotation.d_x, -rotation.d_y, -rotation.d_z);
        Vector3f local = Rotate(back, Vector3f(point.d_x, point.d_y, 0) - translation - pivot) + pivot;
        return {local.d_x, local.d_y};
    }

private:
    static bool IsMultiplied(const GuiTexture* texture) { return texture && texture->isMultiplied; }

    struct Vertex {
        float x, y, z;
        uint32_t color;
        float u, v;
    };

    struct Batch {
        GuiTexture* texture;
        int count;
        bool clipped;
    };

    template <class T> void Move(T& value, const T& to) {
        value = to;
        Vector3f x = Rotate(rotation, {1, 0, 0}), y = Rotate(rotation, {0, 1, 0});
        Vector3f origin = translation + pivot - Rotate(rotation, pivot);
        Math::Matrix4 former = matrix;
        matrix = {{{x.d_x, x.d_y, 0, 0}, {y.d_x, y.d_y, 0, 0}, {0, 0, 1, 0}, {origin.d_x, origin.d_y, 0, 1}}};
        hasMoved |= !(matrix == former);
    }

    void Upload() const {
        if (!changed) return;
        int bytes = int(vertices.size() * sizeof(Vertex));
        if (!buffer || buffer->GetSize() < bytes) buffer = device.CreateBuffer(bytes);
        std::memcpy(buffer->Lock(0, bytes, D3DLOCK_DISCARD), vertices.data(), bytes);
        buffer->Unlock();
        changed = false;
    }

    IDirect3DDevice9& device;
    std::vector<Vertex> vertices;
    std::vector<Batch> batches;
    GuiTexture* texture = nullptr;
    CEGUI::RenderEffect* effect = nullptr;
    Vector3f translation{0, 0, 0}, pivot{0, 0, 0};
    Quaternion rotation = Quaternion::IDENTITY;
    Math::Matrix4 matrix;
    Rectf clip{0, 0, 0, 0};
    bool clipping = true;
    mutable bool changed = false;
    mutable com_ptr<IDirect3DBuffer9> buffer;
};

// What the screen and a texture have in common as places to draw.
template <class Base> class Target : public Base {
public:
    explicit Target(IDirect3DDevice9& device) : device(device) {}

    void draw(const CEGUI::GeometryBuffer& buffer) override { buffer.draw(); }
    void draw(const CEGUI::RenderQueue& queue) override { queue.draw(); }
    const Rectf& getArea() const override { return area; }
    bool isImageryCache() const override { return false; }
    void deactivate() override {}

    void setArea(const Rectf& wanted) override {
        area = wanted;
        CEGUI::RenderTargetEventArgs event(this);
        this->fireEvent(CEGUI::RenderTarget::EventAreaChanged, event);
    }

    // The device counts from the middle of a pixel, widgets from its corner.
    void activate() override {
        device.SetTransform(D3DTS_PROJECTION, Math::OrthoOffCenterLH(area.left() + 0.5f, area.right() + 0.5f,
                                                  area.top() + 0.5f, area.bottom() + 0.5f, -1, 1));
        const D3DVIEWPORT9& viewport = device.GetViewport();
        GuiGeometry::pixels = {float(viewport.Width) / area.getWidth(), float(viewport.Height) / area.getHeight()};
    }

    void unprojectPoint(const CEGUI::GeometryBuffer& buffer, const Vector2f& in, Vector2f& out) const override {
        out = static_cast<const GuiGeometry&>(buffer).Unproject(in);
    }

protected:
    IDirect3DDevice9& device;
    Rectf area{0, 0, 0, 0};
};

class GuiTextureTarget final : public Target<CEGUI::TextureTarget> {
public:
    GuiTextureTarget(IDirect3DDevice9& device, GuiTexture& texture) : Target(device), texture(texture) {
        declareRenderSize({128, 128});
    }

    bool isImageryCache() const override { return true; }
    bool isRenderingInverted() const override { return false; }
    CEGUI::Texture& getTexture() const override { return texture; }

    void activate() override {
        former = device.GetRenderTarget();
        formerViewport = device.GetViewport();
        device.SetRenderTarget(texture.picture);
        Target::activate();
    }

    void deactivate() override {
        device.SetRenderTarget(former);
        device.SetViewport(formerViewport);
    }

    void clear() override {
        activate();
        device.SetRenderState(D3DRS_SCISSORTESTENABLE, false);
        device.Clear(D3DCLEAR_TARGET, 0, 1, 0);
        deactivate();
    }

    void declareRenderSize(const Sizef& size) override {
        if (texture.getSize().d_width >= size.d_width && texture.getSize().d_height >= size.d_height) return;
        texture.Create(size, D3DUSAGE_RENDERTARGET);
        setArea(Rectf({0, 0}, size));
    }

private:
    GuiTexture& texture;
    com_ptr<IDirect3DTexture9> former;
    D3DVIEWPORT9 formerViewport;
};

GuiRenderer::GuiRenderer(const com_ptr<IDirect3DDevice9>& device, const Sizef& size)
    : device(device), size(size), screen(new Target<CEGUI::RenderTarget>(*device)) {
    screen->setArea(Rectf({0, 0}, size));
}

GuiRenderer::~GuiRenderer() {
    geometry.clear();
    targets.clear();
}

void GuiRenderer::ShowTexture(const String& name, const com_ptr<IDirect3DTexture9>& picture) {
    auto& texture = textures[name];
    if (!texture) texture = std::make_unique<GuiTexture>(*device, name);
    texture->Show(picture);
    texture->isMultiplied = true;
}

void GuiRenderer::DrawWidgets(bool standStill) {
    // The library calls nothing dirty that only moves.
    for (auto& buffer : geometry)
        if (std::exchange(buffer->hasMoved, false) && buffer->isDrawn) standStill = false;
    if (!standStill) {
        still.reset();
        CEGUI::System::getSingleton().renderAllGUIContexts();
        return;
    }
    if (!still) TakePicture();
    beginRendering();
    for (auto state : {D3DSAMP_MINFILTER, D3DSAMP_MAGFILTER}) device->SetSamplerState(0, state, D3DTEXF_POINT);
    picture->Target::activate();
    still->draw();
}

void GuiRenderer::TakePicture() {
    constexpr int TileSize = 64;
    D3DSURFACE_DESC desc = device->GetRenderTarget()->GetLevelDesc(0);
    Sizef pixels(float(desc.Width), float(desc.Height));
    Vector2f scale(pixels.d_width / size.d_width, pixels.d_height / size.d_height);
    if (!picture || picture->getTexture().getSize() != pixels) {
        destroyTextureTarget(picture);
        picture = static_cast<GuiTextureTarget*>(createTextureTarget());
        picture->declareRenderSize(pixels);
    }
    for (auto& buffer : geometry) buffer->isDrawn = false;
    picture->clear();
    picture->activate();
    CEGUI::System::getSingleton().renderAllGUIContexts();
    picture->deactivate();

    std::set<std::pair<int, int>> tiles;
    for (auto& buffer : geometry)
        if (buffer->isDrawn)
            for (const Rectf& quad : buffer->GetQuads())
                for (int y = int(quad.top() * scale.d_y) / TileSize; y * TileSize < quad.bottom() * scale.d_y; ++y)
                    for (int x = int(quad.left() * scale.d_x) / TileSize; x * TileSize < quad.right() * scale.d_x; ++x)
                        tiles.emplace(y, x);
    still = std::make_unique<GuiGeometry>(*device);
    still->setActiveTexture(&picture->getTexture());
    still->setBlendMode(CEGUI::BM_RTT_PREMULTIPLIED);
    still->setClippingActive(false);
    for (auto tile = tiles.begin(); tile != tiles.end();) {
        auto [y, left] = *tile;
        int right = left;
        while (tile != tiles.end() && *tile == std::pair(y, right)) ++tile, ++right;
        still->AppendQuad(
            Rectf(float(left * TileSize), float(y * TileSize), float(right * TileSize), float((y + 1) * TileSize)));
    }
}

CEGUI::RenderTarget& GuiRenderer::getDefaultRenderTarget() { return *screen; }

CEGUI::GeometryBuffer& GuiRenderer::createGeometryBuffer() {
    return *geometry.emplace_back(std::make_unique<GuiGeometry>(*device));
}

void GuiRenderer::destroyGeometryBuffer(const CEGUI::GeometryBuffer& buffer) {
    std::erase_if(geometry, [&](const auto& owned) { return owned.get() == &buffer; });
}

void GuiRenderer::destroyAllGeometryBuffers() { geometry.clear(); }

CEGUI::TextureTarget* GuiRenderer::createTextureTarget() {
    auto& texture =
        static_cast<GuiTexture&>(createTexture("target" + CEGUI::PropertyHelper<CEGUI::uint>::toString(++serial)));
    return targets.emplace_back(std::make_unique<GuiTextureTarget>(*device, texture)).get();
}

void GuiRenderer::destroyTextureTarget(CEGUI::TextureTarget* target) {
    if (!target) return;
    String name = target->getTexture().getName();
    std::erase_if(targets, [&](const auto& owned) { return owned.get() == target; });
    destroyTexture(name);
}

void GuiRenderer::destroyAllTextureTargets() {
    while (!targets.empty()) destroyTextureTarget(targets.back().get());
}

CEGUI::Texture& GuiRenderer::createTexture(const String& name) {
    auto [place, added] = textures.try_emplace(name);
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

void GuiRenderer::destroyTexture(CEGUI::Texture& texture) { destroyTexture(String(texture.getName())); }
void GuiRenderer::destroyTexture(const String& name) { textures.erase(name); }
void GuiRenderer::destroyAllTextures() { textures.clear(); }

CEGUI::Texture& GuiRenderer::getTexture(const String& name) const {
    auto found = textures.find(name);
    if (found == textures.end()) throw CEGUI::UnknownObjectException("texture " + name);
    return *found->second;
}

bool GuiRenderer::isTextureDefined(const String& name) const { return textures.contains(name); }

void GuiRenderer::beginRendering() {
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
        {D3DRS_COLORWRITEENABLE, 15},
        {D3DRS_ALPHABLENDENABLE, true},
        {D3DRS_DESTBLEND, D3DBLEND_INVSRCALPHA},
        {D3DRS_BLENDOP, D3DBLENDOP_ADD},
        {D3DRS_SEPARATEALPHABLENDENABLE, true}, // so that what is drawn into a texture keeps its coverage
        {D3DRS_SRCBLENDALPHA, D3DBLEND_INVDESTALPHA},
        {D3DRS_DESTBLENDALPHA, D3DBLEND_ONE},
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
    device->SetTextureStageState(1, D3DTSS_COLOROP, D3DTOP_DISABLE);

    for (auto state : {D3DSAMP_ADDRESSU, D3DSAMP_ADDRESSV}) device->SetSamplerState(0, state, D3DTADDRESS_CLAMP);
    for (auto state : {D3DSAMP_MINFILTER, D3DSAMP_MAGFILTER}) device->SetSamplerState(0, state, D3DTEXF_LINEAR);
    device->SetSamplerState(0, D3DSAMP_MIPFILTER, D3DTEXF_NONE);

    device->SetVertexShader(nullptr);
    device->SetPixelShader(nullptr);
    device->SetTransform(D3DTS_VIEW, {});
    device->SetFVF(D3DFVF_XYZ | D3DFVF_DIFFUSE | D3DFVF_TEX1);
}

void GuiRenderer::endRendering() { device->SetRenderState(D3DRS_SCISSORTESTENABLE, false); }

void GuiRenderer::setDisplaySize(const Sizef& wanted) {
    size = wanted;
    screen->setArea(Rectf({0, 0}, size));
}

}
