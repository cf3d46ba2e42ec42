#include "visuals/mirvocegui/MessageBoxManager.h"

#include "base/Exception.h"
#include "runtime/locale/Locale.h"
#include "visuals/mirvocegui/MirvoCEGUI.h"
#include "visuals/mirvocegui/Text.h"

#include <CEGUI/Font.h>
#include <CEGUI/Window.h>
#include <CEGUI/WindowManager.h>
#include <CEGUI/widgets/Editbox.h>
#include <CEGUI/widgets/ProgressBar.h>
#include <CEGUI/widgets/PushButton.h>

#include <cmath>

namespace Kesk::Vorxen::MirvoCEGUI {

static constexpr float ButtonHeight = 32;

static CEGUI::UDim Pixels(float pixels) { return {0, pixels}; }

MessageBoxManager::~MessageBoxManager() { HideAll(); }

int MessageBoxManager::Show(MessageBox box) {
    CEGUI::Window* window = LoadLayout(L"MessageBox.layout");
    if (!window) throw Fail(L"Not Load MessageBox");
    CEGUI::Window& screen = MirvoCEGUIInstance().GetRoot();
    if (boxes.empty()) {
        active = screen.getActiveChild();
        modal = screen.getGUIContext().getModalWindow();
    }
    int id = ++lastId;
    Shown& shown = boxes[id] = {std::move(box), window};
    window->setName(ToCegui(Format(L"MessageBox%d", id)));
    screen.addChild(window);
    window->setAlwaysOnTop(true);
    window->setModalState(true);

    CEGUI::Window& frame = *window->getChild("Box");
    CEGUI::Window& label = *frame.getChild("Text");
    label.setText(ToCegui(shown.box.text));
    float textHeight = std::max(2 * label.getFont()->getLineSpacing(), GetTextHeight(label));
    label.setHeight(Pixels(textHeight));
    float y = label.getYPosition().d_offset + textHeight + 16;
    auto place = [&](CEGUI::Window& child, bool visible) {
        child.setVisible(visible);
        child.setYPosition(Pixels(y));
        if (visible) y += child.getHeight().d_offset + 16;
    };
    auto& field = static_cast<CEGUI::Editbox&>(*frame.getChild("Input"));
    bool hasField = shown.box.maxLength > 0, isWaiting = shown.box.seconds > 0 || shown.box.busy;
    field.setMaxTextLength(shown.box.maxLength);
    place(field, hasField);
    place(*frame.getChild("Time"), isWaiting);
    if (shown.box.answers.empty() && !isWaiting) shown.box.answers.emplace_back();
    if (!shown.box.answers.empty()) {
        AddButtons(id, frame, y);
        y += ButtonHeight + 16;
    }
    frame.setHeight(Pixels(y));

    window->subscribeEvent(CEGUI::Window::EventKeyDown, [this, id](const CEGUI::EventArgs& args) {
        return OnKey(id, static_cast<const CEGUI::KeyEventArgs&>(args).scancode);
    });
    field.subscribeEvent(
        CEGUI::Editbox::EventTextAccepted, [this, id](const CEGUI::EventArgs&) { return OnKey(id, CEGUI::Key::F1); });
    (hasField ? &field : window)->activate();
    return id;
}

// From the right, where the main one stands.
void MessageBoxManager::AddButtons(int id, CEGUI::Window& frame, float y) {
    const auto& answers = boxes[id].box.answers;
    float right = frame.getPixelSize().d_width - 16;
    for (size_t i = answers.size(); i-- > 0;) {
        bool isMain = i + 1 == answers.size();
        CEGUI::Window* button = CreateWindowFromLookNFeel(isMain ? L"Button/PrimaryButton" : L"Button/BasicButton");
        std::wstring text = answers[i].text;
        if (text.empty()) text = Locale::LocaleInstance().Translate(L"$UI.MsgBoxButton.Ok$");
        button->setText(ToCegui(text));
        float width = std::max(96.0f, button->getFont()->getTextExtent(button->getText()) + 32);
        button->setArea(CEGUI::URect(Pixels(right - width), Pixels(y), Pixels(right), Pixels(y + ButtonHeight)));
        right -= width + 8;
        button->subscribeEvent(CEGUI::PushButton::EventClicked, [this, id, i](const CEGUI::EventArgs&) {
            Answer(id, i);
            return true;
        });
        frame.addChild(button);
    }
}

bool MessageBoxManager::OnKey(int id, int scanCode) {
    auto found = boxes.find(id);
    if (found == boxes.end()) return false;
    size_t count = found->second.box.answers.size();
    // Somebody who writes a chat while a question comes must not answer it by Enter; a notice may go.
    bool closes = count == 1 && (scanCode == CEGUI::Key::Return || scanCode == CEGUI::Key::Escape);
    bool accepts = closes || (scanCode == CEGUI::Key::F1 && count > 0);
    bool refuses = (scanCode == CEGUI::Key::F2 || scanCode == CEGUI::Key::Escape) && count > 1;
    if (accepts || refuses) Answer(id, accepts ? count - 1 : 0);
    return accepts || refuses;
}

void MessageBoxManager::Answer(int id, size_t answer) {
    auto found = boxes.find(id);
    if (found == boxes.end()) return;
    MessageBox box = std::move(found->second.box);
    std::wstring input = CEGUIStringToWide(found->second.window->getChild("Box/Input")->getText());
    Hide(id);
    if (box.typed && answer + 1 == box.answers.size()) box.typed(input);
    if (box.answers[answer].act) box.answers[answer].act();
}

void MessageBoxManager::Hide(int id) {
    auto hidden = boxes.extract(id);
    if (!hidden) return;
    CEGUI::Window* window = hidden.mapped().window;
    window->setModalState(false);
    DestroyWindow(window);
    if (!boxes.empty()) return boxes.rbegin()->second.window->setModalState(true);
    const auto& windows = CEGUI::WindowManager::getSingleton();
    if (windows.isAlive(modal) && modal->isEffectiveVisible()) modal->setModalState(true);
    if (windows.isAlive(active)) active->activate();
}

void MessageBoxManager::HideAll() {
    while (!boxes.empty()) Hide(boxes.begin()->first);
}

void MessageBoxManager::Update(float seconds) {
    constexpr float BusyTurns = 0.33f; // a second
    std::vector<int> expired;
    for (auto& [id, shown] : boxes) {
        if (shown.box.seconds <= 0 && !shown.box.busy) continue;
        shown.passed += seconds;
        float progress = shown.box.busy ? std::fmod(shown.passed * BusyTurns, 1.0f)
                                        : std::max(0.0f, 1 - shown.passed / shown.box.seconds);
        static_cast<CEGUI::ProgressBar*>(shown.window->getChild("Box/Time"))->setProgress(progress);
        if (!shown.box.busy && shown.passed >= shown.box.seconds) expired.push_back(id);
    }
    for (int id : expired) {
        auto found = boxes.find(id);
        if (found == boxes.end()) continue;
        auto act = std::move(found->second.box.expired);
        Hide(id);
        if (act) act();
    }
}

}
