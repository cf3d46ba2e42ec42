/*
 * Records of display data for characters, quick menus, chat emotes, familiars and guild labels.
 * Each record lists its stored names once, in Fields, and a stream passes through that list both
 * to read and to write, with f.reading telling which. A plain f(...) marks a field the data must
 * have, and f.Optional one it may lack. The quoted names belong to the data format, odd spellings
 * included: a C++ member can be renamed freely, but a changed string no longer matches existing
 * data.
 */
#pragma once

#include "base/serializer/Stream.h"

namespace Kesk::Vorxen::MirvoBase::Info {

// How a player class is shown.
struct CharacterInfo {
    static constexpr auto TypeName = L"CharacterInfo";
    std::wstring SkillSlotPageBackSkinFile, SkillCategoryFile, SkillSlptPositionFile, VoiceChatTableFile,
        VoiceChatIndexTableFile, MissionClearSuccessAnimationFile, MissionClearFailedAnimationFile, Character3DFIle,
        LobbyCharacterDefaultStandAnimationName, VoiceChatSoundGroupName, EquipmentSoundGroupName,
        PartyRoomCharacterIcon;
    std::vector<std::vector<std::wstring>> LobbyActionLists;
    std::wstring CharacterFaceImage, CharacterName, CharacterClassName, CharacterDescription, QuickSkillMainTableFile2,
        CharacterSmallFaceImage, CharacterSmallFaceImageDisabled;

    // The files and the stand animation are required, whereas the sound groups, pictures and texts
    // may be missing. A new field that existing data lacks has to go through Optional.
    void Fields(auto& f) {
        f(L"SkillSlotPageBackSkinFile", SkillSlotPageBackSkinFile);
        f(L"SkillCategoryFile", SkillCategoryFile);
        f(L"SkillSlptPositionFile", SkillSlptPositionFile);
        f(L"VoiceChatTableFile", VoiceChatTableFile);
        f(L"VoiceChatIndexTableFile", VoiceChatIndexTableFile);
        f(L"MissionClearSuccessAnimationFile", MissionClearSuccessAnimationFile);
        f(L"MissionClearFailedAnimationFile", MissionClearFailedAnimationFile);
        f(L"Character3DFIle", Character3DFIle);
        f(L"LobbyCharacterDefaultStandAnimationName", LobbyCharacterDefaultStandAnimationName);
        f.Optional(L"VoiceChatSoundGroupName", VoiceChatSoundGroupName);
        f.Optional(L"EquipmentSoundGroupName", EquipmentSoundGroupName);
        f.Optional(L"PartyRoomCharacterIcon", PartyRoomCharacterIcon);
        f(L"LobbyActionLists", LobbyActionLists);
        f.Optional(L"CharacterFaceImage", CharacterFaceImage);
        f.Optional(L"CharacterName", CharacterName);
        // The fallback is set before the Optional call, so it stands where the data gives no class
        // name. It is limited to reading because on writing it would replace the real value.
        if (f.reading) CharacterClassName = L"O_O";
        f.Optional(L"CharacterClassName", CharacterClassName);
        f.Optional(L"CharacterDescription", CharacterDescription);
        f.Optional(L"QuickSkillMainTableFile2", QuickSkillMainTableFile2);
        f.Optional(L"CharacterSmallFaceImage", CharacterSmallFaceImage);
        f.Optional(L"CharacterSmallFaceImageDisabled", CharacterSmallFaceImageDisabled);
    }
};

// The innermost level of the quick menus: QuickInfos holds numbered QuickMainInfo entries, and
// each of those holds numbered QuickInfo entries. In a class's skill menus, Id names a skill group
// of that class.
struct QuickInfo {
    static constexpr auto TypeName = L"Kesk::Vorxen::MirvoBase::Info::QuickInfo";
    std::wstring Id, Output;
    // Stays at -1 when the data names no animation, which keeps 0 free as a real value.
    int32_t Animation = -1;

    void Fields(auto& f) {
        f(L"Id", Id);
        f(L"Output", Output);
        f.Optional(L"Animation", Animation);
    }
};

// An entry of a quick menu. An empty QuickSubTable is filled from the SubFile.
struct QuickMainInfo {
    static constexpr auto TypeName = L"Kesk::Vorxen::MirvoBase::Info::QuickMainInfo";
    std::wstring Id, Output, SubFile;
    // An ordered map, so the entries are walked by ascending number whatever their order in the
    // data.
    std::map<int32_t, QuickInfo> QuickSubTable;

    void Fields(auto& f) {
        f(L"Id", Id);
        f(L"Output", Output);
        f(L"SubFile", SubFile);
        // Optional because the entries may come from SubFile instead. SubFile itself is a required
        // field, even where the table is given in place.
        f.Optional(L"QuickSubTable", QuickSubTable);
    }
};

struct QuickInfos {
    static constexpr auto TypeName = L"Kesk::Vorxen::MirvoBase::Info::QuickInfos";
    std::map<int32_t, QuickMainInfo> QuickMainTable;

    void Fields(auto& f) { f(L"QuickMainTable", QuickMainTable); }
};

// A chat command with which the character plays an animation and says something.
struct EmoticonChatInfo {
    static constexpr auto TypeName = L"EmoticonChatInfo";
    std::wstring Command, Description, AnimationName;
    uint32_t AnimationAttuributes = 0;
    std::wstring ChatMessage, EffectPath;
    // VirePetAnimation is the one flag here that starts as true, so data has to switch it off
    // explicitly. The others are off unless the data sets them.
    bool AnimationLoop = false, WeaponEquipHide = false, SupportEquipHide = false, VirePetAnimation = true,
         IsListed = false;

    void Fields(auto& f) {
        f(L"Command", Command);
        f.Optional(L"Description", Description);
        // A command needs an animation name, while message and effect may be absent.
        f(L"AnimationName", AnimationName);
        f.Optional(L"AnimationAttuributes", AnimationAttuributes);
        f.Optional(L"ChatMessage", ChatMessage);
        f.Optional(L"EffectPath", EffectPath);
        f.Optional(L"AnimationLoop", AnimationLoop);
        f.Optional(L"WeaponEquipHide", WeaponEquipHide);
        f.Optional(L"SupportEquipHide", SupportEquipHide);
        f.Optional(L"VirePetAnimation", VirePetAnimation);
        f.Optional(L"IsListed", IsListed);
    }
};

// The record carries no name of its own. It is kept under the non-player's name, which must exist
// in the game database.
struct FamiliarNpcInfo {
    static constexpr auto TypeName = L"Kesk::Vorxen::MirvoBase::Info::FamiliarNpcInfo";
    std::wstring IconPath, Description;

    void Fields(auto& f) {
        f(L"IconPath", IconPath);
        f(L"Description", Description);
    }
};

// How the labels of a guild's members look.
struct GuildDisplayInfo {
    static constexpr auto TypeName = L"Kesk::Vorxen::MirvoBase::Info::GuildDisplayInfo";
    // A single byte, so levels end at 255.
    uint8_t Level = 0;
    Math::Vector2 GuildMarkSize, BestGuildMarkSize;
    Math::Vector3 LabelColor;
    bool Label = false, GuildMark = false, BestGuildMark = false;

    void Fields(auto& f) {
        f.Optional(L"Level", Level);
        f.Optional(L"GuildMarkSize", GuildMarkSize);
        f.Optional(L"BestGuildMarkSize", BestGuildMarkSize);
        // Without a colour in the data the label gets 1 in each component. As with
        // CharacterClassName, the default must not be applied on writing, or it would overwrite
        // the colour being saved.
        if (f.reading) LabelColor = {1, 1, 1};
        f.Optional(L"LabelColor", LabelColor);
        f.Optional(L"Label", Label);
        f.Optional(L"GuildMark", GuildMark);
        f.Optional(L"BestGuildMark", BestGuildMark);
    }
};

}
