/*
 * Builds question boxes from a layout, stacks their parts by pixel and keeps them by id until they
 * are answered, expire or are hidden. Buttons and timers know a box by its id alone, so one that
 * has gone is simply not found. Callbacks are moved out of a box before it is destroyed, because
 * they must outlive it.
 */
#include "runtime/mirvocegui/MessageBoxManager.h"

#include "base/Exception.h"
#include "runtime/locale/Locale.h"
#include "runtime/mirvocegui/MirvoCEGUI.h"
#include "runtime/mirvocegui/Text.h"

#include <CEGUI/Font.h>
#include <CEGUI/Window.h>
#include <CEGUI/widgets/ProgressBar.h>
#include <CEGUI/widgets/PushButton.h>

#include <cmath>
#include <ranges>

namespace Kesk::Vorxen::MirvoCEGUI {

static CEGUI::UDim Pixels(float pixels) { return {0, pixels}; }

// Estimates the wrapped lines with 5% to spare, as wrapping at words wastes room. A line of 1000
// pixels in a width of 400 gives 2.625, so 3; an empty line still counts as one.
static float CountLines(const CEGUI::Window& label, const std::wstring& text) {
    float width = label.getPixelSize().d_width, lines = 0;
    for (const std::wstring& line : StringUtil::Split(text, L'\n'))
        lines += std::max(1.0f, std::ceil(label.getFont()->getTextExtent(ToCegui(line)) * 1.05f / width));
    return lines;
}

MessageBoxManager::~MessageBoxManager() { HideAll(); }

int MessageBoxManager::Show(MessageBox box) {
    CEGUI::Window* window = LoadLayout(L"MessageBox.layout");
    if (!window) throw Fail(L"Not Load MessageBox");
    int id = ++lastId;
    MirvoCEGUIInstance().GetRoot().addChild(window);
    window->setAlwaysOnTop(true);
    window->setModalState(true);

    CEGUI::Window& frame = *window->getChild("Box");
    CEGUI::Window& label = *frame.getChild("Text");
    label.setText(ToCegui(box.text));
    float textHeight = std::max(2.0f, CountLines(label, box.text)) * label.getFont()->getLineSpacing();
    label.setHeight(Pixels(textHeight));
    // From here y is the top of the next part; hidden parts don't move it and leave no gap.
    float y = label.getYPosition().d_offset + textHeight + 16;
    auto place = [&](const char* name, bool shown) {
        CEGUI::Window& child = *frame.getChild(name);
        child.setVisible(shown);
        child.setYPosition(Pixels(y));
        if (shown) y += child.getHeight().d_offset + 16;
    };
    place("Input", box.edit);
    place("Time", box.seconds > 0);

    if (box.answers.empty()) box.answers.push_back({Locale::LocaleInstance().Translate(L"$UI.Global.MessageBox.OK$")});
    float x = frame.getPixelSize().d_width - 16;
    // Goes from right to left so that the last answer stands at the edge. In a frame of 400 pixels
    // a main button of 96 takes 288 to 384, and the next one ends at 280.
    for (size_t i = box.answers.size(); i-- > 0;) {
        bool main = i + 1 == box.answers.size();
        CEGUI::Window* button = CreateWindowFromLookNFeel(main ? L"Button/PrimaryButton" : L"Button/BasicButton");
        button->setText(ToCegui(box.answers[i].text));
        float width = std::max(96.0f, button->getFont()->getTextExtent(button->getText()) + 32);
        x -= width;
        button->setArea(CEGUI::URect(Pixels(x), Pixels(y), Pixels(x + width), Pixels(y + 32)));
        x -= 8;
        button->subscribeEvent(CEGUI::PushButton::EventClicked, [this, id, i](const CEGUI::EventArgs&) {
            Answer(id, i);
            return true;
        });
        frame.addChild(button);
    }
    frame.setHeight(Pixels(y + 32 + 16));
    (box.edit ? frame.getChild("Input") : window)->activate();
    // Stored last, because the texts and answers are read above. The move leaves the number of
    // seconds as it was, so it can still be read for the time left.
    boxes.emplace(id, Shown{std::move(box), window, box.seconds});
    return id;
}

void MessageBoxManager::Answer(int id, size_t answer) {
    auto found = boxes.find(id);
    if (found == boxes.end()) return;
    auto act = std::move(found->second.box.answers[answer].act);
    if (act && found->second.box.edit) {
        // The box must still exist here for GetInput. If the action hides it itself, the Hide
        // after it finds nothing and returns.
        act(); // it may read the field
        Hide(id);
        return;
    }
    Hide(id);
    if (act) act();
}

void MessageBoxManager::Hide(int id) {
    auto found = boxes.find(id);
    if (found == boxes.end()) return;
    found->second.window->setModalState(false);
    DestroyWindow(found->second.window);
    boxes.erase(found);
}

// Neither answers nor expiry actions are called.
void MessageBoxManager::HideAll() {
    while (!boxes.empty()) Hide(boxes.begin()->first);
}

std::wstring MessageBoxManager::GetInput(int id) const {
    auto found = boxes.find(id);
    return found == boxes.end() ? L"" : CEGUIStringToWide(found->second.window->getChild("Box/Input")->getText());
}

void MessageBoxManager::Update(float seconds) {
    // Ids are collected first, since an action may show or hide boxes and so change the map during
    // the loop.
    std::vector<int> expired;
    for (auto& [id, shown] : boxes) {
        if (shown.box.seconds <= 0) continue;
        shown.left -= seconds;
        // The bar runs from 1 down to 0: with 2.5 of 10 seconds left it stands at 0.25.
        static_cast<CEGUI::ProgressBar*>(shown.window->getChild("Box/Time"))
            ->setProgress(std::max(0.0f, shown.left / shown.box.seconds));
        if (shown.left <= 0) expired.push_back(id);
    }
    for (int id : expired) {
        auto found = boxes.find(id);
        // The action of a box that expired before it may have hidden this one, whose own action is
        // then not called.
        if (found == boxes.end()) continue;
        auto act = std::move(found->second.box.expired);
        Hide(id);
        if (act) act();
    }
}

}
