#pragma once

#include "gui/core/Dialog.h"
#include "net/protocol/GuildRecords.h"

namespace Kesk::Vorxen::VorxenUIForCEGUI::GUI {

class GuildGUI;

// The names and rights of the grades. Everybody may look, the master may change them.
class GuildGradeWindow : public Dialog {
public:
    explicit GuildGradeWindow(GuildGUI& gui);
    void Show() override;

private:
    void ShowGrade(size_t grade);
    void StoreGrade();
    void Apply();

    GuildGUI& gui;
    View choice = At(L"/Grade.ComboBox"), name = At(L"/GradeName.EditBox");
    std::vector<KeskGuildInfo::GradeInfo> grades; // as edited
    size_t shown = 0;
};

// The grades of a guild as the entries of a combo box.
void ListGrades(View comboBox, const KeskGuildInfo& guild, int chosen);

}
