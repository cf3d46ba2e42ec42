/*
 * Lets the player choose which groups of chat types a tab page accepts, with one check box per
 * option of a table. The stored setting is the one source: ApplyStoredSettings copies it both to
 * the boxes and to the page's set of types, at construction, at each opening and after confirming.
 * The page is held by reference and must outlive the dialog.
 */
#include "gui/chat/ChattingSettingDlg.h"

#include "displaydata/DisplayDatabase.h"
#include "net/protocol/Constants.h"
#include "runtime/locale/Locale.h"

namespace Kesk::Vorxen::VorxenUIForCEGUI {

static MirvoBase::ChattingSetting& GetSetting() { return MirvoBase::DisplayDatabase::Instance().ChattingSetting; }

ChattingSettingDlg::ChattingSettingDlg(const std::wstring& optionFile, ChattingTabPageInfo& page)
    : Dialog(L"ChattingOptionDlg",
          {{L"/OKButton", On::Click, [this] { Confirm(); }}, {L"", On::Yes, [this] { Confirm(); }}}),
      options(LoadUiTable<StringArrays>(optionFile)), page(page) {
    constexpr float RowHeight = 24;
    Math::Vector2 size = GetRoot().GetSize(), list = At(L"/List").GetSize();
    // The list's designed height is swapped for what the options need: a window of 200 with a list
    // of 100 and five options becomes 200 - 100 + 120 = 220.
    GetRoot().SetSize(size.x, size.y - list.y + RowHeight * float(options.size()));
    for (const StringArray& option : options) {
        View box = At(L"/List").Add(L"CheckBox/CheckBox");
        box.SetPosition(0, RowHeight * float(boxes.size()));
        box.SetSize(list.x, RowHeight);
        box.SetText(Locale::LocalizeText(option.name));
        boxes.push_back(box);
    }
    ApplyStoredSettings();
}

void ChattingSettingDlg::ShowAbove(View chat) {
    // Brings back the stored ticks, so changes that were never confirmed are forgotten.
    ApplyStoredSettings();
    GetRoot().PlaceOnScreen({chat.GetArea().left, chat.GetArea().top - GetRoot().GetSize().y - 4});
    Show();
}

void ChattingSettingDlg::ApplyStoredSettings() {
    // Built anew from nothing, so a type that two options share stays as long as one of them is
    // on.
    page.Messages.clear();
    for (size_t i = 0; i < options.size(); ++i) {
        bool on = GetSetting().Get(options[i].name);
        boxes[i].SetSelected(on);
        if (on)
            for (const std::wstring& type : options[i].strings)
                page.Messages.insert(Constants::ConvertStringToChatTypes(type));
    }
}

void ChattingSettingDlg::Confirm() {
    // All boxes are read before ApplyStoredSettings, which sets them again from the setting.
    for (size_t i = 0; i < options.size(); ++i) GetSetting().Set(options[i].name, boxes[i].IsSelected());
    GetSetting().Save();
    ApplyStoredSettings();
    Hide();
}

}
