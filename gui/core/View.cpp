/*
 * Puts a thin handle around a CEGUI window, through which texts, properties, places and focus are
 * read and changed. Property writes run through Set, which logs a property the look lacks and
 * skips a value that is already there. Positions and sizes go in and out as pixels, worked out
 * from the window's rectangle on the screen. A View owns nothing: copies share the pointer, and
 * none of them may be used after Destroy. The free functions at the end reach the screen, the
 * mouse, the keyboard and the pictures.
 */
#include "gui/core/View.h"

#include "base/Log.h"
#include "visuals/mirvocegui/Label.h"
#include "visuals/mirvocegui/MirvoCEGUI.h"
#include "visuals/mirvocegui/Text.h"

#include <CEGUI/CEGUI.h>

namespace Kesk::Vorxen::VorxenUIForCEGUI {

using MirvoCEGUI::CEGUIStringToWide;
using MirvoCEGUI::MirvoCEGUIInstance;
using MirvoCEGUI::ToCegui;

static void LogMissing(const CEGUI::Window& window, const std::wstring& what) {
    Log(Level::Data, L"%s has no %s", CEGUIStringToWide(window.getNamePath()), what);
}

// False without a log line when there is no window, since its absence was already logged where At
// looked for it.
static bool Has(const CEGUI::Window* window, const CEGUI::String& property) {
    if (window && !window->isPropertyPresent(property)) LogMissing(*window, CEGUIStringToWide(property));
    return window && window->isPropertyPresent(property);
}

// Writing a property draws the window anew.
static void Set(CEGUI::Window* window, const CEGUI::String& name, const CEGUI::String& value) {
    // Values are compared as text, so another spelling of the same value is still written.
    if (Has(window, name) && window->getProperty(name) != value) window->setProperty(name, value);
}

// The first of these properties that the look has.
static void SetAny(CEGUI::Window* window, std::initializer_list<const char*> names, const CEGUI::String& value) {
    if (!window) return;
    // When the look has none of them, the first name goes on to Set, which then logs that one as
    // missing.
    auto name = std::ranges::find_if(names, [&](const char* name) { return window->isPropertyPresent(name); });
    Set(window, name == names.end() ? *names.begin() : *name, value);
}

View View::At(const std::wstring& path) const {
    View found = Find(path);
    // Silent when this view is itself empty, so a chain of lookups logs the first gap and not
    // those that follow from it.
    if (window && !found) LogMissing(*window, path);
    return found;
}

View View::Find(const std::wstring& path) const { return window ? MirvoCEGUI::GetChildWindow(*window, path) : nullptr; }

View View::Add(const std::wstring& look) const {
    if (!window) return {};
    CEGUI::Window* part =
        look.ends_with(L".layout") ? MirvoCEGUI::LoadLayout(look) : MirvoCEGUI::CreateWindowFromLookNFeel(look);
    if (!part) return {};
    // The library wants different names. A list keeps its rows in a pane, where it doesn't look for them.
    static int copies = 0;
    // The new name must be set before addChild, which refuses a second child of the same name. The
    // counter is shared by all windows, so a second "Text" may become "Text7".
    if (window->isChild(part->getName()) || dynamic_cast<CEGUI::ItemEntry*>(part))
        part->setName(part->getName() + std::to_string(++copies));
    window->addChild(part);
    return part;
}

void View::Destroy() const { MirvoCEGUI::DestroyWindow(window); }

void View::SetText(const std::wstring& text) const {
    // Compares with GetText, so a multi-line field isn't written again merely for the line feed
    // that the library adds.
    if (window && GetText() != text) window->setText(ToCegui(text));
}

std::wstring View::GetText() const {
    std::wstring text = window ? CEGUIStringToWide(window->getText()) : L"";
    // The library ends these with a line feed that nobody typed.
    if (dynamic_cast<CEGUI::MultiLineEditbox*>(window) && text.ends_with(L'\n')) text.pop_back();
    return text;
}

void View::SetTooltip(const std::wstring& text) const {
    if (window) window->setTooltipText(ToCegui(text));
}

// The width of the widest line, rounded up so that a label of this width still holds it: lines of
// 40.2 and 71.3 give 72.
float View::GetTextWidth(const std::wstring& text) const {
    float width = 0;
    for (const std::wstring& line : StringUtil::Split(text, L'\n'))
        if (window) width = std::max(width, window->getFont()->getTextExtent(ToCegui(line)));
    return std::ceil(width);
}

std::wstring View::Shorten(const std::wstring& text, float width) const {
    return window ? CEGUIStringToWide(MirvoCEGUI::Shorten(ToCegui(text), *window->getFont(), width)) : text;
}

size_t View::CountFitting(const std::wstring& text) const {
    if (!window) return text.size();
    CEGUI::String letters = ToCegui(text);
    // Two pixels of the width are held back, so a letter that would just touch the edge doesn't
    // count.
    size_t count = window->getFont()->getCharAtPixel(letters, GetSize().x - 2);
    // The font counts CEGUI's characters, the caller wide ones, and one of the former may need two
    // of the latter. Converting the fitting piece back gives a length that is valid for the
    // caller's text.
    return MirvoCEGUI::CEGUIStringToWide(letters.substr(0, count)).size();
}

float View::GetTextHeight() const { return window ? MirvoCEGUI::GetTextHeight(*window) : 0; }

void View::SetMaxLength(size_t length) const { Set(window, "MaxTextLength", std::to_string(length)); }

void View::MoveCaretToEnd() const {
    if (!window) return;
    Set(window, "SelectionLength", "0");
    // The length comes from the window's own text, as the caret counts it. GetText may be shorter
    // by a line feed and counts in wide characters.
    Set(window, "CaretIndex", std::to_string(window->getText().size()));
}

void View::SelectText() const {
    // Works on either kind of field; the cast that doesn't match gives null and is passed over.
    auto select = [](auto* field) {
        if (!field) return;
        field->setCaretIndex(field->getText().size());
        field->setSelection(0, field->getText().size());
    };
    select(dynamic_cast<CEGUI::Editbox*>(window));
    select(dynamic_cast<CEGUI::MultiLineEditbox*>(window));
}

void View::SetImage(const std::wstring& name) const { SetAny(window, {"Image", "Icon"}, ToCegui(name)); }

void View::SetColor(uint32_t color) const {
    // Eight digits with leading zeros, so a colour without alpha keeps its place: 0x00FFFFFF is
    // written "00FFFFFF".
    SetAny(window, {"TextColour", "ImageColour", "NormalTextColour"}, Format("%08X", color));
}

void View::SetVisible(bool visible) const {
    if (window) window->setVisible(visible);
}

bool View::IsVisible() const { return window && window->isVisible(); }
bool View::IsOnScreen() const { return window && window->isEffectiveVisible(); }

void View::SetEnabled(bool enabled) const {
    if (window) window->setEnabled(enabled);
}

// Counts disabled parents too: a part of a disabled window isn't enabled, whatever its own
// setting.
bool View::IsEnabled() const { return window && !window->isEffectiveDisabled(); }

void View::SetAlpha(float alpha) const {
    if (window) window->setAlpha(alpha);
}

float View::GetAlpha() const { return window ? window->getAlpha() : 0; }

void View::SetProgress(float progress) const {
    auto* bar = dynamic_cast<CEGUI::ProgressBar*>(window);
    if (!bar) return;
    // On a bar 200 pixels wide the least progress shown is 1 / 200 = 0.005, so 0.001 is raised to
    // that while 0 stays 0. The lower bound of 1 avoids a division by zero before the bar has a
    // width.
    const float pixel = 1 / std::max(bar->getPixelSize().d_width, 1.f); // who barely lives isn't shown dead
    bar->setProgress(progress > 0 ? std::max(progress, pixel) : 0);
}

void View::SetSelected(bool selected) const { Set(window, "Selected", selected ? "true" : "false"); }
bool View::IsSelected() const { return GetProperty(L"Selected") == L"true"; }

// A window that keeps to an edge goes on doing so.
void View::SetPosition(float x, float y) const {
    if (!window) return;
    Math::Vector2 now = GetPosition();
    if (std::round(x) == now.x && std::round(y) == now.y) return;
    // Adds the missing pixels to the offset and leaves the relative share alone. A window at {1,
    // -100} in a parent 1024 wide stands at 924; asked to go to 900 it becomes {1, -124} and still
    // follows the right edge.
    window->setPosition(
        window->getPosition() + CEGUI::UVector2({0, std::round(x) - now.x}, {0, std::round(y) - now.y}));
}

Math::Vector2 View::GetPosition() const {
    if (!window) return {};
    CEGUI::Vector2f at = window->getUnclippedOuterRect().get().getPosition();
    // The rectangle is in screen space, so the parent's content area is taken off. Children
    // outside the client area, such as a title bar, are measured from a different one.
    if (const CEGUI::Window* parent = window->getParent())
        at = at - parent->getChildContentArea(window->isNonClient()).get().getPosition();
    return {at.d_x, at.d_y};
}

void View::SetSize(float width, float height) const {
    // Absolute pixels replace any share of the parent's size, so the window no longer grows with
    // its parent.
    if (window) window->setSize({{0, width}, {0, height}});
}

Math::Vector2 View::GetSize() const { return {GetArea().Width(), GetArea().Height()}; }

Math::Rect View::GetArea() const {
    if (!window) return {};
    const CEGUI::Rectf& area = window->getUnclippedOuterRect().get();
    return {area.left(), area.top(), area.right(), area.bottom()};
}

void View::PlaceOnScreen(Math::Vector2 leftTop) const {
    Math::Rect area = GetArea(), screen = GetScreen().GetArea();
    // The right edge is applied first and 0 last, so a window wider than the screen keeps its left
    // side visible. On a screen of 1024, a window 300 wide that is wanted at 900 goes to 724.
    float x = std::max(0.0f, std::min(leftTop.x, screen.right - area.Width()));
    float y = std::max(0.0f, std::min(leftTop.y, screen.bottom - area.Height()));
    // The target is in screen space but SetPosition counts from the parent, so the distance to
    // move is added to the present position.
    SetPosition(GetPosition().x + x - area.left, GetPosition().y + y - area.top);
}

bool View::Contains(Math::Vector2 point) const {
    return IsOnScreen() && window->getOuterRectClipper().isPointInRect({point.x, point.y});
}

bool View::IsUnderMouse() const {
    if (!window) return false;
    Math::Vector2 mouse = GetMousePosition();
    // The true lets disabled widgets be found as well; a disabled button still covers what is
    // behind it.
    const CEGUI::Window* under = GetScreen().Get()->getTargetChildAtPosition({mouse.x, mouse.y}, true);
    if (under && (under == window || under->isAncestor(window))) return true;
    // Texts and pictures let the mouse through to what they lie on.
    return window->isMousePassThroughEnabled() && Contains(mouse) && (!under || window->isAncestor(under));
}

void View::BringToFront() const {
    if (window) MirvoCEGUI::BringToFront(*window);
}

void View::SendToBack() const {
    if (window) MirvoCEGUI::SendToBack(*window);
}

void View::Focus() const {
    if (!window) return;
    window->activate();
    // What is typed replaces a spinner's number: a 5 before its 0 would make 50.
    if (dynamic_cast<CEGUI::Spinner*>(window->getParent())) SelectText();
}

void View::Blur() const {
    if (HasFocus()) window->deactivate();
}

void View::SetTurn(Turn turn) const {
    if (window) MirvoCEGUI::SetTurn(*window, turn);
}

bool View::HasFocus() const { return window && window->isActive(); }

void View::SetProperty(const std::wstring& name, const std::wstring& value) const {
    Set(window, ToCegui(name), ToCegui(value));
}

std::wstring View::GetProperty(const std::wstring& name) const {
    // A missing property reads as empty text, which makes IsSelected false for widgets that can't
    // be selected.
    return Has(window, ToCegui(name)) ? CEGUIStringToWide(window->getProperty(ToCegui(name))) : L"";
}

View GetScreen() { return &MirvoCEGUIInstance().GetRoot(); }
MirvoCEGUI::ScreenEvents& GetScreenEvents() { return MirvoCEGUIInstance().GetScreenEvents(); }
Math::Vector2 GetMousePosition() { return MirvoCEGUIInstance().GetEvent().position; }
bool IsTyping() { return MirvoCEGUI::GetTypingField(); }
void ReleaseKeyboard() { MirvoCEGUI::ReleaseKeyboard(); }

std::wstring DefineImage(const std::wstring& file, const Math::Rect& area) {
    // File and area make up the name, so asking again for the same piece finds the image already
    // defined.
    std::wstring name = Format(L"%s|%g %g %g %g", file, area.left, area.top, area.right, area.bottom);
    auto& images = CEGUI::ImageManager::getSingleton();
    if (images.isDefined(ToCegui(name))) return name;
    CEGUI::Renderer& renderer = *CEGUI::System::getSingleton().getRenderer();
    CEGUI::String path = ToCegui(file);
    // Textures go by the file's path, so several pieces of one file share a single texture.
    CEGUI::Texture& texture =
        renderer.isTextureDefined(path) ? renderer.getTexture(path) : renderer.createTexture(path, path, "");
    auto& image = static_cast<CEGUI::BasicImage&>(images.create("BasicImage", ToCegui(name)));
    image.setTexture(&texture);
    // An empty area stands for the whole picture.
    image.setArea(area == Math::Rect() ? CEGUI::Rectf({0, 0}, texture.getSize())
                                       : CEGUI::Rectf(area.left, area.top, area.right, area.bottom));
    return name;
}

View GetStageWindows() { return &MirvoCEGUI::GetWindowGroup(L"Stage"); }

void RenewImage(const std::wstring& file) {
    // DefineImage comes first because it creates the image and its texture if nobody has used the
    // file yet; the lookups after it rely on both.
    auto& image = static_cast<CEGUI::BasicImage&>(CEGUI::ImageManager::getSingleton().get(ToCegui(DefineImage(file))));
    CEGUI::Texture& texture = CEGUI::System::getSingleton().getRenderer()->getTexture(ToCegui(file));
    texture.loadFromFile(ToCegui(file), "");
    // The new picture may have another size. This renews the image of the whole file; pieces
    // defined with an area of their own keep it.
    image.setArea({{0, 0}, texture.getSize()});
    // Windows keep what they have drawn, so the whole tree has to be drawn anew to show the
    // change.
    GetScreen().Get()->invalidate(true);
}

}
