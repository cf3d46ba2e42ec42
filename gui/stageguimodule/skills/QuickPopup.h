#pragma once

#include "gui/clientlogic/SkillBook.h"
#include "gui/core/RowList.h"
#include "gui/stageguimodule/frame/StageDialog.h"

namespace Kesk::Vorxen::VorxenUIForCEGUI::GUI {

// The small menus of skills, emotes and call-outs, one at a time. A group opens its entries beside it, and the number
// keys choose.
class QuickPopup : public Feature {
public:
    explicit QuickPopup(StageGUIBase& gui);
    void Update(float seconds) override;

private:
    struct Entry {
        std::wstring label;
        std::function<void()> pick = {};
        uint32_t skill = 0; // it is usable once learnt, and shows the cool-down
        std::wstring title = {};
        std::vector<Entry> entries = {}; // of a group
    };

    struct Kind {
        const wchar_t *command, *title, *squareRefusal;
        std::vector<Entry> (QuickPopup::*list)();
        bool numbered;
    };
    static const Kind Kinds[];

    // One of the two lists. It is as high as its rows.
    struct List : Dialog {
        List(View parent, std::function<void(size_t)> choose, std::function<void()> close);
        void Open(const std::wstring& title, std::vector<Entry> shown, bool numbered);

        RowList<size_t> rows;
        std::vector<Entry> entries;
    };

    std::vector<Entry> ListSkills();
    std::vector<Entry> ListMotions();
    std::vector<Entry> ListVoices();
    void SendVoiceChat(int category);

    void Toggle(const Kind& kind);
    void Close();
    void SelectByKey(int digit);
    void Choose(List& list, size_t index);
    bool IsEnabled(const Entry& entry) const { return !entry.skill || state.skills.GetLevel(entry.skill) > 0; }

    StageGUIBase& gui;
    const Kind* open = nullptr;
    List main, sub;
    CoolDown voiceCoolDown;
};

}
