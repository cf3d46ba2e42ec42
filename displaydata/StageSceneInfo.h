/*
 * Collects what surrounds the play in a stage: camera, music, fog, lights, texts, cinemas and
 * placed objects. StageSceneInfo is the root and owns everything; the records before it are its
 * parts, kept by name in maps or in order in lists. One pass through its Fields reads or writes
 * the whole tree, as each nested record passes on its own fields.
 */
#pragma once

#include "displaydata/ObjectRecords.h"

namespace Kesk::Vorxen::MirvoBase::Info {

struct CameraInitializeInfo {
    static constexpr auto TypeName = L"Info";
    int32_t Perspective = 1;

    void Fields(auto& f) { f.Optional(L"Perspective", Perspective); }
};

struct AmbienceSoundInfo {
    static constexpr auto TypeName = L"Info";
    uint16_t Type = 0;
    // On unless the data say 0, so an entry can be switched off without being deleted. The same
    // goes for the other Enabled flags below.
    bool Enabled = true;
    // Both delays are required, and nothing here checks that the smaller one comes first.
    float MinRandomDelay = 0, MaxRandomDelay = 0;

    void Fields(auto& f) {
        f.Optional(L"Type", Type);
        OptionalAs<int16_t>(f, L"Enabled", Enabled);
        f(L"MinRandomDelay", MinRandomDelay);
        f(L"MaxRandomDelay", MaxRandomDelay);
    }
};

struct MapObjectInfo {
    static constexpr auto TypeName = L"Info";
    bool Enabled = true;
    // These have no initializers of their own, as Fields requires all three.
    Math::Vector3 Position, Direction, Scale;
    std::wstring DefaultAnimation = L"Stand", AnimationPath, EffectPath;

    void Fields(auto& f) {
        OptionalAs<int16_t>(f, L"Enabled", Enabled);
        f(L"Position", Position);
        f(L"Direction", Direction);
        f(L"Scale", Scale);
        f.Optional(L"DefaultAnimation", DefaultAnimation);
        f.Optional(L"AnimationPath", AnimationPath);
        f.Optional(L"EffectPath", EffectPath);
    }
};

// A misc object that the client itself puts into the stage.
struct ClientObjectInfo {
    static constexpr auto TypeName = L"Info";
    uint32_t Serial = 0;
    Math::Vector3 Position = {1, 1, 1}, Direction = {1, 0, 0}, Scale = {1, 0, 0};
    // Names the object to place by hash; it stays 0 when the data give none.
    uint32_t Hash = 0;

    void Fields(auto& f) {
        f.Optional(L"Serial", Serial);
        f.Optional(L"Position", Position);
        f.Optional(L"Direction", Direction);
        f.Optional(L"Scale", Scale);
        f.Optional(L"Hash", Hash);
    }
};

struct FogObjectInfo {
    static constexpr auto TypeName = L"Info";
    bool Enabled = true;
    Math::Vector3 Position, Scale;
    std::wstring FogPath;

    void Fields(auto& f) {
        OptionalAs<int16_t>(f, L"Enabled", Enabled);
        f(L"Position", Position);
        f(L"Scale", Scale);
        f(L"FogPath", FogPath);
    }
};

struct LightObjectInfo {
    static constexpr auto TypeName = L"Info";
    bool Enabled = true;
    Math::Vector3 Position;
    std::wstring DataPath;

    void Fields(auto& f) {
        OptionalAs<int16_t>(f, L"Enabled", Enabled);
        f(L"Position", Position);
        f.Optional(L"DataPath", DataPath);
    }
};

struct DisplayTextItem {
    static constexpr auto TypeName = L"Item";
    int32_t Type = 0;
    std::wstring Text;
    uint32_t TextHash = 0;

    void Fields(auto& f) {
        f(L"Type", Type);
        f(L"Text", Text);
        // Derived from the Text that was just read, so it must stay behind that field. A Text
        // changed later in code keeps the old hash.
        if (f.reading) TextHash = StringUtil::Hash(Text);
    }
};

// What is shown around the fight in one stage.
struct StageSceneInfo {
    static constexpr auto TypeName = L"Info";
    std::wstring Title, Note, Description;
    Math::Vector3 InitialCameraPosition;
    std::wstring BGM;
    std::vector<std::wstring> PreloadModels, PreloadEffects;
    std::wstring MissionDescription, MinimapBackgroundImagePath;
    // Kept as numbers, so they go through Optional without a conversion. Both are 1 unless the
    // data say otherwise.
    int32_t MinimapVisionFog = 1, MinimapMovingFog = 1;
    CameraInitializeInfo CameraInitialize;
    // A map keeps one entry per name and walks them in the order of the names, not of the data.
    // The vectors in this record do keep the order of the data.
    std::map<std::wstring, AmbienceSoundInfo> AmbienceSound;
    std::map<std::wstring, MapObjectInfo> MapObject;
    std::map<std::wstring, ClientObjectInfo> ClientObject;
    std::map<std::wstring, FogObjectInfo> FogObject;
    // These cinemas can differ by class, since the record holds a list for the classes beside the
    // common cinema.
    std::map<std::wstring, ClassCinemaInfo> FlashObject;
    std::map<std::wstring, Math::Vector4> LightColor;
    std::map<std::wstring, LightObjectInfo> LightObject;
    std::vector<DisplayTextItem> DisplayText;
    std::vector<std::wstring> OpeningCinemas, EndingCinemas;
    std::wstring CampfireCinema;

    void Fields(auto& f) {
        f.Optional(L"Title", Title);
        f.Optional(L"Note", Note);
        f.Optional(L"Description", Description);
        f.Optional(L"InitialCameraPosition", InitialCameraPosition);
        f.Optional(L"BGM", BGM);
        f.Optional(L"PreloadModels", PreloadModels);
        f.Optional(L"PreloadEffects", PreloadEffects);
        f.Optional(L"MissionDescription", MissionDescription);
        f.Optional(L"MinimapBackgroundImagePath", MinimapBackgroundImagePath);
        f.Optional(L"MinimapVisionFog", MinimapVisionFog);
        f.Optional(L"MinimapMovingFog", MinimapMovingFog);
        // The one required field. The record has to be there, although the Perspective inside it
        // may be missing and is then 1.
        f(L"CameraInitialize", CameraInitialize);
        f.Optional(L"AmbienceSound", AmbienceSound);
        f.Optional(L"MapObject", MapObject);
        f.Optional(L"ClientObject", ClientObject);
        f.Optional(L"FogObject", FogObject);
        f.Optional(L"FlashObject", FlashObject);
        f.Optional(L"LightColor", LightColor);
        f.Optional(L"LightObject", LightObject);
        f.Optional(L"DisplayText", DisplayText);
        f.Optional(L"OpeningCinemas", OpeningCinemas);
        f.Optional(L"EndingCinemas", EndingCinemas);
        f.Optional(L"CampfireCinema", CampfireCinema);
    }
};

}
