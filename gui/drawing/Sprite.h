#pragma once

#include "graphics/IMaterial.h"
#include "gui/drawing/UiTables.h"

namespace Kesk::Vorxen::VorxenUIForCEGUI {

// The point of a thing that stands on its place, as tables number them.
enum Anchor : int { Center, LeftTop, Top, RightTop, Right, RightBottom, Bottom, LeftBottom, Left };

// Where it lies in a thing of this size, in whole pixels.
Math::Vector2 GetAnchorPoint(int anchor, Math::Vector2 size);

// A piece of a sheet on the screen.
struct SpriteRect {
    bool visible = false;
    SpriteRegion source;
    Math::Vector2 position, size; // in pixels
    uint32_t color = 0xFFFFFFFF;

    void Align(int anchor, Math::Vector2 point) { position = point - GetAnchorPoint(anchor, size); }
};

// Pictures from one sheet. They lie over the scene and below the windows, or in a virtual texture, and cover what was
// drawn before them.
class SpriteGroup {
public:
    SpriteGroup() = default;

    // All pieces of the table, hidden.
    explicit SpriteGroup(const UiTableEntry& table);

    // One picture, shown.
    explicit SpriteGroup(const SpriteInfo& info);

    void SetMaterial(const std::wstring& name);

    // Shown in place of the sheet, as guild marks are; a missing one, or an empty name, brings the sheet back.
    void SetRealTexture(const std::wstring& name);
    void SetRealTexture(com_ptr<Graphics::ITexture> texture) { realTexture = std::move(texture); }

    SpriteRect& AddQuad(const SpriteRegion& region);

    // What is done to one that isn't there is never seen.
    SpriteRect& GetQuad(size_t index) { return index < quads.size() ? quads[index] : missing; }

    void SetVisible(bool visible);
    void SetAlpha(uint8_t alpha);

    void Draw() const { DrawWith(nullptr); }

    // Clockwise, in radians, around a point of the first picture.
    void DrawRotated(float angle, int anchor = Center) const;

protected:
    std::vector<SpriteRect> quads;

private:
    void DrawWith(const Math::Matrix4* world) const;

    com_ptr<Graphics::IMaterial> material;
    com_ptr<Graphics::ITexture> realTexture;
    SpriteRect missing;
};

// A skin around a content: its middle, the corners clockwise from the left top, then the left, top, right and lower
// edge. With more pieces it may have a tail on one side, which parts that edge.
class FrameSprite : public SpriteGroup {
public:
    enum Side { LeftSide, TopSide, RightSide, BottomSide };

    explicit FrameSprite(const UiTableEntry& table);

    void SetVisible(bool visible);

    // Of the content, in whole pixels.
    void SetPosition(Math::Vector2 to);
    void SetSize(Math::Vector2 to);

    // The tail's middle lies so far along the side; -1 is the side's middle. Unused by the game.
    void SetTail(Side side, int offset = -1);

private:
    void Place();

    Math::Vector2 position, size;
    Side tailSide = BottomSide;
    int tailOffset = -1;
};

}
