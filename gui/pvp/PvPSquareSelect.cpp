#include "gui/pvp/PvPSquareSelect.h"

#include "gui/core/GUIManager.h"
#include "gui/core/SquareRows.h"

namespace Kesk::Vorxen::VorxenUIForCEGUI::GUI {

PvPSquareSelect::PvPSquareSelect(IPvPGUI::IEventListener& listener)
    : Dialog(
          L"PvPSquareSelect", {{L"", On::Accept, [this] { Join(); }}, {L"/JoinSquare", On::Click, [this] { Join(); }},
                                  {L"/ServerList", On::Change, [this] { ShowChoice(); }}}),
      listener(listener), rows(At(L"/ServerList"), L"ItemEntry/SquareSelectItem",
                              {{L"", On::DoubleClick, [this](const std::wstring&) { Join(); }}}) {}

void PvPSquareSelect::Show() {
    Dialog::Show();
    rows.Unselect();
    Session& session = GUIManager::Instance().GetSession();
    auto show = [&] {
        SetSquareList(rows, session.squares);
        ShowChoice();
    };
    heard = session.placesListed.Connect(show);
    show();
    listener.RequestSquareList();
}

void PvPSquareSelect::Hide() {
    heard.reset();
    Dialog::Hide();
}

void PvPSquareSelect::ShowChoice() { At(L"/JoinSquare").SetEnabled(rows.GetSelected().has_value()); }

void PvPSquareSelect::Join() {
    if (auto square = rows.GetSelected()) listener.GoTo({Destination::Square, *square});
}

}
