/*
 * Shows message boxes on top of the other windows, keyed by rising ids, of which the highest is
 * the foremost, modal one. Show builds a box and ties its buttons and keys to its id, so an event
 * for a box that is gone finds nothing. Answer hides the box before it runs what was asked for,
 * and Hide gives way to the next box or, after the last, to the windows that were modal and active
 * before. KeepInFront notes those windows before it takes their place. Update needs the seconds
 * since its last call to move the bars and end what has expired.
 */
#include "visuals/mirvocegui/MessageBoxManager.h"

#include "base/Log.h"
#include "runtime/locale/Locale.h"
#include "visuals/mirvocegui/MirvoCEGUI.h"
#include "visuals/mirvocegui/Text.h"

#include <CEGUI/Font.h>
#include <CEGUI/GUIContext.h>
#include <CEGUI/Window.h>
#include <CEGUI/WindowManager.h>
#include <CEGUI/widgets/Editbox.h>
#include <CEGUI/widgets/ProgressBar.h>
#include <CEGUI/widgets/PushButton.h>

#include <cmath>

namespace Kesk::Vorxen::MirvoCEGUI {

static constexpr float ButtonHeight = 32;

static CEGUI::UDim Pixels(float pixels) { return {0, pixels}; }

// Only the foremost box darkens what lies behind it.
static void Darken(CEGUI::Window& box, bool on) { box.setProperty("Image", on ? "Mirvo/solid" : ""); }

MessageBoxManager::~MessageBoxManager() { HideAll(); }

static bool IsWaiting(const MessageBox& box) { return box.seconds > 0 || box.busy; }

// Only such a box can be left out as a duplicate: it asks for nothing and its button does nothing
// but close it.
static bool IsNotice(const MessageBox& box) {
    return !IsWaiting(box) && !box.maxLength && box.answers.size() == 1 && !box.answers[0].act;
}

int MessageBoxManager::Show(MessageBox box) {
    // Without an answer or a wait nothing could close the box. The empty answer gets the
    // translated Ok in AddButtons.
    if (box.answers.empty() && !IsWaiting(box)) box.answers.emplace_back();
    if (box.replaceable) HideReplaceable();
    for (const auto& [id, shown] : boxes)
        if (IsNotice(box) && IsNotice(shown.box) && shown.box.text == box.text) return id;

    CEGUI::Window* window = LoadLayout(L"MessageBox.layout");
    if (!window || !window->isChild("Box")) {
        Log(Level::Error, L"there is no box to say: %s", box.text);
        DestroyWindow(window);
        return 0;
    }
    // The former windows are noted once for the whole stack, so they are forgotten only when its
    // first box comes, and before KeepInFront below notes new ones.
    if (boxes.empty()) ForgetFormer();
    else Darken(*boxes.rbegin()->second.window, false);
    int id = ++lastId;
    Shown& shown = boxes[id] = {std::move(box), window};
    // Windows with the same parent must differ in name, so the id goes in before addChild.
    window->setName(ToCegui(Format(L"MessageBox%d", id)));
    window->setAlwaysOnTop(true);
    MirvoCEGUIInstance().GetRoot().addChild(window);

    CEGUI::Window& frame = *window->getChild("Box");
    auto& field = static_cast<CEGUI::Editbox&>(*frame.getChild("Input"));
    field.setText(ToCegui(shown.box.input));
    field.setMaxTextLength(shown.box.maxLength);
    field.setTextMasked(shown.box.masked);
    field.setCaretIndex(field.getText().size());
    field.setSelection(0, field.getText().size()); // what was refused before is replaced
    if (auto place = shown.box.place) frame.setPosition({Pixels(place->x), Pixels(place->y)});
    // The buttons hang from the bottom edge of the frame, so they follow when Arrange sets its
    // height.
    AddButtons(id, frame);
    Arrange(shown);

    auto getKey = [] { return MirvoCEGUIInstance().GetEvent().key; };
    window->subscribeEvent(
        CEGUI::Window::EventKeyDown, [=, this](const CEGUI::EventArgs&) { return OnKey(id, getKey()); });
    // Enter in the field confirms even when there are several answers, so it is passed on as F1.
    // Elsewhere in the box Enter closes only a box with a single answer.
    field.subscribeEvent(CEGUI::Window::EventKeyDown,
        [=, this](const CEGUI::EventArgs&) { return OnKey(id, getKey() == Event::Enter ? Event::F1 : getKey()); });
    KeepInFront();
    return id;
}

// Its parts, one below the other.
void MessageBoxManager::Arrange(const Shown& shown) {
    CEGUI::Window& frame = *shown.window->getChild("Box");
    CEGUI::Window& label = *frame.getChild("Text");
    frame.getChild("Title")->setText(ToCegui(shown.box.title));
    label.setText(ToCegui(shown.box.text));
    // Short texts get the room of two lines: with a line spacing of 20, one line still takes 40.
    label.setHeight(Pixels(std::max(2 * label.getFont()->getLineSpacing(), GetTextHeight(label))));

    float y = shown.box.title.empty() ? 24 : 16;
    // A hidden part takes no room. For a text 40 high with buttons but no title, input or time, y
    // goes from 24 to 80 and the frame becomes 80 + 48 = 128 high.
    auto place = [&](const char* name, bool visible, float gap) {
        CEGUI::Window& part = *frame.getChild(name);
        part.setVisible(visible);
        part.setYPosition(Pixels(y));
        if (visible) y += part.getHeight().d_offset + gap;
    };
    place("Title", !shown.box.title.empty(), 8);
    place("Text", true, 16);
    place("Input", shown.box.maxLength > 0, 16);
    place("Time", IsWaiting(shown.box), 16);
    frame.setHeight(Pixels(y + (shown.box.answers.empty() ? 0 : ButtonHeight + 16)));
}

// With seconds above 0 the countdown starts again, even if the text is the same. Otherwise only a
// new text changes anything, and the time runs on.
void MessageBoxManager::Renew(int id, const std::wstring& text, float seconds) {
    auto found = boxes.find(id);
    if (found == boxes.end()) return;
    Shown& shown = found->second;
    if (seconds <= 0 && text == shown.box.text) return;
    shown.box.text = text;
    if (seconds > 0) {
        shown.box.seconds = seconds;
        shown.passed = 0;
    }
    Arrange(shown);
}

// Another window may get the address of one that is destroyed meanwhile.
void MessageBoxManager::ForgetFormer() {
    using CEGUI::WindowManager;
    active = modal = nullptr;
    auto forget = [this](const CEGUI::EventArgs& args) {
        for (CEGUI::Window** former : {&active, &modal})
            if (*former == static_cast<const CEGUI::WindowEventArgs&>(args).window) *former = nullptr;
        return false;
    };
    // Watches for as long as the windows are remembered, since either may be destroyed while boxes
    // are up.
    destroyed = WindowManager::getSingleton().subscribeEvent(WindowManager::EventWindowDestroyed, forget);
}

void MessageBoxManager::KeepInFront() {
    if (boxes.empty()) return;
    auto& [box, window, passed] = boxes.rbegin()->second;
    const CEGUI::GUIContext& context = window->getGUIContext();
    auto remember = [&](CEGUI::Window*& former, CEGUI::Window* taker) {
        auto isIn = [=](const auto& other) {
            return taker == other.second.window || taker->isAncestor(other.second.window);
        };
        // Boxes and what lies in them don't count, nor does the root. A null taker leaves the
        // window remembered before.
        if (taker && taker != context.getRootWindow() && std::ranges::none_of(boxes, isIn)) former = taker;
    };
    // Both are read before the lines below make this box modal and active, which would hide who
    // was there.
    remember(modal, context.getModalWindow());
    remember(active, context.getRootWindow()->getActiveChild());
    window->setModalState(true);
    BringToFront(*window);
    CEGUI::Window* typedIn = box.maxLength ? window->getChild("Box/Input") : window;
    // While a window holds the input, as a pressed button does, the focus is left alone so that
    // the press can end normally.
    if (!typedIn->isActive() && !window->getCaptureWindow()) typedIn->activate();
}

// From the right, where the main one stands.
void MessageBoxManager::AddButtons(int id, CEGUI::Window& frame) {
    // The box must be in the map already, as the index would otherwise add an empty one. Its frame
    // must have its width, from which the places are counted.
    const auto& answers = boxes[id].box.answers;
    float right = frame.getPixelSize().d_width - 16;
    for (size_t i = answers.size(); i-- > 0;) {
        bool isMain = i + 1 == answers.size();
        CEGUI::Window* button = CreateWindowFromLookNFeel(isMain ? L"Button/PrimaryButton" : L"Button/BasicButton");
        std::wstring text = answers[i].text;
        if (text.empty()) text = Locale::LocaleInstance().Translate(L"$UI.MsgBoxButton.Ok$");
        button->setText(ToCegui(text));
        float width = std::max(96.0f, button->getFont()->getTextExtent(button->getText()) + 32);
        // In a frame 400 wide, a main button of 96 reaches from 288 to 384, and the next one ends
        // at 280.
        button->setArea(CEGUI::URect(Pixels(right - width), {1, -16 - ButtonHeight}, Pixels(right), {1, -16}));
        right -= width + 8;
        button->subscribeEvent(CEGUI::PushButton::EventClicked, [this, id, i](const CEGUI::EventArgs&) {
            Answer(id, i);
            return true;
        });
        frame.addChild(button);
    }
}

// With two answers F1 gives the last, F2 and Escape the first, and Enter none. A single answer is
// given by Enter, Escape or F1. For other keys false tells the library that they weren't handled.
bool MessageBoxManager::OnKey(int id, int scanCode) {
    auto found = boxes.find(id);
    if (found == boxes.end()) return false;
    size_t count = found->second.box.answers.size();
    // Somebody who writes a chat while a question comes must not answer it by Enter; a notice may go.
    bool closes = count == 1 && (scanCode == Event::Enter || scanCode == Event::Escape);
    bool accepts = closes || (scanCode == Event::F1 && count > 0);
    bool refuses = (scanCode == Event::F2 || scanCode == Event::Escape) && count > 1;
    if (accepts || refuses) Answer(id, accepts ? count - 1 : 0);
    return accepts || refuses;
}

void MessageBoxManager::Answer(int id, size_t answer) {
    auto found = boxes.find(id);
    if (found == boxes.end()) return;
    // The box and the typed text are taken out first, because Hide destroys the window and the
    // entry.
    MessageBox box = std::move(found->second.box);
    std::wstring input = CEGUIStringToWide(found->second.window->getChild("Box/Input")->getText());
    Hide(id);
    // The text goes only to the main answer, the last one, and before its action runs.
    if (box.typed && answer + 1 == box.answers.size()) box.typed(input);
    if (box.answers[answer].act) box.answers[answer].act();
}

void MessageBoxManager::Hide(int id) {
    // Taken out of the map before its window goes, so that what follows sees only the boxes that
    // are left.
    auto hidden = boxes.extract(id);
    if (!hidden) return;
    CEGUI::Window* window = hidden.mapped().window;
    window->setModalState(false);
    DestroyWindow(window);
    // The box hidden may have been any of them; the foremost that is left is darkened and made
    // modal again.
    if (!boxes.empty()) return Darken(*boxes.rbegin()->second.window, true), KeepInFront();
    // A modal window that is hidden or disabled would take all input and couldn't be used, so it
    // doesn't get the state back.
    if (modal && modal->isEffectiveVisible() && !modal->isDisabled()) modal->setModalState(true);
    if (active) active->activate();
}

// A null owner means every box that has an owner; boxes without one stay. The ids are gathered
// first, since Hide removes entries that the loop would stand on.
void MessageBoxManager::HideOwned(const void* owner) {
    std::vector<int> owned;
    for (const auto& [id, shown] : boxes)
        if (shown.box.owner && (!owner || shown.box.owner == owner)) owned.push_back(id);
    for (int id : owned) Hide(id);
}

void MessageBoxManager::HideReplaceable() {
    // One is all there can be, since Show hides the former before it adds another.
    auto found = std::ranges::find_if(boxes, [](const auto& other) { return other.second.box.replaceable; });
    if (found != boxes.end()) Hide(found->first);
}

// No answer is given and no action runs, not even for a countdown.
void MessageBoxManager::HideAll() {
    while (!boxes.empty()) Hide(boxes.begin()->first);
}

void MessageBoxManager::Update(float seconds) {
    constexpr float BusyTurns = 0.33f; // a second
    std::vector<int> expired;
    for (auto& [id, shown] : boxes) {
        if (!IsWaiting(shown.box)) continue;
        shown.passed += seconds;
        // A busy box fills its bar again about every 3 seconds and never expires, even if it has
        // seconds. A countdown of 10 seconds stands at 0.6 after 4; its seconds are above 0 here,
        // so the division holds.
        float progress = shown.box.busy ? std::fmod(shown.passed * BusyTurns, 1.0f)
                                        : std::max(0.0f, 1 - shown.passed / shown.box.seconds);
        static_cast<CEGUI::ProgressBar*>(shown.window->getChild("Box/Time"))->setProgress(progress);
        if (!shown.box.busy && shown.passed >= shown.box.seconds) expired.push_back(id);
    }
    for (int id : expired) {
        // Looked up again, because the action of a box that expired before it may have hidden this
        // one.
        auto found = boxes.find(id);
        if (found == boxes.end()) continue;
        // Moved out before Hide destroys the box, and called after it, so that the action may show
        // a new one.
        auto act = std::move(found->second.box.expired);
        Hide(id);
        if (act) act();
    }
}

}
