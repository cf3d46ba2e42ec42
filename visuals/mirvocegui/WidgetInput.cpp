/*
 * Takes the window's mouse and keyboard messages and decides whether the scene, the CEGUI widgets
 * or the game's input gets them. OnMessage fills the shared event with what a message tells and
 * passes buttons to OnButton, key presses to OnKey and characters to OnCharacter; Tell then hands
 * a copy of the event to the screen's signals. Some decisions outlast their message: a refused
 * press also swallows its release, and the window that took a key press decides who gets the
 * repeats and their characters. PassTime has to run between messages, since double clicks are
 * measured by its clock. FollowField places the caret and the composed text at the field that
 * GetTypingField finds.
 */
#include "visuals/mirvocegui/WidgetInput.h"

#include "runtime/input/IInputSystem.h"
#include "visuals/mirvocegui/MirvoCEGUI.h"
#include "visuals/mirvocegui/Text.h"

#include <CEGUI/CEGUI.h>

namespace Kesk::Vorxen::MirvoCEGUI {

static CEGUI::GUIContext& Context() { return CEGUI::System::getSingleton().getDefaultGUIContext(); }

// With its arrows a spinner is one field.
CEGUI::Window* GetTypingField() {
    // May be null, which the casts below pass on as null, so that nothing after them reads it.
    CEGUI::Window* active = Context().getRootWindow()->getActiveChild();
    if (active && dynamic_cast<CEGUI::Spinner*>(active->getParent()))
        active = active->getParent()->getChild("__auto_editbox__");
    bool isField = dynamic_cast<CEGUI::Editbox*>(active) || dynamic_cast<CEGUI::MultiLineEditbox*>(active);
    return isField && active->isEffectiveVisible() && !active->getProperty<bool>("ReadOnly") ? active : nullptr;
}

// The number itself is stored in place of a pointer. AskWindows compares it, so a window with a
// turn can't use its user data for anything else.
void SetTurn(CEGUI::Window& window, Turn turn) { window.setUserData(reinterpret_cast<void*>(uintptr_t(turn))); }

// Not from an open combo box: without the keyboard, a click on an entry would close the list and choose nothing.
void ReleaseKeyboard() {
    if (dynamic_cast<CEGUI::ComboDropList*>(Context().getInputCaptureWindow())) return;
    CEGUI::Window& root = *Context().getRootWindow();
    // Deactivating a top window also takes the focus from the children inside it, so going through
    // the root's own children is enough.
    for (size_t i = 0; i < root.getChildCount(); ++i)
        if (root.getChildAtIdx(i)->isActive()) root.getChildAtIdx(i)->deactivate();
}

// A modal window or one that has captured the mouse gets it wherever it is. The true lets disabled
// widgets be found too, so a click on a greyed button doesn't fall through to the scene.
static bool IsMouseOnScene() {
    CEGUI::GUIContext& context = Context();
    return !context.getModalWindow() && !context.getInputCaptureWindow() &&
           !context.getRootWindow()->getTargetChildAtPosition(context.getMouseCursor().getPosition(), true);
}

static Math::Rect GetCaret(const CEGUI::Window& field) {
    const CEGUI::Font& font = *field.getFont();
    CEGUI::Rectf area = field.getUnclippedOuterRect().get();
    size_t first = 0, caret = field.getProperty<CEGUI::uint>("CaretIndex");
    // For a field of one line, which is centred in its height. A field of several lines replaces
    // both values below.
    float left = area.left() + 9, top = std::round(area.top() + (area.getHeight() - font.getLineSpacing()) / 2);
    if (auto* lines = dynamic_cast<const CEGUI::MultiLineEditbox*>(&field);
        lines && !lines->getFormattedLines().empty()) {
        // Only the text between the start of the caret's line and the caret moves it to the right;
        // the scroll position moves it up.
        size_t line = lines->getLineNumberFromIndex(caret);
        first = lines->getFormattedLines()[line].d_startIdx;
        left = area.left() + 4;
        top = area.top() + 4 + float(line) * font.getLineSpacing() - lines->getVertScrollbar()->getScrollPosition();
    }
    // Long text may reach past the field, so the caret stops 20 short of the right edge: in a
    // field from 100 to 300, text 250 wide would put it at 359, and it stays at 280.
    left = std::min(left + font.getTextAdvance(field.getText().substr(first, caret - first)), area.right() - 20);
    return {left, top, left + 2, top + font.getLineSpacing()};
}

void WidgetInput::FollowField(Platform::Window& window, float scale) {
    const CEGUI::Window* field = GetTypingField();
    Math::Rect at = field ? GetCaret(*field) : Math::Rect();
    // GetCaret counts in units of the widgets, the platform window in pixels.
    if (field) window.SetCaret(Math::Rect{at.left * scale, at.top * scale, at.right * scale, at.bottom * scale});
    else window.SetCaret({});

    CEGUI::String text = ToCegui(window.GetComposition());
    // The label lives as long as there is composed text. The member is cleared in the same step,
    // so that the next text loads a new label instead of using the destroyed one.
    if (text.empty()) return DestroyWindow(std::exchange(composition, nullptr));
    if (!composition && (composition = LoadLayout(L"Composition.layout")))
        Context().getRootWindow()->addChild(composition);
    if (!composition || !field) return;
    CEGUI::Window& label = *composition->getChild("Text");
    if (label.getText() != text) label.setText(text);
    composition->setArea(
        {{0, at.left}, {0, at.top}}, {{0, label.getFont()->getTextAdvance(text) + 1}, {0, at.Height()}});
    BringToFront(*composition);
}

// Listeners mark a copy, so that an event taken from one signal isn't already taken when the next
// signal gets it.
bool WidgetInput::Tell(const Signal<const Event&>& signal) {
    Event told = event;
    signal(told);
    return told.taken;
}

bool WidgetInput::OnMessage(const Platform::Message& message, float scale) {
    // The bit for extended keys becomes the top bit of the code, as CEGUI numbers its keys: the
    // right Ctrl comes as 0x1D with that bit set and gives 0x9D, the left one stays 0x1D.
    int scanCode = int((message.lParam >> 16 & 0x7F) | (message.lParam >> 24 & 1) << 7);
    // Tells whether the key was down before. That is so at each release too, which is why key-up
    // messages pass false instead.
    bool repeated = message.lParam >> 30 & 1;
    // Position and modifier keys hold from one message to the next; the rest goes back to its
    // defaults, so that no old button, key or wheel step is told again.
    event = {.position = event.position, .shift = event.shift, .control = event.control, .alt = event.alt};
    switch (message.message) {
    case WM_MOUSEMOVE: {
        // The halves are signed: left of the window the low half may be 0xFFFB, which is -5 and
        // not 65531.
        event.position = {float(int16_t(message.lParam)) / scale, float(int16_t(message.lParam >> 16)) / scale};
        // Comes before IsMouseOnScene, which looks at the position that this call sets.
        bool taken = Context().injectMousePosition(event.position.x, event.position.y);
        return IsMouseOnScene() ? Tell(screen.mouseMove) : taken;
    }
    case WM_LBUTTONDOWN:
    case WM_LBUTTONDBLCLK: return OnButton(Event::LeftButton, true);
    case WM_LBUTTONUP: return OnButton(Event::LeftButton, false);
    case WM_RBUTTONDOWN:
    case WM_RBUTTONDBLCLK: return OnButton(Event::RightButton, true);
    case WM_RBUTTONUP: return OnButton(Event::RightButton, false);
    case WM_MOUSEWHEEL:
        // A notch of the wheel is 120, so one towards the player gives -1.
        event.wheel = float(int16_t(message.wParam >> 16)) / 120;
        return IsMouseOnScene() ? Tell(screen.wheel) : Context().injectMouseWheelChange(event.wheel);
    case WM_KEYDOWN:
    case WM_SYSKEYDOWN: return OnKey(scanCode, true, repeated);
    case WM_KEYUP:
    case WM_SYSKEYUP: return OnKey(scanCode, false, false);
    case WM_CHAR: return OnCharacter(char16_t(message.wParam));
    default: return false;
    }
}

// A double click is meant for what its first press hit, not for what that has brought under the mouse.
bool WidgetInput::CountsPress(Event::Button button) {
    constexpr float DoubleClick = 0.3f, Tremor = 4;
    const CEGUI::Window* window = Context().getWindowContainingMouse();
    if (!window) return true;
    const CEGUI::Rectf& area = window->getUnclippedOuterRect().get();
    Press now{.button = button,
        .position = event.position,
        .window = window,
        .area = {area.left(), area.top(), area.right(), area.bottom()},
        .text = CEGUIStringToWide(window->getText())};
    Math::Vector2 way = now.position - press.position;
    bool isSecond = button == press.button && press.age < DoubleClick && std::hypot(way.x, way.y) < Tremor;
    // A refused press leaves the old one in place with its age running on. After a press at 0 s
    // and a refused one at 0.2 s, one at 0.35 s counts again. If the first press destroyed its
    // window, Forget has left null there, which differs from whatever is hit now.
    if (isSecond && (now.window != press.window || now.area != press.area || now.text != press.text)) return false;
    press = std::move(now);
    return true;
}

bool WidgetInput::OnButton(Event::Button button, bool down) {
    // The release of a refused press is swallowed as well, or somebody would hear of a release
    // without its press.
    if (down ? !CountsPress(button) : button == ignored) {
        ignored = down ? button : Event::NoButton;
        return true;
    }
    event.button = button;
    event.isPressed = down;
    CEGUI::MouseButton pressed = button == Event::LeftButton ? CEGUI::LeftButton : CEGUI::RightButton;
    // Asked before the widgets get the button, since their handlers may open or close windows
    // under the mouse.
    bool onScene = IsMouseOnScene();
    if (onScene && down) ReleaseKeyboard();
    bool taken = down ? Context().injectMouseButtonDown(pressed) : Context().injectMouseButtonUp(pressed);
    // On the scene the signals' answer replaces that of the widgets. Whoever carries something is
    // asked first and can keep the click from the others.
    if (onScene) taken = Tell(screen.carrying) || Tell(down ? screen.mouseDown : screen.mouseUp);
    if (CEGUI::Window* field = GetTypingField(); field && !down && !field->isActive()) {
        field->activate(); // a spinner's arrow was clicked
        // The cast holds because a field that isn't active itself can only be the edit box of a
        // spinner. With its whole text selected, the next digit replaces the old value.
        static_cast<CEGUI::Editbox*>(field)->setSelection(0, field->getText().size());
    }
    Tell(down ? screen.anyMouseDown : screen.anyMouseUp);
    return taken;
}

bool WidgetInput::OnKey(int scanCode, bool down, bool repeated) {
    using CEGUI::Key;
    if (scanCode == Key::LeftShift || scanCode == Key::RightShift) event.shift = down;
    if (scanCode == Key::LeftControl || scanCode == Key::RightControl) event.control = down;
    if (scanCode == Key::LeftAlt || scanCode == Key::RightAlt) event.alt = down;
    // Listeners see one Enter key, while the widgets still get the code of the key that was
    // pressed.
    event.key = scanCode == Key::NumpadEnter ? Event::Enter : scanCode;
    if (!down) {
        Context().injectKeyUp(Key::Scan(scanCode));
        // A release goes to the widgets and the game alike, whoever took the press, so that no key
        // stays down for either.
        if (system.input) system.input->OnKey(event.key, false);
        return false;
    }
    const CEGUI::Window* holder = Context().getModalWindow();
    if (!holder) holder = Context().getRootWindow()->getActiveChild();
    // Repeats go on only to the window that took the press. If Enter closes a dialog and stays
    // down, its repeats find another holder and are dropped. If nobody took the press, repeatsTo
    // is null and they are dropped as well.
    muted = repeated && (!holder || holder != repeatsTo);
    if (repeated) return muted || Context().injectKeyDown(Key::Scan(scanCode));
    bool taken = Ask(scanCode);
    // The holder from before Ask is kept, since the key may have moved the focus.
    repeatsTo = taken ? holder : nullptr;
    if (system.input) system.input->OnKey(event.key, true, taken);
    Tell(screen.anyKeyDown);
    return taken;
}

// One after the other, until somebody takes the key. What nobody takes is a command of the game.
bool WidgetInput::Ask(int scanCode) {
    auto askHolder = [=] { return Context().injectKeyDown(CEGUI::Key::Scan(scanCode)); };
    const bool isForAll = event.key == Event::Escape || (event.key >= Event::F1 && event.key < Event::F1 + 10);
    if (auto* list = dynamic_cast<CEGUI::ComboDropList*>(Context().getInputCaptureWindow());
        list && event.key == Event::Escape) {
        static_cast<CEGUI::Combobox*>(list->getParent())->hideDropList();
        return true;
    }
    const bool isTyping = GetTypingField();
    // A modal window keeps each key from the others, even one it has no use for.
    if (Context().getModalWindow()) return askHolder(), true;
    // A letter that the field doesn't handle still ends here, or typing would give commands to the
    // game. Esc and the function keys may go on to the windows.
    if (isTyping && (askHolder() || !isForAll)) return true;
    return (isForAll && AskWindows(Turn::Question)) || (!isTyping && askHolder()) ||
           (isForAll && (AskWindows(Turn::Window) || AskWindows(Turn::Lesson))) || isTyping;
}

// From the front to the back.
static void ListWindows(const CEGUI::Window& parent, std::vector<CEGUI::Window*>& windows) {
    std::vector<CEGUI::Window*> children;
    for (size_t i = 0; i < parent.getChildCount(); ++i) children.push_back(parent.getChildAtIdx(i));
    std::ranges::sort(children, std::greater(), &CEGUI::Window::getZIndex);
    for (CEGUI::Window* child : children) {
        // What is hidden or disabled is left out together with its children.
        if (!child->isVisible() || child->isDisabled()) continue;
        if (child->getType() == "DefaultWindow") ListWindows(*child, windows); // a group
        windows.push_back(child);
    }
}

// Esc closes one window after the other, until one stays.
bool WidgetInput::AskWindows(Turn turn) {
    std::vector<CEGUI::Window*> windows;
    ListWindows(*Context().getRootWindow(), windows);
    auto isOpen = [](CEGUI::Window* window) {
        // A handler may destroy windows that are still in the list, so isAlive has to come before
        // the pointer is used.
        return CEGUI::WindowManager::getSingleton().isAlive(window) && window->isEffectiveVisible();
    };
    bool taken = false;
    for (CEGUI::Window* window : windows) {
        if (!isOpen(window) || window->getUserData() != reinterpret_cast<void*>(uintptr_t(turn))) continue;
        CEGUI::KeyEventArgs args(window);
        window->fireEvent(CEGUI::Window::EventKeyDown, args, CEGUI::Window::EventNamespace);
        if (!args.handled) continue;
        taken = true;
        // Usually the first taker ends the round. With Esc and Turn::Window it goes on while the
        // takers vanish: if the first two close and the third takes the key but stays open, the
        // third is the last one asked.
        if (event.key != Event::Escape || turn != Turn::Window || isOpen(window)) break;
    }
    return taken;
}

bool WidgetInput::OnCharacter(char16_t unit) {
    if (unit >= 0xD800 && unit < 0xDC00) {
        highSurrogate = unit;
        return false;
    }
    bool isLow = unit >= 0xDC00 && unit < 0xE000;
    // Joins the two halves of a character beyond 16 bits: 0xD83D and 0xDE00 give 0x10000 + 0xF400
    // + 0x200 = 0x1F600.
    event.character = isLow ? 0x10000 + ((highSurrogate & 0x3FF) << 10) + (unit & 0x3FF) : unit;
    // A font learns that it has a letter when it is asked for it.
    if (const CEGUI::Window* field = GetTypingField()) field->getFont()->getGlyphData(event.character);
    // Control characters such as Backspace (8) are dropped here; the widgets get those keys
    // through OnKey.
    return event.character >= 32 && !muted && Context().injectChar(event.character);
}

}
