/*
 * Reads and writes interface table records whose fields need more than a plain list, and keeps the
 * tables that the whole program shares. LoadUiTable hands a stream to a record's Fields, and Save
 * runs the same function to write. Positions in hand-written data count from the corner of a named
 * picture and become places on its sheet here. The shared tables are singletons that load on first
 * use, so the resources have to be ready by then.
 */
#include "gui/drawing/UiTables.h"

#include "base/serializer/RecordFile.h"
#include "displaydata/DisplayDatabase.h"
#include "graphics/NamedPicture.h"
#include "net/protocol/Constants.h"

#include <loki/Singleton.h>

namespace Kesk::Vorxen::VorxenUIForCEGUI {

// The place of the picture that hand-written data name, if they do.
static bool ReadPicture(Stream& f, Math::Vector2& corner, Math::Vector2& size) {
    // The name is asked for in keyed data that is being read; otherwise, or when FindPicture knows
    // no such name, corner and size stay as the caller had them.
    std::wstring name;
    if (f.reading && f.IsKeyed()) f.Optional(L"Picture", name);
    const Graphics::NamedPicture* picture = name.empty() ? nullptr : Graphics::FindPicture(name);
    if (!picture) return false;
    corner = {picture->area.left, picture->area.top};
    size = {picture->area.Width(), picture->area.Height()};
    return true;
}

void SpriteRegion::Fields(Stream& f) {
    Math::Vector2 corner;
    // A picture at (100, 40) of 30 by 20 with Position (5, 5) and Size (5, 5) becomes Position
    // (105, 45), Size (5, 5); without those two it is the whole picture.
    if (ReadPicture(f, corner, Size)) {
        f.Optional(L"Position", Position);
        f.Optional(L"Size", Size);
    } else {
        f(L"Position", Position);
        f(L"Size", Size);
    }
    Position = Position + corner;
}

void ActionInfo::Fields(Stream& f) {
    // Keyed data leave out what has no effect.
    bool isWhole = f.reading || !f.IsKeyed();
    f(L"Delay", Delay);
    f(L"Visible", Visible);
    // Writing keyed data skips a group whose switch is 0, while reading goes through it whatever
    // the switch says.
    if (isWhole || Visible) {
        Math::Vector2 corner;
        f.Optional(L"Material", Material);
        // Comes before SrcSize, so that a size in the data replaces the picture's own.
        ReadPicture(f, corner, SrcSize);
        f.Optional(L"SrcPos", SrcPos);
        f.Optional(L"SrcSize", SrcSize);
        SrcPos = SrcPos + corner;
        f.Optional(L"AlphaType", AlphaType);
        f.Optional(L"Alpha", Alpha);
    }
    if (isWhole || MoveType) {
        f.Optional(L"MoveType", MoveType);
        f.Optional(L"MoveFrom", MoveFrom);
        f.Optional(L"MovePos", MovePos);
    }
    if (isWhole || ScaleType) {
        f.Optional(L"ScaleType", ScaleType);
        f.Optional(L"ScaleFromValue", ScaleFromValue);
        if (f.IsMissing(L"ScaleValue")) ScaleValue = {1, 1};
        else f(L"ScaleValue", ScaleValue);
    }
}

void UiTableRecord::Save(const std::wstring& path) {
    Serializer::SaveRecords(path, [&](Stream& f) { Fields(f); });
}

void VoiceChatInfo::Fields(Stream& f) {
    f(L"ChatMessage", ChatMessage);
    f(L"ChatSound", ChatSound);
    f.Optional(L"PingAnimation", PingAnimation);
    f.Optional(L"ObjectAnimation", ObjectAnimation);
    // The flags are stored as 32-bit numbers, though they are bool in memory.
    OptionalAs<int32_t>(f, L"IconBallonDisplay", IconBallonDisplay);
    OptionalAs<int32_t>(f, L"IconArrowDisplay", IconArrowDisplay);
    OptionalAs<int32_t>(f, L"VoiceSoundPlay", VoiceSoundPlay);
    OptionalAs<int32_t>(f, L"ChattingListDisplay", ChattingListDisplay);
    OptionalAs<int32_t>(f, L"ChattingBallonDisplay", ChattingBallonDisplay);
}

void ChattingTabPageInfo::Fields(Stream& f) {
    f(L"Command", Command);
    f(L"DisplayName", DisplayName);
    f(L"ToolTip", ToolTip);
    f(L"DefaultString", DefaultString);
    std::vector<std::wstring> names;
    f(L"Messages", names);
    for (const std::wstring& name : names) Messages.insert(Constants::ConvertStringToChatTypes(name));
}

const ChattingTabPageInfo& ChattingTabPagesLoader::GetChattingTabPageInfo(int index) const {
    if (index < 0 || index >= int(size())) throw Fail(L"out of index - %d/%d", index, int(size()));
    return (*this)[index];
}

const UiResourceTables& UiResourceTables::Instance() { return Loki::SingletonHolder<UiResourceTables>::Instance(); }
const UiAnimationTables& UiAnimationTables::Instance() { return Loki::SingletonHolder<UiAnimationTables>::Instance(); }

std::vector<UiTableRecord> LoadWidgetTable(const std::wstring& file) {
    std::vector<UiTableRecord> animations;
    // The map goes by rising key and the keys are dropped: files under 1, 3 and 7 become elements
    // 0, 1 and 2.
    for (const auto& [index, name] : LoadUiTable<StringIndexTable>(file))
        animations.push_back(LoadUiTable<UiTableRecord>(name.WString));
    return animations;
}

const GUIDatabase& GUIDatabase::Instance() { return Loki::SingletonHolder<GUIDatabase>::Instance(); }

GUIDatabase::GUIDatabase() {
    for (int type = Constants::Duz; type < Constants::ClassCount; ++type) {
        // A class without display data gets no entry in either map, so a lookup by class has to
        // allow for none.
        const auto* info = Find(MirvoBase::DisplayDatabase::Instance().CharacterInfos, uint32_t(type));
        if (!info) {
            Log(Level::Warning, L"Load Failed Voice Chat Table File, Class Type Number : %d", type);
            Log(Level::Warning, L"Load Failed Voice Chat IndexTable File, Class Type Number : %d", type);
            continue;
        }
        voiceChatTables[type] = LoadUiTable<VoiceChatInfos>(info->VoiceChatTableFile);
        voiceChatIndexGroups[type] = LoadUiTable<VoiceIndexGroupTable>(info->VoiceChatIndexTableFile);
    }
}

}
