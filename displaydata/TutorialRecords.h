/*
 * Describes tutorials as plain data: a tutorial is a row of scenes, and a scene combines flashes,
 * a tooltip and a message box with its own time and input settings. A help stands apart from
 * these, with a range of levels and pages of text. The records share one pattern, in which Fields
 * hands the members with their names to a visitor f, directly or through Optional. Since f is a
 * template parameter, one list of fields can serve different visitors.
 */
#pragma once

#include "base/serializer/Stream.h"

// What the tutorial puts on the screen.
namespace Kesk::Vorxen::MirvoBase::Info {

struct Position {
    static constexpr auto TypeName = L"Kesk::Vorxen::MirvoBase::Info::Position";
    Math::Vector2 X, Y;

    void Fields(auto& f) {
        f.Optional(L"X", X);
        f.Optional(L"Y", Y);
    }
};

struct FlashInfo {
    static constexpr auto TypeName = L"Kesk::Vorxen::MirvoBase::Info::FlashInfo";
    std::wstring FlashPath;
    float ShowTime = 0;
    // The type is written with its namespace because the member of the same name hides it inside
    // this struct.
    Info::Position Position;
    Math::Vector2 Size;
    uint32_t HorzAlignment = 1, VertAlignment = 0;
    bool AlwaysOnTop = false;

    void Fields(auto& f) {
        f.Optional(L"FlashPath", FlashPath);
        f.Optional(L"ShowTime", ShowTime);
        f.Optional(L"Position", Position);
        f.Optional(L"Size", Size);
        f.Optional(L"HorzAlignment", HorzAlignment);
        f.Optional(L"VertAlignment", VertAlignment);
        f.Optional(L"AlwaysOnTop", AlwaysOnTop);
    }
};

struct ToolTipInfo {
    // This name differs from the struct's own, so renaming the struct is no reason to change the
    // string.
    static constexpr auto TypeName = L"Kesk::Vorxen::MirvoBase::Info::ToolTip";
    uint32_t Type = 0;
    std::wstring Value;
    float ShowTime = 0;
    Info::Position Position;
    uint32_t HorzAlignment = 1, VertAlignment = 0;
    bool FadeIn = true, FadeOut = true, AlwaysOnTop = false;

    void Fields(auto& f) {
        // Type is the one field here that does not go through Optional.
        f(L"Type", Type);
        f.Optional(L"Value", Value);
        f.Optional(L"ShowTime", ShowTime);
        f.Optional(L"Position", Position);
        f.Optional(L"HorzAlignment", HorzAlignment);
        f.Optional(L"VertAlignment", VertAlignment);
        f.Optional(L"FadeIn", FadeIn);
        f.Optional(L"FadeOut", FadeOut);
        f.Optional(L"AlwaysOnTop", AlwaysOnTop);
    }
};

// Inherits the tooltip's members and Fields, so a field added there appears here too. TypeName
// hides the inherited one to keep the two apart.
struct MsgBoxInfo : ToolTipInfo {
    static constexpr auto TypeName = L"Kesk::Vorxen::MirvoBase::Info::TutorMsgBox";

    // The default is changed in the constructor because the member belongs to the base. It is only
    // a starting value, which a visitor in Fields can still overwrite.
    MsgBoxInfo() { AlwaysOnTop = true; }
};

struct Tutorial {
    static constexpr auto TypeName = L"Kesk::Vorxen::MirvoBase::Info::Tutorial";

    // One scene.
    struct Info {
        static constexpr auto TypeName = L"Kesk::Vorxen::MirvoBase::Info::Tutorial::Info";
        float ShowTime = 0;
        std::vector<FlashInfo> FlashInfos;
        // Inside this struct the bare name Info means the scene itself, so the namespace has to be
        // reached through MirvoBase.
        MirvoBase::Info::ToolTipInfo ToolTipInfo;
        MirvoBase::Info::MsgBoxInfo MsgBoxInfo;
        // The text "NONE", not an empty string, is the starting value here and for Combo.
        std::wstring Input = L"NONE";
        bool MoveDlg = false, Lock = false;
        std::wstring Combo = L"NONE";

        void Fields(auto& f) {
            f.Optional(L"ShowTime", ShowTime);
            f.Optional(L"FlashInfos", FlashInfos);
            f.Optional(L"ToolTipInfo", ToolTipInfo);
            f.Optional(L"MsgBoxInfo", MsgBoxInfo);
            f.Optional(L"Input", Input);
            f.Optional(L"MoveDlg", MoveDlg);
            f.Optional(L"Lock", Lock);
            f.Optional(L"Combo", Combo);
        }
    };

    int32_t Level = 1; // the last one at which it is shown
    std::vector<Info> TutorialScenes;

    void Fields(auto& f) {
        f.Optional(L"Level", Level);
        // The scenes do not go through Optional, while the level does and starts at 1.
        f(L"TutorialScenes", TutorialScenes);
    }
};

using TutorialInfo = Tutorial;

struct HelpTutorial {
    static constexpr auto TypeName = L"Kesk::Vorxen::MirvoBase::Info::HelpTutorial";
    // With both limits at their defaults the range covers level 1 alone.
    int32_t LowerLimitLevel = 1, UpperLimitLevel = 1;
    std::wstring MainTitle, IconPath;
    std::vector<std::pair<std::wstring, std::wstring>> Infos; // pages of title and text

    // Empty behind the last page.
    std::wstring GetPageTitle(uint32_t page) const { return page < Infos.size() ? Infos[page].first : L""; }
    // With two pages, page 1 gives the second text and page 2 an empty one. As the number is
    // unsigned, a caller's -1 becomes huge and gives an empty text too.
    std::wstring GetPageText(uint32_t page) const { return page < Infos.size() ? Infos[page].second : L""; }

    void Fields(auto& f) {
        f.Optional(L"LowerLimitLevel", LowerLimitLevel);
        f.Optional(L"UpperLimitLevel", UpperLimitLevel);
        f.Optional(L"MainTitle", MainTitle);
        f.Optional(L"IconPath", IconPath);
        f.Optional(L"Infos", Infos);
    }
};

}
