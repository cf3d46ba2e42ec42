#include "gui/core/Dialog.h"

#include "base/Exception.h"
#include "visuals/mirvocegui/MirvoCEGUI.h"
#include "visuals/mirvocegui/Text.h"

#include <CEGUI/CEGUI.h>

namespace Kesk::Vorxen::VorxenUIForCEGUI {

static void CollectFields(CEGUI::Window& window, std::vector<View>& fields) {
    for (size_t i = 0; i < window.getChildCount(); ++i) {
        CEGUI::Window& child = *window.getChildAtIdx(i);
        if (dynamic_cast<CEGUI::Editbox*>(&child) || dynamic_cast<CEGUI::MultiLineEditbox*>(&child))
            fields.push_back(&child);
        else CollectFields(child, fields);
    }
}

static View Load(const std::wstring& layout, View parent) {
    CEGUI::Window* window = MirvoCEGUI::LoadLayout(layout + L".layout");
    if (!window) throw Exception(L"Not Load " + layout);
    window->hide();
    CEGUI::Window& owner = parent ? *parent.Get() : MirvoCEGUI::MirvoCEGUIInstance().GetRoot();
    // The library wants different names, also of a window and the one that takes its place.
    for (int copy = 2; owner.isChild(window->getName()); ++copy)
        window->setName(MirvoCEGUI::ToCegui(Format(L"%s%d", layout, copy)));
    owner.addChild(window);
    return window;
}

Dialog::Dialog(const std::wstring& layout, const std::vector<Binding>& bindings, View parent)
    : root(Load(layout, parent)) {
    CollectFields(*root.Get(), fields);
    for (const auto& [path, event, command] : bindings) Bind(path, event, command);
    if (fields.size() > 1) Bind(L"", On::Tab, [this] { GoToNextField(); });
    if (auto* frame = dynamic_cast<CEGUI::FrameWindow*>(root.Get())) {
        View(frame->getCloseButton()).Bind(On::Click, [this] { Hide(); });
        Bind(L"", On::Cancel, [this] { Hide(); });
    }
}

void Dialog::Bind(const std::wstring& path, On event, const std::function<void()>& command) {
    At(path).Bind(event, command);
    // Fields keep their keys from the window.
    if (path.empty() && (event == On::Accept || event == On::Cancel || event == On::Tab))
        for (View field : fields) field.Bind(event, command);
}

Dialog::~Dialog() { MirvoCEGUI::DestroyWindow(root.Get()); }

void Dialog::GoToNextField() {
    auto active = std::ranges::find_if(fields, &View::HasFocus);
    size_t first = active == fields.end() ? 0 : active - fields.begin() + 1;
    for (size_t i = 0; i < fields.size(); ++i) {
        View next = fields[(first + i) % fields.size()];
        if (next.Get()->isEffectiveVisible() && !next.Get()->isEffectiveDisabled()) return next.Focus();
    }
}

void Dialog::Show() {
    root.SetVisible(true);
    if (root.Get()->isMousePassThroughEnabled()) return;
    root.Focus();
    if (!fields.empty()) fields.front().Focus();
}

void Dialog::Hide() {
    root.Get()->setModalState(false);
    root.SetVisible(false);
}

void Dialog::ShowModal() {
    Show();
    root.Get()->setModalState(true);
}

}
