/*
 * Builds and animates what a tutorial scene shows: balloons, message boxes and movies. The two
 * Create functions check the type, pick a layout and fit the window to its text. From then on the
 * owner calls Update each frame, which runs the fading and the time limit, and SetPosition when
 * the elements should follow something. Close only starts the end; the fade is finished by further
 * updates.
 */
#include "gui/Tutorial/TutorialElements.h"

#include "base/Log.h"
#include "runtime/locale/Locale.h"

namespace Kesk::Vorxen::VorxenUIForCEGUI::GUI {

constexpr float FadeSeconds = 0.5f, WidestBalloon = 300;

// Without a base the window is hidden. Otherwise the base is added to the pixel offsets, while the
// relative parts of the position stay as they are.
static void Place(View window, const auto& info, std::optional<Math::Vector2> base) {
    constexpr const wchar_t *Across[] = {L"Left", L"Centre", L"Right"}, *Down[] = {L"Top", L"Centre", L"Bottom"};
    window.SetVisible(bool(base));
    if (!base) return;
    const auto& [x, y] = info.Position;
    // The remainder keeps the index within the three names.
    window.SetProperty(L"HorizontalAlignment", Across[info.HorzAlignment % 3]);
    window.SetProperty(L"VerticalAlignment", Down[info.VertAlignment % 3]);
    window.SetProperty(L"AlwaysOnTop", info.AlwaysOnTop ? L"true" : L"false");
    window.SetProperty(
        L"Position", Format(L"{{%g,%g},{%g,%g}}", x.x, std::round(x.y + base->x), y.x, std::round(y.y + base->y)));
}

std::unique_ptr<TutorialPopup> TutorialPopup::CreateTooltipDlg(const Info& info, View parent) {
    constexpr const wchar_t* Tails[] = {L"Normal", L"Left", L"Right"};
    if (info.Type >= std::size(Tails)) return Log(Level::Data, L"Tutorial Tooltip is not correct"), nullptr;
    auto balloon =
        std::make_unique<TutorialPopup>(Format(L"MirvoTutorialToolTipBalloon%s", Tails[info.Type]), info, parent);
    View root = balloon->GetRoot(), text = root.At(L"/Text");
    // The width comes first, as the height of the wrapped text depends on it. A text 420 wide
    // gives 300 + 28 = 328, one of 100 gives 128.
    root.SetSize(std::min(text.GetTextWidth(), WidestBalloon) + 28, 0);
    root.SetSize(root.GetSize().x, text.GetTextHeight() + 30);
    root.At(L"/Tail").SetVisible(info.VertAlignment); // a balloon that hangs from above points at nothing
    return balloon;
}

std::unique_ptr<TutorialPopup> TutorialPopup::CreateTutorialMsgBox(const Info& info, View parent) {
    enum { TextOnly, DeadButtons, Buttons };
    if (info.Type > Buttons) return Log(Level::Data, L"Tutorial TutorialMsgBox Info is not correct"), nullptr;
    auto box = std::make_unique<TutorialPopup>(
        info.Type ? L"MirvoTutorialMessagePopupTwoButton" : L"MirvoTutorialMessagePopupNoneButton", info, parent);
    View root = box->GetRoot(), text = root.At(L"/Text");
    // Grows by what the text lacks and never shrinks: a text of 120 in a field of 80 adds 40.
    root.SetSize(root.GetSize().x, root.GetSize().y + std::max(text.GetTextHeight() - text.GetSize().y, 0.f));
    box->hasButtons = info.Type == Buttons;
    if (!box->hasButtons) return box;
    // The handlers keep the bare pointer, which stays valid when the unique_ptr is handed to the
    // caller.
    root.At(L"/LeftButton").Bind(On::Click, [box = box.get()] { box->Answer(false); });
    root.At(L"/RightButton").Bind(On::Click, [box = box.get()] { box->Answer(true); });
    // Keys count only once the box is fully visible; until then the event is left untaken.
    root.Bind(On::Yes, [box = box.get()](const Event& event) { event.taken = box->alpha == 1 && box->Answer(false); });
    root.Bind(
        On::Cancel, [box = box.get()](const Event& event) { event.taken = box->alpha == 1 && box->Answer(true); });
    root.SetTurn(Turn::Lesson);
    return box;
}

TutorialPopup::TutorialPopup(const std::wstring& layout, const Info& info, View parent)
    : Dialog(layout, {}, parent), info(info), alpha(info.FadeIn ? 0 : 1) {
    At(L"/Text").SetText(Locale::LocalizeText(info.Value));
    GetRoot().SetAlpha(alpha);
    // An empty offset, unlike no offset, shows the window at its own place.
    SetPosition(Math::Vector2());
}

void TutorialPopup::SetPosition(std::optional<Math::Vector2> base) { Place(GetRoot(), info, base); }

void TutorialPopup::Update(float seconds) {
    // A time of -1 sets no limit, and the popup stays until something closes it.
    if (info.ShowTime != -1 && (elapsed += seconds) > info.ShowTime) Close();
    // A full fade takes half a second, so a frame of 0.1 seconds changes alpha by 0.2. Closing
    // halfway through the fade in turns back from the alpha reached.
    alpha = std::clamp(alpha + (closing ? -seconds : seconds) / FadeSeconds, 0.f, 1.f);
    GetRoot().SetAlpha(alpha);
}

// The first answer stands, since a closing box refuses others. Tutorial reads skipped in its next
// update.
bool TutorialPopup::Answer(bool skip) {
    if (!hasButtons || closing) return false;
    skipped = skip;
    Close();
    return true;
}

void TutorialPopup::Close() {
    closing = true;
    // Without a fade out the popup is at its end at once.
    if (!info.FadeOut) alpha = 0;
}

TutorialFlash::TutorialFlash(const Info& info, View parent) : Dialog(L"AnimationFlash", {}, parent), info(info) {
    GetRoot().SetSize(info.Size.x, info.Size.y);
    SetPosition(Math::Vector2());
    if (!movie.LoadFile(0, info.FlashPath, {}, GetRoot())) return;
    movie.PlayPassively();
}

void TutorialFlash::SetPosition(std::optional<Math::Vector2> base) { Place(GetRoot(), info, base); }

void TutorialFlash::Update() {
    // A movie without a time limit starts again each time it stops.
    if (info.ShowTime == -1 && !movie.IsPlaying()) movie.Play();
}

}
