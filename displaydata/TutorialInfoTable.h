#pragma once

#include "displaydata/TutorialRecords.h"

namespace Kesk::Vorxen::MirvoBase::Info {

// Where the buttons of the offered helps stand.
struct TutorialConstants {
    std::wstring ButtonFlashPath;
    float ButtonInterval = 0, FlashSize = 0, ButtonHeight = 0;
    Math::Vector2 FlashInterval, ButtonInitPoint, ButtonLimitPoint;

    void Fields(auto& f) {
        f(L"ButtonFlashPath", ButtonFlashPath);
        f(L"ButtonInterval", ButtonInterval);
        f(L"FlashSize", FlashSize);
        f(L"ButtonHeight", ButtonHeight);
        f(L"FlashInterval", FlashInterval);
        f(L"ButtonInitPoint", ButtonInitPoint);
        f(L"ButtonLimitPoint", ButtonLimitPoint);
    }
};

// The tutorials, and what each character has seen of them.
class TutorialInfoTable : public TutorialConstants {
public:
    enum Kind { Basic, Help, Combo };

    std::map<int32_t, Tutorial> TutorialInfos;
    std::map<int32_t, HelpTutorial> HelpTutorialInfos;
    std::map<int32_t, std::map<int32_t, Tutorial>> ComboTutorialInfos; // by class, then index

    const Tutorial* GetBasicTutorialInfo(int32_t index) const;
    const Tutorial* GetComboTutorialInfo(int32_t classType, int32_t index) const;
    const HelpTutorial* FindTutorialInfo(int32_t index) const;

    // The last player level at which the tutorial is shown.
    int32_t GetTutorialLevel(int32_t kind, int32_t index) const;

    // The player's own file, which remembers all that follows.
    void LoadTutorialCompleteTable();
    void SaveTutorialCompleteTable() const;

    using Text = const std::wstring&;

    // A new character may have the name of a deleted one.
    void ForgetCharacter(Text character);

    // A help counts as soon as it was offered.
    bool IsTutorialComplete(Text character, int32_t kind, int32_t index) const;
    void SetTutorialComplete(Text character, int32_t kind, int32_t index);

    // The helps that were offered and not yet read.
    std::vector<int32_t> GetCreatedHelpTutorials(Text character) const;
    void AddCreatedHelpTutorial(Text character, int32_t index);
    bool IsCreatedHelpTutorial(Text character, int32_t index) const;

    // Whether the character has neither read nor been offered a help.
    bool IsHelpHistoryEmpty(Text character) const;

private:
    const std::map<int32_t, bool>& GetComplete(Text character, int32_t kind) const;

    std::map<std::wstring, std::map<int32_t, std::map<int32_t, bool>>> TutorialCompleteTable; // character, kind, index
    std::map<std::wstring, std::vector<int32_t>> CreatedHelpTutorialList;
};

}
