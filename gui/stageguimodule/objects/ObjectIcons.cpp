/*
 * Draws signs for characters and objects on the screen: voice chat icons, name and number plates
 * for what is out of view, and the balloons of player stores. Callers pass screen points, and the
 * classes work out where their parts go on each call. Icons and plates that stand for something
 * outside are held within the rims. IconBalloon draws its icon around a point above the head, and
 * VoiceChatObjectDisplay uses that same drawing at the edge too.
 */
#include "gui/stageguimodule/objects/ObjectIcons.h"

#include "gui/core/GUIManager.h"

#include <numbers>

namespace Kesk::Vorxen::VorxenUIForCEGUI::GUI {

using Math::Vector2;

constexpr float IconLift = 22;
constexpr float Rim = 17, BottomRim = 99; // of the screen, where no signs stand

static SpriteGroup LoadSprite(const std::wstring& file) {
    SpriteGroup sprite(GetUiTable<UiTableEntry>(L"ui2/Stage/" + file + L".xml"));
    sprite.SetVisible(true);
    return sprite;
}

IconBalloon::IconBalloon(int iconNumber) {
    if (auto* picture = Find(UiResourceTables::Instance().quickIcons, uint32_t(iconNumber)))
        icon = SpriteGroup(*picture);
    else Log(Level::Trace, L"can not found voice chat icon sprite, icon number %d", iconNumber);
    icon.GetQuad(0).color = 0xFF1C1710;
    frame.SetSize({16, 12});
}

void IconBalloon::Draw(Vector2 head) {
    // Cut to whole pixels, so that frame and icon move together.
    Vector2 middle{std::trunc(head.x), std::trunc(head.y) - IconLift};
    frame.SetPosition(middle - Vector2{8, 6});
    icon.GetQuad(0).Align(Center, middle);
    frame.Draw();
    icon.Draw();
}

// Goes clockwise around the rims, with 0 degrees upward. The 405 is a full turn, which keeps
// angles down to -180 positive, plus 45, because the top edge begins at -45. So 0 gives 0.5, the
// middle of the top edge, and 90 gives 1.5, the middle of the right one.
Vector2 VoiceChatObjectDisplay::GetEdgePoint(float degrees, Vector2 screen) {
    const Vector2 corners[] = {
        {Rim, Rim}, {screen.x - Rim, Rim}, {screen.x - Rim, screen.y - BottomRim}, {Rim, screen.y - BottomRim}};
    float way = std::fmod(degrees + 405, 360.f) / 90;
    int edge = int(way) % 4;
    return corners[edge] + (corners[(edge + 1) % 4] - corners[edge]) * (way - std::floor(way));
}

void VoiceChatObjectDisplay::Render(Vector2 head, Vector2 viewer) {
    SpriteRect& picture = icon.GetQuad(0);
    // The way to the edge below shrinks the picture, so its full size is restored on each call.
    picture.size = picture.source.Size;
    if (GUIManager::Instance().IsOnScreen(head)) return overHead ? Draw(head) : void();
    if (!atScreenEdge) return;

    Vector2 way = head - viewer;
    // Clockwise from up, since y grows downward on the screen; sideways distance counts for three
    // quarters. Farness is 0 up to 1024 pixels and 1 from 1539 on.
    float angle = std::atan2(way.x * 0.75f, -way.y),
          farness = std::clamp((std::hypot(way.x, way.y) - 1024) / 515, 0.f, 1.f);
    Vector2 point = GetEdgePoint(angle * 180 / std::numbers::pi_v<float>, GetScreen().GetSize());
    arrow.SetVisible(true);
    arrow.GetQuad(0).Align(Center, point);
    arrow.DrawRotated(angle);
    // Shrinks to half size at the greatest farness.
    picture.size = picture.size * (1 - farness / 2);
    // The icon stands 30 pixels inward from the arrow: at angle 0 the arrow is at the top and the
    // icon below it. Draw takes a head and goes up by IconLift, so that is added first.
    Draw(point + Vector2{-std::sin(angle), std::cos(angle)} * 30 + Vector2{0, IconLift});
}

ObjectDirectionDisplay::ObjectDirectionDisplay(const std::wstring& text, int number)
    : number(number), name(L"ui2/KeskFont/New/ScreenObjectFont.xml|ObjectNameLabel", text,
                          Graphics::AlignCenter | Graphics::AlignMiddle),
      nameBack(LoadSprite(L"ObjectDirectionDisplayLabelBack")),
      numberBack(LoadSprite(L"ObjectDirectionDisplayNumberBack")),
      digits(GetUiTable<UiTableEntry>(L"ui2/Stage/ObjectDirectionDisplayNumber.xml"), 2) {
    nameBack.GetQuad(0).size = name.GetSize() + Vector2{32, 2};
    digits.SetNumber(number);
}

void ObjectDirectionDisplay::Render(Vector2 feet) {
    if (GUIManager::Instance().IsOnScreen(feet)) return;
    Vector2 half = nameBack.GetQuad(0).size * 0.5f, screen = GetScreen().GetSize();
    // With a plate 100 wide on a screen of 1024, x stays within 67 and 957. The max keeps the
    // upper bound from falling under the lower one, which clamp does not allow, when the plate is
    // wider than the screen.
    Vector2 at{std::clamp(feet.x, Rim + half.x, std::max(Rim + half.x, screen.x - Rim - half.x)),
        std::clamp(feet.y, Rim + half.y + 12, screen.y - BottomRim)};
    // The number is centred on this point, above the left end of the name.
    Vector2 corner = at - name.GetSize() * 0.5f - Vector2{0, 12};
    if (mode == NameOnly || mode == Both) {
        nameBack.GetQuad(0).Align(Center, at);
        nameBack.Draw();
        name.Draw(at);
    }
    if (mode == NumberOnly || mode == Both) {
        numberBack.GetQuad(0).Align(Center, corner);
        numberBack.Draw();
        digits.Place(corner, Center);
        digits.Draw();
    }
}

static SpriteGroup LoadAwning(bool lit) {
    return LoadSprite(
        Format(L"popup/PlayerStore/PlayerStoreBack%sBalloonSpecialWindowTitleSkin", lit ? L"MouseDown" : L""));
}

// A special title makes the balloon wider and higher; without one the keeper's label is empty,
// which Render uses to choose a lower awning.
CPlayerStoreBalloonObject::CPlayerStoreBalloonObject(const std::wstring& title, const std::wstring& specialTitle)
    : balloon(UiResourceTables::Instance().storeBalloon, L"ui2/KeskFont/Old/Fonts.xml|PlayerStoreBalloonText", title,
          specialTitle.empty() ? 126 : 156, specialTitle.empty() ? Vector2{126, 30} : Vector2{156, 44}),
      awning(LoadAwning(false)), keeper(L"ui2/KeskFont/New/ScreenObjectFont.xml|PlayerStoreTitleText", specialTitle,
                                     Graphics::AlignCenter | Graphics::AlignMiddle) {}

bool CPlayerStoreBalloonObject::Contains(Vector2 point) const {
    Math::Rect area = balloon.GetArea();
    // The area reaches 10 pixels further to the left and top, and 5 to the right and bottom, so
    // part of the awning counts too.
    return point.x >= area.left - 10 && point.x <= area.right + 5 && point.y >= area.top - 10 &&
           point.y <= area.bottom + 5;
}

void CPlayerStoreBalloonObject::SetHighlighted(bool on) {
    // Nothing is loaded again while the state stays the same, so this may be called on each mouse
    // move.
    if (std::exchange(highlighted, on) == on) return;
    balloon.SetSkin(on ? UiResourceTables::Instance().storeBalloonPressed : UiResourceTables::Instance().storeBalloon);
    awning = LoadAwning(on);
}

// The awning hangs from the top of the balloon, one pixel into it, and is drawn afterwards to
// cover the seam. It sticks out 11 pixels on each side. The result is the y of its upper edge.
float CPlayerStoreBalloonObject::Render() {
    Math::Rect area = balloon.GetArea();
    Vector2 eaves{(area.left + area.right) / 2, area.top + 1};
    SpriteRect& roof = awning.GetQuad(0);
    roof.size = {area.Width() + 22, keeper.GetSize().x ? 38.f : 16};
    roof.Align(Bottom, eaves);
    balloon.Draw();
    awning.Draw();
    keeper.Draw(eaves - Vector2{0, 22});
    return roof.position.y;
}

}
