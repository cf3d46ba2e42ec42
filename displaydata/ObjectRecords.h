/*
 * Describes actions, projectiles, non-players, misc objects, states, stages and items as plain
 * records, which a serializer reads and writes through the same Fields method. A record owns its
 * strings, lists and nested records, and an optional field keeps its initializer when the data
 * leave it out. A stream need not be keyed; without keys only order and width tell the fields
 * apart, so both are part of the format. Members that are derived or numbered by position are not
 * serialized.
 */
#pragma once

#include "displaydata/EffectRecords.h"
#include "net/protocol/StageRecords.h"

// How the objects that the servers name only by hash look and sound.
namespace Kesk::Vorxen::MirvoBase::Info {

// Every field may be missing. An entry that says nothing of a quake, an animation or an effect
// leaves zeros and empty strings there.
struct ActionDisplayInfo {
    static constexpr auto TypeName = L"Info";
    std::wstring Name;
    float QuakeTTS = 0, QuakeTTL = 0, QuakePower = 0;
    std::wstring AnimationPath, EffectCategory, EffectPath;
    int32_t Trail = 0;
    float HittingForce = 0;

    void Fields(auto& f) {
        f.Optional(L"Name", Name);
        f.Optional(L"QuakeTTS", QuakeTTS);
        f.Optional(L"QuakeTTL", QuakeTTL);
        f.Optional(L"QuakePower", QuakePower);
        f.Optional(L"AnimationPath", AnimationPath);
        f.Optional(L"EffectCategory", EffectCategory);
        f.Optional(L"EffectPath", EffectPath);
        f.Optional(L"Trail", Trail);
        f.Optional(L"HittingForce", HittingForce);
    }
};

struct ProjectileDisplayInfo {
    static constexpr auto TypeName = L"Info";
    std::wstring Name;
    int32_t QuakeAt = 0;
    float QuakeTTS = 0, QuakeTTL = 0, QuakePower = 0;
    std::wstring AnimationPath;
    float FlyHeight = 0;
    // One on each axis keeps the model's own size when the data give no scale; a default of zero
    // would shrink it to nothing.
    Math::Vector3 Scale = {1, 1, 1};
    float DefaultHeight = 0;
    std::wstring EffectCategory, EffectPath, DestroyEffectPath;

    void Fields(auto& f) {
        f.Optional(L"Name", Name);
        f.Optional(L"QuakeAt", QuakeAt);
        f.Optional(L"QuakeTTS", QuakeTTS);
        f.Optional(L"QuakeTTL", QuakeTTL);
        f.Optional(L"QuakePower", QuakePower);
        f.Optional(L"AnimationPath", AnimationPath);
        f.Optional(L"FlyHeight", FlyHeight);
        f.Optional(L"Scale", Scale);
        f.Optional(L"DefaultHeight", DefaultHeight);
        f.Optional(L"EffectCategory", EffectCategory);
        f.Optional(L"EffectPath", EffectPath);
        f.Optional(L"DestroyEffectPath", DestroyEffectPath);
    }
};

// The shower of jewels that a killed non-player bursts into.
struct JewelInfo {
    static constexpr auto TypeName = L"Control";
    std::wstring Name;
    Math::Vector2 Size = {1, 1.5f};
    float Dispersion = 50, Force = 1;
    Math::Vector3 Color = {1, 1, 1}, Gravity = {0, -160, 0};
    Math::Vector2 TTL = {3, 5};

    void Fields(auto& f) {
        // The name is the one required field; the initializers above describe a complete shower
        // without further data.
        f(L"Name", Name);
        f.Optional(L"Size", Size);
        f.Optional(L"Dispersion", Dispersion);
        f.Optional(L"Force", Force);
        f.Optional(L"Color", Color);
        f.Optional(L"Gravity", Gravity);
        f.Optional(L"TTL", TTL);
    }
};

// How many jewels of a type.
struct Jewels {
    static constexpr auto TypeName = L"Kesk::Vorxen::MirvoBase::Database::Info::Jewels";
    int32_t Type = 0, Cnt = 0;

    void Fields(auto& f) {
        f.Optional(L"Type", Type);
        f.Optional(L"Cnt", Cnt);
    }
};

struct Event {
    static constexpr auto TypeName = L"Kesk::Vorxen::MirvoBase::Database::Info::Event";
    int32_t Type = 0;

    void Fields(auto& f) { f.Optional(L"Type", Type); }
};

struct NonPlayerDisplayInfo {
    static constexpr auto TypeName = L"Info";
    std::wstring Name, DisplayName;
    uint32_t GaugeType = 0, ReactionFlag = 0;
    bool DisableSimpleEffect = false;
    float EffectScale = 1;
    std::wstring AnimationPath, EffectCategory;
    // Written with Info:: because the member takes over the name of its type within the struct.
    // Plain "Event Event" would give the name two meanings in one class scope, which C++ forbids.
    // The same holds for Jewels.
    Info::Event Event;
    std::vector<Info::Jewels> Jewels;

    void Fields(auto& f) {
        f.Optional(L"Name", Name);
        f.Optional(L"DisplayName", DisplayName);
        f.Optional(L"GaugeType", GaugeType);
        f.Optional(L"ReactionFlag", ReactionFlag);
        // The flag is a bool here but passes as a 16-bit number. Other flags in these records use
        // 32 bits, so the two widths are not interchangeable.
        OptionalAs<int16_t>(f, L"DisableSimpleEffect", DisableSimpleEffect);
        f.Optional(L"EffectScale", EffectScale);
        f.Optional(L"AnimationPath", AnimationPath);
        f.Optional(L"EffectCategory", EffectCategory);
        f.Optional(L"Event", Event);
        // Unlike the fields before it, the list must be present, even when it is empty.
        f(L"Jewels", Jewels);
    }
};

// The start, middle and end clips have an effect each, but only the start and the end have a time,
// which is 3 unless the data say otherwise.
struct MiscDisplayInfo {
    static constexpr auto TypeName = L"Info";
    std::wstring Name, DisplayName, AnimationPath, EffectCategory, EffectPath, Description;
    Math::Vector3 Scale = {1, 1, 1};
    bool DisableSimpleEffect = false;
    std::wstring StartClip;
    float StartClipTime = 3;
    std::wstring StartClipEffect, MiddleClip, MiddleClipEffect, EndClip;
    float EndClipTime = 3;
    std::wstring EndClipEffect;
    bool EnableObjectGauge = false, EnableMinimap = false;
    Info::Event Event;
    std::vector<Info::Jewels> Jewels;

    void Fields(auto& f) {
        f.Optional(L"Name", Name);
        f.Optional(L"DisplayName", DisplayName);
        f.Optional(L"AnimationPath", AnimationPath);
        f.Optional(L"EffectCategory", EffectCategory);
        f.Optional(L"EffectPath", EffectPath);
        f.Optional(L"Description", Description);
        f.Optional(L"Scale", Scale);
        OptionalAs<int16_t>(f, L"DisableSimpleEffect", DisableSimpleEffect);
        f.Optional(L"StartClip", StartClip);
        f.Optional(L"StartClipTime", StartClipTime);
        f.Optional(L"StartClipEffect", StartClipEffect);
        f.Optional(L"MiddleClip", MiddleClip);
        f.Optional(L"MiddleClipEffect", MiddleClipEffect);
        f.Optional(L"EndClip", EndClip);
        f.Optional(L"EndClipTime", EndClipTime);
        f.Optional(L"EndClipEffect", EndClipEffect);
        Switch(f, L"EnableObjectGauge", EnableObjectGauge);
        Switch(f, L"EnableMinimap", EnableMinimap);
        f.Optional(L"Event", Event);
        f(L"Jewels", Jewels);
    }

private:
    // Keyed data name a switch only when it is on.
    static void Switch(Stream& f, Serializer::Key key, bool& on) {
        // The field is skipped in one case: writing keyed data while the switch is off. Reading
        // must always ask for it, as the member does not yet hold the stored value, and unkeyed
        // data need it to keep the fields behind it in place. So an off switch is left out of a
        // keyed file but written as 0 to an unkeyed stream. A reader that finds no key keeps the
        // initializer, which is off too.
        if (on || f.reading || !f.IsKeyed()) OptionalAs<int32_t>(f, key, on);
    }
};

struct StateBundleDisplayInfo {
    static constexpr auto TypeName = L"Info";
    std::wstring Name;
    int32_t Level = 1;
    Math::Vector4 Color = {1, 1, 1, 0};
    std::wstring EffectPath, IconName;
    // Starting at -1 keeps an entry without a type apart from one that gives type 0.
    int32_t InfluenceType = -1;

    void Fields(auto& f) {
        f.Optional(L"Name", Name);
        f.Optional(L"Level", Level);
        f.Optional(L"Color", Color);
        f.Optional(L"EffectPath", EffectPath);
        f.Optional(L"IconName", IconName);
        f.Optional(L"InfluenceType", InfluenceType);
    }
};

struct StageDisplayInfo {
    static constexpr auto TypeName = L"Info";
    std::wstring StageID;
    int32_t Difficulty = 0, Episode = 0, Stage = 0;
    // An empty EventFile means that the stage has no scripted events; EventManager::Load stops
    // there.
    std::wstring EventFile, StageFile, AcquireEventMessage, TitleId, DescriptionId, DungeonImageId, UIStageID,
        UIStageExplain;
    std::vector<std::wstring> EnableUIList;
    std::wstring DungeonID;
    uint32_t StageHash = 0; // of StageID

    void Fields(auto& f) {
        f.Optional(L"StageID", StageID);
        f.Optional(L"Difficulty", Difficulty);
        f.Optional(L"Episode", Episode);
        f.Optional(L"Stage", Stage);
        f.Optional(L"EventFile", EventFile);
        f.Optional(L"StageFile", StageFile);
        f.Optional(L"AcquireEventMessage", AcquireEventMessage);
        f.Optional(L"TitleId", TitleId);
        f.Optional(L"DescriptionId", DescriptionId);
        f.Optional(L"DungeonImageId", DungeonImageId);
        f.Optional(L"UIStageID", UIStageID);
        f.Optional(L"UIStageExplain", UIStageExplain);
        f.Optional(L"EnableUIList", EnableUIList);
        f.Optional(L"DungeonID", DungeonID);
        // The hash is not stored but worked out from the StageID just read, so this must stay
        // behind that field. Code that sets StageID by hand has to compute the hash itself, as
        // writing the record does not.
        if (f.reading) StageHash = StringUtil::Hash(StageID);
    }
};

struct CinemaInfo {
    static constexpr auto TypeName = L"Info";
    std::wstring FlashFile, BGMId;
    bool EnableFullCinema = false, EnablePossibleSkip = false;
    std::vector<std::wstring> Sounds;

    void Fields(auto& f) {
        f.Optional(L"FlashFile", FlashFile);
        f.Optional(L"BGMId", BGMId);
        OptionalAs<int32_t>(f, L"EnableFullCinema", EnableFullCinema);
        // Data that do not mention skipping allow it, though a CinemaInfo made in code starts with
        // false. The default has to be set before the read: a stored 0 then turns true into false,
        // and a missing key leaves true. Set afterwards, it would override the data.
        if (f.reading) EnablePossibleSkip = true;
        OptionalAs<int32_t>(f, L"EnablePossibleSkip", EnablePossibleSkip);
        f.Optional(L"Sounds", Sounds);
    }
};

// Adds cinemas for single classes to the common one. The entries are plain CinemaInfo, so the
// nesting ends after one level.
struct ClassCinemaInfo : CinemaInfo {
    std::vector<CinemaInfo> FlashForClass; // by class number

    void Fields(auto& f) {
        // This Fields hides the inherited one, and a member template cannot be virtual, so the
        // base fields must be passed on explicitly. They come first in the data.
        CinemaInfo::Fields(f);
        f.Optional(L"FlashForClass", FlashForClass);
    }
};

// The ending cinema can be named by id or carried whole. Both fields are optional, and nothing
// here prefers one to the other.
struct StageGroupDisplayInfo {
    static constexpr auto TypeName = L"Info";
    std::wstring EndingCinemaId;
    ClassCinemaInfo EndingCinema;
    int32_t GameType = 1, Difficulty = 0, Episode = 0, SideStageNumber = 0;

    void Fields(auto& f) {
        f.Optional(L"EndingCinemaId", EndingCinemaId);
        f.Optional(L"EndingCinema", EndingCinema);
        f.Optional(L"GameType", GameType);
        f.Optional(L"Difficulty", Difficulty);
        f.Optional(L"Episode", Episode);
        f.Optional(L"SideStageNumber", SideStageNumber);
    }
};

struct PvpStageInfo {
    static constexpr auto TypeName = L"Kesk::Vorxen::MirvoBase::Info::PvpStageInfo";
    int32_t Index = 0; // place in its file
    StageLocation License;
    std::wstring Title, Description;
    uint16_t Min = 1, Max = 1; // room members
    std::wstring MapImage;

    // Index is not serialized, so whoever loads the list must number its records. Min and Max are
    // taken as they come, without a check of one against the other.
    void Fields(auto& f) {
        f(L"License", License);
        f.Optional(L"Title", Title);
        f.Optional(L"Description", Description);
        f.Optional(L"Min", Min);
        f.Optional(L"Max", Max);
        f(L"MapImage", MapImage);
    }
};

struct TutorialStage {
    static constexpr auto TypeName = L"TutorialStage";
    uint32_t StageGroupHash = 0;
    int32_t AccessLevel = 0;
    Math::Vector2 Position;
    std::wstring ButtonText, ToolTipDescription, ClickButtonDescription;

    void Fields(auto& f) {
        f(L"StageGroupHash", StageGroupHash);
        f(L"AccessLevel", AccessLevel);
        f(L"Position", Position);
        f(L"ButtonText", ButtonText);
        f.Optional(L"ToolTipDescription", ToolTipDescription);
        f.Optional(L"ClickButtonDescription", ClickButtonDescription);
    }
};

struct SoundInfo {
    static constexpr auto TypeName = L"SoundInfo";
    std::wstring EffectName;
    bool SelfEffect = false;

    void Fields(auto& f) {
        f.Optional(L"EffectName", EffectName);
        // Passed as a bool, unlike the flags that go through OptionalAs as numbers.
        f.Optional(L"SelfEffect", SelfEffect);
    }
};

struct ItemDisplayInfo {
    static constexpr auto TypeName = L"Info";
    std::wstring Name, DisplayName, AnimationPath, EffectPath, MeshName, IconName, Description;
    Math::Vector3 Scale = {1, 1, 1};
    std::vector<SoundInfo> UseEffects;
    bool DisableSimpleEffect = false;
    int32_t ItemSubCategoryType = 0;
    GlowCondition Glow;

    void Fields(auto& f) {
        f.Optional(L"Name", Name);
        f.Optional(L"DisplayName", DisplayName);
        f.Optional(L"AnimationPath", AnimationPath);
        f.Optional(L"EffectPath", EffectPath);
        f.Optional(L"MeshName", MeshName);
        f.Optional(L"IconName", IconName);
        f.Optional(L"Description", Description);
        f.Optional(L"Scale", Scale);
        f.Optional(L"UseEffects", UseEffects);
        OptionalAs<int16_t>(f, L"DisableSimpleEffect", DisableSimpleEffect);
        f.Optional(L"ItemSubCategoryType", ItemSubCategoryType);
        f.Optional(L"Glow", Glow);
    }
};

}
