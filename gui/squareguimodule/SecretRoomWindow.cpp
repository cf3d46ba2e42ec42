/*
 * Asks for a room key and hands the result to whoever opened the window. Open stores the answer
 * function, so it has to come before Confirm can run. Closing or cancelling does not call that
 * function.
 */
#include "gui/squareguimodule/SecretRoomWindow.h"

#include "displaydata/ForbiddenWords.h"
#include "gui/clientlogic/item/PlayerStore.h"

namespace Kesk::Vorxen::VorxenUIForCEGUI::GUI {

SecretRoomWindow::SecretRoomWindow(StageGUIBase& gui, const std::wstring& layout, const std::wstring& button)
    : StageDialog(gui, layout,
          {
              {button, On::Click, [this] { Confirm(); }},
              {L"", On::Accept, [this] { Confirm(); }},
              {L"", On::Cancel, [this] { Hide(); }},
              {L"/Close.Button", On::Click, [this] { Hide(); }},
          }) {}

void SecretRoomWindow::Open(std::function<void(const std::optional<std::wstring>&)> answer) {
    confirmed = std::move(answer);
    At(L"/RoomKey.EditBox").SetText(L"");
    Show();
    TakeKeyboard();
}

void SecretRoomWindow::Confirm() {
    std::wstring key = At(L"/RoomKey.EditBox").GetText();
    // An empty key or an own store keeps the window open, and the answer is not called.
    if (key.empty()) return;
    if (state.store.IsOwn()) return state.notices.Box(L"Store_GameStart_StoreUseState");
    Hide();
    bool valid = MirvoBase::IsAllowedName(key) && MirvoBase::IsValidTextLength(key, 4, 16);
    if (!valid) state.notices.Box(L"JoinPrivateStage_Error_WrongPassword");
    // A refused key is still answered, with nothing, so that the caller can close its own windows
    // too.
    confirmed(valid ? std::optional(key) : std::nullopt);
}

}
