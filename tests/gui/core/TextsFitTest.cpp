/*
 * Opens the layouts of the game in English and in Korean and lists the texts that do not fit their
 * windows. FindClipped walks down a layout and compares each measured text, with what GetMargins
 * adds for the look, to the size of its window. All finds go into one string, so a single failure
 * names them all.
 */
#include "gui/core/View.h"
#include "tests/gui/core/GuiTest.h"
#include "tests/support/Language.h"

#include <CEGUI/CEGUI.h>

namespace Kesk::Vorxen::VorxenUIForCEGUI {
namespace {

// What a look keeps free beside its text.
float GetMargins(const View& view) {
    static constexpr std::pair<std::string_view, float> Margins[] = {{"Button/", 4}, {"Template/ImageButton", 4},
        {"CheckBox/CheckBox", 22}, {"RadioButton/RadioButton", 22}, {"RadioButton/Tab", 4}};
    CEGUI::Window& window = *view.Get();
    // A title shares its bar with the close button while that is visible, hence 66 instead of 38.
    if (dynamic_cast<CEGUI::Titlebar*>(&window)) {
        View close = static_cast<CEGUI::FrameWindow*>(window.getParent())->getCloseButton();
        return close.IsVisible() ? 66 : 38;
    }
    // The type only has to begin with the look, so "Button/" stands for a whole family.
    for (const auto& [look, margins] : Margins)
        if (window.getType().compare(0, look.size(), look.data()) == 0) return margins;
    return 0;
}

// What is wider or higher than its place, as "Layout/Child: text".
void FindClipped(const View& view, std::string& clipped) {
    CEGUI::Window& window = *view.Get();
    const std::string text = StringUtil::ToUtf8(view.GetText());
    if (Math::Vector2 size = view.GetSize(); !text.empty() && size.x > 0) {
        // Wrapped text is judged by its height alone, other text by its width alone; the side left
        // out becomes 0 and passes.
        bool isBroken = view.GetProperty(L"HorzFormatting").starts_with(L"WordWrap");
        float width = isBroken ? 0 : view.GetTextWidth() + GetMargins(view),
              height = isBroken ? view.GetTextHeight() : 0;
        // The height has one pixel to spare: 21 in 20 passes, 22 does not.
        if (width > size.x || height > size.y + 1)
            clipped +=
                Format("%s %gx%g in %gx%g: %s\n", window.getNamePath().c_str(), width, height, size.x, size.y, text);
    }
    for (size_t i = 0; i < window.getChildCount(); ++i) FindClipped(window.getChildAtIdx(i), clipped);
}

class TextsFitTest : public Tests::GuiTest, public testing::WithParamInterface<const wchar_t*> {};
INSTANTIATE_TEST_SUITE_P(, TextsFitTest, testing::Values(L"English", L"Korean"));

TEST_P(TextsFitTest, InEveryLayout) {
    for (const wchar_t* scheme : {L"Lobby", L"Loading", L"Adventure", L"Ring", L"Pvp"}) MirvoCEGUI::LoadScheme(scheme);
    Tests::SetLanguage(GetParam());
    std::string clipped;
    for (const auto& file : std::filesystem::directory_iterator(Tests::SourceFolder() / "data/ui2/Layouts")) {
        View layout = GetScreen().Add(file.path().filename().wstring());
        ASSERT_TRUE(layout) << file.path();
        FindClipped(layout, clipped);
        layout.Destroy();
    }
    EXPECT_EQ(clipped, "");
}

}
}
